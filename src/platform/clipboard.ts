/** Older web views, and pages that didn't come over a safe connection, only copy what is selected. */
const copySelected = (text: string) => {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const isCopied = document.execCommand('copy')
  field.remove()
  if (!isCopied) throw new Error('the clipboard takes nothing')
}

export const copyText = async (text: string) => {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    copySelected(text)
  }
}

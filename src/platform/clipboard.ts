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

/** A text that has yet to come is promised within the tap, and copied once it is there. */
export const copyText = async (text: string | Promise<string>) => {
  try {
    if (typeof text === 'string') return await navigator.clipboard.writeText(text)
    const content = text.then((words) => new Blob([words], { type: 'text/plain' }))
    await navigator.clipboard.write([new ClipboardItem({ 'text/plain': content })])
  } catch {
    copySelected(await text)
  }
}

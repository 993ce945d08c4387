/** A file within reach of the app. Its path is an object URL, which says neither name nor type. */
export interface LocalFile {
  path: string
  name: string
  type: string
  size: number
}

const kept = new Map<string, File>()

export const keepFile = (file: File): LocalFile => {
  const path = URL.createObjectURL(file)
  kept.set(path, file)
  return { path, name: file.name, type: file.type, size: file.size }
}

/** Gives a file's memory back. Its path is dead afterwards. */
export const releaseFile = (path: string) => {
  if (kept.delete(path)) URL.revokeObjectURL(path)
}

const nameOf = (path: string) => kept.get(path)?.name ?? path.split(/[?#]/)[0]!.split('/').pop()!

/** "mp4" for "Holiday.MP4"; empty when the name has none. */
export const extensionOf = (path: string) => /\.([^.]+)$/.exec(nameOf(path))?.[1]?.toLowerCase() ?? ''

export const isPicture = (path: string) => {
  const type = kept.get(path)?.type
  return type ? type.startsWith('image/') : /^(png|jpe?g|gif|bmp|webp|heic|heif|avif)$/.test(extensionOf(path))
}

/** The file behind a path. A picked one is handed on as it is, never read into memory. */
export const openFile = async (path: string): Promise<File> => {
  const file = kept.get(path)
  if (file) return file
  const response = await fetch(path)
  if (!response.ok) throw new Error(`file not readable: ${response.status}`)
  const content = await response.blob()
  return new File([content], nameOf(path), { type: content.type })
}

export const readDataUrl = async (path: string): Promise<string> => {
  const file = await openFile(path)
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

let written = 0

/** A name that no other file of this run has, even within one millisecond. */
export const temporaryName = (extension: string) => `${Date.now()}-${++written}.${extension}`

export const writeDataUrl = (dataUrl: string) => {
  const [, type, extension, data] = /^data:(\w+\/([^;,]+))[^,]*;base64,(.*)$/s.exec(dataUrl) ?? []
  if (!type || !extension || data === undefined) throw new Error('base64 error')
  const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0))
  return keepFile(new File([bytes], temporaryName(extension), { type })).path
}

interface Transfer {
  url: string
  /** Milliseconds; without it a transfer may take as long as it needs. */
  timeout?: number
  headers?: Record<string, string>
}

const limit = (timeout?: number) => (timeout ? AbortSignal.timeout(timeout) : undefined)

/** Posts a file as a form, behind its fields. Rejects only when there is no answer. */
export const uploadFile = async ({
  url,
  path,
  name = 'file',
  fields = {},
  headers,
  timeout,
}: Transfer & { path: string; name?: string; fields?: Record<string, string> }) => {
  const form = new FormData()
  for (const [field, value] of Object.entries(fields)) form.append(field, value)
  form.append(name, await openFile(path))
  const response = await fetch(url, { method: 'POST', body: form, headers, signal: limit(timeout) })
  return { status: response.status, body: await response.text() }
}

/** Fetches a file; its path is empty when the status says that there is none. */
export const downloadFile = async ({ url, headers, timeout }: Transfer) => {
  const response = await fetch(url, { headers, signal: limit(timeout) })
  if (!response.ok) return { status: response.status, path: '' }
  const content = await response.blob()
  const { path } = keepFile(new File([content], nameOf(url), { type: content.type }))
  return { status: response.status, path }
}

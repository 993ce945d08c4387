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
  const content = atob(data)
  const bytes = new Uint8Array(content.length)
  // `from` takes seconds for a photo, in which the page stands still.
  for (let place = 0; place < content.length; place++) bytes[place] = content.charCodeAt(place)
  return keepFile(new File([bytes], temporaryName(extension), { type })).path
}

interface Upload {
  url: string
  path: string
  name?: string
  fields?: Record<string, string>
  headers?: Record<string, string>
  signal?: AbortSignal
}

/** An upload may take as long as it needs, but the line is dead once nothing has moved on it for this time. */
const SILENCE = 30_000

/** What begins each upload's wait anew. Browsers send a few at once, and the others live as long as any of those moves. */
const waits = new Set<() => void>()
const move = () => waits.forEach((wait) => wait())

/** An upload that brought no file to its place; without a status there was no answer. */
export class UploadError extends Error {
  constructor(message: string, readonly status = 0) {
    super(message)
  }
}

/** Whether another try may go through: nothing was said of the file itself. */
export const mayPass = (error: unknown) =>
  error instanceof UploadError && (error.status < 400 || error.status >= 500 || [401, 408, 429].includes(error.status))

/** Posts a file as a form, behind its fields. Rejects only when there is no answer. */
export const uploadFile = async ({ url, path, name = 'file', fields = {}, headers = {}, signal }: Upload) => {
  const form = new FormData()
  for (const [field, value] of Object.entries(fields)) form.append(field, value)
  form.append(name, await openFile(path))
  signal?.throwIfAborted()
  return new Promise<{ status: number; body: string }>((resolve, reject) => {
    const request = new XMLHttpRequest()
    const stop = () => request.abort()
    let timer: ReturnType<typeof setTimeout>
    const wait = () => {
      clearTimeout(timer)
      timer = setTimeout(stop, SILENCE)
    }
    request.onloadend = () => {
      clearTimeout(timer)
      waits.delete(wait)
      signal?.removeEventListener('abort', stop)
      if (!request.status) return reject(new UploadError('upload without an answer'))
      move()
      resolve({ status: request.status, body: request.responseText })
    }
    waits.add(wait)
    request.upload.onprogress = request.onprogress = move
    request.open('POST', url)
    for (const [header, value] of Object.entries(headers)) request.setRequestHeader(header, value)
    signal?.addEventListener('abort', stop)
    wait()
    request.send(form)
  })
}

/** Fetches a file; its path is empty when the status says that there is none. */
export const downloadFile = async ({ url }: { url: string }) => {
  const response = await fetch(url)
  if (!response.ok) return { status: response.status, path: '' }
  const content = await response.blob()
  const { path } = keepFile(new File([content], nameOf(url), { type: content.type }))
  return { status: response.status, path }
}

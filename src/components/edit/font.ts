import { env } from '@/common/config'

const similar = ['Comic Sans MS', 'Segoe Script', 'Bradley Hand', 'Dancing Script', 'URW Chancery L', 'Z003']

let loading: Promise<void> | undefined

/** Loaded once, with the first editor. A text in it stays readable without. */
export const loadFont = () =>
  (loading ??= (async () => {
    const source = env.fontUrl ? `url("${env.fontUrl}")` : similar.map((name) => `local("${name}")`).join(',')
    try {
      document.fonts.add(await new FontFace('Pacifico', source).load())
    } catch {
      console.info('the decorative font is not there')
    }
  })())

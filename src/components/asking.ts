import { focusIn, usePage } from '@/runtime'

const mark = 'data-asked'

/**
 * A long form is refused at its foot, far from what is missing there: leads to the field whose `data-asks` names the
 * words, and marks it until it is touched.
 */
export const useAsking = () => {
  const page = usePage()
  return (words: string) => {
    const root = page.scroller
    root?.querySelectorAll(`[${mark}]`).forEach((other) => other.removeAttribute(mark))
    const field = root?.querySelector<HTMLElement>(`[data-asks~="${CSS.escape(words)}"]`)
    if (!field) return
    field.setAttribute(mark, '')
    field.scrollIntoView({ block: 'center' })
    focusIn(field)
    for (const event of ['input', 'click']) field.addEventListener(event, () => field.removeAttribute(mark), { once: true })
  }
}

import type { ObjectDirective } from 'vue'
import { showToast } from './overlays'

/** What is written in while the keyboard still composes its last word. */
let composed: HTMLElement | undefined

const isLine = (target: EventTarget | null): target is HTMLInputElement | HTMLTextAreaElement =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

/** A field with a `maxlength` cuts what is pasted without a word. */
const tellCut = ({ target, data, inputType }: InputEvent) => {
  // A single letter that finds no room is missing before everybody's eyes.
  if (!isLine(target) || target.maxLength < 0 || !data || data.length < 2 || inputType === 'insertCompositionText') return
  const { value, maxLength, selectionStart, selectionEnd } = target
  const kept = value.length - (selectionEnd ?? 0) + (selectionStart ?? 0)
  if (kept + data.length > maxLength) void showToast(`最多${maxLength}字,放不下的没有写入`)
}

/** Ends the word, so that the keyboard doesn't write it again into an emptied field. */
const settle = ({ target }: Event) => {
  const field = composed
  if (!field || field.contains(target as Node) || document.activeElement !== field) return
  field.blur()
  field.focus({ preventScroll: true })
}

/**
 * Phones compose every word, English too, and a button can be tapped in the middle of one. `v-model` would wait for
 * its end; hearing of no beginning, it takes each letter. Only a search goes on waiting: half a word finds nothing.
 */
export const followTyping = () => {
  addEventListener('compositionstart', (event) => {
    composed = event.target as HTMLElement
    if (isLine(composed) && composed.type !== 'search') event.stopPropagation()
  }, { capture: true })
  addEventListener('compositionend', () => (composed = undefined), { capture: true })
  addEventListener('beforeinput', tellCut, { capture: true })
  for (const deed of ['click', 'submit']) addEventListener(deed, settle, { capture: true })
}

/** Enter that only ends a word; Safari no longer calls it composing. */
export const isOfKeyboard = ({ keyCode }: KeyboardEvent) => keyCode === 229

/**
 * `v-takes:11="clean"`: the field holds what `clean` leaves of a text, however it came in, and at most so many
 * characters of that. A `maxlength` would cut a pasted number before its blanks are gone.
 */
export const vTakes: ObjectDirective<HTMLInputElement, (text: string) => string> = {
  created(field, { value: clean, arg }) {
    const longest = Number(arg ?? Infinity)
    /** All that was typed in a row, and what the field shows of it: "1,2" goes on to "1,234", and "12.5" isn't 125. */
    let typed = ''
    let shown = ''
    let goesOn = false

    const take = (event: Event) => {
      const { value, selectionStart } = field
      if (goesOn && value.startsWith(shown)) typed += value.slice(shown.length)
      else if (value !== shown) typed = value
      goesOn = false
      shown = value
      const kept = clean(typed).slice(0, longest)
      if (kept === value) return
      // Changed now, the keyboard would lose its word.
      if ((event as InputEvent).isComposing) return event.stopImmediatePropagation()
      const place = selectionStart === value.length ? kept.length : clean(value.slice(0, selectionStart ?? undefined)).length
      field.value = shown = kept
      field.setSelectionRange(place, place)
    }
    const foresee = (event: InputEvent) => {
      const { value, selectionStart, selectionEnd } = field
      goesOn = value === shown && selectionStart === value.length
      // What is typed into the midst of a full field must not push its end out. At the end "1234.56" may go on to "1,234,567".
      const isFull = value.length >= longest && selectionStart === selectionEnd && selectionStart !== value.length
      if (isFull && event.inputType === 'insertText') event.preventDefault()
    }
    field.addEventListener('input', take, { capture: true })
    field.addEventListener('beforeinput', foresee)
    field.addEventListener('compositionend', () => field.dispatchEvent(new Event('input', { bubbles: true })))
    field.addEventListener('blur', () => (typed = shown = ''))
  },
}

/** A text's width in a field's own letters. */
const widthOf = (text: string, field: HTMLElement) => {
  const pen = document.createElement('canvas').getContext('2d')!
  pen.font = getComputedStyle(field).font
  return pen.measureText(text).width
}

/** Many iPhones don't know the style for it. */
const fit = (field: HTMLInputElement | HTMLTextAreaElement) => {
  const { style } = field
  if (CSS.supports('field-sizing', 'content')) return style.setProperty('field-sizing', 'content')
  if (field instanceof HTMLTextAreaElement) {
    style.height = 'auto'
    style.height = `${field.scrollHeight}px`
    // The cursor stands behind the last letter.
  } else style.width = `${Math.ceil(widthOf(field.value || field.placeholder, field)) + 2}px`
}

/** `v-fits`: a field is as large as what stands in it; one of a single line needs to be without padding. */
export const vFits: ObjectDirective<HTMLInputElement | HTMLTextAreaElement> = { mounted: fit, updated: fit }

import { shallowReactive, shallowRef, type ObjectDirective } from 'vue'

// What lies above all pages and outlasts them.

export interface ToastOptions {
  title: string
  icon?: 'none' | 'success' | 'error'
  /** Keeps taps from the page below while the toast is shown. */
  mask?: boolean
  duration?: number
  /** Runs once the toast is on screen. */
  success?: () => void
}

export const toast = shallowRef<ToastOptions>()
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Elements of pages that tell something by themselves, with its words. */
const notes = new Map<HTMLElement, string>()

const standsOnPage = (title: string) =>
  [...notes].some(([note, text]) => {
    const { height, top, bottom } = note.getBoundingClientRect()
    return text === title && height > 0 && top < innerHeight && bottom > 0 && !note.closest('[inert]')
  })

/** `v-saying="text"`: while the element is in sight, no toast repeats its text. */
export const vSaying: ObjectDirective<HTMLElement, string> = {
  mounted(note, { value }) {
    notes.set(note, value)
    if (toast.value && standsOnPage(toast.value.title)) hideToast()
  },
  updated: (note, { value }) => void notes.set(note, value),
  beforeUnmount: (note) => void notes.delete(note),
}

/** Shows a short text; resolves once it is on screen. */
export const showToast = (options: ToastOptions | string): Promise<void> => {
  const shown = typeof options === 'string' ? { title: options } : options
  clearTimeout(toastTimer)
  toast.value = standsOnPage(shown.title) ? undefined : { ...shown }
  toastTimer = setTimeout(hideToast, shown.duration ?? 1500)
  return new Promise((resolve) => {
    setTimeout(() => {
      shown.success?.()
      resolve()
    })
  })
}

export const hideToast = () => {
  clearTimeout(toastTimer)
  toast.value = undefined
}

export const loading = shallowRef<{ title: string; mask: boolean }>()

export const showLoading = ({ title = '', mask = true }: { title?: string; mask?: boolean } = {}) => {
  loading.value = { title, mask }
}

/** Hides whatever loading indicator is on screen, whoever showed it. */
export const hideLoading = () => {
  loading.value = undefined
}

/** Shows the masked indicator for as long as the work takes, and takes it down whichever way the work ends. */
export const withLoading = async <T>(title: string, work: () => Promise<T>): Promise<T> => {
  showLoading({ title })
  const own = loading.value
  try {
    return await work()
  } finally {
    if (loading.value === own) hideLoading()
  }
}

export interface ModalOptions {
  title?: string
  content?: string
  showCancel?: boolean
  cancelText?: string
  confirmText?: string
}

interface Asked<Options, Answer> {
  options: Options
  answer: (value: Answer) => void
}

export const modals = shallowReactive<Asked<ModalOptions, boolean>[]>([])

/** The system's own dialog: resolves with whether it was confirmed. Several wait for each other. */
export const showModal = (options: ModalOptions): Promise<boolean> =>
  new Promise((resolve) => {
    const asked = {
      options,
      answer: (confirmed: boolean) => {
        modals.splice(modals.indexOf(asked), 1)
        resolve(confirmed)
      },
    }
    modals.push(asked)
  })

export const sheet = shallowRef<Asked<string[], number | undefined>>()

/** A list of actions from below; resolves with the chosen row's index. Dismissed, it never answers. */
export const showActionSheet = (items: string[], dismissed = () => {}): Promise<number> =>
  new Promise((resolve) => {
    sheet.value = {
      options: items,
      answer: (index) => {
        sheet.value = undefined
        if (index === undefined) dismissed()
        else resolve(index)
      },
    }
  })

let closeCover: (() => void) | undefined

/** What the system's back does while something else lies over the whole screen. */
export const setCover = (close?: () => void) => {
  closeCover = close
}

/** Closes the uppermost of what lies above the pages, and tells whether there was anything. */
export const closeOverlay = () => {
  const [modal] = modals
  if (modal) {
    if (modal.options.showCancel !== false) modal.answer(false)
  } else if (sheet.value) sheet.value.answer(undefined)
  else if (closeCover) closeCover()
  else return false
  return true
}

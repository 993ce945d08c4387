import { readonly, ref, type Ref } from 'vue'

/** Height in px of a page's own navigation bar, without the system's bar above it. */
export const navbarHeight = 44

let keyboard: Ref<number> | undefined

const watchKeyboard = () => {
  const height = ref(0)
  const viewport = window.visualViewport
  const measure = () => {
    if (!viewport) return
    // Enlarging the page with two fingers shrinks the view too, and is no keyboard.
    const covered = innerHeight - viewport.height - viewport.offsetTop
    height.value = viewport.scale > 1.05 ? 0 : Math.max(0, Math.round(covered))
  }
  viewport?.addEventListener('resize', measure)
  viewport?.addEventListener('scroll', measure)
  measure()
  return height
}

/** How many px the soft keyboard covers at the bottom of the screen; 0 while it is down. */
export const useKeyboardHeight = () => readonly((keyboard ??= watchKeyboard()))

import { useTimers } from '@/runtime'

/** Listeners for an element that answers when it is held: `v-bind="held(() => …)"`. The tap that ends it does nothing else. */
export const useLongPress = () => {
  const { after, clear } = useTimers()
  let timer: ReturnType<typeof setTimeout> | undefined
  let wasHeld = false
  const end = () => clear(timer)

  return (act: () => void) => ({
    onPointerdown: () => {
      end()
      wasHeld = false
      timer = after(450, () => {
        wasHeld = true
        act()
      })
    },
    onPointerup: end,
    onPointercancel: end,
    onPointerleave: end,
    onClickCapture: (event: Event) => {
      if (wasHeld) event.stopPropagation()
      wasHeld = false
    },
    // The phone's own menu would cover the answer.
    onContextmenu: (event: Event) => event.preventDefault(),
  })
}

import { useTimers } from '@/runtime'

/**
 * Listeners for an element that answers when it is held: `v-bind="held(() => …)"`. The tap that ends it does nothing else.
 * The keyboard's menu key does the same.
 */
export const useLongPress = () => {
  const { after, clear } = useTimers()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isDown = false
  let wasHeld = false
  const end = () => {
    isDown = false
    clear(timer)
  }

  return (act: () => void) => {
    const hold = () => {
      if (wasHeld) return
      wasHeld = isDown
      end()
      act()
    }
    return {
      onPointerdown: () => {
        end()
        isDown = true
        wasHeld = false
        timer = after(450, hold)
      },
      onPointerup: end,
      onPointercancel: end,
      onPointerleave: end,
      onClickCapture: (event: Event) => {
        if (wasHeld) event.stopPropagation()
        wasHeld = false
      },
      // The phone's own menu would cover the answer.
      onContextmenu: (event: Event) => {
        event.preventDefault()
        hold()
      },
    }
  }
}

import { shallowReactive } from 'vue'

export const badges = shallowReactive<Record<number, string>>({})

export const setTabBarBadge = ({ index, text }: { index: number; text: string }) => {
  badges[index] = text
}

export const removeTabBarBadge = ({ index }: { index: number }) => {
  delete badges[index]
}

const middleTaps = new Set<() => void>()

/** The raised button in the middle of the tab bar, which has no page of its own. */
export const onMiddleButtonTap = (handler: () => void) => {
  middleTaps.add(handler)
  return () => middleTaps.delete(handler)
}

export const tapMiddleButton = () => middleTaps.forEach((handler) => handler())

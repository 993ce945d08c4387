import type { Named, NamedGroup } from '@contracts/common'

/** The platform's tag and one's own of the same name are two. */
export interface Tag {
  name: string
  kind: 'system' | 'custom'
}

export const isSame = (one: Tag, other: Tag) => one.name === other.name && one.kind === other.kind

/**
 * The tags behind the names chosen before: own ones first, each name standing for one tag. Names that match none are
 * dropped, unless several people choose: then they are somebody else's own.
 */
export const chosenBefore = (names: string, own: Named[], groups: NamedGroup<{ name: string }>[], isShared = false): Tag[] => {
  const left = names.split(',').filter(Boolean)
  const take = (kind: Tag['kind']) => ({ name }: { name: string }): Tag[] => {
    const place = left.indexOf(name)
    if (place < 0) return []
    left.splice(place, 1)
    return [{ name, kind }]
  }
  const known = [...own.flatMap(take('custom')), ...groups.flatMap(({ children }) => children).flatMap(take('system'))]
  const others = isShared ? [...new Set(left)].map((name): Tag => ({ name, kind: 'custom' })) : []
  return [...known, ...others.filter((tag) => !known.some((one) => isSame(one, tag)))]
}

/** The choice after a tap on a tag; nothing when it is full. */
export const toggled = (chosen: Tag[], tag: Tag, most: number) => {
  const others = chosen.filter((one) => !isSame(one, tag))
  if (others.length < chosen.length) return others
  return chosen.length < most ? [...chosen, tag] : undefined
}

import type { Contact } from '@/platform/contacts'

export interface Entry {
  name: string
  phone: string
  /** The name followed by the number. */
  text: string
  choose: boolean
  key: number
}

export interface Group {
  letter: string
  /** Names the group's place in the list. */
  id: string
  data: Entry[]
}

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']
const { compare } = new Intl.Collator('zh-CN')

/** Every number of the address book under the initial of its owner's name. */
export const groupContacts = (
  contacts: Contact[],
  initialOf: (name: string) => string,
  hashFirst: boolean,
): Group[] => {
  const found = new Map<string, Entry[]>()
  let key = 0
  for (const contact of contacts) {
    const name = contact.name.trim()
    const initial = initialOf(name).toUpperCase()
    const letter = letters.includes(initial) ? initial : '#'
    const data = found.get(letter) ?? []
    found.set(letter, data)
    for (const phone of contact.phones) data.push({ name, phone, text: name + phone, choose: false, key: ++key })
  }
  const shown = new Set<string>()
  return (hashFirst ? ['#', ...letters] : [...letters, '#'])
    .map((letter) => ({
      letter,
      id: letter === '#' ? 'hash' : letter,
      data: (found.get(letter) ?? [])
        .sort((a, b) => compare(a.name, b.name))
        .filter(({ text }) => !shown.has(text) && shown.add(text)),
    }))
    .filter(({ data }) => data.length)
}

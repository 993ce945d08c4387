export interface Contact {
  name: string
  phones: string[]
}

interface PickedContact {
  name?: string[]
  tel?: string[]
}

interface ContactPicker {
  select: (fields: string[], options: { multiple: boolean }) => Promise<PickedContact[]>
}

export class NoAddressBookError extends Error {}

/**
 * The phone's address book. A browser that has a picker of its own gives what the person picks there;
 * elsewhere the book at the given address stands in, where there is one.
 */
export const readContacts = async (sample?: string): Promise<Contact[]> => {
  const { contacts } = navigator as { contacts?: ContactPicker }
  if (contacts) {
    const picked = await contacts.select(['name', 'tel'], { multiple: true })
    return picked.map(({ name, tel }) => ({ name: name?.[0] ?? '', phones: tel ?? [] }))
  }
  if (!sample) throw new NoAddressBookError('当前浏览器不支持读取通讯录')
  const response = await fetch(sample)
  if (!response.ok) throw new Error(`status ${response.status}`)
  return ((await response.json()) as { data: Contact[] }).data
}

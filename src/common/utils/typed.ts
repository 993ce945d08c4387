// What a field keeps of a text that was typed, pasted or filled in: see `v-takes`.

/** Chinese keyboards write digits and signs twice as wide, too. */
const narrow = (text: string) => text.normalize('NFKC')

export const typedDigits = (text: string) => narrow(text).replace(/\D/g, '')

/** A mobile number without the country's code: none begins with 86. */
export const typedPhone = (text: string) => typedDigits(text).replace(/^(00)?86(?=1)/, '')

/** The number of a card or document, which is often written in groups. */
export const typedId = (text: string) => narrow(text).replace(/[\s-]/g, '')

/** A phone number or a mail address. */
export const typedAccount = (text: string) => {
  const account = narrow(text).replace(/\s/g, '')
  const phone = typedPhone(account)
  return /^[+\d-]+$/.test(account) && phone.length === 11 ? phone : account
}

/** The part of a text that can be a price. A comma before three digits only groups them, also while more of them are typed. */
export const typedPrice = (text: string) =>
  /^\d*(\.\d{0,2})?/.exec(narrow(text).replace(/,(?=\d{3})/g, '').replace(/[。,]/g, '.').replace(/[^\d.]/g, '').replace(/\.+/g, '.'))![0]

/** The part of a text that can be a number of whole things: 12 of "12.5". */
export const typedWhole = (text: string) => {
  const [whole = '', part] = typedPrice(text).split('.')
  return part === undefined ? whole : whole || '0'
}

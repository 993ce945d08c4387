/** Only a number reaches the phone: what people typed could name anything else. */
const digits = (phone: string) => phone.replace(/[^\d+]/g, '')

export const callPhone = (phone: string) => {
  location.href = `tel:${digits(phone)}`
}

/** Opens the message composer; the person sends it, or doesn't. Answers whether there is one: it takes the focus soon. */
export const composeMessage = (phones: string[], body = '') =>
  new Promise<boolean>((resolve) => {
    addEventListener('blur', () => resolve(true), { once: true })
    setTimeout(() => resolve(false), 1500)
    location.href = `sms:${phones.map(digits).join(',')}${body && `?body=${encodeURIComponent(body)}`}`
  })

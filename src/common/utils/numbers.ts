import Big from 'big.js'

export type Amount = number | string | null | undefined

const read = (amount: Amount) => {
  try {
    return new Big(amount ?? '')
  } catch {
    return undefined
  }
}

/** An amount to reckon with, exactly; what isn't one counts as nothing. */
export const money = (amount: Amount) => read(amount) ?? new Big(0)

/** Money with thousands commas and two decimals. It is cut, never rounded: nobody is shown more than there is. */
export const numFormat = (amount: Amount) => {
  if (!amount) return '0.00'
  const exact = read(amount)
  if (!exact) return String(amount)
  const cut = exact.round(2, Big.roundDown)
  const [whole, decimals] = (cut.eq(0) ? cut.abs() : cut).toFixed(2).split('.')
  return `${whole!.replace(/\B(?=(\d{3})+$)/g, ',')}.${decimals}`
}

const percent = (rate: Amount, decimals?: number) => {
  const exact = read(rate)
  return exact ? `${exact.times(100).toFixed(decimals)}%` : ''
}

export const toPercent = (rate: Amount) => percent(rate, 1)

export const toPercentNumber = (rate: Amount) => percent(rate)

export const toNumberPercent = (value: Amount) => read(value)?.div(100).toNumber() ?? NaN

export const getPelboToCash = (pelbo: Amount, rate: Amount) => {
  const amount = read(pelbo)
  const perYuan = read(rate)
  return amount?.gt(0) && perYuan?.gt(0) ? amount.div(perYuan).toFixed(2) : '0.00'
}

export const getCashToPelbo = (cash: Amount, rate: Amount) => {
  const amount = read(cash)
  const perYuan = read(rate)
  return amount?.gt(0) && perYuan ? amount.times(perYuan).toFixed(2) : '0.00'
}

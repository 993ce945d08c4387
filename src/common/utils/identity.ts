import { isRealDate } from './calendar'
import type { Text } from './text'

export const checkMobile = (text: Text) => /^1[2-9]\d{9}$/.test(text ?? '')

export const checkEmail = (text: Text) =>
  /^\w+([-.]\w+)*@[A-Za-z\d]+([-.][A-Za-z\d]+)*\.[A-Za-z\d]+$/.test(text ?? '')

export const isIdCardNo = (text: Text) =>
  /^[1-9]\d{5}(18|19|20|3\d)\d{2}(0[1-9]|1[0-2])([0-2][1-9]|10|20|30|31)\d{3}[\dXx]$/.test(text ?? '')

export const idCard = (text: Text) =>
  /^[1-9]\d{5}[1-9]\d{3}(0\d|1[0-2])([0-2]\d|3[01])\d{3}[\dX]$/.test(text ?? '')

const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/** The full check of a resident identity number: its shape, its date and its last character. */
export const idNoFormatCheck = (text: string) => {
  const number = text.toUpperCase()
  if (/^\d{15}$/.test(number)) {
    return isRealDate(1900 + Number(number.slice(6, 8)), Number(number.slice(8, 10)), Number(number.slice(10, 12)))
  }
  if (!/^\d{17}[\dX]$/.test(number)) return false
  if (!isRealDate(Number(number.slice(6, 10)), Number(number.slice(10, 12)), Number(number.slice(12, 14)))) {
    return false
  }
  const sum = weights.reduce((total, weight, index) => total + weight * Number(number[index]), 0)
  return '10X98765432'[sum % 11] === number[17]
}

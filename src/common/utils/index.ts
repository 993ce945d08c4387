import * as birthdays from './birthdays'
import * as dates from './dates'
import * as identity from './identity'
import * as links from './links'
import * as numbers from './numbers'
import * as permissions from './permissions'
import * as pictures from './pictures'
import * as places from './places'
import * as checks from './checks'
import * as text from './text'
import * as typed from './typed'

export * from './birthdays'
// Without those that the filters have under the same name.
export { checkDateTwo, checkDateTwoS, formatDateList, getMomentDate, GetSpecialDays, timediffHour } from './dates'
export * from './identity'
export * from './links'
export * from './numbers'
export * from './permissions'
export * from './pictures'
export * from './places'
export * from './checks'
export * from './text'
export * from './typed'

/** Every helper in one table, for callers that pick one by name. */
export const utils = {
  ...checks,
  ...text,
  ...links,
  ...dates,
  ...numbers,
  ...places,
  ...identity,
  ...birthdays,
  ...pictures,
  ...permissions,
  ...typed,
}

const spelledNothing = ['', 'undefined', 'null', '[object Object]']

/** Nothing was given, or only the text that a missing value turns into. */
export const isNil = (value: unknown) =>
  value === undefined || value === null || spelledNothing.includes(value as string)

export const isNull = (value: unknown): value is null => value === null

export const isUndefined = (value: unknown): value is undefined => value === undefined

export const isNumber = (value: unknown) =>
  (typeof value === 'number' || typeof value === 'string') &&
  String(value).trim() !== '' &&
  Number.isFinite(Number(value))

export const isString = (value: unknown): value is string => typeof value === 'string'

export const isSymbol = (value: unknown): value is symbol => typeof value === 'symbol'

export const isObject = (value: unknown): value is object =>
  (typeof value === 'object' && value !== null) || typeof value === 'function'

export const isArray = (value: unknown): value is unknown[] => Array.isArray(value)

export const isValidJSON = (text: unknown) => {
  if (typeof text !== 'string') return false
  try {
    JSON.parse(text)
    return true
  } catch {
    return false
  }
}

/** Whether the page was opened inside WeChat; the app itself never is. */
export const isWX = () => false

/** Flags come as 1 or "1". */
export const isOn = (flag: unknown) => Number(flag) === 1

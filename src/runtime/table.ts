/**
 * Values by their names. A plain object would also find what every object inherits, such as "constructor", when the
 * name comes from an address, a request, a message or a record.
 */
export const table = <Value>(values: Record<string, Value> = {}): Record<string, Value> =>
  Object.assign(Object.create(null), values)

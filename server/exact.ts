/** The names of all fields that some member of a union has. */
export type KeysOf<T> = T extends unknown ? keyof T : never

type At<T, Key> = T extends unknown ? (Key extends keyof T ? T[Key] : never) : never
type RowOf<T> = T extends readonly (infer Row)[] ? Row : never

type Unknown = 'the contract has no such field'

/** `Found` where each of its fields is one of `Wanted`, at any depth; others become impossible. */
export type Exact<Found, Wanted> = unknown extends Wanted
  ? Found
  : Found extends readonly (infer Row)[]
    ? Exact<Row, RowOf<Wanted>>[]
    : Found extends object
      ? { [Key in keyof Found]: Key extends KeysOf<Wanted> ? Exact<Found[Key], At<Wanted, Key>> : Unknown }
      : Found

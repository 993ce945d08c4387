/** An answer with a code other than 200. What the request had changed is rolled back, unless `keep`. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 500,
    readonly keep = false,
  ) {
    super(message)
  }
}

export const refuse = (words: string, options: { code?: number; keep?: boolean } = {}): never => {
  throw new Refusal(words, options.code, options.keep)
}

/** Whoever asks again hears the same, so that the app offers no other try. */
export const missing = (what: string) => refuse(`${what}不存在`, { code: 404 })

import { post } from './calls'

export const requestApi = {
  /**
   * How a request ended whose answer got lost: what it was answered, or nothing if it wasn't done. Then it never will
   * be, however late it arrives.
   */
  settle: post<{ key: string }, { answer: unknown } | null>('/api/request/settle'),
}

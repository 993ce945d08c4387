/**
 * A code from a text message serves once, but what follows it may fail. The same code given again then goes on
 * with the session that it has opened.
 */
export const useCodeSession = <Session>() => {
  let opened: { by: string; session: Session } | undefined
  return async (phone: string, code: string, open: () => Promise<Session>) => {
    const by = `${phone} ${code}`
    if (opened?.by !== by) opened = { by, session: await open() }
    return opened.session
  }
}

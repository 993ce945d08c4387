/** What is told where no answer came at all. */
export const unreachable = '网络连接失败'

/** Reports what went wrong here. A refused or lost request is no `Error`, and has told the person already. */
export const reportFault = (error: unknown) => {
  if (error instanceof Error) reportError(error)
}

/** Reports of uncaught errors go to the address given at start-up. */
let reportUrl = ''
export const setCrashUrl = (url: string) => {
  reportUrl = url
}

export interface CrashTool {
  setUserID(userId: string): void
  sendReportException(report: string): void
}

/** The reporting service by its name; nothing where none is set up. */
export const loadCrashTool = (name: string): CrashTool | undefined => {
  if (name !== 'CL-CrashTool' || !reportUrl) return undefined
  let user = ''
  return {
    setUserID(userId) {
      user = userId
    },
    sendReportException(report) {
      navigator.sendBeacon(reportUrl, JSON.stringify({ user, report }))
    },
  }
}

import type { FormDraft } from '@contracts/form'

export const emptyDraft = (): FormDraft => ({ realName: '', phone: '', email: '', weixin: '', formItem: [] })

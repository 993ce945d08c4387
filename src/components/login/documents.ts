import { go } from '@/common/navigation'

/** Opened by a tap at once, also from the popup that stands on no page. */
export const openDocument = (type: 'service' | 'privacy') => go.navigateTo('/pages/company/index', `type=${type}`)

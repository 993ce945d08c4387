import { openSettings, request } from '@/platform/permissions'

// Each asks for one permission and resolves with 1 when it is granted.

export const getReadPhoto = () => request('albumRead')
export const getWritePhoto = () => request('albumWrite')
export const getCamera = () => request('camera')
export const getAudio = () => request('microphone')
export const getContact = () => request('contacts')
export const getLocation = () => request('location')
export const getReadCalendar = () => request('calendarRead')
export const getWriteCalendar = () => request('calendarWrite')

export const goSetting = () => openSettings()

import relativeTime from 'dayjs/plugin/relativeTime'
import { dayjs, readTime, type Time } from '@/common/utils/calendar'

dayjs.extend(relativeTime)

/** How long something takes, in its largest unit: "2小时". */
export const lengthOf = (start: Time, end: Time) =>
  readTime(end).from(readTime(start), true).replace(/\s+/g, '')

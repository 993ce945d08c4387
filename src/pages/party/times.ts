import dayjs from 'dayjs'
import 'dayjs/locale/zh-cn'
import duration from 'dayjs/plugin/duration'
import relativeTime from 'dayjs/plugin/relativeTime'
import { readTime, type Time } from '@/common/utils/calendar'

dayjs.extend(duration)
dayjs.extend(relativeTime)

/** How long something takes, in its largest unit: "2小时". */
export const lengthOf = (start: Time, end: Time) =>
  dayjs.duration(readTime(end).diff(readTime(start))).locale('zh-cn').humanize().replace(/\s+/g, '')

import type { Family } from '../core'
import { people } from './people'

const others = [
  ['阿姨', '13800138001'], ['爸爸', '13800138002'], ['房东张先生', '13800138003'], ['快递', '13800138004'],
  ['曾老师', '13800138005'], ['单位前台', '02161234567'], ['Amy', '13800138006'], ['Zoe（合租）', '13800138007'],
  ['10086', '10086'], ['', '13800138008'], ['爸爸', '13800138002'],
]

/** The address book that a browser without one shows: some of the demo world's people, and others. */
export const contacts: Family = ({ local }) =>
  local.get('/local/contacts', () => [
    ...people.slice(1, 24).map(({ nickname, phone }, index) => ({
      name: nickname,
      phones: index % 9 ? [phone] : [phone, `1390000${String(1000 + index)}`],
    })),
    ...others.map(([name, phone]) => ({ name, phones: [phone] })),
  ])

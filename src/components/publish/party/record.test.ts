import { expect, it } from 'vitest'
import type { TimeSlot } from '@contracts/party'
import { copyOf, emptyForm, formOf, lacksSeats, missingToPublish, payloadOf } from './record'

const kind = {
  typeId: '0', name: '标准票', describe: '', price: '50', quantity: '', communityMemberDiscount: 0, communityMemberPrice: '',
  groupDiscount: 0, groupPrice: '', groupSize: 2,
}
const slot: TimeSlot = {
  slotNum: 'A', totalSession: '2', startTime: '2030-05-01 19:00', endTime: '2030-05-01 21:00', repeatType: 'week', repeatParam: ['MONDAY', 'FRIDAY'],
  times: [{ day: '2030-05-01', price: 0, joinNum: '', ticketTypeList: [kind] }],
}

it('builds what is sent afresh, and leaves the form as it was', () => {
  const form = {
    ...emptyForm('good'), multiSession: '1' as const, timeSlotList: [slot, { ...slot, slotNum: 'B', repeatType: '' as const }], ticketTypeList: [kind],
    describe: '[]', describeHtml: '<p>字</p>', resourceList: [{ id: '7', url: 'a.jpg' }], price: 0,
  }
  const before = copyOf(form)
  const sent = payloadOf(form)
  expect(payloadOf(form)).toEqual(sent)
  expect(form).toEqual(before)
  expect(sent).toMatchObject({
    totalSession: 2, price: '', describe: '', formItem: '[]', resourceList: [{ type: 'image', url: 'a.jpg', name: '', scaling: '' }],
    ticketTypeList: [{ price: 50, quantity: 0, groupPrice: 0 }],
  })
  expect(sent.timeSlotList![0]).toMatchObject({ startTime: '2030-05-01 19:00:00', repeatParam: 'MONDAY,FRIDAY', times: [{ ticketTypeList: [{ price: 50 }] }] })
  expect(sent).not.toHaveProperty('communityId')
  // Back to one session: its schedule isn't sent, and isn't lost.
  expect(payloadOf({ ...form, multiSession: '0' })).toMatchObject({ timeSlotList: [], totalSession: 1 })
})

it('reads a stored party, a draft and its own copy alike', () => {
  const stored = {
    subject: '汤', multiSession: 1, formItem: '[{"name":"年龄"}]', resourceList: '', timeSlotList: [{ ...slot, startTime: '2030-05-01 19:00:00' }],
    startTime: null, price: '0.00', publicShowState: '0', partyId: '9',
  }
  const form = formOf('good', stored)
  expect(form).toMatchObject({ multiSession: '1', formItem: [{ name: '年龄' }], resourceList: [], startTime: '', publicShowState: 0, partyType: 'good' })
  expect(form.timeSlotList[0]!.startTime).toBe('2030-05-01 19:00')
  expect(form).not.toHaveProperty('partyId')
  expect(formOf('good', copyOf(form))).toEqual(form)
  expect(formOf('fast', stored).multiSession).toBe('0')
})

it('names the first thing that is missing', () => {
  const form = emptyForm('good')
  const steps: [string, object][] = [
    ['请输入标题', { subject: '汤' }],
    ['请选择图片', { resourceList: [{ url: 'a' }] }],
    ['请选择开始时间', { startTime: slot.startTime }],
    ['请选择结束时间', { endTime: slot.endTime }],
    ['请选择地址', { address: '上海市/人民广场' }],
    ['请输入描述', { describe: '[]', canPlayer: '3000' }],
    ['席位最多设置2999人', { canPlayer: '50' }],
  ]
  for (const [words, next] of steps) {
    expect(missingToPublish(form)).toBe(words)
    Object.assign(form, next)
  }
  expect(missingToPublish(form)).toBe('')
  form.ticketTypeList = [{ ...kind, quantity: 30 }, { ...kind, quantity: '40' }]
  expect(lacksSeats(form)).toBe(true)
  expect(lacksSeats({ ...form, canPlayer: '0' })).toBe(false)
})

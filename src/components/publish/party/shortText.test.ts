import { expect, it } from 'vitest'
import { newKind } from './kinds'
import { emptyForm } from './record'
import { readShort, writeShort } from './shortText'

it('keeps 1,500 sessions with their own kinds in little room', () => {
  const kinds = ['普通票', '早鸟票', '同行票'].map((name) => ({ ...newKind(), name, price: '60' }))
  const times = Array.from({ length: 1500 }, (_, place) => ({
    day: `day ${place}`, price: 0, joinNum: '' as const,
    ticketTypeList: place === 7 ? [] : place % 2 ? kinds : kinds.slice(1),
  }))
  const slot = { slotNum: 'A', totalSession: 1500, startTime: '', endTime: '', repeatType: 'day' as const, repeatParam: [], times }
  const form = { ...emptyForm('good'), subject: '天天跑', timeSlotList: [slot] }
  const text = writeShort(form)
  expect(text.length).toBeLessThan(120_000)
  expect(readShort(text)).toEqual(form)
  // As a draft has it.
  expect(readShort(JSON.stringify(form))).toEqual(form)
})

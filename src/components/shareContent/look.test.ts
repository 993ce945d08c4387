/*
 * Checks how lookOf lays out forwarded records of several kinds, both as finished forwards and as
 * drafts.
 */
import { expect, it } from 'vitest'
import { lookOf } from './look'

const picture = { url: '/a.jpg' }

// The first two rows show that a post without words gets a wide picture. An article without a
// picture shows neither title nor mark. feeState comes as a number or as text, and 0 hides the
// price even though one is given.
it.each([
  ['dynamic', { content: '', resourceList: [picture], type: 'video' }, { shape: 'wide', isVideo: true, title: '' }],
  ['dynamic', { content: '今天的晚霞', resourceList: null, type: 'text' }, { picture: undefined, title: '今天的晚霞' }],
  ['article', { title: '拉坯', resourceList: [] }, { picture: undefined, title: '', mark: '' }],
  ['party', { subject: '徒步', addressType: 'offline', address: '浙江省/杭州市', website: 'x' }, { lines: ['杭州市'] }],
  ['party-session', { subject: '徒步', addressType: 'online', website: 'x' }, { lines: ['线上'] }],
  ['community', { name: '徒步', feeState: 0, price: 9, describe: '' }, { price: undefined, lines: ['加入社群查看更多', expect.anything(), expect.anything()] }],
  ['community', { name: '徒步', feeState: '1', price: 9, feeDuration: 'forever' }, { price: '永久免费仅需9元' }],
  ['community', { name: '徒步', feeState: 1, price: 9, feeDuration: 'month' }, { price: '最低9元每天' }],
  ['talk', { subject: '日照金山', startTime: '2027-02-03 08:00:00', endTime: '' }, { lines: ['', ''] }],
])('lays out a forwarded %s: %j', (type, data, look) => {
  // Compares only the fields that a row names.
  expect(lookOf(type, data)).toMatchObject(look)
})

// The record has a fee and a price, so only the draft flag can hide them; the figures go too,
// leaving one line.
it('says no price of a community that is about to be forwarded', () => {
  const paid = { name: '徒步', avatar: '/a.jpg', describe: '周末进山', feeState: 1, feeDuration: 'month', price: '20.00' }
  expect(lookOf('community', paid, true)).toMatchObject({ title: '徒步', price: undefined, lines: ['周末进山'] })
})

// toString exists on every plain object, so a lookup that didn't ask for own keys would find a
// function here.
it('knows no other kinds', () => {
  expect(lookOf('toString', {})).toBeUndefined()
})

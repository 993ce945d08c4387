import { expect, it } from 'vitest'
import { ageText, withoutDefaults, type ChosenPeople } from './filter'

it.each<[ChosenPeople, ChosenPeople]>([
  [{ sex: '', ageMin: 18, ageMax: 41, city: '', regionId: '' }, {}],
  [{ sex: '', ageMin: '', ageMax: '', regionId: '' }, {}],
  [{ ageMin: 25, ageMax: 35, city: '杭州市', regionId: '7' }, { ageMin: 25, ageMax: 35, city: '杭州市', regionId: '7' }],
  [{ sex: 'female', ageMin: 18, ageMax: 18 }, { sex: 'female', ageMax: 18 }],
])('sends of %j only what narrows', (given, sent) => expect(withoutDefaults(given)).toEqual(sent))

it('writes the range of ages', () => {
  expect([ageText(18, 41), ageText(41, 41), ageText(25, 35), ageText(18, 40)]).toEqual(['18 - 40+', '40 - 40+', '25 - 35', '18 - 40'])
})

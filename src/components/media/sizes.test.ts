import { expect, it } from 'vitest'
import { singleHeight, snapshot } from './sizes'

it.each([
  ['1200,800', 456],
  ['800,1200', 684],
  ['1000,1000', 684],
  ['', undefined],
  ['1:1', undefined],
  ['0,0', undefined],
  [undefined, undefined],
])('gives a picture of %s its height', (scaling, height) => {
  expect(singleHeight(scaling)).toBe(height)
})

it('asks for the frame at which a video stopped', () => {
  expect(snapshot('/a.mp4', 12.3456)).toBe('/a.mp4?x-oss-process=video/snapshot,t_12345,f_jpg,w_800,m_fast')
})

// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { toast } from '@/runtime/overlays'
import { followTyping } from '@/runtime/typing'
import NamePopup from './publish/NamePopup.vue'
import EmptyState from './EmptyState.vue'
import { inPieces } from './htmlPieces'
import { MOST_TOGETHER, piecesOf } from './LongText'
import { mounted } from './mounted'

const bodyOf = (html: string) => new DOMParser().parseFromString(html, 'text/html').body
const piecesIn = (html: string) => [...bodyOf(inPieces(html)).querySelectorAll('.piece')]

it.each([
  ['lines', '周六见\n'.repeat(10_000)],
  ['one line', 'aا'.repeat(150_000)],
  ['emoji', '😀'.repeat(10_001)],
  ['empty lines', `${'\n'.repeat(8000)}a`],
])('a long text keeps every character: %s', (_, text) => {
  const pieces = piecesOf(text)
  expect(pieces.join('') === text).toBe(true)
  expect(Math.max(...pieces.map(({ length }) => length))).toBeLessThanOrEqual(MOST_TOGETHER)
  expect(() => pieces.map(encodeURIComponent)).not.toThrow()
})

it('cuts at the end of a line', () => {
  expect(piecesOf(`${'a'.repeat(4000)}\n${'b'.repeat(4000)}`).map(({ length }) => length)).toEqual([4001, 4000])
})

it('long HTML comes in pieces that keep its words, formats and pictures', () => {
  const long = 'aا'.repeat(4000)
  const html = `<p>Anfang <b>${long}</b><img src="https://files.example/a.png"></p>${'<ol><li>eins</li></ol>'.repeat(500)}`
  const pieces = piecesIn(html)
  expect(pieces.map(({ textContent }) => textContent).join('') === bodyOf(html).textContent).toBe(true)
  expect(Math.max(...pieces.map(({ textContent }) => textContent.length))).toBeLessThanOrEqual(MOST_TOGETHER)
  expect(pieces[1]!.querySelector('p b')?.textContent).toContain('aا')
  expect(pieces.flatMap((piece) => [...piece.querySelectorAll('img')])).toHaveLength(1)
  expect(inPieces('<p>a</p>')).toBe('<p>a</p>')
})

it('a long list goes on counting, and lines end where they did', () => {
  const lists = piecesIn(`<ol>${'<li>Zelt und Schlafsack</li>'.repeat(1000)}</ol>`).map((piece) => piece.querySelector('ol')!)
  expect(lists.length).toBeGreaterThan(1)
  expect(lists[1]!.start).toBe(lists[0]!.children.length + 1)
  expect(Math.max(...piecesIn('<br>'.repeat(1500)).map(({ children }) => children.length))).toBeLessThan(1000)
  const lines = piecesIn(`<p>${'Zelt <b>und</b> Schlafsack<br>'.repeat(1000)}</p>`)
  for (const line of lines) expect(line.textContent.startsWith('Zelt') && line.textContent.endsWith('Schlafsack')).toBe(true)
})

const fieldWith = async (modelValue: string) => {
  document.body.replaceChildren()
  await mounted(NamePopup, { show: true, modelValue, label: '标签', hint: '', longest: 9, action: '保存' })
  await expect.poll(() => document.querySelector('input')?.value).toBeTruthy()
  return document.querySelector('input')!
}

it('whatever others put into a name, a template draws its beginning, and so does a field', async () => {
  const name = 'aا'.repeat(150_000)
  const { host } = await mounted(EmptyState, { tip: name })
  expect(host.textContent.length).toBeLessThan(2000)
  expect((await fieldWith(name)).value.length).toBeLessThan(20_000)
})

it('a field holds the whole of a text from before there was a limit, and tells of what finds no room', async () => {
  followTyping()
  const field = await fieldWith('周六去山里'.repeat(1000))
  expect(field.value).toHaveLength(5000)
  const put = (data: string, inputType = 'insertFromPaste') =>
    field.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, data, inputType }))
  field.value = '周六'
  put('去山里露营')
  expect(toast.value).toBeUndefined()
  put('去山里露营和看星星')
  expect(toast.value?.title).toBe('最多9字,放不下的没有写入')
})

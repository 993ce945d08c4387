// @vitest-environment jsdom
import { describe, expect, it } from 'vitest'
import { cleanHtml } from './cleanHtml'
import { isHtml, wordsOf } from './html'

const styles = [
  'text-align: center',
  'line-height: 2',
  'letter-spacing: 2em',
  'margin-top: 20px',
  'margin-bottom: 20px',
  'font-family: Pacifico',
  'font-size: 24px',
  'color: rgb(0, 0, 255)',
  'background-color: rgb(0, 255, 0)',
  'direction: rtl',
]

describe('HTML of other people', () => {
  it.each<[string, string]>([
    ['formats', '<p><strong>a</strong><em>b</em><u>c</u><s>d</s><sub>e</sub><sup>f</sup></p><h1>g</h1><hr>'],
    ['lists', '<ol><li data-list="bullet">a</li></ol><ul data-checked="true"><li>b</li></ul>'],
    ['editor classes', '<p class="ql-align-center ql-indent-1">a</p>'],
    ['pictures', '<img src="https://files.example/a.png" alt="图片" width="90%" class="marginTopImg">'],
    ['links', '<a href="https://example.com/a?b=1&amp;c=2">a</a>'],
    ['entities', '<p>1 &lt; 2&nbsp;&amp; 3</p>'],
    ...styles.map((style): [string, string] => [style, `<p style="${style};">a</p>`]),
  ])('keeps %s', (_, html) => {
    expect(cleanHtml(html)).toBe(html)
  })

  it.each([
    ['scripts', '<p>a</p><script>alert(1)</script>', '<p>a</p>'],
    ['handlers', '<img src="/a.png" onerror="alert(1)">', '<img src="/a.png">'],
    ['frames', '<iframe src="https://example.com"></iframe><p>a</p>', '<p>a</p>'],
    ['drawings with code', '<svg><script>alert(1)</script></svg>a', 'a'],
    ['forms', '<form action="https://example.com"><input name="password">a</form>', 'a'],
    ['style sheets', 'a<style>.phone{display:none}</style>', 'a'],
    ['script addresses', '<a href="javascript:alert(1)">a</a>', '<a>a</a>'],
    ['hidden script addresses', '<a href="java&#10;script:alert(1)">a</a>', '<a>a</a>'],
    ['addresses of the app itself', '<a href="/pages/login/index">a</a>', '<a>a</a>'],
    ['places over the page', '<p style="position:fixed;inset:0;color:red">a</p>', '<p style="color: red;">a</p>'],
    ['pictures behind text', '<p style="background-color:url(https://example.com/a.png)">a</p>', '<p>a</p>'],
    ["the app's own looks", '<p class="button ql-size-small">a</p>', '<p class="ql-size-small">a</p>'],
    ['ids', '<p id="app">a</p>', '<p>a</p>'],
  ])('drops %s', (_, html, clean) => {
    expect(cleanHtml(html)).toBe(clean)
  })

  const formats = (after: (place: number) => string = () => '') =>
    Array.from({ length: 500 }, (_, place) => `<b class=${place}>${after(place)}`).join('')
  const attributes = Array.from({ length: 100_000 }, (_, place) => `a${place}`).join(' ')
  it.each([
    ['formats that nobody closes', `<p>${formats()}</p>${'<p>a'.repeat(1500)}`],
    ['ends that only seem to be some', `<p>${formats(() => '<!--</b>--><i title="></b>"></i><textarea></b></textarea>')}</p>${'<p>a'.repeat(1500)}`],
    ['formats around many boxes', `<p>${formats()}${'<div>a</div>'.repeat(1500)}${'</b>'.repeat(500)}</p>`],
    ['boxes in boxes', `${'<div>'.repeat(100_000)}a`],
    ['very many boxes', '<p>a'.repeat(60_000)],
    ['very many comments', `<p>a</p>${'<!-- < --><?a><!---->'.repeat(3000)}`],
    ['many attributes', `<p ${attributes}>a</p>`],
    ['many attributes behind what only seems to end their tag', `<p title=">"${attributes}>a</p>`],
    ['many attributes without blanks', `<p/${attributes.replaceAll(' ', '/')}>a</p>`],
  ])('leaves the words alone of what would hold a browser for minutes: %s', (_, html) => {
    expect(cleanHtml(html)).not.toContain('<p')
    expect(wordsOf(html)).toContain('a')
  })

  it('keeps a long article, and paragraphs that end with the next one', () => {
    const written = '<p><strong>a</strong><em>b</em><br></p><ol><li>c</li></ol>'.repeat(300)
    expect(cleanHtml(written)).toBe(written)
    expect(cleanHtml('<!-- x --><p>a'.repeat(300))).toBe('<p>a</p>'.repeat(300))
  })

  it('takes a missing text as empty', () => {
    expect([cleanHtml(null), cleanHtml(undefined)]).toEqual(['', ''])
  })

  it('gives the words alone, in one line', () => {
    expect(wordsOf('<p>周六<b>见</b></p><ul><li>帐篷&amp;睡袋</li><li>水</li></ul>')).toBe('周六见 帐篷&睡袋 水')
    expect(wordsOf('1 < 2')).toBe('1 < 2')
  })

  it('tells typed text from HTML', () => {
    expect(['1 < 2', 'x <3> y', '&lt;p&gt;', '叫上 <Amy> 和 <Bob>'].map(isHtml)).toEqual([false, false, false, false])
    expect(['<p>a</p>', 'a<br>b', '<img src="a">'].map(isHtml)).toEqual([true, true, true])
  })
})

it('thousands of fonts or columns, which would hold a browser up, are left out', () => {
  const fonts = Array.from({ length: 2000 }, (_, number) => `f${number}`).join()
  expect(cleanHtml(`<p style="color: red; font-family: ${fonts}">a</p>`)).toBe('<p style="color: red;">a</p>')
  expect(cleanHtml(`<font face="${fonts}">a</font>`)).toBe('<font>a</font>')
  const written = '<p style="font-family: Pacifico, serif;">a</p>'.repeat(300)
  expect(cleanHtml(written)).toBe(written)
  expect(cleanHtml('<table><tr><td colspan="1000">a</td></tr></table>')).toContain('colspan="30"')
})

// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { cleanHtml } from '../cleanHtml'
import { MOST_TOGETHER } from '../LongText'
import { readHtml, writeHtml } from './html'

// Each case is in the form that writeHtml itself produces, so it must come back letter for letter.
// A new case needs that form too: a b tag would return as strong, and a picture of 90% width would
// lose the width.
it.each<[string, string]>([
  ['formats', '<p>a<strong>b<em>c</em></strong><u>d</u><s>e</s><sub>f</sub><sup>g</sup><ins>h</ins><small>i</small><code>j</code></p>'],
  ['pictures among text', '<p>a<img src="/a.png" alt="图片" class="marginTopImg">b</p><p><img src="/b.png" width="200" height="100"></p>'],
  ['looks of lines', '<p style="background-color: red; line-height: 2; text-align: center;">a</p><h1 class="ql-align-right">b</h1>'],
  ['looks of text', '<p><span style="color: rgb(0, 0, 255);"><span style="font-size: 24px;">a</span></span> b</p>'],
  ['editor classes', '<p><span class="ql-size-large">a</span></p>'],
  ['links', '<p>a <a href="https://example.com/?a=1&amp;b=2">b <strong>c</strong></a></p>'],
  ['empty lines', '<p>a</p><p><br></p><p>b<br>c</p><p><br></p>'],
  ['nested lists', '<ol start="3"><li>a<ul><li>b</li></ul></li><li><p>c</p><p>d</p></li></ol>'],
  ['check lists', '<ul data-checked="true"><li>a</li></ul><ol><li data-list="checked">b</li></ol>'],
  ['tables', '<table><thead><tr><th>a</th></tr></thead><tbody><tr><td colspan="2">b</td><td><p>c</p></td></tr></tbody></table>'],
  ['boxes', '<div style="padding-left: 10px;"><h2>a</h2><div>b</div><div><p>c</p></div></div><blockquote>d</blockquote><hr>'],
  ['boxes of web pages', '<section><header>a</header><figure><img src="/a.png"><figcaption>b</figcaption></figure></section><center>c</center><dl><dt>d</dt><dd>e</dd></dl>'],
  ['code', '<pre>a\n  b  c</pre>'],
  ['entities and spaces', '<p>1 &lt; 2 &amp; 3&nbsp; 4　5</p>'],
  ['text beside blocks', '<div>a<p>b</p></div>'],
])('leaves %s as they came', (_, html) => {
  // readHtml cleans as well, so checking the cleaner alone first tells whether a difference comes
  // from cleaning or from the schema.
  expect(cleanHtml(html)).toBe(html)
  expect(writeHtml(readHtml(html))).toBe(html)
})

// Here the input may differ from what is written. In the plain text the newline starts a second
// paragraph, and the first of the two spaces before the 3 becomes a no-break space, since HTML
// would show both as one.
it.each<[string, string, string]>([
  ['nothing', '', ''],
  ['an empty paragraph', '<p><br></p>', ''],
  ['no blocks', '[]', ''],
  ['plain text', '周六见\n1 < 2 &  3', '<p>周六见</p><p>1 &lt; 2 &amp;&nbsp; 3</p>'],
  ['text in brackets', '[周六]<b>见</b>', '<p>[周六]<strong>见</strong></p>'],
  [
    'blocks',
    JSON.stringify([{ type: 'text', data: '&lt;a&gt;\nb' }, { type: 'img', data: { url: '/a.png?b="1"' } }, null]),
    '<p>&lt;a&gt;</p><p>b</p><p><img src="/a.png?b=&quot;1&quot;"></p><p><br></p>',
  ],
  ['bare text', 'a<br>b', '<p>a<br>b</p>'],
  ['the usual width', '<p><img src="/a.png" width="90%"></p>', '<p><img src="/a.png"></p>'],
  ['scripts', '<p onclick="a()">a</p><script>b</script><img src="/a.png" onerror="c()">', '<p>a</p><p><img src="/a.png"></p>'],
  ['other names of formats', '<p><b>a</b><span style="font-weight: 700;">b</span><i>c</i></p>', '<p><strong>ab</strong><em>c</em></p>'],
])('makes HTML of %s, and keeps that', (_, text, html) => {
  expect(writeHtml(readHtml(text))).toBe(html)
  // Opening and saving the result again must not change it further.
  expect(writeHtml(readHtml(html))).toBe(html)
})

// The last column is the text of each line, with breaks as newlines. Reading drops one break at
// the end of a line, so two breaks after the a leave one newline.
it.each<[string, string, string[]]>([
  ['an empty line', '<p>a</p><p><br></p><p>b</p>', ['a', '', 'b']],
  ['an empty line with a look', '<p><span style="font-size: 24px;"><br></span></p>', ['']],
  ['a line with a needless end', '<p>a<br></p>', ['a']],
  ['a line that ends with an empty one', '<p>a<br><br></p>', ['a\n']],
  ['an empty item', '<ul><li><br></li><li>a</li></ul>', ['', 'a']],
])('%s is as high on the sheet as for its readers', (_, html, written) => {
  const lines: string[] = []
  const doc = readHtml(html)
  doc.descendants((node) => {
    if (node.isTextblock) lines.push(node.textBetween(0, node.content.size, '', '\n'))
  })
  expect(lines).toEqual(written)
  // Writing adds a break to a line that is empty or ends in one, and reading takes it off again,
  // so both documents are equal.
  expect(readHtml(writeHtml(doc)).eq(doc)).toBe(true)
})

it('shows pictures without a width at 90%', () => {
  const widths: string[] = []
  readHtml('<p><img src="a"><img src="b" width="40"></p>').descendants((node) => {
    if (node.type.name === 'image') widths.push(node.attrs.attributes.width)
  })
  expect(widths).toEqual(['90%', '40'])
})

it('a very long paragraph becomes several that keep its words, formats and pictures', () => {
  // One round is four UTF-16 units, as the emoji takes two, which makes 16,000 in all.
  const words = 'aا😀'.repeat(4000)
  // The list makes the cutting go down through nested nodes. The second paragraph has exactly
  // MOST_TOGETHER characters, the largest size that stays whole.
  const doc = readHtml(`<ul><li><p align="center"><img src="/a.png">a<br><b>${words}</b></p></li></ul><p>${'b'.repeat(MOST_TOGETHER)}</p>`)
  const { body } = new DOMParser().parseFromString(writeHtml(doc), 'text/html')
  const lines = [...body.querySelectorAll('li > p[align=center] > strong')].map(({ textContent }) => textContent)
  expect(lines.join('') === words).toBe(true)
  expect(Math.max(...lines.map(({ length }) => length))).toBeLessThanOrEqual(MOST_TOGETHER)
  // encodeURIComponent throws on half a surrogate pair, so this proves that no cut fell inside an
  // emoji.
  expect(() => lines.map(encodeURIComponent)).not.toThrow()
  expect(body.querySelectorAll('img')).toHaveLength(1)
  expect(body.querySelectorAll(':scope > p')).toHaveLength(1)
})

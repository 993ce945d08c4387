import { describe, expect, it } from 'vitest'
import { readBlocks, showDocument } from './document'

const image = { url: '/a.png', name: 'a.png', width: '30', height: 20 }

describe('a description', () => {
  it.each<[string, string | null | undefined, unknown[]]>([
    ['plain text', '周六见 & <b>别迟到</b>', [{ text: '周六见 & <b>别迟到</b>' }]],
    ['nothing', '', [{ text: '' }]],
    ['a missing one', null, [{ text: '' }]],
    ['the word null', 'null', [{ text: 'null' }]],
    ['a number', '42', [{ text: '42' }]],
    [
      'blocks',
      JSON.stringify([{ type: 'text', data: '&lt;1&gt;&nbsp;&nbsp;&quot;a&quot;\nb' }, { type: 'img', data: image }]),
      [{ text: '<1>\t"a"\nb' }, { url: '/a.png', width: 30, height: 20 }],
    ],
    ['blocks in a record', '{"0":{"type":"text","data":"a"},"1":{"type":"text","data":"b"}}', [{ text: 'a' }, { text: 'b' }]],
    [
      'odd blocks',
      '[null,"a",5,{"type":"img","data":null},{"type":"text"},{"type":"text","data":7},{"type":"link","data":"b"}]',
      ['', 'a', '5', '', '{"type":"text"}', '7', 'b'].map((text) => ({ text })),
    ],
  ])('of %s is shown whole', (_, content, shown) => {
    expect(showDocument(content)).toEqual(shown)
  })

  it('starts the editor empty unless it is a list', () => {
    for (const text of ['', '[]', '一句话', '42', 'null', '{}', undefined, null]) expect(readBlocks(text)).toEqual([])
    const odd = [{ type: 'img', data: { ...image, orientation: 'up' } }, null, { type: 'later', data: [1] }]
    expect(readBlocks(JSON.stringify(odd))).toEqual(odd)
  })
})

// @vitest-environment jsdom
import { defineComponent, h, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { mounted } from '../mounted'
import textImageEditNew from './textImageEditNew.vue'

/** Shows the document; a tap saves it with a sign more. */
vi.mock('./editor.vue', () => ({
  __esModule: true,
  default: defineComponent({
    props: { html: String },
    emits: ['editOk'],
    setup: (props, { emit, expose }) => {
      // Stands for a sheet that isn't there.
      expose({ writing: () => undefined })
      return () => h('button', { onClick: () => emit('editOk', { html: `${props.html}!` }) }, props.html)
    },
  }),
}))

// Saving emits a! while the page's prop is still a. The loop then sends a! itself, which equals
// the last save, and later returns to the first text; each must reach the editor.
test('the page can bring back any document, also the one that was saved last', async () => {
  const { props, events, tap, find } = await mounted(textImageEditNew, { source: 'my', describe: 'a' }, ['submitSava'])
  await vi.waitFor(() => expect(find('button', 'a')).toBeDefined())
  await tap('button')
  expect(events).toEqual([['submitSava', 'a!']])
  for (const text of ['a!', 'b', 'a!', 'a']) {
    props.describe = text
    // The text is checked only after two rounds of updates, so a change may take one more step to
    // reach the editor.
    await nextTick()
    await nextTick()
    expect(find('button')?.textContent).toBe(text)
  }
})

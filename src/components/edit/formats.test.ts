// @vitest-environment jsdom
import { AllSelection, EditorState, type Command } from 'prosemirror-state'
import { expect, it } from 'vitest'
import { format, getStatus, removeFormat, type Value } from './formats'
import { readHtml, writeHtml } from './html'

/** The document after the commands, each applied to all that Ctrl+A selects. */
const after = (html: string, ...commands: Command[]) => {
  // Goes through the HTML reader, so a test also covers how stored documents are parsed.
  let state = EditorState.create({ doc: readHtml(html) })
  for (const command of commands) {
    // Set anew before each command, because the one before may have changed the document and left
    // another selection.
    state = state.apply(state.tr.setSelection(new AllSelection(state.doc)))
    // The dispatch runs at once, so the next command already sees the changed state.
    command(state, (tr) => (state = state.apply(tr)))
  }
  return { html: writeHtml(state.doc), status: getStatus(state) }
}

// Each row gives the name, the value, the HTML that results and the status that the tools are
// told.
it.each<[string, Value, string, unknown]>([
  ['bold', undefined, '<p><strong>a</strong></p>', true],
  ['align', 'center', '<p style="text-align: center;">a</p>', 'center'],
  ['lineHeight', '2', '<p style="line-height: 2;">a</p>', '2'],
  ['letterSpacing', '2em', '<p><span style="letter-spacing: 2em;">a</span></p>', '2em'],
  ['color', '#0000ff', '<p><span style="color: rgb(0, 0, 255);">a</span></p>', '#0000ff'],
  ['header', 1, '<h1>a</h1>', 1],
  ['script', 'sub', '<p><sub>a</sub></p>', 'sub'],
  ['list', 'ordered', '<ol><li><p>a</p></li></ol>', 'ordered'],
  ['list', 'check', '<ul><li data-list="unchecked"><p>a</p></li></ul>', 'check'],
  ['direction', 'rtl', '<p style="direction: rtl;">a</p>', 'rtl'],
])('sets %s %s, tells so, and takes it away again', (name, value, html, status) => {
  const set = after('<p>a</p>', format(name, value))
  expect(set.html).toBe(html)
  expect(set.status[name]).toBe(status)
  // The status has to be the same when the HTML comes from storage instead of from the command.
  expect(after(html).status[name]).toBe(status)
  // The second call finds the format already set and removes it, leaving no empty style or span
  // behind.
  expect(after('<p>a</p>', format(name, value), format(name, value)).html).toBe('<p>a</p>')
})

it('changes a format in place, whatever wrote the former one', () => {
  // The old class must go, or it would remain beside the new style.
  expect(after('<p class="ql-align-right">a</p>', format('align', 'center')).html).toBe('<p style="text-align: center;">a</p>')
  expect(after('<p><span style="color: red;">a</span></p>', format('color', '#0000ff')).html).toBe(
    '<p><span style="color: rgb(0, 0, 255);">a</span></p>',
  )
  // Both rows are converted within their list; neither is lifted out or wrapped again.
  expect(after('<ol><li>a</li><li>b</li></ol>', format('list', 'bullet')).html).toBe('<ul><li>a</li><li>b</li></ul>')
  // The padding goes from 2em to 4em and back to 2em.
  expect(after('<p>a</p>', format('indent', '+1'), format('indent', '+1'), format('indent', '-1')).html).toBe(
    '<p style="padding-left: 2em;">a</p>',
  )
})

it('removes every format but leaves pictures and links', () => {
  const html = '<h1 style="text-align: center;"><strong>a</strong><a href="https://b.example">b</a><img src="/a.png"></h1>'
  // Heading, alignment and bold go, while the link, being a mark like bold, is spared by name.
  expect(after(html, removeFormat).html).toBe('<p>a<a href="https://b.example">b</a><img src="/a.png"></p>')
})

import { baseKeymap, chainCommands, liftEmptyBlock, splitBlockAs } from 'prosemirror-commands'
import { history, redo, undo } from 'prosemirror-history'
import { keymap } from 'prosemirror-keymap'
import { Fragment, Slice, type Mark, type Node } from 'prosemirror-model'
import { splitListItem } from 'prosemirror-schema-list'
import { EditorState, NodeSelection, Selection, TextSelection, type Command, type Transaction } from 'prosemirror-state'
import { EditorView } from 'prosemirror-view'
import { cleanHtml } from '../cleanHtml'
import { format, getStatus, marksAt, removeFormat, type Status, type Value } from './formats'
import { asWritten, readHtml, writeHtml } from './html'
import { markPieces } from './longLines'
import { schema, type Attributes } from './schema'

const { nodes } = schema

/** The next item of a check list begins without its check. */
const splitItem: Command = (state, dispatch, view) => {
  const { attributes = {} } = (state.selection.$from.node(-1)?.attrs ?? {}) as { attributes?: Attributes }
  const next = attributes['data-list'] === 'checked' ? { ...attributes, 'data-list': 'unchecked' } : attributes
  return splitListItem(nodes.item, { tag: 'li', attributes: next })(state, dispatch, view)
}

/** An empty line that still looks like a heading or a quotation first becomes a plain one. */
const plainEmptyLine: Command = (state, dispatch) => {
  const { $from } = state.selection
  if ($from.parent.type !== nodes.line || $from.parent.content.size || !/^(h\d|blockquote|pre)$/.test($from.parent.attrs.tag as string)) {
    return false
  }
  dispatch?.(state.tr.setNodeMarkup($from.before(), null, { tag: '', attributes: {} }))
  return true
}

const newLineOfCode: Command = (state, dispatch) => {
  if (state.selection.$from.parent.attrs.tag !== 'pre') return false
  dispatch?.(state.tr.insertText('\n').scrollIntoView())
  return true
}

const isHeading = ({ attrs }: Node) => /^h\d$/.test(attrs.tag as string)

/** A new line goes on like the one above it; after a heading comes plain text. */
const splitLine = splitBlockAs((line, isAtEnd) =>
  line.type === nodes.line && !(isAtEnd && isHeading(line)) ? { type: line.type, attrs: line.attrs } : null,
)

/** The text of a new line goes on like the one above it, too. */
const keepLooks =
  (command: Command): Command =>
  (state, dispatch, view) =>
    command(state, dispatch && ((tr) => {
      const isAfterHeading = isHeading(state.selection.$from.parent) && !isHeading(tr.selection.$from.parent)
      dispatch(isAfterHeading ? tr : tr.ensureMarks(marksAt(state)))
    }), view)

const breakLine: Command = (state, dispatch) => {
  dispatch?.(state.tr.replaceSelectionWith(nodes.break.create()).scrollIntoView())
  return true
}

const plugins = [
  history(),
  keymap({
    Enter: chainCommands(newLineOfCode, plainEmptyLine, keepLooks(chainCommands(splitItem, liftEmptyBlock, splitLine))),
    'Shift-Enter': breakLine,
    'Mod-b': format('bold'),
    'Mod-i': format('italic'),
    'Mod-u': format('underline'),
    'Mod-z': undo,
    'Mod-y': redo,
    'Shift-Mod-z': redo,
    // Since the key that leads on is taken.
    Escape: (_, __, view) => {
      view?.dom.blur()
      return true
    },
    Tab: format('indent', '+1'),
    'Shift-Tab': format('indent', '-1'),
  }),
  keymap(baseKeymap),
]

interface Listeners {
  /** The document changed. */
  change: () => void
  /** The cursor stands elsewhere, or its formats changed. */
  status: (status: Status) => void
  /** The picture that is chosen, by its place in the document. */
  picture: (pos: number | undefined) => void
  /** Something is put in from outside; `true` where that has been taken care of. */
  paste: (data: DataTransfer | null) => boolean
}

/** Keys of a phone, and of a keyboard that composes characters, have no names of their own. */
const writes = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  (key.length === 1 || ['Enter', 'Unidentified', 'Process'].includes(key)) && !ctrlKey && !metaKey

/** A plain text as it was copied, empty lines included. */
const readLines = (text: string, marks: readonly Mark[]) => {
  const lines = text.replaceAll('\t', '\u00a0\u00a0').split(/\r\n?|\n/)
  return Slice.maxOpen(Fragment.from(lines.map((line) => nodes.line.create(null, line ? schema.text(line, marks) : null))))
}

const isPlain = ({ type, attrs }: Node) =>
  type !== nodes.line || (/^p?$/.test(attrs.tag as string) && !Object.keys(attrs.attributes as Attributes).length)

/** The first line that is pasted comes as a heading or in the middle, as the others do, unless it joins words that are there. */
const withFirstLook = (slice: Slice, { selection: { $from, $to } }: EditorState) => {
  const { content, openStart, openEnd } = slice
  let first = content.firstChild
  for (let depth = 1; depth < openStart; depth++) first = first?.firstChild ?? null
  const joins = $from.parentOffset > 0 || $to.parentOffset < $to.parent.content.size || !isPlain($from.parent)
  return !openStart || !first || isPlain(first) || joins ? slice : new Slice(content, openStart - 1, openEnd)
}

/** Who puts something in before the first tap on the sheet goes on at its end. */
const stateOf = (content: string) => {
  const doc = readHtml(content)
  return EditorState.create({ doc, selection: Selection.atEnd(doc), plugins })
}

/** Where one writes: what the tools do to the document goes through here. */
export class Writing {
  readonly view: EditorView
  /** The document as it was loaded or saved last. */
  private origin: Node
  private status: Status = {}

  constructor(place: HTMLElement, content: string, label: string, listeners: Listeners) {
    this.view = new EditorView(
      { mount: place },
      {
        state: stateOf(content),
        attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': label },
        decorations: markPieces,
        transformPastedHTML: cleanHtml,
        transformPasted: (slice, { state }) => withFirstLook(new Slice(asWritten(slice.content), slice.openStart, slice.openEnd), state),
        scrollThreshold: { top: 16, right: 0, bottom: 48, left: 0 },
        scrollMargin: { top: 24, right: 0, bottom: 64, left: 0 },
        dispatchTransaction: (transaction) => {
          this.view.updateState(this.keepPicture(transaction))
          const { selection } = this.view.state
          const status = getStatus(this.view.state)
          if (JSON.stringify(status) !== JSON.stringify(this.status)) listeners.status((this.status = status))
          listeners.picture(
            selection instanceof NodeSelection && selection.node.type === nodes.image ? selection.from : undefined,
          )
          if (transaction.docChanged) listeners.change()
        },
        clipboardTextParser: (text, $context) => readLines(text, $context.marks()),
        // What is written or pasted while a picture is chosen goes below it, and not in its place.
        handleKeyDown: (_, event) => writes(event) && this.leavePicture() && event.key === 'Enter',
        handlePaste: (_, event) => (this.leavePicture() && false) || listeners.paste(event.clipboardData),
        handleDrop: (_, event, __, isMoved) => !isMoved && listeners.paste(event.dataTransfer),
        // Suggested and dictated words come without a key.
        handleDOMEvents: { beforeinput: (_, event) => this.takeWords(event) },
        handleClick: (_, __, event) => this.toggleCheck(event) || this.writeBelow(event),
      },
    )
    this.origin = this.view.state.doc
  }

  getContents() {
    const { doc } = this.view.state
    return { html: writeHtml(doc), text: doc.textBetween(0, doc.content.size, '\n') }
  }

  /** Begins with another document; the former one can't be brought back by undo. */
  setContents(content: string) {
    this.view.updateState(stateOf(content))
    this.markSaved()
  }

  markSaved() {
    this.origin = this.view.state.doc
  }

  get isChanged() {
    return !this.view.state.doc.eq(this.origin)
  }

  get isEmpty() {
    const { doc } = this.view.state
    return doc.childCount === 1 && doc.firstChild?.type === nodes.line && !doc.firstChild.content.size
  }

  format(name: string, value?: Value) {
    this.run(format(name, value))
  }

  removeFormat() {
    this.run(removeFormat)
  }

  undo() {
    this.run(undo)
  }

  redo() {
    this.run(redo)
  }

  clear() {
    const { tr, doc } = this.view.state
    this.view.dispatch(tr.replaceWith(0, doc.content.size, nodes.line.create()))
  }

  insertText(text: string) {
    this.leavePicture()
    const { tr, selection } = this.view.state
    this.view.dispatch(tr.insertText(text, selection.to).scrollIntoView())
  }

  insertDivider() {
    this.insertLine(nodes.divider.create())
  }

  insertImage(src: string) {
    const image = nodes.image.create({ tag: 'img', attributes: { src, alt: '图片', width: '90%', class: 'marginTopImg' } })
    this.insertLine(nodes.line.create(null, image))
  }

  /** Changes the picture at that place; without attributes it goes. */
  setPicture(pos: number, attributes: Attributes | undefined) {
    const { tr } = this.view.state
    if (attributes) tr.setNodeMarkup(pos, null, { tag: 'img', attributes }).setSelection(NodeSelection.create(tr.doc, pos))
    else tr.delete(pos, pos + 1)
    this.view.dispatch(tr)
  }

  pictureAt(pos: number) {
    const attributes = this.view.state.doc.nodeAt(pos)?.attrs.attributes as Attributes | undefined
    const element = this.view.nodeDOM(pos)
    return attributes && element instanceof HTMLImageElement ? { attributes, element } : undefined
  }

  focus() {
    this.view.focus()
  }

  blur() {
    this.view.dom.blur()
  }

  destroy() {
    this.view.destroy()
  }

  private run(command: Command) {
    command(this.view.state, this.view.dispatch, this.view)
  }

  /** Puts a block on a line of its own at the cursor, and the cursor on the line after it. */
  private insertLine(block: Node) {
    const { tr, selection } = this.view.state
    // What is chosen stays: the new comes after it.
    tr.setSelection(Selection.near(tr.doc.resolve(selection.to)))
    const { $from } = tr.selection
    const line = $from.parent
    let place = $from.before()
    if (!line.content.size) {
      tr.replaceWith(place, $from.after(), [block, line])
    } else if ($from.parentOffset === line.content.size) {
      place = $from.after()
      tr.insert(place, [block, nodes.line.create()])
    } else if (!$from.parentOffset) {
      tr.insert(place, block)
    } else {
      place = $from.pos + 1
      tr.split($from.pos).insert(place, block)
    }
    const next = tr.doc.resolve(place + block.nodeSize + 1)
    this.view.dispatch(tr.setSelection(TextSelection.near(next)).scrollIntoView())
  }

  /** Begins a line below the chosen picture, if there is one. */
  private leavePicture() {
    const { tr, selection } = this.view.state
    if (!(selection instanceof NodeSelection) || selection.node.type !== nodes.image) return false
    tr.split(selection.to)
    this.view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(selection.to + 2))).scrollIntoView())
    return true
  }

  /** The browser has already settled that they replace the chosen picture: they are put below it in its stead. */
  private takeWords(event: InputEvent) {
    if (!/^insert/.test(event.inputType) || !event.cancelable || !this.leavePicture() || !event.data) return false
    event.preventDefault()
    this.insertText(event.data)
    return true
  }

  /**
   * Words written by hand take the place of the chosen picture, and moving the cursor would break them off: the picture
   * comes back on a line above them.
   */
  private keepPicture(transaction: Transaction) {
    const { doc, selection: { from, to } } = this.view.state
    const next = this.view.state.apply(transaction)
    // By now the browser has made it a piece of text that is selected.
    const chosen = this.view.composing && to - from === 1 ? doc.nodeAt(from) : undefined
    if (chosen?.type !== nodes.image || !transaction.mapping.mapResult(from).deletedAfter) return next
    return next.apply(next.tr.insert(next.selection.$from.before(), nodes.line.create(null, chosen)))
  }

  /** The box of a check list stands left of its text. */
  private toggleCheck(event: MouseEvent) {
    const item = (event.target as Element).closest('li')
    const state = item?.dataset.list
    if (!item || !state?.endsWith('checked') || event.clientX >= item.getBoundingClientRect().left) return false
    const pos = this.view.posAtDOM(item, 0) - 1
    const { tr, doc } = this.view.state
    const attributes = doc.nodeAt(pos)?.attrs.attributes as Attributes
    const next = state === 'checked' ? 'unchecked' : 'checked'
    this.view.dispatch(tr.setNodeMarkup(pos, null, { tag: 'li', attributes: { ...attributes, 'data-list': next } }))
    return true
  }

  /** A tap below a last picture, table or divider begins a new line there. */
  private writeBelow(event: MouseEvent) {
    const { tr, doc } = this.view.state
    const last = doc.lastChild
    const element = this.view.dom.lastElementChild
    if (!last || !element || event.clientY <= element.getBoundingClientRect().bottom) return false
    if (last.type === nodes.line && last.lastChild?.type !== nodes.image) return false
    tr.insert(doc.content.size, nodes.line.create())
    this.view.dispatch(tr.setSelection(Selection.atEnd(tr.doc)).scrollIntoView())
    return true
  }
}

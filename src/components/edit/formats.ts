/*
 * Turns the tools' format names and values into ProseMirror commands, and reads the formats at the
 * selection back under the same names. Tables decide whether a name becomes a mark on the text,
 * inline style on the lines, a heading tag or a change of list. For looks and headings, setting
 * relies on reading: a value equal to the current status is taken away, so both directions must
 * agree on notation. Setting and reading first narrow a selection of the whole document to its
 * text. One detached element serves them as a shared CSS parser.
 */
import { toggleMark } from 'prosemirror-commands'
import type { Mark, MarkType, Node } from 'prosemirror-model'
import { liftListItem, sinkListItem, wrapInList } from 'prosemirror-schema-list'
import { AllSelection, TextSelection, type Command, type EditorState, type Transaction } from 'prosemirror-state'
import { table } from '@/runtime/table'
import { schema, without, type Attributes } from './schema'

/** The formats at the cursor, by the names and values that the tools use. */
export type Status = Partial<Record<string, string | number | true>>

export type Value = string | number | false | undefined

const { marks, nodes } = schema

/**
 * These become `look` marks, told apart by the CSS property in their `name`.
 */
const textLooks = table<string>({
  fontFamily: 'font-family',
  fontSize: 'font-size',
  color: 'color',
  backgroundColor: 'background-color',
  letterSpacing: 'letter-spacing',
})
/**
 * These are written into the style attribute of whole lines.
 */
const lineLooks = table<string>({
  align: 'text-align',
  lineHeight: 'line-height',
  marginTop: 'margin-top',
  marginBottom: 'margin-bottom',
  direction: 'direction',
})
const switches = table<MarkType>({
  bold: marks.bold,
  italic: marks.italic,
  underline: marks.underline,
  strike: marks.strike,
  ins: marks.ins,
})
/** Classes in which older documents say the same; a look set here takes their place. */
const olderClasses = table<RegExp>({ align: /^ql-align-/, direction: /^ql-direction-/ })

/**
 * Counted in em for each step.
 */
const indentStep = 2

/** With everything selected, the selection lies around the lines and lists, and not in them. */
const withTextSelected = (state: EditorState) => {
  // The document itself stays the same, so a transaction built on the returned state can still be
  // applied to the given one.
  const { doc, selection, tr } = state
  if (!(selection instanceof AllSelection)) return state
  return state.apply(tr.setSelection(TextSelection.between(doc.resolve(0), doc.resolve(doc.content.size))))
}

// Lines

const scratch = document.implementation.createHTMLDocument().createElement('p')

/**
 * The returned style is the shared scratch element's own; the next call overwrites it, so read
 * what you need before that.
 */
const styleOf = ({ style = '' }: Attributes) => {
  scratch.style.cssText = style
  return scratch.style
}

const withStyle = (attributes: Attributes, property: string, value: string): Attributes => {
  const style = styleOf(attributes)
  // An empty value removes the property. When that was the last one, the style attribute goes as
  // well.
  style.setProperty(property, value)
  return style.cssText ? { ...attributes, style: style.cssText } : without(attributes, 'style')
}

const withoutClass = (attributes: Attributes, older: RegExp | undefined): Attributes => {
  if (!older || !attributes.class) return attributes
  // Unrelated classes on the line are kept.
  const left = attributes.class.split(' ').filter((name) => !older.test(name))
  return left.length ? { ...attributes, class: left.join(' ') } : without(attributes, 'class')
}

type Change = (attributes: Attributes, tag: string) => { attributes: Attributes; tag?: string }

/**
 * Changing a node's attributes keeps its size, so positions found in the old document stay right
 * while the transaction grows.
 */
const changeLines = (state: EditorState, change: Change): Transaction => {
  const { tr } = state
  for (const { $from, $to } of state.selection.ranges) {
    state.doc.nodesBetween($from.pos, $to.pos, (node, pos) => {
      if (node.type !== nodes.line) return
      const { tag, attributes } = node.attrs as { tag: string; attributes: Attributes }
      // The line's own tag comes first, so a change that returns no `tag` leaves it alone, while
      // an empty one makes a plain line.
      tr.setNodeMarkup(pos, null, { tag, ...change(attributes, tag) })
    })
  }
  return tr
}

const lineAt = (state: EditorState): Node | undefined => {
  const { $from } = state.selection
  return $from.parent.type === nodes.line ? $from.parent : undefined
}

// Text

const lookMarks = (list: readonly Mark[], name: string) =>
  list.filter((mark) => mark.type === marks.look && mark.attrs.name === name)

/**
 * At a bare cursor, marks chosen for the next text come before those of the text around it. With a
 * selection, its first node speaks for the whole.
 */
export const marksAt = ({ selection, storedMarks }: EditorState): readonly Mark[] => {
  if (selection.empty) return storedMarks ?? selection.$from.marks()
  return selection.$from.nodeAfter?.marks ?? selection.$from.marks()
}

/** Several looks can lie on one text, so the former value of this one has to go first. */
const setLook = (state: EditorState, name: string, value: string | false): Transaction => {
  const { tr, selection } = state
  const mark = value && marks.look.create({ name, value })
  // Nothing is selected, so just the marks waiting for the next typed text change.
  if (selection.empty) {
    for (const former of lookMarks(marksAt(state), name)) tr.removeStoredMark(former)
    return mark ? tr.addStoredMark(mark) : tr
  }
  for (const { $from, $to } of selection.ranges) {
    state.doc.nodesBetween($from.pos, $to.pos, (node) => {
      // Each former value is removed from the whole range: with red and blue text selected, both
      // colours go before the new one is added.
      for (const former of lookMarks(node.marks, name)) tr.removeMark($from.pos, $to.pos, former)
    })
    // Without a mark, because the value was empty, this ends as a plain removal.
    if (mark) tr.addMark($from.pos, $to.pos, mark)
  }
  return tr
}

// Lists

const kinds = {
  ordered: { tag: 'ol', item: {} },
  bullet: { tag: 'ul', item: {} },
  check: { tag: 'ul', item: { 'data-list': 'unchecked' } },
} satisfies Record<string, { tag: string; item: Attributes }>

type ListKind = keyof typeof kinds

/**
 * Finds the innermost list around the start of the selection. The list is the parent of the item
 * found, which is why the search ends above depth 1.
 */
const listAround = (state: EditorState) => {
  const { $from } = state.selection
  for (let depth = $from.depth; depth > 1; depth--) {
    if ($from.node(depth).type !== nodes.item) continue
    const list = $from.node(depth - 1)
    const mark = ($from.node(depth).attrs.attributes as Attributes)['data-list'] ?? ''
    // A checklist can be marked on the list or on its rows; `endsWith` accepts both "checked" and
    // "unchecked".
    const isCheck = 'data-checked' in (list.attrs.attributes as Attributes) || mark.endsWith('checked')
    // An `ol` whose row says "bullet" counts as a bullet list.
    const kind: ListKind = isCheck ? 'check' : list.attrs.tag === 'ol' && mark !== 'bullet' ? 'ordered' : 'bullet'
    return { list, pos: $from.before(depth - 1), kind }
  }
}

/**
 * Rewrites the list and its direct rows; lists nested in those rows keep their kind.
 */
const setKind = (tr: Transaction, list: Node, pos: number, kind: ListKind) => {
  const { tag, item } = kinds[kind]
  tr.setNodeMarkup(pos, null, { tag, attributes: without(list.attrs.attributes as Attributes, 'data-checked') })
  list.forEach((row, offset) => {
    const attributes = { ...without(row.attrs.attributes as Attributes, 'data-list'), ...item }
    // Row offsets count from the list's content, which begins one position after the list itself.
    tr.setNodeMarkup(pos + 1 + offset, null, { tag: 'li', attributes })
  })
}

const setList =
  (kind: ListKind): Command =>
  (state, dispatch) => {
    const around = listAround(state)
    // Asking for the kind that is already there takes the item out of its list.
    if (around?.kind === kind) return liftListItem(nodes.item)(state, dispatch)
    if (around) {
      const { tr } = state
      setKind(tr, around.list, around.pos, kind)
      dispatch?.(tr)
      return true
    }
    return wrapInList(nodes.list, { tag: kinds[kind].tag, attributes: {} })(state, (tr) => {
      // The new list exists only after the wrapping, so it is looked up in a trial state. Its
      // position fits the same transaction, which then gets the row attributes too and stays one
      // step to undo.
      const made = listAround(state.apply(tr))
      if (made) setKind(tr, made.list, made.pos, kind)
      dispatch?.(tr)
    })
  }

/** A new list inside another counts as that one does. */
const sinkItem: Command = (state, dispatch) =>
  sinkListItem(nodes.item)(state, dispatch && ((tr) => {
    const outer = listAround(state)!.list.attrs as { tag: string; attributes: Attributes }
    const { pos } = listAround(state.apply(tr))!
    // If the item joined a nested list that was already there, the old document has a node at this
    // position and that list keeps its looks. Otherwise the list is new and copies the outer one,
    // apart from its starting number.
    if (!state.doc.nodeAt(pos)) tr.setNodeMarkup(pos, null, { ...outer, attributes: without(outer.attributes, 'start') })
    dispatch(tr)
  }))

const indent =
  (steps: number): Command =>
  (state, dispatch) => {
    // In a list, a step means nesting: deeper for a positive number, one level out otherwise.
    if (listAround(state)) return (steps > 0 ? sinkItem : liftListItem(nodes.item))(state, dispatch)
    const tr = changeLines(state, (attributes) => {
      // From 2em, one step back gives 0, and the empty value then removes the padding; it never
      // goes below that.
      const width = Math.max(0, (parseFloat(styleOf(attributes).paddingLeft) || 0) + steps * indentStep)
      return { attributes: withStyle(attributes, 'padding-left', width ? `${width}em` : '') }
    })
    dispatch?.(tr)
    return true
  }

// What the tools call

const formatText = (name: string, value?: Value): Command => {
  // Gives the value to write, or an empty string when there is none or the same one is already
  // set, which the setters take as removal.
  const toggled = (state: EditorState) => {
    const isSet = getStatus(state)[name] === (name === 'header' ? levelOf(value) : value)
    return !value || isSet ? '' : String(value)
  }
  // For `script`, anything other than "sub" means superscript.
  const mark = switches[name] ?? (name === 'script' && (value === 'sub' ? marks.sub : marks.sup))
  if (mark) return toggleMark(mark)
  if (name === 'list') return setList(value as ListKind)
  if (name === 'indent') return indent(Number(value))
  return (state, dispatch) => {
    const given = toggled(state)
    if (textLooks[name]) {
      dispatch?.(setLook(state, textLooks[name], given))
    } else if (lineLooks[name]) {
      const property = lineLooks[name]
      const change: Change = (attributes) => ({
        attributes: withStyle(withoutClass(attributes, olderClasses[name]), property, given),
      })
      dispatch?.(changeLines(state, change))
    } else if (name === 'header') {
      dispatch?.(changeLines(state, (attributes) => ({ attributes, tag: given && `h${levelOf(value)}` })))
    } else {
      // Tells the caller that the name is unknown and nothing was dispatched.
      return false
    }
    return true
  }
}

/**
 * Applies a format; one that is already there in the same way is taken away again. Of a line or list, it leaves what
 * was chosen for the text that comes next.
 */
export const format = (name: string, value?: Value): Command => (state, dispatch) =>
  formatText(name, value)(withTextSelected(state), dispatch && ((tr) =>
    dispatch(tr.docChanged ? tr.setStoredMarks(state.storedMarks) : tr)))

/** 1, "1" and "H1" name the same heading. */
const levelOf = (value: Value) => Number(String(value).replace(/^h/i, ''))

const olderValue = ({ class: names = '' }: Attributes, older: RegExp | undefined) => {
  const found = older && names.split(' ').find((name) => older.test(name))
  // The part after the prefix is the value: "ql-align-right" gives "right".
  return found?.replace(older!, '')
}

/** Colours are read back in another notation than they are written in. */
const plain = (value: string) => {
  // "rgb(0, 0, 255)" becomes "#0000ff", the form in which the tools pass it. Values in any other
  // notation come back unchanged.
  const found = /^rgb\((\d+), (\d+), (\d+)\)$/.exec(value)
  return found ? `#${found.slice(1).map((part) => Number(part).toString(16).padStart(2, '0')).join('')}` : value
}

export const getStatus = (given: EditorState): Status => {
  const state = withTextSelected(given)
  const status: Status = {}
  const around = marksAt(state)
  for (const [name, type] of Object.entries(switches)) if (type.isInSet(around)) status[name] = true
  if (marks.sub.isInSet(around)) status.script = 'sub'
  if (marks.sup.isInSet(around)) status.script = 'super'
  for (const [name, property] of Object.entries(textLooks)) {
    // If several marks of one property lie on the text, the last one is reported.
    const last = lookMarks(around, property).at(-1)
    if (last) status[name] = plain(last.attrs.value as string)
  }
  const line = lineAt(state)
  if (line) {
    const attributes = line.attrs.attributes as Attributes
    const style = attributes.style ? styleOf(attributes) : undefined
    for (const [name, property] of Object.entries(lineLooks)) {
      // Inline style wins; the older class is consulted when the style says nothing.
      const value = style?.getPropertyValue(property) || olderValue(attributes, olderClasses[name])
      if (value) status[name] = value
    }
    // A line that is no heading gives no match, and the empty list keeps the destructuring from
    // failing.
    const [, level] = /^h(\d)$/.exec(line.attrs.tag as string) ?? []
    if (level) status.header = Number(level)
  }
  const list = listAround(state)
  if (list) status.list = list.kind
  return status
}

/** Leaves plain text in plain lines; links stay. */
export const removeFormat: Command = (state, dispatch) => {
  // Lines lose their attributes and heading tag, but the lists around them stay.
  const tr = changeLines(state, () => ({ attributes: {}, tag: '' }))
  for (const { $from, $to } of state.selection.ranges) {
    for (const type of Object.values(marks)) if (type !== marks.link) tr.removeMark($from.pos, $to.pos, type)
  }
  // An empty list, not null: null would let the next typed text take on the marks around the
  // cursor again.
  tr.setStoredMarks([])
  dispatch?.(tr)
  return true
}

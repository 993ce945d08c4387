/*
 * Defines the ProseMirror schema through which readHtml parses and writeHtml serializes. Most
 * nodes record an element's tag and attributes through `keep` and play them back through `write`,
 * while inline styles are split into one `look` mark for each property. Order carries meaning
 * here: rules of equal priority are tried as declared, so `line` gets an element before `box`
 * does, and marks declared earlier wrap those declared later.
 */
import { Schema, type Attrs, type DOMOutputSpec, type MarkSpec, type NodeSpec, type TagParseRule } from 'prosemirror-model'
import { boxTags } from '../html'

// What a document may hold: all that cleaned HTML can. Every element keeps its tag and attributes, so
// that a document written elsewhere leaves the editor as it came.

export type Attributes = Record<string, string>

/**
 * Gives a new object, because documents share their attribute objects and must not see them
 * change.
 */
export const without = (attributes: Attributes, name: string): Attributes =>
  Object.fromEntries(Object.entries(attributes).filter(([key]) => key !== name))

const boxes = boxTags.join()
/**
 * Also decides in writeHtml whether bare text follows a block and can stay without a paragraph.
 */
export const blockTags = `${boxes},p,pre,h1,h2,h3,h4,h5,h6,ul,ol,li,table,hr`
/**
 * Limits the look rules to inline elements; the style of a paragraph stays among its own
 * attributes.
 */
const inlineTags = 'span,strong,b,em,i,u,ins,s,strike,del,sub,sup,small,code,font,a'

/** What a piece of text can wear; its class counts as one more. */
const looks = [
  ...['class', 'color', 'background-color', 'font-family', 'font-size', 'letter-spacing', 'line-height', 'direction'],
  ...['text-decoration-line', 'font-weight', 'font-style', 'vertical-align', 'white-space', 'display'],
  ...['width', 'height', 'max-width', 'text-align', 'text-indent'],
  ...['margin', 'padding'].flatMap((name) => ['top', 'right', 'bottom', 'left'].map((side) => `${name}-${side}`)),
]

const attributesOf = (element: HTMLElement): Attributes =>
  Object.fromEntries([...element.attributes].map(({ name, value }) => [name, value]))

/**
 * The tag may be a list of selectors. When `only` refuses an element, the rule answers false and
 * the parser tries the next one.
 */
const keep = (tag: string, only: (element: HTMLElement) => boolean = () => true): TagParseRule => ({
  tag,
  getAttrs: (element) =>
    only(element) && { tag: element.tagName.toLowerCase(), attributes: attributesOf(element) },
})

/**
 * The defaults let ProseMirror create the node without being given attributes, for instance to
 * fill required content.
 */
const kept = (tag: string): NodeSpec['attrs'] => ({ tag: { default: tag }, attributes: { default: {} } })
const write = ({ attrs }: { attrs: Attrs }): DOMOutputSpec => [attrs.tag as string, attrs.attributes as Attributes, 0]
/**
 * A leaf has no content, and ProseMirror throws if its output has the 0 that marks the place for
 * content.
 */
const writeLeaf = ({ attrs }: { attrs: Attrs }): DOMOutputSpec => [attrs.tag as string, attrs.attributes as Attributes]

/**
 * A div with only words is a line; one that holds a paragraph fails here and becomes a box, with
 * any words beside the paragraph as a bare line.
 */
const holdsText = (element: HTMLElement) => !element.querySelector(blockTags)

/**
 * `line` comes first in the block group, which makes it the block that ProseMirror creates by
 * default.
 */
const nodes = {
  /** One line or paragraph of text; without a tag it is text that stood bare in its place. */
  line: {
    group: 'block',
    content: 'inline*',
    attrs: kept(''),
    parseDOM: [
      { ...keep('pre'), preserveWhitespace: 'full' },
      keep('p,h1,h2,h3,h4,h5,h6'),
      keep(boxes, holdsText),
    ],
    // The sheet shows bare text as a paragraph; writeHtml replaces this rule to tell the two
    // apart.
    toDOM: ({ attrs }) => [(attrs.tag as string) || 'p', attrs.attributes as Attributes, 0],
  },
  doc: { content: 'block+' },
  box: { group: 'block', content: 'block+', attrs: kept('div'), parseDOM: [keep(boxes)], toDOM: write },
  list: { group: 'block', content: 'item+', attrs: kept('ul'), parseDOM: [keep('ul,ol')], toDOM: write },
  item: { content: 'block+', defining: true, attrs: kept('li'), parseDOM: [keep('li')], toDOM: write },
  table: { group: 'block', content: 'rows+', isolating: true, attrs: kept('table'), parseDOM: [keep('table')], toDOM: write },
  rows: { content: 'row+', attrs: kept('tbody'), parseDOM: [keep('thead,tbody,tfoot')], toDOM: write },
  row: { content: 'cell+', attrs: kept('tr'), parseDOM: [keep('tr')], toDOM: write },
  cell: { content: 'block+', isolating: true, attrs: kept('td'), parseDOM: [keep('td,th')], toDOM: write },
  divider: { group: 'block', attrs: kept('hr'), parseDOM: [keep('hr')], toDOM: writeLeaf },
  image: { group: 'inline', inline: true, attrs: kept('img'), parseDOM: [keep('img[src]')], toDOM: writeLeaf },
  break: { group: 'inline', inline: true, selectable: false, parseDOM: [{ tag: 'br' }], toDOM: () => ['br'] },
  text: { group: 'inline' },
} satisfies Record<string, NodeSpec>

/**
 * Takes bold, bolder and 600 to 900; a weight of 500 stays a look.
 */
const isBold = ({ style }: HTMLElement) => /^(bold|[6-9]00)/.test(style.fontWeight)

/**
 * The first tag is the one written, so b leaves as strong. A `parseDOM` in `more` replaces the
 * default rule.
 */
const mark = (tags: string, more: Partial<MarkSpec> = {}): MarkSpec => {
  const [first = ''] = tags.split(',')
  return { parseDOM: [{ tag: tags }], toDOM: () => [first, 0], ...more }
}

/**
 * A mark normally excludes its own type; the empty `excludes` of `look` lets one text have both a
 * color and a font size.
 */
const marks = {
  link: { attrs: kept('a'), inclusive: false, parseDOM: [keep('a')], toDOM: write },
  font: { attrs: kept('font'), parseDOM: [keep('font')], toDOM: write },
  look: {
    attrs: { name: {}, value: {} },
    excludes: '',
    // The element's own meaning is read by the rules after these.
    parseDOM: looks.map((name) => ({
      tag: `:is(${inlineTags})[${name === 'class' ? name : `style*="${name}"`}]`,
      consuming: false,
      getAttrs: (element: HTMLElement) => {
        // The selector only searches the style for a substring: background-color also matches the
        // rule for color, whose value is then empty, so no mark results.
        const value = name === 'class' ? element.className : element.style.getPropertyValue(name)
        return value && !(name === 'font-weight' && isBold(element)) ? { name, value } : false
      },
    })),
    toDOM: ({ attrs }) => {
      const { name, value } = attrs as { name: string; value: string }
      return ['span', name === 'class' ? { class: value } : { style: `${name}: ${value};` }, 0]
    },
  },
  bold: mark('strong,b', {
    parseDOM: [
      { tag: `:is(${inlineTags})[style*="font-weight"]`, consuming: false, getAttrs: (element) => isBold(element) && null },
      { tag: 'strong,b', getAttrs: ({ style }) => !/normal|400/.test(style.fontWeight) && null },
    ],
  }),
  italic: mark('em,i'),
  underline: mark('u'),
  ins: mark('ins'),
  strike: mark('s,strike,del'),
  sub: mark('sub', { excludes: 'sub sup' }),
  sup: mark('sup', { excludes: 'sub sup' }),
  small: mark('small'),
  code: mark('code'),
} satisfies Record<string, MarkSpec>

export const schema = new Schema({ topNode: 'doc', nodes, marks })

import { type MarkSpec, type MarkType, type NodeSpec, type NodeType, Schema } from 'prosemirror-model'
import { AutolinkFlag } from '../../../toolkit/notes/noteStyles'

/** All that can be set on a selection. "bullet" and "number" are styles of lines, the others of text. */
export const TextStyles = {
  bold: 'bold',
  italic: 'italic',
  strike: 'strike',
  underline: 'underline',
  frozen: 'frozen',
  bullet: 'bullet',
  number: 'number',
  code: 'code',
  quote: 'quote',
  href: 'href',
} as const
export type TextStyle = keyof typeof TextStyles
export type ListStyle = 'bullet' | 'number'

export const isTextStyle = (name: string): name is TextStyle => Object.hasOwn(TextStyles, name)
export const isListStyle = (name: string): name is ListStyle => name === 'bullet' || name === 'number'

export const FROZEN_COLOR_VARIABLE = '--notes-editor-frozen-background-color'

/** Is written as the first of the elements, and read from all. */
function markOfElements(written: string, ...others: readonly string[]): MarkSpec {
  return { toDOM: () => [written, 0], parseDOM: [written, ...others].map(tag => ({ tag })) }
}

const nodes = {
  doc: { content: '(line | list)+' },
  line: { content: 'inline*', toDOM: () => ['div', 0], parseDOM: [{ tag: 'div' }] },
  bullet: { group: 'list', content: 'item+', toDOM: () => ['ul', 0] },
  number: {
    group: 'list',
    content: 'item+',
    attrs: { start: { default: 1 } },
    toDOM: ({ attrs }) => ['ol', attrs.start === 1 ? {} : attrs, 0],
  },
  item: { content: 'line list*', defining: true, toDOM: () => ['li', 0], parseDOM: [{ tag: 'li' }] },
  text: { group: 'inline' },
  lineBreak: {
    group: 'inline',
    inline: true,
    selectable: false,
    leafText: () => '\n',
    toDOM: () => ['br'],
    parseDOM: [{ tag: 'br' }],
  },
  picture: {
    group: 'inline',
    inline: true,
    attrs: { src: {}, alt: { default: null }, width: { default: null }, height: { default: null } },
    leafText: () => '\ufffc',
    toDOM: ({ attrs }) => ['img', attrs],
  },
} satisfies Record<string, NodeSpec>

// From the outside in. The link is innermost: readers of saved notes take its text only when it holds no markup.
const marks = {
  frozen: {
    toDOM: () => [
      'span',
      { class: 'notes-editor-frozen', style: `background-color: var(${FROZEN_COLOR_VARIABLE}, lightgray)` },
      0,
    ],
  },
  quote: markOfElements('q'),
  bold: markOfElements('strong', 'b'),
  italic: markOfElements('em', 'i'),
  underline: markOfElements('u'),
  strike: markOfElements('del', 's', 'strike'),
  code: markOfElements('code'),
  [AutolinkFlag]: { ...markOfElements(AutolinkFlag), inclusive: false },
  href: { attrs: { href: {} }, inclusive: false, toDOM: ({ attrs }) => ['a', attrs, 0] },
} satisfies Record<string, MarkSpec>

/** A note is a row of lines, some of them items of lists. Marks and lists are named after their styles. */
export const noteSchema = new Schema({ nodes, marks })

export const nodeTypes: Readonly<Record<keyof typeof nodes, NodeType>> = noteSchema.nodes
export const markTypes: Readonly<Record<keyof typeof marks, MarkType>> = noteSchema.marks

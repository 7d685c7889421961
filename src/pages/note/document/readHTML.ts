import { Mark, type MarkType, type Node } from 'prosemirror-model'
import { documentOf, type Line, type List } from './lines'
import { FROZEN_COLOR_VARIABLE, markTypes, nodeTypes, noteSchema } from './schema'

/**
 * The note that cleaned HTML stands for. Blocks of any kind become lines. Blanks stay as they are, but for those around
 * a line end of the source, which only lay the markup out.
 */
export function readNote(container: Element): Node {
  const writer = new LineWriter()
  readBlock(container, { marks: Mark.none, lists: [], item: null, isPreformatted: false }, writer)
  return documentOf(writer.lines)
}

/** What the elements around a node make of it. */
interface Context {
  readonly marks: readonly Mark[]
  readonly lists: readonly List[]
  readonly item: Element | null
  readonly isPreformatted: boolean
}

const blockName =
  /^(div|p|h[1-6r]|blockquote|pre|address|section|article|aside|header|footer|main|nav|fig\w+|[uod]l|li|d[td]|table|caption|t[rhd]|thead|tbody|tfoot)$/

export const isBlock = (node: ChildNode | null) => node instanceof Element && blockName.test(node.localName)

function readBlock(element: Element, context: Context, writer: LineWriter): void {
  writer.endLine()
  const lineCount = writer.lines.length
  readChildren(element, context, writer)
  writer.endLine()
  const isEmptyItem = element === context.item && writer.lines.length === lineCount
  if (isEmptyItem) writer.addLine([], context)
}

function readChildren(parent: Element, context: Context, writer: LineWriter): void {
  for (let node = parent.firstChild; node; node = node.nextSibling) {
    if (node instanceof Text) readText(node, context, writer)
    else if (node instanceof HTMLElement) readElement(node, contextWithin(node, context), writer)
  }
}

function readElement(element: HTMLElement, context: Context, writer: LineWriter): void {
  if (isBlock(element)) readBlock(element, context, writer)
  else if (element.localName === 'br') writer.write(nodeTypes.lineBreak.create(), context)
  else if (element.localName === 'img') readPicture(element, context, writer)
  else readChildren(element, context, writer)
}

function readPicture(element: Element, context: Context, writer: LineWriter): void {
  const [src, alt, width, height] = ['src', 'alt', 'width', 'height'].map(name => element.getAttribute(name))
  if (src) writer.write(nodeTypes.picture.create({ src, alt, width, height }), context)
}

function readText(node: Text, context: Context, writer: LineWriter): void {
  if (!writer.isInLine && isGapBetweenBlocks(node)) return
  const sourceLines = node.data.split('\n')
  sourceLines.forEach((sourceLine, index) => {
    let text = sourceLine
    if (context.isPreformatted) {
      if (index > 0) writer.write(nodeTypes.lineBreak.create(), context)
    } else {
      if (index > 0) writer.separate(context)
      if (index > 0) text = text.replace(/^[ \t]+/, '')
      if (index < sourceLines.length - 1) text = text.trimEnd()
    }
    if (text) writer.write(noteSchema.text(text), context)
  })
}

function isGapBetweenBlocks({ data, parentElement, previousSibling, nextSibling }: Text): boolean {
  // The line of an item stands right before its inner list, also when it is only blanks.
  const isLineOfItem =
    parentElement?.localName === 'li' && !previousSibling && /^[OU]L$/.test(nextSibling?.nodeName ?? '')
  return /^[ \t\n]*$/.test(data) && (isBlock(previousSibling) || isBlock(nextSibling)) && !isLineOfItem
}

function contextWithin(element: HTMLElement, outer: Context): Context {
  const context = { ...outer, marks: marksWithin(element, outer.marks) }
  switch (element.localName) {
    case 'ul':
      return { ...context, lists: [...outer.lists, { style: 'bullet', start: 1 }], item: null }
    case 'ol':
      return { ...context, lists: [...outer.lists, { style: 'number', start: startOf(element) }], item: null }
    case 'li':
      return { ...context, item: element }
    case 'pre':
      return { ...context, isPreformatted: true }
    default:
      return context
  }
}

const startOf = (list: HTMLElement) => (list instanceof HTMLOListElement ? list.start : 1)

const marksByElementName: ReadonlyMap<string | undefined, MarkType> = new Map(
  Object.values(markTypes).flatMap(type => (type.spec.parseDOM ?? []).map(rule => [rule.tag, type] as const)),
)

/** Old notes and web pages style text by CSS. A value may also take a mark away: `<b style="font-weight: normal">`. */
const styleRules: readonly (readonly [type: MarkType, property: string, on: RegExp, off?: RegExp])[] = [
  [markTypes.bold, 'font-weight', /^(bold|[6-9]\d\d)/, /^(normal|lighter|[1-5]\d\d)/],
  [markTypes.italic, 'font-style', /^(italic|oblique)/, /^normal/],
  [markTypes.underline, 'text-decoration', /underline/],
  [markTypes.strike, 'text-decoration', /line-through/],
  [markTypes.frozen, 'background-color', new RegExp(FROZEN_COLOR_VARIABLE)],
]

function marksWithin(element: HTMLElement, outer: readonly Mark[]): readonly Mark[] {
  let marks = marksByElementName.get(element.localName)?.create().addToSet(outer) ?? outer
  const href = element.localName === 'a' && element.getAttribute('href')
  if (href) marks = markTypes.href.create({ href }).addToSet(marks)
  if (!element.hasAttribute('style')) return marks
  for (const [type, property, on, off] of styleRules) {
    const value = element.style.getPropertyValue(property)
    if (on.test(value)) marks = type.create().addToSet(marks)
    else if (off?.test(value)) marks = type.removeFromSet(marks)
  }
  return marks
}

class LineWriter {
  readonly lines: (Line & Pick<Context, 'item'>)[] = []
  private open: { readonly content: Node[]; readonly context: Context } | null = null
  private separator: Node | null = null

  get isInLine(): boolean {
    return this.open !== null
  }

  write(node: Node, context: Context): void {
    this.open ??= { content: [], context }
    if (this.separator && node.type !== nodeTypes.lineBreak) this.open.content.push(this.separator)
    this.separator = null
    this.open.content.push(node.mark(context.marks))
  }

  /** A blank that counts only between two words of a line. */
  separate({ marks }: Context): void {
    const last = this.open?.content.at(-1)
    if (last && last.type !== nodeTypes.lineBreak) this.separator ??= noteSchema.text(' ', marks)
  }

  endLine(): void {
    if (!this.open) return
    const { content, context } = this.open
    // The last line break of a block shows no line of its own.
    if (content.at(-1)?.type === nodeTypes.lineBreak) content.pop()
    this.addLine(content, context)
    this.open = null
    this.separator = null
  }

  /** The paragraphs of one item stay one item, with line breaks between them. */
  addLine(content: readonly Node[], { lists, item }: Context): void {
    const before = item && this.lines.at(-1)?.item === item ? this.lines.pop() : null
    const whole = before ? [...before.node.children, nodeTypes.lineBreak.create(), ...content] : content
    this.lines.push({ node: nodeTypes.line.create(null, whole), lists, item })
  }
}

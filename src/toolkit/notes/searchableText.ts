import { inertDocument, parseInertHTML } from './inertHTML'

/** The text that the finder searches: all texts of the HTML, and a line feed after each block and line break. */
export function searchableTextOf(html: string): string {
  return textOf(piecesOf(parseInertHTML(html)))
}

/** The searchable text of an HTML fragment, whose changes are written through to the markup. */
export interface SearchableText {
  /** As it is after the replacements so far. */
  text(): string
  /** The new text takes the markup of the range's start. A range that isn't within the text changes nothing. */
  replace(start: number, length: number, replacement: string): void
  /** Without the elements that hold nothing, or nothing but blanks; those stay. */
  finishHTML(): string
}

export function openSearchableText(htmlOrNode: string | Node): SearchableText {
  const container = parseInertHTML(typeof htmlOrNode === 'string' ? htmlOrNode : outerHTMLOf(htmlOrNode))
  const pieces = piecesOf(container)
  let text = textOf(pieces)
  return {
    text: () => text,
    replace(start, length, replacement) {
      if (start + length > text.length) return
      replaceInPieces(pieces, start, start + length, replacement)
      text = text.slice(0, start) + replacement + text.slice(start + length)
    },
    finishHTML() {
      removeEmptyElements(container)
      return container.innerHTML
    },
  }
}

function outerHTMLOf(node: Node): string {
  const wrapper = inertDocument().createElement('div')
  wrapper.append(inertDocument().importNode(node, true))
  return wrapper.innerHTML
}

interface Piece {
  /** Null for the line feed after a block. */
  readonly node: Text | null
  text: string
}

const endsLine = /^(div|p|li|h[1-6]|pre|blockquote|address|br)$/

function piecesOf(parent: Element, pieces: Piece[] = []): Piece[] {
  for (let node = parent.firstChild; node; node = node.nextSibling) {
    if (node instanceof Text) pieces.push({ node, text: node.data })
    if (!(node instanceof Element)) continue
    piecesOf(node, pieces)
    if (endsLine.test(node.localName)) pieces.push({ node: null, text: '\n' })
  }
  return pieces
}

const textOf = (pieces: readonly Piece[]) => pieces.map(piece => piece.text).join('')

function replaceInPieces(pieces: readonly Piece[], start: number, end: number, replacement: string): void {
  const touched: { readonly piece: Piece; readonly offset: number }[] = []
  let offset = 0
  for (const piece of pieces) {
    if (offset >= end) break
    if (offset + piece.text.length > start) touched.push({ piece, offset })
    offset += piece.text.length
  }
  // A line feed is not in the markup: a replacement written into it would get lost.
  const receiver = touched.find(({ piece }) => piece.node) ?? touched[0]
  for (const { piece, offset } of touched) {
    const before = piece.text.slice(0, Math.max(0, start - offset))
    piece.text = before + (piece === receiver?.piece ? replacement : '') + piece.text.slice(end - offset)
    if (piece.node) piece.node.data = piece.text
  }
}

const onlyBlanks = /^[^\S\u00a0]*$/

function removeEmptyElements(container: Element): void {
  // Backwards, so that an element is looked at after all that it holds.
  for (const element of [...container.querySelectorAll('*')].reverse()) {
    if (element.firstElementChild || !onlyBlanks.test(element.innerHTML)) continue
    const hasClosingTag = element.outerHTML.endsWith(`</${element.localName}>`)
    if (hasClosingTag) element.replaceWith(...element.childNodes)
  }
}

import { isStructurallyEqual } from '../../../basics/equality'
import type { TitleSpan } from '../../../document/repository/elements'
import { styleFromTextAttributes, type TextStyle, textAttributesFromCss } from '../../../layout/style/text/textStyles'
import { OfficeListSign } from '../../../toolkit/copiedHTML/officeLists'
import { Hidden, OtherBlocks, ShownAsBlock, SideBySide } from '../../../toolkit/copiedHTML/shownElements'
import { keepsWhiteSpaceAround, keepsWhiteSpaceIn } from '../../../toolkit/copiedHTML/whiteSpace'
import { parseInertPage } from '../../../toolkit/notes/inertHTML'
import { normalizeLineBreaks, plainTextOf } from '../../../toolkit/text/textSpan'
import { parseInlineStyleDeclarations, unescapeHTMLText } from './htmlFragments'

const tagSet = (tags: string) => new Set(tags.split(' '))

export const HTMLIgnoredTags = tagSet('head meta link script style title noscript select')
export const HTMLContainerTags = tagSet(
  'div html body article section header footer nav aside main blockquote dl dt dd',
)
export const HTMLBlockTags = tagSet(
  'div p h1 h2 h3 h4 h5 h6 ul ol li blockquote pre table tr td th thead tbody tfoot article section header footer nav ' +
    'aside main figure figcaption address hr dl dt dd',
)

export const plainTextOfHTML = (html: string) => plainTextOf(textSpansFromHTMLNodes([parseInertPage(html)]))

interface Surroundings {
  readonly style: TextStyle
  readonly keepsWhiteSpace: boolean
}

/**
 * The text as a browser shows it, with a tab between cells and no white space at its ends. Elements that are left out
 * still part the lines around them.
 */
export function textSpansFromHTMLNodes(
  nodes: Iterable<Node>,
  isLeftOut: (element: Element) => boolean = () => false,
): readonly TitleSpan[] {
  const runs: { text: string; readonly style: TextStyle }[] = []
  /** The white space since the last word. It shows only if another one follows. */
  let gap = ''
  let styleOfGap: TextStyle = {}

  function addRun(text: string, style: TextStyle): void {
    const last = runs.at(-1)
    if (last && isStructurallyEqual(last.style, style)) last.text += text
    else runs.push({ text, style })
  }

  function addText(data: string, { style, keepsWhiteSpace }: Surroundings): void {
    const text = normalizeLineBreaks(keepsWhiteSpace ? data : data.replace(/[ \t\n\r\f]+/g, ' '))
    const words = text.trim()
    const start = words === '' ? text.length : text.length - text.trimStart().length
    const blanks = text.slice(0, start)
    if (gap === '') styleOfGap = style
    if (gap === '' || blanks !== ' ' || keepsWhiteSpace) gap += blanks
    if (words === '') return
    if (gap !== '' && runs.length > 0) addRun(gap, styleOfGap)
    addRun(words, style)
    gap = text.slice(start + words.length)
    styleOfGap = style
  }

  function addToGap(sign: '\t' | '\n'): void {
    gap = gap === ' ' ? sign : gap + sign
  }

  function endLine(): void {
    if (!/[\t\n]$/.test(gap)) addToGap('\n')
  }

  /** Where two elements set the same attribute, the outer one wins. */
  function addChildrenOf(element: Element, outer: Surroundings): void {
    const surroundings = {
      style: { ...styleOfElement(element), ...outer.style },
      keepsWhiteSpace: keepsWhiteSpaceIn(element) ?? outer.keepsWhiteSpace,
    }
    for (const child of element.childNodes) addNode(child, surroundings)
  }

  function addNode(node: Node, surroundings: Surroundings): void {
    if (node.parentElement?.matches(SideBySide)) addText(' ', surroundings)
    if (node instanceof Text) addText(unescapeHTMLText(node.data), surroundings)
    if (!(node instanceof Element) || HTMLIgnoredTags.has(node.localName)) return
    if (node.matches(`${OfficeListSign}, ${Hidden}`)) return
    const tag = node.localName
    if (tag === 'img') addText(emojiOf(node), surroundings)
    else if (tag === 'br') addToGap('\n')
    else if (isLeftOut(node)) endLine()
    else if (tag === 'td' || tag === 'th') {
      if (node.previousElementSibling) addToGap('\t')
      const [gapBefore, last, length] = [gap, runs.at(-1), runs.at(-1)?.text.length]
      addChildrenOf(node, surroundings)
      // The last line of a cell ends with its row.
      gap = runs.at(-1) === last && last?.text.length === length ? gapBefore : ''
    } else {
      const isBlock =
        [HTMLBlockTags, HTMLContainerTags].some(tags => tags.has(tag)) ||
        node.matches(`${OtherBlocks}, ${ShownAsBlock}`)
      if (isBlock) endLine()
      addChildrenOf(node, surroundings)
      // The last cell of the row may be empty.
      if (tag === 'tr' && gap.endsWith('\t')) addToGap('\n')
      if (isBlock) endLine()
    }
  }

  for (const node of nodes) addNode(node, { style: {}, keepsWhiteSpace: keepsWhiteSpaceAround(node) })
  return runs.map(({ text, style }) => ({ text, ...style }))
}

/** Chats and mails show these as pictures, and tell the sign or its name between colons. */
function emojiOf(picture: Element): string {
  const text = picture.getAttribute('alt') ?? ''
  return /^(\P{L}+|:\S+:)$/u.test(text) ? text : ''
}

const HTMLMarkHighlightColor = '#FFFF00'

const STYLE_OF_TAG = new Map<string, TextStyle>([
  ['strong', { fontWeight: '700' }],
  ['b', { fontWeight: '700' }],
  ['em', { fontStyle: 'italic' }],
  ['i', { fontStyle: 'italic' }],
  ['u', { textDecoration: 'underline' }],
  ['s', { textDecoration: 'line-through' }],
  ['strike', { textDecoration: 'line-through' }],
  ['del', { textDecoration: 'line-through' }],
  ['mark', { textBackgroundColor: HTMLMarkHighlightColor }],
])

/** Browsers write the looks of the whole page onto what they copy: the outermost elements, and a span for loose text. */
const HAS_LOOKS_OF_PAGE = '[style*="-webkit-text-stroke-width"]'

function styleOfElement(element: Element): TextStyle {
  const tag = element.localName
  const css = element.matches(`:is(span, mark):not(${HAS_LOOKS_OF_PAGE})`) ? element.getAttribute('style') : null
  const { textColor, ...own } = textAttributesFromCss(parseInlineStyleDeclarations(css ?? ''))
  // Pages with transparent text show something else in its place: a scanned page, or a colorful background.
  const visible = textColor?.a === 0 ? own : { ...own, textColor }
  return { ...STYLE_OF_TAG.get(tag), ...styleFromTextAttributes(visible) }
}

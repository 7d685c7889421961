import type { TitleSpan } from '../../../document/repository/elements'
import { styleFromTextAttributes, type TextStyle, textAttributesFromCss } from '../../../layout/style/text/textStyles'
import { plainTextOf } from '../../../toolkit/text/textSpan'
import { parseHTMLDocument, parseInlineStyleDeclarations, unescapeHTMLText } from './htmlFragments'
import { type OutlineNode, outlineFromDepthList } from './outline'

/** Headings, paragraphs and list items as topics. What follows a heading hangs on it, and a list on its paragraph. */
export function topicTreeFromHTML(html: string): readonly OutlineNode[] {
  const entries = entriesOfChildren(parseHTMLDocument(html).body, { level: 0, paragraphDepth: null, isOrdered: false })
  return outlineFromDepthList(
    entries.flatMap(({ runs, depth, isNumbered }) => {
      const title = plainTextOf(runs).trim()
      const node = { title, attributedTitle: runs, ...(isNumbered && { numberingPattern: 'numeral-arabic' }) }
      return title === '' ? [] : { node, depth }
    }),
  )
}

// Browsers nest elements a few hundred deep at most, whatever the text says: these functions may call themselves.

type Entry = { readonly runs: readonly TitleSpan[]; readonly depth: number; readonly isNumbered?: boolean }

type Place = {
  /** The depth of a paragraph here. */
  readonly level: number
  /** Of the paragraph right before, on which a list would hang. */
  readonly paragraphDepth: number | null
  readonly isOrdered: boolean
}

const tagSet = (tags: string) => new Set(tags.split(' '))
const HTMLIgnoredTags = tagSet('head meta link script style title noscript')
const HTMLContainerTags = tagSet('div html body')
const HTMLBlockTags = tagSet(
  'div p h1 h2 h3 h4 h5 h6 ul ol li blockquote pre table tr td th thead tbody tfoot article section header footer nav ' +
    'aside main figure figcaption address hr dl dt dd',
)

function isInline({ localName }: Element): boolean {
  return !HTMLIgnoredTags.has(localName) && !HTMLContainerTags.has(localName) && !HTMLBlockTags.has(localName)
}

const isList = ({ localName }: Element) => localName === 'ul' || localName === 'ol'
const headingDepthOf = ({ localName }: Element) => (/^h[1-6]$/.test(localName) ? Number(localName[1]) - 1 : null)

function isParagraph(element: Element): boolean {
  return (
    element.localName === 'p' || (HTMLContainerTags.has(element.localName) && [...element.children].every(isInline))
  )
}

function topicEntriesFromHTMLNode(element: Element, place: Place): readonly Entry[] {
  const tag = element.localName
  if (HTMLIgnoredTags.has(tag)) return []
  if (tag === 'li') return entriesOfListItem(element, place)
  if (isList(element)) {
    return entriesOfList(element, place.paragraphDepth === null ? place.level : place.paragraphDepth + 1)
  }
  if (isInline(element) || (HTMLContainerTags.has(tag) && !isParagraph(element))) {
    return entriesOfChildren(element, place)
  }
  const runs = textSpansFromHTMLNode(element)
  return runs.length > 0 ? [{ runs, depth: headingDepthOf(element) ?? place.level }] : []
}

function entriesOfList(list: Element, level: number): readonly Entry[] {
  const place = { level, paragraphDepth: null, isOrdered: list.localName === 'ol' }
  return [...list.children].flatMap(child => topicEntriesFromHTMLNode(child, place))
}

function entriesOfListItem(item: Element, { level, isOrdered }: Place): readonly Entry[] {
  const isSublist = (node: Node) => node instanceof Element && isList(node)
  const runs = trimSpanRun([...item.childNodes].flatMap(node => (isSublist(node) ? [] : textSpansFromHTMLNode(node))))
  return [
    ...(runs.length > 0 ? [{ runs, depth: level, isNumbered: isOrdered }] : []),
    ...[...item.children].filter(isList).flatMap(list => entriesOfList(list, level + 1)),
  ]
}

/** In a container, the texts and inline elements between two blocks make a paragraph. */
function entriesOfChildren(parent: Element, start: Place): readonly Entry[] {
  const isContainer = HTMLContainerTags.has(parent.localName)
  const groups: (readonly Entry[])[] = []
  let place = start
  let pending: Node[] = []

  function endParagraph(): void {
    const runs = trimSpanRun(pending.flatMap(node => textSpansFromHTMLNode(node)))
    pending = []
    if (runs.length === 0) return
    groups.push([{ runs, depth: place.level }])
    place = { ...place, paragraphDepth: place.level }
  }

  for (const child of parent.childNodes) {
    if (!(child instanceof Element) || (isContainer && isInline(child))) {
      if (isContainer) pending.push(child)
      continue
    }
    endParagraph()
    const entries = topicEntriesFromHTMLNode(child, place)
    groups.push(entries)
    place = placeAfter(child, entries, place)
  }
  endParagraph()
  return groups.flat()
}

function placeAfter(element: Element, entries: readonly Entry[], place: Place): Place {
  const headingDepth = headingDepthOf(element)
  if (headingDepth !== null) return { level: headingDepth + 1, paragraphDepth: null, isOrdered: false }
  if (isParagraph(element)) return { ...place, paragraphDepth: entries[0]?.depth ?? place.paragraphDepth }
  // Several lists in a row all hang on the same paragraph.
  return HTMLBlockTags.has(element.localName) && !isList(element) ? { ...place, paragraphDepth: null } : place
}

/** Where two elements set the same attribute, the outer one wins. */
function textSpansFromHTMLNode(node: Node, outerStyle: TextStyle = {}, runs: TitleSpan[] = []): readonly TitleSpan[] {
  if (node instanceof Text && node.data !== '') runs.push({ text: unescapeHTMLText(node.data), ...outerStyle })
  else if (node instanceof Element && !HTMLIgnoredTags.has(node.localName)) {
    const style = { ...styleOfElement(node), ...outerStyle }
    for (const child of node.childNodes) textSpansFromHTMLNode(child, style, runs)
  }
  return runs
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

function styleOfElement(element: Element): TextStyle {
  const tag = element.localName
  const css = tag === 'span' || tag === 'mark' ? element.getAttribute('style') : null
  const own = css ? styleFromTextAttributes(textAttributesFromCss(parseInlineStyleDeclarations(css))) : null
  return { ...STYLE_OF_TAG.get(tag), ...own }
}

/** Without white space at both ends, and without the line breaks that only lay out the source between two elements. */
function trimSpanRun(runs: readonly TitleSpan[]): readonly TitleSpan[] {
  const isBlank = ({ text }: TitleSpan) => text.trim() === ''
  const kept = runs.filter(run => !isBlank(run) || !run.text.includes('\n'))
  const first = kept.findIndex(run => !isBlank(run))
  if (first < 0) return []
  const trimmed = kept.slice(first, kept.map(isBlank).lastIndexOf(false) + 1)
  return trimmed.map((run, index) => {
    const text = index === 0 ? run.text.trimStart() : run.text
    return { ...run, text: index === trimmed.length - 1 ? text.trimEnd() : text }
  })
}

import type { TitleSpan } from '../../../document/repository/elements'
import { isNumberedOfficeItem, officeListLevelOf } from '../../../toolkit/copiedHTML/officeLists'
import { Hidden, ShownAsBlock } from '../../../toolkit/copiedHTML/shownElements'
import { keepsWhiteSpaceIn } from '../../../toolkit/copiedHTML/whiteSpace'
import { parseInertPage } from '../../../toolkit/notes/inertHTML'
import { plainTextOf } from '../../../toolkit/text/textSpan'
import { HTMLBlockTags, HTMLContainerTags, HTMLIgnoredTags, textSpansFromHTMLNodes } from './htmlText'
import { type OutlineNode, outlineFromDepthList } from './outline'

/**
 * Headings, paragraphs and list items as topics. What follows a heading hangs on it, and a list on its paragraph. Nothing
 * for a text that is merely coloured.
 */
export function topicTreeFromHTML(html: string): readonly OutlineNode[] {
  const body = parseInertPage(html)
  for (const element of body.querySelectorAll(Hidden)) {
    // Cells that span several rows count the hidden ones.
    if (element.localName === 'tr') element.replaceChildren()
    else element.remove()
  }
  if (isColouredText(body)) return []
  const entries = entriesOfChildren(body, { level: 0, paragraphDepth: null, isOrdered: false })
  // The rows of a table with a blank head are all in its body.
  const table = loneBlockIn(body)
  const rows = entries.length === 1 && table.matches('table, tbody') ? entriesOfRows(table) : []
  return outlineFromDepthList(
    (rows.length > 0 ? rows : entries).map(({ runs, depth, isNumbered, isHeading }) => {
      const numbering = isNumbered && { numberingPattern: 'numeral-arabic' }
      return { node: { title: plainTextOf(runs), attributedTitle: runs, ...numbering }, depth, isHeading }
    }),
  )
}

/** As code editors copy it. Its structure is in the plain text: indentation, or Markdown. */
function isColouredText({ children }: Element): boolean {
  const [text, ...others] = [...children].filter(({ localName }) => !HTMLIgnoredTags.has(localName))
  if (text?.localName !== 'div' || others[0]) return false
  return keepsWhiteSpaceIn(text) === true && !text.querySelector(':not(div, span, br)')
}

// Browsers nest elements a few hundred deep at most, whatever the text says: these functions may call themselves.

interface Entry {
  readonly runs: readonly TitleSpan[]
  readonly depth: number
  readonly isNumbered?: boolean
  readonly isHeading?: boolean
}

interface Place {
  /** The depth of a paragraph here. */
  readonly level: number
  /** Of the paragraph right before, on which a list would hang. */
  readonly paragraphDepth: number | null
  readonly isOrdered: boolean
}

const blocks = [...HTMLBlockTags, ShownAsBlock].join()

/** Some programs wrap all that they copy in a "b" or "span": one that holds blocks is a container. */
function isInline(element: Element): boolean {
  return !HTMLContainerTags.has(element.localName) && !element.matches(blocks) && !element.querySelector(blocks)
}

const HEADINGS = 'h1,h2,h3,h4,h5,h6'
const CELL_BEHIND_ANOTHER = 'td:not(:first-child), th:not(:first-child)'

/** Mails and old pages place what they say by tables: those have one column, or hold more than plain text. */
function isContainer(element: Element): boolean {
  const tag = element.localName
  if (HTMLContainerTags.has(tag)) return true
  if (!HTMLBlockTags.has(tag)) return element.matches(ShownAsBlock)
  if (!/^t(able|head|body|foot|[rdh])$/.test(tag)) return false
  return !element.querySelector(CELL_BEHIND_ANOTHER) || element.querySelector(`${HEADINGS},ul,ol,table`) !== null
}

const isList = ({ localName }: Element) => localName === 'ul' || localName === 'ol'
const headingDepthOf = ({ localName }: Element) => (/^h[1-6]$/.test(localName) ? Number(localName[1]) - 1 : null)

function isParagraph(element: Element): boolean {
  return element.localName === 'p' || (isContainer(element) && [...element.children].every(isInline))
}

function topicEntriesFromHTMLNode(element: Element, place: Place): readonly Entry[] {
  const tag = element.localName
  if (HTMLIgnoredTags.has(tag)) return []
  if (tag === 'li') return entriesOfListItem(element, place)
  if (isList(element)) return entriesOfList(element, levelOfLists(place))
  if (tag === 'dd') return entriesOfChildren(element, { ...place, level: levelOfLists(place), paragraphDepth: null })
  if (isContainer(element) ? !isParagraph(element) : !HTMLBlockTags.has(tag)) {
    return tag === 'aside' ? entriesOfAside(element, place) : entriesOfChildren(element, place)
  }
  const runs = textSpansFromHTMLNodes([element])
  if (runs.length === 0) return []
  const listLevel = listLevelOf(element)
  const depth = listLevel === null ? place.level + indentationOf(element) : levelOfLists(place) + listLevel - 1
  const headingDepth = headingDepthOf(element)
  const isNumbered = isNumberedOfficeItem(element)
  // In timelines, the term is what holds the headings of its description.
  const isHeading = headingDepth !== null && !element.closest('dd')
  return [{ runs, depth: headingDepth ?? depth, isNumbered, isHeading }]
}

/** The headings of an advertisement may be as high as those of the article, but end no part of it. */
function entriesOfAside(aside: Element, place: Place): readonly Entry[] {
  const paragraphDepth = place.paragraphDepth === null ? null : place.paragraphDepth - place.level
  const entries = entriesOfChildren(aside, { ...place, level: 0, paragraphDepth })
  return entries.map(entry => ({ ...entry, depth: place.level + entry.depth }))
}

/** Word's numbered headings have a level too, and stay headings. */
const listLevelOf = (element: Element) => (isParagraph(element) ? officeListLevelOf(element) : null)
const levelOfLists = ({ level, paragraphDepth }: Place) => (paragraphDepth === null ? level : paragraphDepth + 1)

function entriesOfList(list: Element, level: number): readonly Entry[] {
  const place = { level, paragraphDepth: null, isOrdered: list.localName === 'ol' }
  return [...list.childNodes].flatMap(child => {
    if (!(child instanceof Element)) {
      const runs = textSpansFromHTMLNodes([child])
      return runs.length > 0 ? [{ runs, depth: level }] : []
    }
    // Word processors put a sublist behind its item, not into it.
    return isList(child) ? entriesOfList(child, level + 1) : topicEntriesFromHTMLNode(child, place)
  })
}

function entriesOfListItem(item: Element, { level: levelOfList, isOrdered }: Place): readonly Entry[] {
  const level = levelOfList + statedLevelOf(item)
  // Also one in a wrapper.
  const isSublist = (element: Element) =>
    isList(element) && element.parentElement?.closest('li, ul, ol, table') === item
  const runs = textSpansFromHTMLNodes([item], isSublist)
  return [
    ...(runs.length > 0 ? [{ runs, depth: level, isNumbered: isOrdered }] : []),
    ...[...item.querySelectorAll('ul, ol')].filter(isSublist).flatMap(list => entriesOfList(list, level + 1)),
  ]
}

/** Some programs have no lists in lists, but tell how far an item is indented. Word on the web counts from 1 on. */
function statedLevelOf(item: Element): number {
  const indentation = item.getAttribute('data-stringify-indent') ?? /\bql-indent-(\d)/.exec(item.className)?.[1]
  return Math.max(Number(indentation ?? Number(item.getAttribute('data-aria-level') ?? 1) - 1) || 0, 0)
}

/** A topic a row. One that begins further right, or beside a cell of several rows, hangs on the row before. */
function entriesOfRows(table: Element): readonly Entry[] {
  let rowsBesideCell = 0
  return [...table.querySelectorAll('caption, tr')].flatMap(row => {
    const runs = textSpansFromHTMLNodes([row])
    const cells = [...row.querySelectorAll<HTMLTableCellElement>('td, th')]
    const start = cells.findIndex(cell => textSpansFromHTMLNodes([cell]).length > 0)
    const depth = Math.max(start, 0) + indentationOf(cells[start]) + (rowsBesideCell > 0 ? 1 : 0)
    rowsBesideCell = Math.max(rowsBesideCell, cells[0]?.rowSpan ?? 1) - 1
    return runs.length > 0 ? [{ runs, depth }] : []
  })
}

/** In spreadsheets, as in plain text, two blanks are a level. */
function indentationOf(element: Element | undefined): number {
  const blanks = element instanceof HTMLTableCellElement ? element.textContent.search(/[^ \u00a0]/) : 0
  return Math.max(0, Math.floor(blanks / 2))
}

/** In a container, the texts and inline elements between two blocks make a paragraph. */
function entriesOfChildren(parent: Element, start: Place): readonly Entry[] {
  const groups: (readonly Entry[])[] = []
  let place = start
  let pending: Node[] = []

  function endParagraph(): void {
    const runs = textSpansFromHTMLNodes(pending)
    pending = []
    if (runs.length === 0) return
    groups.push([{ runs, depth: place.level }])
    place = { ...place, paragraphDepth: place.level }
  }

  for (const child of parent.childNodes) {
    if (!(child instanceof Element) || isInline(child)) {
      pending.push(child)
      continue
    }
    endParagraph()
    const entries = topicEntriesFromHTMLNode(child, place)
    if (entries.length === 0) blankBlocks.add(child)
    groups.push(entries)
    place = placeAfter(child, entries, place)
  }
  endParagraph()
  return groups.flat()
}

/** Such as hidden rows, and those that only keep others apart. */
const blankBlocks = new WeakSet<Element>()

/** What was found in an element holds for all that wrap it: to search anew in each takes far too long in deep ones. */
const loneBlocks = new WeakMap<Element, Element>()

/** Many pages wrap each heading, to add a link or a button to it. Blank blocks beside it don't count. */
function loneBlockIn(element: Element): Element {
  const known = loneBlocks.get(element)
  if (known) return known
  const isWrapper = isContainer(element) || !HTMLBlockTags.has(element.localName)
  const blocks = isWrapper ? [...element.children].filter(child => !isInline(child)) : []
  const filled = blocks.filter(child => !blankBlocks.has(child))
  const [block, ...others] = filled[0] ? filled : blocks
  const inner = block && !others[0] ? loneBlockIn(block) : element
  // An article goes on behind the heading of an advertisement or a video.
  const found = element.localName === 'aside' && headingDepthOf(inner) !== null ? element : inner
  loneBlocks.set(element, found)
  return found
}

function placeAfter(element: Element, entries: readonly Entry[], place: Place): Place {
  if (listLevelOf(element) !== null || element.localName === 'dd') return place
  const block = loneBlockIn(element)
  const heading = (element.localName === 'header' && element.querySelector(HEADINGS)) || block
  const headingDepth = headingDepthOf(heading)
  if (headingDepth !== null) {
    const level = headingDepth + 1
    // Text below a blank heading would hang on the paragraph above it.
    const isTooDeep = blankBlocks.has(heading) && level > place.level
    return { level: isTooDeep ? place.level : level, paragraphDepth: null, isOrdered: false }
  }
  // Word processors have a paragraph in each cell.
  if (isParagraph(element instanceof HTMLTableCellElement ? block : element))
    return { ...place, paragraphDepth: entries[0]?.depth ?? place.paragraphDepth }
  // Several lists in a row all hang on the same paragraph.
  return HTMLBlockTags.has(element.localName) && !isList(element) ? { ...place, paragraphDepth: null } : place
}

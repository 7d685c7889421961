// The walk over the syntax tree. Headings, list items and paragraphs open topics; what is inline adds to their titles.

import type { Delete, Emphasis, Heading, List, ListItem, Nodes, Paragraph, Parent, Root, Strong, Table } from 'mdast'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { KorvaSheet } from '../archive/nodes/sheet'
import { KorvaTopic } from '../archive/nodes/topic'
import { KorvaStructureClass } from '../archive/vocabulary/structures'
import { Context } from './context'
import { readBlockquote, readCode, readFormula, readImage } from './heldContent'
import { areWithinWords } from './parsing/signsWithinWords'
import { writtenTextOf } from './parsing/syntaxTree'
import type { Mark } from './pendingContent'
import { postProcess, removeAttachedTopic } from './postProcess'
import { readHTML } from './rawHTML'

/** Fills the sheet from the tree of the text `source`. */
export function traverseRoot(tree: Root, sheet: KorvaSheet, source: string): Context {
  const context = new Context(sheet, source)
  traverseChildren(tree, context)
  // A heading at the very end has nothing after it that would commit its text, so this must come
  // before postProcess, which reads the titles.
  context.commitDanglingTopicAndReset()
  // It works on the pairs, links and parent topics that the whole walk has gathered in the
  // context, and so cannot run earlier.
  postProcess(sheet, context)
  return context
}

function traverseChildren(parent: Parent, context: Context): void {
  for (const child of parent.children) traverseNode(child, parent, context)
}

const marksByNodeType = { strong: 'bold', emphasis: 'italic', delete: 'strikethrough' } satisfies Record<string, Mark>

function traverseNode(node: Nodes, parent: Parent, context: Context): void {
  switch (node.type) {
    case 'heading':
      readHeading(node, parent, context)
      break
    case 'paragraph':
      readParagraph(node, context)
      break
    case 'list':
      // When the answer is false, readNumberedText has changed nothing yet, and readList can start
      // from the same state.
      if (!readNumberedText(node, parent, context)) readList(node, context)
      break
    case 'table':
      readTable(node, context)
      break
    case 'blockquote':
      readBlockquote(node, context)
      break
    case 'math':
      readFormula(node, context)
      break
    case 'code':
      readCode(node, context)
      break
    case 'image':
      readImage(node, context)
      break
    case 'html':
      readHTML(node.value, context)
      break
    case 'strong':
    case 'emphasis':
    case 'delete':
      readMarked(node, context)
      break
    case 'link':
      // The order counts: splitPlainLines goes through the links once, side by side with the lines
      // of the title.
      context.links.push(node)
      context.pending.href = node.url
      traverseChildren(node, context)
      break
    case 'inlineCode':
      // This leaves currentText empty, so the assignment below overwrites no text.
      context.pending.commitTextSpan()
      context.pending.currentText = `\`${node.value}\``
      break
    case 'inlineMath':
      context.pending.currentText += writtenTextOf(node, context.source)
      break
    case 'text':
      context.pending.currentText += node.value
      break
    case 'break':
      context.pending.currentText += '\n'
      break
    default:
      // Nodes without children, such as a thematic break, add nothing.
      if ('children' in node) traverseChildren(node, context)
  }
}

function readMarked(node: Strong | Emphasis | Delete, context: Context): void {
  if (areWithinWords(node, context.source)) {
    // In the tree, as the text of a link is read there once more.
    const value = writtenTextOf(node, context.source).slice(0, node.type === 'emphasis' ? 1 : 2)
    // splitPlainLines looks for the link's text in a line of the title. Without the signs in the
    // tree the two would differ, and the line would get no link. The node stays changed, so a
    // second walk over the same tree could add the signs twice.
    node.children = [{ type: 'text', value }, ...node.children, { type: 'text', value }]
    traverseChildren(node, context)
  } else {
    // Each change of a mark ends the run before it: "a **b** c" gives the runs "a ", "b" in bold,
    // and " c".
    context.pending.setMark(marksByNodeType[node.type], true)
    traverseChildren(node, context)
    context.pending.setMark(marksByNodeType[node.type], false)
  }
}

/** A heading stays open, with its text pending, until something else begins. */
function readHeading(heading: Heading, parent: Parent, context: Context): void {
  if (!context.isInAnyList()) {
    context.commitDanglingTopicAndReset()
    createHeadingTopic(context, heading)
  } else if (context.isInOrderedList() && parent.type === 'listItem' && parent.children[0] === heading) {
    // It takes the item's place, and gets the number that is pending.
    removeAttachedTopic(context.currentTopic())
    // Not before the removal, which needs currentTopic() to be the item's own topic still.
    context.popTopic()
    createHeadingTopic(context, heading)
  } else {
    // Elsewhere in a list a heading is text of its item: "Travel" followed by a second-level
    // "Costs" gives "Travel", a blank line and "## Costs".
    context.pending.beginBlock()
    context.pending.currentText += `${'#'.repeat(heading.depth)} `
  }
  traverseChildren(heading, context)
}

/** It stands below the nearest heading before it that has a higher rank, or else below the root. */
function createHeadingTopic(context: Context, { depth }: Heading): void {
  context.ensureRootTopic()
  const { headingDepths } = context
  // A topic without an entry counts as 0 and ends the loop, as depths begin at 1. After headings
  // of depth 1 and 3, one of depth 2 closes the 3 and goes below the 1. One of equal depth is
  // closed too, so the two become siblings.
  while ((headingDepths.get(context.currentTopic()) ?? 0) >= depth) context.popTopic()
  const topic = createTopicUnderParent(context.currentTopic(), context)
  headingDepths.set(topic, depth)
  context.pushTopic(topic)
  // In a list that is in no other list, the items that follow without a heading go below this
  // topic. In "1. # A", "2. b", "3. # C", b becomes a child of A, and C a sibling of A.
  context.currentHeadingInListTopic = context.listTypeStack.length === 1 ? topic : null
}

function createTopicUnderParent(parent: KorvaTopic, context: Context): KorvaTopic {
  const topic = new KorvaTopic()
  if (!context.handlingDetachedTopics || !context.isValidAsParentTopicForDetachedTopics(parent)) {
    return parent.addAttachedTopic(topic)
  }
  context.pushAssociatedIdForCurrentZoneInfo(topic.id)
  return parent.addDetachedTopic(topic)
}

function readParagraph(paragraph: Paragraph, context: Context): void {
  const ownerBefore = context.owner
  // A paragraph before all else gives its text to the root itself. Lists and tables set the flag
  // as well, so a paragraph after them opens a topic of its own.
  if (context.topicStack.length === 0 && !context.leadingParagraphParsed) {
    context.commitDanglingTopicAndReset()
    context.ensureRootTopic()
    context.leadingParagraphParsed = true
  } else if (context.isInAnyList()) context.pending.beginBlock()
  else context.openChildTopic()

  traverseChildren(paragraph, context)
  // The item's topic stays open for further blocks; readListItem ends it.
  if (context.isInAnyList()) return
  context.closeTopic()
  // Such a topic may give its picture to its parent and go: the notes and tasks after it must not go with it.
  if (paragraph.children.length === 1 && paragraph.children[0]?.type === 'image') context.owner = ownerBefore
}

function readList(list: List, context: Context): void {
  // Text that is pending belongs to the topic around the list, and would otherwise run into the
  // first item.
  context.commitDanglingTopicAndReset()
  context.currentHeadingInListTopic = null
  context.leadingParagraphParsed = true
  context.listTypeStack.push(list.ordered ? 'ordered' : 'unordered')
  const isCounted = isCounting(list, context.source)
  // NaN equals no number, so the first item of a list that isn't counting passes its own. For 3,
  // 4, 7 the items get 3, null and 7. Bullets give NaN throughout, which readListItem ignores
  // outside of ordered lists.
  let next = Number.NaN
  for (const item of list.children) {
    const number = writtenNumberOf(item, context.source)
    readListItem(item, isCounted || number === next ? null : number, context)
    next = number + 1
  }
  context.listTypeStack.pop()
}

/** From 0 or 1 on. Some people write the same number before each item. */
export function isCounting({ children }: List, source: string): boolean {
  const numbers = children.map(item => writtenNumberOf(item, source))
  const [first = 0] = numbers
  // 1, 1, 1 passes the first test and 0, 1, 2 the second; 1, 2, 4 fails both, and 3, 4 begins too
  // high. An empty list passes.
  return first <= 1 && (numbers.every(number => number === first) || numbers.every((n, index) => n === first + index))
}

function writtenNumberOf({ position }: ListItem, source: string): number {
  const start = position?.start.offset ?? 0
  // Markdown allows nine digits at most, and parseInt stops at the sign after them.
  return Number.parseInt(source.slice(start, start + 9), 10)
}

/** In "- 3. May" the number is text, and no list in the item. */
function readNumberedText(
  { ordered, position, children: [item, next] }: List,
  parent: Parent,
  context: Context,
): boolean {
  const first = item?.children[0]
  const isInItem = parent.type === 'listItem' && parent.position?.start.line === position?.start.line
  if (!isInItem || !ordered || next || !item) return false
  // In "- 3. May" this takes "3. ", up to where the paragraph begins. An item without content is
  // taken whole.
  const end = first ? first.position?.start : position?.end
  context.pending.currentText += context.source.slice(position?.start.offset, end?.offset)
  for (const child of item.children) {
    // readParagraph would put a blank line between the number and its text. Other children get the
    // outer item as parent, so that in "- 24. 12. 2026" the inner list on the same line is read as
    // text again.
    if (child === first && child.type === 'paragraph') traverseChildren(child, context)
    else traverseNode(child, parent, context)
  }
  return true
}

/** The item's number is given where it isn't the next one. */
function readListItem(item: ListItem, number: number | null, context: Context): void {
  const parent = context.currentHeadingInListTopic ?? context.currentTopic()
  context.pushTopic(parent.addAttachedTopic(new KorvaTopic()))
  if (context.isInNestedList()) context.parentTopicsOfSublists.add(parent)
  // These wait with the text until a topic is committed, which lets a heading that replaces the
  // item receive them.
  const extensions = context.pending.topicExtensionContents
  if (context.isInOrderedList()) {
    // The index counts from 0: a written 7 becomes 6.
    const fixed = number === null ? {} : { fixedIndex: number - 1 }
    extensions.set(ExtensionProviders.Numbering, { pattern: 'numeral-arabic', ...fixed })
  }
  if (typeof item.checked === 'boolean') {
    extensions.set(ExtensionProviders.Task, { status: item.checked ? 'done' : 'todo' })
  }

  traverseChildren(item, context)
  context.commitDanglingTopicAndReset()
  // A heading that took the item's place stays open for the items after it.
  if (context.currentTopic() !== context.currentHeadingInListTopic) context.popTopic()
}

/** A matrix: each row is a child titled by its first cell, whose children are its other cells, labelled by their heads. */
function readTable({ children: [headerRow, ...rows] }: Table, context: Context): void {
  const table = context.openChildTopic()
  table.structureClass = KorvaStructureClass.SPREADSHEET
  context.leadingParagraphParsed = true
  context.parentTopicsOfTables.add(context.parentOfCurrentTopic())

  // The head cells are read into topics that are never attached to the tree; just their plain
  // titles are kept, as labels and column names.
  const headers = (headerRow?.children ?? []).map(cell => {
    const head = new KorvaTopic()
    context.topicStack.push(head)
    traverseChildren(cell, context)
    context.closeTopic()
    return head.title
  })
  for (const row of rows) {
    for (const [column, cell] of row.children.entries()) {
      const topic = context.openChildTopic()
      traverseChildren(cell, context)
      // The first cell's topic stays open as the parent of the row's other cells, and the call
      // after the loop closes it. A row therefore needs at least one cell.
      if (column === 0) continue
      topic.addLabel(headers[column] ?? '')
      context.closeTopic()
    }
    context.closeTopic()
  }

  const columns = headers.map((content, column) => ({ name: column === 0 ? 'leading-column' : 'column', content }))
  table.addExtension({ provider: ExtensionProviders.Matrix, content: [{ name: 'columns', content: columns }] })
  context.closeTopic()
}

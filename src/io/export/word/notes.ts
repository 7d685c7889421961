/*
 * Turns the HTML of notes into Word paragraphs and hands them to the context in reading order. One
 * walk over the parsed tree gathers text and runs into a pending paragraph, which closes wherever
 * a block begins or ends. Styles, links and lists pass down as arguments, whereas the pending
 * paragraph and its label are shared by the nested functions.
 */
import { ExternalHyperlink, type IRunOptions, type ParagraphChild, TextRun } from 'docx'
import { parseInertHTML } from '../../../toolkit/notes/inertHTML'
import { safeLinkTarget } from '../../../toolkit/svg/safeLink'
import { withoutControlCharacters } from '../../../toolkit/svg/xmlText'
import { blockPropertiesAt, NOTES_BULLETS, noteItemPropertiesAt } from './styles'
import { paragraphOf, runsOf, type TraversalContext } from './traversalContext'

/** What an element passes on to all within it. */
interface Surroundings {
  readonly style: IRunOptions
  readonly link?: string
  /** The numbering of the nearest list. */
  readonly list?: string
}

const stylesByElement = new Map<string, IRunOptions>([
  ['strong', { bold: true }],
  ['b', { bold: true }],
  ['em', { italics: true }],
  ['i', { italics: true }],
  ['u', { underline: { type: 'single', color: '000000' } }],
])

/**
 * Elements not named here or handled by name, such as span, add their content to the paragraph at
 * hand.
 */
const blockElements = /^(div|p|li|ul|ol|h[1-6]|pre|blockquote|address|dt|dd|td|th|section|article|figcaption)$/
const unseenElements = /^(script|style|title)$/

/** A paragraph for each block, and for each run of text between blocks. All list items are at the note's own level. */
export function traverseHTMLNotes(html: string, context: TraversalContext): void {
  const { level } = context
  let text = ''
  // Functions instead of runs, because the direction of a paragraph is known only when all its
  // text is there.
  let children: ((isParagraphRightToLeft: boolean) => readonly ParagraphChild[])[] = []
  let isBlank = true
  /** The list whose label goes before the next paragraph. */
  let labellingList: string | undefined
  let paragraphCount = 0

  function closeParagraph(evenIfBlank = false): void {
    if (evenIfBlank || !isBlank) {
      const properties = labellingList ? noteItemPropertiesAt(level, labellingList) : blockPropertiesAt(level)
      const inside = children
      context.registerParagraph(paragraphOf(properties, text, isFromRight => inside.flatMap(make => make(isFromRight))))
      paragraphCount++
      // Only the first paragraph of a list item has the label; later ones in the same item are
      // plain blocks.
      labellingList = undefined
    }
    text = ''
    children = []
    isBlank = true
  }

  function addText(added: string, { style, link }: Surroundings): void {
    children.push(isFromRight => {
      const runs = runsOf(added, isFromRight, link ? { ...style, style: 'Hyperlink' } : style)
      return link ? [new ExternalHyperlink({ link, children: runs })] : runs
    })
    text += added
    isBlank &&= added.trim() === ''
  }

  function addChildrenOf(parent: Element, surroundings: Surroundings): void {
    for (const node of parent.childNodes) {
      if (node instanceof Text) addText(node.data, surroundings)
      else if (node instanceof Element && !unseenElements.test(node.localName)) addElement(node, surroundings)
    }
  }

  function addElement(element: Element, outer: Surroundings): void {
    const name = element.localName
    // Styles add up, so b within i is bold and italic.
    const inner = { ...outer, style: { ...outer.style, ...stylesByElement.get(name) } }
    if (name === 'br') {
      children.push(() => [new TextRun({ break: 1 })])
      // A line break counts as content, so a block with nothing but a br still gives a paragraph.
      isBlank = false
    } else if (name === 'a') {
      // An address that is refused becomes an empty link, and addText then writes plain text.
      const link = withoutControlCharacters(safeLinkTarget(element.getAttribute('href')) ?? '')
      if (element.textContent === '') addText(link, { ...inner, link })
      addChildrenOf(element, { ...inner, link })
    } else if (blockElements.test(name)) addBlock(element, inner)
    else addChildrenOf(element, inner)
  }

  function addBlock(block: Element, surroundings: Surroundings): void {
    // Text before the block belongs to a paragraph of its own: in an item with a nested list, it
    // closes here with the label of the outer item.
    closeParagraph()
    const name = block.localName
    const countBefore = paragraphCount
    // Each ol registers its own numbering and so counts from the start, while all ul share one.
    const list = name === 'ol' ? context.registerNumbering({ type: 'notes', level }) : name === 'ul' && NOTES_BULLETS
    if (name === 'li') labellingList = surroundings.list ?? NOTES_BULLETS
    addChildrenOf(block, list ? { ...surroundings, list } : surroundings)
    // A block that made no paragraph, such as an empty div, leaves a blank one. Lists don't, nor
    // do blocks whose inner blocks made some.
    closeParagraph(!list && paragraphCount === countBefore)
  }

  addChildrenOf(parseInertHTML(html), { style: {} })
  // Text after the last block is still pending.
  closeParagraph()
}

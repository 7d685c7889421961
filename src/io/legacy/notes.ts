/*
 * Turns the notes of a legacy topic into plain text, legacy paragraphs and HTML made from these.
 * Control goes down from the notes to paragraphs, to their child nodes and to links, and files met
 * on the way are taken into the new archive through the shared context. This is why all but the
 * plain text step is asynchronous. A node that can't be shown gives null instead of an error.
 */
import { filterNonNullable } from '../../basics/existence'
import { clipboardItemForImagePath } from '../../interaction/clipboard/formats/clipboardItems'
import { getResName } from '../../toolkit/bridge/resources'
import { Korva8ToHTML } from '../../toolkit/notes/legacyNotes'
import type { LegacyNoteParagraph, NotesData } from '../../toolkit/notes/notesData'
import { searchableTextOf } from '../../toolkit/notes/searchableText'
import { resourcePathOfAttachmentLink } from '../../toolkit/vocabulary/topicContent/links'
import type { LegacyConversionContext } from './conversionContext'
import { attributeOf, childrenOf, firstInside, firstTextOf } from './xml'

/** The document reads only the current form of notes, so that is written beside the legacy one. */
export async function convertLegacyNotes(notes: Element, context: LegacyConversionContext): Promise<NotesData> {
  const text = firstTextOf(firstInside(notes, 'plain'))
  // Compared with undefined, so that an empty plain text is kept and not replaced by one derived
  // from the HTML.
  const plain = text === undefined ? undefined : { content: text }
  const formatted = firstInside(notes, 'html')
  if (!formatted) return { plain }

  const elements = childrenOf(formatted).filter(paragraph => paragraph.hasChildNodes())
  const paragraphs = await Promise.all(elements.map(paragraph => convertParagraph(paragraph, context)))
  const html = { content: { paragraphs } }
  const content = Korva8ToHTML({ html })
  // If the paragraphs give no HTML, there is nothing to derive a plain text from either.
  if (!content) return { plain, html }
  // The archive's own plain text goes first. A derived one loses a single line break at its end.
  return { plain: plain ?? { content: searchableTextOf(content).replace(/\n$/, '') }, html, realHTML: { content } }
}

/** Every child node has its place among the spans, also one that gives nothing. */
async function convertParagraph(paragraph: Element, context: LegacyConversionContext): Promise<LegacyNoteParagraph> {
  const spans = await Promise.all(Array.from(paragraph.childNodes, node => convertSpan(node, context)))
  return { spans, style: context.styles.ofNoteText(paragraph) ?? {} }
}

async function convertSpan(node: Node, context: LegacyConversionContext): Promise<LegacyNoteParagraph | null> {
  const pictureAt = async (path: string | undefined) => {
    const image = path && (await context.importLegacyResource(path))
    return image ? { image } : null
  }
  if (!(node instanceof Element)) return convertText(node, context)
  // The prefix is cut off by length: "zuq:attachments/bowl.svg" becomes "attachments/bowl.svg". A
  // picture without a source, or with one that can't be taken over, gives null.
  if (node.nodeName === 'xhtml:img') return pictureAt(attributeOf(node, 'xhtml:src')?.slice('zuq:'.length))
  if (node.nodeName !== 'xhtml:a') return convertText(node, context)
  const href = attributeOf(node, 'xlink:href') ?? ''
  // Unlike in a paragraph, nodes that give nothing are dropped here, so that `linkToAttachment`
  // can tell by the length whether a link has words.
  const words = filterNonNullable(Array.from(node.childNodes, child => convertText(child, context)))
  const attachment = resourcePathOfAttachmentLink(href)
  // Null means that the link doesn't lead to an attachment, and its address is kept as it is.
  return attachment === null ? { spans: words, href } : linkToAttachment(attachment, words, context)
}

/** A picture is shown after the words of its link. Of a file that the archive doesn't hold, the words stay. */
async function linkToAttachment(
  path: string,
  words: readonly LegacyNoteParagraph[],
  context: LegacyConversionContext,
): Promise<LegacyNoteParagraph | null> {
  const reference = await context.importLegacyResource(path)
  const image = reference && clipboardItemForImagePath(path) ? { image: reference } : null
  // Without words, a picture stands alone with no link around it, and a file that isn't there
  // gives null.
  if (words.length === 0 && (image || !reference)) return image
  // A file that is no picture needs something to click on, so its old name stands in:
  // "attachments/plan.pdf" shows as "plan.pdf".
  const shown = words.length > 0 ? words : [{ text: getResName(path) }]
  return { spans: image ? [...shown, image] : shown, href: reference ?? '' }
}

function convertText(node: Node, { styles }: LegacyConversionContext): LegacyNoteParagraph | null {
  if (node instanceof Text) return { text: node.data }
  // Comments and elements other than spans end here, and their text isn't taken over.
  if (!(node instanceof Element) || node.nodeName !== 'xhtml:span') return null
  const style = styles.ofNoteText(node)
  // A style without properties is left out, but the text stays. Elements nested in the span are
  // reduced to their text.
  return { style: style?.properties && style, text: node.textContent }
}

import { topicImageAttributesOf } from '../../../editing/content/images'
import { updateTopics } from '../../../editing/context/sheetChanges'
import { hasNoTextAttributes, normalizeLineBreaks, plainTextOf } from '../../../toolkit/text/textSpan'
import { getHtmlTextContent, getPlainTextContent, getTitleText, isSingleRow } from '../formats/clipboardItems'
import { topicTreeFromHTML } from '../formats/htmlOutline'
import { topicTreeFromIndentedText } from '../formats/indentedText'
import { type OutlineNode, topicBuildersFromOutline } from '../formats/outline'
import { hasRichTextFragment, richTextFromClipboardItems } from '../formats/richTextFragments'
import { cloneOf, withResources } from './fragmentStrategies'
import {
  endingEdit,
  type MarkdownReport,
  type PasteContext,
  type PastedTopics,
  type PasteStrategyChooser,
  typing,
} from './pasteStrategy'

/**
 * HTML counts only for its structure: a single paragraph, and text from a title, are left to the plain text. Not so the
 * row of a spreadsheet: its "-" and "1." are no Markdown.
 */
export const pasteStrategyForHTML: PasteStrategyChooser = ({ items, insertText }, options) => {
  const html = getHtmlTextContent(items)
  if (insertText || !html || hasRichTextFragment(items)) return null
  const outline = readableOutlineOf(html)
  const isLoneTopic = outline.length === 1 && outline[0]?.children.length === 0
  const isLeftToText = isLoneTopic && getPlainTextContent(items) && !isSingleRow(items)
  if (outline.length === 0 || isLeftToText) return null
  return { initialize: endingEdit(options), create: () => topicsOfOutline(outline) }
}

function readableOutlineOf(html: string): readonly OutlineNode[] {
  try {
    return topicTreeFromHTML(html)
  } catch {
    return []
  }
}

/** Text without styles is tried as Markdown. Any other is read as indented lines. */
export const pasteStrategyForPlainText: PasteStrategyChooser = (paste, options) => {
  const spans = richTextFromClipboardItems(paste.items)
  if (!spans) return null
  const readMarkdown = () => topicsOfMarkdown(normalizeLineBreaks(plainTextOf(spans)), paste).catch(() => null)
  return (
    typing(paste, spans) ?? {
      initialize: endingEdit(options),
      create: async () =>
        (spans.every(hasNoTextAttributes) && (await readMarkdown())) ||
        topicsOfOutline(topicTreeFromIndentedText(spans)),
    }
  )
}

/** Every line is a note, however far it is indented. */
export const pasteStrategyForPlainTextInGrid: PasteStrategyChooser = (paste, options) => {
  const spans = richTextFromClipboardItems(paste.items)
  if (!spans) return null
  const create = () => topicsOfOutline(topicTreeFromIndentedText(spans, true))
  return typing(paste, spans) ?? { initialize: endingEdit(options), create }
}

/** The text becomes the title under each selected picture. */
export const pasteStrategyForTextOntoImages: PasteStrategyChooser = paste => {
  const title = getTitleText(paste.items)
  if (title === undefined) return null
  return (
    typing(paste, [{ text: title }]) ?? {
      mutate: ({ ownerSheet, id }) =>
        updateTopics(ownerSheet, [id], { title, attributedTitle: null, titleUnedited: null }),
    }
  )
}

function topicsOfOutline(outline: readonly OutlineNode[]): PastedTopics {
  return { topics: topicBuildersFromOutline(outline) }
}

/**
 * The first sheet gives the topics, and further ones stay sheets. Null for a text that is no Markdown, and for a lone
 * quote or picture: these have no title, and the importer's own has no place in somebody's map.
 */
async function topicsOfMarkdown(text: string, paste: PasteContext): Promise<PastedTopics | null> {
  let report: Partial<MarkdownReport> = {}
  const document = await paste.importMarkdown?.(text, reported => {
    report = reported
  })
  if (report.isInputNonMarkdown) return null
  const [first, ...furtherSheets] = document?.sheets ?? []
  if (!document || !first) return null
  const { rootTopic } = first
  const isUntitled = !report.isRootTopicPlaceholder && rootTopic.titleUnedited
  const isShown = rootTopic.children.length > 0 || topicImageAttributesOf(rootTopic).equationExtension
  if (isUntitled && !isShown) return null
  const topics = report.isRootTopicPlaceholder ? rootTopic.children : [rootTopic]
  const fragment = cloneOf({ document, ids: [...topics, ...furtherSheets].map(({ id }) => id) })
  if (isUntitled) fragment.topics[0]?.attrs({ title: null, attributedTitle: null, titleUnedited: null })
  return withResources(fragment, paste)
}

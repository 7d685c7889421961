import type { Document } from '../../document/views/document'
import { identityStringTranslator, type StringTranslator } from '../../toolkit/async/translator'
import type { KorvaBuilder } from '../archive/builder'
import { KorvaConverter } from '../archive/converter'
import { parseMarkdown } from './parsing/syntaxTree'
import { withHeadedLists } from './pasted/headedLists'
import { isOrdinaryText } from './pasted/ordinaryText'
import { hasMarkdownBlocks, type ReadText, readNotes } from './pasted/pastedText'
import { hasAny, hasTopicOwnContent, hasTopicTitle, setPlainTitle } from './postProcess'
import { traverseRoot } from './traversal'

export interface MarkdownImportOptions {
  /** Pasted text is read as people write notes, line by line. */
  readonly isPasted?: boolean
  /** Translates the title of a root that the text gave none. */
  readonly stringTranslator?: StringTranslator
  readonly onReport?: (report: MarkdownImportReport) => void
}

export interface MarkdownImportReport {
  /** The root only holds its children together: whoever inserts the result into a map takes those instead. */
  readonly isRootTopicPlaceholder: boolean
  /** The text uses nothing of Markdown, or nothing that gives any content. */
  readonly isInputNonMarkdown: boolean
}

/** Makes an importer that reads any text as Markdown, and answers a document of one sheet. */
export function makeMarkdownV3TextAsDocumentImporter(
  encoder: Pick<TextEncoder, 'encode'>,
  options: MarkdownImportOptions = {},
): (text: string, onReport?: MarkdownImportOptions['onReport']) => Promise<Document> {
  return async (text, onReport) => (await parse(encoder.encode(text), { ...options, onReport })).buildDocument()
}

export function parse(rawData: Uint8Array, options?: MarkdownImportOptions): Promise<KorvaBuilder> {
  return new Markdown2Korva(rawData, options).convert()
}

class Markdown2Korva extends KorvaConverter {
  constructor(
    rawData: Uint8Array,
    private readonly options: MarkdownImportOptions = {},
  ) {
    super(rawData)
  }

  async convert(): Promise<KorvaBuilder> {
    const { stringTranslator = identityStringTranslator, onReport, isPasted } = this.options
    // The parser hands line ends on as they are, and titles know only one kind.
    const written = (await this.loadRawDataAsString()).replace(/\r\n?/g, '\n')
    const areNotes = !hasMarkdownBlocks(written)
    const { text, tree, levelledTree } = isPasted && areNotes ? readNotes(written) : readMarkdown(written, isPasted)
    const sheet = this.korvaBuilder.content.createSheet()
    traverseRoot(levelledTree, sheet, text)

    const { rootTopic: root, relationships, zones } = sheet
    const hasChildren = hasAny(root.attachedTopics)
    const hasMoreThanChildren =
      hasTopicOwnContent(root) || hasAny(root.detachedTopics, root.calloutTopics, root.summaries, relationships, zones)
    const hasContent = hasChildren || hasMoreThanChildren
    const isInputNonMarkdown = !hasContent || (areNotes && isOrdinaryText(tree, text, root))
    if (hasContent && !hasTopicTitle(root)) setPlainTitle(root, stringTranslator('Central Topic'))
    onReport?.({
      isRootTopicPlaceholder: hasChildren && !hasMoreThanChildren,
      isInputNonMarkdown,
    })
    return this.korvaBuilder
  }
}

/** Files say their levels themselves. */
function readMarkdown(text: string, isPasted = false): ReadText {
  const tree = parseMarkdown(text)
  return { text, tree, levelledTree: isPasted ? withHeadedLists(tree, text) : tree }
}

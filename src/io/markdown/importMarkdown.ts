import type { Nodes, Root } from 'mdast'
import type { Document } from '../../document/views/document'
import { identityStringTranslator, type StringTranslator } from '../../toolkit/async/translator'
import type { KorvaBuilder } from '../archive/builder'
import { KorvaConverter } from '../archive/converter'
import { joinNumbersWithItems } from './plainNumbers'
import { hasAny, hasTopicOwnContent, hasTopicTitle, setPlainTitle } from './postProcess'
import { parseMarkdown } from './syntaxTree'
import { traverseRoot } from './traversal'

export interface MarkdownImportOptions {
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
    const { stringTranslator = identityStringTranslator, onReport } = this.options
    // The parser hands line ends on as they are, and titles know only one kind.
    const text = (await this.loadRawDataAsString()).replace(/\r\n?/g, '\n')
    const sheet = this.korvaBuilder.content.createSheet()
    const tree = parseMarkdown(text)
    joinNumbersWithItems(tree, text)
    const { markdownSyntaxDetected } = traverseRoot(tree, sheet, text)

    const { rootTopic: root, relationships, zones } = sheet
    const hasChildren = hasAny(root.attachedTopics)
    const hasMoreThanChildren =
      hasTopicOwnContent(root) || hasAny(root.detachedTopics, root.calloutTopics, root.summaries, relationships, zones)
    const hasContent = hasChildren || hasMoreThanChildren
    if (hasContent && !hasTopicTitle(root)) setPlainTitle(root, stringTranslator('Central Topic'))
    onReport?.({
      isRootTopicPlaceholder: hasChildren && !hasMoreThanChildren,
      isInputNonMarkdown: !markdownSyntaxDetected || !hasContent || isIndentedText(tree, text),
    })
    return this.korvaBuilder
  }
}

/**
 * An outline or code, although a line in it may look like an item or a quote: nothing but plain lines begins at the
 * margin, and Markdown would join lines of different indentation.
 */
function isIndentedText({ children }: Root, text: string): boolean {
  const isPlain = ({ type }: Nodes) => type === 'paragraph' || type === 'html'
  if (children.some(child => !isPlain(child) && child.position?.start.column === 1)) return false
  return children.some(child => {
    const { offset = 0, column = 1 } = child.position?.start ?? {}
    const lines = text.slice(offset - column + 1, child.position?.end.offset)
    return /^(\t| {2})/m.test(lines) && (isPlain(child) || /^\S/m.test(lines))
  })
}

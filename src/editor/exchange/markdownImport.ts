import { DefaultMetadata, serializeDocument, withDefaultAutoColor } from '../../document/content/documentTexts'
import type { Document } from '../../document/views/document'
import type { MarkdownImportOptions } from '../../io/markdown/importMarkdown'
import type { DocumentLoader } from '../loading/documentLoader'
import { getViewerTranslator } from '../providers/viewerTranslator'
import { fixThemes, type ThemesToFix } from '../themes/themeCommands'

/** Reads any text as Markdown. The parser is loaded on first use. */
export async function documentFromMarkdown(
  text: string,
  { onReport, isPasted }: MarkdownImportOptions = {},
): Promise<Document> {
  const { makeMarkdownV3TextAsDocumentImporter } = await import('../../io/markdown/importMarkdown')
  const stringTranslator = getViewerTranslator()
  return makeMarkdownV3TextAsDocumentImporter(new TextEncoder(), { stringTranslator, isPasted })(text, onReport)
}

/** Opens Markdown as a new map, by default in the themes of new files. Answers whether it was shown. */
export async function importMarkdown(
  markdown: string,
  initCrumb: DocumentLoader['initCrumb'],
  themes: ThemesToFix | null = { skeleton: '', color: '' },
): Promise<boolean> {
  const { content } = await serializeDocument(await documentFromMarkdown(markdown))
  if (!content) {
    console.error('Failed to import markdown content.', markdown)
    return false
  }
  const { withMarkupOf } = await import('../../io/markdown/keptMarkup')
  return initCrumb({
    content: withDefaultAutoColor(content),
    metadata: DefaultMetadata,
    isCreating: true,
    onShown: () => fixThemes(themes, withMarkupOf),
  })
}

import { DefaultMetadata, serializeDocument, withDefaultAutoColor } from '../../document/content/documentTexts'
import type { Document } from '../../document/views/document'
import { allTopicsWithin } from '../../document/views/queries/traversal'
import type { SheetView } from '../../document/views/sheetView'
import { type TopicAttributes, updateTopics } from '../../editing/context/sheetChanges'
import type { MarkdownImportOptions } from '../../io/markdown/importMarkdown'
import type { DocumentLoader } from '../loading/documentLoader'
import { getViewerTranslator } from '../providers/viewerTranslator'
import { fixThemes, type ThemesToFix } from '../themes/themeCommands'

/** Reads any text as Markdown. The parser is loaded on first use. */
export async function documentFromMarkdown(
  text: string,
  onReport?: MarkdownImportOptions['onReport'],
): Promise<Document> {
  const { makeMarkdownV3TextAsDocumentImporter } = await import('../../io/markdown/importMarkdown')
  const stringTranslator = getViewerTranslator()
  return makeMarkdownV3TextAsDocumentImporter(new TextEncoder(), { stringTranslator })(text, onReport)
}

/** Opens Markdown as a new map, by default in the themes of new files. Answers whether it was shown. */
export async function importMarkdown(
  markdown: string,
  load: DocumentLoader['load'],
  themes: ThemesToFix | null = { skeleton: '', color: '' },
): Promise<boolean> {
  const { content } = await serializeDocument(await documentFromMarkdown(markdown))
  if (!content) {
    console.error('Failed to import markdown content.', markdown)
    return false
  }
  return load({
    content: withDefaultAutoColor(content),
    metadata: DefaultMetadata,
    isCreating: true,
    onShown: () => fixThemes(themes, withMarkupOf),
  })
}

/** A skeleton clears the styles of titles and the structures of the top levels. Here those are what the text said. */
function withMarkupOf(themed: SheetView, imported: SheetView): SheetView {
  const markup = new Map<string, TopicAttributes>()
  for (const topic of allTopicsWithin([imported.rootTopic])) {
    const { attributedTitle, fontWeight, fontStyle, textDecoration, structureClass } = topic
    if (attributedTitle.length > 1 || fontWeight || fontStyle || textDecoration || structureClass) {
      markup.set(topic.id, {
        attributedTitle,
        fontWeight,
        fontStyle,
        textDecoration,
        ...(structureClass && { structureClass }),
      })
    }
  }
  return updateTopics(themed, markup.keys(), ({ id }) => markup.get(id) ?? {})
}

/*
 * Makes documents for the benchmark rows from generated or given content, and throws when there is
 * no document or sheet, so that no row measures nothing.
 */
import { generateContent } from '../samples/generated'
import { DefaultMetadata, deserializeKorva } from '../src/document/content/documentTexts'
import { commitTopicPatch } from '../src/document/repository/patchTransactions'
import { Document } from '../src/document/views/document'
import type { SheetView } from '../src/document/views/sheetView'

export async function readContent(content: string | object): Promise<Document> {
  const document = await deserializeKorva(content, DefaultMetadata)
  if (!document) throw new Error('The generated map cannot be read')
  return document
}

export const generatedDocument = (topicCount: number): Promise<Document> => readContent(generateContent(topicCount))

export function sheetOf(document: Document): SheetView {
  const [sheet] = document.sheets
  if (!sheet) throw new Error('The map has no sheet')
  return sheet
}

/**
 * The change is committed to the repository and the result wrapped in another Document, so a
 * caller can go on from the document it passed in.
 */
export function withTitle(document: Document, topicId: string, title: string): Document {
  return new Document(commitTopicPatch(document.internalRepository, { id: topicId, title }))
}

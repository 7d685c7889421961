import { jsonTextOf } from '../../basics/jsonText'
import { isRawObject } from '../../basics/rawJson'
import { archiveKorvaDocument, unarchiveKorvaDocument } from '../archive/archive'
import { KnownFileEntryPath } from '../archive/entryPaths'
import { fixKorvaFile } from '../archive/repair'
import { DocumentDataStructureVersion } from '../archive/versions'
import type { Document } from '../views/document'
import { FloatingTopicAutoColor, RelationshipAutoColor } from '../vocabulary/autoColors'

/** The layout rules that documents are written for; others may show them differently. */
export const DocumentLayoutEngineVersion = '5'

/** The metadata text of documents that the system makes itself. */
export const DefaultMetadata = JSON.stringify({
  dataStructureVersion: DocumentDataStructureVersion,
  layoutEngineVersion: DocumentLayoutEngineVersion,
})

/** A JSON text, or the value that it stands for. */
export type JsonSource = string | object

const { ContentJSON, MetadataJSON, ManifestJSON } = KnownFileEntryPath

/** Reads a document from its two texts; null after telling `onError` why it cannot be read. */
export async function deserializeKorva(
  content: JsonSource,
  metadata: JsonSource,
  onError?: (error: unknown) => void,
): Promise<Document | null> {
  const entries = new Map([
    [ContentJSON, textOf(content)],
    [MetadataJSON, textOf(metadata)],
    [ManifestJSON, manifestOf(ContentJSON, MetadataJSON)],
  ])
  try {
    return await unarchiveKorvaDocument(async ({ path }) => entryText(entries, path), ignore)
  } catch (error) {
    onError?.(error)
    return null
  }
}

/** Repairs damaged content. Answers its parsed JSON, or null when the outcome is none; fails when nothing can be saved. */
export async function fixContent({
  content,
  contentStr,
}: {
  readonly content?: JsonSource
  readonly contentStr?: string
}): Promise<unknown> {
  const entries = new Map([
    [ContentJSON, contentStr ?? jsonTextOf(content)],
    [ManifestJSON, manifestOf(ContentJSON)],
  ])
  let fixed = ''
  await fixKorvaFile(
    async ({ path }) => entryText(entries, path),
    ignore,
    async ({ path }, text) => {
      if (path === ContentJSON) fixed = text
    },
    ignore,
  )
  try {
    return JSON.parse(fixed)
  } catch (error) {
    console.error('Error when parse fixed content.json', error)
    return null
  }
}

/** Reads a document; where that fails, `fixedContent` is what a repair makes of the content, or null. */
export async function deserializeDocumentWithFix(
  content: JsonSource,
  metadata: JsonSource,
): Promise<{ readonly doc: Document | null; readonly fixedContent: unknown }> {
  let failed = false
  const doc = await deserializeKorva(content, metadata, error => {
    console.error('Error when deserialize document', error)
    failed = true
  })
  if (!failed) return { doc, fixedContent: null }
  try {
    return { doc, fixedContent: await fixContent({ contentStr: textOf(content) }) }
  } catch (error) {
    console.error('Error when repair document', error)
    return { doc, fixedContent: null }
  }
}

export interface DocumentTexts {
  readonly content: unknown
  readonly metadata: unknown
  /** Paths of the stored files that the content uses. */
  readonly resources: readonly string[]
}

/** The parsed JSON of a document's texts, as an archive of it would hold them. */
export async function serializeDocument(document: Document): Promise<DocumentTexts> {
  const entries = new Map<string, string>()
  const resources: string[] = []
  await archiveKorvaDocument(
    document,
    async ({ path }, text) => {
      entries.set(path, text)
    },
    async ({ path }) => {
      resources.push(path)
    },
  )
  return {
    content: JSON.parse(entryText(entries, ContentJSON)),
    metadata: JSON.parse(entryText(entries, MetadataJSON)),
    resources,
  }
}

/** Content text in which each sheet says where floating topics and relationships take their colors from. */
export function withDefaultAutoColor(content: JsonSource): string {
  const parsed: unknown = typeof content === 'string' ? JSON.parse(content) : content
  return jsonTextOf(Array.isArray(parsed) ? parsed.map(withAutoColor) : withAutoColor(parsed))
}

function withAutoColor(sheet: unknown): unknown {
  if (!isRawObject(sheet)) return sheet
  return {
    ...sheet,
    floatingTopicAutoColor: sheet.floatingTopicAutoColor ?? FloatingTopicAutoColor.FollowColorTheme,
    relationshipAutoColor: sheet.relationshipAutoColor ?? RelationshipAutoColor.FollowTargetTopic,
  }
}

const textOf = (source: JsonSource) => (typeof source === 'string' ? source : jsonTextOf(source))

const manifestOf = (...paths: readonly string[]) =>
  JSON.stringify({ 'file-entries': Object.fromEntries(paths.map(path => [path, {}])) })

const entryText = (entries: ReadonlyMap<string, string>, path: string) => entries.get(path) ?? '{}'

const ignore = async () => {}

import type { ExtensionRecord, JsonObject, JsonValue } from '../../../document/repository/elements'
import { joinTopicLabels } from '../../../document/vocabulary/labels'
import { resourcePathOfAttachmentLink } from './links'

// What the extensions of topics and sheets hold. Readers answer null for everything malformed.

type StoredExtension = Partial<ExtensionRecord> | null | undefined

/** Null for content that is a list or a plain value. */
export function recordContentOf(extension: StoredExtension): JsonObject | null {
  const content = extension?.content
  return typeof content === 'object' && content !== null && !isJsonList(content) ? content : null
}

// Array.isArray does not tell readonly lists apart.
function isJsonList(value: JsonValue): value is readonly JsonValue[] {
  return Array.isArray(value)
}

/** The text that a record holds under a key of its own. */
export function textIn(record: JsonObject, key: string): string | null {
  const value = Object.hasOwn(record, key) ? record[key] : null
  return typeof value === 'string' ? value : null
}

export interface Notes {
  readonly text: string
}

export function notesFromExtension(extension: StoredExtension): Notes | null {
  const content = recordContentOf(extension)
  const text = content && textIn(content, 'content')
  return text === null ? null : { text }
}

export function notesExtensionFor(notes: Notes | null | undefined): ExtensionRecord | null {
  return notes ? { content: { content: notes.text }, resources: [] } : null
}

export interface WebVideo {
  readonly url: string
  readonly thumbnail: string
  readonly embedUrl: string
}

export function webVideoFromExtension(extension: StoredExtension): WebVideo | null {
  const content = recordContentOf(extension)
  if (content === null) return null
  const url = textIn(content, 'url')
  const thumbnail = textIn(content, 'thumbnail')
  const embedUrl = textIn(content, 'embedUrl')
  return url === null || thumbnail === null || embedUrl === null ? null : { url, thumbnail, embedUrl }
}

/** Where in the archive the recording lies. */
export function audioNotesAttributesFromExtension(
  extension: StoredExtension,
): { readonly resourcePath: string } | null {
  const resourcePath = resourcePathOfAttachmentLink(extension?.resources?.[0])
  return resourcePath === null ? null : { resourcePath }
}

/** The texts of a record content by their keys; null when there are none. */
export function stringMapFromExtension(extension: StoredExtension): ReadonlyMap<string, string> | null {
  const entries = Object.entries(recordContentOf(extension) ?? {}).filter(
    (entry): entry is [string, string] => typeof entry[1] === 'string',
  )
  return entries.length > 0 ? new Map(entries) : null
}

/** An extension with the record as its content; null for an empty or missing record, which removes the extension. */
export function extensionContentFor(value: JsonObject | null | undefined): ExtensionRecord | null {
  return value && Object.keys(value).length > 0 ? { content: value, resources: [] } : null
}

interface LabeledColumn {
  readonly labels: readonly string[]
}

/** Stores the columns of a matrix, each by the labels of the topics that it shows; the leading one comes last. */
export function matrixColumnsExtensionFor(
  matrix: { readonly secondaryColumns: readonly LabeledColumn[]; readonly leadingColumn: LabeledColumn } | null,
): ExtensionRecord | null {
  if (!matrix) return null
  const columns = [
    ...matrix.secondaryColumns.map(({ labels }) => ({ name: 'column', content: joinTopicLabels(labels) })),
    { name: 'leading-column', content: joinTopicLabels(matrix.leadingColumn.labels) },
  ]
  return { content: [{ name: 'columns', content: columns }], resources: [] }
}

import type { DocumentBuilder } from '../../../document/commands/documentBuilder'
import type { Document } from '../../../document/views/document'
import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import { normalizeLineBreaks } from '../../../toolkit/text/textSpan'
import { CRLF, getPlainTextContent } from './clipboardItems'
import { FragmentAttribute, fragmentAttributesOf, makeFragmentId } from './htmlFragments'

// Beside the texts that other programs read, a copy makes a small document of the copied objects. Its metadata says
// which of them are the copy, and holds an id that the HTML item holds too.

const FRAGMENT_ID = '_VKPortableDocumentFragmentId'
const TOPIC_TYPE = '_VKPortableTopicType'

const LIST_KEYS = { topics: '_VKPortableTopics', images: '_VKPortableImages', zones: '_VKPortableZones' } as const

export type PortableKind = keyof typeof LIST_KEYS

/** Says which elements of the builder's document are the copy. Answers the new id of the copy. */
export function markAsPortable(builder: DocumentBuilder, kind: PortableKind, ids: readonly string[]): string {
  const fragmentId = makeFragmentId()
  builder.metadataFor(LIST_KEYS[kind], ids.join(CRLF)).metadataFor(FRAGMENT_ID, fragmentId)
  return fragmentId
}

/** For a callout or a summary topic that was copied alone, and is pasted as one. */
export function withPortableTopicType(builder: DocumentBuilder, topicType: string): void {
  builder.metadataFor(TOPIC_TYPE, topicType)
}

export function portableTopicTypeOf(document: Document): string {
  return document.metadataFor(TOPIC_TYPE)
}

/** Elements of a portable document. */
export interface PortableCopy {
  readonly document: Document
  readonly ids: readonly string[]
}

/** What the document holds of that kind; null when it holds none, or when the clipboard has had other content since. */
export function portableCopyOf(
  document: Document | null,
  items: readonly ClipboardItem[],
  kind: PortableKind,
): PortableCopy | null {
  if (!document) return null
  const ids = document
    .metadataFor(LIST_KEYS[kind])
    .split(CRLF)
    .flatMap(id => id.trim() || [])
  const isOnClipboard = kind === 'zones' ? isTextOfZones : isClipboardFromPortableDocument
  return ids.length > 0 && isOnClipboard(document, items) ? { document, ids } : null
}

function isClipboardFromPortableDocument(document: Document, items: readonly ClipboardItem[]): boolean {
  return fragmentAttributesOf(items, FragmentAttribute.DocumentId)[0] === document.metadataFor(FRAGMENT_ID)
}

/** A copy of zones has no HTML item, and so no id on the clipboard: it is known by its text. */
function isTextOfZones(document: Document, items: readonly ClipboardItem[]): boolean {
  const written = plainTextOfZones(document.sheets[0]?.zones ?? [])
  return normalizeLineBreaks(getPlainTextContent(items) ?? '') === normalizeLineBreaks(written)
}

export function plainTextOfZones(zones: readonly { readonly title?: string | null }[]): string {
  return zones.map(({ title }) => title || 'Zone').join(CRLF)
}

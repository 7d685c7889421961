import { isStructurallyEqual } from '../../basics/equality'
import { compactMap } from '../../basics/existence'
import { NONE } from '../../basics/lists'
import type { ElementEntry } from '../../document/repository/elements'
import { allTopicsWithin } from '../../document/views/queries/traversal'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { LinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import { linkPreviewInfoFromTopic } from '../../toolkit/vocabulary/topicContent/linkPreviewExtension'

/** A topic's link, with what the document stores of its preview. */
export interface TopicLinkEntry {
  readonly topicId: string
  readonly href: string
  readonly info: LinkPreviewInfo | null
}

/** In the order of the document. Walks the whole sheet. */
export function topicLinkEntries(sheet: SheetView): readonly TopicLinkEntry[] {
  // Most maps have no links. Their records tell that without a view of every topic.
  return hasLinks(sheet) ? compactMap(allTopicsWithin([sheet.rootTopic]), linkEntryOfTopic) : NONE
}

function hasLinks({ ownerDocument }: SheetView): boolean {
  for (const [, entry] of ownerDocument.internalRepository.elements.entries()) if (storedLinkOf(entry)) return true
  return false
}

export function linkEntryOfTopic(topic: TopicView): TopicLinkEntry | null {
  return topic.href ? { topicId: topic.id, href: topic.href, info: linkPreviewInfoFromTopic(topic) } : null
}

/**
 * `topicLinkEntries` for the versions of one sheet, at the cost of what has changed. Until a link comes, goes or changes
 * it answers the very same list, also when topics have moved.
 */
export function makeTopicLinkReader(): (sheet: SheetView) => readonly TopicLinkEntry[] {
  let last: { readonly sheet: SheetView; readonly entries: readonly TopicLinkEntry[] } | null = null
  return sheet => {
    last = { sheet, entries: last && !haveLinksChanged(last.sheet, sheet) ? last.entries : topicLinkEntries(sheet) }
    return last.entries
  }
}

function haveLinksChanged(former: SheetView, sheet: SheetView): boolean {
  if (former.revisionId === sheet.revisionId) return false
  const before = former.ownerDocument.internalRepository.elements
  const after = sheet.ownerDocument.internalRepository.elements
  for (const id of after.keysChangedSince(before)) {
    if (!isStructurallyEqual(storedLinkOf(before.get(id)), storedLinkOf(after.get(id)))) return true
  }
  return false
}

function storedLinkOf(entry: ElementEntry | undefined): object | null {
  if (entry?.record.type !== 'topic' || !entry.record.href) return null
  const { href, extensions } = entry.record
  return { sheetId: entry.sheetId, href, preview: extensions?.[ExtensionProviders.LinkPreview] }
}

import { combineLatest, filter, type Observable, type Subscription } from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import { rememberingLast } from '../../basics/remembering'
import type { SheetView } from '../../document/views/sheetView'
import { topicOf } from '../../editing/context/sheetChanges'
import type { LayoutInput } from '../../layout/engine/layoutInput'
import { isEmbedLinkPreviewInfo, type LinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import type { SheetState } from '../sheets/sheetState'
import type { PagePreviews } from './pagePreviews'
import { linkEntryOfTopic, makeTopicLinkReader, type TopicLinkEntry } from './topicLinks'

/** The links of one sheet, as its viewer needs them. An edit that leaves them alone costs next to nothing. */
export interface SheetPreviews extends Pick<PagePreviews, '$revision'> {
  /** With what the document stores alone, and embeds as cards: for files, and for sheets that don't show. */
  documentLayoutInputOf(sheet: SheetView, base: LayoutInput): LayoutInput
  /** With the host's answers laid over that. */
  displayLayoutInputOf(sheet: SheetView, base: LayoutInput): LayoutInput
  /** Has the host resolve the links while the sheet shows. */
  observeWhile($isActiveSheet: Observable<boolean>): Subscription
  retry(topicId: string): void
}

type LinkPreviews = ReadonlyMap<string, LinkPreviewInfo>

export function makeSheetPreviews($sheet: SheetState['$sheet'], linkPreviews: PagePreviews): SheetPreviews {
  const { $revision } = linkPreviews
  const entriesOf = makeTopicLinkReader()
  const cardsOf = rememberingLast(keepingEqualPreviews(embedsAsLinkPreviewCards))
  const shownPreviewsOf = rememberingLast(
    keepingEqualPreviews(
      (entries: readonly TopicLinkEntry[], _revision: number) =>
        new Map([...cardsOf(entries), ...linkPreviews.linkPreviewsFor(entries)]),
    ),
  )
  return {
    $revision,
    documentLayoutInputOf: (sheet, base) => layoutInputOf(sheet, base, cardsOf(entriesOf(sheet))),
    displayLayoutInputOf: (sheet, base) =>
      layoutInputOf(sheet, base, shownPreviewsOf(entriesOf(sheet), $revision.value)),
    observeWhile: $isActiveSheet =>
      combineLatest([$sheet, $isActiveSheet])
        .pipe(filter(([, isActive]) => isActive))
        .subscribe(([sheet]) => linkPreviews.observe(entriesOf(sheet))),
    retry(topicId) {
      const topic = topicOf($sheet.value, topicId)
      const entry = topic && linkEntryOfTopic(topic)
      if (entry) linkPreviews.retry(entry)
    },
  }
}

function embedsAsLinkPreviewCards(entries: readonly TopicLinkEntry[]): LinkPreviews {
  const cards = new Map<string, LinkPreviewInfo>()
  for (const { topicId, info } of entries) {
    if (info && isEmbedLinkPreviewInfo(info)) {
      cards.set(topicId, { ...info, mode: 'preview', embedUrl: null, embedState: null })
    }
  }
  return cards
}

/** The layout doesn't look into a map that is the same object as before. */
function keepingEqualPreviews<Arguments extends readonly unknown[]>(
  compute: (...values: Arguments) => LinkPreviews,
): (...values: Arguments) => LinkPreviews {
  let last: LinkPreviews = new Map()
  return (...values) => {
    const next = compute(...values)
    if (!isStructurallyEqual(next, last)) last = next
    return last
  }
}

function layoutInputOf(sheet: SheetView, base: LayoutInput, linkPreviews: LinkPreviews): LayoutInput {
  return { ...base, sheet, ...(linkPreviews.size > 0 && { linkPreviews }) }
}

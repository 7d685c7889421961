/*
 * Builds link previews for tests: an info with chosen fields over empty defaults, and a sheet in
 * which one topic carries such a link.
 */
import { requireValue } from '../../basics/existence'
import type { SheetView } from '../../document/views/sheetView'
import { topicOf } from '../../editing/context/sheetChanges'
import { emptyLinkPreviewInfo, type LinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import { withLinkPreviewExtension } from '../../toolkit/vocabulary/topicContent/linkPreviewExtension'

export const HREF = 'https://example.org/page'

export const infoWith = (fields: Partial<LinkPreviewInfo>): LinkPreviewInfo => ({
  ...emptyLinkPreviewInfo(HREF),
  ...fields,
})

/** The sheet after a topic got a link with a stored preview. */
export function withLink(sheet: SheetView, topicId: string, fields: Partial<LinkPreviewInfo>): SheetView {
  const info = infoWith(fields)
  // `fields` may replace the url as well, so the topic's href is taken from the finished info and
  // the two agree.
  const mutation = requireValue(topicOf(sheet, topicId)).asMutable().attrs({ href: info.url })
  return withLinkPreviewExtension(mutation, info).commit().ownerSheet
}

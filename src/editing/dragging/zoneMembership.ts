/*
 * Puts topics into a zone or takes them out. A null zone id makes moveTopicsIntoZone collect the
 * zones that the topics are in and remove the topics from one after another, each removal working
 * on the sheet that the last one returned.
 */
import { compactMap } from '../../basics/existence'
import { unique } from '../../basics/lists'
import type { SheetView } from '../../document/views/sheetView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { topicsOf } from '../context/sheetChanges'
import { addTopicsToZone } from '../topics/insertedTopics'

/** Without a zone the topics leave those that they are in. */
export function moveTopicsIntoZone(
  sheet: SheetView,
  topicIds: readonly string[],
  zoneId: string | null,
  sheetFigure: SheetFigure,
): SheetView {
  if (zoneId !== null) return addTopicsToZone(sheet, zoneId, topicIds, sheetFigure)
  const leftZoneIds = unique(compactMap(topicsOf(sheet, topicIds), topic => topic.parentZone?.id))
  return leftZoneIds.reduce((changed, id) => removeTopicsFromZone(changed, id, topicIds), sheet)
}

export function removeTopicsFromZone(sheet: SheetView, zoneId: string, topicIds: readonly string[]): SheetView {
  const zone = sheet.query({ id: zoneId })?.asZone()
  // A zone that is gone leaves the sheet as it is.
  if (!zone || topicIds.length === 0) return sheet
  return zone
    .asMutable()
    .removeItems(topicIds.map(id => ({ id })))
    .commit().ownerSheet
}

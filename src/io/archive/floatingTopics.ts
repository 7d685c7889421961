// The order in which exports list what floats on a sheet.

import type { SheetView } from '../../document/views/sheetView'
import { TopicView } from '../../document/views/topicView'
import type { ZoneView } from '../../document/views/zoneView'

/** What stands below a topic in an outline: its attached children, then its floating ones. */
export function outlineChildrenOf(topic: TopicView): readonly TopicView[] {
  const { children, detachedChildren } = topic
  if (detachedChildren.length === 0) return children
  return [...children, ...(topic.parentTopic ? detachedChildren : collectRootDetachedChildren(topic.ownerSheet))]
}

/** The floating topics of a sheet, each once: those in zones first, zone by zone. */
export function collectRootDetachedChildren(sheet: SheetView): readonly TopicView[] {
  const { detachedChildren } = sheet.rootTopic
  if (detachedChildren.length === 0) return []
  const seen = new Set<string>()
  const inZones: TopicView[] = []
  for (const zone of sheet.zones) if (!seen.has(zone.id)) collectZoneItems(sheet, zone, seen, inZones)
  return [...inZones, ...detachedChildren.filter(({ id }) => !seen.has(id))]
}

function collectZoneItems(sheet: SheetView, zone: ZoneView, seen: Set<string>, out: TopicView[]): void {
  for (const item of unseenItemsOf(zone, seen)) {
    if (item instanceof TopicView) out.push(item)
    else collectZoneItems(sheet, item, seen, out)
  }
}

/** The topics and zones in a zone whose ids are not in `seen`. They are added to it, as is the zone itself. */
export function* unseenItemsOf(zone: ZoneView, seen: Set<string>): Generator<TopicView | ZoneView, void, undefined> {
  seen.add(zone.id)
  for (const id of zone.associatedItems) {
    const element = seen.has(id) ? null : zone.ownerSheet.query({ id })
    const item = element?.asTopic() ?? element?.asZone()
    if (!item) continue
    seen.add(id)
    yield item
  }
}

export const nameOfZone = (zone: ZoneView): string => zone.title || '(untitled zone)'

/*
 * Clones the zones on the clipboard and adds them to the sheet at a given point. The positions are
 * set on the clones before these are added, so nothing has to be moved afterwards. The new zones
 * end up selected.
 */
import { type Point, translate, zeroPoint } from '../../../basics/geometry/point'
import { vectorFor } from '../../../basics/geometry/vector'
import type { ClonedFragment } from '../../../document/commands/clone/clonedFragment'
import type { EditContext } from '../../../editing/context/editContext'
import { portableCopyOf } from '../formats/portableDocument'
import { cloneOf, withResources } from './fragmentStrategies'
import type { PasteContext } from './pasteStrategy'

/** Copies of the zones on the clipboard, with their topics; null when it holds none. */
export async function pastedZonesOf(paste: PasteContext): Promise<ClonedFragment | null> {
  // While a title is edited, copied zones are ignored and the clipboard is left to the text.
  const copy = paste.insertText ? null : portableCopyOf(paste.content, paste.items, 'zones')
  const fragment = copy && cloneOf(copy)
  return fragment?.zones.length ? withResources(fragment, paste) : null
}

/** The first zone lands on the point. The others, and the topics in each, keep their distances. */
export function pasteZonesFragmentAt(context: EditContext, fragment: ClonedFragment, point: Point): EditContext {
  const { topics, boundaries, zones, relationships, zoneRelativePositions: relative } = fragment
  const formerPositionOf = (zoneId = '') => relative?.zones.get(zoneId) ?? zeroPoint
  // If the first zone was at (100, 50) and the point is (300, 80), the offset is (200, 30). A
  // second zone from (400, 50) then lands at (600, 80).
  const offset = vectorFor(point, formerPositionOf(zones[0]?.id))
  const positionOf = (zoneId: string) => translate(formerPositionOf(zoneId), offset)
  for (const zone of zones) zone.attrs({ position: positionOf(zone.id) })
  for (const topic of topics) {
    const item = relative?.items.get(topic.id)
    // A topic's place is the new position of its zone plus its offset in there. One without a
    // recorded place goes to the point itself.
    topic.attrs({ position: item ? translate(positionOf(item.zoneId), item.offset) : point })
  }
  const { ownerSheet } = context.sheet.rootTopic.asMutable().addDetachedChildren({ topics, boundaries }).commit()
  // Goes on from the sheet that the first commit returned. Starting from context.sheet again would
  // lose the topics just added.
  const sheet = ownerSheet.asMutable().addZones(zones).addRelationships(relationships).commit()
  return { ...context, sheet, selection: { kind: 'zones', zones: zones.map(({ id }) => id) }, pointerTarget: null }
}

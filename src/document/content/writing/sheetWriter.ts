import { makeNameRecord } from '../../repository/access'
import type { JsonObject, JsonValue } from '../../repository/elements'
import type { RelationshipView } from '../../views/relationshipView'
import type { SheetView } from '../../views/sheetView'
import type { ZoneView } from '../../views/zoneView'
import { attributedTitleOf, styleObjectOf } from './styleWriting'
import {
  type ContentObject,
  classTextOf,
  extensionListOf,
  type ResourceRegister,
  serializeTopicContent,
  setPresent,
  setText,
  type TopicRegisters,
} from './topicWriter'

/** Without its body a sheet is written without topics, relationships and zones. */
export function serializeSheetContent(
  sheet: SheetView,
  { register, standIn }: Omit<TopicRegisters, 'registerMarkers'> = {},
  withoutBody = false,
): ContentObject {
  // The sheet's own classes come first and "sheet" last, so the class "wide" is stored as "wide
  // sheet".
  const json: ContentObject = {
    id: sheet.id,
    revisionId: sheet.revisionId,
    class: classTextOf([...sheet.classes, 'sheet']),
  }
  // Filled while the root topic is written and read by usedMarkerGroupsOf, so the topic has to
  // come first. Without the body it stays empty, and no custom group is written.
  const usedMarkers = new Set<string>()
  if (!withoutBody) {
    const registerMarkers = (markerIds: readonly string[]) => {
      for (const markerId of markerIds) usedMarkers.add(markerId)
    }
    json.rootTopic = (standIn ?? serializeTopicContent)(sheet.rootTopic, { register, registerMarkers })
    const { relationships } = sheet
    if (relationships.length > 0) json.relationships = relationships.map(serializeRelationshipContent)
  }
  setText(json, 'title', sheet.title)
  setText(json, 'topicOverlapping', sheet.topicOverlapping)
  setText(json, 'floatingTopicAutoColor', sheet.floatingTopicAutoColor)
  setText(json, 'relationshipAutoColor', sheet.relationshipAutoColor)
  // An index of 0 is left out like a missing one.
  if (sheet.rootTopicZIndex) json.rootTopicZIndex = sheet.rootTopicZIndex
  const layerOrder = sheet.arrangeableLayerOrder
  if (layerOrder.length > 0) json.arrangeableLayerOrder = layerOrder
  setText(json, 'topicPositioning', sheet.topicPositioning)
  setText(json, 'topicNotesDisplay', sheet.topicNotesDisplay)
  setText(json, 'topicTasksDisplay', sheet.topicTasksDisplay)
  setText(json, 'topicTasksCreatorVisibility', sheet.topicTasksCreatorVisibility)
  setText(json, 'nonWorkingDaysSkipping', sheet.nonWorkingDaysSkipping)
  if (sheet.floatingTopicFlexibility === 'flexible') json.floatingTopicFlexible = true
  setText(json, 'compactLayoutModeLevel', sheet.compactLayoutLevel)
  setText(json, 'labelSortOrder', sheet.labelSortOrder)
  const legend: ContentObject = {}
  setPresent(legend, 'visibility', sheet.legendVisibility)
  if (sheet.legendPosition) legend.position = { ...sheet.legendPosition }
  if (Object.keys(legend).length > 0) json.legend = legend
  // Unlike the relationships, the zones are written even as an empty list.
  if (!withoutBody) json.zones = sheet.zones.map(serializeZoneContent)
  const legendMarkers = legendMarkersOf(sheet)
  // Makes a new object, so markers are stored even if there is neither visibility nor position. If
  // the key exists already, it keeps its place before the zones.
  if (legendMarkers) json.legend = { ...legend, markers: legendMarkers }
  const customMarkerGroups = usedMarkerGroupsOf(sheet, usedMarkers, register)
  if (customMarkerGroups.length > 0) json.customMarkerGroups = customMarkerGroups
  const extensions = extensionListOf(sheet.internalElement.extensions, register)
  if (extensions.length > 0) json.extensions = extensions
  setPresent(json, 'style', styleObjectOf(sheet))
  // Set in any case: a sheet without theme styles or theme ids gets {}.
  json.theme = themeOf(sheet)
  return json
}

export function serializeRelationshipContent(relationship: RelationshipView): ContentObject {
  const json: ContentObject = { id: relationship.id }
  setText(json, 'class', classTextOf(relationship.classes))
  // The ends are stored as ids, since the elements themselves are written elsewhere in the sheet.
  json.end1Id = relationship.source.id
  json.end2Id = relationship.target.id
  setPresent(json, 'title', relationship.title)
  setPresent(json, 'attributedTitle', attributedTitleOf(relationship))
  setPresent(json, 'controlPoints', sidesOf(relationship.controlPoint1, relationship.controlPoint2))
  setPresent(json, 'lineEndPoints', sidesOf(relationship.sourceRefPoint, relationship.targetRefPoint))
  const points = relationship.flexibleControlPoints
  // Copied, so that a change to the JSON does not reach the points of the view.
  if (points.length > 0) json.flexibleControlPoints = points.map(point => ({ ...point }))
  setPresent(json, 'style', styleObjectOf(relationship))
  return json
}

export function serializeZoneContent(zone: ZoneView): ContentObject {
  const json: ContentObject = { id: zone.id }
  setText(json, 'class', classTextOf(zone.classes))
  setText(json, 'title', zone.title)
  setPresent(json, 'attributedTitle', attributedTitleOf(zone))
  if (zone.position) json.position = { ...zone.position }
  if (zone.size) json.size = { ...zone.size }
  setPresent(json, 'style', styleObjectOf(zone))
  const items = zone.associatedItems
  if (items.length > 0) json.items = items
  // A zone that is explicitly not folded is stored with false, which differs from having no value.
  setPresent(json, 'folded', zone.folded)
  setPresent(json, 'lockRatio', zone.lockRatio)
  setPresent(json, 'autoFitContent', zone.autoFitContent)
  return json
}

/** What belongs to the source's side has the key "0", to the target's "1". */
function sidesOf(source: object | null, target: object | null): JsonValue {
  // Null and not {}, so that the caller leaves out the key. With only a target at { x: 3, y: 4 }
  // the result is { 1: { x: 3, y: 4 } }.
  if (!source && !target) return null
  return { ...(source ? { 0: { ...source } } : {}), ...(target ? { 1: { ...target } } : {}) }
}

function legendMarkersOf(sheet: SheetView): JsonObject | null {
  const markers = Object.entries(sheet.legendMarkers)
  if (markers.length === 0) return null
  // Sorted by id, so the text does not depend on the order in which the markers were added.
  markers.sort(([a], [b]) => a.localeCompare(b))
  const written = makeNameRecord<JsonValue>()
  for (const [markerId, { name }] of markers) written[markerId] = { name }
  return written
}

/** Custom markers are written only while some topic shows them. */
function usedMarkerGroupsOf(
  sheet: SheetView,
  usedMarkers: ReadonlySet<string>,
  register: ResourceRegister | undefined,
): JsonObject[] {
  return sheet.customMarkerGroups.flatMap(group => {
    const markers = group.markers.filter(marker => usedMarkers.has(marker.id))
    // The empty list makes flatMap drop a group of which no marker is used.
    if (markers.length === 0) return []
    // Runs over the filtered markers only, which keeps the files of unused ones out of the
    // resources.
    if (register) for (const marker of markers) register(marker.resource)
    return { id: group.id, markers: markers.map(({ id, name, resource }) => ({ id, name, resource })) }
  })
}

function themeOf(sheet: SheetView): JsonObject {
  const theme = makeNameRecord<JsonValue>()
  for (const [className, fields] of Object.entries(sheet.internalElement.themeStyles ?? {})) {
    // Null for a class without any style value, which then gets no key. A style that is written
    // has a new id each time.
    const style = styleObjectOf(fields)
    if (style) theme[className] = style
  }
  // The two ids are texts and share the object with the styles, so code that walks a theme must
  // expect both kinds of value.
  setPresent(theme, 'skeletonThemeId', sheet.skeletonThemeId)
  setPresent(theme, 'colorThemeId', sheet.colorThemeId)
  return theme
}

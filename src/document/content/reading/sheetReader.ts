/*
 * Turns one sheet of parsed content into a patch. readSheet identifies the value and hands its
 * JSON to readFields together with a table that pairs each content key with a reader. Legend,
 * theme and marker groups end up as fields of the same sheet patch, while relationships and zones
 * get patches and tables of their own. The owner that identify returns is passed along, so that
 * warnings can be tied to the element and nested elements are read in the same context. Unreadable
 * entries of a list are left out singly, but an end of the wrong type costs the whole
 * relationship.
 */
import { doesExist } from '../../../basics/existence'
import type { Point } from '../../../basics/geometry/point'
import { newElementId } from '../../../basics/randomId'
import { isRawObject, listOf, type RawObject } from '../../../basics/rawJson'
import { makeNameRecord } from '../../repository/access'
import type { ControlPoint, CustomMarkerGroup, LegendMarker, StyleFields } from '../../repository/elements'
import type { RelationshipPatch, SheetPatch, ZonePatch } from '../../repository/patches'
import { readExtensions } from './extensionReading'
import {
  boolean,
  classes,
  elements,
  type FieldReader,
  type FieldTable,
  identify,
  isIdentified,
  isLength,
  isPoint,
  list,
  number,
  object,
  point,
  pointOf,
  type ReadingContext,
  readFields,
  readTexts,
  size,
  text,
  texts,
  warn,
} from './fieldReading'
import { attributedTitle, style, stylePropertiesOf } from './styleReading'
import { readTopic } from './topicReader'

/** Reads a sheet with all its elements; null for what is no sheet. */
export function readSheet(value: unknown, context: ReadingContext): SheetPatch | null {
  const owner = identify(value, context)
  if (!owner) return null
  const patch: SheetPatch = { id: owner.id }
  readFields(patch, owner.json, owner, sheetFields)
  return patch
}

/**
 * The patch here is still the sheet's, because the legend is no element of its own: its
 * "visibility" becomes legendVisibility on the sheet.
 */
const legendFields: FieldTable<SheetPatch> = [
  ['visibility', text('legendVisibility')],
  ['position', point('legendPosition')],
  [
    'markers',
    object((patch, markers) => {
      const legendMarkers = makeNameRecord<LegendMarker>()
      for (const [markerId, marker] of Object.entries(markers)) {
        // Only the name is copied, and a marker without a textual name is left out without a
        // warning. The record is assigned below even if it stays empty.
        if (isRawObject(marker) && typeof marker.name === 'string') legendMarkers[markerId] = { name: marker.name }
      }
      patch.legendMarkers = legendMarkers
    }),
  ],
]

const sheetFields: FieldTable<SheetPatch> = [
  ['class', classes('sheet')],
  ['revisionId', text('revisionId')],
  ['title', text('title')],
  ['topicOverlapping', text('topicOverlapping')],
  ['floatingTopicAutoColor', text('floatingTopicAutoColor')],
  ['relationshipAutoColor', text('relationshipAutoColor')],
  ['rootTopicZIndex', number('rootTopicZIndex')],
  ['arrangeableLayerOrder', texts('arrangeableLayerOrder')],
  ['topicPositioning', text('topicPositioning')],
  ['topicNotesDisplay', text('topicNotesDisplay')],
  ['topicTasksDisplay', text('topicTasksDisplay')],
  ['topicTasksCreatorVisibility', text('topicTasksCreatorVisibility')],
  ['nonWorkingDaysSkipping', text('nonWorkingDaysSkipping')],
  [
    'floatingTopicFlexible',
    // The key alone counts, whatever its value.
    patch => {
      patch.floatingTopicFlexibility = 'flexible'
    },
  ],
  ['compactLayoutModeLevel', text('compactLayoutLevel')],
  ['labelSortOrder', text('labelSortOrder')],
  ['style', style],
  [
    'rootTopic',
    (patch, value, key, owner) => {
      // A sheet needs a root, so a value without a usable identity is replaced by a bare topic
      // with a fresh id. Nothing of the replaced value is kept except in the warning.
      if (isIdentified(value)) patch.rootTopic = readTopic(value, owner.context)
      else {
        warn(owner, 'SYNTHESIZED_ROOT', key, value)
        patch.rootTopic = { id: newElementId() }
      }
    },
  ],
  ['relationships', elements('relationships', readRelationship)],
  ['zones', elements('zones', readZone)],
  [
    'extensions',
    list((patch, entries) => {
      const extensions = readExtensions(entries)
      if (extensions) patch.extensions = extensions
    }),
  ],
  [
    'theme',
    object((patch, theme, owner) => {
      const themeStyles = makeNameRecord<StyleFields>()
      for (const [className, value] of Object.entries(theme)) {
        // The theme object mixes class styles with plain texts such as skeletonThemeId. Those have
        // no properties object, so they drop out here and are picked up after the loop.
        if (!stylePropertiesOf(value)) continue
        const classStyle: StyleFields = {}
        // The whole value is passed, not its properties, since the style reader unwraps them
        // itself. An empty properties object still yields an entry with an empty style.
        style(classStyle, value, className, owner)
        themeStyles[className] = classStyle
      }
      patch.themeStyles = themeStyles
      if (typeof theme.skeletonThemeId === 'string') patch.skeletonThemeId = theme.skeletonThemeId
      if (typeof theme.colorThemeId === 'string') patch.colorThemeId = theme.colorThemeId
    }),
  ],
  ['legend', object((patch, legend, owner) => readFields(patch, legend, owner, legendFields))],
  [
    'customMarkerGroups',
    list((patch, groups) => {
      const customMarkerGroups = makeNameRecord<CustomMarkerGroup>()
      for (const group of groups) {
        // Groups are keyed by id, so a later group with the same id replaces the earlier one.
        // Groups without an identity are skipped.
        if (isIdentified(group)) customMarkerGroups[group.id] = { id: group.id, markers: readCustomMarkers(group) }
      }
      patch.customMarkerGroups = customMarkerGroups
    }),
  ],
]

/**
 * A marker needs an id and a textual resource, otherwise the empty list makes flatMap drop it. A
 * missing name falls back to the id: { id: 'a', resource: 'r' } becomes { id: 'a', name: 'a',
 * resource: 'r' }.
 */
function readCustomMarkers(group: RawObject): CustomMarkerGroup['markers'] {
  return listOf(group.markers).flatMap(marker => {
    if (!isIdentified(marker) || typeof marker.resource !== 'string') return []
    const name = typeof marker.name === 'string' ? marker.name : marker.id
    return { id: marker.id, name, resource: marker.resource }
  })
}

/** Reads the places "0" and "1", which stand for the source's and the target's side of a relationship. */
function sides<Place>(
  read: (value: unknown) => Place | null,
  assign: (patch: RelationshipPatch, side: 0 | 1, place: Place) => void,
): FieldReader<RelationshipPatch> {
  return (patch, value, key, owner) => {
    if (!isRawObject(value)) {
      warn(owner, 'INVALID_FIELD', key, value)
      return
    }
    // The sides are independent: a missing one is passed over silently, and a bad one is reported
    // without losing the other. With a good "0" and an unreadable "1" under controlPoints, the
    // first is assigned and the warning names "controlPoints.1".
    for (const side of [0, 1] as const) {
      const stored = value[side]
      if (!doesExist(stored)) continue
      const place = read(stored)
      if (place) assign(patch, side, place)
      else warn(owner, 'INVALID_COMPOSITE', `${key}.${side}`, stored)
    }
  }
}

const readPoint = (value: unknown): Point | null => (isPoint(value) ? pointOf(value) : null)

const isAnglePoint = (value: unknown): value is RawObject & { readonly angle: number; readonly amount: number } =>
  isRawObject(value) && isLength(value.angle) && isLength(value.amount)

/**
 * The angle form is tried first, so a value that holds both forms keeps its angle and amount. This
 * constant and readPoint must stand above relationshipFields, which passes them to sides while the
 * module loads; the hoisted function declarations have no such need.
 */
const readControlPoint = (value: unknown): ControlPoint | null =>
  isAnglePoint(value) ? { ...value } : readPoint(value)

const relationshipFields: FieldTable<RelationshipPatch> = [
  ['class', classes('relationship')],
  ['title', text('title')],
  ['attributedTitle', attributedTitle],
  [
    'controlPoints',
    sides(readControlPoint, (patch, side, place) => {
      patch[side === 0 ? 'controlPoint1' : 'controlPoint2'] = place
    }),
  ],
  [
    'lineEndPoints',
    sides(readPoint, (patch, side, place) => {
      patch[side === 0 ? 'sourceRefPoint' : 'targetRefPoint'] = place
    }),
  ],
  [
    'flexibleControlPoints',
    list((patch, values, owner) => {
      const points: Point[] = []
      // Bad points are dropped and the rest close up, but the warning gives the stored index. Of
      // three values with a bad second one, two points remain and flexibleControlPoints[1] is
      // reported.
      values.forEach((value, index) => {
        if (isPoint(value)) points.push(pointOf(value))
        else warn(owner, 'INVALID_COMPOSITE', `flexibleControlPoints[${index}]`, value)
      })
      patch.flexibleControlPoints = points
    }),
  ],
  ['style', style],
]

function readRelationship(value: unknown, context: ReadingContext): RelationshipPatch | null {
  const owner = identify(value, context)
  if (!owner) return null
  const patch: RelationshipPatch = { id: owner.id }
  readFields(patch, owner.json, owner, relationshipFields)
  const ends = [
    ['end1Id', 'source'],
    ['end2Id', 'target'],
  ] as const
  for (const [key, field] of ends) {
    const id = owner.json[key]
    // A relationship without an end is dropped later, once all elements are there.
    if (!doesExist(id)) continue
    // An end that is there but is no text can't be resolved to any element, so the whole
    // relationship is given up, including the fields already read into its patch.
    if (typeof id !== 'string') {
      warn(owner, 'DROPPED_ELEMENT', key, id)
      return null
    }
    patch[field] = { id }
  }
  return patch
}

const zoneFields: FieldTable<ZonePatch> = [
  ['class', classes('zone')],
  ['title', text('title')],
  ['attributedTitle', attributedTitle],
  ['style', style],
  ['position', point('position')],
  ['size', size('size')],
  [
    'items',
    (patch, value, key, owner) => {
      // Zones refer to their items by id alone, so each text becomes a patch that holds just that
      // id. If no list of texts comes back, items stays unset.
      const ids = readTexts(value, key, owner)
      if (ids) patch.items = ids.map(id => ({ id }))
    },
  ],
  ['folded', boolean('folded')],
  ['lockRatio', boolean('lockRatio')],
  ['autoFitContent', boolean('autoFitContent')],
]

function readZone(value: unknown, context: ReadingContext): ZonePatch | null {
  const owner = identify(value, context)
  if (!owner) return null
  const patch: ZonePatch = { id: owner.id }
  readFields(patch, owner.json, owner, zoneFields)
  return patch
}

// A legacy "sheet" element as a sheet of the content. Members that are `undefined` are left out of its text.

import { filterNonNullable } from '../../basics/existence'
import { UUID } from '../archive/ids'
import { unlessEmpty } from '../archive/nodes/node'
import type { LegacyConversionContext } from './conversionContext'
import { convertLegacyTopic, idOf } from './topics'
import { allInside, attributeOf, childrenOf, firstInside, firstTextOf, numberOf, pointOf } from './xml'

/** The sheet gets a new id. Fails for one without a topic. */
export async function convertLegacySheet(sheet: Element, context: LegacyConversionContext): Promise<object> {
  // The search goes to any depth in document order, so the first match is the outermost topic.
  // Topics nested in it start later in the text and are reached through it.
  const topic = firstInside(sheet, 'topic')
  if (!topic) throw new Error('A sheet has no topic')
  // The two don't depend on each other and run together. A topic that fails rejects the whole
  // sheet, while a marker whose import rejects is only left out by convertMarker.
  const [customMarkerGroups, rootTopic] = await Promise.all([
    convertMarkerGroups(context),
    convertLegacyTopic(topic, context),
  ])
  const settings = firstInside(sheet, 'sheet-settings')
  return {
    id: UUID(),
    title: firstTextOf(childrenOf(sheet, 'title')[0]) ?? 'Missing Sheet Title',
    relationships: firstInside(sheet, 'relationships')
      ? allInside(sheet, 'relationship').map(relationship => convertRelationship(relationship, context))
      : undefined,
    settings: settings ? convertSettings(settings) : undefined,
    style: context.styles.ofSheet(sheet),
    theme: context.styles.themeOf(sheet),
    legend: convertLegend(firstInside(sheet, 'legend')),
    customMarkerGroups,
    rootTopic,
  }
}

function convertRelationship(relationship: Element, { styles }: LegacyConversionContext): object {
  // Builds pairs for Object.fromEntries below, so of two points with the same index the later one
  // stays, and a point without an index goes under the empty key. Spreading the undefined of a
  // missing position adds neither x nor y, whereas a missing amount or angle becomes 0.
  const controlPoints = allInside(relationship, 'control-point').map(point => [
    attributeOf(point, 'index') ?? '',
    { amount: numberOf(point, 'amount'), angle: numberOf(point, 'angle'), ...pointOf(firstInside(point, 'position')) },
  ])
  return {
    end1Id: attributeOf(relationship, 'end1'),
    end2Id: attributeOf(relationship, 'end2'),
    id: idOf(relationship),
    title: firstInside(relationship, 'title')?.textContent ?? '',
    controlPoints: Object.fromEntries(controlPoints),
    style: styles.ofRelationship(relationship),
  }
}

/** Files spell them in two ways. */
const infoItemForms = [
  ['infoItems', 'infoItem'],
  ['info-items', 'info-item'],
] as const

function convertSettings(settings: Element): object {
  // The key keeps the spelling of the file, such as "info-items/info-item", and a file with both
  // containers gets both keys. A container without items gives an empty list; a missing one gives
  // no key at all.
  const lists = infoItemForms.flatMap(([containerName, itemName]) => {
    const container = firstInside(settings, containerName)
    const items = allInside(container, itemName).map(item => ({
      mode: attributeOf(item, 'mode'),
      type: attributeOf(item, 'type'),
    }))
    return container ? [[`${containerName}/${itemName}`, items]] : []
  })
  return Object.fromEntries(lists)
}

function convertLegend(legend: Element | null): object {
  // A null legend passes through each helper, so the sheet still gets a legend object, with empty
  // markers and neither visibility nor position. A description without an id is skipped, as it
  // would have no key.
  const markers = allInside(firstInside(legend, 'marker-descriptions'), 'marker-description').flatMap(description => {
    const id = attributeOf(description, 'marker-id')
    return id ? [[id, { name: attributeOf(description, 'description') }]] : []
  })
  return {
    markers: Object.fromEntries(markers),
    visibility: attributeOf(legend, 'visibility'),
    position: pointOf(firstInside(legend, 'position')),
  }
}

/** They belong to the archive, so every sheet gets the same. A marker whose picture cannot be had is left out. */
async function convertMarkerGroups(context: LegacyConversionContext): Promise<object[] | undefined> {
  // The catch turns a failed import into undefined, so that one bad picture doesn't reject the
  // Promise.all around it and with it the sheet. Without an id or a file no import is tried.
  async function convertMarker(marker: Element) {
    const id = attributeOf(marker, 'id')
    const file = attributeOf(marker, 'resource')
    const resource = id && file && (await context.importLegacyResource(`markers/${file}`).catch(() => undefined))
    return resource ? { id, name: attributeOf(marker, 'name') ?? id, resource } : null
  }
  // A group without an id, or with no marker left, becomes null and is filtered out below.
  // Promise.all keeps the order of the document, whichever import ends first.
  const groups = allInside(context.markersDOM, 'marker-group').map(async group => {
    const id = attributeOf(group, 'id')
    const markers = id ? filterNonNullable(await Promise.all(allInside(group, 'marker').map(convertMarker))) : []
    return markers.length > 0 ? { id, markers } : null
  })
  return unlessEmpty(filterNonNullable(await Promise.all(groups)))
}

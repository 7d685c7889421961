// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the translator fills these placeholders.
import type { SheetBuilder } from '../document/commands/builders/sheetBuilder'
import type { Document } from '../document/views/document'
import type { SheetView } from '../document/views/sheetView'
import { UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor } from '../document/views/unbalancedMap'
import { FloatingTopicAutoColor, RelationshipAutoColor } from '../document/vocabulary/autoColors'
import { ExtensionProviders } from '../document/vocabulary/extensionIds'
import { isUnbalancedMap } from '../structures/map/mapHalves'
import type { StringTranslator } from '../toolkit/async/translator'
import { TopicOverlapping } from '../toolkit/vocabulary/sheetSettings'

// What can be done with whole sheets. Each operation answers the sheet to look at afterwards, in the new document, and
// null where it doesn't apply.

/** Where to move a sheet; the first that is given counts. */
export interface SheetDestination {
  readonly at?: number | null
  /** The id of the sheet to stand before. */
  readonly before?: string | null
  readonly after?: string | null
}

/** Adds a sheet with a few topics to begin with, in the style of an existing one. */
export function insertSheet(document: Document, sourceSheetId: string, translate: StringTranslator): SheetView | null {
  const source = sheetOf(document, sourceSheetId)
  if (!source) return null
  const sheet = document.Sheet()
  addStarterTopics(sheet, source, translate)
  sheet
    .attrs({
      title: translate('Map ${index}', { index: document.sheets.length + 1 }),
      topicOverlapping: TopicOverlapping.Overlapping,
      floatingTopicAutoColor: FloatingTopicAutoColor.FollowColorTheme,
      relationshipAutoColor: RelationshipAutoColor.FollowTargetTopic,
      skeletonThemeId: source.skeletonThemeId,
      colorThemeId: source.colorThemeId,
    })
    .styleFor(source.internalElement.themeStyles ?? {})
    .extensionBy(ExtensionProviders.SkeletonStructures, source.extensionBy(ExtensionProviders.SkeletonStructures))
  return sheetOf(document.asMutable().addSheets([sheet]).commit(), sheet.id)
}

function addStarterTopics(sheet: SheetBuilder, source: SheetView, translate: StringTranslator): void {
  const mainTopics = [1, 2, 3, 4].map(index =>
    sheet.Topic().attrs({ title: translate('Main Topic ${index}', { index }), titleUnedited: true }),
  )
  const centralTopic = sheet.Topic().attrs({
    title: translate('Central Topic'),
    titleUnedited: true,
    structureClass: source.rootTopic.structureClass,
  })
  // So that no topic changes sides later, on this page or on a colleague's.
  if (isUnbalancedMap(source.rootTopic.structureClass ?? null)) {
    centralTopic.extensionBy(UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor(mainTopics.length / 2))
  }
  sheet.rootTopic(centralTopic.children(mainTopics))
}

/** Answers the sheet that takes the place of the deleted one. The only sheet can't be deleted. */
export function deleteSheet(document: Document, id: string): SheetView | null {
  const index = document.sheets.findIndex(sheet => sheet.id === id)
  const remaining = sheetOf(document, id)?.asRemovable()?.remove().sheets
  return remaining?.[Math.min(index, remaining.length - 1)] ?? null
}

export function moveSheet(document: Document, id: string, { at, before, after }: SheetDestination): SheetView | null {
  const sheet = sheetOf(document, id)
  if (!sheet) return null
  if (typeof at === 'number') return sheet.asMovable({ at })?.move() ?? null
  if (before) return sheet.asMovable({ before: { id: before } })?.move() ?? null
  if (after) return sheet.asMovable({ after: { id: after } })?.move() ?? null
  return null
}

/** Puts a copy right behind the sheet. */
export function duplicateSheet(document: Document, id: string, translate: StringTranslator): SheetView | null {
  const source = sheetOf(document, id)
  const clone = source?.clone()
  const copy = clone?.sheets.find(sheet => sheet.id === clone.idMap.get(id))
  if (!source || !copy) return null
  const index = document.sheets.findIndex(sheet => sheet.id === id) + 1
  const sheetName = source.title || translate('Map ${index}', { index })
  copy.attrs({ title: translate('${sheetName} Copy', { sheetName }) })
  return sheetOf(document.asMutable().addSheets([copy], { after: { id } }).commit(), copy.id)
}

export function renameSheet(document: Document, id: string, title: string): SheetView | null {
  return sheetOf(document, id)?.asMutable().attrs({ title }).commit() ?? null
}

function sheetOf(document: Document, id: string): SheetView | null {
  return document.query({ id })?.asSheet() ?? null
}

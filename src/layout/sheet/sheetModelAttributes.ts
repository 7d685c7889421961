/*
 * Flattens the sheet of the layout input into one record of attributes, from which sheet styles,
 * stats and view attributes are then computed. Many members are taken over from the view as they
 * are, while topic lists, theme styles and extension contents are first resolved into ids and
 * maps. Without a sheet a constant record of nulls and empty collections takes its place, so
 * readers need no case of their own for it. Topic ids that come with the input rather than with
 * the sheet are kept only if they name a topic of this sheet.
 */
import { compactMap } from '../../basics/existence'
import { asTopicElement, lookupElement, ownerSheetIdOf } from '../../document/repository/access'
import type { JsonObject, StyleFields } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { recordContentOf, stringMapFromExtension } from '../../toolkit/vocabulary/topicContent/extensionContents'
import type { RunContext } from '../figures/runContext'
import type { CustomMarkerDescription, SheetModelAttributes } from '../figures/sheetFigure'
import { backgroundTextureFromExtension, watermarkFromExtension } from './sheetDecorations'

/**
 * Asks for nothing of the context but the input, because the other sheet records are derived from
 * this one and can't be read here. Members missing from the input become null or an empty list.
 */
export function computeSheetModelAttributes({ input }: Pick<RunContext, 'input'>): SheetModelAttributes {
  const sheet = input.sheet ?? null
  return sheet
    ? attributesOf(sheet, input.scopeTopicId ?? null, input.hiddenFloatingTopics ?? [])
    : ATTRIBUTES_WITHOUT_SHEET
}

function attributesOf(
  sheet: SheetView,
  scopeTopicId: string | null,
  hiddenFloatingTopics: readonly string[],
): SheetModelAttributes {
  const { internalElement } = sheet
  const repository = sheet.ownerDocument.internalRepository
  const topicOf = (id: string) => asTopicElement(lookupElement(repository, id))
  // Both tests are needed: an id may name an element that is no topic, and a topic found in the
  // repository may belong to another sheet.
  const isTopicOfSheet = (id: string) => topicOf(id) !== null && ownerSheetIdOf(repository, id) === sheet.id

  const rootTopic = internalElement.rootTopicId === undefined ? null : topicOf(internalElement.rootTopicId)
  // The floating topics are the detached children of the central topic, so a sheet without a
  // central topic has none. Ids listed as hidden stay in here too; they are handed on separately.
  const floatingTopics = rootTopic?.detachedChildren ?? []
  const themeStyles = new Map(Object.entries<StyleFields>(internalElement.themeStyles ?? {}))
  // The central topic comes first among the root topics: with root 'r' and detached children 'a'
  // and 'b' the list is r, a, b. A scope topic of another sheet counts as no scope at all.
  return {
    centralTopicId: rootTopic?.id ?? null,
    floatingTopics,
    rootTopics: rootTopic ? [rootTopic.id, ...floatingTopics] : [],
    relationships: internalElement.relationships ?? [],
    zones: internalElement.zones ?? [],
    scopeTopicId: scopeTopicId !== null && isTopicOfSheet(scopeTopicId) ? scopeTopicId : null,
    hiddenFloatingTopics: hiddenFloatingTopics.filter(isTopicOfSheet),
    primaryClass: 'map',
    classes: sheet.classes,
    title: sheet.title,
    topicOverlapping: sheet.topicOverlapping,
    topicPositioning: sheet.topicPositioning,
    topicNotesDisplay: sheet.topicNotesDisplay,
    topicTasksDisplay: sheet.topicTasksDisplay,
    nonWorkingDaysSkipping: sheet.nonWorkingDaysSkipping,
    topicTasksCreatorVisibility: sheet.topicTasksCreatorVisibility,
    floatingTopicFlexibility: sheet.floatingTopicFlexibility,
    floatingTopicAutoColor: sheet.floatingTopicAutoColor,
    relationshipAutoColor: sheet.relationshipAutoColor,
    compactLayoutLevel: sheet.compactLayoutLevel,
    labelSortOrder: sheet.labelSortOrder,
    legendVisibility: sheet.legendVisibility,
    legendPosition: sheet.legendPosition,
    skeletonThemeId: sheet.skeletonThemeId,
    colorThemeId: sheet.colorThemeId,
    skeletonStructures: stringMapFromExtension(sheet.extensionBy(ExtensionProviders.SkeletonStructures)) ?? new Map(),
    extendedStyles: extendedStylesOf(sheet),
    watermark: watermarkFromExtension(sheet.extensionBy(ExtensionProviders.Watermark)),
    backgroundTexture: backgroundTextureFromExtension(sheet.extensionBy(ExtensionProviders.BackgroundTexture)),
    rootTopicZIndex: sheet.rootTopicZIndex ?? 0,
    arrangeableLayerOrder: sheet.arrangeableLayerOrder,
    themeStyles,
    themedLevelClasses: [...themeStyles.keys()].filter(name => name.startsWith('level')),
    customMarkerDescriptions: customMarkerDescriptionsOf(sheet),
    legendMarkerNames: new Map(
      compactMap(Object.entries(sheet.legendMarkers), ([id, marker]) => (marker ? ([id, marker.name] as const) : null)),
    ),
    cjkFontFamily: sheet.cjkFontFamily,
    lineTapered: sheet.lineTapered,
    multiLineColors: sheet.multiLineColors,
    fillColor: sheet.fillColor,
    colorList: sheet.colorList,
  }
}

function extendedStylesOf(sheet: SheetView): ReadonlyMap<string, JsonObject> {
  const content = recordContentOf(sheet.extensionBy(ExtensionProviders.ExtendedStyle))
  // Entries whose value is no record are left out, so readers find either a usable style or
  // nothing under a topic class.
  return new Map(
    compactMap(Object.entries(content ?? {}), ([topicClass, value]) => {
      // The value is wrapped because recordContentOf expects an object with a content member, as
      // extensions are.
      const style = recordContentOf({ content: value })
      return style ? ([topicClass, style] as const) : null
    }),
  )
}

function customMarkerDescriptionsOf(sheet: SheetView): ReadonlyMap<string, CustomMarkerDescription> {
  const markers = sheet.customMarkerGroups.flatMap(group => group.markers)
  // A name given in the legend wins over the marker's own. If two groups hold a marker of the same
  // id, the later one replaces the earlier, as Map keeps the last entry of a key.
  return new Map(
    markers.map(marker => [marker.id, { ...marker, name: sheet.legendMarkerNameFor(marker.id) ?? marker.name }]),
  )
}

/**
 * One object shared by all runs without a sheet, so its lists and maps must not be changed in
 * place. A member added to attributesOf needs its empty value here too.
 */
const ATTRIBUTES_WITHOUT_SHEET: SheetModelAttributes = {
  centralTopicId: null,
  floatingTopics: [],
  rootTopics: [],
  relationships: [],
  zones: [],
  scopeTopicId: null,
  hiddenFloatingTopics: [],
  primaryClass: 'map',
  classes: [],
  title: null,
  topicOverlapping: null,
  topicPositioning: null,
  topicNotesDisplay: null,
  topicTasksDisplay: null,
  nonWorkingDaysSkipping: null,
  topicTasksCreatorVisibility: null,
  floatingTopicFlexibility: null,
  floatingTopicAutoColor: null,
  relationshipAutoColor: null,
  compactLayoutLevel: null,
  labelSortOrder: null,
  legendVisibility: null,
  legendPosition: null,
  skeletonThemeId: null,
  colorThemeId: null,
  skeletonStructures: new Map(),
  extendedStyles: new Map(),
  watermark: null,
  backgroundTexture: null,
  rootTopicZIndex: 0,
  arrangeableLayerOrder: [],
  themeStyles: new Map(),
  themedLevelClasses: [],
  customMarkerDescriptions: new Map(),
  legendMarkerNames: new Map(),
  cjkFontFamily: null,
  lineTapered: null,
  multiLineColors: null,
  fillColor: null,
  colorList: null,
}

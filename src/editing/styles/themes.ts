/*
 * Applies a skeleton or a color theme to a sheet as one change. Both commands come from the same
 * factory, which needs a sheet figure, because the elements of a class are found through it. The
 * sheet is then passed from step to step: theme id and sheet attributes, class styles, extended
 * styles, and last the elements, which lose their own values for the governed keys. Every step
 * takes the sheet that the one before returned.
 */
import type { JsonObject } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { STYLE_VALUE_INHERITED } from '../../layout/style/styleCascade'
import { keepBalancedSides } from '../../structures/map/mapRightSideCount'
import type { ColorThemeRecord, SkeletonThemeRecord, ThemeExtendedStyles } from '../../themes/themeRecords'
import { COLOR_EXTENDED_STYLE_KEYS, SKELETON_EXTENDED_STYLE_KEYS } from '../../toolkit/vocabulary/extendedStyleKeys'
import { GlobalStyleClass, TopicClass } from '../../toolkit/vocabulary/topicClass'
import type { ExecutorFactory } from '../context/executor'
import { updateTopics } from '../context/sheetChanges'
import { changingSheet } from '../titles/inPlaceEditing'
import { memberIdsOf } from './classMembers'
import { changeExtendedClassStyles, clearClassStyleKeys, isLevelClass, mergeSheetClassStyles } from './classStyles'
import { COLOR_STYLE_KEYS, resetElements, SKELETON_STYLE_KEYS, type StyleReset } from './styleResets'

// A skeleton gives a map its structures, shapes, lines and fonts, a color theme its colors. Each goes into the styles of
// the classes, and takes from the elements what would hide it. Neither touches what the other governs.

export const makeExecutorForChangingSkeletonTheme = changingTheme('skeletonThemeId', applySkeletonTheme)
export const makeExecutorForChangingColorTheme = changingTheme('colorThemeId', applyColorTheme)

export function applySkeletonTheme(
  record: SkeletonThemeRecord,
  before: SheetView,
  sheetFigure: SheetFigure,
): SheetView {
  const { id, theme, structureStyle, extendedStyle } = record
  let sheet = before
    .asMutable()
    .attrs({ skeletonThemeId: id, lineTapered: null })
    .extensionBy(ExtensionProviders.SkeletonStructures, { content: structureStyle })
    .commit()
  // The central structure is written on the topic itself, besides the extension that holds the
  // structures by class.
  if (structureStyle.centralTopic) {
    const { id: centralTopicId } = sheet.rootTopic
    // This figure was laid out before the theme, so it still tells on which side each main topic
    // stood.
    const formerFigure = sheetFigure.topicFigureByTopicId.get(centralTopicId)
    sheet = updateTopics(sheet, [centralTopicId], { structureClass: structureStyle.centralTopic })
    if (formerFigure) sheet = keepBalancedSides(sheet, [formerFigure])
  }
  if (structureStyle.mainTopic) {
    const mainTopics = memberIdsOf(sheet, sheetFigure, 'topic', [TopicClass.MainTopic])
    // An own structure on a main topic would hide the one that the theme gives to the class.
    sheet = resetElements(sheet, 'topic', mainTopics, 'structureClass')
  }
  // The style of a single level lies over that of all subtopics, so it has to go for the theme's
  // subtopic style to show.
  sheet = clearClassStyleKeys(sheet, isLevelClass, SKELETON_STYLE_KEYS)
  // A class whose former fill color was "none" would stay unfilled under the new theme. Unless the
  // theme itself asks for the fill pattern "none", its color becomes "inherited".
  sheet = mergeSheetClassStyles(
    sheet,
    theme,
    (given, former) =>
      given.fillPattern !== 'none' && former.fillColor === 'none' && { fillColor: STYLE_VALUE_INHERITED },
  )
  sheet = clearClassStyleKeys(sheet, name => name === GlobalStyleClass, SKELETON_STYLE_KEYS)
  sheet = applyExtendedStyles(sheet, extendedStyle, SKELETON_EXTENDED_STYLE_KEYS)
  // Only members of the classes that the theme names are reset; an element of any other class
  // keeps its own style.
  return resetThemedElements(sheet, sheetFigure, Object.keys(theme), {
    all: ['skeletonAttributes', 'titleSpanSkeleton'],
    topics: ['skeletonExtendedStyle', 'customWidth', 'noneFillColor'],
  })
}

export function applyColorTheme(record: ColorThemeRecord, before: SheetView, sheetFigure: SheetFigure): SheetView {
  const { id, theme, extendedStyle } = record
  // Branch colors and a fill set on the sheet itself would lie over those of the theme.
  let sheet = before.asMutable().attrs({ colorThemeId: id, multiLineColors: null, fillColor: null }).commit()
  // The theme brings a new fill color, which would fill a class that had "none" as its color. The
  // pattern "none" keeps it unfilled.
  sheet = mergeSheetClassStyles(sheet, theme, (_, former) => former.fillColor === 'none' && { fillPattern: 'none' })
  sheet = clearClassStyleKeys(sheet, isLevelClass, COLOR_STYLE_KEYS)
  sheet = applyExtendedStyles(sheet, extendedStyle, COLOR_EXTENDED_STYLE_KEYS)
  return resetThemedElements(sheet, sheetFigure, Object.keys(theme), {
    all: ['colors', 'titleSpanColors'],
    topics: ['colorExtendedStyle', 'noneFill'],
  })
}

/** The theme that the sheet has already changes nothing. */
function changingTheme<Theme extends { readonly id: string }>(
  idKey: 'skeletonThemeId' | 'colorThemeId',
  apply: (theme: Theme, sheet: SheetView, sheetFigure: SheetFigure) => SheetView,
): ExecutorFactory<{ readonly theme: Theme }> {
  return (context, options) => {
    const { sheetFigure } = options
    if (!sheetFigure) return null
    // Returning the same sheet is what tells that nothing has changed.
    return changingSheet(context, options, (sheet, { theme }) =>
      theme.id === sheet[idKey] ? sheet : apply(theme, sheet, sheetFigure),
    )
  }
}

/** The governed keys go from the level classes, and from those that a theme with such styles doesn't name. */
function applyExtendedStyles(
  sheet: SheetView,
  styles: ThemeExtendedStyles | undefined,
  governedKeys: readonly string[],
): SheetView {
  const given = new Map(Object.entries(styles ?? {}))
  // Splits a style by one test: with true the governed keys remain, with false the others.
  const only = (style: JsonObject, isGoverned: boolean): JsonObject =>
    Object.fromEntries(Object.entries(style).filter(([key]) => governedKeys.includes(key) === isGoverned))
  // Without styles in the theme, a class that isn't a level keeps what it had: nothing is taken
  // out, and an empty object is merged in. With styles, the theme's governed keys go over the
  // former ones, and its other keys are ignored.
  return changeExtendedClassStyles(sheet, [...given.keys()], (former, name) =>
    isLevelClass(name) || (styles && !given.has(name))
      ? only(former, false)
      : { ...former, ...only(given.get(name) ?? {}, true) },
  )
}

function resetThemedElements(
  before: SheetView,
  sheetFigure: SheetFigure,
  classNames: readonly string[],
  { all, topics }: { readonly all: readonly StyleReset[]; readonly topics: readonly StyleReset[] },
): SheetView {
  // Each kind starts from the sheet that the one before it left. Starting each from the first
  // sheet would lose the earlier resets.
  return (['topic', 'summary', 'relationship', 'boundary', 'zone'] as const).reduce((sheet, kind) => {
    const members = memberIdsOf(sheet, sheetFigure, kind, classNames)
    return resetElements(sheet, kind, members, ...all, ...(kind === 'topic' ? topics : []))
  }, before)
}

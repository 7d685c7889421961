/*
 * Builds the lists from which a color theme, a palette or a skeleton can be chosen, and hands out
 * single themes by id. Each list function walks a fixed order of names, takes the ids for a name
 * from its own source and passes the name through one shared helper for the shown text. Lists
 * carry only ids, preview colors and labels, so a chosen id still has to go through one of the two
 * lookups by id.
 */
import { getNormalizedColorThemeById } from './colorThemeLookup'
import {
  CLASSIC_COLOR_GROUP_ORDER,
  type ClassicGroupName,
  classicGroupPreviewColors,
  colorThemeGroupList,
} from './colorThemes/classicGroups'
import { smartColorThemeIdsOf } from './colorThemes/colorThemes'
import { paletteColorsOf, SMART_COLOR_PALETTE_ORDER } from './colorThemes/palettes'
import { normalizeSkeletonTheme } from './skeletons/skeletonNormalizing'
import { builtinSkeletonThemeById, skeletonThemeGroupLists } from './skeletons/skeletonThemes'
import { type ColorThemeName, SkeletonStructureName } from './themeNames'
import type { SkeletonThemeRecord } from './themeRecords'

export const getColorThemeDataById = getNormalizedColorThemeById

/** A copy of the theme, complete as sheets take it over. Null for an id that no built-in theme has. */
export function getSkeletonThemeDataById(id: string): SkeletonThemeRecord | null {
  const record = builtinSkeletonThemeById(id)
  return record && normalizeSkeletonTheme(record)
}

/** Answers nothing for a name that has no text in the page's language. */
export type ThemeNameTranslator = (name: string) => string | null | undefined

export interface ClassicColorThemeGroup {
  readonly themeName: ClassicGroupName
  readonly uiName: string
  readonly colorList: readonly string[]
  readonly idList: readonly string[]
}

/**
 * Sorting compares missing indexes as the largest safe integer: two entries without one give 0 and
 * keep their stored order, while an index of 0 gives a large negative number and moves its entry
 * to the front. Hidden entries drop out before that.
 */
export function getColorThemeOrderList(translator?: ThemeNameTranslator): readonly ClassicColorThemeGroup[] {
  return CLASSIC_COLOR_GROUP_ORDER.map(group => ({
    themeName: group,
    uiName: displayTextOf(group, translator),
    colorList: classicGroupPreviewColors(group),
    idList: colorThemeGroupList(group)
      .filter(entry => !entry.hidden)
      .sort((a, b) => (a.index ?? Number.MAX_SAFE_INTEGER) - (b.index ?? Number.MAX_SAFE_INTEGER))
      .map(entry => entry.id),
  }))
}

export interface SmartColorPalette {
  readonly themeName: ColorThemeName
  readonly uiName: string
  readonly idList: readonly string[]
  readonly colorList: readonly string[]
}

/**
 * The ids are spread into a new array, so a caller that changes it leaves the palette's own list
 * alone.
 */
export function getSmartColorThemeOrderList(translator?: ThemeNameTranslator): readonly SmartColorPalette[] {
  return SMART_COLOR_PALETTE_ORDER.map(palette => ({
    themeName: palette,
    uiName: displayTextOf(palette, translator),
    idList: [...smartColorThemeIdsOf(palette)],
    colorList: paletteColorsOf(palette),
  }))
}

export interface SkeletonThemeGroup {
  readonly id: SkeletonStructureName
  readonly name: string
  readonly items: readonly { readonly id: string; readonly pattern: 'hand-drawn' | 'solid' }[]
}

export const SKELETON_GROUP_ORDER: readonly SkeletonStructureName[] = [
  SkeletonStructureName.MindMap,
  SkeletonStructureName.LogicChart,
  SkeletonStructureName.BraceMap,
  SkeletonStructureName.OrgChart,
  SkeletonStructureName.TreeChart,
  SkeletonStructureName.Timeline,
  SkeletonStructureName.Fishbone,
  SkeletonStructureName.TreeTable,
  SkeletonStructureName.Matrix,
  SkeletonStructureName.Grid,
]

/**
 * A structure for which no skeletons are stored still yields its group, with no items, so the
 * result has the length and order of SKELETON_GROUP_ORDER.
 */
export function getSkeletonThemeGroups(translator?: ThemeNameTranslator): readonly SkeletonThemeGroup[] {
  const lists = skeletonThemeGroupLists()
  return SKELETON_GROUP_ORDER.map(structure => ({
    id: structure,
    name: displayTextOf(structure, translator),
    items: (lists.get(structure) ?? []).map(({ id, isHandDrawn }) => ({
      id,
      pattern: isHandDrawn ? 'hand-drawn' : 'solid',
    })),
  }))
}

/**
 * The fallback also covers an empty translation, which `??` would let through as a blank label.
 */
function displayTextOf(name: string, translator?: ThemeNameTranslator): string {
  return translator?.(name) || name
}

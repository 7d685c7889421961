/*
 * Turns the built-in theme lists into groups of one plain shape for the host's picker. Each getter
 * has its list built with a translator for the page's language and then only renames fields;
 * nothing is kept between calls.
 */
import {
  type ClassicColorThemeGroup,
  getColorThemeOrderList,
  getSkeletonThemeGroups,
  getSmartColorThemeOrderList,
  type SmartColorPalette,
} from '../../themes/builtinThemes'
import { fernwingLang } from '../../themes/texts/languages'
import {
  makeColorThemeStringTranslator,
  makeSkeletonThemeStringTranslator,
} from '../../themes/texts/themeNameTranslators'

/** Themes that the host's picker shows together. The title is in the page's language, the name in none. */
export interface ThemeGroup {
  readonly name: string
  readonly title: string
  readonly ids: readonly string[]
}

export type ColorThemeGroup = ThemeGroup & { readonly colors: readonly string[] }

/** By structure. */
export function getSkeletons(): readonly ThemeGroup[] {
  // `id` becomes the name, which stays the same in each language, and `name`, made with the
  // translator, becomes the title.
  return getSkeletonThemeGroups(makeSkeletonThemeStringTranslator(fernwingLang)).map(({ id, name, items }) => ({
    name: id,
    title: name,
    ids: items.map(item => item.id),
  }))
}

/** By palette. */
export function getSmartColors(): readonly ColorThemeGroup[] {
  return getSmartColorThemeOrderList(makeColorThemeStringTranslator(fernwingLang)).map(colorThemeGroupOf)
}

export function getClassicColors(): readonly ColorThemeGroup[] {
  return getColorThemeOrderList(makeColorThemeStringTranslator(fernwingLang)).map(colorThemeGroupOf)
}

/**
 * Smart and classic groups share these four fields, so one mapping serves both. The lists are
 * handed on uncopied, hence the readonly types.
 */
function colorThemeGroupOf(group: SmartColorPalette | ClassicColorThemeGroup): ColorThemeGroup {
  return { name: group.themeName, title: group.uiName, colors: group.colorList, ids: group.idList }
}

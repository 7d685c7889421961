/*
 * Makes small sample maps that show each skeleton and each color theme, and holds sheetInThemes,
 * which structureSamples.ts uses as well. A skeleton is shown with the default color theme, and a
 * color theme with the default skeleton, so that one thing varies at a time. In both cases a
 * sample sheet goes through sheetInThemes, which merges the two themes into it, and mapOf wraps
 * the result as JSON text.
 */
import type { Size } from '../../src/basics/geometry/size'
import { styleKeys } from '../../src/document/content/styleKeys'
import { ExtensionProviders } from '../../src/document/vocabulary/extensionIds'
import {
  getColorThemeDataById,
  getColorThemeOrderList,
  getSkeletonThemeDataById,
  getSkeletonThemeGroups,
  getSmartColorThemeOrderList,
} from '../../src/themes/builtinThemes'
import { NEW_FILE_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../src/themes/defaultThemes'
import { THEME_CLASS_KEYS, type ThemeClassStyle } from '../../src/themes/themeRecords'
import { MapStructureClass } from '../../src/toolkit/vocabulary/structureClasses'
import { mergedStyles } from '../templates/themedDocument'
import type { GalleryMap } from './page'
import { seasons, sheetOfSample, year } from './sampleMap'

// Four skeletons, or the six color themes of a palette, make a row.
const SKELETON_FRAME = { width: 428, height: 300 }
const COLOR_THEME_FRAME = { width: 280, height: 100 }

/** A small map in every color theme that is offered, and in every skeleton. */
export function mapsInAllThemes(): readonly GalleryMap[] {
  const skeletons = getSkeletonThemeGroups().flatMap(({ name, items }) =>
    items.map(({ id }, index): GalleryMap => {
      // Each skeleton is shown in the structure that it sets for the central topic. The empty
      // string stands in where it sets none; an unknown id doesn't get further than sheetInThemes,
      // which throws.
      const structure = getSkeletonThemeDataById(id)?.structureStyle.centralTopic ?? ''
      const sheet = sheetInThemes(sheetOfSample(structure, year), id, NEW_FILE_DEFAULT_COLOR_THEME_ID)
      // Numbers start again at 1 in each group.
      return mapOf(`${name} ${index + 1}`, sheet, SKELETON_FRAME)
    }),
  )
  const colorThemes = [...getSmartColorThemeOrderList(), ...getColorThemeOrderList()].flatMap(({ uiName, idList }) =>
    idList.map((id, index): GalleryMap => {
      // All color themes share this structure and its topics, so their pictures can be compared.
      const map = sheetOfSample(MapStructureClass.MapUnbalanced, seasons)
      const sheet = sheetInThemes(map, NEW_FILE_DEFAULT_SKELETON_THEME_ID, id)
      return mapOf(`${uiName} ${index + 1}`, sheet, COLOR_THEME_FRAME)
    }),
  )
  return [...colorThemes, ...skeletons]
}

function mapOf(name: string, sheet: object, frame: Size): GalleryMap {
  return { name, content: JSON.stringify([sheet]), metadata: '{}', folder: '', frame }
}

/** The sheet of a content file as it is stored when the user has chosen these themes. */
export function sheetInThemes(sheet: object, skeletonThemeId: string, colorThemeId: string): object {
  const skeleton = getSkeletonThemeDataById(skeletonThemeId)
  const colors = getColorThemeDataById(colorThemeId)
  // Fails with both ids rather than make a map that lacks half of its look.
  if (!skeleton || !colors) throw new Error(`No theme ${skeletonThemeId} or ${colorThemeId}`)
  // Where both themes set the same attribute, the color theme wins, because it is spread last. A
  // class that neither theme has still gets an entry, with empty properties.
  const styles = THEME_CLASS_KEYS.map(name => {
    return [name, { properties: propertiesOf({ ...skeleton.theme[name], ...colors.theme[name] }) }]
  })
  // The theme and the extensions come after the spread and replace those of the given sheet, which
  // itself stays unchanged.
  return {
    ...sheet,
    theme: { ...Object.fromEntries(styles), skeletonThemeId, colorThemeId },
    extensions: [
      { provider: ExtensionProviders.SkeletonStructures, content: skeleton.structureStyle },
      {
        provider: ExtensionProviders.ExtendedStyle,
        content: mergedStyles(skeleton.extendedStyle, colors.extendedStyle),
      },
    ],
  }
}

function propertiesOf(style: ThemeClassStyle): object {
  // The text background is left out on purpose of the stored properties, whatever the theme says.
  const values = styleKeys.map(([key, attribute]) => [
    key,
    attribute === 'textBackgroundColor' ? undefined : style[attribute],
  ])
  // Attributes that are missing or aren't strings get no key at all.
  return Object.fromEntries(values.filter(([, value]) => typeof value === 'string'))
}

import type { StyleFields } from '../document/repository/elements'
import { TopicShapeClass } from '../toolkit/vocabulary/shapeIds'
import { getSkeletonThemeDataById } from './builtinThemes'
import { getNormalizedColorThemeById } from './colorThemeLookup'
import { CLASSIC_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from './defaultThemes'
import { THEME_CLASS_KEYS, type ThemeClassStyles } from './themeRecords'

let theme: ReadonlyMap<string, StyleFields> | null = null

/** By class the styles of sheets that have no theme; always the same object, made on the first call. */
export function fallbackTheme(): ReadonlyMap<string, StyleFields> {
  theme ??= makeFallbackTheme()
  return theme
}

function makeFallbackTheme(): ReadonlyMap<string, StyleFields> {
  const skeleton = withBorderedTopics(getSkeletonThemeDataById(NEW_FILE_DEFAULT_SKELETON_THEME_ID)?.theme)
  const colors = getNormalizedColorThemeById(CLASSIC_DEFAULT_COLOR_THEME_ID)?.theme
  return new Map(
    THEME_CLASS_KEYS.map(name => {
      const values = Object.entries({ ...skeleton?.[name], ...colors?.[name] })
      return [name, Object.fromEntries(values.filter(([, value]) => value !== null))]
    }),
  )
}

/** Without a theme of the sheet's own all borders look like the branch lines. Underlines are the lightest of them. */
function withBorderedTopics(skeleton: ThemeClassStyles | undefined): ThemeClassStyles {
  return { ...skeleton, subTopic: { ...skeleton?.subTopic, shapeClass: TopicShapeClass.Underline } }
}

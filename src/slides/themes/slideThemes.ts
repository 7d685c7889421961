import { type SlideAppearanceId, slideAppearanceIds } from '../../toolkit/vocabulary/topicContent/slideSettings'
import { makeHandDrawnTheme } from './catalogue/handDrawn'
import { makeHubbleBubbleTheme } from './catalogue/hubbleBubble'
import { innocenceInChinese, makeInnocenceTheme } from './catalogue/innocence'
import { makeMidnightRoseTheme, midnightRoseInChinese } from './catalogue/midnightRose'
import { makeDefaultTheme, makeLightTheme } from './catalogue/plain'
import { makeShapeForYouTheme } from './catalogue/shapeForYou'
import type { BoxRules, SlideTheme } from './slideTheme'

export type SlideThemes = Readonly<Record<SlideAppearanceId, SlideTheme>>

/**
 * All themes; a page makes them once, and each draws its artwork when it is first used. Chance decides which main
 * branch gets which set of shapes.
 *
 * @param random from 0 up to, but without, 1
 */
export function makeSlideThemes(random: () => number): SlideThemes {
  const themes = {} as SlideThemes
  for (const id of slideAppearanceIds) {
    let theme: SlideTheme | undefined
    Object.defineProperty(themes, id, { enumerable: true, get: () => (theme ??= THEME_MAKERS[id](random)) })
  }
  return themes
}

const THEME_MAKERS: Readonly<Record<SlideAppearanceId, (random: () => number) => SlideTheme>> = {
  default: makeDefaultTheme,
  light: makeLightTheme,
  innocence: makeInnocenceTheme,
  'shape-for-you': makeShapeForYouTheme,
  'hubble-bubble': makeHubbleBubbleTheme,
  'midnight-rose': makeMidnightRoseTheme,
  'hand-drawn': makeHandDrawnTheme,
}

const languageBoxStyleOverrides: Partial<Record<SlideAppearanceId, ReadonlyMap<string, BoxRules>>> = {
  innocence: new Map([['zh', innocenceInChinese]]),
  'midnight-rose': new Map([['zh', midnightRoseInChinese]]),
}

/** A rule for the language takes the place of the theme's rule of that selector, or else comes last. */
export function slideThemeFor(
  themes: SlideThemes,
  appearanceId: SlideAppearanceId = 'default',
  language = 'en',
): SlideTheme {
  const theme = themes[appearanceId]
  const overrides = languageBoxStyleOverrides[appearanceId]?.get(language)
  return overrides ? { ...theme, boxStyles: { ...theme.boxStyles, ...overrides } } : theme
}

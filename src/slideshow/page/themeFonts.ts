import { filterBoxes } from '../../slides/records/boxTree'
import type { Slide } from '../../slides/records/slide'
import { slideFontFacesOf } from '../../slides/themes/slideFonts'
import { type SlideThemes, slideThemeFor } from '../../slides/themes/slideThemes'
import { cssString } from '../../toolkit/svg/cssText'
import { type FontFaceParameters, toCSSFontFace } from '../../toolkit/svg/fontFaces'
import { type SlideAppearanceId, slideAppearanceIds } from '../../toolkit/vocabulary/topicContent/slideSettings'
import { answerWithin } from '../deck/waiting'
import { makeElement } from '../views/elements'

/** A slide keeps the widths that it was measured with, so its fonts must be there first. Neither call ever fails. */
export interface ThemeFonts {
  loadForAppearance(appearanceId: SlideAppearanceId): Promise<unknown>
  /** For a guest, who gets slides and doesn't know their theme. */
  loadForSlide(slide: Slide): Promise<unknown>
}

export function makeThemeFonts(themes: SlideThemes): ThemeFonts {
  const loadings = new Map<string, Promise<void>>()
  const load = (face: FontFaceParameters) => {
    const rule = toCSSFontFace(face)
    if (!loadings.has(rule)) loadings.set(rule, loadFace(face, rule))
    return loadings.get(rule)
  }
  const facesOf = (appearanceId: SlideAppearanceId) => slideFontFacesOf(slideThemeFor(themes, appearanceId))
  return {
    loadForAppearance: appearanceId => Promise.all(facesOf(appearanceId).map(load)),
    loadForSlide({ boxes }) {
      const texts = filterBoxes(boxes, box => box.contentType === 'text')
      const families = new Set(texts.flatMap(({ fontFamily = [] }) => fontFamily))
      const faces = slideAppearanceIds.flatMap(facesOf).filter(({ family }) => families.has(family))
      return Promise.all(faces.map(load))
    },
  }
}

/** After so many milliseconds a face is given up for its fallback. */
export const FONT_PATIENCE = 3000

async function loadFace({ family, weight = 'normal', style = 'normal' }: FontFaceParameters, rule: string) {
  const declaration = document.head.appendChild(makeElement('style', {}, rule))
  const loading = document.fonts.load(`${style} ${weight} 16px ${cssString(family)}`)
  const isLoaded = await answerWithin(
    FONT_PATIENCE,
    loading.then(
      () => true,
      () => false,
    ),
  )
  // A face that came late would change texts that were fitted in the fallback.
  if (!isLoaded) declaration.remove()
}

/*
 * Plans which slide pictures are shown, as plain records, without drawing anything. One function
 * crosses every theme with the rows of SERIES and gives sheets; the other flattens the hand-picked
 * rows of CHOICE into one list of cells. A cell holds names and sizes rather than objects, and
 * slidesPage.ts turns it into a laid-out slide.
 */
import {
  type SlideAppearanceId,
  type SlideSizeId,
  slideAppearanceIds,
} from '../../src/toolkit/vocabulary/topicContent/slideSettings'
import { slideSamples, type Wording } from './slideSamples'

/** One picture of a sheet. */
export interface SlideCell {
  readonly sampleName: string
  readonly appearanceId: SlideAppearanceId
  readonly sizeId: SlideSizeId
  readonly wording: Wording
  readonly caption: string
  /** In pixels. */
  readonly width: number
}

export interface SlideSheet {
  readonly name: string
  readonly cells: readonly SlideCell[]
}

/**
 * The suffix is added to the theme's id to name the sheet: 'light' gives the sheets 'light',
 * 'light-long' and 'light-chinese'.
 */
const SERIES: readonly (readonly [suffix: string, wording: Wording, landscape: SlideSizeId, portrait: SlideSizeId])[] =
  [
    ['', 'short', '16:9', '9:16'],
    ['-long', 'long', '16:9', '9:16'],
    ['-chinese', 'chinese', '4:3', '3:4'],
  ]

/** For each theme every sample in landscape and in portrait: as written, with long titles, and in Chinese. */
export function sheetsOfAllThemes(): SlideSheet[] {
  return slideAppearanceIds.flatMap(appearanceId =>
    SERIES.map(([suffix, wording, landscape, portrait]) => {
      const cellsOf = (samples: typeof slideSamples, sizeId: SlideSizeId, width: number) =>
        samples.map(({ name }) => ({ sampleName: name, appearanceId, sizeId, wording, caption: name, width }))
      // Samples marked as landscape only are left out here, so the portrait part of a sheet can be
      // shorter than the landscape part.
      const inPortrait = slideSamples.filter(sample => !sample.isLandscapeOnly)
      return {
        name: appearanceId + suffix,
        cells: [...cellsOf(slideSamples, landscape, 432), ...cellsOf(inPortrait, portrait, 168)],
      }
    }),
  )
}

/**
 * Sample names are plain strings here, so the compiler doesn't catch a misspelt one. The name is
 * first looked up when slideOf in slidesPage.ts draws the cell.
 */
const CHOICE: readonly (readonly [SlideAppearanceId, ...sampleNames: string[]])[] = [
  ['default', 'cover', 'agenda', 'picture left', 'timeline'],
  ['innocence', 'cover', 'brace-list', 'imageable-children', 'subtopic'],
  ['shape-for-you', 'cover', 'agenda', 'fishbone', 'only-imageable-child'],
  ['hubble-bubble', 'cover', 'note', 'lyric-list', 'summary'],
  ['midnight-rose', 'cover', 'bullet-list', 'note', 'only-child-imageable-parent'],
  ['hand-drawn', 'cover', 'agenda', 'timeline', 'bullet-list'],
  ['light', 'cover', 'imageable-parent', 'only-child', 'picture above'],
]

/** What the README shows: a row for each theme. */
export function choiceOfSlides(): SlideCell[] {
  return CHOICE.flatMap(([appearanceId, ...names]) =>
    names.map((sampleName, index): SlideCell => {
      // The theme's id stands under the first slide of its row; the other captions are empty.
      const caption = index === 0 ? appearanceId : ''
      return { sampleName, appearanceId, sizeId: '16:9', wording: 'short', caption, width: 432 }
    }),
  )
}

/*
 * Builds a dark and a light theme without background shapes from one shared function, to which
 * each passes only its three colours.
 */
import type { SlideTheme } from '../slideTheme'
import { CALM_RULES, COMMON_SLIDE_VALUES, commonBoxRules, dimensionOf, lineWidthRules, withRules } from '../themeMaking'

// Type and one accent, and nothing else.

export function makeDefaultTheme(): SlideTheme {
  return plainTheme({ paper: '#111318', ink: '#FFFFFF', accent: '#FFB547' })
}

export function makeLightTheme(): SlideTheme {
  return plainTheme({ paper: '#FFFFFF', ink: '#16181D', accent: '#E8590C' })
}

/**
 * Goes to the box rules and to the tree branches, so that all these lines match.
 */
const LINE_WIDTH = 4

function plainTheme({ paper, ink, accent }: Record<'paper' | 'ink' | 'accent', string>): SlideTheme {
  // Passed for landscape and portrait alike; a measure for one orientation only would need a
  // second object.
  const metrics = {
    braceListSlidePreferredSingleLineSubtopicsCount: 6,
    bulletListSlideBulletDotSizeRatio: 0.3,
    lyricListSlideArrowWidth: 28,
    lyricListSlideArrowHeight: 30,
    treeChartSlideTreeBranchStrokeWidth: LINE_WIDTH,
    timelineHeadSlideTimePointRadius: 10,
  }
  return {
    slideStyles: {
      slide: { ...COMMON_SLIDE_VALUES, backgroundColor: paper, foregroundColor: ink, watermarkColor: ink },
    },
    boxStyles: withRules(
      commonBoxRules({ ink, accent, fonts: ['Lumenhand', 'sans-serif'], weight: 'bold' }),
      CALM_RULES,
      lineWidthRules(LINE_WIDTH),
    ),
    dimension: dimensionOf(metrics, metrics),
  }
}

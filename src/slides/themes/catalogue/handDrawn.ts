/*
 * Builds a theme whose decoration is stroked paths: a sheet of dots, and line doodles placed by
 * their distance from a corner of the slide. The covers show four doodles at once; on general and
 * branch topic slides the four share one spot, each meant for the branches of its own group. The
 * tables stand below the function that reads them, so it can only be called once the module has
 * loaded.
 */
import type { BackgroundShapeStyle, BackgroundShapeTemplate } from '../../records/decoration'
import { vh } from '../../records/slideGeometry'
import type { SlideTheme } from '../slideTheme'
import {
  CALM_RULES,
  COMMON_SLIDE_VALUES,
  commonBoxRules,
  dimensionOf,
  forBranchTopics,
  lineWidthRules,
  NOTHING_BEHIND_PICTURES,
  on,
  withRules,
} from '../themeMaking'
import { byGroup, drawing, inCorner, type Spot, square, templateFor } from './artwork'

// A page of a dotted notebook: handwriting, a red pencil for the lines, and doodles in the corners.

const INK = '#2B2A35'
const [RED, BLUE, GREEN, OCHRE] = ['#D9533F', '#4F86C6', '#5C9E6E', '#E0A22E']
const PENCIL = '#C9BFA8'
const LINE_WIDTH = 4

export function makeHandDrawnTheme(): SlideTheme {
  const paper = dottedPaper()
  // The doodles get their group from their position in BRANCH_DOODLES, from bulb as 0 to star as
  // 3. The paper is kept out of byGroup and so belongs to no group.
  const withDoodle = (spot: Spot) => ({
    backgroundShapeTemplates: [paper, ...byGroup(BRANCH_DOODLES, name => [doodle(name, spot)])],
  })
  // On a landscape slide the plane's middle lies 190 from the right edge and 130 from the top. In
  // portrait inCorner takes 0.7 of everything: 133, 91 and a scale of 0.84 instead of 1.2.
  const cover = {
    backgroundShapeTemplates: [paper],
    // A title of more than three lines would run over them.
    fitInPageTopicAddedBackgroundShapeTemplates: [
      doodle('plane', ['top right', 190, 130, 1.2]),
      doodle('bulb', ['bottom left', 72, 190, 0.7, -14]),
      doodle('star', ['top left', 120, 104, 0.6, -12]),
      doodle('sprout', ['bottom right', 74, 280, 0.6, -10]),
    ],
  }
  const metrics = {
    braceListSlidePreferredSingleLineSubtopicsCount: 6,
    braceListSlideBraceShapeLineWidth: LINE_WIDTH,
    bulletListSlideBulletDotSizeRatio: 0.46,
    bulletListSlideBulletDotStrokeLineWidth: 3,
    lyricListSlideArrowWidth: 50,
    lyricListSlideArrowHeight: 36,
    treeChartSlideTreeBranchStrokeWidth: LINE_WIDTH,
    timelineHeadSlideTimePointRadius: 15,
  }
  const scribble = { fillColor: 'none', strokeColor: RED, lineWidth: 3, lineJoin: 'round' }
  // Where keys are equal the later entry wins, so the theme's own values must follow
  // COMMON_SLIDE_VALUES, and NOTHING_BEHIND_PICTURES must stay last among the slide styles. The
  // group count has to match the indexes that byGroup hands out.
  return {
    slideStyles: {
      slide: {
        ...COMMON_SLIDE_VALUES,
        backgroundColor: '#FBF6E9',
        foregroundColor: INK,
        watermarkColor: INK,
        braceCurveShapeStyle: 'hand-drawn',
        braceParentTopicIndicatorShapeStyle: 'underline',
        braceSubtopicIndicatorShapeStyle: 'underline',
        bulletDotShapeStyle: 'hand-drawn',
        lyricArrowShapeStyle: 'hand-drawn',
        lyricParentIndicatorShapeStyle: 'underline',
        timelineTimePointShapeStyle: 'hand-drawn',
        treeChartSubtopicIndicatorShapeStyle: 'underline',
        backgroundShapeLaunchEffect: 'scale',
        backgroundShapeGroupCount: BRANCH_DOODLES.length,
        ...withDoodle(['top right', 66, 66, 0.48, 8]),
      },
      'slide.topic.level-centralTopic': cover,
      'slide.epilogue': cover,
      ...forBranchTopics({ 'slide.topic': withDoodle(['top right', 96, 88, 0.72, 12]) }),
      ...NOTHING_BEHIND_PICTURES,
    },
    boxStyles: withRules(
      commonBoxRules({
        ink: INK,
        accent: RED,
        fonts: ['Lumenhand Hand', 'Kaiti SC', 'KaiTi', 'sans-serif'],
        weight: 'bold',
      }),
      CALM_RULES,
      lineWidthRules(LINE_WIDTH),
      {
        'box.shape.curlyBrace': { lineWidth: 3 },
        'box.indicator': { strokeColor: PENCIL, lineWidth: 2 },
        'box.bulletDot': scribble,
        'box.timelineTimePoint': scribble,
        // These two are broad strokes that are clipped to their outlines.
        [on('brace-list', 'primaryIndicator')]: { strokeColor: '#F4C95D', lineWidth: 34 },
        [on('lyric-list', 'arrow')]: { strokeColor: RED, lineWidth: 62, lineCap: 'butt' },
        [on('lyric-list', 'primaryIndicator')]: { strokeColor: PENCIL, lineWidth: 3 },
      },
    ),
    dimension: dimensionOf(
      { ...metrics, topicSlideFitInPageContentHeight: vh(66) },
      { ...metrics, topicSlideFitInPageContentHeight: vh(95) },
    ),
  }
}

/**
 * Serves both as the distance between rows and as the gap between dots in a row, which makes the
 * grid square.
 */
const DOT_PITCH = 50

/** Rows of dashes without a length, of which only the round caps show. */
function dottedPaper(): BackgroundShapeTemplate {
  return templateFor('paper', slide => {
    // A fractional count is cut off: a slide 720 high gives 14.4, hence 14 rows, at y from 25 to
    // 675.
    const rows = Array.from(
      { length: slide.height / DOT_PITCH },
      (_, row) => `M25 ${25 + row * DOT_PITCH}H${slide.width}`,
    )
    // This relies on the exact text that drawing writes. Without a match for the start of the path
    // nothing would be replaced, and the rows would be solid lines. The stroke width of 3.5 is the
    // diameter of a dot.
    const content = drawing(slide, rows.join(''), 3.5).replace('<path ', `<path stroke-dasharray="0 ${DOT_PITCH}" `)
    return { content, strokeColor: '#E9E0C9', translate: { x: 0, y: 0 }, elevation: 'background' }
  })
}

/**
 * Each entry is a stroke colour and a path in a box of 200 by 200, whose middle is the point that
 * inCorner places. Separate strokes are further M commands in the same string, because drawing
 * takes one path.
 */
const DOODLES = {
  plane: [
    BLUE,
    'M70 84C110 64 150 44 192 26C178 62 164 96 148 130L116 106L70 84M192 26C166 52 140 80 116 106L112 138L130 117' +
      'M96 142C86 156 70 168 58 160C46 150 62 134 68 148C74 168 40 186 8 178',
  ],
  bulb: [
    OCHRE,
    'M82 146C82 124 58 116 58 88C58 62 78 46 101 46C126 46 144 64 143 88C142 114 120 124 119 146ZM83 160L118 158M90 174L111 173' +
      'M94 144C94 122 84 108 90 102L100 110L111 101C116 108 106 124 107 144M100 28V8M52 42L38 27M149 41L163 27M36 88L16 87M165 87L185 88',
  ],
  star: [
    RED,
    'M46 180C64 126 82 72 102 20C120 72 138 126 158 178C112 146 64 112 16 80C72 78 130 76 186 80C140 112 92 148 40 176',
  ],
  sprout: [
    GREEN,
    'M100 182C98 150 100 120 108 92M108 92C104 52 134 26 178 28C180 68 152 98 108 92L150 54' +
      'M100 128C102 92 70 68 26 74C28 112 60 136 100 128L56 94M58 184C84 178 118 180 146 184',
  ],
} as const

type DoodleName = keyof typeof DOODLES

const BRANCH_DOODLES: readonly DoodleName[] = ['bulb', 'sprout', 'plane', 'star']

function doodle(name: DoodleName, spot: Spot): BackgroundShapeTemplate {
  const [strokeColor, path] = DOODLES[name]
  const look: BackgroundShapeStyle = { content: drawing(square(200), path, 5), strokeColor }
  return inCorner(name, look, spot)
}

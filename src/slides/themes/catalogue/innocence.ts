/*
 * Builds a slide theme whose decoration comes from two sources. Five sets of three looks are
 * shuffled with the caller's random function and passed through byGroup to default and branch
 * slides, while a fixed arrangement of seven shapes serves the central topic and the epilogue.
 * Both start from path strings in a 200-unit square, which cutOut or crayon turns into a look; the
 * sets are then placed by corner spots, the fixed shapes by percentages. The theme function reads
 * constants declared further down, so it may run only once the module has been evaluated.
 */
import type { BackgroundShapeStyle, BackgroundShapeTemplate } from '../../records/decoration'
import { vmin, vw } from '../../records/slideGeometry'
import type { BoxRules, SlideTheme } from '../slideTheme'
import {
  AIRY_PORTRAIT_METRICS,
  axisFontSizes,
  COMMON_SLIDE_VALUES,
  commonBoxRules,
  dimensionOf,
  dimmedPicture,
  forBranchTopics,
  NOTHING_BEHIND_DIMMED_PICTURE,
  on,
  withRules,
} from '../themeMaking'
import {
  byGroup,
  drawing,
  inCorner,
  lobed,
  outlinePath,
  pebble,
  type Spot,
  shuffled,
  square,
  translateBy,
} from './artwork'

// Paper cut-outs and crayon lines from a child's garden, in the corners of a pale page.

const INK = '#000'

/**
 * The sets are shuffled once per call and all three placed calls share the result, so a group
 * keeps the same set on default, topic and list slides. Shuffling inside placed would give a
 * branch different shapes from one slide to the next.
 */
export function makeInnocenceTheme(random: () => number): SlideTheme {
  const sets = shuffled(shapeSets(), random)
  const placed = (spots: SetSpots) => ({ backgroundShapeTemplates: byGroup(sets, set => templatesOf(set, spots)) })
  const cover = { backgroundShapeTemplates: gardenAt('cover') }
  return {
    slideStyles: {
      slide: {
        ...COMMON_SLIDE_VALUES,
        backgroundColor: '#F7FFF4',
        foregroundColor: 'black',
        braceCurveShapeStyle: 'innocence',
        lyricArrowShapeStyle: 'innocence',
        backgroundShapeGroupCount: sets.length,
        ...placed(DEFAULT_SPOTS),
      },
      'slide.topic.level-centralTopic': cover,
      'slide.epilogue': cover,
      'slide.list.level-centralTopic': { backgroundShapeTemplates: gardenAt('list') },
      ...forBranchTopics({ 'slide.topic': placed(TOPIC_SPOTS), 'slide.list': placed(LIST_SPOTS) }),
      ...NOTHING_BEHIND_DIMMED_PICTURE,
    },
    boxStyles: withRules(commonBoxRules({ ink: INK, fonts: ['Lumenhand semi-serif', 'sans-serif'], weight: 'bold' }), {
      [on('brace-list', 'curlyBrace')]: { lineWidth: 21 },
      ...dimmedPicture(0.35),
    }),
    dimension: dimensionOf(
      {
        braceListSlideParentTopicMaxFontSize: vmin(9),
        braceListSlideSubtopicListLeftPadding: vmin(7),
        braceListSlideSubtopicMaxFontSize: vmin(6),
        braceListSlideSubtopicMinFontSize: vmin(5),
        bulletListSlideBulletDotRightMargin: vmin(5),
        bulletListSlideContentLeftPadding: vmin(7),
        ...axisFontSizes([7, 6], [8, 7]),
        lyricListSlideArrowCornerRadius: 5,
        lyricListSlideArrowHeight: 38,
        lyricListSlideContentLeftPadding: vw(100 / 13),
        lyricListSlideSubtopicMaxFontSize: vmin(5.5),
        lyricListSlideSubtopicMinFontSize: vmin(4.4),
        lyricListSlideSubtopicScrollableFontSize: vmin(5.5),
        topicSlideTitleFontSizeMedium: vmin(10),
        topicSlideTitleFontSizeScrollable: vmin(10),
        topicSlideTitleFontSizeSmall: vmin(6),
      },
      AIRY_PORTRAIT_METRICS,
    ),
  }
}

/** A brush script where the system has one, else a serif face that goes with the Latin letters. */
export const innocenceInChinese: BoxRules = {
  'box.text': {
    fontFamily: ['Lumenhand semi-serif', 'Kaiti SC', 'KaiTi', 'serif'],
    fontSize: '24px',
    lineHeight: '1em',
    fontWeight: 'bold',
    fontStyle: 'normal',
    textColor: INK,
    textAlignment: 'leading',
  },
}

/**
 * Names and colours pair by position alone, so a colour added or moved in one list needs the same
 * change in the other.
 */
const [GRASS, SUN, ROSE, SKY, LILAC, PEACH] = ['#A9DBA0', '#FFDD75', '#FFB3B0', '#A8D8F0', '#D3C1F2', '#FFC999']
const [MOSS, CORAL, BLUE] = ['#6DB877', '#F58F82', '#6FB1DE']

/**
 * The hand-written paths below and the radii passed to outlinePath are literals in this 200-unit
 * square. A change here resizes the square and moves MIDDLE, but scales none of them.
 */
const SIDE = 200
const MIDDLE = { x: SIDE / 2, y: SIDE / 2 }
/**
 * Passes no stroke width and sets only a fill, where crayon does the reverse with a stroke 9 units
 * wide.
 */
const cutOut = (path: string, fillColor: string): BackgroundShapeStyle => ({
  content: drawing(square(SIDE), path),
  fillColor,
})
const crayon = (path: string, strokeColor: string): BackgroundShapeStyle => ({
  content: drawing(square(SIDE), path, 9),
  strokeColor,
})

const hill = () => outlinePath(pebble(1), MIDDLE, 100)
const sun = () => outlinePath(lobed(12, 0.12), MIDDLE, 100)
/**
 * Takes separate radii, 110 across and 78 down, which flatten the lobes into an oval. As 110
 * exceeds half of SIDE, the nominal outline passes the square by 10 units on either side.
 */
const cloud = () => outlinePath(lobed(7, 0.17), MIDDLE, 110, 78)
/**
 * Two outlines joined in one path string, so the petals and the centre of radius 22 share one look
 * and one colour.
 */
const flower = () => outlinePath(lobed(6, 0.36), MIDDLE, 100) + outlinePath(pebble(2), MIDDLE, 22)
const star = () => outlinePath(lobed(5, 0.42), MIDDLE, 100)
/**
 * The second closed subpath is a thin sliver inside the first, running from (44, 156) to (140, 60)
 * and back.
 */
const LEAF = 'M14 186C2 84 62 16 188 12C192 132 128 196 14 186ZM44 156C76 112 104 84 140 60C110 90 84 120 44 156Z'
/**
 * Each S mirrors the last control point of the curve before it, which keeps the joints smooth:
 * (42, 70) mirrored at (54, 100) gives (66, 130). Moving one control point therefore bends the
 * next curve as well.
 */
const WAVE = 'M6 112C22 70 42 70 54 100S86 132 100 100S132 68 146 100S178 130 194 90'
const LOOPS =
  'M4 130C50 136 84 100 72 76C60 56 34 84 58 112C84 140 146 116 140 78C136 52 102 66 116 100C128 128 170 126 196 102'
/**
 * Three concentric half circles around (100, 146). Each radius is half its chord, as in (186 - 14)
 * / 2 = 86, so ends and radius have to change together.
 */
const RAINBOW = 'M14 146A86 86 0 0 1 186 146M44 146A56 56 0 0 1 156 146M74 146A26 26 0 0 1 126 146'
const CURL =
  'M102 104C114 98 112 80 96 80C72 80 68 116 92 126C124 138 152 106 138 74C122 40 66 40 50 82C34 128 74 170 128 160'

interface ShapeSet {
  readonly name: string
  /**
   * The position in this tuple decides which spot a look gets and which number ends its template
   * id.
   */
  readonly looks: readonly [large: BackgroundShapeStyle, small: BackgroundShapeStyle, line: BackgroundShapeStyle]
}

/**
 * Returns a new array on each call, so whatever shuffled does with the order stays within one
 * theme.
 */
function shapeSets(): ShapeSet[] {
  return [
    { name: 'sunshine', looks: [cutOut(sun(), SUN), cutOut(hill(), GRASS), crayon(WAVE, CORAL)] },
    { name: 'blossom', looks: [cutOut(flower(), ROSE), cutOut(LEAF, GRASS), crayon(CURL, MOSS)] },
    { name: 'weather', looks: [cutOut(cloud(), SKY), cutOut(sun(), SUN), crayon(RAINBOW, CORAL)] },
    { name: 'evening', looks: [cutOut(star(), LILAC), cutOut(cloud(), PEACH), crayon(LOOPS, BLUE)] },
    { name: 'meadow', looks: [cutOut(LEAF, GRASS), cutOut(flower(), PEACH), crayon(LOOPS, MOSS)] },
  ]
}

/** In the order of a set's looks. The deeper a topic lies, the less of its set shows. */
type SetSpots = readonly Spot[]

/**
 * The second and third looks share the bottom left corner and are held apart mainly by their first
 * numbers, 40 and 290.
 */
const TOPIC_SPOTS: SetSpots = [
  ['top right', 50, 40, 1.7, 12],
  ['bottom left', 40, 30, 1.5, -10],
  ['bottom left', 290, 56, 0.8, -8],
]
const LIST_SPOTS: SetSpots = [
  ['top right', 20, 16, 1.25, 40],
  ['bottom left', 8, 6, 1, 14],
  ['top right', 220, 40, 0.42, -8],
]
/**
 * There is no third spot, so the line look of a set is left out here.
 */
const DEFAULT_SPOTS: SetSpots = [
  ['top right', 16, 12, 1, 64],
  ['bottom left', 4, 0, 0.75, 40],
]

/**
 * Pairs looks with spots by index; a look without a spot yields an empty list, which flatMap
 * drops. With DEFAULT_SPOTS the first set listed gives 'sunshine-0' and 'sunshine-1'. A look keeps
 * its id whichever spots are used.
 */
function templatesOf({ name, looks }: ShapeSet, spots: SetSpots): BackgroundShapeTemplate[] {
  return looks.flatMap((look, index) => (spots[index] ? [inCorner(`${name}-${index}`, look, spots[index])] : []))
}

/** In percent of the slide, with a scale and a turn. */
type Place = readonly [x: number, y: number, scale: number, rotate?: number]

/** The seven shapes of the central topic; each has a place on a landscape and on a portrait slide. */
function gardenAt(slide: 'cover' | 'list'): BackgroundShapeTemplate[] {
  // Only the places depend on the slide argument. Ids and looks are the same for cover and list,
  // so a shape goes by one id on both.
  const shapes: readonly (readonly [string, BackgroundShapeStyle, Record<typeof slide, readonly [Place, Place]>])[] = [
    [
      'curl',
      crayon(CURL, CORAL),
      {
        cover: [
          [-3.7, 63.9, 1.1],
          [-9.5, 80, 1.1],
        ],
        list: [
          [-5.4, 71.4, 0.8],
          [-13, 84, 0.6],
        ],
      },
    ],
    [
      'loops',
      crayon(LOOPS, BLUE),
      {
        cover: [
          [65, -1, 1, 8],
          [44, -1, 0.9, 8],
        ],
        list: [
          [73, -7, 0.6, 8],
          [58, -4, 0.55, 8],
        ],
      },
    ],
    [
      'wave',
      crayon(WAVE, MOSS),
      {
        cover: [
          [66, 84, 0.9, -6],
          [72, 76, 0.8, -19],
        ],
        list: [
          [-4, 53, 0.5, 84],
          [-8, 72, 0.45, 71],
        ],
      },
    ],
    [
      'flower',
      cutOut(flower(), ROSE),
      {
        cover: [
          [2, 1, 1.15, 10],
          [1, 3, 1.1, 10],
        ],
        list: [
          [-5, -9, 0.85, -24.92],
          [-10, -6, 0.7, -24.92],
        ],
      },
    ],
    [
      'sun',
      cutOut(sun(), SUN),
      {
        cover: [
          [89, -4, 1.9],
          [82, -1, 1.7],
        ],
        list: [
          [93, -9, 1.2, 30],
          [87, -5, 1.1, 30],
        ],
      },
    ],
    [
      'leaf',
      cutOut(LEAF, LILAC),
      {
        cover: [
          [82, 84, 0.95, -80],
          [88, 81, 0.8, -80],
        ],
        list: [
          [97.5, 50, 0.86, -100],
          [95, 72, 0.86, -100],
        ],
      },
    ],
    [
      'hill',
      cutOut(hill(), GRASS),
      {
        cover: [
          [-7.5, 94, 1.7, 20],
          [-2, 96, 1.7, 20],
        ],
        list: [
          [-4, 93, 1.3],
          [-8, 96, 1.1],
        ],
      },
    ],
  ]
  return shapes.map(([id, look, places]) => {
    // A place of three numbers gets no turn, as with the curl; a fourth number is the turn.
    const styleAt = ([x, y, scale, rotate = 0]: Place) => ({ ...look, translate: translateBy(x, y), scale, rotate })
    // The first place of a pair is for landscape, the second for portrait. For 'list' the sun gets
    // (93, -9) at scale 1.2 in 16:9 and (87, -5) at scale 1.1 in 9:16.
    return { id, styles: { '16:9': styleAt(places[slide][0]), '9:16': styleAt(places[slide][1]) } }
  })
}

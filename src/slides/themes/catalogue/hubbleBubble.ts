/*
 * Builds a theme from discs with a highlight, which come in two kinds. Fixed shapes have a place
 * set by hand for each slide ratio and decorate the covers, the central topic's lists and lyric
 * lists. Sets of coloured bubbles, one for each group of branches, are put into corners by lists
 * of spots. The order of the sets is drawn once per theme, so a group keeps its colours from one
 * kind of slide to the next. The tables and fixed shapes stand below the main function, which can
 * only run once the module has loaded.
 */
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import type { SlideSizeId } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import { circlePath } from '../../boxes/dots'
import type { BackgroundColorBrick, BackgroundShapeStyle, BackgroundShapeTemplate } from '../../records/decoration'
import { vmin } from '../../records/slideGeometry'
import { pathData } from '../../text/svgMarkup'
import type { SlideTheme } from '../slideTheme'
import {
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
import { byGroup, drawing, inCorner, type Spot, shuffled, square, translateBy } from './artwork'

// Bubble gum on green: fat letters, bubbles that bounce in, and bricks of darker green that slide under lists and notes.

const INK = '#0F2A1D'
const BRICK = '#5DB075'
const [PINK, LEMON, SKY, LIME, PEACH, LILAC] = ['#FFBCD0', '#FFE78F', '#B3E5F7', '#D5F0B0', '#FFD0A6', '#DCCBFA']

export function makeHubbleBubbleTheme(random: () => number): SlideTheme {
  // The random source must stay below 1, or shuffled would pick past the end and lose a set. If it
  // gave 0.5 each time, the order would be blueberry, citrus, strawberry.
  const sets = shuffled(SHAPE_SETS, random)
  // Gives the templates of all three sets for one list of spots, each marked with its set's
  // position in the shuffled order. Four spots make twelve templates, two make six. The group
  // count below has to be the number of sets for the same reason.
  const placed = (spots: readonly Spot[]) => ({
    backgroundShapeTemplates: byGroup(sets, set => templatesOf(set, spots)),
  })
  // The fourth number is a drift inside the shape's box, not a rotation. At 16:9 the drift of -256
  // takes the large bubble of shapeA from x 240 to -16, over the edge of its box, where it still
  // shows because drawing leaves the overflow visible.
  const cover = {
    backgroundShapeTemplates: [
      shapeA({ '16:9': [10, 40, 1.87, -256], '4:3': [-10, 40, 1.87, -110], '9:16': [-30.9, 53.9, 1.87, -45] }),
      shapeB({ '16:9': [78.8, -5.4, 1.78], '9:16': [58.6, -4.4, 1.78] }),
    ],
  }
  const fat = { fontFamily: ['Modak', 'Yuanti SC', 'sans-serif'], fontWeight: 'bold' }
  // Keys that are equal are settled by order: the theme's values follow COMMON_SLIDE_VALUES, and
  // the entries for dimmed pictures come last in both the slide styles and the box rules. Lyric
  // lists place shapeA and shapeB a whole slide away to the upper left and lower right, and use
  // shapeC and shapeD in view.
  return {
    slideStyles: {
      slide: {
        ...COMMON_SLIDE_VALUES,
        backgroundColor: '#86CC8F',
        foregroundColor: INK,
        watermarkColor: 'white',
        braceCurveShapeStyle: 'hubble-bubble',
        backgroundShapeGroupCount: sets.length,
        ...placed(DEFAULT_SPOTS),
        backgroundColorBricks: bricks({ '16:9': [0, 1, 1, 0] }, { '16:9': [0, 0, 0, 1] }),
        normalImageOutlineWidth: 10,
      },
      'slide.topic.level-centralTopic': cover,
      'slide.epilogue': cover,
      'slide.list.level-centralTopic': {
        backgroundShapeTemplates: [
          shapeA({ '16:9': [-26.9, 46.1, 1.87, 70], '9:16': [-70, 52.3, 1.75, 110] }),
          shapeB({ '16:9': [83.5, 65.6, 1.78, 40], '9:16': [85.3, 61.6, 1.78] }),
        ],
      },
      ...forBranchTopics({ 'slide.topic': placed(TOPIC_SPOTS), 'slide.list': placed(LIST_SPOTS) }),
      'slide.list.layout-lyric-list': {
        backgroundColorBricks: bricks(
          { '16:9': [0, 0.26, 1, 0.74], '9:16': [0, 0.212, 1, 0.788] },
          { '16:9': [0, 0, 0.001, 1] },
        ),
        backgroundShapeTemplates: [
          shapeA({ '16:9': [-100, -100, 1] }),
          shapeB({ '16:9': [100, 100, 1] }),
          shapeC({ '16:9': [-5.5, 78.8, 0.8], '9:16': [-5.5, 78.8, 0.8, -40] }),
          shapeD({ '16:9': [89.1, 88, 0.8, -230], '9:16': [83.5, 38, 0.8, 14] }),
        ],
      },
      'slide.list.level-centralTopic.layout-lyric-list': {
        backgroundShapeTemplates: [
          shapeA({ '16:9': [-16.9, 68.9, 1.87], '4:3': [-26.9, 68.9, 1.87], '9:16': [-70, 62.3, 1.75, 110] }),
          shapeB({ '16:9': [83.5, 65.6, 1.78, 40], '9:16': [85.3, 71.6, 1.78] }),
        ],
      },
      'slide.topic.content-principal-note': {
        titlePlacement: 'left',
        backgroundColorBricks: bricks(
          { '16:9': [0, 1, 1, 0.001] },
          { '16:9': [0, 0, 0.47, 1], '4:3': [0, 0, 0.498, 1] },
        ),
        ...placed(NOTE_SPOTS),
      },
      ...NOTHING_BEHIND_DIMMED_PICTURE,
    },
    boxStyles: withRules(
      commonBoxRules({ ink: INK, fonts: ['LumenhandRounded', 'Yuanti SC', 'sans-serif'], weight: 'bold' }),
      {
        'slide.layout-image-topic-slide box.image': { outlineColor: '#FFF' },
        [on('bullet-list', 'bulletDot')]: { fillColor: '#BADD96', strokeColor: INK, lineWidth: 6 },
        [on('imageable-list-slide', 'title')]: { opacity: 0.7 },
        'slide.topic.level-centralTopic box.title': fat,
        'slide.list.level-centralTopic box.title': fat,
        'slide.list.level-centralTopic box.subtopic': fat,
        'slide.topic.level-mainTopic box.title': fat,
        'slide.list.level-mainTopic box.title': fat,
        ...dimmedPicture(0.25),
      },
    ),
    dimension: dimensionOf(
      {
        braceListSlideBraceShapeLineWidth: 6,
        braceListSlideCentralTopicPreferredSingleLineSubtopicsCount: 4,
        braceListSlideParentTopicMaxFontSize: vmin(12),
        braceListSlideParentTopicMinFontSize: vmin(10),
        braceListSlideParentTopicZoneWidthRatio: 0.42,
        braceListSlideSubtopicListLeftPadding: vmin(7),
        braceListSlideSubtopicMaxFontSize: vmin(10),
        braceListSlideSubtopicMinFontSize: vmin(8),
        bulletListSlideBulletDotRightMargin: vmin(4),
        bulletListSlideBulletDotStrokeLineWidth: 6,
        bulletListSlideParentTopicMaxFontSize: vmin(16),
        bulletListSlideParentTopicMinFontSize: vmin(13),
        bulletListSlideSubtopicMaxFontSize: vmin(8),
        bulletListSlideSubtopicMinFontSize: vmin(6),
        ...axisFontSizes([7.5, 7], [7.5, 7]),
        lyricListSlideArrowCornerRadius: 3,
        lyricListSlideArrowHeight: 33,
        lyricListSlideArrowWidth: 33,
        lyricListSlideCentralTopicParentTopicBottomMargin: vmin(4),
        lyricListSlideCentralTopicSubtopicSpacing: vmin(8),
        lyricListSlideContentBottomPadding: 0,
        // So low that the line before the current one stands clear of the title's band.
        lyricListSlideCurrentSubtopicOffsetRatio: 0.6,
        lyricListSlideParentTopicBottomMargin: vmin(4),
        ...LYRIC_TYPE,
        lyricListSlideSubtopicMaxFontSize: vmin(13),
        lyricListSlideSubtopicSpacing: vmin(8),
        topicSlideLeftTitleFontSize: vmin(10),
        topicSlideTitleFontSizeLarge: vmin(20),
        topicSlideTitleFontSizeMedium: vmin(14),
        topicSlideTitleFontSizeScrollable: vmin(9),
        topicSlideTitleFontSizeSmall: vmin(9),
      },
      {
        bulletListSlideBulletDotStrokeLineWidth: 6,
        // The list begins where the title's band ends.
        lyricListSlideCentralTopicParentTopicBottomMargin: vmin(11),
        lyricListSlideCurrentSubtopicOffsetRatio: 0.415,
        lyricListSlideParentTopicBottomMargin: vmin(11),
        ...LYRIC_TYPE,
        lyricListSlideSubtopicMaxFontSize: vmin(10),
        topicSlideTitleFontSizeMedium: vmin(11),
        topicSlideTitleFontSizeSmall: vmin(8),
        treeChartSlideSubtopicMaxFontSize: vmin(8),
        treeChartSlideSubtopicMinFontSize: vmin(7),
      },
      { fishboneSlideParentTopicMaxFontSize: vmin(6.2), timelineSlideParentTopicMaxFontSize: vmin(6.2) },
    ),
  }
}

/**
 * Goes into both of the first two sets of dimensions. The largest subtopic size is missing because
 * they differ in it: 13 in the first, and 10 in the second, where it equals the smallest and
 * leaves a single size.
 */
const LYRIC_TYPE = {
  lyricListSlideParentTopicMaxFontSize: vmin(8),
  lyricListSlideParentTopicMinFontSize: vmin(8),
  lyricListSlideSubtopicMinFontSize: vmin(10),
  lyricListSlideSubtopicScrollableFontSize: vmin(10),
}

type ByRatio<Value> = Partial<Record<SlideSizeId, Value>>

/**
 * Visits just the ratios that are given, so a ratio without a value gets no style either.
 */
function mapRatios<Value, Style>(values: ByRatio<Value>, styleOf: (value: Value) => Style): ByRatio<Style> {
  return Object.fromEntries(Object.entries(values).map(([key, value]) => [key, styleOf(value)]))
}

/** In fractions of the slide. */
type Extent = readonly [x: number, y: number, width: number, height: number]

/** Every slide has both, if only collapsed against an edge, so that they grow and shrink between slides. */
function bricks(horizontal: ByRatio<Extent>, vertical: ByRatio<Extent>): BackgroundColorBrick[] {
  // An offset and a size that add up to 1 reach the far edge. The horizontal brick of a lyric list
  // starts at 0.26 and is 0.74 high, which leaves the top 26 percent of the slide for the title.
  // Collapsed bricks keep their full length and lose their thickness: [0, 1, 1, 0] lies along the
  // bottom edge.
  const brick = (id: string, extents: ByRatio<Extent>) => ({
    id,
    transitionEasing: 'easeInOutCubic',
    styles: mapRatios(extents, ([x, y, width, height]) => ({
      offsetRatio: { x, y },
      sizeRatio: { width, height },
      color: BRICK,
    })),
  })
  // The ids are the same for every slide, so that a brick can be recognised from one slide to the
  // next. Only the upright one is raised to the foreground, which is why shapes pass behind it.
  return [
    brick('horizontal-dark-green', horizontal),
    { ...brick('vertical-dark-green', vertical), elevation: 'foreground' },
  ]
}

type Bubble = readonly [x: number, y: number, radius: number]

/** A disc with a gleam cut out of it. */
function bubblePath([x, y, radius]: Bubble): string {
  // Angles run clockwise from the top, so negative ones lie to the left. The points are 0.78 of
  // the radius away from the centre.
  const at = (degrees: number): Point => ({
    x: x + 0.78 * radius * Math.sin((degrees * Math.PI) / 180),
    y: y - 0.78 * radius * Math.cos((degrees * Math.PI) / 180),
  })
  // The gleam is a crescent in the upper left. For a radius of 100 its tips lie about 76 left and
  // 16 up, and 16 left and 76 up. Both arcs bulge outwards, the tighter one to about 82 from the
  // centre and the flatter one to about 74, so the crescent stays inside the disc.
  const [from, to, outer, inner] = [at(-78), at(-12), 0.62 * radius, 1.1 * radius]
  // The first arc runs clockwise and the second returns against it. Being wholly inside the disc,
  // the gleam is left unfilled by the even-odd rule that drawing sets.
  const gleam = pathData`M${from.x} ${from.y}A${outer} ${outer} 0 0 1 ${to.x} ${to.y}A${inner} ${inner} 0 0 0 ${from.x} ${from.y}Z`
  return circlePath({ x, y }, radius) + gleam
}

/**
 * All bubbles of a shape become one path and so share one colour.
 */
function bubbles(size: Size, fillColor: string, ...all: readonly Bubble[]): BackgroundShapeStyle {
  return { content: drawing(size, all.map(bubblePath).join('')), fillColor, privilegedAnimation: 'bouncing' }
}

/** The box in percent of the slide, and how far the bubbles drift to the right or left in it to keep clear of the text. */
type Place = readonly [x: number, y: number, scale: number, drift?: number]

function fixedShape(id: string, size: Size, color: string, ...all: readonly Bubble[]) {
  // The drift is added to every bubble's x alike, so their distances from each other hold. The box
  // does not move with them, and neither does its middle, around which the shape turns and grows.
  return (places: ByRatio<Place>): BackgroundShapeTemplate => ({
    id,
    styles: mapRatios(places, ([left, top, scale, drift = 0]) => ({
      ...bubbles(size, color, ...all.map(([x, y, radius]): Bubble => [x + drift, y, radius])),
      translate: translateBy(left, top),
      scale,
    })),
  })
}

/**
 * Bubbles of one shape must not overlap, since the even-odd rule would leave the common part
 * empty. In shapeA the centres are about 141 apart and the radii add up to 132; the other three
 * shapes keep clear of this too.
 */
const shapeA = fixedShape('bubble-a', { width: 560, height: 640 }, PINK, [240, 462, 116], [222, 322, 16])
const shapeB = fixedShape('bubble-b', { width: 300, height: 220 }, LEMON, [214, 100, 84], [226, 206, 14])
const shapeC = fixedShape('bubble-c', square(240), PINK, [84, 170, 100], [128, 26, 22])
const shapeD = fixedShape('bubble-d', square(240), LEMON, [186, 140, 84], [108, 62, 18])

interface ShapeSet {
  readonly name: string
  /** From the largest bubble to the smallest. */
  readonly colors: readonly string[]
}

/**
 * Names must differ, because they begin the ids of the templates. Colours are paired with spots by
 * index, so the fourth one shows on branch topic slides alone: the other lists have two or three
 * spots.
 */
const SHAPE_SETS: readonly ShapeSet[] = [
  { name: 'strawberry', colors: [PINK, LEMON, LILAC, PINK] },
  { name: 'blueberry', colors: [SKY, LILAC, LIME, SKY] },
  { name: 'citrus', colors: [LEMON, PEACH, SKY, LEMON] },
]

/**
 * At 1.7 the first bubble has a radius of 170 around a point 50 from the right edge and 20 from
 * the top, so much of it lies outside the slide. The last two scales are below SMALL, and those
 * bubbles don't bounce.
 */
const TOPIC_SPOTS: readonly Spot[] = [
  ['top right', 50, 20, 1.7],
  ['bottom left', 40, 10, 1.3],
  ['top right', 300, 52, 0.38],
  ['bottom left', 228, 46, 0.26],
]
const LIST_SPOTS: readonly Spot[] = [
  ['top right', 24, 22, 1.1],
  ['bottom left', 12, 16, 0.9],
  ['top right', 178, 36, 0.24],
]
const DEFAULT_SPOTS: readonly Spot[] = [
  ['top right', 22, 20, 0.9],
  ['bottom left', 12, 12, 0.7],
]
/**
 * Beside the upright brick: shapes travel behind it, and would pop out from under it when they arrive. And in the right
 * margin: a long note fills all the rest.
 */
const NOTE_SPOTS: readonly Spot[] = [
  ['top right', -10, 430, 1.1],
  ['top right', 16, 14, 0.8],
  ['top right', 84, 580, 0.3],
]

/** The smaller a shape, the more its bounce adds to it: these would swell to a multiple of their size. */
const SMALL = 0.5

/**
 * Pairs each colour of a set with the spot at the same index. The id is made of the set's name and
 * that index, so strawberry-0 is the same bubble in every list of spots and can travel between
 * slides.
 */
function templatesOf({ name, colors }: ShapeSet, spots: readonly Spot[]): BackgroundShapeTemplate[] {
  return colors.flatMap((color, index) => {
    const spot = spots[index]
    // A colour without a spot gives no template. Spots beyond the last colour would be ignored, as
    // the loop runs over the colours.
    if (!spot) return []
    // The disc fills its box exactly, so a spot gives the bubble's own centre, and its radius is
    // 100 times the scale. The animation is split off here so that a small bubble lacks the field
    // altogether.
    const { privilegedAnimation, ...bubble } = bubbles(square(200), color, [100, 100, 100])
    const [, , , scale] = spot
    // The spot's own scale decides, before inCorner reduces it for portrait, so a bubble either
    // bounces in all ratios or in none.
    return [inCorner(`${name}-${index}`, scale < SMALL ? bubble : { ...bubble, privilegedAnimation }, spot)]
  })
}

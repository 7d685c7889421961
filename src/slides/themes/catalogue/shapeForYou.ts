/*
 * Builds a theme in which eight groups, each a fill colour with an outline, mark the main
 * branches. Lists of the central topic draw all the groups as beads, matched to subtopics by
 * index, while branch slides get their shapes through byGroup, in a corner or behind the title.
 * All of these carry the group's id, which ties a bead to the larger shape on later slides. A
 * separate pink form with the id 'blob' backs the titles of central slides.
 */
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import type { BackgroundShapeTemplate, RelativePosition } from '../../records/decoration'
import { isPortrait, vmin } from '../../records/slideGeometry'
import type { SlideTheme } from '../slideTheme'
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
  type Outline,
  outlinePath,
  pebble,
  type Spot,
  square,
  templateFor,
  translateBy,
} from './artwork'

// Every main branch has a shape of its own. It starts as a bead beside its entry of the first list, and grows from there.

const INK = '#000'

/**
 * Each layout of the central list names its complete set of templates, blob included, because
 * beads and title shape vary with the layout. Branch lists sit their shape in a corner, except for
 * brace, timeline and fishbone lists, where it goes behind the title.
 */
export function makeShapeForYouTheme(): SlideTheme {
  const placed = (templateOf: (group: ShapeGroup) => BackgroundShapeTemplate) => ({
    backgroundShapeTemplates: byGroup(SHAPE_GROUPS, group => [templateOf(group)]),
  })
  const cover = { backgroundShapeTemplates: [coverBlob()] }
  // The pairs are distance and radius, so the gap between bead and box is their difference: 48 -
  // 27 = 21 in landscape and 38 - 21 = 17 in portrait.
  const beads = beadsOf([48, 27], [38, 21])
  // The titles along an axis follow close upon each other.
  const alongAxis = [titleBlob('zone'), ...beadsOf([22, 15], [38, 21])]
  const aroundTitle = placed(behindTitle)
  const indicator = { strokeColor: INK, lineCap: 'round' }
  return {
    slideStyles: {
      slide: {
        ...COMMON_SLIDE_VALUES,
        backgroundColor: '#FAE4E8',
        foregroundColor: 'black',
        braceCurveShapeStyle: 'shape-for-you',
        braceSubtopicIndicatorShapeStyle: 'leading-line',
        treeChartSubtopicIndicatorShapeStyle: 'leading-line',
        treeChartTreeBranchShapeStyle: 'shape-for-you',
        backgroundShapeGroupCount: SHAPE_GROUPS.length,
        ...placed(atSpot(['top right', 14, 12, 2.2, 50])),
      },
      'slide.topic.level-centralTopic': cover,
      'slide.epilogue': cover,
      'slide.list.level-centralTopic': { backgroundShapeTemplates: [titleBlob('heading'), ...beads] },
      'slide.list.layout-lyric-list.level-centralTopic': {
        // On an upright slide the arrow stands there, and a bead of no size still grows into its branch's shape.
        backgroundShapeTemplates: [titleBlob('heading'), ...beadsOf([48, 27], [38, 0])],
      },
      'slide.list.layout-brace-list.level-centralTopic': { backgroundShapeTemplates: [titleBlob('zone'), ...beads] },
      'slide.list.layout-only-imageable-child.level-centralTopic': {
        backgroundShapeTemplates: [titleBlob('zone', 1.3)],
      },
      'slide.list.layout-fishbone.level-centralTopic': { backgroundShapeTemplates: alongAxis },
      'slide.list.layout-timeline.level-centralTopic': { backgroundShapeTemplates: alongAxis },
      'slide.list.layout-only-child.level-centralTopic': { backgroundShapeTemplates: [blobAboveTitleEnd()] },
      ...forBranchTopics({
        'slide.topic': placed(atSpot(['top right', 50, 20, 5.2, 12])),
        'slide.list': placed(atSpot(['top right', 14, 10, 2.8, 30])),
        'slide.list.layout-brace-list': aroundTitle,
        'slide.list.layout-timeline': aroundTitle,
        'slide.list.layout-fishbone': aroundTitle,
      }),
      ...NOTHING_BEHIND_DIMMED_PICTURE,
    },
    boxStyles: withRules(
      commonBoxRules({ ink: INK, fonts: ['TenorSans', 'Songti SC', 'sans-serif'], weight: 'normal' }),
      {
        [on('brace-list', 'indicator')]: { ...indicator, lineWidth: 6 },
        [on('tree-chart', 'treeBranch')]: { lineCap: 'square' },
        [on('tree-chart', 'indicator')]: { ...indicator, lineWidth: 8, lineJoin: 'round' },
        ...dimmedPicture(0.35),
      },
    ),
    dimension: dimensionOf(
      {
        braceListSlideBraceShapeGroupMaxWidth: vmin(6),
        braceListSlideBraceShapeLineWidth: 6,
        braceListSlideCentralTopicPreferredSingleLineSubtopicsCount: 4,
        braceListSlideParentTopicMaxFontSize: vmin(8),
        braceListSlideSubtopicListLeftPadding: vmin(14),
        braceListSlideSubtopicMinFontSize: vmin(6),
        braceListSlideSubtopicMinWidth: vmin(55),
        bulletListSlideBulletDotRightMargin: vmin(5),
        bulletListSlideCentralTopicParentTopicBottomMargin: vmin(9.6),
        bulletListSlideCentralTopicSubtopicSpacing: vmin(12),
        bulletListSlideParentTopicMaxFontSize: vmin(13),
        bulletListSlideParentTopicMinFontSize: vmin(11),
        bulletListSlideSubtopicMaxFontSize: vmin(5.3),
        bulletListSlideSubtopicMinFontSize: vmin(4.2),
        ...axisFontSizes([7, 6], [7, 6]),
        lyricListSlideArrowCornerRadius: 3,
        lyricListSlideArrowHeight: 33,
        lyricListSlideArrowWidth: 33,
        lyricListSlideCentralTopicParentTopicBottomMargin: vmin(9.6),
        lyricListSlideCentralTopicSubtopicSpacing: vmin(12),
        lyricListSlideParentTopicMaxFontSize: vmin(13),
        lyricListSlideParentTopicMinFontSize: vmin(11),
        lyricListSlideSubtopicMinFontSize: vmin(5),
        lyricListSlideSubtopicScrollableFontSize: vmin(5),
        topicSlideTitleFontSizeMedium: vmin(10),
        topicSlideTitleFontSizeScrollable: vmin(10),
        topicSlideTitleFontSizeSmall: vmin(6),
      },
      {
        ...AIRY_PORTRAIT_METRICS,
        bulletListSlideCentralTopicSubtopicSpacing: vmin(15),
        bulletListSlideSubtopicSpacing: vmin(15),
      },
    ),
  }
}

interface ShapeGroup {
  /**
   * Used as the template id wherever the group is drawn, so it has to be unique among the groups
   * and differ from 'blob'.
   */
  readonly id: string
  readonly fillColor: string
  /**
   * A function that takes an angle and returns a factor for the radius.
   */
  readonly outline: Outline
}

/**
 * The order counts: an entry's index is the index of the subtopic its bead belongs to, and the
 * same array goes to byGroup. With eight entries, a ninth subtopic has no bead. Additions reach
 * backgroundShapeGroupCount through the array's length.
 */
const SHAPE_GROUPS: readonly ShapeGroup[] = [
  { id: 'daisy', fillColor: '#F2B266', outline: lobed(9, 0.1) },
  { id: 'cushion', fillColor: '#93C5AB', outline: lobed(4, 0.13, Math.PI / 4) },
  { id: 'plectrum', fillColor: '#9BB8E6', outline: lobed(3, 0.17, Math.PI / 2) },
  { id: 'blossom', fillColor: '#C9A7E0', outline: lobed(6, 0.14, Math.PI / 2) },
  { id: 'pebble', fillColor: '#F29A91', outline: pebble(4) },
  { id: 'seal', fillColor: '#7FC6CC', outline: lobed(12, 0.06) },
  { id: 'starfish', fillColor: '#DFC255', outline: lobed(5, 0.15) },
  { id: 'clover', fillColor: '#EB9CC2', outline: lobed(4, 0.22) },
]

const SIDE = 100
const MIDDLE = { x: SIDE / 2, y: SIDE / 2 }
const ON_TITLE: RelativePosition = { referenceBoxRole: 'title', referenceAnchor: { x: 'center', y: 'middle' } }

/**
 * The square stays the same whatever centre and radius are given, so the outline may lie partly or
 * wholly outside it, as the beads do.
 */
function lookOf({ fillColor, outline }: ShapeGroup, center = MIDDLE, radius = SIDE / 2) {
  return { content: drawing(square(SIDE), outlinePath(outline, center, radius)), fillColor }
}

/**
 * Takes the spot first and the group second, to fit the callback that placed expects.
 */
const atSpot = (spot: Spot) => (group: ShapeGroup) => inCorner(group.id, lookOf(group), spot)

/** How far to the left of its subtopic a bead lies, and its radius. */
type BeadPlace = readonly [distance: number, radius: number]

/** Its box starts where the title does, so the bead is drawn to the left of the box. */
function beadsOf(inLandscape: BeadPlace, inPortrait: BeadPlace): BackgroundShapeTemplate[] {
  return SHAPE_GROUPS.map((group, relativeIndex) =>
    templateFor(group.id, slide => {
      // In landscape, [48, 27] puts the centre at x = -48, and the bead spans nominally -75 to
      // -21. A radius of 0 draws nothing visible but keeps the template and its id.
      const [distance, radius] = isPortrait(slide) ? inPortrait : inLandscape
      return {
        ...lookOf(group, { x: -distance, y: MIDDLE.y }, radius),
        relativePosition: { referenceBoxRole: 'subtopic', relativeIndex },
      }
    }),
  )
}

/** As wide as the zone of the title, and a little more: the lines of the list grow out of it. */
const zoneRadiusOf = (slide: Size) => 0.2 * slide.width

/**
 * The outline fills the 100-unit square with radius 50, so the scale is the wanted radius divided
 * by 50. On a slide 1600 wide that is 320 / 50 = 6.4.
 */
function behindTitle(group: ShapeGroup): BackgroundShapeTemplate {
  return templateFor(group.id, slide => ({
    ...lookOf(group),
    scale: zoneRadiusOf(slide) / (SIDE / 2),
    relativePosition: ON_TITLE,
  }))
}

const BLOB = pebble(0.6)

/** Measured in slide units, whatever its scale. */
function blobLook(scale: number, radiusX: number, radiusY: number, offset: Point = { x: 0, y: 0 }) {
  // Offset and radii are divided by the scale that is later applied to the whole drawing, so they
  // come out at the size asked for: a radius of 1700 at scale 2 is drawn as 850. The scale must
  // not be 0.
  const center = { x: MIDDLE.x + offset.x / scale, y: MIDDLE.y + offset.y / scale }
  const path = outlinePath(BLOB, center, radiusX / scale, radiusY / scale)
  return { content: drawing(square(SIDE), path), fillColor: '#F4B7B8', scale }
}

/** It is drawn so far from its box that it lies in the middle of the slide, around the title. */
function coverBlob(): BackgroundShapeTemplate {
  return templateFor('blob', slide => {
    const { width, height } = slide
    const [left, top, scale, rotate] = isPortrait(slide) ? [-22.2, 13.3, 5.27, 10.78] : [22.5, 13.3, 4.7, 0]
    // Distance from the square's middle, once moved by left percent, to the middle of the slide.
    // On a landscape slide 1600 wide this is 1600 * 0.275 - 50 = 390.
    const dx = width * (0.5 - left / 100) - MIDDLE.x
    const dy = height * (0.5 - top / 100) - MIDDLE.y
    const [sin, cos] = [Math.sin((rotate * Math.PI) / 180), Math.cos((rotate * Math.PI) / 180)]
    // The drawing is turned as a whole afterwards, so the offset is first turned back by the same
    // angle; without this the blob would swing away from the middle. On a 900 by 1600 slide, (600,
    // 537) becomes about (690, 415). In landscape the angle is 0 and nothing changes.
    const offset = { x: dx * cos + dy * sin, y: dy * cos - dx * sin }
    // In portrait the nominal width is 1.2 times the slide's, so the blob runs off both sides; in
    // landscape it covers 98% of the width.
    const radii = isPortrait(slide) ? ([0.6 * width, 0.37 * height] as const) : ([0.49 * width, 0.39 * height] as const)
    return { ...blobLook(scale, ...radii, offset), translate: translateBy(left, top), rotate }
  })
}

/** Around a title in a narrow zone; a ribbon behind a heading of any length; in portrait it hangs from the top edge. */
function titleBlob(title: 'zone' | 'heading', reach = 1): BackgroundShapeTemplate {
  return templateFor('blob', slide => {
    // Only the landscape 'zone' form uses this radius, and with it reach: 1600 wide gives 320
    // across and 272 down. A 'heading' has fixed radii, and portrait treats both kinds alike.
    const radius = reach * zoneRadiusOf(slide)
    const look = isPortrait(slide)
      ? { ...blobLook(2.18, 1100, 0.13 * slide.height + 200, { x: 150, y: 0 }), translate: translateBy(-25, -13) }
      : blobLook(2, ...(title === 'zone' ? ([radius, 0.85 * radius] as const) : ([1700, 128] as const)))
    return { ...look, relativePosition: ON_TITLE }
  })
}

/** Behind a title of one or two lines, down to its end and a little more. */
function blobAboveTitleEnd(): BackgroundShapeTemplate {
  const [radiusX, radiusY, more] = [3000, 700, 14]
  // Lifts the centre by the outline's own reach at Math.PI, so the edge there ends up 14 - 50 =
  // -36 from the square's middle, whatever factor BLOB returns. A larger value of more lowers the
  // edge; a larger radiusY leaves it where it is and only flattens the curve less.
  const offset = { x: 0, y: more - MIDDLE.y - radiusY * BLOB(Math.PI) }
  // Ignores the slide it is given, as the fixed radii serve both orientations.
  return templateFor('blob', () => ({
    ...blobLook(2, radiusX, radiusY, offset),
    relativePosition: { referenceBoxRole: 'title', referenceAnchor: { x: 'center', y: 'bottom' } },
  }))
}

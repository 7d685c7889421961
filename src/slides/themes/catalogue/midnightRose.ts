/*
 * Builds a dark theme whose decoration is stroked line art: a twig by default, and a frame with a
 * rose on the topic slides that are roomy enough. Small geometry helpers return path strings,
 * lineArt gives them a stroke, and templateFor or inCorner places them on the slide. The rose and
 * the twig name their stem and leaves with the same four ids, and the rose adds a fifth for its
 * blossom.
 */
import type { Size } from '../../../basics/geometry/size'
import type { BackgroundShapeStyle, BackgroundShapeTemplate } from '../../records/decoration'
import { isPortrait, vh, vmin, vw } from '../../records/slideGeometry'
import { pathData } from '../../text/svgMarkup'
import type { BoxRules, SlideTheme } from '../slideTheme'
import {
  CALM_RULES,
  COMMON_SLIDE_VALUES,
  commonBoxRules,
  dimensionOf,
  lineWidthRules,
  NOTHING_BEHIND_PICTURES,
  withRules,
} from '../themeMaking'
import { drawing, inCorner, square, templateFor } from './artwork'

// A rose in fine line on a night sky. The player draws the lines one after another, and knows them by their ids.

const INK = '#FBF3F1'
const ROSE = '#F0A3B4'
const GOLD = '#C9A877'
/**
 * For the structural lines of lists, charts and summaries; the ornaments take their thinner width
 * from lineArt.
 */
const LINE_WIDTH = 3
/**
 * Both rule sets use this key. The Latin rules give such a note its own sans face, so the Chinese
 * rules have to name their fonts on the very same selector, beside the general 'box.text'.
 */
const NOTE_ON_ITS_OWN = 'slide.layout-topic-slide.content-principal-note box.note'

/**
 * The 'slide' rule supplies the twig. Framed slides set an empty list in its place, so that the
 * twig does not join a rose whose ids it shares. The note slide wants the twig and a divider, and
 * therefore lists both.
 */
export function makeMidnightRoseTheme(): SlideTheme {
  // Only a slide whose content leaves room is framed and crowned.
  const framed = { backgroundShapeTemplates: [], fitInPageTopicAddedBackgroundShapeTemplates: [frame(), ...crown()] }
  // Spread into the landscape and the portrait dimensions alike, so a change here reaches both.
  const metrics = {
    braceListSlidePreferredSingleLineSubtopicsCount: 6,
    bulletListSlideBulletDotSizeRatio: 0.56,
    lyricListSlideArrowWidth: 24,
    lyricListSlideArrowHeight: 26,
    onlyChildSlideSeparatorLineWidth: 2,
    summarySlideLineStrokeWidth: LINE_WIDTH,
    treeChartSlideTreeBranchStrokeWidth: LINE_WIDTH,
    timelineHeadSlideTimePointRadius: 9,
    headerLineWidth: 2,
  }
  const sans = { fontFamily: ['Lumenhand', 'sans-serif'] }
  return {
    slideStyles: {
      slide: {
        ...COMMON_SLIDE_VALUES,
        backgroundColor: '#17122E',
        foregroundColor: INK,
        watermarkColor: GOLD,
        hitRegionHighlightTextColor: ROSE,
        bulletDotShapeStyle: 'midnight-rose',
        backgroundShapeLaunchEffect: 'stroke-offset',
        backgroundShapeTemplates: sprig(),
      },
      'slide.layout-topic-slide.level-centralTopic': framed,
      'slide.layout-topic-slide.level-mainTopic': { ...framed, backgroundColor: '#22132F' },
      'slide.layout-topic-slide.level-floatingTopic': framed,
      'slide.topic.content-principal-note': {
        titlePlacement: 'left',
        backgroundShapeTemplates: [...sprig(), divider()],
      },
      ...NOTHING_BEHIND_PICTURES,
    },
    boxStyles: withRules(
      commonBoxRules({ ink: INK, accent: ROSE, fonts: ['Lumenhand Serif Title', 'serif'], weight: 'bold' }),
      CALM_RULES,
      lineWidthRules(LINE_WIDTH),
      {
        'box.labelBorder': { strokeColor: GOLD, lineWidth: 1.5 },
        'box.text.label': sans,
        'box.text.note': sans,
        [NOTE_ON_ITS_OWN]: sans,
      },
    ),
    dimension: dimensionOf(
      {
        ...metrics,
        topicSlideFitInPageContentHeight: vh(68),
        topicSlideTitleFontSizeLarge: vmin(13),
        topicSlideLeftTitleGroupRightPadding: vw(3),
        topicSlideRightContentHorizontalPadding: vw(5),
      },
      { ...metrics, topicSlideFitInPageContentHeight: vh(70) },
    ),
  }
}

/**
 * In order of preference: the first face is the one found on Apple systems, the second on Windows.
 */
const CHINESE_FONTS = ['PingFang SC', 'Microsoft YaHei', 'sans-serif']

export const midnightRoseInChinese: BoxRules = {
  'box.text': {
    fontFamily: CHINESE_FONTS,
    fontSize: '24px',
    lineHeight: '1em',
    fontWeight: 'bold',
    fontStyle: 'normal',
    textColor: '#fff',
    textAlignment: 'leading',
  },
  [NOTE_ON_ITS_OWN]: { fontFamily: CHINESE_FONTS },
}

function lineArt(size: Size, path: string, strokeColor = GOLD, strokeWidth = 1.6): BackgroundShapeStyle {
  return { content: drawing(size, path, strokeWidth), strokeColor }
}

/** With hollow corners. */
function frame(): BackgroundShapeTemplate {
  return templateFor('frame-shape', slide => {
    const [inset, r] = [isPortrait(slide) ? 20 : 44, 26]
    // Length of the straight sides, without inset and corner at both ends. A landscape slide 1600
    // wide gives 1600 - 2 * (44 + 26) = 1460.
    const [across, down] = [slide.width - 2 * (inset + r), slide.height - 2 * (inset + r)]
    // The path runs clockwise, but sweep flag 0 turns each arc the other way, around the outer
    // corner point, which makes the corners hollow. Flag 1 would round them outwards.
    const corner = (dx: number, dy: number) => pathData`a${r} ${r} 0 0 0 ${dx} ${dy}`
    // Starts right of the top left corner. Opposite sides and arcs cancel out, so the line returns
    // to its start without a closing Z; a changed side needs the same change opposite.
    const path = `M${inset + r} ${inset}h${across}${corner(r, r)}v${down}${corner(-r, r)}h${-across}${corner(-r, -r)}v${-down}${corner(r, -r)}`
    return { ...lineArt(slide, path), translate: { x: 0, y: 0 }, opacity: 0.7, elevation: 'background' }
  })
}

/** A leaf with its rib, from its stalk at (x, y) to its tip. */
function leaf(x: number, y: number, length: number, degrees: number): string {
  const [sin, cos] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)]
  // Turns leaf coordinates, in fractions of the length along and across the rib, into box
  // coordinates. As y points down, negative degrees tilt a leaf upwards: leaf(160, 160, 54, -164)
  // has its tip near (108, 145).
  const at = (along: number, across: number) =>
    pathData`${x + length * (along * cos - across * sin)} ${y + length * (along * sin + across * cos)}`
  // One stroke without lifting the pen: along one edge to the tip, back along the other, then up
  // the rib to 74% of the length.
  return `M${at(0, 0)}C${at(0.2, -0.34)} ${at(0.68, -0.28)} ${at(1, 0)}C${at(0.68, 0.28)} ${at(0.2, 0.34)} ${at(0, 0)}Q${at(0.4, 0.04)} ${at(0.74, 0)}`
}

/** Seen from above: rings of petals, each lying over the seams of the ring inside it. */
function blossom(center: number): string {
  const at = (radius: number, angle: number) =>
    pathData`${center + radius * Math.cos(angle)} ${center + radius * Math.sin(angle)}`
  // Neighbouring petals meet at radius base; reach is only the radius of the control points, so a
  // petal stops short of it. In ring(5, 35, 58) the petals peak at about 47.
  const ring = (count: number, base: number, reach: number, turn: number) => {
    const step = (2 * Math.PI) / count
    const petals = Array.from({ length: count }, (_, index) => {
      const start = turn + index * step
      return `C${at(reach, start + 0.16 * step)} ${at(reach, start + 0.84 * step)} ${at(base, start + step)}`
    })
    return `M${at(base, turn)}${petals.join('')}`
  }
  const heart = `M${center + 1} ${center + 1}c4-2 2-7-3-6c-7 2-6 12 2 13c9 0 12-11 6-17`
  // The rings peak at about 19, 33 and 47, and each of the first two stays inside the base of the
  // next, 23 and 35, so their lines do not cross. Larger reaches would need larger bases.
  return heart + ring(3, 13, 31, 0.4) + ring(4, 23, 44, 1.3) + ring(5, 35, 58, 0.65)
}

const BOX = square(400)

/** A rose between leaves, over the middle of the slide. The blossom lies in the middle of the box, where it turns. */
function crown(): BackgroundShapeTemplate[] {
  // The keys become the template ids, and their order here is the order of the templates. The stem
  // stops at 152 and resumes at 248, which leaves a gap for the blossom, about 47 to either side
  // of 200.
  const parts = {
    'curve-line': lineArt(BOX, 'M-10 206C40 186 90 222 152 206M248 206C310 222 360 186 410 206'),
    'left-leaf-shape': lineArt(BOX, leaf(128, 210, 58, -146) + leaf(74, 205, 44, 152)),
    'middle-leaf-shape': lineArt(BOX, leaf(38, 200, 34, -150) + leaf(362, 200, 34, -30)),
    'right-leaf-shape': lineArt(BOX, leaf(272, 210, 58, -34) + leaf(326, 205, 44, 28)),
    'flower-shape': lineArt(BOX, blossom(200), ROSE, 2),
  }
  // The 200 is half of BOX, so the blossom's centre lands on the middle of the width, 15% down. On
  // a slide 900 high the box starts at 135 - 200 = -65, above the edge, while the blossom stays in
  // view.
  return Object.entries(parts).map(([id, look]) =>
    templateFor(id, slide => ({ ...look, translate: { x: slide.width / 2 - 200, y: 0.15 * slide.height - 200 } })),
  )
}

/** A twig that reaches into the top right corner of every other slide. */
function sprig(): BackgroundShapeTemplate[] {
  // The stem ends at (160, 160), where the left leaf begins; the other leaves start at points
  // along it, so a changed curve means moving them too.
  const parts = {
    'curve-line': 'M290 290C262 250 250 196 160 160',
    'left-leaf-shape': leaf(160, 160, 54, -164),
    'middle-leaf-shape': leaf(206, 185, 54, -104) + leaf(251, 234, 56, -74),
    'right-leaf-shape': leaf(228, 204, 54, 166) + leaf(269, 260, 46, 170),
  }
  return Object.entries(parts).map(([id, path]) =>
    inCorner(id, { ...lineArt(BOX, path), opacity: 0.75 }, ['top right', 58, 72, 0.76]),
  )
}

/** Between a title and its note: a line that folds into a diamond halfway down. */
function divider(): BackgroundShapeTemplate {
  // The diamond spans 436 to 464 around 450, the middle of the box, with an arm of 236 above and
  // below.
  const look = lineArt({ width: 20, height: 900 }, 'M10 200V436l-8 14l8 14l8-14l-8-14M10 464V700')
  const relativePosition = { referenceBoxRole: 'topicSecondaryContentDecorGroup' } as const
  // Carries a landscape style only, hence written out directly.
  return { id: 'fold-line', styles: { '16:9': { ...look, translate: { x: 0, y: 0 }, relativePosition } } }
}

import { concatInsets, insetsOf } from '../../basics/geometry/insets'
import type { Size } from '../../basics/geometry/size'
import { radiansFromDegrees } from '../../basics/geometry/vector'
import { clamp } from '../../basics/numbers'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { contentWidthBetweenPaddings, contentWidthBySearch, contentWidthInsideBorder } from './frame/contentWidth'
import { polygon, softeningOf, softPolygon } from './frame/outlines'
import type { ShapeSetting, TopicNodeShape, TopicNodeShapeTable } from './frame/topicNodeShape'

/** Of the sides that lean, against the horizontal. */
const SLANT = radiansFromDegrees(75)

/** Outlines without upright sides. */
export const slantedShapes: TopicNodeShapeTable = {
  [TopicShapeClass.Diamond]: {
    ...diamondWithEdges({ minimum: radiansFromDegrees(20), maximum: radiansFromDegrees(70) }),
    contentWidth: contentWidthBySearch,
  },

  [TopicShapeClass.Decision]: {
    ...diamondWithEdges({ minimum: radiansFromDegrees(45), maximum: radiansFromDegrees(45) }),
    contentWidth: contentWidthInsideBorder,
  },
  [TopicShapeClass.DecisionCompact]: {
    ...diamondWithEdges({ minimum: radiansFromDegrees(30), maximum: radiansFromDegrees(60) }),
    contentWidth: contentWidthBySearch,
  },

  // These two lean to the right.
  [TopicShapeClass.Parallelogram]: {
    ...boxBetweenSlants({ leftmostAt: 'bottom', rightmostAt: 'top' }),
    contentWidth: contentWidthBySearch,
  },
  [TopicShapeClass.Data]: {
    ...boxBetweenSlants({ leftmostAt: 'bottom', rightmostAt: 'top', isSoft: true }),
    contentWidth: contentWidthInsideBorder,
    suitsCallouts: true,
  },

  [TopicShapeClass.Trapezoid]: boxBetweenSlants({ leftmostAt: 'bottom', rightmostAt: 'bottom' }),
  [TopicShapeClass.TrapezoidInverse]: boxBetweenSlants({ leftmostAt: 'top', rightmostAt: 'top' }),
  [TopicShapeClass.ManualOperation]: {
    ...boxBetweenSlants({ leftmostAt: 'top', rightmostAt: 'top', isSoft: true }),
    contentWidth: contentWidthInsideBorder,
  },
}

interface SlantedSides {
  /** Where the left side is at its outermost. */
  readonly leftmostAt: 'top' | 'bottom'
  readonly rightmostAt: 'top' | 'bottom'
  /** Whether the corners are rounded off. */
  readonly isSoft?: true
}

function boxBetweenSlants({ leftmostAt, rightmostAt, isSoft }: SlantedSides): TopicNodeShape {
  return {
    paddings: ({ contentSize, basePaddings, lineWidth }) => {
      const lean = Math.cos(SLANT) * (contentSize.height + basePaddings.bottom)
      return concatInsets(basePaddings, insetsOf(lean + lineWidth / Math.sin(SLANT), lineWidth))
    },
    outline: frame => {
      const { width, height, top, bottom, lineWidth } = frame
      // The sharp corners of the border reach further out than its straight parts.
      const outer = 0.5 * (1 / Math.tan(SLANT) + 1 / Math.sin(SLANT)) * lineWidth
      const inner = outer + Math.cos(SLANT) * (height - lineWidth)
      const corners = [
        [leftmostAt === 'bottom' ? outer : inner, bottom],
        [leftmostAt === 'top' ? outer : inner, top],
        [width - (rightmostAt === 'top' ? outer : inner), top],
        [width - (rightmostAt === 'bottom' ? outer : inner), bottom],
      ] as const
      return { path: isSoft ? softPolygon(corners, softeningOf(frame)) : polygon(...corners) }
    },
    // A width that the layout suggests is kept as well as that can be done without measuring.
    contentWidth: (request, shape) =>
      contentWidthBySearch(request, shape) ?? contentWidthBetweenPaddings(request, shape),
  }
}

/** The least and the largest angle between the edges and the horizontal. */
interface EdgeAngles {
  readonly minimum: number
  readonly maximum: number
}

/** A diamond through the corners of the content, with the base paddings around it. */
function diamondWithEdges(angles: EdgeAngles): Pick<TopicNodeShape, 'paddings' | 'outline'> {
  const edgesOf = ({ contentSize, lineWidth }: ShapeSetting) => {
    const angle = edgeAngleFor(contentSize, angles)
    // Half the border's width, measured along both axes.
    return { angle, dx: lineWidth / (2 * Math.sin(angle)), dy: lineWidth / (2 * Math.cos(angle)) }
  }
  return {
    paddings: setting => {
      const { width, height } = setting.contentSize
      const { angle, dx, dy } = edgesOf(setting)
      const beside = height / 2 / Math.tan(angle) + 2 * dx
      const above = (width / 2) * Math.tan(angle) + 2 * dy
      return concatInsets(setting.basePaddings, insetsOf(beside, above))
    },
    outline: frame => {
      const { width, height } = frame
      const { dx, dy } = edgesOf(frame)
      return { path: polygon([dx, height / 2], [width / 2, dy], [width - dx, height / 2], [width / 2, height - dy]) }
    },
  }
}

/** The longer one side of the content is, the steeper the edges, from 45 degrees on; but never beyond the limits. */
function edgeAngleFor({ width, height }: Size, { minimum, maximum }: EdgeAngles): number {
  const [longer, shorter, limit] = width >= height ? [width, height, minimum] : [height, width, maximum]
  const growing = shorter === 0 ? 0 : (radiansFromDegrees(15) * longer) / shorter
  return clamp(growing, radiansFromDegrees(45), limit)
}

import { concatInsets, type Insets, inset, insetsOf, zeroInsets } from '../../../basics/geometry/insets'
import { mapPathPoints, type Path } from '../../../basics/geometry/path'
import type { Point } from '../../../basics/geometry/point'
import { expandSize, type Size } from '../../../basics/geometry/size'
import { type ContentScale, contentWidthByScale, halfLineWidth } from './contentWidth'
import { innermostPointsOf, leastWidthAround } from './figureClearance'
import type { ShapeSetting, TopicNodeShape } from './topicNodeShape'

/** An outline that is scaled around the content and keeps its proportions. Ratios are width over height. */
export interface AspectFitting extends ContentScale {
  /** Of the box around the outline. */
  readonly shapeAspectRatio: number
  /** Of the box inside the outline that the content fills. */
  readonly contentAspectRatio: number
  /** How far right of the outline's middle, and how far below it, the content stands, in parts of the outline's box. */
  readonly contentHorizontalOffsetRatio?: number
  readonly contentVerticalOffsetRatio?: number
  /** The outline in a box that is one unit wide and high. */
  readonly figure: Path
  /** Where lines aim, in the same box; the middle of the content by default. */
  readonly anchor?: Point
}

/** A box of given proportions around some content, and how far it reaches beyond the content on each side. */
export interface PatchedContent extends Size {
  readonly insets: Insets
}

type FittedParts = Pick<TopicNodeShape, 'paddings' | 'outline' | 'contentWidth' | 'isNodeShapeProportional'>

export function aspectFitted(fitting: AspectFitting): FittedParts {
  return fittedParts(fitting, ({ contentSize, basePaddings }) =>
    patchContentToAspectRatio(contentSize, basePaddings, fitting.contentAspectRatio),
  )
}

/**
 * Sits closer to its content: the base paddings lie around the box, and as long as the user sets no width, the box is
 * only as large as the content, which may stick out of it.
 */
export function compactAspectFitted(fitting: AspectFitting): FittedParts {
  return fittedParts(fitting, ({ contentSize, basePaddings, hasCustomWidth }) => {
    const ratio = fitting.contentAspectRatio
    const patched = !hasCustomWidth
      ? patchContentToAspectRatioKeepingArea(contentSize, ratio)
      : patchContentToAspectRatio(contentSize, zeroInsets, ratio)
    return { ...patched, insets: concatInsets(patched.insets, basePaddings) }
  })
}

/** The padded content, made wider or higher until it has the ratio. */
export function patchContentToAspectRatio(contentSize: Size, basePaddings: Insets, ratio: number): PatchedContent {
  const padded = expandSize(contentSize, basePaddings)
  const width = padded.width / padded.height < ratio ? padded.height * ratio : padded.width
  const height = width / ratio
  const growth = insetsOf((width - padded.width) / 2, Math.max(0, (height - padded.height) / 2))
  return { width, height, insets: concatInsets(basePaddings, growth) }
}

function patchContentToAspectRatioKeepingArea(content: Size, ratio: number): PatchedContent {
  const height = Math.sqrt((content.width * content.height) / ratio)
  const width = ratio * height
  return { width, height, insets: insetsOf((width - content.width) / 2, (height - content.height) / 2) }
}

/** Between the content and the border, where the outline has to grow to keep off its content. */
const LEAST_GAP = 2

function fittedParts(fitting: AspectFitting, patchContent: (setting: ShapeSetting) => PatchedContent): FittedParts {
  const {
    shapeAspectRatio,
    contentScaleFactor,
    contentHorizontalOffsetRatio: right = 0,
    contentVerticalOffsetRatio: down = 0,
    paddingByLineWidth = halfLineWidth,
    marginByLineWidth = halfLineWidth,
    figure,
    anchor,
  } = fitting
  const contentCenter = { x: 0.5 + right, y: 0.5 + down }
  // Most maps have none of these shapes.
  let innermostPoints: readonly Point[] | null = null

  /** Of an outline that keeps off the content itself, wherever that sticks out of its box. */
  const leastWidthFor = ({ contentSize, lineWidth }: ShapeSetting, patched: PatchedContent): number => {
    const gap = LEAST_GAP + lineWidth / 2
    const framed = expandSize(contentSize, patched.insets)
    innermostPoints ??= innermostPointsOf(figure, contentCenter)
    return leastWidthAround(expandSize(contentSize, insetsOf(gap)), {
      innermostPoints,
      contentCenter,
      aspectRatio: shapeAspectRatio,
      growth: { width: framed.width - patched.width, height: framed.height - patched.height },
    })
  }

  return {
    paddings: setting => {
      const patched = patchContent(setting)
      const width = Math.max(patched.width * contentScaleFactor, leastWidthFor(setting, patched))
      const height = width / shapeAspectRatio
      const aroundPatch = {
        left: width * (0.5 + right) - patched.width / 2,
        top: height * (0.5 + down) - patched.height / 2,
        right: width * (0.5 - right) - patched.width / 2,
        bottom: height * (0.5 - down) - patched.height / 2,
      }
      return concatInsets(
        patched.insets,
        aroundPatch,
        paddingByLineWidth(setting.lineWidth),
        marginByLineWidth(setting.lineWidth),
      )
    },
    outline: frame => {
      const box = inset({ x: 0, y: 0, width: frame.width, height: frame.height }, marginByLineWidth(frame.lineWidth))
      const inBox = ({ x, y }: Point): Point => ({ x: box.x + x * box.width, y: box.y + y * box.height })
      const path = mapPathPoints(inBox)(figure)
      return anchor
        ? { path, preferredAnchorPoint: inBox(anchor), preferredConnectiveAnchorPoint: inBox(anchor) }
        : { path }
    },
    contentWidth: contentWidthByScale(fitting),
    isNodeShapeProportional: true,
  }
}

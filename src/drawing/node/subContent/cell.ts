import { type Insets, insetsOf } from '../../../basics/geometry/insets'
import { type Path, pathForRoundedRect } from '../../../basics/geometry/path'
import { expandSize, type Size } from '../../../basics/geometry/size'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import type { Rgba } from '../../../toolkit/color/rgba'
import type { ViewShadow } from '../../../toolkit/view/viewRecord'
import type { StackView } from '../stacking'

export const LEAST_CELL_WIDTH = 200
export const CELL_PADDINGS: Insets = insetsOf(10, 6)
/** Between what stands one below the other under the main row. */
export const SUB_CONTENT_GAP = 8

const CORNER_RADIUS = 5

export interface CellOptions {
  readonly cellPaddings?: Insets
  /** Leaves the content alone: the cell only gives it its width. */
  readonly excludesBackground?: boolean
  readonly usesSemicircleSidesForBackground?: boolean
  readonly cornerRadius?: number
  readonly backgroundColor?: Rgba
  readonly borderColor?: Rgba
  readonly borderLineWidth?: number
  readonly shadow?: ViewShadow
  readonly viewAttributes: Pick<TopicViewAttributes, 'subContentCellBackgroundColor'>
}

/** Some content on a tinted background of a given width; null for no content. */
export function makeSubContentCellView(
  content: StackView | null,
  width: number,
  {
    cellPaddings = CELL_PADDINGS,
    excludesBackground = false,
    usesSemicircleSidesForBackground = false,
    cornerRadius = CORNER_RADIUS,
    backgroundColor,
    borderColor,
    borderLineWidth,
    shadow,
    viewAttributes,
  }: CellOptions,
): StackView | null {
  if (content === null) return null
  const id = `topic-sub-content-cell-group:${content.id}`
  if (excludesBackground) {
    return {
      id,
      type: 'group',
      width,
      height: content.height,
      minimumWidth: Math.max(content.minimumWidth, LEAST_CELL_WIDTH),
      subviews: content.subviews,
    }
  }
  const size = { width, height: expandSize(content, cellPaddings).height }
  return {
    id,
    type: 'group',
    ...size,
    minimumWidth: Math.max(content.minimumWidth + cellPaddings.left + cellPaddings.right, LEAST_CELL_WIDTH),
    subviews: [
      {
        id: `topic-sub-content-cell-bg:${content.id}`,
        type: 'shape',
        ...size,
        path: usesSemicircleSidesForBackground ? pathForStadium(size) : pathForCard(size, cornerRadius),
        fillColor: backgroundColor ?? viewAttributes.subContentCellBackgroundColor,
        strokeColor: borderColor,
        lineWidth: borderLineWidth,
        shadow,
      },
      { ...content, x: cellPaddings.left, y: cellPaddings.top },
    ],
  }
}

/** A rectangle whose corners are rounded as far as it has room for them. */
export function pathForCard({ width, height }: Size, cornerRadius: number): Path {
  const radius = Math.max(0, Math.min(cornerRadius, width / 2, height / 2))
  return pathForRoundedRect({ x: 0, y: 0, width, height }, radius)
}

/** With half circles as its ends. */
export function pathForStadium(size: Size): Path {
  return pathForCard(size, size.height / 2)
}

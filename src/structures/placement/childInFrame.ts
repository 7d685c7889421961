import { requireValue } from '../../basics/existence'
import { type Insets, zeroInsets } from '../../basics/geometry/insets'
import { type Point, zeroPoint } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Transposer } from '../../basics/geometry/transposer'
import type { Branch } from '../../layout/figures/branch'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'

/** The point of a node, relative to its anchor point, by which it is placed; null for the anchor point itself. */
export type CustomAnchorPoint = (node: TopicNode) => Point | null

/** A child as the stacking sees it: in the frame of the stack, around the point by which the child is placed. */
export interface ChildInFrame {
  readonly id: string
  readonly node: TopicNode
  readonly branch: Branch
  /** Where that point lies from the child's anchor point. */
  readonly anchor: Point
  readonly nodeRect: Rect
  readonly branchRect: Rect
  /** `branchRect` together with the room for boundaries before and behind it along the stack. */
  readonly extent: Rect
  /** Room for boundaries and summaries between the child and the parent's axis. */
  readonly nearRoom: number
  /** Room for summaries. */
  readonly margins: Insets
}

export function childInFrame(
  { topicFigure, sheetFigure }: Pick<TopicContext, 'topicFigure' | 'sheetFigure'>,
  id: string,
  frame: Transposer,
  computeCustomAnchorPoint?: CustomAnchorPoint,
): ChildInFrame {
  const { node, branch } = requireValue(sheetFigure.topicFigureByTopicId.get(id))
  const anchor = frame.tPoint(computeCustomAnchorPoint?.(node) ?? zeroPoint)
  const paddings = insetsInFrame(topicFigure.outerPaddingsForChildTopicById.get(id), frame)
  const margins = insetsInFrame(topicFigure.marginsForChildTopicById.get(id), frame)
  const branchRect = rectAround(anchor, branch.bounds, frame)
  return {
    id,
    node,
    branch,
    anchor,
    nodeRect: rectAround(anchor, node.nodeView, frame),
    branchRect,
    extent: {
      x: branchRect.x,
      y: branchRect.y - paddings.top,
      width: branchRect.width,
      height: branchRect.height + paddings.top + paddings.bottom,
    },
    nearRoom: paddings.left + margins.left,
    margins,
  }
}

function insetsInFrame(insets: Insets | undefined, frame: Transposer): Insets {
  return insets === undefined || insets === zeroInsets ? zeroInsets : frame.tInsets(insets)
}

function rectAround(anchor: Point, { x, y, width, height }: Rect, frame: Transposer): Rect {
  const rect = frame.tRect({ x, y, width, height })
  return { x: rect.x - anchor.x, y: rect.y - anchor.y, width: rect.width, height: rect.height }
}

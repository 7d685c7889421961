import { requireValue } from '../../basics/existence'
import { bottomOf, centerOf, leftOf, rightOf, topOf } from '../../basics/geometry/rect'
import type { Transposer } from '../../basics/geometry/transposer'
import type { TopicContext } from '../../layout/figures/topicContext'
import { type CustomAnchorPoint, childInFrame } from '../placement/childInFrame'

/** A placed child in the frame of its stack: how far it reaches across the stack, and along it. */
export interface StackedChild {
  readonly nearSide: number
  readonly farSide: number
  /** The ends of the whole branch; the outer ones have the room for boundaries with them. */
  readonly branchStart: number
  readonly branchEnd: number
  readonly start: number
  readonly end: number
  /** Where the line from the parent arrives. */
  readonly anchor: number
  /** Of the node alone. An underlined one has its anchor at the line. */
  readonly middle: number
}

export function childrenInStack(
  context: TopicContext,
  childIds: readonly string[],
  frame: Transposer,
  computeCustomAnchorPoint?: CustomAnchorPoint,
): readonly StackedChild[] {
  const { offsetForChildTopicById } = context.topicFigure.branch
  return childIds.map(id => {
    const { anchor, nodeRect, branchRect, extent } = childInFrame(context, id, frame, computeCustomAnchorPoint)
    const offset = frame.tPoint(requireValue(offsetForChildTopicById.get(id)))
    // The rects lie around the point by which the child was placed.
    const x = offset.x + anchor.x
    const y = offset.y + anchor.y
    return {
      nearSide: leftOf(branchRect) + x,
      farSide: rightOf(nodeRect) + x,
      branchStart: topOf(branchRect) + y,
      branchEnd: bottomOf(branchRect) + y,
      start: topOf(extent) + y,
      end: bottomOf(extent) + y,
      anchor: y,
      middle: centerOf(nodeRect).y + y,
    }
  })
}

/** How much the children would have to move apart to be as far from each other as the structure wants them. */
export function missingBaselineLength(children: readonly StackedChild[], minimumBaselineLength = 0): number {
  const first = children[0]
  const last = children.at(-1)
  // Where the user has put topics freely, the last one may stand before the first.
  return first && last ? Math.max(0, minimumBaselineLength - Math.abs(last.anchor - first.anchor)) : 0
}

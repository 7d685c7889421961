import { requireValue } from '../../basics/existence'
import { type Insets, zeroInsets } from '../../basics/geometry/insets'
import type { Point } from '../../basics/geometry/point'
import { bottomOf, leftOf, type Rect, rectOf, rightOf } from '../../basics/geometry/rect'
import type { Transposer } from '../../basics/geometry/transposer'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { BranchContext } from '../../layout/figures/topicContext'
import type { GrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { computeFoldButtonMetrics } from '../connections/foldButtons'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { spacingsForTopic } from '../placement/branchSpacing'
import { calloutOffsetForTopic } from '../placement/calloutPlacement'
import { boneFrameFor, fishboneSlantPoint, headFrameFor, SLANT } from './fishboneFrames'

declare module '../../layout/figures/branch' {
  interface Branch {
    /** In a fishbone, where the line from each child meets the line that it hangs on. */
    readonly jointOffsetForChildTopicById?: ReadonlyMap<string, Point>
  }
}

/** Children with the points where their lines end, all relative to the anchor point of their parent. */
export type JoinedChildren = Pick<Branch, 'offsetForChildTopicById'> &
  Required<Pick<Branch, 'jointOffsetForChildTopicById'>>

export function computeFishHeadBranch(context: BranchContext): Branch {
  const spacings = spacingsForTopic(context)
  const bones = placeFishboneBones(context, spacings)
  return {
    ...spacings,
    ...bones,
    calloutOffset: calloutOffsetForTopic(context, bones.offsetForChildTopicById, {
      secondaryGrowthDirection: primaryDirectionOf(context),
    }),
    foldButtonMetrics: computeFoldButtonMetrics(context),
    bounds: context.node.nodeOuterBounds,
  }
}

/** A bone in the frame in which it stands above the backbone. */
interface Bone {
  readonly id: string
  readonly lane: GrowthDirection
  readonly frame: Transposer
  readonly nodeBottom: number
  readonly branchRect: Rect
  readonly hasChildren: boolean
  /** Room for boundaries, and for summaries. */
  readonly paddings: Insets
  readonly margins: Insets
}

/** The bones on one side of the backbone while they are being placed. */
interface Lane {
  readonly distanceToBackbone: number
  isEmpty: boolean
  /** How near to the head the next branch, and the next joint, may be at most. */
  nextBranchStart: number
  nextJoint: number
}

/** Puts every bone as near to the head as the bones before it allow. */
export function placeFishboneBones(
  context: BranchContext,
  { majorSpacing, minorSpacing, arrowSpacing }: Spacings,
): JoinedChildren {
  const backbone = context.topicFigure.layoutFactors.primaryGrowthDirection
  const headFrame = headFrameFor(backbone)
  const bones = bonesOf(context)
  const start =
    rightOf(headFrame.tRect(rectOf(context.node.nodeOuterBounds))) + majorSpacing - arrowSpacing + arrowSpacing * SLANT
  const makeLane = (side: GrowthDirection): Lane => {
    let roomForBoundaries = 0
    for (const { lane, paddings } of bones) {
      if (lane === side) roomForBoundaries = Math.max(roomForBoundaries, paddings.bottom)
    }
    return {
      distanceToBackbone: majorSpacing + roomForBoundaries,
      isEmpty: true,
      nextBranchStart: start,
      nextJoint: start,
    }
  }
  const upper = makeLane('up')
  const lower = makeLane('down')

  const offsets = new Map<string, Point>()
  const joints = new Map<string, Point>()
  for (const { id, lane: side, frame, nodeBottom, branchRect, hasChildren, paddings, margins } of bones) {
    const [lane, otherLane] = side === 'down' ? [lower, upper] : [upper, lower]
    const gap = lane.distanceToBackbone - (hasChildren ? arrowSpacing : 0)
    // From the backbone up to the node, the bone runs along its slanted line.
    const rise = gap + bottomOf(branchRect) - nodeBottom
    const fromJoint = fishboneSlantPoint(-rise)
    const branchLeft = fromJoint.x + leftOf(branchRect) - paddings.left
    const joint = Math.max(lane.nextJoint, lane.nextBranchStart - branchLeft) + (lane.isEmpty ? 0 : margins.left)

    const x = joint + fromJoint.x
    offsets.set(id, frame.rPoint({ x, y: fromJoint.y - nodeBottom }))
    joints.set(id, headFrame.rPoint({ x: joint, y: 0 }))
    lane.isEmpty = false
    lane.nextBranchStart = x + rightOf(branchRect) + paddings.right + minorSpacing + margins.right
    lane.nextJoint = lane.nextBranchStart
    otherLane.nextJoint = Math.max(otherLane.nextJoint, joint + minorSpacing)
  }
  return { offsetForChildTopicById: offsets, jointOffsetForChildTopicById: joints }
}

function bonesOf({ topicFigure, sheetFigure }: BranchContext): readonly Bone[] {
  const { layoutFactors, viewAttributes, outerPaddingsForChildTopicById, marginsForChildTopicById } = topicFigure
  return viewAttributes.visibleChildrenTopics.map(id => {
    const lane = requireValue(layoutFactors.passiveGrowthDirectionForChildTopicById.get(id))
    const frame = boneFrameFor(layoutFactors.primaryGrowthDirection, lane)
    const figure = requireValue(sheetFigure.topicFigureByTopicId.get(id))
    return {
      id,
      lane,
      frame,
      nodeBottom: bottomOf(frame.tRect(rectOf(figure.node.nodeView))),
      branchRect: frame.tRect(rectOf(figure.branch.bounds)),
      hasChildren: figure.viewAttributes.visibleChildrenTopics.length > 0,
      paddings: frame.tInsets(outerPaddingsForChildTopicById.get(id) ?? zeroInsets),
      margins: frame.tInsets(marginsForChildTopicById.get(id) ?? zeroInsets),
    }
  })
}

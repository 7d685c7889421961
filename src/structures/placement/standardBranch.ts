/*
 * Lays out a branch in one pass: it settles the spacings and directions, stacks the visible
 * children, and then derives the callout's offset and the fold button from the same stacking.
 * Sharing those options keeps all three consistent when a structure changes the direction or the
 * anchor point.
 */
import { translate, zeroPoint } from '../../basics/geometry/point'
import type { Branch, Spacings, StackingOptions } from '../../layout/figures/branch'
import type { BranchContext } from '../../layout/figures/topicContext'
import { assertLinearGrowthDirection } from '../../layout/queries/growthDirections'
import { foldButtonCenterBelow } from '../../layout/topic/connections/connectionPoints'
import { computeFoldButtonMetrics, type FoldingPointFunction } from '../connections/foldButtons'
import { spacingsForTopic } from './branchSpacing'
import { type CalloutPlacementOptions, calloutOffsetForTopic } from './calloutPlacement'
import type { CustomAnchorPoint } from './childInFrame'
import { stackChildBranches } from './childPlacement'

/** What a structure asks for otherwise than usual. */
export interface StandardBranchOptions
  extends Partial<StackingOptions>,
    Pick<CalloutPlacementOptions, 'isAmongOtherBranches'> {
  /**
   * Replaces the computed spacings both for the stacking and in the resulting branch, which
   * reports its spacings from here.
   */
  readonly spacings?: Spacings
}

/**
 * The branch of most structures: the children stand one after another, below each other unless the options say
 * otherwise, all on the side to which the topic grows.
 */
export function computeChildOffsetsAlongSecondary(context: BranchContext, options: StandardBranchOptions = {}): Branch {
  const { node, topicFigure } = context
  const { majorSpacing, minorSpacing, arrowSpacing } = options.spacings ?? spacingsForTopic(context)
  const { visibleChildrenTopics, enableOutwardOffset } = topicFigure.viewAttributes
  const primaryGrowthDirection = assertLinearGrowthDirection(topicFigure.layoutFactors.primaryGrowthDirection)
  // The options are spread last, so what a structure gives wins over these defaults, even a member
  // that it sets to undefined.
  const stacking: StackingOptions = {
    primaryGrowthDirection,
    secondaryGrowthDirection: 'down',
    passiveGrowthDirectionForEachChildTopic: primaryGrowthDirection,
    majorSpacing,
    minorSpacing,
    enableOutwardOffset,
    ...options,
  }
  // Has to come before the callout is placed, which takes these offsets as input.
  const offsets = stackChildBranches(context, visibleChildrenTopics, node.nodeOuterBounds, stacking)
  return {
    majorSpacing,
    minorSpacing,
    arrowSpacing,
    offsetForChildTopicById: offsets,
    calloutOffset: calloutOffsetForTopic(context, offsets, {
      ...stacking,
      isAmongOtherBranches: options.isAmongOtherBranches,
    }),
    foldButtonMetrics: computeFoldButtonMetrics(context, {
      computeCustomTopicFoldingPoint:
        stacking.computeCustomAnchorPoint && foldingPointLevelWith(stacking.computeCustomAnchorPoint),
    }),
    bounds: node.nodeOuterBounds,
  }
}

/** Keeps the fold button in line with children that are centred on another point than the topic's anchor point. */
function foldingPointLevelWith(computeCustomAnchorPoint: CustomAnchorPoint): FoldingPointFunction {
  // Start point and node bounds move by the same anchor, which keeps their relation to each other.
  // With an anchor of (0, 10), a node whose bounds begin at (-50, -20) is treated as beginning at
  // (-50, -10), and the button comes out 10 lower.
  return (connectionStartPoint, node, direction, distance) => {
    const anchor = computeCustomAnchorPoint(node) ?? zeroPoint
    const { x, y, width, height } = node.nodeOuterBounds
    return foldButtonCenterBelow(
      translate(connectionStartPoint, anchor),
      { nodeOuterBounds: { x: x + anchor.x, y: y + anchor.y, width, height } },
      direction,
      distance,
    )
  }
}

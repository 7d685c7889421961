/*
 * Computes where the round buttons for adding a child and a sibling sit around a topic's node.
 * Directions come from the layout factors of the topic and its parent, and each button is first
 * put beside the node or past the fold button. It is then pushed on in its own direction until it
 * clears the fold button. Geometry is worked out in a transposed frame in which the button's
 * direction points right, so one formula serves all four sides.
 */
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import {
  centerOf,
  doRectsIntersect,
  isRect,
  leftOf,
  type Rect,
  rectCenteredAt,
  rectOf,
  rightOf,
} from '../../basics/geometry/rect'
import { type Size, scaleSize, sizeOf } from '../../basics/geometry/size'
import { addVector, type Vector } from '../../basics/geometry/vector'
import { TopicType } from '../../document/vocabulary/topicType'
import type { FoldButtonMetrics } from '../../layout/figures/branch'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { transposerForSide } from '../../layout/queries/growthDirections'
import { parentTopicFigureOf } from '../../layout/queries/topicFigures'
import { isMatrix } from '../../structures/matrix/matrixTopics'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { absoluteFoldButtonHitAreaOf } from './foldButtons'

/** In sheet coordinates. */
export type AddTopicButtonPlacement = ButtonArea & { readonly orientation: LinearGrowthDirection }

/**
 * The drawn rectangle and the one that reacts to the pointer. They can differ in size, so overlaps
 * are checked for both.
 */
interface ButtonArea {
  readonly bounds: Rect
  readonly hitTestRegion: Rect
}

/**
 * Null means that the button is not offered, for example a sibling for a topic that isn't
 * attached.
 */
export interface AddTopicButtons {
  readonly child: AddTopicButtonPlacement | null
  readonly sibling: AddTopicButtonPlacement | null
}

/** The gaps are in pixels of the screen. */
const AddTopicButtonMetrics = { gapToNode: 7, gapToFoldButton: 5, childrenThatFillRightSide: 3 }

/** Where the buttons that add a child and a sibling go: the way the new topic would, and clear of the fold button. */
export function addTopicButtonsOf(
  figure: TopicFigure,
  { topicFigureByTopicId }: SheetFigure,
  buttonSize: Size,
  scale: number,
  hitTestSize = buttonSize,
): AddTopicButtons {
  if (!hasRoomForButtons(figure)) return { child: null, sibling: null }
  const { topicId, anchorPoint, viewAttributes, branch } = figure
  // Multiplying by the scale turns screen pixels into sheet units, as for the gaps. A button of 20
  // pixels at scale 2 takes 40 units of the sheet.
  const size = scaleSize(sizeOf(buttonSize), scale)
  const node = absoluteBoundsOfTopicNode(figure)
  const at = (center: Point, orientation: LinearGrowthDirection): AddTopicButtonPlacement => ({
    orientation,
    bounds: rectCenteredAt(center, size),
    hitTestRegion: rectCenteredAt(center, scaleSize(sizeOf(hitTestSize), scale)),
  })

  /** On the line that runs through the point in that direction. */
  function besideNode(orientation: LinearGrowthDirection, through: Point): AddTopicButtonPlacement {
    const { tRect, tPoint, rPoint } = transposerForSide(orientation)
    // Half the button's extent along the direction plus the gap. A button 20 wide going right at
    // scale 1 has its centre 10 + 7 = 17 beyond the node's edge.
    const reach = tRect({ ...zeroPoint, ...size }).width / 2 + AddTopicButtonMetrics.gapToNode * scale
    return at(rPoint({ x: rightOf(tRect(node)) + reach, y: tPoint(through).y }), orientation)
  }

  function beyondFoldButton({ offset, orientation }: FoldButtonMetrics): AddTopicButtonPlacement {
    // The two states have radii of their own, and these are in sheet units already, so only the
    // gap is scaled. With radius 6, scale 1 and a 20 by 20 button, the centre lies 6 + 5 + 10 = 21
    // from that of the fold button.
    const radius = viewAttributes.isBranchFolded ? viewAttributes.unfoldButtonRadius : viewAttributes.foldButtonRadius
    const reach = radius + AddTopicButtonMetrics.gapToFoldButton * scale + Math.max(size.width, size.height) / 2
    return at(addVector(addVector(anchorPoint, offset), vectorTowards(orientation, reach)), orientation)
  }

  const isAttached = figure.modelAttributes.topicType === TopicType.Attached
  const parentFactors = parentTopicFigureOf(topicId, topicFigureByTopicId)?.layoutFactors
  // False for a topic that isn't attached and undefined without a parent or a recorded direction.
  // All of these leave the sibling out.
  const siblingDirection = isAttached && parentFactors?.rangeGrowthDirectionForChildTopicById.get(topicId)
  const sibling = siblingDirection ? besideNode(siblingDirection, centerOf(node)) : null
  const foldButton = foldButtonAreaOf(figure)
  if (!viewAttributes.canHaveChildrenTopics) return { child: null, sibling: pushedClear(sibling, foldButton) }

  const { foldButtonMetrics } = branch
  const child = foldButtonMetrics
    ? beyondFoldButton(foldButtonMetrics)
    : besideNode(addChildButtonOrientationFor(figure), anchorPoint)
  // The child button also gives way when it points the same way as the sibling button, even if the
  // two don't touch. It then takes the direction in which the parent lays out this topic. Without
  // such a direction it stays and is merely pushed clear.
  const isInTheWay = child.orientation === sibling?.orientation || overlapOf(child, foldButton) > 0
  const otherDirection = isInTheWay && parentFactors?.passiveGrowthDirectionForChildTopicById.get(topicId)
  return {
    child: pushedClear(otherDirection ? besideNode(otherDirection, anchorPoint) : child, foldButton),
    sibling: pushedClear(sibling, foldButton),
  }
}

/** A matrix has buttons of its own. */
export function hasRoomForButtons(figure: TopicFigure): boolean {
  return !figure.viewAttributes.isOutOfScope && !isMatrix(figure)
}

function addChildButtonOrientationFor({ layoutFactors, viewAttributes }: TopicFigure): LinearGrowthDirection {
  const { primaryGrowthDirection, passiveGrowthDirectionForChildTopicById } = layoutFactors
  if (primaryGrowthDirection !== 'radial') return primaryGrowthDirection
  // A child without a recorded direction counts as right. With two visible children there the
  // button stays right, and with three it goes left.
  const onRight = viewAttributes.visibleChildrenTopics.filter(
    id => passiveGrowthDirectionForChildTopicById.get(id) !== 'left',
  )
  return onRight.length >= AddTopicButtonMetrics.childrenThatFillRightSide ? 'left' : 'right'
}

function foldButtonAreaOf(figure: TopicFigure): ButtonArea | null {
  const { foldButtonGroup, unfoldButtonGroup } = figure.supplementaries
  const view = foldButtonGroup?.foldButtonView ?? unfoldButtonGroup?.unfoldButtonView
  const hitTestRegion = absoluteFoldButtonHitAreaOf(figure)
  // The view is relative to the topic and is moved to its anchor, while the hit area is absolute
  // already. Both must be there, or the topic counts as having no fold button.
  return isRect(view) && hitTestRegion ? { bounds: translate(rectOf(view), figure.anchorPoint), hitTestRegion } : null
}

/** How far the button must go on in its own direction to be clear of the other one. */
function overlapOf(button: AddTopicButtonPlacement, other: ButtonArea | null): number {
  if (!other) return 0
  const { tRect } = transposerForSide(button.orientation)
  // Measured from the button's near edge to the far edge of the other one. If in the frame the
  // button starts at 22 and the other ends at 30, it must go on by 8. Rectangles that don't
  // intersect need no push.
  const way = (own: Rect, others: Rect) =>
    doRectsIntersect(own, others) ? rightOf(tRect(others)) - leftOf(tRect(own)) : 0
  return Math.max(way(button.bounds, other.bounds), way(button.hitTestRegion, other.hitTestRegion))
}

function pushedClear(button: AddTopicButtonPlacement | null, other: ButtonArea | null): AddTopicButtonPlacement | null {
  if (!button) return null
  // One push moves both rectangles, so the pointer region stays centred on the drawn button.
  const push = vectorTowards(button.orientation, overlapOf(button, other))
  return { ...button, bounds: translate(button.bounds, push), hitTestRegion: translate(button.hitTestRegion, push) }
}

function vectorTowards(direction: LinearGrowthDirection, length: number): Vector {
  return transposerForSide(direction).rPoint({ x: length, y: 0 })
}

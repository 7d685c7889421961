/*
 * Works out the bounds of the covered branches, the brace beside them and the place of the summary
 * topic at its tip. The steps run in this order because each gets the results of the earlier ones
 * in its context. Sums that depend on the side are done in turned coordinates, where outwards is
 * to the right: the t functions of a transposer lead into them and the r functions back, so one
 * formula serves four sides. The parent's offsets, paddings and margins and the branch of the
 * summary topic must be ready beforehand.
 */
import { requireValue } from '../../basics/existence'
import { translationOf } from '../../basics/geometry/affineTransform'
import { type Insets, inset, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { transformPath } from '../../basics/geometry/path'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { boundsOfRects, leftOf, type Rect, rectOf, unionOfRects, zeroRect } from '../../basics/geometry/rect'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import { runExtensionChain } from '../extensions/extensionChain'
import type { LayoutFactors } from '../figures/branch'
import type {
  SummaryBodyContext,
  SummaryContentContext,
  SummaryContext,
  SummaryLineContext,
} from '../figures/elementContexts'
import type { SummaryBody, SummaryBodyShape, SummaryContent, SummaryLayout } from '../figures/summaryFigure'
import { transposerForSide } from '../queries/growthDirections'
import { drawByPattern } from '../style/patternDrawing'

// A summary is laid out after its parent topic, and relative to it.
//
//     ╭────────╮ ╮
//     │ child  │ │   ╭─────────────────╮
//     ╰────────╯ ├───┤  summary topic  │     The brace spans the covered branches; the summary topic
//     ╭────────╮ │   ╰─────────────────╯     attaches to its tip.
//     │ child  │ │
//     ╰────────╯ ╯

export function computeSummaryLayout(context: SummaryContext): SummaryLayout {
  const content = computeSummaryContent(context)
  const body = computeSummaryBody({ ...context, content })
  return { content, body, ...computeSummaryPlacement({ ...context, content, body }) }
}

/** On which side of its parent a child stands, and along which direction it follows its siblings. */
export function directionsOfChild(
  { passiveGrowthDirectionForChildTopicById, rangeGrowthDirectionForChildTopicById }: LayoutFactors,
  childId: string | undefined,
): Pick<SummaryContent, 'contentGrowthDirection' | 'rangeGrowthDirection'> {
  // A child without an entry counts as standing to the right of its parent, with its siblings
  // below each other.
  return {
    contentGrowthDirection: passiveGrowthDirectionForChildTopicById.get(childId ?? '') ?? 'right',
    rangeGrowthDirection: rangeGrowthDirectionForChildTopicById.get(childId ?? '') ?? 'down',
  }
}

function computeSummaryContent({ summaryFigure, parentTopicFigure, sheetFigure }: SummaryContext): SummaryContent {
  const parent = parentTopicFigure()
  // At least one visible child is expected: the directions come from the first one, and both
  // bounds at the end are required values.
  const covered = summaryFigure.viewAttributes.visibleChildrenTopics
  // The first child speaks for the whole range, so the covered children must stand on the same
  // side.
  const directions = directionsOfChild(parent.layoutFactors, covered[0])
  const side = transposerForSide(directions.contentGrowthDirection)
  const offsets = new Map<string, Point>()
  const paddings = new Map<string, Insets>()
  const bounds = new Map<string, Rect>()
  const spannedRects: Rect[] = []
  for (const id of covered) {
    const offset = parent.branch.offsetForChildTopicById.get(id) ?? zeroPoint
    const outerPaddings = parent.outerPaddingsForChildTopicById.get(id) ?? zeroInsets
    // The bounds of a branch are relative to its own topic; the offset brings them into the
    // coordinates of the parent.
    const rect = translate(sheetFigure.topicFigureByTopicId.get(id)?.branch.bounds ?? zeroRect, offset)
    offsets.set(id, offset)
    paddings.set(id, outerPaddings)
    bounds.set(id, rect)
    // The brace stands clear of the frames around the branches, but is no longer than the branches themselves.
    const across = { ...side.tInsets(outerPaddings), top: 0, bottom: 0 }
    // Inverted insets enlarge the rect. For a child on the right at x 100, 80 wide and with
    // paddings of 10, the span runs from 90 to 190, while its height stays the same.
    spannedRects.push(inset(rect, invertInsets(side.rInsets(across))))
  }
  return {
    ...directions,
    offsetForCoveredChildTopicById: offsets,
    outerPaddingsForCoveredChildTopicById: paddings,
    boundsForCoveredChildTopicById: bounds,
    boundsOfCoveredChildrenTopics: requireValue(boundsOfRects([...bounds.values()])),
    contentBounds: requireValue(boundsOfRects(spannedRects)),
  }
}

function computeSummaryBody(context: SummaryContentContext): SummaryBody {
  const { summaryTopicId, summaryFigure } = context
  const { bodyLineColor, bodyLineWidth } = summaryFigure.viewAttributes
  // The shape comes from the extensions. NO_SHAPE is the end of the chain and leaves a brace
  // without size at the parent's origin.
  const bodyShape = runExtensionChain(context, () => NO_SHAPE, context.extensions.summaryExtensions?.bodyShape)
  const bodyLine = bodyLineOf(context, bodyShape)
  const bodyLineView =
    bodyLine && shapeViewForLine(`summary-body-line:${summaryTopicId}`, bodyLine, bodyLineColor, bodyLineWidth)
  // The shape keeps its place without the margin, while the view is already shifted by it. Whoever
  // uses topicRefPoint must add the shift, as computeSummaryPlacement does.
  return {
    bodyShape,
    bodyLine,
    bodyLineView,
    bodyView: {
      id: `summary-body:${summaryTopicId}`,
      type: 'group',
      subviews: bodyLineView ? [bodyLineView] : [],
      ...translate(rectOf(bodyShape.bounds), marginShiftOf(context)),
    },
  }
}

const NO_SHAPE: SummaryBodyShape = {
  bounds: zeroRect,
  topicRefPoint: zeroPoint,
  path: [{ moveTo: zeroPoint }, { lineTo: zeroPoint }],
}

function bodyLineOf(
  context: SummaryContentContext,
  { bounds, path, fillPath }: SummaryBodyShape,
): SummaryBody['bodyLine'] {
  // The line is a subview of the body, whose view already stands at the bounds, so the path must
  // start from there. With bounds at 200, 40 a tip at 230, 60 becomes 30, 20; otherwise the offset
  // would count twice.
  const toBody = translationOf(-bounds.x, -bounds.y)
  const linePath = transformPath(path, toBody)
  // Without an extension the path is drawn as a plain stroke. The fill path is only passed along
  // in the context, for an extension to use.
  return drawByPattern<SummaryLineContext>(
    { ...context, linePath, fillPath: fillPath ? transformPath(fillPath, toBody) : null },
    { kind: 'stroke', path: linePath },
    context.extensions.summaryExtensions?.bodyLine,
  )
}

/** How far the summary is pushed outwards, to make room for summaries inside its range. */
function marginShiftOf({ summaryTopicId, content, parentTopicFigure }: SummaryContentContext): Point {
  const side = transposerForSide(content.contentGrowthDirection)
  // The parent keeps this margin under the id of the summary topic, in the same map as those of
  // its children; no entry means no shift.
  const margins = parentTopicFigure().marginsForChildTopicById.get(summaryTopicId) ?? zeroInsets
  // In turned coordinates the left margin is the one facing the children. A margin of 24 there
  // moves a summary on the right by 24 and one on the left by -24; margins along the range have no
  // effect here.
  return side.rPoint({ x: side.tInsets(margins).left, y: 0 })
}

function computeSummaryPlacement(context: SummaryBodyContext): Pick<SummaryLayout, 'summaryTopicOffset' | 'bounds'> {
  const { content, body } = context
  const { branch, node } = context.summaryTopicFigure()
  const side = transposerForSide(content.contentGrowthDirection)
  const tip = side.tPoint(body.bodyShape.topicRefPoint)
  // The node may sit anywhere in its branch, so its middle is measured separately from the
  // branch's edge. With the tip at 130, 20, a branch starting at -5 and a node from 0 to 40, the
  // offset is 135, 0.
  const nodeRect = side.tRect(rectOf(node.nodeView))
  // The branch begins at the tip of the brace, with the middle of its node level with it.
  const offset = side.rPoint({
    x: tip.x - leftOf(side.tRect(branch.bounds)),
    y: tip.y - nodeRect.y - nodeRect.height / 2,
  })
  // The tip does not contain the margin yet, so the topic gets the same shift as the body view and
  // stays attached to the brace.
  const summaryTopicOffset = translate(offset, marginShiftOf(context))
  // The bounds take in the content, the shifted brace and the whole branch of the summary topic,
  // not just its node.
  return {
    summaryTopicOffset,
    bounds: unionOfRects(
      unionOfRects(content.contentBounds, rectOf(body.bodyView)),
      translate(branch.bounds, summaryTopicOffset),
    ),
  }
}

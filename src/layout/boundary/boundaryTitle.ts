/*
 * Lays out the title of a boundary as a group of a filled tab and the text on it. The body's
 * width, less an indent on both sides, limits the text; the measured text then sets the size of
 * the tab, and the tab's size sets its path and position. While the content is not valid, the
 * width is estimated from the covered topics instead, and the tab gets no background.
 */
import { clockwiseQuarterOvalTo, type Path } from '../../basics/geometry/path'
import { translate } from '../../basics/geometry/point'
import { boundsOfRects, leftOf, rightOf, topLeftOf } from '../../basics/geometry/rect'
import { type Size, zeroSize } from '../../basics/geometry/size'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import type { BoundaryContent, BoundaryTitle } from '../figures/boundaryFigure'
import type { BoundaryBodyContext } from '../figures/elementContexts'
import type { TopicFigure } from '../figures/topicFigure'
import { drawByPattern } from '../style/patternDrawing'
import { titleTextViewOf } from '../style/text/titleStyle'
import {
  maxTabTextWidth,
  measureTabText,
  TAB_CORNER_RADIUS,
  TAB_PADDINGS,
  type TabOptions,
  tabSizeFor,
} from './titleTab'

/** From the sides of the body, beside its border. */
const TAB_INDENT = 15
/** Room to click on where a title can be added. */
const LEAST_WIDTH_WITHOUT_TITLE = 48

/** The title on its tab, which stands on the top edge of the body. Editing lays out the typed title with it, too. */
export function boundaryTitleLayout(
  context: BoundaryBodyContext,
  { minimumTextSize = zeroSize }: TabOptions = {},
): BoundaryTitle {
  const { boundaryId, boundaryFigure, content, body, instruments, extensions } = context
  const { viewAttributes } = boundaryFigure
  const { bodyBorderLineColor, bodyBorderLineWidth, prefersHiddenTitle } = viewAttributes
  // A thicker border moves the tab further in, on both sides: with a line width of 1 the indent is
  // 16, so a body 200 wide leaves 168 for the tab and 148 for its text.
  const indent = TAB_INDENT + bodyBorderLineWidth
  const titleBottomLeft = translate(topLeftOf(body.bodyView), indent)

  const bodyWidth = bodyWidthOf(context)
  const titleMaxWidth = bodyWidth === null ? 0 : maxTabTextWidth(bodyWidth - 2 * indent, minimumTextSize)
  const titleTextView = titleTextViewOf(`boundary-title-text:${boundaryId}`, viewAttributes, titleMaxWidth)
  const measuredTitleTextView = measureTabText(titleTextView, minimumTextSize, instruments)
  const { width, height } = measuredTitleTextView
  // Only a hidden title is widened, and never beyond the room for it: an empty text with a limit
  // of 148 gets 48, which makes a tab of 68 with its paddings, but with a limit of 30 it gets 30.
  const tabSize = tabSizeFor({
    width: prefersHiddenTitle ? Math.min(titleMaxWidth, Math.max(width, LEAST_WIDTH_WITHOUT_TITLE)) : width,
    height,
  })

  const path = tabPathFor(tabSize)
  const titleBackground = content.isContentValid
    ? drawByPattern(
        { ...context, titleBackgroundPath: path },
        { kind: 'fill', path },
        extensions.boundaryExtensions?.titleBackground,
      )
    : null
  const titleBackgroundView =
    titleBackground &&
    shapeViewForLine(`boundary-title-background:${boundaryId}`, titleBackground, bodyBorderLineColor, 0)
  // Relative to the group, whose top lies one tab height above titleBottomLeft. A title with more
  // lines therefore grows upwards, and its tab keeps its foot in place.
  const placedTextView = { ...measuredTitleTextView, x: TAB_PADDINGS.left, y: TAB_PADDINGS.top }
  return {
    titleMaxWidth,
    titleTextView,
    titleBottomLeft,
    measuredTitleTextView,
    titlePaddings: TAB_PADDINGS,
    titleBackground,
    titleBackgroundView,
    titleView: {
      id: `boundary-title:${boundaryId}`,
      type: 'group',
      subviews: titleBackgroundView ? [titleBackgroundView, placedTextView] : [placedTextView],
      x: titleBottomLeft.x,
      y: titleBottomLeft.y - tabSize.height,
      ...tabSize,
      opacity: prefersHiddenTitle ? 0 : 1,
    },
  }
}

/** Before the covered topics have a place, their sizes tell how wide the body will be. Null where no room is asked for. */
function bodyWidthOf({ boundaryFigure, content, body, sheetFigure }: BoundaryBodyContext): number | null {
  const { rangeType } = boundaryFigure.modelAttributes
  const { visibleChildrenTopics, prefersHiddenTitle } = boundaryFigure.viewAttributes
  // The order matters: a valid body has its real width even for a hidden title or a range of
  // "parent", for which there is no estimate otherwise.
  if (content.isContentValid) return body.bodyView.width
  if (prefersHiddenTitle || rangeType === 'parent') return null
  const children = visibleChildrenTopics.flatMap(id => sheetFigure.topicFigureByTopicId.get(id) ?? [])
  return expectedWidthOf(children, content) + body.bodyView.width
}

/** Topics stand side by side, or one below the other with their nodes lined up. */
function expectedWidthOf(
  children: readonly TopicFigure[],
  { contentGrowthDirection, rangeGrowthDirection }: BoundaryContent,
): number {
  if (rangeGrowthDirection === 'left' || rangeGrowthDirection === 'right') {
    return children.reduce((width, { branch }) => width + branch.bounds.width, 0)
  }
  // Each branch is shifted so that its node's near edge lies at 0, because branches can reach past
  // their nodes on either side. One from -20 to 80 and one from 0 to 120 need 140, more than the
  // wider of the two.
  const nearEdgeOf = contentGrowthDirection === 'left' ? rightOf : leftOf
  const linedUp = children.map(({ node, branch }) => translate(branch.bounds, { x: -nearEdgeOf(node.nodeView), y: 0 }))
  return boundsOfRects(linedUp)?.width ?? 0
}

/** Rounded at the top. */
function tabPathFor({ width, height: bottom }: Size): Path {
  const radius = TAB_CORNER_RADIUS
  // Runs clockwise from the bottom left. The paddings alone make a tab 20 wide and 8 high, so both
  // corners of radius 5 fit even without any text.
  return [
    { moveTo: { x: 0, y: bottom } },
    { lineTo: { x: 0, y: radius } },
    ...clockwiseQuarterOvalTo({ x: radius, y: 0 }, radius, -radius),
    { lineTo: { x: width - radius, y: 0 } },
    ...clockwiseQuarterOvalTo({ x: width, y: radius }, radius, radius),
    { lineTo: { x: width, y: bottom } },
    'close',
  ]
}

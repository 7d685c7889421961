/*
 * Lays out a zone's title: the text is measured within the width the body allows, a rounded tab is
 * sized to it, and both are grouped above the body. The body has to be laid out first, because its
 * content width limits the text and its view's position anchors the tab. The measured text is also
 * returned by itself, without the tab's paddings applied.
 */
import { pathForRoundedRect } from '../../basics/geometry/path'
import { zeroSize } from '../../basics/geometry/size'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import {
  maxTabTextWidth,
  measureTabText,
  TAB_CORNER_RADIUS,
  TAB_PADDINGS,
  type TabOptions,
  tabSizeFor,
} from '../boundary/titleTab'
import type { ZoneContext } from '../figures/elementContexts'
import type { ZoneNodeContent } from '../figures/zoneFigure'
import { sizedRectAtOrigin } from '../queries/figureBounds'
import { drawByPattern } from '../style/patternDrawing'
import { titleTextViewOf } from '../style/text/titleStyle'

/** Between a zone's body and what stands outside of its corner. */
export const GAP_BESIDE_BODY = 8

export interface ZoneTitleContext extends ZoneContext {
  readonly bodyContent: Pick<ZoneNodeContent, 'contentMetrics' | 'bodyView'>
}

/** The title on its tab above the body's top left corner. Editing lays out the typed title with it, too. */
export function zoneTitleLayout(
  context: ZoneTitleContext,
  { minimumTextSize = zeroSize }: TabOptions = {},
): Pick<ZoneNodeContent, 'measuredTitleTextView' | 'titleView'> {
  const { zoneId, zoneFigure, bodyContent, instruments, extensions } = context
  const { viewAttributes, modelAttributes } = zoneFigure
  const { nodeBorderLineWidth: borderWidth, nodeBorderLineColor, prefersHiddenTitleBackground } = viewAttributes
  const contentWidth = bodyContent.contentMetrics.width
  // A body without width leaves no room for text, and skipping the subtraction keeps the border
  // from making the width negative.
  const maxWidth = contentWidth > 0 ? maxTabTextWidth(contentWidth - borderWidth, minimumTextSize) : 0
  const titleTextView = titleTextViewOf(`zone-title-text:${zoneId}`, viewAttributes, maxWidth)
  const measuredTitleTextView = measureTabText(titleTextView, minimumTextSize, instruments)

  const tabSize = tabSizeFor(measuredTitleTextView)
  const path = pathForRoundedRect(sizedRectAtOrigin(tabSize), TAB_CORNER_RADIUS)
  // The path goes into the context too, so that an extension's title background can draw from it.
  const background = drawByPattern(
    { ...context, titleBackgroundPath: path },
    { kind: 'fill', path },
    extensions.zoneExtensions?.titleBackground,
  )
  // Without a drawn background the title is the text alone. A hidden one stays in the tree at
  // opacity 0.
  const backgroundView = background && {
    ...shapeViewForLine(`zone-title-background:${zoneId}`, background, nodeBorderLineColor, 0),
    opacity: prefersHiddenTitleBackground ? 0 : 1,
  }

  // These coordinates are relative to the title group, whose own position is set below.
  const placedTextView = { ...measuredTitleTextView, x: TAB_PADDINGS.left, y: TAB_PADDINGS.top }
  const { x, y } = bodyContent.bodyView
  // The tab clears the border's outer half and the gap. With the body at y 100, a border of 2 and
  // a tab 24 high, y is 100 - 24 - 1 - 8 = 67, so the tab ends at 91, 8 above the border's edge at
  // 99.
  return {
    measuredTitleTextView,
    titleView: {
      id: `zone-title:${zoneId}`,
      type: 'group',
      subviews: backgroundView ? [backgroundView, placedTextView] : [placedTextView],
      x: x + borderWidth / 2,
      y: y - tabSize.height - borderWidth / 2 - GAP_BESIDE_BODY,
      ...tabSize,
      // A folded zone is nothing but its title.
      opacity: viewAttributes.transformedTitleText !== '' || modelAttributes.folded === true ? 1 : 0,
    },
  }
}

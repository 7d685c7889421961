/*
 * Builds the legend as one group of background, title, separator and content. Sizing takes two
 * passes: title and separator are laid out at their own widths, the widest of them and the content
 * sets the inner width, and both are then laid out again to fill it. After that the parts are
 * stacked, each starting where the one above ends, and the background takes the total size.
 */
import { pathForRoundedRect } from '../../basics/geometry/path'
import { translate } from '../../basics/geometry/point'
import { expandSize, type Size } from '../../basics/geometry/size'
import type { ShapeView, TextView } from '../../toolkit/view/viewRecord'
import type { LegendFigure, LegendTitle, LegendViewAttributes } from '../figures/legendFigure'
import type { RunContext } from '../figures/runContext'
import type { PlacedGroupView } from '../figures/topicNode'
import { sizedRectAtOrigin } from '../queries/figureBounds'
import { computeLegendViewAttributes } from './legendAttributes'
import { layoutLegendContent, measured } from './legendContent'

/** The box that explains the markers of the sheet; null while it is hidden. */
export function makeLegendFigure(context: RunContext): LegendFigure | null {
  // Leaving here spares a hidden legend all measuring.
  if (!context.sheetFigure.viewAttributes.isLegendVisible) return null
  const viewAttributes = computeLegendViewAttributes(context)
  const content = layoutLegendContent(context, viewAttributes)
  // A title of 42, a separator of 10 and a content of 228 give an inner width of 228.
  const innerWidth = Math.max(
    layoutLegendTitle(context, viewAttributes).titleView.width,
    content.contentView.width,
    layoutLegendSeparator(viewAttributes).width,
  )
  // The content is not laid out again: it keeps its own width and starts at the left padding, even
  // under a wider title.
  const title = layoutLegendTitle(context, viewAttributes, { preferredWidth: innerWidth })
  const separatorView = layoutLegendSeparator(viewAttributes, { preferredWidth: innerWidth })

  const { paddings, position } = viewAttributes
  // Each y builds on the part before, so the order of these three counts: with a padding of 10, a
  // title of 14 and a separator of 21 they start at 10, 24 and 45.
  const titleView = translate(title.titleView, paddings.left, paddings.top)
  const separator = translate(separatorView, paddings.left, titleView.y + titleView.height)
  const contentView = translate(content.contentView, paddings.left, separator.y + separator.height)
  const size: Size = {
    width: paddings.left + innerWidth + paddings.right,
    height: contentView.y + contentView.height + paddings.bottom,
  }
  // It needs the final size, so it is made last, yet it comes first among the subviews to lie
  // beneath the others.
  const backgroundView = backgroundViewOf(size, viewAttributes)
  return {
    viewAttributes,
    content,
    title,
    separatorView,
    backgroundView,
    legendView: {
      id: 'legend',
      type: 'group',
      subviews: [backgroundView, titleView, separator, contentView],
      x: position.x,
      y: position.y,
      ...size,
    },
  }
}

interface WidthOptions {
  /** The width to fill; without one, or with 0, the view is as wide as it needs to be. */
  readonly preferredWidth?: number
}

/**
 * A preferred width includes the title's paddings, which are taken off again for the text; the
 * text keeps a width of at least 1 when the paddings use up everything.
 */
export function layoutLegendTitle(
  context: Pick<RunContext, 'instruments'>,
  attributes: LegendViewAttributes,
  { preferredWidth = 0 }: WidthOptions = {},
): LegendTitle {
  const { titlePaddings } = attributes
  const titleTextView: TextView = {
    id: 'legend-title-text',
    type: 'text',
    content: [{ text: attributes.titleText }],
    fontFamily: attributes.titleTextFontFamily,
    fontSize: attributes.titleTextFontSize,
    fontItalic: attributes.titleTextFontItalic,
    fontWeight: attributes.titleTextFontWeight,
    textAlignment: attributes.titleTextAlignment,
    textColor: attributes.titleTextColor,
  }
  const { width, height } = measured(context, titleTextView)
  // The height is that of the free measurement in both cases. This fits as long as the preferred
  // width is no smaller than the title's own, which holds for the inner width, a maximum that
  // includes it.
  const measuredTitleTextView = {
    ...titleTextView,
    width: preferredWidth > 0 ? Math.max(1, preferredWidth - titlePaddings.left - titlePaddings.right) : width,
    height,
  }
  return {
    titleTextView,
    measuredTitleTextView,
    titleView: {
      id: 'legend-title',
      type: 'group',
      subviews: [{ ...measuredTitleTextView, x: titlePaddings.left, y: titlePaddings.top }],
      ...sizedRectAtOrigin(expandSize(measuredTitleTextView, titlePaddings)),
    },
  }
}

/**
 * A line has no natural length, so this one stands in when there is no width to fill; it keeps the
 * separator from widening a legend whose title or content is longer.
 */
const SHORTEST_SEPARATOR = 10

export function layoutLegendSeparator(
  { separatorPaddings, separatorLineWidth, separatorLineColor }: LegendViewAttributes,
  { preferredWidth = 0 }: WidthOptions = {},
): PlacedGroupView {
  const { left, top, right, bottom } = separatorPaddings
  const length = preferredWidth > 0 ? Math.max(1, preferredWidth - left - right) : SHORTEST_SEPARATOR
  const line: ShapeView = {
    id: 'legend-separator-line',
    type: 'shape',
    path: [{ moveTo: { x: 0, y: 0 } }, { lineTo: { x: length, y: 0 } }],
    strokeColor: separatorLineColor,
    lineWidth: separatorLineWidth,
    x: left,
    y: top,
  }
  // The height counts the line's width as well as the paddings: 10 + 1 + 10 = 21.
  return {
    id: 'legend-separator',
    type: 'group',
    subviews: [line],
    x: 0,
    y: 0,
    width: left + length + right,
    height: top + separatorLineWidth + bottom,
  }
}

/**
 * The path starts at the origin, so the view needs no x or y of its own to cover the legend's
 * group.
 */
function backgroundViewOf(size: Size, attributes: LegendViewAttributes): ShapeView {
  return {
    id: 'legend-background',
    type: 'shape',
    path: pathForRoundedRect(sizedRectAtOrigin(size), attributes.borderCornerWidth),
    fillColor: attributes.backgroundColor,
    strokeColor: attributes.borderLineColor,
    lineWidth: attributes.borderLineWidth,
  }
}

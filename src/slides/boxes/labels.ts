/*
 * Makes the labels of a topic and arranges them in rows. Each label is a group of a capsule
 * outline and a text centred in it, cut short if it doesn't fit on one line. The finished labels
 * are then passed to the list, which relies on their sizes and wraps them at its own width.
 */
import type { Size } from '../../basics/geometry/size'
import type { GroupBox, TextAlignment } from '../records/box'
import { labelBorderBoxId, labelBoxId, labelListBoxId, labelTextBoxId } from '../records/boxIds'
import { pathData } from '../text/svgMarkup'
import { longestPassingCut } from '../text/textFitting'
import { measureTextBox } from '../text/textMeasurer'
import { centerIn, makeGroupBox, makeShapeBox, makeTextBox, withMeasurement } from './boxMakers'
import { flowAlignmentOf, flowBoxes } from './flow'
import type { LayoutContext } from './layoutContext'

/** One line of text in a capsule that is at most `maxWidth` wide. */
export function layoutLabel(
  context: LayoutContext,
  topicId: string,
  label: string,
  index: number,
  maxWidth: number,
): GroupBox {
  const { metrics, measurer } = context
  const paddings = 2 * metrics.hPaddingSmall
  const innerWidth = maxWidth - paddings
  const showing = (text: string) => {
    const fontSize = metrics.topicSlideLabelFontSize
    const id = labelTextBoxId(topicId, index)
    const box = makeTextBox(context, { id, roles: ['label'], text, fontSize, overflowWrap: 'normal' })
    return { box, ...measureTextBox(measurer, box, { maxWidth: innerWidth }) }
  }
  // Both tests are needed: text that wraps stays within the width but has more lines, while a
  // single long word isn't broken and overflows on one line.
  const fits = ({ width, lineCount }: ReturnType<typeof showing>) => width <= innerWidth && lineCount <= 1
  const whole = showing(label)
  const shown = fits(whole) ? whole : longestPassingCut(label, showing, fits)

  // With a maxWidth of 200, paddings of 20 and a minimum of 40, a text 130 wide gives a label of
  // 150 and one 12 wide gives 40. The minimum is applied last, so it wins over maxWidth.
  const width = Math.max(metrics.topicSlideLabelMinWidth, Math.min(maxWidth, shown.width + paddings))
  const bounds = { width, height: shown.lineHeight }
  // The border is styled before its path is drawn, because the path depends on the line width that
  // the theme may set; 1 stands in if there is none.
  const border = makeShapeBox(context, { id: labelBorderBoxId(topicId, index), roles: ['labelBorder'], bounds })
  return makeGroupBox(context, {
    id: labelBoxId(topicId, index),
    bounds,
    children: [
      { ...border, shapePath: pillPath(bounds, border.lineWidth ?? 1) },
      centerIn(withMeasurement(shown.box, shown), bounds),
    ],
    overflow: 'visible',
  })
}

/** A capsule whose stroke stays inside the size. */
export function pillPath({ width, height }: Size, lineWidth: number): string {
  // For 100 by 30 with a line width of 2, the radius is 14 and the straight part 70. The path
  // spans 1 to 99 and 1 to 29, so the stroke just reaches the edges. A width below the height
  // leaves no straight part, just a circle as wide as the height.
  const r = (height - lineWidth) / 2
  const straight = Math.max(0, width - height)
  const turn = (dx: number, dy: number) => pathData`a${r} ${r} 0 0 1 ${dx} ${dy}`
  return [
    pathData`M${height / 2} ${lineWidth / 2}h${straight}`,
    `${turn(r, r)}v0${turn(-r, r)}`,
    pathData`h${-straight}`,
    `${turn(-r, -r)}v0${turn(r, -r)}z`,
  ].join('')
}

/** Labels in rows that wrap. */
export function layoutLabelList(
  context: LayoutContext,
  topicId: string,
  labels: readonly GroupBox[],
  { maxWidth, alignment }: { readonly maxWidth: number; readonly alignment: TextAlignment },
): GroupBox {
  // The list is only as wide as its longest row, and the alignment works within that, not within
  // maxWidth. With rows of 178 and 60, trailing shifts the second by 118. No labels give a group
  // of size zero.
  const { boxes, ...bounds } = flowBoxes(labels, {
    wrap: 'wrap',
    maxWidth,
    spacings: labels.map(() => context.metrics.topicSlideLabelSpacing),
    lineSpacing: context.metrics.topicSlideLabelLineSpacing,
    justifyContent: flowAlignmentOf(alignment),
  })
  return makeGroupBox(context, { id: labelListBoxId(topicId), bounds, children: boxes, overflow: 'visible' })
}

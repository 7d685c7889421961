/*
 * Mixes the fills of columns and notes and picks the text color of notes. Whether the sheet counts
 * as dark, judged by the lightness of its blended fill, decides how strong a column's tint is and
 * whether a note may take a fixed fill from the table. Tints start from the topic's line color,
 * while blendedNoteFill and noteTextColor work on fills that the computed style already holds.
 */
import type { ContextWithRecord } from '../../layout/figures/runContext'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicComputedStyle } from '../../layout/figures/topicFigure'
import {
  blendColors,
  hexStringToRgbObject,
  hexToHsl,
  pickReadableTextColor,
  rgbaToHex8,
} from '../../toolkit/color/colorMath'

type StyleContext = ContextWithRecord<TopicContext, 'computedStyle', TopicComputedStyle>

/** The notes of the usual line colors would glare on a dark sheet. */
const DARK_NOTE_FILLS: ReadonlyMap<string, string> = new Map([
  ['#F9423A', '#C45C57'],
  ['#F6A04D', '#C59363ED'],
  ['#F3D321', '#A89D60'],
  ['#00BC7B', '#429478'],
  ['#486AFF', '#5866A6'],
  ['#4D49BE', '#595888'],
])

/** A trace of the column's line color on the sheet. */
export function blendedColumnFill(context: StyleContext): string {
  const { blendedFillColor } = context.sheetFigure.computedStyle
  return tinted(context.computedStyle.lineColor, isSheetDark(context) ? 0.08 : 0.05, blendedFillColor)
}

export function noteFill(context: StyleContext): string {
  const { lineColor, backdropColor } = context.computedStyle
  // The keys of the table are in upper case, so '#f9423a' is found as well. A line color that is
  // not in it gets the 25 percent tint even on a dark sheet.
  const fillOnDark = isSheetDark(context) ? DARK_NOTE_FILLS.get(lineColor.toUpperCase()) : undefined
  return fillOnDark ?? tinted(lineColor, 0.25, backdropColor)
}

export function blendedNoteFill({ computedStyle, sheetFigure }: StyleContext): string {
  const { blendedFillColor } = sheetFigure.computedStyle
  const blended = blendColors(computedStyle.fillColor, blendedFillColor)
  return blended ? rgbaToHex8(blended) : blendedFillColor
}

export function noteTextColor({ computedStyle }: StyleContext): string {
  return pickReadableTextColor(computedStyle.blendedFillColor, ['#000000', '#FFFFFF'])
}

function isSheetDark({ sheetFigure }: StyleContext): boolean {
  // A lightness of exactly 50 still counts as light.
  return hexToHsl(sheetFigure.computedStyle.blendedFillColor).l < 50
}

function tinted(color: string, alpha: number, background: string): string {
  // The alpha given here replaces one that the color itself may carry.
  const blended = blendColors({ ...hexStringToRgbObject(color), a: alpha }, background)
  return blended ? rgbaToHex8(blended) : background
}

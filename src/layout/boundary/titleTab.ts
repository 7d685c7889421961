import { blendColors, rgbaToHex8 } from '../../toolkit/color/colorMath'
import type { Rgba } from '../../toolkit/color/rgba'
import type { Insets } from '../../toolkit/geometry/insets'
import { type Size, zeroSize } from '../../toolkit/geometry/size'
import { ensureVisibleTextContent } from '../../toolkit/text/textSpan'
import type { LineDrawing, ShapeView, TextView } from '../../toolkit/view/viewRecord'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import type { LayoutInstruments } from '../engine/instruments'
import type { SheetFigureView } from '../figures/sheetFigure'

// The title of a boundary or a zone stands on a tab above the frame, which is filled in the color of the frame's line.

export const TAB_PADDINGS: Insets = { left: 10, top: 5, right: 10, bottom: 3 }
export const TAB_CORNER_RADIUS = 5

export interface TabOptions {
  /** The text takes at least so much room, so that a tab does not shrink while its title is typed. */
  readonly minimumTextSize?: Size
}

export function measureTabText(
  view: TextView,
  minimumSize: Size,
  { measureText }: Pick<LayoutInstruments, 'measureText'>,
): TextView & Size {
  const { width, height } = measureText(ensureVisibleTextContent(view))
  return { ...view, width: Math.max(width, minimumSize.width), height: Math.max(height, minimumSize.height) }
}

/**
 * Where the text of a tab wraps, on a frame with so much room for the tab. On a narrow frame the tab reaches beyond the
 * room, so that no word is torn apart.
 */
export function maxTabTextWidth(
  unboundedText: TextView,
  roomForTab: number,
  minimumSize: Size,
  instruments: Pick<LayoutInstruments, 'measureText'>,
): number {
  const { left, right } = TAB_PADDINGS
  return Math.max(1, minimumSize.width, roomForTab - left - right, widthOfLongestWord(unboundedText, instruments))
}

/** Longer words are broken, such as addresses and sentences in scripts without blanks. */
const LONGEST_UNBROKEN_WORD = 200

function widthOfLongestWord(view: TextView, { measureText }: Pick<LayoutInstruments, 'measureText'>): number {
  // A blank keeps its place at the end of a line: without room for it, it would begin the next one.
  const content = view.content.map(span => ({ ...span, text: span.text.replace(/\s+/g, '$&\n') }))
  return Math.min(measureText({ ...view, content }, zeroSize).width, LONGEST_UNBROKEN_WORD)
}

export function tabSizeFor({ width, height }: Size): Size {
  const { left, top, right, bottom } = TAB_PADDINGS
  return { width: left + width + right, height: top + height + bottom }
}

/** In the color of the frame's line, but opaque: the lines to the topics in the frame must not show through the title. */
export function tabBackgroundView(
  id: string,
  drawing: LineDrawing,
  lineColor: Rgba,
  { viewAttributes }: Pick<SheetFigureView, 'viewAttributes'>,
): ShapeView {
  return shapeViewForLine(id, drawing, blendColors(lineColor, viewAttributes.mapBlendedBackgroundColor), 0)
}

/** A tab is filled in the manner in which the line of its frame is drawn. */
export function tabFillPatternFor(linePattern: string): string {
  if (linePattern === 'none') return 'none'
  return linePattern === 'handdrawn-solid' || linePattern === 'handdrawn-dash' ? 'solid-hand-drawn' : 'solid'
}

/** What lies behind the text of a tab: the frame's line color as it looks over the background. */
export function blendedLineColorOf(lineColor: string, linePattern: string, background: string): string {
  const blended = blendColors(linePattern === 'none' ? null : lineColor, background)
  return blended ? rgbaToHex8(blended) : background
}

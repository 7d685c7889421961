import type { Insets } from '../../basics/geometry/insets'
import type { Size } from '../../basics/geometry/size'
import { blendColors, rgbaToHex8 } from '../../toolkit/color/colorMath'
import { ensureVisibleTextContent } from '../../toolkit/text/textSpan'
import type { TextView } from '../../toolkit/view/viewRecord'
import type { LayoutInstruments } from '../engine/instruments'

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

/** Where the text of a tab wraps, on a frame with so much room for the tab. */
export function maxTabTextWidth(roomForTab: number, minimumSize: Size): number {
  return Math.max(1, minimumSize.width, roomForTab - TAB_PADDINGS.left - TAB_PADDINGS.right)
}

export function tabSizeFor({ width, height }: Size): Size {
  const { left, top, right, bottom } = TAB_PADDINGS
  return { width: left + width + right, height: top + height + bottom }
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

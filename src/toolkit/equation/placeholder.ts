/*
 * Builds the views shown in place of an equation that cannot be typeset: a group with a red
 * rectangle and white text on it. The text is translated first, then measured, and the box is
 * sized from the result, so it fits the message in each language. Translation and measuring come
 * from the caller, which lets tests pass in fixed sizes.
 */
import { pathForRect } from '../../basics/geometry/path'
import type { Size } from '../../basics/geometry/size'
import { rgba, white } from '../color/rgba'
import { FONT_FALLBACK_FAMILIES } from '../svg/fontFaces'
import type { SyncTextMeasurer } from '../svg/textMeasurer'
import type { GroupView, TextView } from '../view/viewRecord'

const insetX = 5
const insetY = 2

/** What stands in for an equation that cannot be typeset: a red box that says so in the user's language. */
export function makeEquationFallbackPlaceholderView(
  id: string,
  fontSize: number,
  translate: (text: string) => string,
  measureText: SyncTextMeasurer,
): GroupView & Size {
  const text: TextView = {
    id: `text-of:${id}`,
    type: 'text',
    content: [{ text: translate('Invalid Equation') }],
    fontFamily: FONT_FALLBACK_FAMILIES,
    fontSize,
    textColor: white(),
  }
  // The measurer needs the finished text record, since the size depends on the translated words
  // and the font; position and size are added to a copy below.
  const textSize = measureText(text)
  const width = textSize.width + 2 * insetX
  const height = textSize.height + 2 * insetY
  return {
    id,
    type: 'group',
    width,
    height,
    subviews: [
      {
        id: `background-of:${id}`,
        type: 'shape',
        path: pathForRect({ x: 0, y: 0, width, height }),
        fillColor: rgba(248, 20, 0),
        strokeColor: null,
        lineWidth: 0,
      },
      { ...text, x: insetX, y: insetY, width: textSize.width, height: textSize.height },
    ],
  }
}

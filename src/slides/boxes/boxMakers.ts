import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { cssPx } from '../../toolkit/svg/cssText'
import type { Box, BoxContentType, BoxOfType, GroupBox, ShapeBox, TextBox } from '../records/box'
import { zeroBounds } from '../records/boxTree'
import { isPortrait } from '../records/slideGeometry'
import { lineHeightForFontSize } from '../text/textFitting'
import { type HtmlMeasurement, measureTextBox } from '../text/textMeasurer'
import type { LayoutTraits } from '../themes/slideStyles'
import type { LayoutContext } from './layoutContext'

// Boxes come styled by the theme. One that is given only a size lies at the origin until it is moved.

type Fields<Type extends BoxContentType> = Omit<BoxOfType<Type>, 'contentType' | 'roles' | 'bounds' | 'absBounds'> & {
  readonly roles?: Box['roles']
  readonly bounds: Size | Rect
}

function frameOf({ roles = [], bounds }: Pick<Fields<'shape'>, 'roles' | 'bounds'>) {
  return { roles, bounds: { x: 0, y: 0, ...bounds }, absBounds: zeroBounds() }
}

export function makeShapeBox(context: LayoutContext, fields: Fields<'shape'>): ShapeBox {
  return context.styled({ contentType: 'shape', ...fields, ...frameOf(fields) })
}

export function makeImageBox(context: LayoutContext, fields: Fields<'image'>): BoxOfType<'image'> {
  return context.styled({ contentType: 'image', ...fields, ...frameOf(fields) })
}

/** In the slide's foreground colour. */
export function makeIconBox(context: LayoutContext, fields: Fields<'svg-template'>): BoxOfType<'svg-template'> {
  const fillColor = context.slide.foregroundColor
  return context.styled({ contentType: 'svg-template', fillColor, ...fields, ...frameOf(fields) })
}

export type GroupFields = Omit<Fields<'group'>, 'contentWidth' | 'contentHeight'> &
  Partial<Pick<GroupBox, 'contentWidth' | 'contentHeight'>>

/** Its content is as large as its bounds unless it says otherwise. */
export function makeGroupBox(context: LayoutContext, fields: GroupFields): GroupBox {
  const { contentWidth = fields.bounds.width, contentHeight = fields.bounds.height } = fields
  return context.styled({ contentType: 'group', ...fields, contentWidth, contentHeight, ...frameOf(fields) })
}

export type TextFields = Omit<Fields<'text'>, 'bounds' | 'fontSize'> & { readonly fontSize: number }

/** Without a size until it is measured. Its line height goes with its font size unless it has its own. */
export function makeTextBox(context: LayoutContext, fields: TextFields, traits?: LayoutTraits): TextBox {
  const { fontSize, roles, lineHeight = lineHeightForFontSize(fontSize) } = fields
  const frame = frameOf({ roles, bounds: zeroBounds() })
  return context.styled({ contentType: 'text', ...fields, fontSize: cssPx(fontSize), lineHeight, ...frame }, traits)
}

export function withMeasurement(box: TextBox, { width, height, lineCount }: HtmlMeasurement): TextBox {
  return { ...box, bounds: { ...box.bounds, width, height }, lineCount }
}

export function measuredTextBox({ measurer }: LayoutContext, box: TextBox, maxWidth: number): TextBox {
  return withMeasurement(box, measureTextBox(measurer, box, { maxWidth }))
}

export function moveTo<Moved extends Box>(box: Moved, x: number, y: number): Moved {
  return { ...box, bounds: { ...box.bounds, x, y } }
}

/** At x, and halfway down the area. */
export function centerVertically<Moved extends Box>(box: Moved, x: number, area: Size): Moved {
  return moveTo(box, x, (area.height - box.bounds.height) / 2)
}

export function centerIn<Moved extends Box>(box: Moved, area: Size): Moved {
  return centerVertically(box, (area.width - box.bounds.width) / 2, area)
}

/** How a group that scrolls down fades out at its edges. */
export function scrollFaderOf({ slide }: LayoutContext, scrollFaderSize: number | undefined) {
  return { scrollFaderSize, bottomScrollFaderOffset: bottomScrollFaderOffset(slide, scrollFaderSize) }
}

/** On a portrait slide content has faded out before it reaches the watermark. */
export function bottomScrollFaderOffset(slide: Size, faderSize = 0): number {
  return isPortrait(slide) ? 0.474 * faderSize : 0
}

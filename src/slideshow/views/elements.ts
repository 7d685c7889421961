/*
 * Helpers that make HTML and SVG elements and write their inline styles. The two makers create an
 * element, apply its styles or attributes and then append the children. Styles are named in camel
 * case for setStyles, which assigns properties, and with dashes where setProperty is called.
 */
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { cssPx } from '../../toolkit/svg/cssText'
import { SVGNamespace } from '../../toolkit/svg/elements'

export type Styles = Partial<CSSStyleDeclaration>

export function makeElement<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  styles: Styles = {},
  ...children: readonly (Node | string)[]
): HTMLElementTagNameMap[Name] {
  const element = document.createElement(name)
  setStyles(element, styles)
  element.append(...children)
  return element
}

export function makeSvgElement<Name extends keyof SVGElementTagNameMap>(
  name: Name,
  attributes: Attributes = {},
  ...children: readonly Node[]
): SVGElementTagNameMap[Name] {
  // Without the namespace the browser would make an unknown HTML element, which draws nothing.
  const element = document.createElementNS(SVGNamespace, name)
  setAttributes(element, attributes)
  element.append(...children)
  return element
}

/** The empty text clears a style. */
export function setStyles(element: ElementCSSInlineStyle, styles: Styles): void {
  // Only the properties named are touched. An undefined value does not clear one: as a width, for
  // example, it becomes an invalid text and the old width stays.
  Object.assign(element.style, styles)
}

type Attributes = Readonly<Record<string, string | number>>

export function setAttributes(element: Element, attributes: Attributes): void {
  // Unlike a style, an attribute is not cleared by the empty text but set to it.
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value))
}

export function sizeStylesOf({ width, height }: Size): Styles {
  return { width: cssPx(width), height: cssPx(height) }
}

export function placeAt(element: ElementCSSInlineStyle, rect: Rect): void {
  setStyles(element, { left: cssPx(rect.x), top: cssPx(rect.y), ...sizeStylesOf(rect) })
}

/**
 * These objects are shared by the views that use them, so spread them and don't write to them.
 */
export const AT_ORIGIN: Styles = { position: 'absolute', left: '0', top: '0' }
export const UNSELECTABLE: Styles = { userSelect: 'none', webkitUserSelect: 'none' }

/** Lays its children out at the origin of the page, where nobody sees them. */
export function makeMeasuringContainer(): HTMLDivElement {
  // It is hidden by visibility and opacity because with display none its children would have no
  // layout to measure.
  return makeElement('div', {
    ...AT_ORIGIN,
    width: '0',
    height: '0',
    overflow: 'hidden',
    pointerEvents: 'none',
    opacity: '0',
    visibility: 'hidden',
  })
}

export function cloneOf<Cloned extends Node>(node: Cloned): Cloned {
  return node.cloneNode(true) as Cloned
}

/** Frosts what lies behind the element. */
export function blurBehind({ style }: ElementCSSInlineStyle, radius: number): void {
  // Both names are written, since a browser ignores the one it does not know.
  for (const name of ['backdrop-filter', '-webkit-backdrop-filter']) style.setProperty(name, `blur(${radius}px)`)
}

/** The empty text takes the mask away. */
export function setMaskImage({ style }: ElementCSSInlineStyle, image: string): void {
  for (const name of ['mask-image', '-webkit-mask-image']) style.setProperty(name, image)
}

/** What the element's own style says, which is where tweens write. */
export function opacityOf({ style }: ElementCSSInlineStyle): number {
  // An unset opacity is the empty text and counts as 1, while the text "0" is not empty and stays
  // 0.
  return Number(style.opacity || 1)
}

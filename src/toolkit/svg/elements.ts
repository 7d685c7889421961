import { hasChanges } from '../../basics/equality'
import type { Size } from '../../basics/geometry/size'
import type { ViewPatch, ViewRecord } from '../view/viewRecord'
import { cssPx } from './cssText'
import { safeLinkTarget } from './safeLink'

export const SVGNamespace = 'http://www.w3.org/2000/svg'
export const XHTMLNamespace = 'http://www.w3.org/1999/xhtml'
export const XLinkNamespace = 'http://www.w3.org/1999/xlink'
export const XMLNamespace = 'http://www.w3.org/XML/1998/namespace'

/** What drawing code creates nodes with: a document, or a stand-in that keeps account of the new nodes. */
export interface NodeFactory {
  createElement<Name extends keyof HTMLElementTagNameMap>(name: Name): HTMLElementTagNameMap[Name]
  createElementNS<Name extends keyof SVGElementTagNameMap>(
    namespace: typeof SVGNamespace,
    name: Name,
  ): SVGElementTagNameMap[Name]
  createTextNode(text: string): Text
}

export function isNodeWithin(ancestor: Node, node: Node | null | undefined): boolean {
  for (let current = node ?? null; current; current = current.parentNode) {
    if (current === ancestor) return true
  }
  return false
}

export function asElementNode(node: Node | null | undefined): Element | null {
  return isElementNode(node) ? node : null
}

function isElementNode(node: Node | null | undefined): node is Element {
  return node?.nodeType === 1
}

/** The node as the element it must be; fails for anything else. Names are compared without case. */
export function expectElement<Name extends keyof HTMLElementTagNameMap>(
  node: Node | null | undefined,
  tagName: Name,
): HTMLElementTagNameMap[Name] {
  if (!isNamedElement(node, tagName)) throw new Error('Unexpected node type or no element available.')
  return node
}

export function isNamedElement<Name extends keyof HTMLElementTagNameMap>(
  node: Node | null | undefined,
  tagName: Name,
): node is HTMLElementTagNameMap[Name] {
  return isElementNode(node) && node.tagName.toLowerCase() === tagName.toLowerCase()
}

export function hasStyle(target: Element | Window): target is (Element | Window) & ElementCSSInlineStyle {
  return 'style' in target && Boolean(target.style)
}

function isWindow(target: Element | Window): target is Window {
  return 'innerWidth' in target
}

export function windowOf(target: Element | Window): Window | null {
  return isWindow(target) ? target : (target.ownerDocument.defaultView ?? null)
}

/** Drawn elements get attributes, page elements styles; a window keeps its size. */
export function setElementSize(target: Element | Window, { width, height }: Size): void {
  if (isWindow(target)) return
  if (['svg', 'g'].includes(target.tagName.toLowerCase())) {
    target.setAttribute('width', String(width))
    target.setAttribute('height', String(height))
  } else if (hasStyle(target)) {
    target.style.width = cssPx(width)
    target.style.height = cssPx(height)
  }
}

/** Absent values and the empty text remove the attribute. */
export function setOrRemoveAttribute(
  element: Element,
  name: string,
  value: string | number | boolean | null | undefined,
): void {
  if (value === null || value === undefined || value === '') element.removeAttribute(name)
  else element.setAttribute(name, String(value))
}

interface WithClasses {
  readonly classes?: readonly string[] | null
}

export function updateClassAttribute(element: Element, view: WithClasses, previous?: WithClasses | null): void {
  if (view.classes !== previous?.classes && hasChanges(view.classes, previous?.classes)) {
    setOrRemoveAttribute(element, 'class', view.classes?.join(' '))
  }
}

/** Points a link at a target that may become one, or takes the target away. */
export function setAnchorHref(element: Node, href: string | null): void {
  setOrRemoveAttribute(expectElement(element, 'a'), 'href', safeLinkTarget(href))
}

// What an element shows. The attributes let the page find the element of a view; the rest stays out of the document.

export function setViewIdOfElement(element: Element, id: string): void {
  element.setAttribute('data-view-id', id)
}

export function viewIdOfElement(element: Element): string | null {
  return element.getAttribute('data-view-id')
}

export function setViewTypeOfElement(element: Element, type: string): void {
  element.setAttribute('data-view-type', type)
}

const sourceViews = new WeakMap<Node, ViewRecord>()
const viewPatches = new WeakMap<Node, ReadonlyMap<string, ViewPatch>>()
const richTextIndexes = new WeakMap<Node, number>()
const noPatches: ReadonlyMap<string, ViewPatch> = new Map()

/** The very record is kept, not a copy: a render recognizes unchanged views by it. */
export function setSourceViewOfElement(element: Element, view: ViewRecord): void {
  sourceViews.set(element, view)
}

/** The record last drawn into the element, without patches. */
export function sourceViewOfElement(element: Element): ViewRecord | null {
  return sourceViews.get(element) ?? null
}

/** Patches by view id, kept on the element whose views they change. */
export function setViewPatchesOfElement(element: Element, patches: ReadonlyMap<string, ViewPatch>): void {
  viewPatches.set(element, patches)
}

export function viewPatchesOfElement(element: Element): ReadonlyMap<string, ViewPatch> {
  return viewPatches.get(element) ?? noPatches
}

export function setRichTextIndexOfElement(element: Node, index: number): void {
  richTextIndexes.set(element, index)
}

/** Which span of its text an element shows; -1 for other nodes. */
export function richTextIndexOfElement(element: Node): number {
  return richTextIndexes.get(element) ?? -1
}

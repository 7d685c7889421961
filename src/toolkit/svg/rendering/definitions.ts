import { hasChanges } from '../../../basics/equality'
import type { ShapeView, ViewRecord } from '../../view/viewRecord'
import { svgPathData, toCSSColor } from '../cssText'
import { type NodeFactory, SVGNamespace } from '../elements'
import { renderFillTilePattern } from './fillTilePattern'

/**
 * The clip paths, patterns and shadows of the views drawn in one SVG, in its `defs` element. A definition lives as long as the
 * view that needs it.
 */
export interface Definitions {
  readonly element: Element
  readonly elementsById: Map<string, Element>
}

const definitionsOfElements = new WeakMap<Element, Definitions>()

/** The definitions that serve a root element: those of the SVG around it, or its own outside of any. */
export function definitionsFor(root: Element, document: NodeFactory): Definitions {
  let holder: Element = root
  for (let ancestor: Element | null = root; ancestor; ancestor = ancestor.parentElement) {
    if (ancestor.tagName.toLowerCase() !== 'svg') continue
    holder = ancestor
    break
  }
  let element = Array.from(holder.children).find(child => child.tagName.toLowerCase() === 'defs')
  if (!element) {
    element = document.createElementNS(SVGNamespace, 'defs')
    holder.append(element)
  }
  let definitions = definitionsOfElements.get(element)
  if (!definitions) {
    definitions = { element, elementsById: new Map() }
    definitionsOfElements.set(element, definitions)
  }
  return definitions
}

/** What drawing the definitions of a view takes. */
export interface DefinitionPen {
  readonly definitions: Definitions
  /** Begins the ids of the definitions. */
  readonly idPrefix: string
  readonly document: NodeFactory
}

const DEFINITION_KINDS = ['clip-path', 'fill-tile', 'shadow'] as const

function definitionIdOf(kind: (typeof DEFINITION_KINDS)[number], idPrefix: string, viewId: string): string {
  return referableId(`${idPrefix}${kind}-${viewId}`)
}

// View ids hold ids from files. A blank, a quote or a parenthesis would end the `url(#…)` that refers to them.
function referableId(id: string): string {
  return id.replaceAll(':', '-').replace(/[^\w-]/gu, character => `.${character.codePointAt(0)?.toString(16)}.`)
}

function removeDefinition({ elementsById }: Definitions, id: string): void {
  elementsById.get(id)?.remove()
  elementsById.delete(id)
}

/** Removes what a view needed that is no longer drawn. */
export function removeDefinitionsOf(definitions: Definitions, idPrefix: string, viewId: string): void {
  if (definitions.elementsById.size === 0) return
  for (const kind of DEFINITION_KINDS) removeDefinition(definitions, definitionIdOf(kind, idPrefix, viewId))
}

/** Removes from the `defs` element whatever no drawn view asked for. */
export function removeForeignDefinitions({ element, elementsById }: Definitions): void {
  if (element.childElementCount === elementsById.size) return
  for (const child of Array.from(element.children)) {
    if (elementsById.get(child.id) !== child) child.remove()
  }
}

export function updateClipPath(
  { definitions, idPrefix, document }: DefinitionPen,
  element: Element,
  view: ViewRecord,
  previous: ViewRecord | null,
): void {
  if (!view.clipPath?.length && !previous?.clipPath?.length) return
  const id = definitionIdOf('clip-path', idPrefix, view.id)
  if (!view.clipPath?.length) {
    removeDefinition(definitions, id)
    element.removeAttribute('clip-path')
    return
  }
  let clipPath = definitions.elementsById.get(id)
  if (clipPath && !hasChanges(view.clipPath, previous?.clipPath)) return
  if (!clipPath) {
    clipPath = document.createElementNS(SVGNamespace, 'clipPath')
    clipPath.id = id
    definitions.element.append(clipPath)
    definitions.elementsById.set(id, clipPath)
  }
  const path = document.createElementNS(SVGNamespace, 'path')
  path.setAttribute('stroke', 'none')
  path.setAttribute('fill', 'none')
  path.setAttribute('d', svgPathData(view.clipPath))
  path.setAttribute('clip-rule', 'evenodd')
  clipPath.replaceChildren(path)
  element.setAttribute('clip-path', `url(#${id})`)
}

/** By a filter element: WebKit paints no `drop-shadow()` inside an SVG. */
export function updateShadow(
  { definitions, idPrefix, document }: DefinitionPen,
  element: Element,
  { id: viewId, shadow, width, height }: ViewRecord,
  previous: ViewRecord | null,
): void {
  if (!shadow && !previous?.shadow) return
  const id = definitionIdOf('shadow', idPrefix, viewId)
  const isSameSize = width === previous?.width && height === previous?.height
  if (definitions.elementsById.has(id) && isSameSize && !hasChanges(shadow, previous?.shadow)) return
  removeDefinition(definitions, id)
  if (!shadow) {
    element.removeAttribute('filter')
    return
  }

  const shadows = [shadow].flat()
  // The room around the view, as a share of its size; beyond three deviations nothing of a blur is left.
  const roomFor = (offset: 'offsetX' | 'offsetY') =>
    shadows.reduce((sum, each) => sum + 3 * each.blur + Math.abs(each[offset] ?? 0), 0)
  const x = width ? roomFor('offsetX') / width : 1
  const y = height ? roomFor('offsetY') / height : 1
  const create = (name: 'filter' | 'feDropShadow', attributes: Readonly<Record<string, unknown>>) => {
    const created = document.createElementNS(SVGNamespace, name)
    for (const [key, value] of Object.entries(attributes)) created.setAttribute(key, String(value))
    return created
  }
  const room = { x: -x, y: -y, width: 1 + 2 * x, height: 1 + 2 * y }
  const filter = create('filter', { id, ...room, 'color-interpolation-filters': 'sRGB' })
  for (const { offsetX = 0, offsetY = 0, blur, color } of shadows) {
    filter.append(
      create('feDropShadow', { dx: offsetX, dy: offsetY, stdDeviation: blur, 'flood-color': toCSSColor(color) }),
    )
  }
  definitions.element.append(filter)
  definitions.elementsById.set(id, filter)
  element.setAttribute('filter', `url(#${id})`)
}

/** To run after the shape's attributes are written: the tile takes the place of the fill color. */
export function updateFillTile(
  { definitions, idPrefix, document }: DefinitionPen,
  element: Element,
  view: ShapeView,
  previous: ShapeView | null,
): void {
  const { fillTile } = view
  if (!fillTile && !previous?.fillTile) return
  const id = definitionIdOf('fill-tile', idPrefix, view.id)
  if (!fillTile) {
    removeDefinition(definitions, id)
    element.setAttribute('fill', toCSSColor(view.fillColor) ?? 'none')
    return
  }
  const present = definitions.elementsById.get(id)
  if (!present || hasChanges(fillTile, previous?.fillTile)) {
    const pattern = document.createElementNS(SVGNamespace, 'pattern')
    pattern.id = id
    pattern.setAttribute('patternUnits', 'userSpaceOnUse')
    renderFillTilePattern(pattern, fillTile, document)
    if (present) present.replaceWith(pattern)
    else definitions.element.append(pattern)
    definitions.elementsById.set(id, pattern)
  }
  element.setAttribute('fill', `url(#${id})`)
}

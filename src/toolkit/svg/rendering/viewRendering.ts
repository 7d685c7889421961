import type { ViewPatch, ViewRecord } from '../../view/viewRecord'
import { applyViewPatch, mergeViewPatch } from '../../view/viewTree'
import { type NodeFactory, setSourceViewOfElement, setViewPatchesOfElement, viewPatchesOfElement } from '../elements'
import { type Definitions, definitionsFor, removeDefinitionsOf, removeForeignDefinitions } from './definitions'
import type { AnimationController } from './opacityAnimation'
import { createViewElement, type Pen, updateElement } from './viewElement'

/** The element that shows a view. Unchanged records are recognized by identity: their whole subtree is left alone. */
interface DrawnView {
  readonly element: SVGElement
  /** As last rendered, without patches. */
  view: ViewRecord
  subviews: readonly DrawnView[]
  /** The last full render that met the view itself; an unchanged group is met, what it holds is not. */
  renderNumber: number
}

/** What a root element shows. */
interface Drawing {
  readonly definitions: Definitions
  readonly drawnViews: Map<string, DrawnView>
  topViews: readonly DrawnView[]
  idPrefix: string
  rendersHyperlinks: boolean
  renderNumber: number
  /** Set when patches left something behind that only a walk over all views puts right. */
  needsWholeWalk: boolean
}

export interface RenderOptions {
  /** Begins the ids of clip paths and patterns, which must be unique in the page. */
  readonly idPrefix?: string
  readonly rendersHyperlinks?: boolean
}

const drawings = new WeakMap<Element, Drawing>()
const rootsOfCreatedNodes = new WeakMap<Node, Element>()

/** The element that shows a view under the root since the last full render. */
export function elementOfView(root: Element, viewId: string): Element | null {
  return drawings.get(root)?.drawnViews.get(viewId)?.element ?? null
}

/** Whether a full render of the root made the node, which may have left the page since. */
export function wasCreatedFor(root: Element, node: Node): boolean {
  return rootsOfCreatedNodes.get(node) === root
}

/**
 * Makes the root element show a list of views. The element of a view that was shown before is kept, wherever it was,
 * and only attributes whose fields changed are written. Patches in force stay in force.
 */
export function renderViewsIntoElement(
  root: Element,
  views: readonly ViewRecord[],
  { idPrefix = '', rendersHyperlinks = false }: RenderOptions = {},
  controller: AnimationController | null = null,
): void {
  const ownerDocument = ownerDocumentOf(root)
  const document = trackingFactory(ownerDocument, root)
  const definitions = definitionsFor(root, ownerDocument)
  const drawing = drawingOf(root, definitions, idPrefix, rendersHyperlinks)
  const pen: Pen = { document, definitions, idPrefix, rendersHyperlinks, controller }
  const removed: DrawnView[] = []

  drawing.renderNumber++
  drawing.topViews = reconcileChildElements(root, views, drawing.topViews, {
    pen,
    drawing,
    patches: viewPatchesOfElement(root),
    removed,
  })
  drawing.needsWholeWalk = false
  const hadDefinitions = definitions.elementsById.size > 0
  for (const view of removed) forget(view, drawing)
  if (hadDefinitions) removeForeignDefinitions(definitions)
}

function ownerDocumentOf(root: Element): Document {
  if (!root.ownerDocument) throw new Error('Root element has no owner document.')
  return root.ownerDocument
}

function trackingFactory(document: Document, root: Element): NodeFactory {
  const track = <Created extends Node>(node: Created): Created => {
    rootsOfCreatedNodes.set(node, root)
    return node
  }
  return {
    createElement: name => track(document.createElement(name)),
    createElementNS: (namespace, name) => track(document.createElementNS(namespace, name)),
    createTextNode: text => track(document.createTextNode(text)),
  }
}

function drawingOf(root: Element, definitions: Definitions, idPrefix: string, rendersHyperlinks: boolean): Drawing {
  const present = drawings.get(root)
  if (present?.definitions === definitions) {
    if (present.idPrefix !== idPrefix) {
      for (const id of present.drawnViews.keys()) removeDefinitionsOf(definitions, present.idPrefix, id)
    }
    if (present.idPrefix !== idPrefix || present.rendersHyperlinks !== rendersHyperlinks) {
      Object.assign(present, { idPrefix, rendersHyperlinks, needsWholeWalk: true })
    }
    return present
  }
  // A root that moved into another SVG keeps its elements; their definitions are made again in the new place.
  const drawing: Drawing = {
    definitions,
    drawnViews: present?.drawnViews ?? new Map(),
    topViews: present?.topViews ?? [],
    idPrefix,
    rendersHyperlinks,
    renderNumber: present?.renderNumber ?? 0,
    needsWholeWalk: true,
  }
  drawings.set(root, drawing)
  return drawing
}

interface Reconciliation {
  readonly pen: Pen
  readonly drawing: Drawing
  readonly patches: ReadonlyMap<string, ViewPatch>
  /** Collects what left its parent; some of it may turn up under another one later in the same render. */
  readonly removed: DrawnView[]
}

function reconcileChildElements(
  parent: Element,
  views: readonly ViewRecord[],
  previousViews: readonly DrawnView[],
  reconciliation: Reconciliation,
): readonly DrawnView[] {
  const { drawing, removed } = reconciliation
  // Most renders change a few views of thousands, or bring some in at one end: only what lies between the unchanged
  // beginning and the unchanged end is looked at.
  const [start, endLength] = drawing.needsWholeWalk ? [0, 0] : unchangedEnds(views, previousViews)
  const previousMiddle = previousViews.slice(start, previousViews.length - endLength)
  const changed = views.slice(start, views.length - endLength)
  const end = previousViews.slice(previousViews.length - endLength)
  const kept = drawing.needsWholeWalk ? NOTHING_KEPT : keptRun(changed, previousMiddle)

  let isSameSequence = views.length === previousViews.length && kept.index === kept.previousIndex
  const draw = (from: number, to: number, previousFrom: number): DrawnView[] =>
    changed.slice(from, to).map((view, index) => {
      const inPlace = previousMiddle[previousFrom + index]
      const known = inPlace?.view.id === view.id ? inPlace : drawing.drawnViews.get(view.id)
      const drawn = drawView(view, known?.view.type === view.type ? known : null, reconciliation)
      if (drawn !== inPlace) isSameSequence = false
      return drawn
    })
  const keptEnd = kept.index + kept.length
  const previousKeptEnd = kept.previousIndex + kept.length
  const before = draw(0, kept.index, 0)
  const unmoved = previousMiddle.slice(kept.previousIndex, previousKeptEnd)
  const after = draw(keptEnd, changed.length, previousKeptEnd)

  if (!isSameSequence) {
    for (const previous of [...previousMiddle.slice(0, kept.previousIndex), ...previousMiddle.slice(previousKeptEnd)]) {
      if (previous.renderNumber === drawing.renderNumber) continue
      previous.element.remove()
      removed.push(previous)
    }
  }
  const drawnViews = [...previousViews.slice(0, start), ...before, ...unmoved, ...after, ...end]
  if (parent.childElementCount > drawnViews.length) removeForeignChildren(parent, drawnViews, drawing)
  const successor = end[0]?.element ?? null
  // A child that took in an outer group was taken out for that, see `putInOrder`.
  if (parent.childElementCount < drawnViews.length) putInOrder(parent, [...before, ...unmoved, ...after], successor)
  else if (!isSameSequence) {
    putInOrder(parent, after, successor)
    putInOrder(parent, before, unmoved[0]?.element ?? after[0]?.element ?? successor)
  }
  return drawnViews
}

/** Unchanged records that follow one another as before, but further up or down in the list. */
interface KeptRun {
  readonly index: number
  readonly previousIndex: number
  readonly length: number
}

const NOTHING_KEPT: KeptRun = { index: 0, previousIndex: 0, length: 0 }

/** After a scroll some views are gone at one end and others have come at the other; all between them stayed. */
function keptRun(views: readonly ViewRecord[], previousViews: readonly DrawnView[]): KeptRun {
  const [first] = views
  const [previousFirst] = previousViews
  if (!first || !previousFirst) return NOTHING_KEPT
  const previousIndex = previousViews.findIndex(({ view }) => view === first)
  const index = previousIndex < 0 ? views.indexOf(previousFirst.view) : 0
  if (index < 0) return NOTHING_KEPT
  const run = { index, previousIndex: Math.max(0, previousIndex), length: 0 }
  while (
    views[index + run.length] &&
    views[index + run.length] === previousViews[run.previousIndex + run.length]?.view
  ) {
    run.length++
  }
  return run
}

/** How many views at the beginning and at the end are the same records as before. */
function unchangedEnds(views: readonly ViewRecord[], previousViews: readonly DrawnView[]): [number, number] {
  const shorter = Math.min(views.length, previousViews.length)
  let start = 0
  while (start < shorter && views[start] === previousViews[start]!.view) start++
  let end = 0
  while (end < shorter - start && views.at(-1 - end) === previousViews.at(-1 - end)!.view) end++
  return [start, end]
}

function drawView(view: ViewRecord, known: DrawnView | null, reconciliation: Reconciliation): DrawnView {
  const { pen, drawing, patches } = reconciliation
  if (known && known.view === view && !drawing.needsWholeWalk) {
    known.renderNumber = drawing.renderNumber
    return known
  }
  const drawn = known ?? {
    element: createViewElement(view, pen.document),
    view,
    subviews: [],
    renderNumber: 0,
  }
  if (!known) drawing.drawnViews.set(view.id, drawn)
  const patch = patches.get(view.id)
  const patched = applyViewPatch(view, patch)
  updateElement(pen, drawn.element, patched, known && applyViewPatch(known.view, patch))
  drawn.renderNumber = drawing.renderNumber
  drawn.view = view
  setSourceViewOfElement(drawn.element, view)
  if (patched.type === 'group') {
    drawn.subviews = reconcileChildElements(drawn.element, patched.subviews, drawn.subviews, reconciliation)
  }
  return drawn
}

function removeForeignChildren(parent: Element, drawnViews: readonly DrawnView[], drawing: Drawing): void {
  const own = new Set<Element>(drawnViews.map(drawn => drawn.element))
  for (const child of Array.from(parent.children)) {
    if (!own.has(child) && child !== drawing.definitions.element) child.remove()
  }
}

/** Places elements one after the other before `end`, moving only those out of place. */
function putInOrder(parent: Element, drawnViews: readonly DrawnView[], end: Element | null): void {
  let successor = end
  for (let index = drawnViews.length - 1; index >= 0; index--) {
    const element: SVGElement = drawnViews[index]!.element
    const isInPlace: boolean = element.parentNode === parent && element.nextElementSibling === successor
    if (!isInPlace) {
      // Two groups that trade places: what was the outer one must not go into a descendant of its own.
      if (element.parentNode !== parent && element.contains(parent)) parent.remove()
      parent.insertBefore(element, successor)
    }
    successor = element
  }
}

/** Drops what is no longer shown, with all that it held, unless another parent shows it now. */
function forget(drawn: DrawnView, drawing: Drawing): void {
  if (drawn.renderNumber === drawing.renderNumber) return
  const { id } = drawn.view
  if (drawing.drawnViews.get(id) === drawn) {
    drawing.drawnViews.delete(id)
    removeDefinitionsOf(drawing.definitions, drawing.idPrefix, id)
  }
  for (const subview of drawn.subviews) forget(subview, drawing)
}

/**
 * Changes views that are shown, without a full render. The patches replace those in force until now: a view that has
 * none any more returns to its last rendered record.
 */
export function applyViewPatches(
  root: Element,
  patches: readonly ViewPatch[],
  controller: AnimationController | null = null,
): void {
  const document = ownerDocumentOf(root)
  const oldPatches = viewPatchesOfElement(root)
  const newPatches = new Map<string, ViewPatch>()
  for (const patch of patches) newPatches.set(patch.id, mergeViewPatch(newPatches.get(patch.id) ?? patch, patch))
  setViewPatchesOfElement(root, newPatches)
  controller?.clearPendingPhases()

  const drawing = drawings.get(root)
  if (!drawing) return
  const { definitions, idPrefix } = drawing
  const pen: Pen = { document, definitions, idPrefix, rendersHyperlinks: false, controller }
  for (const id of new Set([...oldPatches.keys(), ...newPatches.keys()])) {
    const drawn = drawing.drawnViews.get(id)
    if (!drawn) continue
    const patched = applyViewPatch(drawn.view, newPatches.get(id))
    const previous = applyViewPatch(drawn.view, oldPatches.get(id))
    controller?.setPendingPhase(id, 'update')
    updateElement(pen, drawn.element, patched, previous)
    // Patched subviews are drawn by the next full render, and so is the link that a patched text lost.
    const hasOtherSubviews =
      patched.type === 'group' && previous.type === 'group' && patched.subviews !== previous.subviews
    if (hasOtherSubviews || (patched.type === 'text' && drawing.rendersHyperlinks)) drawing.needsWholeWalk = true
  }
}

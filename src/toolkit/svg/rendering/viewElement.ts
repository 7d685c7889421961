/*
 * Creates the SVG element for a view and brings an element up to date with its view. Creation sets
 * only the id, the type and a few defaults; everything else comes from the update, which compares
 * the view with the one drawn before. Fields common to all types are handled first, then those of
 * the type. The subviews of a group are not drawn here.
 */
import type { ViewRecord } from '../../view/viewRecord'
import {
  type NodeFactory,
  SVGNamespace,
  setOrRemoveAttribute,
  setViewIdOfElement,
  setViewTypeOfElement,
  updateClassAttribute,
} from '../elements'
import { createTextViewElement, updateTextView } from '../textView'
import { type DefinitionPen, updateClipPath, updateFillTile, updateShadow } from './definitions'
import { type AnimationController, updateOpacityTransition } from './opacityAnimation'
import { updateImage, updateShape, updateTransform } from './viewAttributes'

/** What drawing one view takes. */
export interface Pen extends DefinitionPen {
  readonly rendersHyperlinks: boolean
  readonly controller: AnimationController | null
}

export function createViewElement(view: ViewRecord, document: NodeFactory): SVGElement {
  const element = createElementOfType(view.type, document)
  setViewIdOfElement(element, view.id)
  setViewTypeOfElement(element, view.type)
  return element
}

function createElementOfType(type: ViewRecord['type'], document: NodeFactory): SVGElement {
  if (type === 'group') return document.createElementNS(SVGNamespace, 'g')
  if (type === 'text') return createTextViewElement(document)
  const element = document.createElementNS(SVGNamespace, type === 'shape' ? 'path' : 'image')
  if (type === 'shape') {
    // `updateShape` writes nothing for colors that a new shape lacks, so without these defaults it
    // would be filled in black.
    element.setAttribute('stroke', 'none')
    element.setAttribute('fill', 'none')
  } else {
    // Matches the 'stretch' that `updateImage` assumes when the view names no fit, and which it
    // doesn't write for a new image.
    element.setAttribute('preserveAspectRatio', 'none')
  }
  return element
}

/** Writes the attributes whose fields differ from those of `previous`, which is null for a new element. */
export function updateElement(pen: Pen, element: SVGElement, view: ViewRecord, previous: ViewRecord | null): void {
  const { document, controller } = pen
  updateClassAttribute(element, view, previous)
  updateOpacityTransition(controller, element, view, previous)
  updateTransform(element, view, previous)
  updateShadow(pen, element, view, previous)
  updateClipPath(pen, element, view, previous)
  if (view.type === 'text' && isForeignObject(element)) {
    // A previous view of another type is passed as null, since its fields can't be compared with
    // those of this one.
    updateTextView(element, view, previous?.type === 'text' ? previous : null, document, pen.rendersHyperlinks)
  } else if (view.type === 'image') {
    updateImage(element, view, previous?.type === 'image' ? previous : null)
  } else if (view.type === 'shape') {
    const previousShape = previous?.type === 'shape' ? previous : null
    updateShape(element, view, previousShape)
    // Comes after `updateOpacityTransition`, which may just have started a fade; writing the
    // target now would make the shape jump to its end value.
    if (view.opacity !== previous?.opacity && !controller?.isRunning(view.id, 'opacity')) {
      setOrRemoveAttribute(element, 'opacity', view.opacity)
    }
    updateFillTile(pen, element, view, previousShape)
  }
}

function isForeignObject(element: SVGElement): element is SVGForeignObjectElement {
  return element.tagName === 'foreignObject'
}

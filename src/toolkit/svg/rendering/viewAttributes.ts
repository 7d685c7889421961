/*
 * Turns the fields of a view into SVG attributes, writing only what differs from the view drawn
 * before. Plain values are compared directly, while paths, colors, dashes and transforms go
 * through `hasChanges`, so an equal but newly made object causes no write. For a new element,
 * fields that are absent count as unchanged, and the attributes set at its creation stay.
 */
import { hasChanges } from '../../../basics/equality'
import { concatTransforms, identityTransform, translationOf } from '../../../basics/geometry/affineTransform'
import { addressOfPicture } from '../../../document/archive/entryPaths'
import type { ImageView, ShapeView, ViewRecord } from '../../view/viewRecord'
import { cssDashArray, cssTransformMatrix, svgPathData, toCSSColor } from '../cssText'
import { setOrRemoveAttribute } from '../elements'

// Each function writes the attributes whose fields differ from those of `previous` (absent for a new element).

export function updateTransform(element: Element, view: ViewRecord, previous?: ViewRecord | null): void {
  // One attribute holds position and transform together, so a change in any of the three rebuilds
  // the whole matrix.
  const isMoved = view.x !== previous?.x || view.y !== previous?.y || hasChanges(view.transform, previous?.transform)
  if (!isMoved) return
  const offset = translationOf(view.x ?? 0, view.y ?? 0)
  const matrix = concatTransforms(view.transform ?? identityTransform, offset)
  setOrRemoveAttribute(element, 'transform', cssTransformMatrix(matrix))
}

/** All of a shape but its opacity. */
export function updateShape(element: Element, view: ShapeView, previous?: ShapeView | null): void {
  if (hasChanges(view.path, previous?.path)) element.setAttribute('d', svgPathData(view.path))
  if (hasChanges(view.strokeColor, previous?.strokeColor)) {
    element.setAttribute('stroke', toCSSColor(view.strokeColor) ?? 'none')
  }
  if (hasChanges(view.fillColor, previous?.fillColor)) {
    // A color that went away becomes 'none', because SVG fills a path without a `fill` attribute
    // in black.
    element.setAttribute('fill', toCSSColor(view.fillColor) ?? 'none')
  }
  if (view.lineWidth !== previous?.lineWidth) setOrRemoveAttribute(element, 'stroke-width', view.lineWidth)
  if (view.lineCap !== previous?.lineCap) setOrRemoveAttribute(element, 'stroke-linecap', view.lineCap)
  if (hasChanges(view.dashArray, previous?.dashArray)) {
    setOrRemoveAttribute(element, 'stroke-dasharray', cssDashArray(view.dashArray))
  }
}

/**
 * `slice` covers the whole box and crops, `meet` shows the whole picture, and 'none' distorts it
 * to fit.
 */
const aspectRatios = { cover: 'xMidYMid slice', contain: 'xMidYMid meet', stretch: 'none' }

export function updateImage(element: Element, view: ImageView, previous?: ImageView | null): void {
  if (view.width !== previous?.width) setOrRemoveAttribute(element, 'width', view.width)
  if (view.height !== previous?.height) setOrRemoveAttribute(element, 'height', view.height)
  if (view.src !== previous?.src) setOrRemoveAttribute(element, 'href', addressOfPicture(view.src))
  if (view.aspectFit !== previous?.aspectFit) {
    element.setAttribute('preserveAspectRatio', aspectRatios[view.aspectFit ?? 'stretch'])
  }
}

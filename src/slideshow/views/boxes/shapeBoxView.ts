/*
 * Draws a shape box as an SVG element that holds either a plain path or a group of sketched
 * strokes. The drawing is made again only when the path data changes, while size, colors and line
 * styles are written at every update, onto the path and the marker that the drawing handed back.
 * Markers and clip paths are referred to by ids, which are made anew for each drawing.
 */
import { RoughGenerator } from 'roughjs/bin/generator'
import type { BoxRole, ShapeBox } from '../../../slides/records/box'
import { cssPx } from '../../../toolkit/svg/cssText'
import { AnimationTransaction } from '../animation/animationTransaction'
import { clipByPath, nextDefinitionId } from '../drawings'
import { makeSvgElement, setAttributes, setStyles } from '../elements'
import { BoxView } from './boxView'

/** Marks the path of a shape that takes its colors. */
export const SHAPE_PATH_CLASS = 'muffin-view-shape-path'

export class ShapeBoxView extends BoxView<ShapeBox, SVGSVGElement> {
  protected readonly className = 'muffin-view-shape'
  /**
   * What the element holds now, with the path data that it was drawn from; null until the first
   * update.
   */
  private drawn: { readonly pathData?: string; readonly path: SVGElement; readonly marker: SVGElement | null } | null =
    null

  override update(): void {
    super.update()
    const { box, state, el } = this
    // Sizes in the style would win over the width and height attributes set next, so they are
    // cleared.
    setStyles(el, { width: '', height: '' })
    setAttributes(el, {
      width: cssPx(box.bounds.width),
      height: cssPx(box.bounds.height),
      preserveAspectRatio: box.preserveAspectRatio ?? 'xMidYMid meet',
      viewBox: viewBoxOf(box),
    })
    // The test for null is needed because a shape may have no path data, and undefined alone could
    // not tell such a shape from one not drawn yet.
    if (!this.drawn || this.drawn.pathData !== box.shapePath) this.drawn = this.draw()
    const { path, marker } = this.drawn
    const stroke = state.strokeColor ?? box.strokeColor ?? 'transparent'
    setStyles(path, {
      fill: state.fillColor ?? box.fillColor ?? 'transparent',
      stroke,
      strokeWidth: cssPx(state.lineWidth ?? box.lineWidth ?? 0),
      strokeLinecap: state.lineCap ?? box.lineCap ?? '',
      strokeLinejoin: state.lineJoin ?? box.lineJoin ?? '',
    })
    // A marker does not inherit from the path that refers to it, so it is given the color of the
    // stroke by hand.
    if (marker) marker.style.fill = stroke
    this.updateStyle(state, 'strokeOffset', (strokeOffset = 0) => AnimationTransaction.perform(path, { strokeOffset }))
  }

  protected createViewElement(): SVGSVGElement {
    const el = makeSvgElement('svg')
    el.style.position = 'absolute'
    return el
  }

  protected override get takesPointer(): boolean {
    return false
  }

  private draw() {
    const { box, el } = this
    const shape = box.rough ? sketchOf(box) : makeSvgElement('path', { d: box.shapePath ?? '' })
    // In a sketch the first path of the group takes the class and the colors, and any others keep
    // what the generator gave them. A plain path has no path inside and stands for itself.
    const path = shape.querySelector('path') ?? shape
    path.setAttribute('class', SHAPE_PATH_CLASS)
    // This also drops the clip path and the marker of the last drawing; new ones are added below.
    el.replaceChildren(shape)
    // The new path has no stroke offset yet, so the record of the last one is cleared before the
    // update gets to it.
    this.renderedState.strokeOffset = undefined
    if (box.clipPath) clipByPath(el, shape, box.clipPath)
    const marker = box.markerStart ? makeMarker(box.markerStart) : null
    if (marker) {
      el.append(makeSvgElement('defs', {}, marker))
      shape.style.markerStart = `url(#${marker.id})`
    }
    return { pathData: box.shapePath, path, marker }
  }
}

/**
 * Without a viewport the path is in the box's own units, counted from its corner: bounds of 300 by
 * 200 at 40, 60 give "0 0 300 200".
 */
export function viewBoxOf({ viewport, bounds }: ShapeBox): string {
  const { x, y, width, height } = viewport ?? { ...bounds, x: 0, y: 0 }
  return `${x} ${y} ${width} ${height}`
}

/**
 * In units of user space the marker does not grow with the line width. The reference point is what
 * lands on the start of the path, by default the marker's origin.
 */
function makeMarker({ size, ref, path }: NonNullable<ShapeBox['markerStart']>): SVGMarkerElement {
  const attributes = {
    id: nextDefinitionId('marker-start'),
    markerUnits: 'userSpaceOnUse',
    markerWidth: size.width,
    markerHeight: size.height,
    refX: ref?.x ?? 0,
    refY: ref?.y ?? 0,
  }
  return makeSvgElement('marker', attributes, makeSvgElement('path', { d: path }))
}

// No seed is 0: that means "random" to the generator, and presenter and guest would draw different strokes.
const SKETCH_MANNERS: readonly { readonly role: BoxRole; readonly roughness: number; readonly seed: number }[] = [
  { role: 'separatorLine', roughness: 3, seed: 2 },
  { role: 'curlyBrace', roughness: 1.5, seed: 6 },
]

function sketchOf({ roles, shapePath = '', fillColor }: ShapeBox): SVGGElement {
  // The first manner whose role the box has decides, so a separator line comes before a curly
  // brace. Other shapes get roughness 1 and seed 1.
  const { roughness = 1, seed = 1 } = SKETCH_MANNERS.find(({ role }) => roles.includes(role)) ?? {}
  const generator = new RoughGenerator()
  const colors = { fill: fillColor, stroke: fillColor ?? 'transparent' }
  const sketch = generator.path(shapePath, { roughness, seed, ...colors, fillStyle: 'cross-hatch' })
  const paths = generator
    .toPaths(sketch)
    .map(({ d, stroke, strokeWidth, fill = 'none' }) =>
      makeSvgElement('path', { d, stroke, 'stroke-width': strokeWidth, fill }),
    )
  return makeSvgElement('g', {}, ...paths)
}

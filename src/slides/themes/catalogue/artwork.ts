import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import { type SlideSizeId, slideSizeIds } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import type { BackgroundShapeStyle, BackgroundShapeTemplate } from '../../records/decoration'
import { isPortrait, SLIDE_SIZES, vh, vw } from '../../records/slideGeometry'
import { pathData, svgIntrinsicSize } from '../../text/svgMarkup'

// Tools for drawing the themes' decoration and for placing it.

export const square = (side: number): Size => ({ width: side, height: side })

/**
 * One path without colours of its own, which is what the player can tint, draw on and morph. It may reach beyond its
 * size, which only says where the shape turns and grows from: the middle.
 */
export function drawing({ width, height }: Size, path: string, strokeWidth = 0): string {
  const pen = `stroke-width="${strokeWidth}" stroke-linecap="round" stroke-linejoin="round"`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" overflow="visible"><path fill-rule="evenodd" ${pen} d="${path}"/></svg>`
}

/** How far an outline lies from its centre at an angle, as a share of the radius. */
export type Outline = (angle: number) => number

export const lobed =
  (count: number, depth: number, turn = 0): Outline =>
  angle =>
    1 - (depth * (1 - Math.cos(count * (angle - turn)))) / 2

export const pebble =
  (seed: number): Outline =>
  angle =>
    0.95 + 0.035 * Math.sin(2 * angle + seed) + 0.035 * Math.sin(3 * angle + 2.3 * seed)

const OUTLINE_POINTS = 36

/** A smooth closed curve. All have the same commands, so that any of them can morph into any other. */
export function outlinePath(outline: Outline, center: Point, radiusX: number, radiusY = radiusX): string {
  const pointAt = (step: number) => {
    const angle = (2 * Math.PI * step) / OUTLINE_POINTS
    const reach = outline(angle)
    return { x: center.x + radiusX * reach * Math.sin(angle), y: center.y - radiusY * reach * Math.cos(angle) }
  }
  // A handle lies on the tangent, a third of a step away from its point.
  const handleAt = (step: number, direction: number) => {
    const [before, point, after] = [pointAt(step - 0.01), pointAt(step), pointAt(step + 0.01)]
    const along = (axis: 'x' | 'y') => point[axis] + (direction * (after[axis] - before[axis])) / 0.06
    return { x: along('x'), y: along('y') }
  }
  const curves = Array.from({ length: OUTLINE_POINTS }, (_, step) => {
    const [first, second, end] = [handleAt(step, 1), handleAt(step + 1, -1), pointAt(step + 1)]
    return pathData`C${first.x} ${first.y} ${second.x} ${second.y} ${end.x} ${end.y}`
  })
  const start = pointAt(0)
  return `${pathData`M${start.x} ${start.y}`}${curves.join('')}Z`
}

/** Percentages of the slide's width and height. */
export function translateBy(x: number, y: number): BackgroundShapeStyle['translate'] {
  return { x: vw(x), y: vh(y) }
}

export function templateFor(
  id: string,
  styleFor: (size: Size, key: SlideSizeId) => BackgroundShapeStyle,
): BackgroundShapeTemplate {
  return { id, styles: Object.fromEntries(slideSizeIds.map(key => [key, styleFor(SLIDE_SIZES[key], key)])) }
}

/** Where the middle of a shape lies: so far inside a corner of a landscape slide, or outside it when negative. */
export type Spot = readonly [
  corner: `${'top' | 'bottom'} ${'left' | 'right'}`,
  x: number,
  y: number,
  scale: number,
  rotate?: number,
]

/** The margins of a portrait slide are narrower, so its corners have less room. */
const PORTRAIT_SHARE = 0.7

export function inCorner(
  id: string,
  look: BackgroundShapeStyle,
  [corner, x, y, scale, rotate]: Spot,
): BackgroundShapeTemplate {
  const { width, height } = svgIntrinsicSize(look.content)
  return templateFor(id, slide => {
    const share = isPortrait(slide) ? PORTRAIT_SHARE : 1
    const translate = {
      x: (corner.endsWith('left') ? x * share : slide.width - x * share) - width / 2,
      y: (corner.startsWith('top') ? y * share : slide.height - y * share) - height / 2,
    }
    return { ...look, translate, scale: scale * share, rotate: rotate ?? 0 }
  })
}

/** The template with fields set over the style of every ratio that has one. */
function extendTemplate(
  { id, styles }: BackgroundShapeTemplate,
  fields: Partial<BackgroundShapeStyle>,
): BackgroundShapeTemplate {
  return {
    id,
    styles: Object.fromEntries(Object.entries(styles).map(([key, style]) => [key, { ...style, ...fields }])),
  }
}

/** The templates of all sets, each for the main branches of the group that is its set's position. */
export function byGroup<ShapeSet>(
  sets: readonly ShapeSet[],
  templatesOf: (set: ShapeSet) => readonly BackgroundShapeTemplate[],
): BackgroundShapeTemplate[] {
  return sets.flatMap((set, groupIndex) => templatesOf(set).map(template => extendTemplate(template, { groupIndex })))
}

/** Every order is equally likely. */
export function shuffled<Item>(items: readonly Item[], random: () => number): Item[] {
  const remaining = [...items]
  return items.flatMap(() => remaining.splice(Math.floor(random() * remaining.length), 1))
}

/*
 * Checks boundary shapes in two ways. Those that follow from the border rect are called directly
 * through `shapeAround`, with a minimal context and exact paths. Polygons depend on the topics
 * that they cover, so they are tested on a sheet that has really been laid out, by asking which
 * nodes lie inside the outline. Corner rounding is tested on its own with a bare triangle.
 */
import { describe, expect, it } from 'vitest'
import { polylinesOfPath } from '../../basics/geometry/pathWalk'
import { translate } from '../../basics/geometry/point'
import { cornersOf, rectOf } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { crossProduct, vectorFor } from '../../basics/geometry/vector'
import { BoundaryBuilder } from '../../document/commands/builders/boundaryBuilder'
import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { documentOf, sheet, sheetOf, topic } from '../../document/commands/testDocument.fixture'
import { mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { BoundaryBodyShape } from '../../layout/figures/boundaryFigure'
import type { BoundaryContentContext } from '../../layout/figures/elementContexts'
import { makeTestLayout } from '../../layout/sheet/layoutOnce.fixture'
import { BoundaryShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { pathText } from '../pathText.fixture'
import {
  makeBoundaryBodyShapeForCross,
  makeBoundaryBodyShapeForFocus,
  makeBoundaryBodyShapeForPolygon,
  makeBoundaryBodyShapeForRect,
  makeBoundaryBodyShapeForRoundedPolygon,
  makeBoundaryBodyShapeForRoundedRect,
  makeBoundaryBodyShapeForScallops,
  makeBoundaryBodyShapeForTension,
  makeBoundaryBodyShapeForWaves,
} from './boundaryBodyShapes'
import { roundedPolygonPath } from './hullShapes'

/**
 * Merged into one chain, in which each shape answers for its own class and passes the others on.
 * The tests thus also cover that choice.
 */
const shapes = mergeLayoutExtensions([
  makeBoundaryBodyShapeForRect(),
  makeBoundaryBodyShapeForRoundedRect(),
  makeBoundaryBodyShapeForPolygon(),
  makeBoundaryBodyShapeForScallops(),
  makeBoundaryBodyShapeForWaves(),
  makeBoundaryBodyShapeForTension(),
  makeBoundaryBodyShapeForRoundedPolygon(),
  makeBoundaryBodyShapeForFocus(),
  makeBoundaryBodyShapeForCross(),
])

function shapeAround(name: keyof typeof BoundaryShapeClass, size: Size, lineWidth: number): BoundaryBodyShape {
  const viewAttributes = { bodyShapeClass: BoundaryShapeClass[name], bodyBorderLineWidth: lineWidth }
  // The offset of 30 and 40 must not show up in the paths: a body is drawn from its own top-left
  // corner, and only the size of the content counts.
  const contentBounds = { x: 30, y: 40, ...size }
  const context = { boundaryFigure: { viewAttributes }, content: { contentBounds } } as BoundaryContentContext
  // Reached when no shape claims the class; throwing keeps a missing shape from passing unnoticed.
  return shapes.boundaryExtensions!.bodyShape!(context, () => {
    throw new Error('No shape has answered')
  })
}

// The border runs in the middle between the edge of the body and a line 9 away from the content.
it.each<[keyof typeof BoundaryShapeClass, string]>([
  ['Rect', 'M 1 1 L 121 1 L 121 61 L 1 61 Z'],
  [
    'Scallops',
    'M 6 6 C 19.75 1, 47.25 1, 61 6 C 74.75 1, 102.25 1, 116 6 C 121 18.5, 121 43.5, 116 56 ' +
      'C 102.25 61, 74.75 61, 61 56 C 47.25 61, 19.75 61, 6 56 C 1 43.5, 1 18.5, 6 6 Z',
  ],
  [
    'Tension',
    'M 1 1 Q 21 6, 41 1 Q 61 6, 81 1 Q 101 6, 121 1 Q 116 31, 121 61 ' +
      'Q 101 56, 81 61 Q 61 56, 41 61 Q 21 56, 1 61 Q 6 31, 1 1 Z',
  ],
])('%s', (name, path) => {
  const shape = shapeAround(name, { width: 100, height: 40 }, 2)
  // The margin of 9 plus the line width of 2. The border rect is thus 120 by 60 and starts at 1,
  // half a line width in.
  expect(shape.paddings).toEqual({ left: 11, top: 11, right: 11, bottom: 11 })
  expect(pathText(shape.path)).toBe(path)
})

it('a rounded rect is never rounder than its sides are long', () => {
  const startOf = (size: Size, lineWidth: number) =>
    pathText(shapeAround('RoundedRect', size, lineWidth).path.slice(0, 1))
  // The path starts below the top-left corner by the radius: 6 + 2 = 8, from y = 1 to 9.
  expect(startOf({ width: 100, height: 40 }, 2)).toBe('M 1 9')
  // Empty content with a line width of 10 leaves a border rect of 28 by 28 at 5. The radius would
  // be 16 but is held to half a side, 14, hence 5 + 14 = 19.
  expect(startOf({ width: 0, height: 0 }, 10)).toBe('M 5 19')
})

// With margins and line the rects are 200 by 100 and 1000 by 800. An eighth of the shorter side is
// 12.5 and 100, and the latter is cut to 60.
it.each<[Size, number]>([
  [{ width: 180, height: 80 }, 12.5],
  [{ width: 980, height: 780 }, 60],
])('the brackets of a focus are a part of the shorter side, up to a limit', (size, length) => {
  const { borderPath } = shapeAround('Focus', size, 2)
  expect(pathText(borderPath!.slice(0, 2))).toBe(`M 1 ${1 + length} L 1 1`)
})

describe('a polygon', () => {
  const laidOut = (rootTopic: TopicBuilder) =>
    makeTestLayout([shapes]).layOut({ sheet: sheetOf(documentOf(sheet('sheet', rootTopic))) })
  // The boundary has a title on purpose, so that hiding it comes from the shape and not from a
  // lack of text.
  const polygonOver = (range: object) =>
    new BoundaryBuilder({ id: 'boundary', title: 'Title', shapeClass: BoundaryShapeClass.Polygon, ...range })

  it.each<[string, object, readonly string[], readonly string[]]>([
    ['some children', { rangeStart: 0, rangeEnd: 1 }, ['a', 'b', 'below b', 'far below b'], ['c', 'parent']],
    ['a whole branch', { rangeType: 'parent' }, ['parent', 'a', 'b', 'below b', 'far below b', 'c'], []],
  ])('around %s holds the nodes in it and no others', (_name, range, insideIds, outsideIds) => {
    const parent = topic('parent', topic('a'), topic('b', topic('below b', topic('far below b'))), topic('c'))
    const figure = laidOut(topic('root', parent.boundaries([polygonOver(range)])))
    const { anchorPoint, body } = figure.boundaryFigureByBoundaryId.get('boundary')!
    // The outline is relative to the body, the body to the figure's anchor. Adding both up makes
    // the corners comparable with the node rects below.
    const origin = translate(anchorPoint, body.bodyView)
    const [outline] = polylinesOfPath(body.bodyShape.path, 0, 1)
    // The last point is left out because the closed outline ends where it began; the modulo below
    // joins the last corner to the first.
    const corners = outline!.slice(0, -1).map(corner => translate({ x: corner.x, y: corner.y }, origin))
    // Without corners, `every` below would call any node covered, and the check of the inside
    // nodes would prove nothing.
    expect(corners.length).toBeGreaterThanOrEqual(4)

    const isCovered = (id: string) => {
      const topicFigure = figure.topicFigureByTopicId.get(id)!
      const nodeRect = translate(rectOf(topicFigure.node.nodeView), topicFigure.anchorPoint)
      // A node is covered if none of its four corners lies on the outer side of an edge; a zero
      // product means on the edge itself. This works for a convex outline whose corners run in one
      // fixed direction. A node that sticks out partly counts as outside.
      return Object.values(cornersOf(nodeRect)).every(point =>
        corners.every((corner, index) => {
          const next = corners[(index + 1) % corners.length]!
          return crossProduct(vectorFor(next, corner), vectorFor(point, corner)) <= 0
        }),
      )
    }
    expect(insideIds.filter(id => !isCovered(id))).toEqual([])
    expect(outsideIds.filter(isCovered)).toEqual([])
  })

  it('has no room for a title', () => {
    const root = topic('root', topic('a')).boundaries([polygonOver({ rangeStart: 0, rangeEnd: 0 })])
    expect(laidOut(root).boundaryFigureByBoundaryId.get('boundary')!.viewAttributes).toMatchObject({
      prefersHiddenTitle: true,
      titleTextEditable: false,
    })
  })

  it('is rounded at its corners', () => {
    const triangle = [
      { x: 0, y: 0 },
      { x: 0, y: 100 },
      { x: 10, y: 100 },
    ]
    // Rounding starts 14 before a corner, but no further than half the side: the bottom side is 10
    // long, so its two curves meet at x = 5 with no line between them.
    expect(pathText(roundedPolygonPath(triangle))).toBe(
      'M 1.39 13.93 Q 0 0, 0 14 L 0 86 Q 0 100, 5 100 Q 10 100, 8.61 86.07 L 1.39 13.93 Z',
    )
    // A single point has no sides to round and gives an empty path.
    expect(roundedPolygonPath([{ x: 0, y: 0 }])).toEqual([])
  })
})

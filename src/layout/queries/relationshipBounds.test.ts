/*
 * Checks that bounds follow the drawn curve and that parts which draw nothing add nothing to them.
 */
import { expect, it } from 'vitest'
import type { RelationshipFigure } from '../figures/relationshipFigure'
import { boundsOfRelationshipViews, boundsOfStrokedPath } from './relationshipBounds'

it('bounds a bend by what is drawn, not by its control points', () => {
  const path = [
    { moveTo: { x: 0, y: 0 } },
    { cubicTo: { x: 100, y: 0 }, cp1: { x: 0, y: 400 }, cp2: { x: 100, y: 400 } },
  ]
  const bounds = boundsOfStrokedPath(path, 1)
  // The curve's height is 1200·t·(1 − t), at most 300 at t = 0.5; growing by twice the line width
  // gives −2 to 302.
  expect(bounds?.y).toBeCloseTo(-2)
  expect(bounds?.height).toBeCloseTo(304)
  expect(boundsOfStrokedPath([], 1)).toBeNull()
})

it('does not reach to the origin of the sheet where a line is not drawn', () => {
  const color = { r: 0, g: 0, b: 0, a: 1 }
  const title = { titleView: { x: -10, y: -5, width: 20, height: 10 } }
  const arrow = { path: [], strokeColor: color, lineWidth: 2 }
  const figureWith = (connection: object) =>
    ({ anchorPoint: { x: 500, y: 500 }, title, connection }) as unknown as RelationshipFigure
  // The arrow has a stroke width but an empty path, so its bounds must be null; a zero rect would
  // stretch the result to the origin.
  const noLine = { connectionLineView: null, connectionSourceArrowView: arrow, connectionTargetArrowView: null }
  expect(boundsOfRelationshipViews(figureWith(noLine))).toEqual({ x: 490, y: 495, width: 20, height: 10 })
})

/*
 * Runs the arrow extensions with hand-made contexts and checks where arrows land, which way they
 * point and how much room they take. `arrowsOf` draws one shape at both ends of a path through the
 * relationship extensions; the branch line attributes are called directly in the last test.
 * Expected coordinates follow from the shape table, multiplied by the line width.
 */
import { describe, expect, it } from 'vitest'
import type { Path } from '../../basics/geometry/path'
import type { RelationshipContext } from '../../layout/figures/elementContexts'
import { ArrowShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { pathText } from '../pathText.fixture'
import { connectionArrowExtensions } from './arrowShapes'

const { relationshipExtensions, topicExtensions } = connectionArrowExtensions
const nothing = () => null

/**
 * The context holds just the fields that the extensions read, hence the cast. `nothing` stands in
 * for the rest of the chain, so null can also mean that no shape took the id.
 */
function arrowsOf(name: keyof typeof ArrowShapeClass, path: Path, connectionLineWidth = 1) {
  const shapeClass = ArrowShapeClass[name]
  const viewAttributes = { sourceArrowShapeClass: shapeClass, targetArrowShapeClass: shapeClass, connectionLineWidth }
  const context = { relationshipFigure: { viewAttributes, route: { path } } } as RelationshipContext
  return {
    start: relationshipExtensions!.connectionSourceArrow!(context, nothing),
    end: relationshipExtensions!.connectionTargetArrow!(context, nothing),
  }
}

const level: Path = [{ moveTo: { x: 10, y: 0 } }, { lineTo: { x: 90, y: 0 } }]

it('arrows point out of both ends of the line and grow with its width', () => {
  const { start, end } = arrowsOf('Triangle', level, 3)
  // The triangle's back is 2 to either side and its tip 4 ahead; at width 3 that makes 6 and 12,
  // so the tip is at 90 + 12 = 102.
  expect(pathText(end!.path)).toBe('M 90 6 L 102 0 L 90 -6 Z')
  expect(pathText(start!.path)).toBe('M 10 6 L -2 0 L 10 -6 Z')
  expect(arrowsOf('None', level)).toEqual({ start: null, end: null })
})

it('the barbs of hooks are on the same side of the line', () => {
  const { start, end } = arrowsOf('Hook', level)
  expect(pathText(end!.path)).toBe('M 90 -2.5 L 96 0.5 L 90.5 0.5 Z')
  // A half turn alone would put the barb at y = 2.5. The flip before it keeps -2.5, as at the
  // other end.
  expect(pathText(start!.path)).toBe('M 10 -2.5 L 4 0.5 L 9.5 0.5 Z')
})

describe('the direction of an arrow', () => {
  const [a, b, c] = [
    { x: 0, y: 0 },
    { x: 50, y: 0 },
    { x: 50, y: 50 },
  ]

  // Each row gives a path and then the directions at its start and its end. Directions lead out of
  // the line, so a line that sets off to the right has a start arrow pointing left.
  it.each<[string, Path, string | null, string | null]>([
    ['control points', [{ moveTo: a }, { cubicTo: c, cp1: { x: 0, y: 9 }, cp2: b }], 'up', 'down'],
    [
      'the next ones where they lie on the ends',
      [{ moveTo: a }, { cubicTo: c, cp1: a, cp2: c }],
      'up-left',
      'down-right',
    ],
    ['the other control point', [{ moveTo: a }, { cubicTo: c, cp1: b, cp2: c }], 'left', 'down'],
    [
      'the neighbour of an empty segment',
      [{ moveTo: a }, { lineTo: a }, { lineTo: b }, { lineTo: b }],
      'left',
      'right',
    ],
    ['nothing where the line has no extent', [{ moveTo: a }, { lineTo: a }], null, null],
  ])('follows %s', (_name, path, start, end) => {
    const arrows = arrowsOf('Triangle', path)
    expect(directionOf(arrows.start?.path)).toBe(start)
    expect(directionOf(arrows.end?.path)).toBe(end)
  })

  /** From the middle of the triangle's back to its tip. */
  function directionOf(triangle: Path | undefined): string | null {
    // Relies on the order of the triangle's corners: back, tip, back. Closing the path adds no
    // point.
    const [back, tip, otherBack] = (triangle ?? []).flatMap(command =>
      command === 'close' ? [] : 'moveTo' in command ? [command.moveTo] : 'lineTo' in command ? [command.lineTo] : [],
    )
    if (!back || !tip || !otherBack) return null
    // Rounding removes the tiny remainders of the rotation, which would otherwise count as a
    // direction. A zero is then dropped from the text, so a level arrow reads "right" and not
    // "down-right".
    const x = Math.round(tip.x - (back.x + otherBack.x) / 2)
    const y = Math.round(tip.y - (back.y + otherBack.y) / 2)
    return [y && (y > 0 ? 'down' : 'up'), x && (x > 0 ? 'right' : 'left')].filter(Boolean).join('-')
  }
})

it('branch lines leave room for the arrow at their end, unless a structure has set it', () => {
  const { connectionArrowPaddingLevel, connectionArrowLength } = topicExtensions!.viewAttributes!
  const contextFor = (shapeClass: string) =>
    ({ viewAttributes: { connectionTargetArrowShapeClass: shapeClass, connectionLineWidth: 2 } }) as Parameters<
      NonNullable<typeof connectionArrowLength>
    >[0]
  expect(connectionArrowLength!(contextFor(ArrowShapeClass.DoubleArrow), () => 0)).toBe(9)
  expect(connectionArrowLength!(contextFor('unknown'), () => 5)).toBe(5)
  expect(connectionArrowPaddingLevel!(contextFor(ArrowShapeClass.Hook), () => 'None')).toBe('Thin')
  // A hook alone would give "Thin", as above; the level that comes from `next` stays because it
  // isn't "None".
  expect(connectionArrowPaddingLevel!(contextFor(ArrowShapeClass.Hook), () => 'extra-thin')).toBe('extra-thin')
})

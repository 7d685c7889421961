/*
 * Lays out small sheets with a brace map topic and compares the ends of the two brace halves with
 * the measured node and branch. A second part draws a half directly and checks its outline as a
 * closed, tapering shape. Both read the paths through walkPath, so they test end points and widths
 * rather than exact curves.
 */
import { describe, expect, it } from 'vitest'
import { controlBoundsOfPath, walkPath } from '../../basics/geometry/pathWalk'
import type { Point } from '../../basics/geometry/point'
import { topic } from '../../document/commands/testDocument.fixture'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'
import { braceHalfLine } from './braceLine'

const RIGHT = 'org.korva.ui.brace.right'
const LEFT = 'org.korva.ui.brace.left'

function braceMapWith(structureClass: string, ...ids: string[]) {
  const a = topic('a', ...ids.map(id => topic(id)))
  return layOutTopics(sheetWith(topic('root', a).attrs({ structureClass })))
}

/**
 * Reduces the subviews of the first background group to a start and an end point, taken from the
 * first and last segments. No group gives an empty list, but a subview that is not a shape makes
 * the destructured lookup throw.
 */
function halvesOf(views: readonly ViewRecord[]): readonly (readonly [Point, Point])[] {
  const [group] = views
  if (group?.type !== 'group') return []
  return group.subviews.map(view => {
    const ends = view.type === 'shape' ? walkPath(view.path, { line: (a, b) => [a, b], cubic: (a, b) => [a, b] }) : []
    return [ends[0]![0]!, ends.at(-1)![1]!]
  })
}

describe('a brace', () => {
  it.each([
    [RIGHT, 1, 'b c d', [-26, 26]],
    [LEFT, -1, 'b c d', [-26, 26]],
    [RIGHT, 1, 'b', [-10, 10]],
  ])('of the class %s reaches from the topic to its outer children', (structureClass, dx, ids, heights) => {
    const { supplementaries, node, branch } = braceMapWith(structureClass, ...ids.split(' ')).get('a')!
    expect(supplementaries.effectiveStructureClass).toBe(structureClass)
    expect(supplementaries.connectionGroup).toBeNull()
    const edge = node.nodeView.width / 2
    // Both ends are measured from the edge of the node: the near one lies 12 past it, the far one
    // stops short of the children by the arrow spacing.
    const reach = branch.majorSpacing - branch.arrowSpacing
    expect(halvesOf(supplementaries.backgroundViews)).toEqual(
      heights.map(y => [
        { x: dx * (edge + 12), y: 0 },
        { x: dx * (edge + reach), y },
      ]),
    )
  })

  it.each([-60, 60])(
    'tapers off from four line widths to one, with an outline that ends where it began (%d)',
    height => {
      const end = { x: 14, y: height }
      const outline = braceHalfLine({ x: 0, y: 0 }, end, 2, true).fillPath!
      const segments = walkPath(outline, { line: (a, b) => [a, b], cubic: (a, b) => [a, b] })
      expect(segments.at(-1)![1]).toEqual(segments[0]![0])
      // With a line width of 2, four widths are 8, the distance between the two sides. The bounds
      // run from -1 to 15, which is 0 to 14 widened by half a line width at both ends.
      const [side, otherSide] = walkPath(outline, { line: from => from.x })
      expect(Math.abs(side! - otherSide!)).toBe(8)
      const bounds = controlBoundsOfPath(outline)!
      expect([bounds.x, bounds.width]).toEqual([-1, 16])
    },
  )

  it('is missing without children', () => {
    expect(braceMapWith(RIGHT).get('a')?.supplementaries.backgroundViews).toEqual([])
  })
})

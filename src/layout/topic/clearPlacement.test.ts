/*
 * Checks where `placeClearOfFigures` puts a rect: beside a small branch of parent and child, among
 * plain rects, and when its time runs out. The figures hold only node, bounds and child offsets,
 * which is all that the search reads.
 */
import { describe, expect, it } from 'vitest'
import type { TopicFigure } from '../figures/topicFigure'
import { placeClearOfFigures } from './clearPlacement'

function figureOf(nodeView: object, bounds: object, offsets: Record<string, object> = {}) {
  const branch = { bounds, offsetForChildTopicById: new Map(Object.entries(offsets)) }
  return { node: { nodeView }, branch } as unknown as TopicFigure
}

const child = figureOf({ x: -10, y: -10, width: 20, height: 20 }, { x: -10, y: -10, width: 20, height: 20 })
// The child lies right of the parent; above and below the child the branch is empty.
const parent = figureOf(
  { x: -50, y: -40, width: 100, height: 80 },
  { x: -50, y: -40, width: 160, height: 80 },
  { child: { x: 100, y: 0 } },
)
/**
 * Only the child is looked up by id; the parent reaches the search through the obstacle.
 */
const figures = new Map([['child', child]])
const branch = { kind: 'topic', topicFigure: parent, anchorPoint: { x: 0, y: 0 } } as const

describe('placing a rect clear of figures', () => {
  // The parent node spans -40 to 40 vertically. Going down ends at 40 + 5 = 45, going up at -40 -
  // 10 - 5 = -55. The child ends at 10, hence 15 in the third case.
  it.each([
    ['below what it covers', { x: 0, y: 0, width: 10, height: 10 }, { x: 0, y: 45 }],
    ['above it when it starts above the origin', { x: 0, y: -5, width: 10, height: 10 }, { x: 0, y: -55 }],
    ['clear of topics further down the branch', { x: 95, y: 5, width: 10, height: 10 }, { x: 95, y: 15 }],
    ['where it is, between the nodes of a branch', { x: 60, y: 0, width: 10, height: 10 }, { x: 60, y: 0 }],
    ['where it is, touching a node', { x: 0, y: 40, width: 10, height: 10 }, { x: 0, y: 40 }],
  ])('leaves it %s', (_name, rect, expected) => {
    expect(placeClearOfFigures(rect, [branch], figures)).toEqual(expected)
  })

  it('goes on until it covers none of several obstacles', () => {
    const bounds = (y: number) => ({ kind: 'bounds', targetBounds: { x: 0, y, width: 10, height: 10 } }) as const
    // Out of order on purpose: from 3 the rect moves to 15, then 27, then 39, and meets the first
    // obstacle of the list last.
    const obstacles = [bounds(24), bounds(0), bounds(12)]
    expect(placeClearOfFigures({ x: 0, y: 3, width: 5, height: 5 }, obstacles, figures)).toEqual({ x: 0, y: 39 })
  })

  it('gives up when its time has passed', () => {
    let now = 0
    const obstacles = Array.from({ length: 1000 }, (_, index) => ({
      kind: 'bounds' as const,
      targetBounds: { x: 0, y: index * 10, width: 10, height: 10 },
    }))
    // The clock advances by 1 with each reading, so the deadline is 5 and the search stops at 45
    // while still covering something. Without a limit it would run to 10005.
    const options = { performanceNow: () => now++, fastFailTimeout: 5 }
    expect(placeClearOfFigures({ x: 0, y: 0, width: 5, height: 5 }, obstacles, figures, options).y).toBeLessThan(100)
  })
})

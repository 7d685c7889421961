import { expect, it } from 'vitest'
import { calloutOffsetForTopic } from './calloutPlacement'
import { type SketchedTopic, sketchedContext } from './sketchedBranch.fixture'

const small: SketchedTopic = { id: 'callout', size: [40, 20] }
const wide: SketchedTopic = { id: 'callout', size: [160, 20] }

it.each<[string, SketchedTopic, { x: number; y: number }]>([
  ['above its topic', small, { x: 0, y: -35 }],
  ['from the start of its topic when it is wider, above the children too', wide, { x: 30, y: -55 }],
  ['where the user has put it', { ...small, position: { x: 30, y: 200 } }, { x: 30, y: 200 }],
  ['below what the user has put it on', { ...small, position: { x: 0, y: 15 } }, { x: 0, y: 35 }],
  [
    'where the user has put it, however wide its labels are',
    { ...small, position: { x: 30, y: 200 }, branchBounds: { x: -50, y: -10, width: 100, height: 30 } },
    { x: 30, y: 200 },
  ],
])('a callout stands %s', (_name, callout, place) => {
  const child: SketchedTopic = { id: 'child', size: [40, 20] }
  const context = sketchedContext({ size: [100, 40], direction: 'right', children: [child], callout })
  const offsets = new Map([['child', { x: 96, y: -30 }]])
  const offset = calloutOffsetForTopic(context, offsets, { secondaryGrowthDirection: 'down' })
  expect(offset).toEqual(place)
})

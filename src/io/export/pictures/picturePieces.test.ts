import { expect, it } from 'vitest'
import { pathForRect } from '../../../basics/geometry/path'
import type { GroupView, ViewRecord } from '../../../toolkit/view/viewRecord'
import { piecesOfPicture } from './picturePieces'

const HEIGHT = 100_000

it('a large picture comes in pieces that hold all that may show in them, and little else', () => {
  const dots = Array.from(
    { length: 2000 },
    (_, index): ViewRecord => ({
      id: `dot-${index}`,
      type: 'group',
      y: index * 50 - 300,
      subviews: [{ id: `shape-${index}`, type: 'shape', path: pathForRect({ x: 0, y: 0, width: 9, height: 9 }) }],
    }),
  )
  const line: ViewRecord = { id: 'line', type: 'shape', path: pathForRect({ x: 0, y: -300, width: 1, height: HEIGHT }) }
  const text: ViewRecord = { id: 'text of unknown height', type: 'text', content: [] }
  const picture: GroupView & { height: number } = {
    id: 'picture',
    type: 'group',
    y: 300,
    height: HEIGHT,
    subviews: [line, ...dots, text],
  }

  const pieces = piecesOfPicture(picture)
  for (const [index, { subviews }] of pieces.entries()) {
    const isWithin = (_: ViewRecord, dot: number) => Math.floor((dot * 50 * pieces.length) / HEIGHT) === index
    const missing = [line, ...dots.filter(isWithin), text].filter(view => !subviews.includes(view))
    expect(missing).toEqual([])
    expect(subviews.length).toBeLessThan(700)
  }
  expect(pieces).toHaveLength(3)
})

/*
 * Checks how a picture is divided by its number of views, which views each piece keeps, and how
 * far its contents reach. The first test spreads 2000 dots along one axis and looks for dots that
 * a piece lacks. The second works with a few views at a time, so that one piece covers the picture
 * and its contents can be compared with exact numbers.
 */
import { expect, it } from 'vitest'
import { translationOf } from '../../../basics/geometry/affineTransform'
import { pathForRect } from '../../../basics/geometry/path'
import { doRectsIntersect, intersectionOfRects, type Rect, zeroRect } from '../../../basics/geometry/rect'
import { BACKGROUND_VIEW_ID } from '../../../layout/composition/exportContent'
import type { PlacedGroupView } from '../../../layout/figures/topicNode'
import type { ShapeView, ViewRecord } from '../../../toolkit/view/viewRecord'
import { piecesOfPicture } from './picturePieces'

const WIDTH = 160_000
const HEIGHT = 100_000

const pictureOf = (subviews: readonly ViewRecord[]): PlacedGroupView => ({
  id: 'picture',
  type: 'group',
  x: 50_000,
  y: 300,
  width: WIDTH,
  height: HEIGHT,
  subviews,
})

// With the line and the text there are 2002 views, and 2002 / 800 rounds to 3 rows. Tall: each row
// holds about a third of the dots, too few to divide again, which makes 3 pieces. Wide: the middle
// row holds all dots and is divided in 3, while the rows above and below hold the text alone,
// which makes 1 + 3 + 1 = 5.
it.each([
  ['tall', (along: number, across: number) => ({ x: across, y: along }), 3],
  ['wide', (along: number, across: number) => ({ x: along, y: across }), 5],
])('a large %s picture comes in pieces that hold all that may show in them, and little else', (_, placeAt, count) => {
  const dots = Array.from(
    { length: 2000 },
    (_, index): ViewRecord => ({
      id: `dot-${index}`,
      type: 'group',
      ...placeAt(index * 50, HEIGHT / 2),
      subviews: [{ id: `shape-${index}`, type: 'shape', path: pathForRect({ x: 0, y: 0, width: 9, height: 9 }) }],
    }),
  )
  const { x, y } = placeAt(HEIGHT, 1)
  const line: ViewRecord = {
    id: 'line',
    type: 'shape',
    path: pathForRect({ ...placeAt(0, HEIGHT / 2), width: x, height: y }),
  }
  // Without a width and height it may show anywhere, so each piece has to keep it.
  const text: ViewRecord = { id: 'text of unknown size', type: 'text', content: [] }

  const rows = piecesOfPicture({ ...pictureOf([line, ...dots, text]), x: 0, y: 0, width: HEIGHT })
  for (const [row, pieces] of rows.entries()) {
    const height = HEIGHT / rows.length
    const width = HEIGHT / pieces.length
    for (const [column, { view: piece }] of pieces.entries()) {
      const area = { x: column * width, y: row * height, width, height }
      const isWithin = ({ x = 0, y = 0 }: ViewRecord) => doRectsIntersect(area, { x, y, width: 9, height: 9 })
      const missing = [...dots.filter(isWithin), text].filter(view => !piece.subviews.includes(view))
      expect(missing).toEqual([])
      // A third of the dots is about 667; the overhang of 200 adds up to 4 from beyond each end,
      // at one dot in 50 units.
      expect(piece.subviews.length).toBeLessThan(700)
    }
  }
  expect(rows.flat()).toHaveLength(count)
  // The line runs along the dots, so it crosses the three rows of the tall picture, or the three
  // pieces in the middle row of the wide one.
  expect(rows.flat().filter(({ view }) => view.subviews.includes(line))).toHaveLength(3)
})

it('tells where there is more than the plain background, with shadows, thick lines and large letters', () => {
  const shapeAt = (id: string, rect: Rect): ShapeView => ({ id, type: 'shape', path: pathForRect(rect) })
  const background = shapeAt(BACKGROUND_VIEW_ID, { x: -50_000, y: -300, width: WIDTH, height: HEIGHT })
  const topic = shapeAt('topic', { x: 0, y: 700, width: 90, height: 40 })
  const letter: ViewRecord = { id: 'letter', type: 'text', content: [], x: 0, y: 700, width: 90, height: 400 }
  const [whole, nothing] = [{ x: 0, y: 0, width: WIDTH, height: HEIGHT }, zeroRect]
  // The picture's own place counts: the topic lies at 50,000 and 300 + 700 = 1000, and 200 more on
  // each side gives 49,800 and 800. A line width of 300 adds twice as much, 800 in all; the letter
  // adds its height of 400, 600 in all.
  const cases: [ViewRecord[], Rect][] = [
    [[background], nothing],
    [[background, topic], { x: 49_800, y: 800, width: 490, height: 440 }],
    [[background, { ...topic, lineWidth: 300 }], { x: 49_200, y: 200, width: 1690, height: 1640 }],
    [[background, letter], { x: 49_400, y: 400, width: 1290, height: 1600 }],
    [[background, { ...topic, transform: translationOf(9, 9) }], whole],
    [[background, topic, { id: 'picture of unknown size', type: 'image', src: '' }], whole],
  ]
  for (const [views, expected] of cases) {
    const [[piece] = []] = piecesOfPicture(pictureOf(views))
    expect(intersectionOfRects(piece!.contents, whole)).toEqual(expected)
    expect(piece!.view.subviews).toEqual(views)
  }
})

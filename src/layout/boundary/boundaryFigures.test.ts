/*
 * Tests boundaries through whole layout runs instead of calling single steps. `layOut` puts the
 * topics a, b and c under one root, adds the boundaries of the test and returns the figures
 * together with the repository and the layout, so that a test can change something and lay out
 * again. Ranges are given by child indexes that include both ends. The `framed` extension gives
 * each body paddings of 9, from which most of the expected numbers follow.
 */
import { expect, it } from 'vitest'
import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { bottomOf, isRectInside, rectOf, topOf } from '../../basics/geometry/rect'
import type { BoundaryPatch, TopicPatch } from '../../document/repository/patches'
import { commitBoundaryPatch } from '../../document/repository/patchTransactions'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { BoundaryFigure } from '../figures/boundaryFigure'
import { absoluteBoundsOfBoundary, absoluteBranchBoundsOf } from '../queries/figureBounds'
import { makeTestLayout, sheetOf } from '../sheet/layoutOnce.fixture'

const NINE = { left: 9, top: 9, right: 9, bottom: 9 }

/** A frame 9 away from its content. */
const framed: LayoutExtensions = {
  boundaryExtensions: { bodyShape: (_context, next) => ({ ...next(), paddings: NINE }) },
}

function layOut(boundaries: readonly BoundaryPatch[], extensions: readonly LayoutExtensions[] = [], more?: TopicPatch) {
  const children = ['a', 'b', 'c'].map(id => ({ id, title: id }))
  const repository = createRepositoryFromPatch({
    sheets: [{ id: 'sheet', rootTopic: { id: 'root', title: 'root', children, boundaries, ...more } }],
  })
  const layout = makeTestLayout([...extensions, framed])
  const figure = layout.layOut({ sheet: sheetOf(repository) })
  // Throws for an unknown id, so that a missing figure is reported by name and not as a failed
  // read of a property.
  const boundary = (id: string): BoundaryFigure => {
    const found = figure.boundaryFigureByBoundaryId.get(id)
    if (!found) throw new Error(`No boundary ${id}`)
    return found
  }
  const branchOf = (topicId: string) => {
    const found = figure.topicFigureByTopicId.get(topicId)
    if (!found) throw new Error(`No topic ${topicId}`)
    return absoluteBranchBoundsOf(found)
  }
  return { repository, layout, figure, boundary, branchOf }
}

it('keeps its frame and its title clear of the topics around it', () => {
  const { boundary, branchOf } = layOut([{ id: 'frame', title: 'title', rangeStart: 1, rangeEnd: 2 }])
  const { body, title, outerPaddingsForChildTopicById } = boundary('frame')
  // 5 letters, 6 wide and 12 high, with the paddings of the tab.
  expect(rectOf(title.titleView)).toEqual({ x: body.bodyView.x + 16, y: body.bodyView.y - 20, width: 50, height: 20 })
  expect(title.titleView.opacity).toBe(1)
  // The frame leaves its title no room.
  expect(title.titleMaxWidth).toBe(1)
  // The 29 above b are 9 for the frame and 20 for the title on top of it. Between b and c the
  // boundary asks for nothing, because only the first and the last child keep a distance from the
  // ends of the range.
  expect(outerPaddingsForChildTopicById.get('b')).toMatchObject({ top: 29, bottom: 0 })
  expect(outerPaddingsForChildTopicById.get('c')).toMatchObject({ top: 0, bottom: 9 })

  const bounds = absoluteBoundsOfBoundary(boundary('frame'))
  expect(topOf(bounds)).toBeGreaterThan(bottomOf(branchOf('a')))
  expect(isRectInside(bounds, branchOf('b')) && isRectInside(bounds, branchOf('c'))).toBe(true)
})

it('leaves room to click on for a missing title, but none around it', () => {
  const { title, body, bounds } = layOut([{ id: 'frame', rangeStart: 0, rangeEnd: 2 }]).boundary('frame')
  expect(title.titleView).toMatchObject({ opacity: 0, height: 20, width: title.titleMaxWidth + 20 })
  expect(title.titleMaxWidth).toBeLessThan(48)
  // The hidden title keeps its 20 in height as a view, but the bounds leave it out.
  expect(bounds).toEqual(rectOf(body.bodyView))
})

it('surrounds inner boundaries without adding up what they need', () => {
  const { boundary, figure } = layOut([
    { id: 'outer', rangeStart: 0, rangeEnd: 1 },
    { id: 'inner', rangeStart: 1, rangeEnd: 1 },
    { id: 'branch', rangeType: 'parent' },
    { id: 'around branch', rangeType: 'parent' },
  ])
  // From the inside out: each boundary has to contain the one before it. Of two boundaries around
  // the same branch, the later one in the list is the outer one.
  const order = ['inner', 'outer', 'branch', 'around branch']
  for (const [index, id] of order.entries()) {
    const inner = order[index - 1]
    if (inner) expect(isRectInside(boundary(id).bounds, boundary(inner).bounds), id).toBe(true)
  }
  const paddings = figure.topicFigureByTopicId.get('root')?.outerPaddingsForChildTopicById
  // The inner frame stands out 9 to the side of b, and the outer frame lies another 9 beyond it,
  // so a needs 18 at its sides too. Above a there is only the outer frame.
  expect(paddings?.get('a')).toEqual({ left: 18, top: 9, right: 18, bottom: 0 })
  // Below b the inner boundary asks for 9 and the outer one for 18, which already includes those
  // 9. The result is the larger number, 18, and not 27.
  expect(paddings?.get('b')).toEqual({ left: 18, top: 9, right: 18, bottom: 18 })
  expect(paddings?.get('c')).toEqual({ left: 0, top: 0, right: 0, bottom: 0 })
})

it('asks for room at the ends of its range in the direction in which the range grows', () => {
  const rightwards: LayoutExtensions = {
    topicExtensions: {
      // An entry for a is enough, since a boundary takes its direction from the first child that
      // it covers.
      layoutFactors: (_context, next) => ({
        ...next(),
        rangeGrowthDirectionForChildTopicById: new Map([['a', 'right']]),
      }),
      // Places the children 99 apart in a row, so that their positions agree with the direction
      // set above. Topics other than the root keep their usual branch.
      branch: ({ topicId }, next) =>
        topicId === 'root'
          ? {
              ...next(),
              offsetForChildTopicById: new Map(['a', 'b', 'c'].map((id, index) => [id, { x: 99 * index, y: 0 }])),
            }
          : next(),
    },
  }
  const { outerPaddingsForChildTopicById } = layOut(
    [{ id: 'frame', rangeStart: 0, rangeEnd: 1 }],
    [rightwards],
  ).boundary('frame')
  // The ends of the range are now left and right: a keeps 9 on its left, b on its right, and
  // nothing is asked for between them. Top and bottom hold for both.
  expect(outerPaddingsForChildTopicById.get('a')).toEqual({ left: 9, top: 9, right: 0, bottom: 9 })
  expect(outerPaddingsForChildTopicById.get('b')).toEqual({ left: 0, top: 9, right: 9, bottom: 9 })
})

it('can be the end of a relationship in the middle of its body', () => {
  const { boundary, figure } = layOut([{ id: 'frame', title: 'title', rangeStart: 0, rangeEnd: 0 }])
  const { anchorPoint, body } = boundary('frame')
  const end = figure.relationshipEndFigureByRelationshipEndId.get('frame')
  // The body lies relative to the anchor point, which is therefore added. The title does not shift
  // the aim, as the middle is that of the body and not of the bounds.
  expect(end?.anchorPoint).toEqual({
    x: anchorPoint.x + body.bodyView.x + body.bodyView.width / 2,
    y: anchorPoint.y + body.bodyView.y + body.bodyView.height / 2,
  })
})

it('fades its fill twice: by the color and by the opacity', () => {
  const { viewAttributes } = layOut([
    { id: 'frame', rangeStart: 0, rangeEnd: 0, fillColor: '#ff000080', fillOpacity: '0.5', lineColor: 'red' },
  ]).boundary('frame')
  // The last two digits, 80, are 128 of 255, and the opacity halves that to about 0.25.
  expect(viewAttributes.bodyBackgroundFillColor).toEqual({ r: 255, g: 0, b: 0, a: (0.5 * 128) / 255 })
  // The color name does not come through: the line is black. Its alpha is left open here.
  expect(viewAttributes.bodyBorderLineColor).toMatchObject({ r: 0, g: 0, b: 0 })
})

it('has a tab in the very color of its line', () => {
  const { title } = layOut([
    { id: 'frame', title: 'title', rangeStart: 0, rangeEnd: 0, lineColor: '#00000080' },
  ]).boundary('frame')
  expect(title.titleBackgroundView).toMatchObject({ fillColor: { r: 0, g: 0, b: 0, a: 128 / 255 } })
})

it('has a tab that stands on its border', () => {
  const { title, body, viewAttributes } = layOut([
    { id: 'frame', title: 'title', rangeStart: 0, rangeEnd: 0, lineWidth: '3' },
  ]).boundary('frame')
  const tab = controlBoundsOfPath(title.titleBackground?.path ?? [])
  expect(viewAttributes.bodyBorderLineWidth).toBe(3)
  // The path of the tab is relative to the title view, so the y of that view is added before
  // comparing with the top of the body. The line width of 3 causes no gap or overlap.
  expect(title.titleView.y! + bottomOf(tab!)).toBe(body.bodyView.y)
})

it('changes alone while its title is typed', () => {
  const { repository, layout, figure } = layOut([
    { id: 'typed', title: 'x', rangeStart: 0, rangeEnd: 0 },
    { id: 'other', title: 'x', rangeStart: 2, rangeEnd: 2 },
  ])
  const typed = commitBoundaryPatch(repository, { id: 'typed', title: 'y' })
  const next = layout.layOut({ sheet: sheetOf(typed) })
  expect(next.boundaryFigureByBoundaryId.get('typed')?.viewAttributes.transformedTitleText).toBe('y')
  // `toBe` asks for the very same object: the other boundary has to be reused, not computed again
  // with equal values.
  expect(next.boundaryFigureByBoundaryId.get('other')).toBe(figure.boundaryFigureByBoundaryId.get('other'))
  // Both titles have one letter and thus the same size, so the topics need no new places.
  expect(next.topicFigureByTopicId).toBe(figure.topicFigureByTopicId)
})

/*
 * Checks how a map divides its topics between two sides, and how the stored number of topics on
 * the right follows when topics come and go. The first group lays out sheets and compares sides,
 * offsets and drop targets; where a division depends on the layout before it, one layout function
 * is used for several sheets in a row. The second group changes documents: a layout of the sheet
 * before the change supplies the figures, and the count written afterwards is compared. Sides are
 * mostly compared as short strings read from the computed offsets.
 */
import { describe, expect, it } from 'vitest'
import type { BoundaryBuilder } from '../../document/commands/builders/boundaryBuilder'
import { boundary, topic } from '../../document/commands/testDocument.fixture'
import type { InsertPosition } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor } from '../../document/views/unbalancedMap'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { connectionPointOnNode } from '../../layout/topic/connections/connectionPoints'
import { layOutTopics, makeTopicLayout, sheetWith } from '../layOutTopics.fixture'
import { withHorizontalConnectionPoints } from './map'
import { adjustUnbalancedRightCount, type NewTopicsPlacement, writeUnbalancedRightCount } from './mapRightSideCount'

const UNBALANCED = 'org.korva.ui.map.unbalanced'

/**
 * Each character of `ids` becomes a main topic, so 'abc' gives three. With null no count is stored
 * at all, which is different from a stored count of 0.
 */
function mapOf(
  ids: string,
  storedCount: number | null = null,
  structureClass = UNBALANCED,
  ...boundaries: readonly BoundaryBuilder[]
) {
  // `Array.from` passes an index as second argument, and the arrow function keeps that away from
  // `topic`.
  const root = topic('root', ...Array.from(ids, id => topic(id)))
  root.attrs({ structureClass }).boundaries(boundaries)
  if (storedCount !== null) root.extensionBy(UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor(storedCount))
  return sheetWith(root)
}

/** Who stands on each side, from the top: "left | right". */
function sidesOf(figures: ReadonlyMap<string, TopicFigure>): string {
  // Sorted by height and not by index, because the left side runs upwards: with d and e on the
  // left, e stands higher and the string begins with 'ed'.
  const children = [...(figures.get('root')?.branch.offsetForChildTopicById ?? [])].sort((a, b) => a[1].y - b[1].y)
  // An offset of exactly zero counts as right, as it does in the map itself.
  const sideOf = (isLeft: boolean) => children.flatMap(([id, { x }]) => (x < 0 === isLeft ? [id] : [])).join('')
  return `${sideOf(true)} | ${sideOf(false)}`
}

describe('a map', () => {
  it('runs clockwise from the top right, and its topics grow away from the middle', () => {
    // The root has no class of its own and becomes a map by the fallback for root topics.
    const figures = layOutTopics(sheetWith(topic('root', ...Array.from('abcde', id => topic(id, topic(`${id}1`))))))
    expect(sidesOf(figures)).toBe('ed | abc')
    expect(figures.get('a')?.layoutFactors.primaryGrowthDirection).toBe('right')
    expect(figures.get('e1')?.supplementaries.effectiveStructureClass).toBe('org.korva.ui.logic.left')
    expect(figures.get('e1')!.anchorPoint.x).toBeLessThan(figures.get('e')!.anchorPoint.x)
  })

  it('expects the branches of a new map where they end up, and lays them out once', () => {
    const laidOut: string[] = []
    // Notes the id whenever a branch is computed. The root is left out, so the list tells about
    // the branches below it.
    const noting: LayoutExtensions = {
      topicExtensions: {
        branch({ topicId }, next) {
          if (topicId !== 'root') laidOut.push(topicId)
          return next()
        },
      },
    }
    // One topic with 30 subtopics outweighs the three others, so a division by number alone, two
    // and two, would be wrong here.
    const large = topic('a', ...Array.from({ length: 30 }, (_, index) => topic(`a${index}`)))
    const figures = layOutTopics(sheetWith(topic('root', large, topic('b'), topic('c'), topic('d'))), noting)
    expect(sidesOf(figures)).toBe('dcb | a')
    // A set drops repeated ids. Equal sizes therefore mean that no branch was laid out twice.
    expect(laidOut).toHaveLength(new Set(laidOut).size)
  })

  it.each([
    ['stay while the map is hardly lower with others', 'org.korva.ui.map.clockwise', [0, 0, 0, 0, 0], 'edc | ab'],
    ['change when the map becomes much lower', 'org.korva.ui.map.clockwise', [20, 10, 0, 0], 'dcb | a'],
    ['stay in an unbalanced map, however high one becomes', 'org.korva.ui.map.unbalanced', [20, 10, 0, 0], 'dc | ab'],
  ])('has sides that %s', (_name, structureClass, countsOfSubtopics, sides) => {
    // The numbers are counts of subtopics for a, b, c and so on; [20, 10, 0, 0] makes a and b high
    // and leaves c and d bare.
    const map = (counts: readonly number[]) => {
      const mainTopics = counts.map((count, index) =>
        topic('abcde'.charAt(index), ...Array.from({ length: count }, (_, number) => topic(`${index}.${number}`))),
      )
      return sheetWith(topic('root', ...mainTopics).attrs({ structureClass }))
    }
    // One layout function for both sheets, because the second division depends on the first. Five
    // bare topics stay 'edc | ab' after four of them had been divided two and two, although a
    // fresh layout gives 'ed | abc'.
    const layOut = makeTopicLayout()
    expect(sidesOf(layOut(map([0, 0, 0, 0])))).toBe('dc | ab')
    expect(sidesOf(layOut(map(countsOfSubtopics)))).toBe(sides)
    // Opened anew, it is divided by its heights alone.
    expect(sidesOf(layOutTopics(map([0, 0, 0, 0, 0])))).toBe('ed | abc')
  })

  it('has its topics back on their sides when a move is taken back', () => {
    const layOut = makeTopicLayout()
    // A division cuts the list at one index. In 'acb' the cut comes after a, so c and b are both
    // on the left, with b above c. Going back to 'abc' has to bring b back to the right, although
    // the layout just before had it on the left.
    const balanced = (ids: string) => sidesOf(layOut(mapOf(ids, null, 'org.korva.ui.map.clockwise')))
    expect(['abc', 'acb', 'abc'].map(balanced)).toEqual(['c | ab', 'bc | a', 'c | ab'])
  })

  it('has its topics back on their sides when a boundary is taken back', () => {
    const layOut = makeTopicLayout()
    // The boundary spans b, c and d, which would otherwise lie on both sides of the cut. It keeps
    // them together on the right, and without it the old division has to return.
    const sidesWith = (...boundaries: readonly BoundaryBuilder[]) =>
      sidesOf(layOut(mapOf('abcd', null, UNBALANCED, ...boundaries)))
    expect([sidesWith(), sidesWith(boundary('frame', 1, 3)), sidesWith()]).toEqual(['dc | ab', ' | abcd', 'dc | ab'])
  })

  it('uses both sides when it is written topic by topic without a count', () => {
    const layOut = makeTopicLayout()
    // Lays out 'a', then 'ab', and so on up to eight topics with the same function, as if somebody
    // typed them one after the other. Only the last division is compared.
    const growing = Array.from('abcdefgh', (_, index) => layOut(mapOf('abcdefgh'.slice(0, index + 1))))
    expect(growing.map(sidesOf).at(-1)).toBe('hgfed | abc')
  })

  it.each([
    ['org.korva.ui.map', 'a', [-65]],
    ['org.korva.ui.map.unbalanced.symmetric', 'a', [0]],
    ['org.korva.ui.map.anticlockwise', 'ab', [-65, 65]],
  ])('of the class %s places %s at a quiet distance', (structureClass, ids, heights) => {
    const { offsetForChildTopicById } = layOutTopics(mapOf(ids, null, structureClass)).get('root')!.branch
    // Adding 0 turns -0 into 0, which `toEqual` would otherwise tell apart.
    expect(Array.from(offsetForChildTopicById.values(), ({ y }) => y + 0)).toEqual(heights)
  })

  it('offers a place on each side, also past a stored count that is too large', () => {
    // A count of 9 with two topics is cut down to 2, so both stand on the right.
    const { branch, supplementaries } = layOutTopics(mapOf('ab', 9)).get('root')!
    expect(branch.countOfFirstHalf).toBe(2)
    // Two topics on the right leave three places, before, between and behind them. The empty left
    // side has one, whose index 2 is the same as that of the last place on the right; just the
    // prefix of the id tells them apart.
    expect(supplementaries.dropTargets.map(({ drop }) => [drop.id, drop.insertionIndex])).toEqual([
      ['first-half:root:0', 0],
      ['first-half:root:1', 1],
      ['first-half:root:2', 2],
      ['second-half:root-childless', 2],
    ])
  })

  it('leaves a topic where the user has put it, without pushing the others outwards', () => {
    // With null, b is placed by the layout, which gives the positions to compare with.
    const free = (position: { x: number; y: number } | null) => {
      const root = topic('root', topic('a'), topic('b', topic('b1')).attrs({ position }))
      return sheetWith(root).asMutable().attrs({ topicPositioning: 'free' }).commit()
    }
    const before = layOutTopics(free(null))
    const after = layOutTopics(free({ x: -300, y: 40 }))
    expect(after.get('b')?.anchorPoint).toEqual({ x: -300, y: 40 })
    // By its index b might belong to either half, but a position left of the middle makes it grow
    // to the left.
    expect(after.get('b')?.layoutFactors.primaryGrowthDirection).toBe('left')
    expect(after.get('a')?.anchorPoint).toEqual(before.get('a')?.anchorPoint)
  })

  it('lets lines leave the two sides of a symmetric node at its very edge', () => {
    const { node } = layOutTopics(mapOf('a')).get('root')!
    // Anchor and expansion are not zero, so a shift that was forgotten or applied twice would move
    // the point.
    const thickNode = {
      ...node,
      nodeConnectiveAnchorPoint: { x: 3, y: 4 },
      nodeConnectiveBoundingPathExpansion: { left: 2, top: 2, right: 2, bottom: 2 },
    }
    for (const side of ['left', 'right'] as const) {
      // The adapted node stores points without anchor and expansion, and looking them up adds both
      // again. The result has to match the point on the unchanged node.
      const point = connectionPointOnNode(withHorizontalConnectionPoints(thickNode), side)
      expect(point).toEqual(connectionPointOnNode(thickNode, side))
    }
  })
})

describe('the number of topics on the right of an unbalanced map', () => {
  /** As an org chart does on the right side. */
  const growingDown: LayoutExtensions = {
    topicExtensions: {
      // Topic a stands on the right but grows down. Its side can't be told from its growth
      // direction, which the cases with a as neighbour rely on.
      layoutFactors: ({ topicId }, next) => (topicId === 'a' ? { ...next(), primaryGrowthDirection: 'down' } : next()),
    },
  }
  // Null means that no count is stored, so a count that was removed can be told from one of 0.
  const storedCountOf = (view: ReturnType<typeof sheetWith>) =>
    view.rootTopic.extensionBy(UNBALANCED_MAP_EXTENSION)?.content ?? null
  const contentFor = (count: number) => unbalancedMapExtensionFor(count).content
  // Adds the topic to a changed copy and returns the sheet of that copy; the sheet passed in can
  // still be laid out as it was.
  const withNewTopic = ({ rootTopic }: SheetView, position?: InsertPosition | null) =>
    rootTopic
      .asMutable()
      .addChildren([topic('new')], position)
      .commit().ownerSheet

  it.each<[string, string, number | null, NewTopicsPlacement, number]>([
    ['joins the right side until it is full', 'ab', 2, {}, 3],
    ['goes to the left when the right side is full', 'abc', 3, {}, 3],
    ['goes to the left behind a topic there, also while the right side has room', 'abc', 2, {}, 2],
    ['counts on from what the map shows', 'ab', null, {}, 3],
    ['goes to the right before a topic there', 'abcd', 3, { before: 'c' }, 4],
    ['goes to the left before a topic there', 'abcd', 3, { before: 'd' }, 3],
    ['goes to the right behind a topic there that grows down', 'abcd', 2, { after: 'a' }, 3],
    ['goes to the left behind a topic there', 'abcd', 2, { after: 'c' }, 2],
    ['goes to the left behind the last one of a right side that is just full', 'abc', 3, { after: 'c' }, 3],
    ['goes to the right behind another one of a right side that is just full', 'abc', 3, { after: 'a' }, 4],
    ['goes to the right of the point where it is dropped', 'abcd', 3, { insertPoint: { x: 1, y: 0 } }, 4],
    ['goes to the left of the point where it is dropped', 'abcd', 1, { insertPoint: { x: -1, y: 0 } }, 1],
  ])('is kept when a new topic %s', (_name, ids, storedCount, placement, count) => {
    // The figures show the map without the new topic, while the count is written to the sheet that
    // has it. The sides of the neighbours are therefore those the user saw at the moment of the
    // change.
    const before = mapOf(ids, storedCount)
    const figures = { topicFigureByTopicId: layOutTopics(before, growingDown) }
    // Puts the topic into the document where the placement says. A point has no neighbour, so the
    // topic goes in at the stored count, the border of both sides: at index 3 of 'abcd' with x = 1
    // it joins the right, and 3 becomes 4.
    const position = placement.before
      ? { before: { id: placement.before } }
      : placement.after
        ? { after: { id: placement.after } }
        : placement.insertPoint && { at: storedCount ?? 0 }
    const grown = withNewTopic(before, position)
    expect(storedCountOf(writeUnbalancedRightCount(grown, ['new'], figures, 'root', placement))).toEqual(
      contentFor(count),
    )
  })

  // Just topics leaving the right lower the count: of a and d, only a stood there, so 3 becomes 2.
  // Without a stored count the layout supplies it: 'abcde' shows three on the right, and 1 remains
  // after a and b. An id given twice counts once.
  it.each([
    ['abcd', 3, ['a', 'd'], 2],
    ['abcd', 3, ['d'], 3],
    ['abcde', null, ['a', 'b'], 1],
    ['ab', 1, ['a', 'a'], 0],
    ['ab', 1, ['a', 'b'], null],
  ])('of %s with %s stored is kept when %j leave, unless no topic is left', (ids, storedCount, leaving, count) => {
    const before = mapOf(ids, storedCount)
    const figures = { topicFigureByTopicId: layOutTopics(before, growingDown) }
    const after = storedCountOf(adjustUnbalancedRightCount(before, leaving, figures))
    expect(after).toEqual(count === null ? null : contentFor(count))
  })

  it('includes those that a boundary keeps there', () => {
    // The stored count is 1, but the boundary around a and b keeps both on the right. Counting
    // starts from these 2: without a it is 1, and with a topic dropped on the right it is 3.
    const before = mapOf('abcd', 1, UNBALANCED, boundary('frame', 0, 1))
    const figures = { topicFigureByTopicId: layOutTopics(before) }
    expect(storedCountOf(adjustUnbalancedRightCount(before, ['a'], figures))).toEqual(contentFor(1))
    const grown = withNewTopic(before, { after: { id: 'b' } })
    const placement = { insertPoint: { x: 1, y: 0 } }
    expect(storedCountOf(writeUnbalancedRightCount(grown, ['new'], figures, 'root', placement))).toEqual(contentFor(3))
  })

  it('leaves out those again when topics have come on the left meanwhile', () => {
    // The boundary around b, c and d holds four topics on the right although 2 is stored. The new
    // topic lands on the left, and the count has to stay 2 instead of becoming 4.
    const before = mapOf('abcd', 2, UNBALANCED, boundary('frame', 1, 3))
    const figures = { topicFigureByTopicId: layOutTopics(before) }
    const grown = withNewTopic(before)
    expect(sidesOf(layOutTopics(grown))).toBe('new | abcd')
    expect(storedCountOf(writeUnbalancedRightCount(grown, ['new'], figures, 'root'))).toEqual(contentFor(2))
  })

  it('is forgotten when topics come or go in another structure', () => {
    // A count of 2 is left over in a sheet that is now a logic chart. Topics that come or go there
    // would make it outdated, so both functions remove it.
    const chart = mapOf('abcd', 2, 'org.korva.ui.logic.right')
    const figures = { topicFigureByTopicId: layOutTopics(chart) }
    expect(storedCountOf(writeUnbalancedRightCount(chart, ['d'], figures, 'root'))).toBeNull()
    expect(storedCountOf(adjustUnbalancedRightCount(chart, ['a'], figures))).toBeNull()
  })

  it('is not stored for other maps, nor without a layout', () => {
    const balanced = mapOf('ab', null, 'org.korva.ui.map.clockwise')
    const figures = { topicFigureByTopicId: layOutTopics(balanced) }
    // `toBe` asks for the very same view: where there is nothing to store, no changed copy is
    // made.
    expect(writeUnbalancedRightCount(balanced, ['b'], figures, 'root')).toBe(balanced)
    expect(adjustUnbalancedRightCount(balanced, ['b'], figures)).toBe(balanced)
    const unbalanced = mapOf('ab')
    expect(writeUnbalancedRightCount(unbalanced, ['b'], null, 'root')).toBe(unbalanced)
  })
})

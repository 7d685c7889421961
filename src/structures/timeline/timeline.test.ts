/*
 * Lays out small sheets with timelines and checks the resulting figures instead of single
 * functions. One sample root serves most tests: a helper gives it a structure class and returns
 * the figures by topic id, from which the tests read positions, growth directions, drop indicators
 * and offered classes. The first group repeats for eight classes what holds along any axis; the
 * later tests look into distances, boundaries, nesting in other structures and arrow keys. Places
 * of different topics can be compared only after each is moved by the anchor point of its figure.
 */
import { describe, expect, it } from 'vitest'
import { insetsOf } from '../../basics/geometry/insets'
import { translate } from '../../basics/geometry/point'
import {
  bottomOf,
  centerOf,
  doRectsIntersect,
  isPointInside,
  leftOf,
  type Rect,
  rectOf,
  rightOf,
  topOf,
} from '../../basics/geometry/rect'
import type { BoundaryBuilder } from '../../document/commands/builders/boundaryBuilder'
import { boundary, topic } from '../../document/commands/testDocument.fixture'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { TimelineStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { dropIndicatorsOf, layOutTopics, sheetWith } from '../layOutTopics.fixture'

const { Horizontal, HorizontalRTL, Vertical, VerticalBTT, SidedHorizontal, SidedHorizontalRTL } = TimelineStructureClass
const { SymmetricVertical, SymmetricVerticalBTT } = TimelineStructureClass
type Figures = ReadonlyMap<string, TopicFigure>

/** The first node has a wide branch, and the last one is wide itself. */
function sampleRoot(...boundariesOfA: readonly BoundaryBuilder[]) {
  // The children of the root get the indexes 0 for a, 1 for b and 2 for the last one; the ranges
  // of the boundaries below count on this order.
  const a = topic('a', topic('a1', topic('a rather wide subtopic')), topic('a2')).boundaries(boundariesOfA)
  return topic('root', a, topic('b', topic('b1')), topic('last of them all'))
}

function timelineOf(structureClass: string, root = sampleRoot()): Figures {
  return layOutTopics(sheetWith(root.attrs({ structureClass })))
}

/**
 * A node's view is relative to the anchor point of its topic, so it must be moved there before
 * nodes of different topics can be compared.
 */
const placedNode = ({ node, anchorPoint }: TopicFigure): Rect => translate(rectOf(node.nodeView), anchorPoint)

/**
 * Unit vectors on the sheet, where y grows downwards.
 */
const [RIGHT, LEFT, DOWN, UP] = [
  { x: 1, y: 0 },
  { x: -1, y: 0 },
  { x: 0, y: 1 },
  { x: 0, y: -1 },
]

describe.each([
  [Horizontal, RIGHT],
  [HorizontalRTL, LEFT],
  [Vertical, DOWN],
  [VerticalBTT, UP],
  [SidedHorizontal, RIGHT],
  [SidedHorizontalRTL, LEFT],
  [SymmetricVertical, DOWN],
  [SymmetricVerticalBTT, UP],
])('a timeline of the class %s', (structureClass, way) => {
  // Laid out once for the whole group, so the tests below share these figures and must only read
  // them.
  const figures = timelineOf(structureClass)
  const root = figures.get('root')!

  it('leads its topics away from the root, one after another and clear of each other', () => {
    const { offsetForChildTopicById } = root.branch
    // The product with the unit vector measures progress along the axis: an offset of x = -120
    // counts as 120 when the way is LEFT. Thus one ascending order fits all eight classes.
    const places = Array.from(offsetForChildTopicById.values(), ({ x, y }) => x * way.x + y * way.y)
    // The copy matters, because sort works in place and would otherwise compare the array with
    // itself.
    expect(places).toEqual([...places].sort((a, b) => a - b))
    expect(places[0]).toBeGreaterThan(0)
    const topics = [...figures.values()]
    for (const [index, figure] of topics.entries()) {
      for (const other of topics.slice(index + 1)) {
        const name = `${figure.topicId} and ${other.topicId}`
        // The pair of ids is the message of the assertion; without it a failure would not tell
        // which of the many pairs overlaps.
        expect(doRectsIntersect(placedNode(figure), placedNode(other)), name).toBe(false)
      }
    }
  })

  it('is shown for its nodes too, which have no other choice', () => {
    expect(root.supplementaries.effectiveStructureClass).toBe(structureClass)
    const { effectiveStructureClass, availableMajorStructureClasses } = figures.get('a')!.supplementaries
    // Spreading the list into the expected pair also proves its length: exactly one class is
    // offered, and it is that of the parent timeline.
    expect([effectiveStructureClass, ...availableMajorStructureClasses]).toEqual([structureClass, structureClass])
  })

  it('shows dropped topics between the others', () => {
    // The nodes of symmetric timelines are maps and drop out here, which leaves only the root; in
    // the other six classes the three nodes are checked as well.
    const ids = ['root', 'a', 'b', 'last of them all'].filter(
      id => figures.get(id)?.extendedAttributes.structureFamily !== 'map',
    )
    for (const id of ids) {
      const { anchorPoint } = figures.get(id)!
      for (const indicator of dropIndicatorsOf(figures, id)) {
        const middle = translate(centerOf(indicator), anchorPoint)
        // Only the middle of an indicator has to be clear, and only of nodes: it may well lie
        // within the bounds of a branch. Comparing ids instead of a count shows which topic is in
        // the way.
        const covered = [...figures.values()].filter(figure => isPointInside(middle, placedNode(figure)))
        expect(covered.map(({ topicId }) => topicId)).toEqual([])
      }
    }
  })
})

describe('along the axis', () => {
  it('the nodes stand 100 apart, as do whole branches on a vertical one', () => {
    // The long subtopic makes the branch of the first node much wider than the node itself, so
    // that distances between nodes and between branches differ.
    const first = topic('first', topic('a', topic('a rather wide subtopic')))
    const figuresIn = (structureClass: string) => {
      const figures = timelineOf(structureClass, topic('root', first, topic('second', topic('b'))))
      return ['root', 'first', 'second'].map(id => figures.get(id)!)
    }
    const [root, upper, lower] = figuresIn(Horizontal)
    expect(leftOf(placedNode(upper!)) - rightOf(placedNode(root!))).toBe(100)
    // The subtopics of the first node go on above, those of the second one stand below.
    expect(upper!.branch.bounds.width).toBeGreaterThan(200)
    // Still 100, though the branch of the first node is more than 200 wide: its subtopics hang
    // over the second node, which would stand further right if whole branches were kept apart.
    expect(leftOf(placedNode(lower!)) - rightOf(placedNode(upper!))).toBe(100)

    const [, previous, next] = figuresIn(Vertical)
    const branchOf = ({ branch, anchorPoint }: TopicFigure) => translate(rectOf(branch.bounds), anchorPoint)
    // On a vertical axis the subtopics of both nodes lie on the same side, so here the bounds of
    // the branches are measured and not the nodes.
    expect(topOf(branchOf(next!)) - bottomOf(branchOf(previous!))).toBe(100)
  })

  it('they grow to both sides in turn, but all to one within a boundary', () => {
    const sidesOf = (...boundaries: ReturnType<typeof boundary>[]) => {
      const { layoutFactors } = timelineOf(Horizontal, sampleRoot().boundaries(boundaries)).get('root')!
      return [...layoutFactors.passiveGrowthDirectionForChildTopicById.values()]
    }
    expect(sidesOf()).toEqual(['up', 'down', 'up'])
    // b is second and goes down. The last topic would go up again, but shares the boundary with b
    // and so takes the same side.
    expect(sidesOf(boundary('around', 1, 2))).toEqual(['up', 'down', 'down'])
  })

  it('a boundary, which reaches over the axis, begins behind the branches before it when it would meet them', () => {
    // Every boundary gets a padding of 30, which makes it reach clearly beyond the topics that it
    // holds.
    const frames: LayoutExtensions = {
      boundaryExtensions: { bodyShape: (_context, next) => ({ ...next(), paddings: insetsOf(30) }) },
    }
    const figuresWith = (title: string, ...boundariesOfA: readonly BoundaryBuilder[]) => {
      // The range from 1 to 1 holds b alone. Its title can make the boundary wider than b and its
      // subtopic need.
      const root = sampleRoot(...boundariesOfA).boundaries([boundary('around', 1, 1).attrs({ title })])
      return layOutTopics(sheetWith(root.attrs({ structureClass: HorizontalRTL })), frames)
    }
    // This timeline leads to the left, so behind means further left: the right edge of b has to
    // lie before the left edge of the whole branch of a.
    const isBehindBranch = (figures: Figures) => {
      const [a, b] = [figures.get('a')!, figures.get('b')!]
      return rightOf(placedNode(b)) < leftOf(translate(rectOf(a.branch.bounds), a.anchorPoint))
    }
    // With an empty title b may tuck in beside the branch of a. A wide title, or a boundary around
    // the subtopics of a, would bring the two together, so b moves on.
    expect(isBehindBranch(figuresWith(''))).toBe(false)
    expect(isBehindBranch(figuresWith('wider than all that the boundary holds'))).toBe(true)
    expect(isBehindBranch(figuresWith('', boundary('of a', 0, 1)))).toBe(true)
  })

  it.each([
    ['next to them stand further out', 'b', [], 30],
    ['further on stay where they are', 'last of them all', [boundary('around', 1, 2)], 0],
  ])('subtopics beside a higher node %s', (_name, highId, boundaries, lift) => {
    // The chosen node grows by 30 upwards and 30 downwards around its old middle. View and outer
    // bounds have to change together, as the layout may read either; the other nodes pass through
    // unchanged.
    const highNode: LayoutExtensions = {
      topicExtensions: {
        node: ({ topicId }, next) => {
          const node = next()
          const { nodeView } = node
          const grown = { ...nodeView, y: nodeView.y - 30, height: nodeView.height + 60 }
          return topicId === highId ? { ...node, nodeView: grown, nodeOuterBounds: rectOf(grown) } : node
        },
      },
    }
    const sheet = sheetWith(sampleRoot().attrs({ structureClass: Horizontal }).boundaries(boundaries))
    const spacingIn = (figures: Figures) => figures.get('a')!.branch.majorSpacing
    // The difference between two layouts of one sheet isolates what the higher node adds, whatever
    // the usual spacing is: 30 when b is the high one, 0 for the last topic.
    expect(spacingIn(layOutTopics(sheet, highNode)) - spacingIn(layOutTopics(sheet))).toBe(lift)
  })
})

it.each([
  [Horizontal, 'left', Horizontal],
  [SidedHorizontal, 'left', SidedHorizontal],
  [HorizontalRTL, 'right', HorizontalRTL],
  [SidedHorizontalRTL, 'right', SidedHorizontalRTL],
  [VerticalBTT, 'up', VerticalBTT],
])('a branch of the class %s on the one side of a map grows %s', (structureClass, direction, shown) => {
  const a = topic('a', topic('a1')).attrs({ structureClass })
  // Only the cases that grow to the left stand on the left side. The vertical one stands on the
  // right and still grows up, so its own class decides.
  const parentClass = direction === 'left' ? 'org.korva.ui.logic.left' : 'org.korva.ui.logic.right'
  const figure = timelineOf(parentClass, topic('root', a)).get('a')!
  expect(figure.layoutFactors.primaryGrowthDirection).toBe(direction)
  expect(figure.supplementaries.effectiveStructureClass).toBe(shown)
})

it('only the nodes of a symmetric timeline are maps', () => {
  // The child asks for a symmetric timeline itself in both runs, so that only the class of the
  // root makes the difference.
  const familiesIn = (structureClass: string) => {
    const a = topic('a', topic('a1')).attrs({ structureClass: SymmetricVertical })
    const figures = timelineOf(structureClass, topic('root', a))
    return ['a', 'a1'].map(id => figures.get(id)?.extendedAttributes.structureFamily)
  }
  expect(familiesIn(SymmetricVertical)).toEqual(['map', 'logic-chart'])
  // The node keeps the class for the day when it stands elsewhere.
  expect(familiesIn(Horizontal)).toEqual(['timeline-node', 'logic-chart'])
})

it('offers every kind of timeline, and both directions of its own', () => {
  const { supplementaries } = timelineOf(Horizontal).get('root')!
  expect(supplementaries.availableMinorStructureClasses).toEqual([
    Horizontal,
    SidedHorizontal,
    Vertical,
    SymmetricVertical,
  ])
  expect(supplementaries.availableSubMinorStructureClasses).toEqual([Horizontal, HorizontalRTL])
  const offered = timelineOf('org.korva.ui.logic.right').get('root')!.supplementaries.availableMajorStructureClasses
  // A topic that is no timeline sees a single entry for the whole family, the horizontal one; the
  // other kinds are offered once it is a timeline.
  expect(offered.filter(each => Object.values<string>(TimelineStructureClass).includes(each))).toEqual([Horizontal])
})

it('leads the arrow keys along the axis, and up and down among the subtopics', () => {
  const { supplementaries } = timelineOf(Horizontal).get('root')!
  expect(supplementaries.navigationRules).toEqual({ right: ['firstChild'] })
  expect(supplementaries.navigationRulesForChildTopicById.get('a')).toEqual({
    right: ['nextSibling'],
    left: ['prevSibling', 'parent'],
  })
  const node = timelineOf(Horizontal).get('a')!.supplementaries
  // The subtopics of a stand above it with the last one nearest to the axis, so the way up enters
  // at the last child, and the way down from there leads back to the parent.
  expect(node.navigationRules).toEqual({ up: ['lastChild'] })
  expect(node.navigationRulesForChildTopicById.get('a1')).toEqual({
    up: ['prevSibling'],
    down: ['nextSibling', 'parent'],
  })
})

/*
 * Checks the fishbone on finished layouts: sheets are built with the topic fixture, laid out, and
 * judged by the figures that come back. The helpers turn offsets and line paths into sheet
 * coordinates by adding the anchor point of a figure, so that topics and lines of different
 * parents can be compared. A first group of tests runs for both classes, with the x axis mirrored.
 * The tests after it look at single rules: sides, boundaries, callouts, structure families and
 * navigation. Some expected numbers rest on the node sizes in these layouts, such as a half height
 * of 10.
 */
import { describe, expect, it } from 'vitest'
import { type Point, translate } from '../../basics/geometry/point'
import { centerOf, doRectsIntersect, isPointInside, type Rect, rectOf } from '../../basics/geometry/rect'
import { boundary, topic } from '../../document/commands/testDocument.fixture'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { FishboneStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { dropIndicatorsOf, layOutTopics, sheetWith } from '../layOutTopics.fixture'

const { LeftHeaded, RightHeaded } = FishboneStructureClass
type Figures = ReadonlyMap<string, TopicFigure>

/** Five bones; the first three have children, and the children of the first have children too. */
function sampleHead() {
  const people = topic('people', topic('a', topic('a1'), topic('a2'), topic('a3')), topic('b'), topic('a long cause'))
  const machines = topic('machines', topic('c'), topic('d', topic('d1')))
  return topic('head', people, machines, topic('material', topic('e')), topic('x'), topic('a method with a long name'))
}

function fishboneOf(structureClass: string, head = sampleHead()): Figures {
  return layOutTopics(sheetWith(head.attrs({ structureClass })))
}

/**
 * Groups are searched at any depth, and views that are neither group nor shape are dropped.
 */
function shapesIn(views: readonly ViewRecord[]): readonly ShapeView[] {
  return views.flatMap(view => (view.type === 'group' ? shapesIn(view.subviews) : view.type === 'shape' ? [view] : []))
}

/** The ends of the line of a bone, or of the backbone, in the sheet. */
function lineOf({ supplementaries, anchorPoint }: TopicFigure): readonly [Point, Point] {
  // Relies on the line being the first shape in the background, with a path that begins with a
  // move and a straight line. Another kind of path throws here instead of giving wrong
  // coordinates.
  const [start, end] = shapesIn(supplementaries.backgroundViews)[0]!.path
  if (typeof start !== 'object' || !('moveTo' in start)) throw new Error('No line')
  if (typeof end !== 'object' || !('lineTo' in end)) throw new Error('No line')
  return [translate(start.moveTo, anchorPoint), translate(end.lineTo, anchorPoint)]
}

const placedNode = ({ node, anchorPoint }: TopicFigure): Rect => translate(rectOf(node.nodeView), anchorPoint)

const bonesOf = (figures: Figures) =>
  [...figures.values()].filter(({ modelAttributes }) => modelAttributes.parentTopicId === 'head')

// A left-headed fishbone grows its backbone to the right and a right-headed one to the left.
// Multiplying x by dx therefore gives the distance from the head in both cases.
describe.each([
  [LeftHeaded, 1],
  [RightHeaded, -1],
])('a fishbone of the class %s', (structureClass, dx) => {
  const figures = fishboneOf(structureClass)

  it('has bones at 60 degrees, from the backbone away from the head, above and below it in turn', () => {
    const joints = bonesOf(figures).map((bone, index) => {
      const [joint, end] = lineOf(bone)
      // The bones alternate and start above, where y is negative.
      const dy = index % 2 === 0 ? -1 : 1
      expect(joint.y).toBeCloseTo(0)
      // The tangent of 60 degrees is the square root of 3. For the first bone of a left-headed
      // fishbone the slope is negative, as x grows while y falls; dx = 1 and dy = -1 make it
      // positive.
      expect(((end.y - joint.y) / (end.x - joint.x)) * dx * dy).toBeCloseTo(Math.sqrt(3))
      expect((end.y - joint.y) * dy).toBeGreaterThan(0)
      // The line ends at the edge of the node that faces the backbone: 10 below the anchor point
      // for a bone above it, 10 above for one below it.
      expect(end.y).toBeCloseTo(bone.anchorPoint.y - dy * 10)
      return joint.x * dx
    })
    expect(joints).toEqual([...joints].sort((a, b) => a - b))
    // The node of the head is 40 wide.
    expect(joints[0]).toBeGreaterThanOrEqual(20 + figures.get('head')!.branch.majorSpacing)
  })

  it('keeps all topics clear of each other and of the lines', () => {
    const topics = [...figures.values()]
    const lines = [figures.get('head')!, ...bonesOf(figures)].map(figure => [figure, lineOf(figure)] as const)
    for (const [index, figure] of topics.entries()) {
      const rect = placedNode(figure)
      // Starting at index + 1 compares every pair once and no topic with itself.
      for (const other of topics.slice(index + 1)) {
        expect(doRectsIntersect(rect, placedNode(other)), `${figure.topicId} and ${other.topicId}`).toBe(false)
      }
      for (const [{ topicId }, [start, end]] of lines) {
        // A line starts or ends at the node of its own topic, so that pair would prove nothing.
        if (topicId === figure.topicId) continue
        // The line is sampled at 200 points, from 0 to 0.995 of its length.
        const steps = Array.from({ length: 200 }, (_, step) => step / 200)
        const isCovered = steps.some(at =>
          isPointInside({ x: start.x + at * (end.x - start.x), y: start.y + at * (end.y - start.y) }, rect, -0.1),
        )
        expect(isCovered, `${figure.topicId} on the line of ${topicId}`).toBe(false)
      }
    }
  })

  it('shows dropped topics between the others', () => {
    // The counts are one more than the number of children: 5 for the head, 3 for 'people' and none
    // for 'x'.
    for (const [id, count] of [
      ['head', 6],
      ['people', 4],
      ['x', 1],
    ] as const) {
      const { supplementaries, anchorPoint } = figures.get(id)!
      const indicators = dropIndicatorsOf(figures, id)
      expect(supplementaries.dropTargets.map(({ drop }) => drop.insertionIndex)).toEqual([...Array(count).keys()])
      // For a bone, growing y leads towards the backbone just when the bone stands above it, as
      // 'people' does. The bone 'x' stands below, but a single indicator is in order either way.
      const along = indicators.map(rect => centerOf(rect))
      // From the head along the backbone, and from the node of a bone towards it.
      const order = id === 'head' ? along.map(({ x }) => x * dx) : along.map(({ y }) => y)
      expect(order).toEqual([...order].sort((a, b) => a - b))
      for (const point of along)
        expect(isPointInside(translate(point, anchorPoint), placedNode(figures.get(id)!))).toBe(false)
    }
  })
})

it('puts the bones of one boundary on the same side', () => {
  const sidesWith = (...boundaries: ReturnType<typeof boundary>[]) =>
    bonesOf(fishboneOf(LeftHeaded, sampleHead().boundaries(boundaries)))
      .map(({ anchorPoint }) => (anchorPoint.y < 0 ? 'up' : 'down'))
      .join(' ')
  expect(sidesWith()).toBe('up down up down up')
  // The boundary holds the children with the indexes 1 and 2. They share the lower side, and the
  // alternation goes on after them as if they were one bone.
  expect(sidesWith(boundary('around', 1, 2))).toBe('up down down up down')
})

it('lines up what a boundary on a bone holds, clear of the slanted line', () => {
  const children = Array.from('abcdef', id => topic(id))
  const bone = topic('bone', ...children).boundaries([boundary('around', 1, 4)])
  const figures = fishboneOf(LeftHeaded, topic('head', bone))
  const { branch, outerPaddingsForChildTopicById } = figures.get('bone')!
  const lefts = Array.from(branch.offsetForChildTopicById.values(), ({ x }) => x - 5)
  expect(new Set(lefts.slice(1, 5)).size).toBe(1)
  // Past the boundary the topics follow the slanted line again, which comes nearer to the head on
  // its way down to the backbone.
  expect(lefts[5]).toBeLessThan(lefts[1]!)
  const { left, top } = outerPaddingsForChildTopicById.get('b')!
  const topOfBoundary = branch.offsetForChildTopicById.get('b')!.y - 10 - top
  // The slanted line starts at x = 0 and y = 10, the bottom of the bone's node, and moves left by
  // 1 for every √3 it goes down. At y = 62 it would be at about -30. The top of the boundary is
  // where the line comes closest to it, so the spacing is measured there.
  const lineBesideIt = -(topOfBoundary - 10) / Math.sqrt(3)
  expect(lefts[1]! - left - lineBesideIt).toBeCloseTo(branch.majorSpacing)
})

it('the title of a boundary moves its bone away from the backbone by no more than it needs', () => {
  const bones = () => topic('head', topic('above', topic('a')), topic('below', topic('b')))
  const figures = fishboneOf(LeftHeaded, bones().boundaries([boundary('around', 1, 1).attrs({ title: 'Group' })]))
  // For a bone below the backbone, the top padding is the one that faces the backbone.
  const { top: room } = figures.get('head')!.outerPaddingsForChildTopicById.get('below')!
  expect(room).toBeGreaterThan(0)
  const distance = fishboneOf(LeftHeaded, bones()).get('below')!.anchorPoint.y
  expect(figures.get('below')!.anchorPoint.y).toBeCloseTo(distance + room)
})

it('a callout stands above its bone, also one that grows up', () => {
  const withCallout = (id: string) => topic(id, topic(`${id}1`)).callout(topic(`callout of ${id}`))
  const figures = fishboneOf(LeftHeaded, topic('head', withCallout('a'), withCallout('b')))
  // The first bone stands above the backbone and the second below it, so this covers both
  // directions of growth.
  expect(figures.get('a')?.branch.calloutOffset?.y).toBeLessThan(0)
  expect(figures.get('b')?.branch.calloutOffset?.y).toBeLessThan(0)
})

it('makes every child of its head a bone, whose children are free again', () => {
  const free = topic('free', topic('leaf')).attrs({ structureClass: RightHeaded })
  // The org chart class set here has no effect, because the parent of 'bone' is a fish head. The
  // child 'free' hangs on a bone instead, so its fishbone class makes it a head of its own.
  const bone = topic('bone', free, topic('sub')).attrs({ structureClass: 'org.korva.ui.org-chart.down' })
  const figures = fishboneOf(LeftHeaded, topic('head', bone))
  const familyOf = (id: string) => figures.get(id)?.extendedAttributes.structureFamily
  expect(['head', 'bone', 'free', 'leaf', 'sub'].map(familyOf)).toEqual([
    'fish-head',
    'fishbone',
    'fish-head',
    'fishbone',
    'logic-chart',
  ])
  // It would lead back over the slanted line.
  expect(figures.get('free')?.supplementaries.effectiveStructureClass).toBe(LeftHeaded)
  expect(figures.get('bone')?.supplementaries.availableMajorStructureClasses).toEqual([LeftHeaded])
  expect(figures.get('head')?.supplementaries.availableMinorStructureClasses).toEqual([LeftHeaded, RightHeaded])
})

it('leads the arrow keys along the bones and into their children', () => {
  const rulesIn = (structureClass: string, ...ids: string[]) => {
    const figures = fishboneOf(structureClass)
    return ids.map(id => figures.get(id)?.supplementaries.navigationRules)
  }
  // Bones alternate from the upper side, so up leads from the head to its first child and down to
  // its second.
  expect(rulesIn(LeftHeaded, 'head', 'people', 'machines')).toEqual([
    { up: ['firstChild'], down: ['secondChild'], right: ['firstChild'] },
    { left: ['prevSibling', 'parent'], right: ['nextSibling'], down: ['firstChild', 'nextSibling'] },
    { left: ['prevSibling', 'parent'], right: ['nextSibling'], up: ['firstChild', 'prevSibling'] },
  ])
  expect(rulesIn(RightHeaded, 'people')).toEqual([
    { left: ['nextSibling'], right: ['prevSibling', 'parent'], down: ['firstChild', 'nextSibling'] },
  ])
})

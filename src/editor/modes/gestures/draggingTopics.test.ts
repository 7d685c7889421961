import { describe, expect, test } from 'vitest'
import { requireValue } from '../../../basics/existence'
import { type Point, pointOf, translate } from '../../../basics/geometry/point'
import { centerOf, type Rect, unionOfRects } from '../../../basics/geometry/rect'
import { vectorFor } from '../../../basics/geometry/vector'
import type { EditRequest } from '../../../editing/context/editRequest'
import { contextOf } from '../../../editing/context/sketch.fixture'
import { dragSessionOf } from '../../../interaction/handling/dragGesture'
import { dropIndicatorViewsForDrop } from '../../../interaction/topics/dragging/dropPreview'
import type { TopicDrop } from '../../../layout/figures/branch'
import { absoluteBoundsOfBoundary } from '../../../layout/queries/figureBounds'
import { emptyModifierKeys, type ModifierKeys } from '../../../toolkit/vocabulary/modifierKeys'
import { PositioningMode } from '../../../toolkit/vocabulary/sheetSettings'
import { MapStructureClass } from '../../../toolkit/vocabulary/structureClasses'
import { FAR, type Hand, handOn, viewIdsOf } from './hand.fixture'

function dropRegionOf(hand: Hand, parentId: string, index: number): Rect {
  const { supplementaries, anchorPoint } = hand.topic(parentId)
  const { region } = requireValue(supplementaries.dropTargets.find(({ drop }) => drop.insertionIndex === index))
  return translate(region, anchorPoint)
}

/** A point at which the drag that is held offers that very drop; regions overlap those of other topics. */
function pointOfDrop(hand: Hand, region: Rect, isWanted: (drop: TopicDrop) => boolean): Point | null {
  const shares = [0.5, 0.25, 0.75, 0.05, 0.95]
  const points = shares.flatMap(x => shares.map(y => translate(pointOf(region), x * region.width, y * region.height)))
  const offersDrop = (point: Point) => {
    hand.act(['drag'], point)
    const drop = dragSessionOf(hand.context().editSession, 'topic')?.possibleDrop
    return !!drop && typeof drop !== 'string' && isWanted(drop)
  }
  return points.find(offersDrop) ?? null
}

describe('a topic is dropped', () => {
  test.each<[string, string, string, [string, number], Partial<ModifierKeys>, string]>([
    ['later among its siblings', 'r(a b c)', 'a', ['r', 2], {}, 'r(b a* c)'],
    ['behind the last of them', 'r(a b c)', 'a', ['r', 3], {}, 'r(b c a*)'],
    ['with the rest of the selection', 'r(a*(a1*) b* c(c1))', 'b', ['c', 0], {}, 'r(c(a*(a1*) b* c1))'],
    ['into a folded branch, at its end', 'r(a b+(b1))', 'a', ['b', 0], {}, 'r(b(b1 a*))'],
    ['as a copy', 'r(a(a1) b)', 'a', ['r', 2], { alt: true }, 'r(a(a1) b a*(a1))'],
    ['out of its zone', 'r(a ~f) <z:f>', 'f', ['r', 0], {}, 'r(f* a) <z:>'],
  ])('%s', (_, before, from, [parentId, index], keys, after) => {
    const hand = handOn(before)
    hand.hold(from, FAR)
    const point = requireValue(
      pointOfDrop(hand, dropRegionOf(hand, parentId, index), drop => drop.parentTopicId === parentId),
    )
    hand.act(['drag', 'drop'], point, keys)
    expect(hand.sketch()).toBe(after)
    // The previews stay until the layout shows the result.
    expect(viewIdsOf(hand)).toContain(`drag-preview:topic-node:${from}`)
    hand.settle()
    expect(hand.context().editSession).toBeNull()
  })

  test('on the lower half of the last topic of a branch, close above the next one, to stand behind it', () => {
    const hand = handOn('r(w(a(a1 a2) b(b1)) c)')
    hand.drag('c', translate(centerOf(hand.boundsOf('a2')), 0, 3))
    expect(hand.sketch()).toBe('r(w(a(a1 a2 c*) b(b1)))')
  })

  const inZone = { x: 100, y: 700 }
  test.each<[string, string, string, Point, Parameters<typeof handOn>[1], string]>([
    ['on the empty map', 'r(a b)', 'a', FAR, {}, 'r(b ~a*)'],
    ['in a zone', 'r(a b) <z:>', 'a', inZone, {}, 'r(b ~a*) <z:a>'],
    [
      'in a locked zone',
      'r(a b) <z:>',
      'a',
      inZone,
      { lockedObjects: [{ kind: 'zone', id: 'z', contentUneditable: true }] },
      'r(b ~a*) <z:>',
    ],
    ['beside its zone', 'r(~f) <z:f>', 'f', FAR, {}, 'r(~f*) <z:>'],
  ])('%s, where its preview was', (_, before, from, to, options, after) => {
    const hand = handOn(before, options)
    hand.drag(from, to)
    expect(hand.sketch()).toBe(after)
    expect(centerOf(hand.boundsOf(from))).toEqual({ x: expect.closeTo(to.x, 0), y: expect.closeTo(to.y, 0) })
  })
})

describe('with free positioning', () => {
  const handOnMap = (sketch: string, topicPositioning: PositioningMode | null) => {
    const context = contextOf(sketch, {
      r: { structureClass: MapStructureClass.MapUnbalanced },
      a: { title: 'the widest of them' },
    })
    return handOn({ ...context, sheet: context.sheet.asMutable().attrs({ topicPositioning }).commit() })
  }

  test.each([
    ['a', 'r(a b [0-1])', 'r[0-1]'],
    ['c', 'r(a b c [0-1] [1-2])', 'r[1-2]'],
  ])('%s is dragged out of %s, and the others stay where they are', (dragged, sketch, boundaryId) => {
    const hand = handOnMap(sketch, PositioningMode.Free)
    const others = ['a', 'b'].filter(id => id !== dragged)
    const places = () => others.map(id => pointOf(hand.boundsOf(id)))
    const before = places()
    hand.drag(dragged, { x: -300, y: -100 })
    expect(places()).toEqual(before.map(({ x, y }) => ({ x: expect.closeTo(x, -1), y: expect.closeTo(y, -1) })))
    const boundary = absoluteBoundsOfBoundary(requireValue(hand.figure().boundaryFigureByBoundaryId.get(boundaryId)))
    const covered = unionOfRects(hand.boundsOf(dragged), hand.boundsOf('b'))
    expect(unionOfRects(boundary, covered)).toEqual(boundary)
  })

  test('a summary stands outside of the boundary around its topic', () => {
    const placeIn = (mode: PositioningMode | null) => handOnMap('r(a b [0-1] {1-1}sum)', mode).boundsOf('sum')
    expect(placeIn(PositioningMode.Free)).toEqual(placeIn(null))
  })
})

describe('a callout stays with its topic, where its preview was', () => {
  test.each([null, 'a'])('in the scope %s', scopeTopicId => {
    const hand = handOn({ ...contextOf('r(a(!note))'), scopeTopicId })
    const to = translate(centerOf(hand.boundsOf('note')), 0, -100)
    hand.drag('note', to)
    expect([hand.sketch(), centerOf(hand.boundsOf('note'))]).toEqual(['r(a(!note*))', to])
  })

  test('also when a topic is dragged into a zone along with it', () => {
    const hand = handOn('r(a(!note*) b*) <z:>')
    const beside = () => vectorFor(centerOf(hand.boundsOf('note')), centerOf(hand.boundsOf('a')))
    const before = beside()
    const [from, to] = [centerOf(hand.boundsOf('b')), { x: 100, y: 700 }]
    hand.drag('b', to)
    expect(hand.sketch()).toBe('r(a(!note*) ~b*) <z:b>')
    const moved = vectorFor(beside(), before)
    expect(moved).toEqual({ x: expect.closeTo(to.x - from.x, 0), y: expect.closeTo(to.y - from.y, 0) })
    expect(hand.stored('note').structureClass).toBeNull()
  })
})

describe('nothing moves', () => {
  test.each<[string, string, Parameters<typeof handOn>[1]]>([
    ['the root', 'r', {}],
    ['a summary', 'sum', {}],
    ['a branch with a locked topic', 'a', { lockedObjects: [{ kind: 'topic', id: 'a1' }] }],
  ])('by %s', (_, from, options) => {
    const hand = handOn('r(a(a1) {0-0}sum)', options)
    hand.hold(from, FAR)
    expect(hand.context().editSession).toBeNull()
  })

  test.each<[string, readonly EditRequest[]]>([
    ['is cancelled', [{ kind: 'dragEnd' }]],
    ['is let go outside of the window', [{ kind: 'dragOut' }]],
    ['has lost its selection', [{ kind: 'reach', ...FAR, pointerType: 'touch', ...emptyModifierKeys() }]],
  ])('by a drag that %s', (_, requests) => {
    const hand = handOn('r(a b)')
    const { sheet } = hand.context()
    hand.hold('a', FAR)
    requests.forEach(hand.send)
    hand.act(['drop'], FAR)
    expect(hand.context().sheet).toBe(sheet)
    expect(hand.context().editSession).toBeNull()
  })
})

const structureClasses = [
  'map.unbalanced',
  'map.clockwise',
  'logic.left',
  'org-chart.down',
  'tree.right',
  'fishbone.leftHeaded',
  'treetable',
  'spreadsheet',
  'spreadsheet.column',
  'timeline.horizontal',
  'timeline.through.vertical',
  'brace.right',
  'grid',
].map(name => `org.korva.ui.${name}`)

test.each(structureClasses)(
  '%s: a topic lands at the place that was shown, and no other changes sides',
  structureClass => {
    const start = contextOf('r(a(a1 a2) b(b1) c d ~f)', {
      r: { structureClass },
      a1: { labels: ['x'] },
      f: { position: FAR },
    })
    const shown = handOn(start)
    expect(shown.topic('r').supplementaries.effectiveStructureClass).toBe(structureClass)
    const sideOf = (hand: Hand, id: string) =>
      hand.topic('r').layoutFactors.passiveGrowthDirectionForChildTopicById.get(id)
    let tried = 0
    for (const dragged of ['f', 'b']) {
      for (const parentId of ['r', 'a', 'c']) {
        for (const { region, drop } of shown.topic(parentId).supplementaries.dropTargets) {
          const hand = handOn(start)
          hand.hold(dragged, FAR)
          const absoluteRegion = translate(region, hand.topic(parentId).anchorPoint)
          const point = pointOfDrop(
            hand,
            absoluteRegion,
            each => each.id === drop.id && each.parentTopicId === drop.parentTopicId,
          )
          if (!point) continue
          tried++
          const name = `${dragged} on ${drop.id}`
          const dropSession = requireValue(dragSessionOf(hand.context().editSession, 'topic'))
          expect(
            dropIndicatorViewsForDrop({ ...hand.composerInput(), editSession: dropSession }, drop),
            name,
          ).not.toEqual([])
          const former = hand.stored(drop.parentTopicId).children.map(({ id }) => id)
          const others = (ids: readonly string[]) => ids.filter(id => id !== dragged)
          hand.act(['drop'], point)
          hand.settle()
          const children = hand.stored(drop.parentTopicId).children.map(({ id }) => id)
          const at = drop.insertionIndex
          expect(children, name).toEqual([...others(former.slice(0, at)), dragged, ...others(former.slice(at))])
          expect(hand.stored(dragged), name).toMatchObject(drop.attributeChanges ?? {})
          if (!structureClass.endsWith('unbalanced') || parentId !== 'r') continue
          expect(sideOf(hand, dragged), name).toBe(point.x >= 0 ? 'right' : 'left')
          for (const id of others(former)) expect(sideOf(hand, id), name).toBe(sideOf(shown, id))
        }
      }
    }
    expect(tried).toBeGreaterThan(8)
  },
)

describe('guidelines', () => {
  const at = (x: number) => ({ position: { x, y: x }, title: 'of one width' })
  const start = contextOf('r(~f ~g)', { f: at(500), g: at(900) })

  test.each<[string, number, Partial<ModifierKeys>, number, number]>([
    ['pull a near topic into line', 6, {}, 500, 1],
    ['let go at their distance', 10, {}, 510, 0],
    ['do not show for what is in line by itself', 0, {}, 500, 0],
    ['are switched off by Control', 6, { ctrl: true }, 506, 0],
  ])('%s', (_, distance, keys, x, lines) => {
    const hand = handOn(start, { shouldShowGuidelineForMovingTopics: true })
    const to = translate(centerOf(hand.boundsOf('f')), distance, 200)
    hand.hold('g', to, keys)
    expect(viewIdsOf(hand).filter(id => id.startsWith('topic-snap-guideline:topic:f:'))).toHaveLength(lines)
    hand.act(['drop'], to)
    expect(hand.stored('g').position?.x).toBeCloseTo(x)
  })
})

test('a main topic that may stand anywhere keeps its parent, and shows its line meanwhile', () => {
  const start = contextOf('r(a b)', { r: { structureClass: 'org.korva.ui.map.unbalanced' } })
  const hand = handOn({ ...start, sheet: start.sheet.asMutable().attrs({ topicPositioning: 'free' }).commit() })
  hand.hold('a', { x: 400, y: -300 })
  expect(viewIdsOf(hand)).toContain('dragged-topic-connection:r:a')
  expect(hand.supportingViews().patches).toContainEqual({ id: 'topic-node:a', type: 'group', opacity: 0.3 })
  hand.act(['drop'], { x: 400, y: -300 })
  hand.settle()
  expect([hand.sketch(), centerOf(hand.boundsOf('a'))]).toEqual(['r(a* b)', { x: 400, y: -300 }])
})

test('a copy that may stand anywhere sends no other main topic to the other side', () => {
  const start = contextOf('r(a b(e f g h i) c(j k l m n) d(o p q s t))', {
    r: { structureClass: 'org.korva.ui.map.unbalanced' },
  })
  const hand = handOn({ ...start, sheet: start.sheet.asMutable().attrs({ topicPositioning: 'free' }).commit() })
  const isOnTheRight = () => ['a', 'b', 'c', 'd'].map(id => hand.topic(id).anchorPoint.x > 0)
  const before = isOnTheRight()
  hand.drag('b', { x: 400, y: -300 }, { alt: true })
  expect(hand.context().sheet.rootTopic.children).toHaveLength(5)
  expect(isOnTheRight()).toEqual(before)
})

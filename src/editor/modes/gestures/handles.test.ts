import { describe, expect, test } from 'vitest'
import { requireValue } from '../../../basics/existence'
import { type Point, translate } from '../../../basics/geometry/point'
import {
  centerOf,
  leftMiddleOf,
  leftOf,
  type Rect,
  rightMiddleOf,
  rightOf,
  topMiddleOf,
} from '../../../basics/geometry/rect'
import type { TopicAttributes } from '../../../editing/context/sheetChanges'
import { contextOf } from '../../../editing/context/sketch.fixture'
import type { ResizeDirection } from '../../../interaction/handling/resizeDirections'
import { resizedImageBounds } from '../../../interaction/images/imageResizing'
import { absoluteBoundsOfTopicImage } from '../../../layout/queries/figureBounds'
import { centerOfView, FAR, type Hand, handOn, type Place } from './hand.fixture'

const picture = { imageSource: 'zuq:resources/a.png', imageWidth: 200, imageHeight: 100 }

function withSelectedPicture(attributes: TopicAttributes = {}): Hand {
  const context = contextOf('r(a b)', { a: { ...picture, ...attributes }, b: { title: 'long enough to aim at' } })
  return handOn({ ...context, selection: { kind: 'images', topics: ['a'] } })
}

const pictureOf = (hand: Hand) => requireValue(absoluteBoundsOfTopicImage(hand.topic('a')))

function withLegend(): Hand {
  const context = contextOf('r(a)')
  const legend = { legendVisibility: 'visible', legendPosition: { x: 300, y: 300 } }
  return handOn({ ...context, sheet: context.sheet.asMutable().attrs(legend).commit() })
}

const legendTitleOf = (hand: Hand) => translate(topMiddleOf(requireValue(hand.figure().legendFigure).legendView), 0, 5)

describe.each<[string, () => Hand, (hand: Hand) => Point]>([
  ['topic-resize-handle', () => handOn('r(a*)'), hand => rightMiddleOf(hand.boundsOf('a'))],
  ['image-resize-handle', withSelectedPicture, hand => centerOfView(hand, 'topic-image-resize-handle-down-right:a')],
  ['image', withSelectedPicture, hand => translate(leftMiddleOf(pictureOf(hand)), 15, 0)],
  [
    'boundary-resize-handle',
    () => handOn('r(a b c [0-0]*)'),
    hand => centerOfView(hand, 'boundary-resize-handle-end:r[0-0]'),
  ],
  [
    'summary-resize-handle',
    () => handOn('r(a b c {0-0}s*)'),
    hand => centerOfView(hand, 'summary-resize-handle-end:s'),
  ],
  [
    'relationship-control-point',
    () => handOn('r(a ~f) a>f*'),
    hand => centerOfView(hand, 'relationship-control-point:control-point-1:a>f'),
  ],
  ['legend', withLegend, legendTitleOf],
])('%s', (source, makeHand, handleOf) => {
  test.each<[string, (hand: Hand, from: Point, to: Point) => void, boolean]>([
    ['changes the map when it is dragged', (hand, from, to) => hand.drag(from, to, { pointerType: 'touch' }), true],
    [
      'changes nothing when it is only touched',
      (hand, from) => hand.act(['reach', 'lift', 'drop'], translate(from, 4, 2), { pointerType: 'pen' }),
      false,
    ],
    [
      'changes nothing when its drag is cancelled',
      (hand, from, to) => {
        hand.hold(from, to)
        expect(hand.context().editSession).toMatchObject({ source })
        hand.send({ kind: 'dragEnd' })
      },
      false,
    ],
  ])('%s', (_, play, changes) => {
    const hand = makeHand()
    const { sheet } = hand.context()
    play(hand, handleOf(hand), translate(handleOf(hand), 90, 300))
    expect([hand.context().sheet !== sheet, hand.context().editSession]).toEqual([changes, null])
  })
})

describe('the width of a topic', () => {
  test.each([
    ['right', rightMiddleOf, leftOf, 100],
    ['left', leftMiddleOf, rightOf, -100],
  ])('follows its %s edge while the other one stays', (_, edgeOf, otherEdgeOf, way) => {
    const hand = handOn('r(~f*)')
    const before = hand.boundsOf('f')
    hand.drag(edgeOf(before), translate(edgeOf(before), way, 0))
    expect(Math.abs(hand.boundsOf('f').width - before.width - 100)).toBeLessThan(3)
    expect(Math.abs(otherEdgeOf(hand.boundsOf('f')) - otherEdgeOf(before))).toBeLessThan(3)
  })

  test.each(['mouse', 'touch'] as const)('leaves a short topic free to be dragged by %s', pointerType => {
    const hand = handOn('r(a* b)')
    const { width } = hand.boundsOf('a')
    hand.drag(translate(leftMiddleOf(hand.boundsOf('a')), width / 4, 0), FAR, { pointerType })
    expect(hand.sketch()).toBe('r(b ~a*)')
    hand.drag(translate(rightMiddleOf(hand.boundsOf('a')), -width / 4, 0), centerOf(hand.boundsOf('b')), {
      pointerType,
    })
    expect(hand.sketch()).toBe('r(a* b)')
  })

  test('can be dragged by a mouse beside a fold button, where a double click still opens the title', () => {
    const hand = handOn('r(a*(b))')
    const besideButton = () => translate(rightMiddleOf(hand.boundsOf('a')), -6, 0)
    hand.drag(besideButton(), translate(besideButton(), 60, 0))
    expect(hand.stored('a').customWidth).toBeGreaterThan(60)
    hand.click(besideButton())
    hand.act(['doubleTap'], besideButton())
    expect(hand.context().editSession).toMatchObject({ source: 'topic-title', topicId: 'a' })
  })

  test('leaves the next cell of a table to the presses on that', () => {
    const hand = handOn(contextOf('r(a*(b))', { r: { structureClass: 'org.korva.ui.treetable' } }))
    hand.click(translate(leftMiddleOf(hand.boundsOf('b')), 12, 0))
    expect(hand.sketch()).toBe('r(a(b*))')
  })

  test('has no handle while somebody else holds the topic', () => {
    const hand = handOn('r(a*)', { lockedObjects: [{ kind: 'topic', id: 'a' }] })
    hand.drag(rightMiddleOf(hand.boundsOf('a')), FAR)
    expect([hand.sketch(), hand.stored('a').customWidth]).toEqual(['r(a*)', null])
  })
})

describe('pictures', () => {
  const bounds = { x: 0, y: 0, width: 200, height: 100 }
  test.each<[ResizeDirection, Point, boolean, Rect]>([
    ['down-right', { x: 300, y: 100 }, true, { x: 0, y: 0, width: 300, height: 150 }],
    ['up-left', { x: 900, y: 0 }, true, { x: 180, y: 90, width: 20, height: 10 }],
    ['up-right', { x: 5000, y: 95 }, false, { x: 0, y: 80, width: 1920, height: 20 }],
    ['left', { x: -50, y: 7 }, false, { x: -50, y: 0, width: 250, height: 100 }],
    ['up', { x: 7, y: -50 }, false, { x: 0, y: -50, width: 200, height: 150 }],
  ])('resized %s to %j, ratio locked: %s', (direction, pointer, isLocked, expected) => {
    const { x, y, width, height } = resizedImageBounds(bounds, direction, pointer, isLocked)
    expect({ x: x + 0, y: y + 0, width, height }).toEqual(expected)
  })

  test('a picture is hit only once its topic is selected', () => {
    const hand = handOn(contextOf('r(a)', { a: picture }))
    hand.click(centerOf(pictureOf(hand)))
    expect(hand.context().selection?.kind).toBe('topics')
    hand.click(centerOf(pictureOf(hand)))
    expect(hand.context().selection).toEqual({ kind: 'images', topics: ['a'] })
  })

  test('goes to another side, to another topic, and off by itself', () => {
    const hand = withSelectedPicture()
    const { sheet } = hand.context()
    hand.drag(centerOf(pictureOf(hand)), translate(topMiddleOf(pictureOf(hand)), 30, 15))
    expect(hand.context().sheet).toBe(sheet)
    hand.drag(centerOf(pictureOf(hand)), translate(rightMiddleOf(hand.boundsOf('b')), -3, 0))
    expect([hand.stored('a').imageSource, hand.stored('b')]).toMatchObject([
      null,
      { ...picture, imagePlacement: 'right' },
    ])
    hand.drag(centerOf(requireValue(absoluteBoundsOfTopicImage(hand.topic('b')))), FAR)
    expect(hand.stored('r').detachedChildren).toMatchObject([{ ...picture, position: FAR, title: null }])
    expect(hand.stored('b').imageSource).toBeNull()
  })
})

describe('ranges', () => {
  const map = { r: { structureClass: 'org.korva.ui.map.clockwise' } }
  test.each<[string, string, string, Place, string, Parameters<typeof contextOf>[1]?]>([
    [
      'take in the topic whose middle is reached',
      'r(a b c d [1-1]*)',
      'boundary-resize-handle-end:r[1-1]',
      'c',
      'r(a b c d [1-2]*)',
    ],
    ['grow at the start', 'r(a b c {2-2}s*)', 'summary-resize-handle-start:s', FAR, 'r(a b c {0-2}s*)'],
    ['keep one topic', 'r(a b c {1-2}s*)', 'summary-resize-handle-end:s', FAR, 'r(a b c {1-1}s*)'],
    [
      'stay on their side of a map',
      'r(a b c d [0-0]*)',
      'boundary-resize-handle-end:r[0-0]',
      { x: 0, y: 900 },
      'r(a b c d [0-1]*)',
      map,
    ],
    [
      'run upwards on its left side',
      'r(a b c d [2-2]*)',
      'boundary-resize-handle-end:r[2-2]',
      FAR,
      'r(a b c d [2-3]*)',
      map,
    ],
  ])('%s', (_, before, handleId, to, after, attributes) => {
    const hand = handOn(contextOf(before, attributes))
    hand.drag(centerOfView(hand, handleId), to)
    expect(hand.sketch()).toBe(after)
  })
})

test('the legend moves by the way of the pointer', () => {
  const hand = withLegend()
  hand.drag(legendTitleOf(hand), translate(legendTitleOf(hand), 30, -20))
  expect(hand.context().sheet.legendPosition).toEqual({ x: 330, y: 280 })
})

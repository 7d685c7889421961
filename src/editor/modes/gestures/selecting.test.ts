/*
 * Covers what clicks, presses, selection boxes and fold buttons do to the selection, in an editor,
 * in multi-select mode and on a map that is only read. A test starts from a sketch in which a star
 * marks what is selected, lets the hand act, and compares the sketch that results. Others look at
 * the supporting views, such as outlines and the box itself. The last test works on the read-only
 * flags of the mode, which outlive a single hand, so the order of its calls matters.
 */
import { describe, expect, test } from 'vitest'
import { requireValue } from '../../../basics/existence'
import { centerOf, rightMiddleOf } from '../../../basics/geometry/rect'
import { contextOf } from '../../../editing/context/sketch.fixture'
import { makeDefaultRequestHandlerForMultiSelectMode } from '../../../interaction/compositions/multiSelectHandler'
import { absoluteFoldButtonHitAreaOf } from '../../../interaction/topics/foldButtons'
import { absoluteOutlineBoundsOfTopicNode } from '../../../layout/queries/topicsInRect'
import type { ModifierKeys } from '../../../toolkit/vocabulary/modifierKeys'
import { editRequestHandlerOptions } from '../chainOptions'
import { supportingViewComposersOfViewer } from '../chainsOfMode'
import { setAiReadOnly, setNetworkReadOnly } from '../editorMode'
import { makeCollaborativeViewerWithFoldRequestHandler } from '../readOnlyChain'
import { FAR, type Hand, handOn, type Place, viewIdsOf } from './hand.fixture'

const multiSelect = makeDefaultRequestHandlerForMultiSelectMode()
const readOnly = makeCollaborativeViewerWithFoldRequestHandler(editRequestHandlerOptions)

const foldButtonOf = (hand: Hand, id: string) => centerOf(requireValue(absoluteFoldButtonHitAreaOf(hand.topic(id))))

describe('clicks', () => {
  // With Shift and d selected, a click on b takes b, c and d, but not b1, which is a child and no
  // sibling. A click on b2 finds no selected sibling to run from and merely adds b2. While a
  // boundary is selected, Control with a click on a topic changes nothing.
  test.each<[string, string, Place, Partial<ModifierKeys>, string]>([
    ['selects alone', 'r(a* b* c)', 'c', {}, 'r(a b c*)'],
    ['narrows a selection', 'r(a* b* c)', 'b', {}, 'r(a b* c)'],
    ['clears on the empty map', 'r(a* b)', FAR, {}, 'r(a b)'],
    ['keeps it there with Control', 'r(a* b)', FAR, { ctrl: true }, 'r(a* b)'],
    ['adds with Control', 'r(a* b c)', 'c', { ctrl: true }, 'r(a* b c*)'],
    ['removes with Control', 'r(a* b)', 'a', { ctrl: true }, 'r(a b)'],
    ['takes a run of siblings with Shift', 'r(a b(b1) c d*)', 'b', { shift: true }, 'r(a b*(b1) c* d*)'],
    ['adds one that has no selected sibling', 'r(a* b(b1 b2))', 'b2', { shift: true }, 'r(a* b(b1 b2*))'],
    ['does not mix kinds', 'r(a b [0-0]*)', 'b', { ctrl: true }, 'r(a b [0-0]*)'],
  ])('%s', (_, before, place, keys, after) => {
    const hand = handOn(before)
    hand.click(place, keys)
    expect(hand.sketch()).toBe(after)
  })

  test('a press keeps a selection that it lands in, and does not reveal a topic larger than the window', () => {
    const hand = handOn('r(a* b* c)', { visibleArea: { x: 0, y: 0, width: 5, height: 5 } })
    // A reach is the press alone, without the tap that completes a click. On b it must not narrow
    // the selection yet, since a drag of both topics may follow, whereas on c it selects at once.
    hand.act(['reach'], 'b')
    expect(hand.sketch()).toBe('r(a* b* c)')
    expect(hand.supportingViews().rectToReveal?.id).toBe('topic-b-selected-by-anyone')
    hand.act(['reach'], 'c')
    expect(hand.sketch()).toBe('r(a b c*)')
    expect(hand.supportingViews().rectToReveal).toBeNull()
  })

  test('what is unselectable is neither outlined, clicked nor boxed, and a click on it selects nothing', () => {
    const hand = handOn('r(a b*)', { lockedObjects: [{ kind: 'topic', id: 'a', unselectable: true }] })
    // The click on a still clears b, just as one on the empty map would. Later the box runs across
    // the whole map and takes the root and b, yet leaves a out.
    hand.click('a')
    expect([hand.sketch(), viewIdsOf(hand)]).toEqual(['r(a b)', []])
    hand.drag(FAR, { x: 900, y: 900 })
    expect(hand.sketch()).toBe('r*(a b*)')
  })

  test.each([0.6, 3])(
    'an outline keeps its width on the screen at zoom %s, and is pale under the pointer',
    zoomScale => {
      const hand = handOn('r(a* b)', { zoomScale })
      hand.act(['aim'], 'b')
      const { x, width } = absoluteOutlineBoundsOfTopicNode(hand.topic('a'))
      // Lengths are divided by the zoom so that they come out equal on the screen. At zoom 0.6 a
      // gap of 3 becomes 5 on the map, and 5 times 0.6 is 3 again. The width grows by 6 because
      // the gap is there on both sides. The match also demands exactly these two views, in this
      // order.
      expect(hand.supportingViews().views).toMatchObject([
        {
          id: 'topic-outline:a',
          lineWidth: 2 / zoomScale,
          x: expect.closeTo(x - 3 / zoomScale),
          width: expect.closeTo(width + 6 / zoomScale),
        },
        { id: 'topic-outline:b', opacity: 0.5 },
      ])
    },
  )
})

test('a selection that asks for it is centred on, anew for each request', () => {
  const selection = { kind: 'topics', topics: ['b', 'a'], centerOn: true, revealRequestId: '7' } as const
  const hand = handOn({ ...contextOf('r(a b)'), selection })
  // The first topic listed is the one centred on, here b, although a comes first in the map. The
  // id joins the request to the topic, so a new request id gives a new id for the same topic.
  expect(hand.supportingViews().pointToCenterOn).toEqual({ ...centerOf(hand.boundsOf('b')), id: '7-b' })
})

test('multi-select mode that begins while a handle is dragged ends that drag with the pointer', () => {
  const resizing = handOn('r(a*)')
  resizing.hold(rightMiddleOf(resizing.boundsOf('a')), { x: 900, y: 0 })
  expect(resizing.context().editSession).toMatchObject({ source: 'topic-resize-handle' })
  // A second hand takes over the context with its open resize session, but handles it with the
  // multi-select chain. The drop must close the session without storing a width.
  const hand = handOn(resizing.context(), { handler: multiSelect })
  hand.act(['drop'], { x: 900, y: 0 })
  expect([hand.context().editSession, hand.stored('a').customWidth]).toEqual([null, null])
})

describe('the selection box', () => {
  // The box reaches from the upper right down to b, so it touches a and b but not c. Replacing
  // leaves a and b selected. Toggling turns a off and b on, and c stays as it was.
  test.each([
    ['replaces', undefined, 'r(a* b* c)'],
    ['toggles in multi-select mode', multiSelect, 'r(a b* c*)'],
  ])('%s', (_, handler, after) => {
    const hand = handOn('r(a* b c*)', { handler })
    hand.hold({ x: 900, y: -900 }, 'b')
    expect(viewIdsOf(hand)).toContain('multi-selection-box')
    hand.act(['drop'], 'b')
    expect([hand.sketch(), hand.context().editSession]).toEqual([after, null])
  })

  test('with Shift keeps what it has once touched', () => {
    const hand = handOn('r(a b)')
    hand.hold({ x: 900, y: -900 }, 'a', { shift: true })
    // The box has shrunk away from a by now. Shift is read anew with each drag, so a is kept while
    // the key is held and dropped by the next drag without it.
    hand.act(['drag'], { x: 800, y: -800 }, { shift: true })
    expect(hand.sketch()).toBe('r(a* b)')
    hand.act(['drag'], { x: 800, y: -800 })
    expect(hand.sketch()).toBe('r(a b)')
  })

  test('inside a zone takes only its topics', () => {
    // The zone is set as the pointer target by hand, so the box begins inside it wherever the
    // pointer is. The drag then crosses the map, yet a and g stay unselected.
    const hand = handOn({ ...contextOf('r(a ~f(f1) ~g) <z:f>'), pointerTarget: { kind: 'zone-body', id: 'z' } })
    hand.act(['lift'], FAR)
    hand.act(['drag'], { x: 900, y: 900 })
    expect(hand.sketch()).toBe('r(a ~f*(f1*) ~g) <z:f>')
  })
})

describe('fold buttons', () => {
  // A plus marks a folded branch. Folding selects the topic as well, even when the map is only
  // read. If a1 is locked the click still selects a but leaves the branch open.
  test.each<[string, Parameters<typeof handOn>[1], string]>([
    ['fold', {}, 'r(a+*(a1) b)'],
    ['fold a map that is only read', { handler: readOnly }, 'r(a+*(a1) b)'],
    ['are not there at zoom 0.5', { zoomScale: 0.5, handler: readOnly }, 'r(a(a1) b*)'],
    ['do not fold a locked topic away', { lockedObjects: [{ kind: 'topic', id: 'a1' }] }, 'r(a*(a1) b)'],
  ])('%s', (_, options, after) => {
    const hand = handOn('r(a(a1) b*)', options)
    hand.click(foldButtonOf(hand, 'a'))
    expect(hand.sketch()).toBe(after)
  })
})

test('a map that is only read takes no click and no drag', () => {
  const hand = handOn('r(a* b)', { handler: readOnly })
  hand.click('b')
  hand.drag('a', FAR)
  expect(hand.sketch()).toBe('r(a* b)')
})

test('a viewer that began read-only shows outlines from the first moment at which the map is editable', () => {
  const hand = handOn('r(a*)')
  const shown: number[] = []
  const send = () => {}
  // The flag is set before subscribing, so that the viewer begins read-only.
  setAiReadOnly(true, send)
  supportingViewComposersOfViewer().subscribe(compose =>
    shown.push(compose({ ...hand.context(), sheetFigure: hand.figure() }).views?.length ?? 0),
  )
  setNetworkReadOnly(true, send)
  // The network flag went up before this one came down, so the map has not been editable in
  // between and nothing new may be shown.
  setAiReadOnly(false, send)
  expect(shown).toEqual([0])
  setNetworkReadOnly(false, send)
  setAiReadOnly(true, send)
  setAiReadOnly(false, send)
  // The outline of a arrives once both flags are down. Going read-only and back afterwards adds no
  // further entry. Both flags end up off.
  expect(shown).toEqual([0, 1])
})

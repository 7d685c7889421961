/*
 * Plays a double tap on the middle of a topic's link and checks which link was opened and which
 * edit session is left afterwards. The taps run through the whole handler chain, once for editing
 * and once for reading, so the order of the handlers is tested too.
 */
import { expect, test } from 'vitest'
import { requireValue } from '../../basics/existence'
import { centerOf } from '../../basics/geometry/rect'
import { contextOf } from '../../editing/context/sketch.fixture'
import { absoluteBoundsOfTopicLinkPreview } from '../../layout/queries/figureBounds'
import { makeCollaborativeEditorRequestHandler } from '../modes/editingChain'
import { handOn } from '../modes/gestures/hand.fixture'
import { makeCollaborativeViewerWithFoldRequestHandler } from '../modes/readOnlyChain'
import { HREF, withLink } from './links.fixture'

const chains = {
  editing: makeCollaborativeEditorRequestHandler,
  reading: makeCollaborativeViewerWithFoldRequestHandler,
}

// The columns are the chain, the display mode, whether the link opens, and the session's kind
// afterwards. In the last row the embed opens nothing, and the double tap starts a text edit
// instead.
test.each([
  ['editing', 'preview', true, undefined],
  ['reading', 'preview', true, undefined],
  ['editing', 'embed', false, 'text-edit'],
] as const)('a double tap while %s on a link shown as %s', (chain, mode, opens, session) => {
  const opened: unknown[] = []
  const context = contextOf('root(a)')
  const handler = chains[chain]({ onOpenTopicLinkPreview: link => opened.push(link) })
  const hand = handOn({ ...context, sheet: withLink(context.sheet, 'a', { title: 'Card', mode }) }, { handler })
  hand.act(
    ['aim', 'reach', 'tap', 'doubleTap'],
    centerOf(requireValue(absoluteBoundsOfTopicLinkPreview(hand.topic('a')))),
  )
  expect(opened).toEqual(opens ? [{ topicId: 'a', href: HREF }] : [])
  expect(hand.context().editSession?.kind).toBe(session)
})

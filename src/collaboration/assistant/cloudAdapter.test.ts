/*
 * Checks that a patch drawn up from r(a b) still lands once a colleague has moved a under b.
 */
import { expect, test, vi } from 'vitest'
import { add, move, teamOn } from '../session/team.fixture'
import { makeCloudChatbotAdapter } from './cloudAdapter'
import { patchBetween } from './patchBetween'

test('what a patch adds to a branch that a colleague moves at that moment stays', async () => {
  vi.useFakeTimers()
  const { ann, bob, agreed } = teamOn('r(a b)')
  // Taken before the colleague's move, so the patch knows a as a child of r.
  const before = ann.$doc.value
  bob.write(move('a', 'b'))
  await makeCloudChatbotAdapter(ann.sync).applyPatch(patchBetween(before, add('x', 'a')(before)), 'call', () => {})
  expect(agreed()).toBe('r(b(a(x)))')
})

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mergeSupportingViews } from '../../interaction/handling/supportingViews'
import { publisher } from '../../toolkit/streams/streams'
import { followSupportingViews } from './supportingViews'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('what asked to be seen comes into view, though the next key takes the request away', () => {
  const $supportingViews = publisher(mergeSupportingViews([]))
  const reveal = vi.fn()
  const viewport = { reveal, centerOn: vi.fn(), setDraggingMode: vi.fn() }
  const following = followSupportingViews($supportingViews, viewport, () => true)
  const title = { x: 1, y: 2, width: 3, height: 4 }
  $supportingViews.next(mergeSupportingViews([{ rectToReveal: { ...title, id: 'title' } }]))
  vi.advanceTimersByTime(100)
  $supportingViews.next(mergeSupportingViews([]))
  vi.advanceTimersByTime(100)
  expect(reveal.mock.calls).toEqual([[title]])
  following.unsubscribe()
})

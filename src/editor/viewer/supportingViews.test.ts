/*
 * Checks, with fake timers, whether a rect that was asked for is still revealed when other
 * supporting views follow before the delay is over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mergeSupportingViews, type SupportingViews } from '../../interaction/handling/supportingViews'
import { publisher } from '../../toolkit/streams/streams'
import { followSupportingViews } from './supportingViews'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const area = { x: 1, y: 2, width: 3, height: 4 }
const title = { ...area, id: 'title' }
const typedTitle = { ...title, type: 'text', content: [], active: true } as const

test.each<[what: string, next: Partial<SupportingViews>, revealed: readonly unknown[]]>([
  ['a title comes into view, though the next key comes sooner', { textInputView: typedTitle }, [[area]]],
  ['what is selected no longer stays where it is', {}, []],
])('%s', (_, next, revealed) => {
  const $supportingViews = publisher(mergeSupportingViews([{ rectToReveal: title }]))
  const viewport = { reveal: vi.fn(), centerOn: vi.fn(), setDraggingMode: vi.fn() }
  const following = followSupportingViews($supportingViews, viewport, () => true)
  // After 100 ms the delay of 200 ms is still running, so nothing has moved when the next views
  // come. The second step reaches 200 ms: a request that was kept fires exactly then, without a
  // restart of its delay.
  vi.advanceTimersByTime(100)
  $supportingViews.next(mergeSupportingViews([next]))
  vi.advanceTimersByTime(100)
  expect(viewport.reveal.mock.calls).toEqual(revealed)
  following.unsubscribe()
})

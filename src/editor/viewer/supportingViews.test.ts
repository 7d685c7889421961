import { Subject } from 'rxjs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mergeSupportingViews, type SupportingViews } from '../../interaction/handling/supportingViews'
import { publisher } from '../../toolkit/streams/streams'
import { followSupportingViews } from './supportingViews'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const area = { x: 1, y: 2, width: 3, height: 4 }
const title = { ...area, id: 'title' }
const typedTitle = { ...title, type: 'text', content: [], active: true } as const

test.each<[what: string, next: Partial<SupportingViews> | 'fitted', revealed: readonly unknown[]]>([
  ['a title comes into view, though the next key comes sooner', { textInputView: typedTitle }, [[area]]],
  ['what is selected no longer stays where it is', {}, []],
  ['a map that has been fitted to the viewport stays there', 'fitted', []],
])('%s', (_, next, revealed) => {
  const $supportingViews = publisher(mergeSupportingViews([{ rectToReveal: title }]))
  const viewport = { reveal: vi.fn(), centerOn: vi.fn(), setDraggingMode: vi.fn() }
  const $fitted = new Subject()
  const following = followSupportingViews($supportingViews, viewport, () => true, $fitted)
  vi.advanceTimersByTime(100)
  if (next === 'fitted') $fitted.next(next)
  else $supportingViews.next(mergeSupportingViews([next]))
  vi.advanceTimersByTime(100)
  expect(viewport.reveal.mock.calls).toEqual(revealed)
  following.unsubscribe()
})

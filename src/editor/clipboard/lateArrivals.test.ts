/*
 * Checks that dropped or pasted content still arrives when the map has moved on while it was
 * loading. Each test opens a map from a sketch, in which an asterisk marks the selected topic, and
 * compares the sketch afterwards. Timers are faked, so a test decides when waiting work goes on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { serializeDocument } from '../../document/content/documentTexts'
import { contextOf, figureOf, sketchOf } from '../../editing/context/sketch.fixture'
import { fileItem } from '../../interaction/clipboard/clipboard.fixture'
import { currentMetadata, startTestPage } from '../hostEntry.fixture'
import { $lockedObjects } from '../pageState'
import { landDrop } from './dropLanding'

beforeEach(() => {
  vi.useFakeTimers()
  // landDrop listens for Escape on the window, so there has to be one that takes listeners.
  vi.stubGlobal('window', new EventTarget())
})
afterEach(() => {
  // The locks belong to the module, not to a page, and would reach into the next test.
  $lockedObjects.next([])
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function openMap(sketch: string) {
  const page = startTestPage()
  const { sheet, selection } = contextOf(sketch)
  const { content } = await serializeDocument(sheet.ownerDocument)
  page.command('Init', { sheets: content, metadata: currentMetadata })
  await vi.advanceTimersByTimeAsync(0)
  const state = page.editor().getCurrentSheetState()
  state.$selection.next(selection)
  state.$sheetFigure.next(figureOf({ sheet: state.$sheet.value }))
  return {
    ...page,
    sketch: () => sketchOf(page.editor().getCurrentSheetStateValue()),
    dropOn(targetTopic: string) {
      const currentPoint = { x: 0, y: 0 }
      state.$editSession.next({
        kind: 'drag-drop',
        source: 'external-items',
        currentPoint,
        targetTopic,
        targetDrop: null,
      })
      // The place is read before landDrop first waits, so the session has to be open at this call
      // and may be closed right after it.
      const landing = landDrop(state, Promise.resolve([fileItem('d.pdf', 'application/pdf')]))
      state.$editSession.next(null)
      return landing
    },
  }
}

type OpenMap = Awaited<ReturnType<typeof openMap>>

test.each<[string, (map: OpenMap) => unknown, string]>([
  ['dropped', map => map.dropOn('a'), 'root(a*(d.pdf))'],
  ['pasted', map => map.command('Paste'), 'root(a(text*))'],
])('what was %s arrives, even if a colleague has taken its topic in hand meanwhile', async (_, start, sketch) => {
  const map = await openMap('root(a*)')
  map.command('SyncClipboard', { plainText: 'text' })
  // Not awaited: the lock below has to come after the start and before the content arrives.
  start(map)
  $lockedObjects.next([{ kind: 'topic', id: 'a' }])
  await vi.advanceTimersByTimeAsync(0)
  expect(map.sketch()).toBe(sketch)
})

test('the sign of the place where something was dropped shows until the layout does', async () => {
  const map = await openMap('root(a*)')
  await map.dropOn('a')
  const { editSession } = map.editor().getCurrentSheetStateValue()
  expect(editSession).toMatchObject({ source: 'external-items', committed: true })
})

test('a drop that lands while the host changes something continuously is a step apart', async () => {
  const map = await openMap('root(a* b)')
  map.command('StartContiguousEditing', { type: 'note' })
  map.command('ChangeTitle', { kind: 'topics', id: 'b', title: 'b1' })
  await map.dropOn('a')
  map.command('ChangeTitle', { kind: 'topics', id: 'b', title: 'b2' })
  map.command('FinishContiguousEditing', { type: 'note' })
  // Ending the typed step before and after the landing splits one continuous edit in three. Undo
  // therefore takes back b2, then the drop, then b1.
  const undone = [1, 2, 3].map(() => {
    map.command('Undo')
    return map.sketch()
  })
  expect(undone).toEqual(['root(a*(d.pdf) b1)', 'root(a* b1)', 'root(a* b)'])
})

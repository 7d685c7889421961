/*
 * Drives the drop interpreter with dispatched drag events and checks what it emits and lands.
 * startDrops wires it to a native file parser whose imports stay pending, and collects edit
 * requests, landed items and open imports in arrays. A test awaits drop() to get hold of the
 * pending import, then settles it when it likes, which makes the time between drop and landing
 * observable.
 */
import { expect, test, vi } from 'vitest'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import type { EditRequest } from '../../editing/context/editRequest'
import { startInput } from '../input/inputSteps.fixture'
import { makeDropInterpreter } from './dropInterpreter'
import { makeDefaultDataParsers } from './itemParsers'
import { type ImportedFile, makeNativeFileParser } from './nativeFileParser'

/** The host answers when the test says so. */
function startDrops(...dragged: (File | [text: string, type: string])[]) {
  const requests: EditRequest[] = []
  const landed: (readonly ClipboardItem[])[] = []
  const imports: { identifier: string; answer: (file: ImportedFile | null) => void; fail: (error: Error) => void }[] =
    []
  const page = { isShown: true }
  const nativeParser = makeNativeFileParser({
    importDragClipResource: identifier => new Promise((answer, fail) => imports.push({ identifier, answer, fail })),
    consumePreloadedItem: () => null,
  })
  const interpreter = makeDropInterpreter({
    parsers: [nativeParser, ...makeDefaultDataParsers()],
    isActiveSheet: () => page.isShown,
    // The list is added only when loading has finished, so an empty array means that nothing has
    // landed yet.
    onDrop: async loading => void landed.push(await loading),
  })
  const { viewport } = startInput(interpreter, { onEditRequest: request => requests.push(request) })
  // This comes after startInput, so the rest of the test runs on real timers whatever the setup
  // installed.
  vi.useRealTimers()
  const dataTransfer = new DataTransfer()
  for (const item of dragged) item instanceof File ? dataTransfer.items.add(item) : dataTransfer.items.add(...item)
  // The interpreter listens on the window, and bubbling carries events there from the viewport or
  // the body. All of them share one dataTransfer.
  const fire = (type: string, init: DragEventInit = {}, target: Element = viewport) =>
    target.dispatchEvent(new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer, ...init }))
  return {
    page,
    landed,
    viewport,
    fire,
    kinds: () => requests.map(({ kind }) => kind).join(' '),
    async drop() {
      // Counted before the events, so the import this drop starts is found at that index.
      const count = imports.length
      fire('dragenter')
      fire('drop')
      await expect.poll(() => imports.length).toBeGreaterThan(count)
      return imports[count]!
    },
  }
}

const picture = new File(['ABC'], 'p.png', { type: 'image/png' })
const stored = { resourcePath: 'resources/p.png', name: 'p.png', mimeType: 'image/png' }

// The text lists type, extension, name and content, where ABC encodes to QUJD. A name without a
// dot serves as its own extension. Semicolons and commas in a name become %3B and %2C, or they
// would read as separators.
test.each([
  [picture, 'data:image/png;png;p.png;base64,QUJD'],
  [new File(['ABC'], 'notes'), 'data:application/octet-stream;notes;notes;base64,QUJD'],
  [new File(['ABC'], '', { type: 'image/jpeg' }), 'data:image/jpeg;jpg;dropped_file.jpg;base64,QUJD'],
  [
    new File(['x'], 'x.png;base64,QUJD'),
    'data:application/octet-stream;png%3Bbase64%2CQUJD;x.png%3Bbase64%2CQUJD;base64,eA==',
  ],
])('the host gets a file as a data text (%#)', async (file, text) => {
  expect((await startDrops(file).drop()).identifier).toBe(text)
})

test('the drag is over at once, and what could be loaded lands later', async () => {
  const drops = startDrops(picture, new File([], 'empty'), ['file:///x', 'text/uri-list'], ['T', 'text/plain'])
  const { answer } = await drops.drop()
  // The import is still unanswered here, yet the drag has already ended.
  expect([drops.kinds(), drops.landed]).toEqual(['drag dragEnd', []])
  answer(stored)
  await expect.poll(() => drops.landed).toHaveLength(1)
  // Sorting by kind keeps the order of loading out of the comparison. The empty file and the file
  // address are gone, and the picture has lost its name.
  expect([...drops.landed[0]!].sort((a, b) => a.kind.localeCompare(b.kind))).toEqual([
    { ...stored, kind: 'file', name: '' },
    { kind: 'string', mimeType: 'text/plain', content: 'T' },
  ])
})

// The two enters and the first dragover give three drags. The leave from the body is ignored, as
// the viewport was entered since. The leave from the viewport gives dragOut, after which dragover
// and drop emit nothing.
test('only leaving the page ends a drag', () => {
  const { fire, kinds, viewport } = startDrops(picture)
  fire('dragenter', {}, document.body)
  fire('dragenter')
  fire('dragleave', { relatedTarget: viewport }, document.body)
  fire('dragover')
  fire('dragleave')
  fire('dragover')
  fire('drop')
  expect(kinds()).toBe('drag drag drag dragOut')
})

// Entering still emits a drag, since the sheet's state is asked at the drop. That drop then
// neither lands anything nor emits dragEnd.
test('a sheet that does not show takes no drop', () => {
  const { page, fire, kinds } = startDrops(picture)
  page.isShown = false
  fire('dragenter')
  fire('drop')
  expect(kinds()).toBe('drag')
})

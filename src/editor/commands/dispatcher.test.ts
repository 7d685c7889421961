/*
 * Checks what the dispatcher runs and what it reports, both with and without a document. Handlers
 * and mocked console methods write into one shared log, so a single comparison covers results and
 * their order. The flag `isDocumentShown` is read at dispatch time, which lets one test play both
 * situations in turn.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { makeDispatcher } from './dispatcher'

const log: string[] = []
let isDocumentShown = false

const handlers = {
  NativeExternalDrop: () => log.push('NativeExternalDrop runs'),
  Undo: () => log.push('Undo runs'),
  OnNativeCallback: () => log.push('OnNativeCallback runs'),
  // Destructuring a payload of undefined throws before anything is logged, and that exercises the
  // dispatcher's catch branch.
  RenameSheet: ({ id }: { readonly id: string }) => log.push(`RenameSheet ${id} runs`),
}
const dispatch = makeDispatcher(handlers as unknown as Parameters<typeof makeDispatcher>[0], () => isDocumentShown)

beforeEach(() => {
  // Emptied in place, because the handlers and the console mocks hold on to this very array.
  log.length = 0
  for (const level of ['info', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((text: string) => void log.push(`${level}: ${text}`))
  }
})
afterEach(() => {
  vi.restoreAllMocks()
})

// "constructor" is a name that plain objects inherit; the dispatcher looks handlers up in a Map,
// so it stays unknown.
test.each([
  ['Undo', undefined, 'info: toReedchime action before inited: Undo', 'Undo runs'],
  ['OnNativeCallback', {}, 'OnNativeCallback runs', 'OnNativeCallback runs'],
  ['RenameSheet', { id: 7 }, 'info: toReedchime action before inited: RenameSheet', 'RenameSheet 7 runs'],
  [
    'RenameSheet',
    undefined,
    'info: toReedchime action before inited: RenameSheet',
    'error: error occurs in toReedchime RenameSheet',
  ],
  [
    'constructor',
    {},
    'error: Unknown toReedchime action: constructor',
    'error: Unknown toReedchime action: constructor',
  ],
])('%s %j without a document and with one', (name, payload, without, withDocument) => {
  isDocumentShown = false
  dispatch(name, payload)
  isDocumentShown = true
  dispatch(name, payload)
  expect(log).toEqual([without, withDocument])
})

test('a drop that comes too early leaves a trace under its id', () => {
  isDocumentShown = false
  dispatch('NativeExternalDrop', { dropId: 'd1' })
  expect(log).toEqual([
    'info: [ExternalDrop] id=d1 stage=jsSkippedNotInitialized ',
    'info: toReedchime action before inited: NativeExternalDrop',
  ])
})

/*
 * Checks that the default parsers store files, link folders, and keep the order of the drag.
 */
import { expect, test } from 'vitest'
import { makeDefaultDataParsers, parseItemsFrom } from './itemParsers'

/** A script can't put a folder into a real data transfer. */
function dragged(name: string, type: string, isDirectory: boolean) {
  return {
    kind: 'file',
    type,
    getAsFile: () => new File([], name, { type }),
    webkitGetAsEntry: () => ({ isDirectory }),
  }
}

test('files are stored and folders linked, in the order in which they were dragged', async () => {
  const parsers = makeDefaultDataParsers({
    importFile: async ({ name }) => `resources/${name}`,
    linkFile: async ({ name }) => `file:/${name}`,
  })
  // The folder comes first although the file parser runs before the folder parser: results are
  // ordered by item, then by parser. Of the 2 × 3 loads four answer null and are dropped.
  const items = [dragged('folder', '', true), dragged('a.pdf', 'application/pdf', false)]
  expect(await parseItemsFrom(items as unknown as DataTransferItemList, parsers)).toEqual([
    { kind: 'file-link', url: 'file:/folder', path: 'file:/folder', name: 'folder', mimeType: '' },
    { kind: 'file', resourcePath: 'resources/a.pdf', name: 'a.pdf', mimeType: 'application/pdf' },
  ])
})

/*
 * Exports small fixture sheets, unzips the workbooks and compares their texts, addresses and
 * merged ranges. The helper joins the worksheet's cells with the shared strings, so an expectation
 * reads as one line. Worksheet names are checked apart, without a workbook.
 */
import { expect, test } from 'vitest'
import { openZip, textOf } from '../../archive/zip'
import { numbered, sheetOf, topic } from '../../sheets.fixture'
import type { ExportTarget } from '../exportTarget'
import { exportXlsx, worksheetNameOf } from './exportExcel'

/** The texts by their addresses and the merged ranges, as the file has them. */
async function workbookOf(target: ExportTarget) {
  const zip = openZip(await exportXlsx(target))
  const matches = (path: string, pattern: RegExp) => [...textOf(zip.get(path) ?? '').matchAll(pattern)]
  const texts = matches('xl/sharedStrings.xml', /<si><t[^>]*>(.*?)<\/t>/gs).map(([, text]) => text)
  const cells = matches('xl/worksheets/sheet1.xml', /<c r="(\w+)"[^>]* t="s"><v>(.*?)<\/v>/g)
  return {
    cells: cells.map(([, address, index]) => `${address} ${texts[Number(index)]}`).join(' | '),
    merges: matches('xl/worksheets/sheet1.xml', /<mergeCell ref="(.*?)"/g).map(([, range]) => range),
  }
}

test('a tree becomes merged cells that hold texts, whatever these look like', async () => {
  // Plain objects already have "constructor" and "__proto__", "=1+1" looks like a formula, and the
  // control character after it must vanish. Three leaves and one more topic make the root four
  // rows high.
  const leaves = [
    topic('constructor'),
    topic('=1+1\b', numbered()),
    topic('big', numbered({ pattern: 'numeral-roman', fixedIndex: 3999 })),
  ]
  expect(await workbookOf(await sheetOf(topic('root', {}, topic('a', {}, ...leaves), topic('__proto__'))))).toEqual({
    cells: 'A1 root | B1 a | C1 constructor | C2 1. =1+1 | C3 big | B4 __proto__',
    merges: ['A1:A4', 'B1:B3'],
  })
})

test('a text that no cell can hold is cut, but not inside a character', async () => {
  // The emoji takes two code units, which makes 32,768. A cut at 32,767 leaves half of it, and
  // that half must go too.
  const { cells } = await workbookOf(await sheetOf(topic(`${'a'.repeat(32_766)}😀`)))
  expect(cells).toBe(`A1 ${'a'.repeat(32_766)}`)
})

test('a zone stands before its topics', async () => {
  const detached = [topic('a', { id: 'a' }), topic('b', { id: 'b' })]
  // The zone lists its items in reverse, and its order decides the rows, not that of the detached
  // topics.
  const { zones } = await sheetOf(topic('root', { children: { detached } }), {
    zones: [{ id: 'z', items: ['b', 'a'] }],
  })
  expect(await workbookOf(zones[0]!)).toEqual({ cells: 'A1 (untitled zone) | B1 b | B2 a', merges: ['A1:A2'] })
})

test.each([
  [
    'spreadsheet',
    'A1 root | A2 corner | B2 x,y | D2 z | A3 R1 | B3 a | C3 a1 | C4 a2 | A5 R2 | D5 b',
    ['A1:D1', 'B2:C2', 'A3:A4', 'B3:B4', 'D3:D4', 'B5:C5'],
  ],
  [
    'spreadsheet.column',
    'A1 root | A2 corner | B2 R1 | D2 R2 | A3 x,y | B3 a | C3 a1 | C4 a2 | A5 z | D5 b',
    ['A1:D1', 'B2:C2', 'A3:A4', 'B3:B4', 'D3:D4', 'B5:C5'],
  ],
])('a %s becomes a table with the columns that it shows', async (structure, cells, merges) => {
  const columns = [
    { name: 'column', content: 'x, y' },
    { name: 'leading-column', content: 'corner' },
  ]
  const matrix = {
    structureClass: `org.korva.ui.${structure}`,
    extensions: [{ provider: 'org.korva.ui.spreadsheet', content: [{ name: 'columns', content: columns }] }],
  }
  // Topic a takes two columns and two rows, so R2 leaves B5:C5 as an empty merged cell, and z
  // leaves D3:D4.
  const rows = [
    topic('R1', {}, topic('a', { labels: ['x', 'y'] }, topic('a1'), topic('a2'))),
    topic('R2', {}, topic('b', { labels: ['z'] })),
  ]
  expect(await workbookOf(await sheetOf(topic('root', matrix, ...rows)))).toEqual({ cells, merges })
})

// In the fourth case the title has 32 characters: the cut at 31 puts the second apostrophe last,
// where it has to go as well.
test.each([
  ['a/b:[c]', 'a b  c '],
  ["''", 'Sheet'],
  ['History', 'History_'],
  [`'${'a'.repeat(29)}'b`, 'a'.repeat(29)],
  [`${'a'.repeat(30)}😀`, 'a'.repeat(30)],
])('the worksheet of %j is named %j', (title, name) => {
  expect(worksheetNameOf(title)).toBe(name)
})

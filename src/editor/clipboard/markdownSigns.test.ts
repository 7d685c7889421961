/*
 * Compares the quick check for Markdown signs with the importer itself. Only one direction is
 * tested: a text that the check turns away must be no Markdown for the importer either, while a
 * needless pass does no harm.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '../../../samples/generated'
import { makeMarkdownV3TextAsDocumentImporter } from '../../io/markdown/importMarkdown'
import { mayBeMarkdown } from './markdownSigns'

test('an outline of plain words is no Markdown', () => {
  expect(mayBeMarkdown('Plan 1.5\r\n\tone-way, (cheap)\r\n\t\tWhen: now?\r\n\r\nEnd')).toBe(false)
})

test('no random text that the importer takes for Markdown is kept from it', async () => {
  const importer = makeMarkdownV3TextAsDocumentImporter(new TextEncoder(), { isPasted: true })
  const pieces = ['a', 'b', '1', ' ', '  ', '\t', '\n', '\n', '\r\n', '\r', ...'#>+=:-.)(]!&;\\/"']
  // A fixed seed, so that a failing text comes up again on the next run.
  const random = seededRandom(1)
  const piece = () => pieces[Math.floor(random() * pieces.length)]
  const texts = Array.from({ length: 2000 }, () => Array.from({ length: 6 }, piece).join(''))
  for (const text of texts.filter(each => !mayBeMarkdown(each))) {
    await importer(text, ({ isInputNonMarkdown }) => expect(isInputNonMarkdown, JSON.stringify(text)).toBe(true))
  }
  // Fails the test if the check let every text through and nothing was compared.
  expect.hasAssertions()
})

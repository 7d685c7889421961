import { expect, test, vi } from 'vitest'
import { parseMarkdown } from './syntaxTree'

// It would take half a minute to read as many as the page can show.
vi.mock('../../../document/commands/builders/topicBuilder', async original => ({
  ...(await original<object>()),
  MOST_NEW_TOPICS: 100,
}))

test('a text that would make more topics than the page can show is plain lines', () => {
  const typeOfList = (count: number) => parseMarkdown('- a\n'.repeat(count)).children[0]?.type
  expect([typeOfList(100), typeOfList(101)]).toEqual(['list', 'paragraph'])
})

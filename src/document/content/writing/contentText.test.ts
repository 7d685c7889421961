/*
 * Checks the writer that reuses the text of unchanged branches against one that writes everything
 * anew. A single writer gets a row of repository versions, and after each its joined pieces must
 * equal the whole text and its count the topics found by walking the sheets. One test feeds it
 * random edits, the other an edit whose effects reach beyond the edited branch.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import type { Repository } from '../../repository/elements'
import { commitTopicPatch } from '../../repository/patchTransactions'
import { editAtRandom, makeDocument } from '../../repository/randomEdits.fixture'
import { createRepositoryFromPatch } from '../../repository/transaction'
import { Document } from '../../views/document'
import { allTopicsWithin } from '../../views/queries/traversal'
import { ExtensionProviders } from '../../vocabulary/extensionIds'
import { makeContentTextWriter } from './contentText'
import { serializeDocumentContent } from './contentWriter'

/** Has one writer write the versions in turn, and answers the texts. Nothing in them has a style, whose id is random. */
function expectSameAsWrittenWhole(versions: readonly Repository[]): string[] {
  // Shared by all versions, since only a writer that has kept branches from an earlier version can
  // show a stale one.
  const write = makeContentTextWriter()
  return versions.map(version => {
    const document = new Document(version)
    const { pieces, topicCount } = write(document)
    expect(pieces.join('')).toBe(JSON.stringify(serializeDocumentContent(document).content))
    expect(topicCount).toBe([...allTopicsWithin(document.sheets.map(sheet => sheet.rootTopic))].length)
    return pieces.join('')
  })
}

test('kept branches never show in the text, whatever is edited and taken back', () => {
  for (let seed = 0; seed < 20; seed++) {
    const random = seededRandom(seed)
    let count = 0
    const newId = (kind: string) => `${kind}${count++}`
    const versions = [makeDocument(random, newId)]
    for (let step = 0; step < 30; step++) versions.push(editAtRandom(versions[step]!, random, newId))
    // After the 31 versions come 0, 3, 6 and so on to 30, newest first. Version 30 is thus written
    // twice running, and the later steps go back over several edits at once, as undoing does.
    expectSameAsWrittenWhole([...versions, ...versions.filter((_, step) => step % 3 === 0).reverse()])
  }
})

test('an unchanged branch keeps its custom marker in the file, and loses its dependency on a deleted topic', () => {
  const task = { content: { dependencies: [{ id: 'earlier', type: 'FS' }] }, resources: [] }
  const children = [
    { id: 'marked', children: [{ id: 'below', markers: ['own'] }] },
    { id: 'task', extensions: { [ExtensionProviders.Task]: task } },
    { id: 'other', children: [{ id: 'earlier' }] },
  ]
  const customMarkerGroups = {
    group: { id: 'group', markers: [{ id: 'own', name: 'My marker', resource: 'own.png' }] },
  }
  const first = createRepositoryFromPatch({
    sheets: [{ id: 'sheet', customMarkerGroups, rootTopic: { id: 'root', children } }],
  })
  // Removes "earlier" by giving "other" new children. The topics "task" and "marked" are not
  // edited, yet the text of the first must change and that of the second may be reused.
  const second = commitTopicPatch(first, { id: 'other', children: [{ id: 'later' }] })
  const [before, after] = expectSameAsWrittenWhole([first, second])
  expect(before).toContain('"dependencies":[{"id":"earlier"')
  expect(after).not.toContain('earlier')
  // The marker is used inside a branch that did not change, so its id has to come from what was
  // kept with the branch, or the sheet would leave out its group.
  expect(after).toContain('My marker')
})

/*
 * Checks which topics a selection touches, each row pairing a selection with the ids expected for
 * it. The rows share one small sheet, where a boundary and two relationships give the lookups
 * something to resolve.
 */
import { expect, test } from 'vitest'
import { boundary, documentOf, relationship, sheet, sheetOf, topic } from '../../document/commands/testDocument.fixture'
import type { Selection } from './editContext'
import { topicIdsRelatedToSelection } from './selections'

/**
 * The boundary spans both children but belongs to their parent, so it resolves to 'parent', not to
 * 'a' and 'b'.
 */
const parent = topic('parent', topic('a'), topic('b')).boundaries([boundary('boundary', 0, 1)])
const document = documentOf(
  sheet('sheet', topic('root', parent)).relationships([
    relationship('mixed', 'boundary', 'a'),
    relationship('plain', 'a', 'b'),
  ]),
)

test.each<[selection: Selection | null, topics: string[]]>([
  [{ kind: 'images', topics: ['b', 'a'] }, ['b', 'a']],
  [{ kind: 'grid-cells', topics: ['a'] }, []],
  [{ kind: 'boundaries', boundaries: ['gone', 'boundary'] }, ['parent']],
  // Ends that are topics come before the topics of the boundaries.
  [{ kind: 'relationships', relationships: ['mixed', 'gone', 'plain'] }, ['a', 'a', 'b', 'parent']],
  [{ kind: 'matrix-heads', matrixTopicId: 'a', secondaryHeads: ['head'] }, ['a']],
  [null, []],
])('%o touches %o', (selection, topics) => {
  // Order and repeats count: 'a' comes twice because both relationships end there.
  expect(topicIdsRelatedToSelection(selection, sheetOf(document))).toEqual(topics)
})

/*
 * Builds the metadata of small matrices and checks which columns come out, in which order and with
 * which topics, and how the id of a column is formed.
 */
import { expect, it } from 'vitest'
import { buildMatrixMetadata, identifierOfMatrixSecondaryHead, labelsOfMatrixCell } from './matrixMetadata'

/** A matrix with one row. The names of its topics are their labels. */
function columnsOf(stored: readonly string[], topics: readonly string[], language = 'en-US') {
  // Splitting an empty text would give one empty label, so it is turned into no labels at all.
  const labelsOf = (text: string) => (text === '' ? [] : text.split(' '))
  const metadata = buildMatrixMetadata({
    matrixTopicId: 'm',
    heads: [{ topicId: 'row', contentTopics: topics.map(text => ({ topicId: text, labels: labelsOf(text) })) }],
    storedColumns: stored.map(text => ({ labels: labelsOf(text) })),
    leadingLabels: [],
    language,
  })
  return metadata.secondaryHeads.map((headId, index) => {
    const cell = metadata.cellById.get(metadata.contentCellsForHeadById.get(headId)![0]!)!
    const names = 'topics' in cell ? cell.topics : []
    // The column and the row must list the same cell, the row at the index of that column.
    expect(metadata.contentCellsForHeadById.get('matrix-primary-head:row')![index]).toBe(cell.id)
    return [labelsOfMatrixCell(metadata.cellById.get(headId)!).join(' '), ...names]
  })
}

// Each expected column starts with the labels of its head, followed by the topics in its cell; z
// alone is a stored column without topics.
it.each<[string, readonly string[], readonly string[], readonly (readonly string[])[]]>([
  ['stored ones first, with and without topics', ['z', 'a'], ['a', 'b'], [['z'], ['a', 'a'], ['b', 'b']]],
  ['one for the same labels in any order', [], ['b a', 'a b'], [['a b', 'b a', 'a b']]],
  ['one that is stored twice', ['a b', 'b a'], ['a b'], [['a b', 'a b']]],
  [
    'few and short labels first, none at the end',
    [],
    ['', 'a b', 'cc', 'd'],
    [
      ['d', 'd'],
      ['cc', 'cc'],
      ['a b', 'a b'],
      ['', ''],
    ],
  ],
])('makes the columns of a matrix: %s', (_name, stored, topics, columns) => {
  expect(columnsOf(stored, topics)).toEqual(columns)
})

it('finds the column of a topic whatever language sorted its labels', () => {
  // By their sound in Chinese, and by their strokes and codes elsewhere.
  const stored = '北京 上海'
  for (const language of ['zh-CN', 'ja-JP', 'de-DE']) {
    // A single column must come out, with the labels in their stored order, although the topic has
    // them the other way round.
    expect(columnsOf([stored], ['上海 北京'], language), language).toEqual([[stored, '上海 北京']])
  }
})

it('names a column by its labels', () => {
  // A becomes _41, the comma _2c and b _62, while the hyphen stays as it is.
  expect(identifierOfMatrixSecondaryHead('m', ['A', 'b-1'])).toBe('matrix-secondary-head:m:_41_2c_62-_31')
})

/*
 * Tests the columns of a row-based matrix, whose rows are topics and whose columns are sets of
 * labels. One group deletes selected columns and checks the topics, selection and stored columns
 * that are left; the other stores columns and hands labels on to topics. Sheets are sketched as
 * nested topic ids, with the labels given separately.
 */
import { describe, expect, test } from 'vitest'
import { identifierOfMatrixSecondaryHead } from '../../structures/matrix/matrixMetadata'
import { matrixSupplementariesFrom } from '../../structures/matrix/matrixSupplementaries'
import { MatrixStructureClass } from '../../toolkit/vocabulary/structureClasses'
import type { EditContext } from '../context/editContext'
import { topicOf } from '../context/sheetChanges'
import { contextOf, figureOf, run, sketchOf } from '../context/sketch.fixture'
import { inheritMatrixCellLabels, updateMatrixColumns } from './matrixColumns'
import { makeExecutorForDeletingSelectedMatrixHeads } from './matrixHeads'

const headOf = (...labels: string[]) => identifierOfMatrixSecondaryHead('root', labels)

describe('deleting columns', () => {
  // Each label stands on one topic of the single row, so deleting a column takes one child of row
  // away, and held along with b.
  const matrixWith = (...labels: string[]): EditContext => ({
    ...contextOf('root(row(a b(held) c))', {
      root: { structureClass: MatrixStructureClass.RowBased },
      a: { labels: ['A'] },
      b: { labels: ['B'] },
      c: { labels: ['C'] },
    }),
    selection: { kind: 'matrix-heads', matrixTopicId: 'root', secondaryHeads: labels.map(label => headOf(label)) },
  })

  // The selection goes to the nearest column before the deleted one, or else to the first that
  // stays: without A that is B, without B and C it is A. With no column left, the matrix topic is
  // selected.
  test.each([
    [['A'], 'root(row(b(held) c))', { secondaryHeads: [headOf('B')] }],
    [['B', 'C'], 'root(row(a))', { secondaryHeads: [headOf('A')] }],
    [['A', 'B', 'C'], 'root*(row)', { topics: ['root'] }],
  ])('%o takes their topics along', (labels, after, selection) => {
    const result = run(makeExecutorForDeletingSelectedMatrixHeads, matrixWith(...labels))!
    expect(sketchOf(result)).toBe(after)
    expect(result.selection).toMatchObject(selection)
    expect(result.sheet.rootTopic.matrix?.secondaryColumns).toHaveLength(3 - labels.length)
  })

  test('waits while a collaborator holds something in them', () => {
    // The lock is on a child of b, neither on b nor on the column, so the whole branch has to be
    // looked through.
    const lockedObjects = [{ kind: 'topic', id: 'held' }] as const
    expect(run(makeExecutorForDeletingSelectedMatrixHeads, matrixWith('B'), { lockedObjects })).toBeNull()
  })
})

describe('columns', () => {
  const { sheet } = contextOf('root(train(cheap six seven) car(nine other))', {
    root: { structureClass: MatrixStructureClass.RowBased },
    cheap: { labels: ['cost'] },
    six: { labels: ['time'] },
    seven: { labels: ['time'] },
    nine: { labels: ['time'] },
  })

  test('are stored with the leading head, or leave that alone', () => {
    const columns = [{ labels: ['time'] }, { labels: ['fun', 'food'] }]
    const changed = updateMatrixColumns(sheet, 'root', { secondaryColumns: columns })
    const named = updateMatrixColumns(changed, 'root', { leadingColumn: { labels: ['by'] } })
    expect(named.rootTopic.matrix).toEqual({ secondaryColumns: columns, leadingColumn: { labels: ['by'] } })
    expect(updateMatrixColumns(sheet, 'unknown', {})).toBe(sheet)
    // Just the two stored columns are compared, since the sheet also has topics with other labels,
    // such as cost.
    const shown = matrixSupplementariesFrom(figureOf({ sheet: named }).topicFigureByTopicId.get('root'))
    expect(shown?.secondaryHeads.slice(0, 2)).toEqual([headOf('time'), headOf('fun', 'food')])
  })

  // Beside nine, cheap takes over 'time'; beside other, which has no labels, it loses its own.
  // Without a neighbour, or below root, which is no primary head, it keeps 'cost'.
  test.each([
    ['car', { after: 'nine' }, ['time']],
    ['car', { before: 'other' }, []],
    ['car', {}, ['cost']],
    ['root', { before: 'train' }, ['cost']],
  ])('a topic that is put below %s, %o, has the labels %j', (parentId, position, labels) => {
    const changed = inheritMatrixCellLabels(sheet, parentId, ['cheap'], figureOf({ sheet }), position)
    expect(topicOf(changed, 'cheap')?.labels).toEqual(labels)
  })
})

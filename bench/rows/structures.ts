/*
 * Times the layout of two large tables, a tree table and a matrix, first from nothing and then
 * after changes of one title. The builders make plain topic patches, which `documentOf` turns into
 * a document. `rowsOfTitles` pairs a builder with the id of one topic in it, so the ids that the
 * builders give out and the ids in the rows must fit together.
 */
import type { TopicPatch } from '../../src/document/repository/patches'
import { createRepositoryFromPatch } from '../../src/document/repository/transaction'
import { Document } from '../../src/document/views/document'
import { MatrixStructureClass, TreeTableStructureClass } from '../../src/toolkit/vocabulary/structureClasses'
import { withTitle } from '../maps'
import type { Row } from '../row'
import { costOfChange, timeOfFirstFigure, typeInto } from '../sheetLayouts'

/**
 * The number of children by level, from the root down: 1 + 4 + 16 + 64 + 256 + 1,536 topics make
 * 1,877.
 */
const CHILDREN_BY_LEVEL = [4, 4, 4, 4, 6]

function treeTable(): Document {
  let count = 0
  const topicAt = (level: number): TopicPatch => {
    // The number is taken before the children are made, so ids run depth first. `topic-900` is
    // thereby a leaf on the lowest level.
    const id = `topic-${++count}`
    // The sixth level has no entry in the list, and the 0 in its place ends the recursion.
    const children = Array.from({ length: CHILDREN_BY_LEVEL[level] ?? 0 }, () => topicAt(level + 1))
    return { id, title: `Entry ${'of some words '.slice(0, count % 14)}`, children }
  }
  return documentOf({ ...topicAt(0), structureClass: TreeTableStructureClass.LeftTitle })
}

function matrix(): Document {
  // The length of a title depends on its place: `cell-20-20` has 80 % 11 = 3 letters after "Cell
  // ". Cells with the same column number have the same label in each row.
  const cellOf = (row: number, column: number): TopicPatch => ({
    id: `cell-${row}-${column}`,
    title: `Cell ${'with words '.slice(0, (3 * row + column) % 11)}`,
    labels: [`Column ${column}`],
  })
  const rows = Array.from({ length: 50 }, (_, row) => ({
    id: `row-${row}`,
    title: `Row ${row}`,
    children: Array.from({ length: 50 }, (_, column) => cellOf(row, column)),
  }))
  return documentOf({ id: 'topic-1', title: 'Matrix', structureClass: MatrixStructureClass.RowBased, children: rows })
}

function documentOf(rootTopic: TopicPatch): Document {
  return new Document(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] }))
}

/** Two titles in turn, each narrower than the others in the column. */
const alternate = (topicId: string, one: string, other: string) => (map: Document, step: number) =>
  withTitle(map, topicId, step % 2 ? one : other)

function rowsOfTitles(name: string, table: () => Document, topicId: string): readonly Row[] {
  // Makes a new table for each measurement, so no row starts from a map that another has changed.
  const timeOf = (change: Parameters<typeof costOfChange>[1]) => async () => (await costOfChange(table(), change)).time
  return [
    { name: `${name}: figure after a changed title`, goal: 40, measure: timeOf(alternate(topicId, 'one', 'other')) },
    { name: `${name}: the same, with a line more or less`, goal: 40, measure: timeOf(alternate(topicId, 'a', 'a\nb')) },
    { name: `${name}: the same, while its column grows wider`, measure: timeOf(typeInto(topicId)) },
  ]
}

const rows: readonly Row[] = [
  { name: 'tree table of 2,000 topics on 6 levels: first figure', measure: () => timeOfFirstFigure(treeTable()) },
  ...rowsOfTitles('tree table', treeTable, 'topic-900'),
  { name: 'matrix of 50 by 50 cells: first figure', measure: () => timeOfFirstFigure(matrix()) },
  ...rowsOfTitles('matrix', matrix, 'cell-20-20'),
]
export default rows

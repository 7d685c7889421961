/*
 * Times the first layout of a tree table and of a matrix, and the layout after each letter typed
 * into one of their topics. The tables are built as nested topic patches and become documents in
 * `documentOf`. Each measurement builds its own table, so the rows do not depend on each other.
 */
import type { TopicPatch } from '../src/document/repository/patches'
import { createRepositoryFromPatch } from '../src/document/repository/transaction'
import { Document } from '../src/document/views/document'
import { MatrixStructureClass, TreeTableStructureClass } from '../src/toolkit/vocabulary/structureClasses'
import type { Row } from './row'
import { costOfChange, timeOfFirstFigure, typeInto } from './sheetLayouts'

/**
 * Indexed by the level of the parent. The lowest level alone has 4 × 4 × 4 × 4 × 6 = 1,536 topics.
 */
const CHILDREN_BY_LEVEL = [4, 4, 4, 4, 6]

function treeTable(): Document {
  let count = 0
  const topicAt = (level: number): TopicPatch => {
    // Numbers are given on the way down, parent before children, and run from 1 to 1,877. A change
    // of the shape moves `topic-900` to another place.
    const id = `topic-${++count}`
    const children = Array.from({ length: CHILDREN_BY_LEVEL[level] ?? 0 }, () => topicAt(level + 1))
    return { id, title: `Entry ${'of some words '.slice(0, count % 14)}`, children }
  }
  return documentOf({ ...topicAt(0), structureClass: TreeTableStructureClass.LeftTitle })
}

function matrix(): Document {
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

const rows: readonly Row[] = [
  { name: 'tree table of 2,000 topics on 6 levels: first figure', measure: () => timeOfFirstFigure(treeTable()) },
  {
    name: 'tree table: figure after a changed title',
    // Typing makes the title longer with each step, so the width of its column may change along
    // with the text.
    measure: async () => (await costOfChange(treeTable(), typeInto('topic-900'))).time,
  },
  { name: 'matrix of 50 by 50 cells: first figure', measure: () => timeOfFirstFigure(matrix()) },
  {
    name: 'matrix: figure after a changed title',
    measure: async () => (await costOfChange(matrix(), typeInto('cell-20-20'))).time,
  },
]
export default rows

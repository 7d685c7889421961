/*
 * Measures maps that are costly to draw for their relationships, hand-drawn lines or shapes, not
 * for their number of topics. Each map gets two rows, one for its first figure and one for the
 * figure after a title has changed. The maps are built when a row is measured, and each row builds
 * its own.
 */
import type { TopicPatch } from '../../src/document/repository/patches'
import { commitSheetPatch, commitTopicPatches } from '../../src/document/repository/patchTransactions'
import { Document } from '../../src/document/views/document'
import { LinePattern } from '../../src/toolkit/vocabulary/patterns'
import { TopicShapeClass } from '../../src/toolkit/vocabulary/shapeIds'
import { generatedDocument, sheetOf } from '../maps'
import type { Row } from '../row'
import { costOfChange, timeOfFirstFigure, typeInto } from '../sheetLayouts'

async function withRelationships(): Promise<Document> {
  const map = await generatedDocument(1000)
  // The ends approach each other from both sides of the numbering: the first joins topic-2 to
  // topic-1000, the next topic-3 to topic-999.
  const relationships = Array.from({ length: 500 }, (_, index) => ({
    id: `relationship-${index}`,
    source: { id: `topic-${2 + index}` },
    target: { id: `topic-${1000 - index}` },
  }))
  return new Document(commitSheetPatch(map.internalRepository, { id: sheetOf(map).id, relationships }))
}

/** A generated map in which every topic but the central one has the style. */
async function styledMap(count: number, style: Omit<TopicPatch, 'id'>): Promise<Document> {
  const map = await generatedDocument(count)
  // Starts at topic-2 to leave out the central topic: a count of 500 gives 499 patches, up to
  // topic-500.
  const patches = new Map(Array.from({ length: count - 1 }, (_, index) => [`topic-${index + 2}`, style]))
  return new Document(commitTopicPatches(map.internalRepository, patches))
}

const maps: readonly (readonly [name: string, make: () => Promise<Document>])[] = [
  ['500 relationships among 1,000 topics', withRelationships],
  [
    '1,000 hand-drawn topics',
    () =>
      styledMap(1000, {
        linePattern: LinePattern.HandDrawnSolid,
        borderLinePattern: LinePattern.HandDrawnSolid,
        borderLineWidth: '2pt',
      }),
  ],
  [
    '500 elliptic topics with custom widths',
    () => styledMap(500, { shapeClass: TopicShapeClass.Ellipse, customWidth: 160 }),
  ],
]

const rows: readonly Row[] = maps.flatMap(([name, make]): readonly Row[] => [
  { name: `${name}: first figure`, measure: async () => timeOfFirstFigure(await make()) },
  {
    name: `${name}: figure after a changed title`,
    // This topic exists in the smallest of the maps too, which has 500.
    measure: async () => (await costOfChange(await make(), typeInto('topic-490'))).time,
  },
])
export default rows

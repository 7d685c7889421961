/*
 * Finds words for the id of a structure or shape. The id is searched for among the values of the
 * vocabularies' objects, and the key that holds it becomes the name, either through a table of
 * exceptions or by being split into words. `captionOf` is for ids that must have a name,
 * `findCaption` for those that may not.
 */
import {
  ArrowShapeClass,
  BoundaryShapeClass,
  BranchConnectionClass,
  RelationshipShapeClass,
  SummaryShapeClass,
  TopicShapeClass,
} from '../../../src/toolkit/vocabulary/shapeIds'
import {
  BraceMapStructureClass,
  FishboneStructureClass,
  GridStructureClass,
  LogicChartStructureClass,
  MapStructureClass,
  MatrixStructureClass,
  OrgChartStructureClass,
  TimelineStructureClass,
  TreeChartStructureClass,
  TreeTableStructureClass,
} from '../../../src/toolkit/vocabulary/structureClasses'

interface Caption {
  readonly family: string
  readonly name: string
}

/** What people call a structure or a shape, such as "Tree chart: branch aligned left". */
export function captionOf(id: string): string {
  const caption = findCaption(id)
  if (!caption) throw new Error(`${id} has no name`)
  return `${caption.family}: ${caption.name}`
}

/** Null for an id that is neither a structure's nor a shape's. */
export function findCaption(id: string): Caption | null {
  for (const [family, idsByName] of Object.entries(families)) {
    // The first match wins, so the order of `families` decides if two of them hold the same id.
    const [name] = Object.entries(idsByName).find(([, each]) => each === id) ?? []
    if (name) return { family, name: irregularNames.get(name) ?? wordsOf(name) }
  }
  return null
}

const families: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  'Mind map': MapStructureClass,
  'Logic chart': LogicChartStructureClass,
  'Org chart': OrgChartStructureClass,
  'Tree chart': TreeChartStructureClass,
  Fishbone: FishboneStructureClass,
  'Brace map': BraceMapStructureClass,
  'Tree table': TreeTableStructureClass,
  Matrix: MatrixStructureClass,
  Timeline: TimelineStructureClass,
  Grid: GridStructureClass,
  Topic: TopicShapeClass,
  Branch: BranchConnectionClass,
  Boundary: BoundaryShapeClass,
  Summary: SummaryShapeClass,
  Relationship: RelationshipShapeClass,
  Arrow: ArrowShapeClass,
}

/**
 * Looked up by key alone, without the family: an entry applies to that key in whichever family it
 * occurs.
 */
const irregularNames: ReadonlyMap<string, string> = new Map([
  ['Map', 'balanced'],
  ['MapClockWise', 'clockwise'],
  ['MapAntiClockWise', 'anticlockwise'],
  ['MapUnbalanced', 'unbalanced'],
  ['MapUnbalancedSymmetric', 'unbalanced, symmetric'],
  ['ObsoleteRight', 'right, as older files have it'],
  ['ObsoleteLeft', 'left, as older files have it'],
  ['TopTitleBrainstorming', 'brainstorming board'],
])

/**
 * The order matters: the endings go first, while their capitals still mark them, and lower case
 * comes after the split, which needs the capitals. 'RoundedRectCompact' becomes 'RoundedRect,
 * compact', then 'Rounded Rect, compact' and at last 'rounded rectangle, compact'.
 */
function wordsOf(name: string): string {
  return name
    .replace('BTT', ', upwards')
    .replace('RTL', ', leftwards')
    .replace(/Compact$/, ', compact')
    .replace(/(?<=[a-z])[A-Z]/g, ' $&')
    .toLowerCase()
    .replace(/\brect\b/, 'rectangle')
}

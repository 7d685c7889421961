// Structure classes are what documents store; each family lays out one or more of them. Every record lists its classes
// in the order in which the family registers them.

export const MapStructureClass = {
  Map: 'org.korva.ui.map',
  MapClockWise: 'org.korva.ui.map.clockwise',
  MapAntiClockWise: 'org.korva.ui.map.anticlockwise',
  MapUnbalanced: 'org.korva.ui.map.unbalanced',
  MapUnbalancedSymmetric: 'org.korva.ui.map.unbalanced.symmetric',
} as const
/**
 * The union of the five stored strings, derived from the record, so a new entry widens the type by
 * itself. It depends on "as const": without it the values would widen to string and any text would
 * pass as a class.
 */
export type MapStructureClass = (typeof MapStructureClass)[keyof typeof MapStructureClass]

/**
 * Both directions have two ids, and the strings differ: a test against Right
 * ('org.korva.ui.logic.right') does not match ObsoleteRight ('org.korva.ui.logic-chart.right').
 * Code that asks for the direction has to consider both.
 */
export const LogicChartStructureClass = {
  Right: 'org.korva.ui.logic.right',
  Left: 'org.korva.ui.logic.left',
  ObsoleteRight: 'org.korva.ui.logic-chart.right',
  ObsoleteLeft: 'org.korva.ui.logic-chart.left',
} as const
/**
 * Includes the obsolete ids, so a switch over this type has to handle four cases, not two.
 */
export type LogicChartStructureClass = (typeof LogicChartStructureClass)[keyof typeof LogicChartStructureClass]

/**
 * The keys can be renamed freely within the code, but the strings are what documents hold:
 * changing one would leave stored sheets with a class that no longer matches.
 */
export const OrgChartStructureClass = {
  Down: 'org.korva.ui.org-chart.down',
  Up: 'org.korva.ui.org-chart.up',
} as const
export type OrgChartStructureClass = (typeof OrgChartStructureClass)[keyof typeof OrgChartStructureClass]

/** BTT: growing from the bottom to the top. */
export const TreeChartStructureClass = {
  Right: 'org.korva.ui.tree.right',
  Left: 'org.korva.ui.tree.left',
  Sided: 'org.korva.ui.timeline.vertical',
  BranchAlignedLeft: 'org.korva.ui.tree.branch-aligned.left',
  BranchAlignedRight: 'org.korva.ui.tree.branch-aligned.right',
  RightBTT: 'org.korva.ui.tree.right.btt',
  LeftBTT: 'org.korva.ui.tree.left.btt',
  SidedBTT: 'org.korva.ui.timeline.vertical.btt',
  BranchAlignedLeftBTT: 'org.korva.ui.tree.branch-aligned.left.btt',
  BranchAlignedRightBTT: 'org.korva.ui.tree.branch-aligned.right.btt',
} as const
/**
 * The family cannot be read off the prefix of an id: Sided and SidedBTT belong here although their
 * strings begin with 'org.korva.ui.timeline.vertical'.
 */
export type TreeChartStructureClass = (typeof TreeChartStructureClass)[keyof typeof TreeChartStructureClass]

/**
 * The last segment is in camel case, and string comparison respects case, so 'leftheaded' would
 * not match.
 */
export const FishboneStructureClass = {
  LeftHeaded: 'org.korva.ui.fishbone.leftHeaded',
  RightHeaded: 'org.korva.ui.fishbone.rightHeaded',
} as const
export type FishboneStructureClass = (typeof FishboneStructureClass)[keyof typeof FishboneStructureClass]

export const BraceMapStructureClass = {
  Right: 'org.korva.ui.brace.right',
  Left: 'org.korva.ui.brace.left',
} as const
export type BraceMapStructureClass = (typeof BraceMapStructureClass)[keyof typeof BraceMapStructureClass]

/**
 * The id of LeftTitle is also the beginning of the other three, so classes must be compared as
 * whole strings; a startsWith test for LeftTitle would accept 'org.korva.ui.treetable.toptitle'
 * too.
 */
export const TreeTableStructureClass = {
  LeftTitle: 'org.korva.ui.treetable',
  TopTitle: 'org.korva.ui.treetable.toptitle',
  RightTitle: 'org.korva.ui.treetable.righttitle',
  BottomTitle: 'org.korva.ui.treetable.bottomtitle',
} as const
export type TreeTableStructureClass = (typeof TreeTableStructureClass)[keyof typeof TreeTableStructureClass]

/**
 * The id without a suffix means row-based; only the column-based form is spelled out.
 */
export const MatrixStructureClass = {
  RowBased: 'org.korva.ui.spreadsheet',
  ColumnBased: 'org.korva.ui.spreadsheet.column',
} as const
export type MatrixStructureClass = (typeof MatrixStructureClass)[keyof typeof MatrixStructureClass]

/** RTL: growing from right to left; BTT: from the bottom to the top. */
export const TimelineStructureClass = {
  Horizontal: 'org.korva.ui.timeline.horizontal',
  HorizontalRTL: 'org.korva.ui.timeline.horizontal.rtl',
  Vertical: 'org.korva.ui.timeline.through.vertical',
  VerticalBTT: 'org.korva.ui.timeline.through.vertical.btt',
  SidedHorizontal: 'org.korva.ui.timeline.sided.horizontal',
  SidedHorizontalRTL: 'org.korva.ui.timeline.sided.horizontal.rtl',
  SymmetricVertical: 'org.korva.ui.timeline.through.symmetric.vertical',
  SymmetricVerticalBTT: 'org.korva.ui.timeline.through.symmetric.vertical.btt',
} as const
/**
 * Vertical is 'org.korva.ui.timeline.through.vertical'. The shorter
 * 'org.korva.ui.timeline.vertical' is not part of this union but of TreeChartStructureClass, as
 * Sided.
 */
export type TimelineStructureClass = (typeof TimelineStructureClass)[keyof typeof TimelineStructureClass]

/**
 * The first id is a prefix of the second, so these too need an exact comparison.
 */
export const GridStructureClass = {
  TopTitle: 'org.korva.ui.grid',
  TopTitleBrainstorming: 'org.korva.ui.grid.brainstorming.root',
} as const
export type GridStructureClass = (typeof GridStructureClass)[keyof typeof GridStructureClass]

/** The layout families: the name of the set of rules by which a topic places its children. */
export const StructureFamily = {
  Map: 'map',
  LogicChart: 'logic-chart',
  OrgChart: 'org-chart',
  TreeChart: 'tree-chart',
  FishHead: 'fish-head',
  Fishbone: 'fishbone',
  BraceMap: 'brace-map',
  TreeTable: 'tree-table',
  SubtreeTable: 'subtree-table',
  Matrix: 'matrix',
  MatrixHead: 'matrix-head',
  Timeline: 'timeline',
  TimelineNode: 'timeline-node',
  Grid: 'grid',
  LeafGrid: 'leaf-grid',
  JustifiedTreeChartOfGrid: 'justified-tree-chart-of-grid',
  JustifiedLogicChartOfGrid: 'justified-logic-chart-of-grid',
  Summary: 'summary',
  SummarySubtopic: 'summary-subtopic',
  Callout: 'callout',
} as const
/**
 * Families and classes are separate unions with no string in common: 'map' is a family,
 * 'org.korva.ui.map' a class. The compiler therefore rejects one where the other is expected.
 */
export type StructureFamily = (typeof StructureFamily)[keyof typeof StructureFamily]

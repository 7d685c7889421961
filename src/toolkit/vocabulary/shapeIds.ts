// The ids that documents and themes store for shapes, lines and arrows. Every record lists them in the order in which
// the format panel offers them.

export const TopicShapeClass = {
  Rect: 'org.korva.topicShape.rect',
  RoundedRect: 'org.korva.topicShape.roundedRect',
  Underline: 'org.korva.topicShape.underline',
  Circle: 'org.korva.topicShape.circle',
  Ellipse: 'org.korva.topicShape.ellipse',
  EllipseRect: 'org.korva.topicShape.ellipserect',
  Diamond: 'org.korva.topicShape.diamond',
  Parallelogram: 'org.korva.topicShape.parallelogram',
  HorizontalHexagon: 'org.korva.topicShape.hexagon',
  VerticalHexagon: 'org.korva.topicShape.roundedhexagon',
  RoundedHexagon: 'org.korva.topicShape.ellipticrectangle',
  SingleBreakAngle: 'org.korva.topicShape.singlebreakangle',
  DoubleUnderline: 'org.korva.topicShape.doubleunderline',
  Stack: 'org.korva.topicShape.stack',
  Card: 'org.korva.topicShape.card',
  ShadowCard: 'org.korva.topicShape.shadowCard',
  SingleBookQuote: 'org.korva.topicShape.singleBookQuote',
  CurlyBracket: 'org.korva.topicShape.curlyBracket',
  DoubleQuote: 'org.korva.topicShape.doubleQuote',
  DoubleBookQuote: 'org.korva.topicShape.doubleBookQuote',
  RoundBracket: 'org.korva.topicShape.roundBracket',
  SquareBracket: 'org.korva.topicShape.squareBracket',
  SquareQuote: 'org.korva.topicShape.squareQuote',
  Bookmark: 'org.korva.topicShape.bookmark',
  Drop: 'org.korva.topicShape.waterdrop',
  Star: 'org.korva.topicShape.star',
  Shield: 'org.korva.topicShape.shield',
  Cloud: 'org.korva.topicShape.simpleCloud',
  CutDiamond: 'org.korva.topicShape.cutdiamond',
  CutDiamondCompact: 'org.korva.topicShape.cutdiamond.compact',
  Label: 'org.korva.topicShape.label',
  Heart: 'org.korva.topicShape.heart',
  LeftArrow: 'org.korva.topicShape.fatLeftArrow',
  RightArrow: 'org.korva.topicShape.fatRightArrow',
  DoubleCircle: 'org.korva.topicShape.circle.double',
  Flag: 'org.korva.topicShape.flag',
  Trapezoid: 'org.korva.topicShape.trapezoid',
  TrapezoidInverse: 'org.korva.topicShape.trapezoid.inverse',
  Decision: 'org.korva.topicShape.decision',
  ManualInput: 'org.korva.topicShape.manualInput',
  PredefinedProcess: 'org.korva.topicShape.predefinedProcess',
  ManualOperation: 'org.korva.topicShape.manualOperation',
  Database: 'org.korva.topicShape.database',
  Document: 'org.korva.topicShape.document',
  MultiDocument: 'org.korva.topicShape.multiDocument',
  Delay: 'org.korva.topicShape.delay',
  Data: 'org.korva.topicShape.data',
  OnPageReference: 'org.korva.topicShape.onPageReference',
  OffPageReference: 'org.korva.topicShape.offPageReference',
  CircleCompact: 'org.korva.topicShape.circle.compact',
  DropCompact: 'org.korva.topicShape.waterdrop.compact',
  EllipseRectCompact: 'org.korva.topicShape.ellipserect.compact',
  BookmarkCompact: 'org.korva.topicShape.bookmark.compact',
  StarCompact: 'org.korva.topicShape.star.compact',
  CloudCompact: 'org.korva.topicShape.simpleCloud.compact',
  LabelCompact: 'org.korva.topicShape.label.compact',
  HeartCompact: 'org.korva.topicShape.heart.compact',
  LeftArrowCompact: 'org.korva.topicShape.fatLeftArrow.compact',
  RightArrowCompact: 'org.korva.topicShape.fatRightArrow.compact',
  DecisionCompact: 'org.korva.topicShape.decision.compact',
  ShieldCompact: 'org.korva.topicShape.shield.compact',
} as const
/**
 * Go by the key, not by the wording of the id, because the two can differ: `RoundedHexagon` is
 * stored as "ellipticrectangle", while "roundedhexagon" belongs to `VerticalHexagon`. A compact
 * variant has the id of its base shape plus ".compact", but is a member of its own, so a
 * comparison with `Circle` does not match `CircleCompact`. Changing a value would cut the link to
 * documents that already store it; renaming a key would not.
 */
export type TopicShapeClass = (typeof TopicShapeClass)[keyof typeof TopicShapeClass]

/** The lines from a topic to its children. */
export const BranchConnectionClass = {
  Curve: 'org.korva.branchConnection.curve',
  Straight: 'org.korva.branchConnection.straight',
  Elbow: 'org.korva.branchConnection.elbow',
  RoundedElbow: 'org.korva.branchConnection.roundedElbow',
  Fold: 'org.korva.branchConnection.fold',
  RoundedFold: 'org.korva.branchConnection.roundedfold',
  Bight: 'org.korva.branchConnection.bight',
} as const
/**
 * Leaves out the internal connections, so code that handles both needs the union with
 * `InternalBranchConnectionClass`. The spelling of the ids is not uniform ("roundedElbow" but
 * "roundedfold"), and comparisons are case-sensitive, so use the constants instead of building ids
 * from key names.
 */
export type BranchConnectionClass = (typeof BranchConnectionClass)[keyof typeof BranchConnectionClass]

/** Lines that belong to one structure each. They are never stored and never offered to the user. */
export const InternalBranchConnectionClass = {
  FishHead: 'org.korva.internal.branchConnection.fish-head',
  Fishbone: 'org.korva.internal.branchConnection.fishbone',
  Brace: 'org.korva.internal.branchConnection.brace',
  Timeline: 'org.korva.internal.branchConnection.timeline',
  SidedTimeline: 'org.korva.internal.branchConnection.sidedTimeline',
  TreeTableNoConnections: 'org.korva.internal.branchConnection.treeTableNoConnections',
  Matrix: 'org.korva.internal.branchConnection.matrix',
  GridNoConnections: 'org.korva.internal.branchConnection.gridNoConnections',
} as const
/**
 * Members must keep the "org.korva.internal." prefix, since `isInternalClass` recognizes them by
 * it and not by a lookup in this record.
 */
export type InternalBranchConnectionClass =
  (typeof InternalBranchConnectionClass)[keyof typeof InternalBranchConnectionClass]

/** Cells of tables, drawn by their structures. They are never stored and never offered to the user. */
export const InternalTopicShapeClass = {
  TreeTableCell: 'org.korva.internal.topicShape.treeTableCell',
  MatrixCell: 'org.korva.internal.topicShape.matrix-cell',
} as const
/**
 * A separate type from `TopicShapeClass`: a variable of that type can't hold a cell shape unless
 * its type is widened to both.
 */
export type InternalTopicShapeClass = (typeof InternalTopicShapeClass)[keyof typeof InternalTopicShapeClass]

/**
 * The middle part of an id tells the families apart: "rect" ends both a boundary shape and a topic
 * shape, so compare whole ids and not their last parts.
 */
export const BoundaryShapeClass = {
  Rect: 'org.korva.boundaryShape.rect',
  RoundedRect: 'org.korva.boundaryShape.roundedRect',
  Polygon: 'org.korva.boundaryShape.polygon',
  Scallops: 'org.korva.boundaryShape.scallops',
  Waves: 'org.korva.boundaryShape.waves',
  Tension: 'org.korva.boundaryShape.tension',
  RoundedPolygon: 'org.korva.boundaryShape.roundedPolygon',
  Focus: 'org.korva.boundaryShape.focus',
  Cross: 'org.korva.boundaryShape.cross',
} as const
/**
 * Exists at compile time alone. A string read from a document has to be compared with the values
 * of the record before it can count as one of these.
 */
export type BoundaryShapeClass = (typeof BoundaryShapeClass)[keyof typeof BoundaryShapeClass]

/**
 * "straight" also ends a branch connection and a relationship shape, and "square" an arrow shape;
 * again the whole id decides.
 */
export const SummaryShapeClass = {
  Angle: 'org.korva.summaryShape.angle',
  Square: 'org.korva.summaryShape.square',
  Round: 'org.korva.summaryShape.round',
  Curly: 'org.korva.summaryShape.curly',
  Straight: 'org.korva.summaryShape.straight',
} as const
/**
 * Follows the record: removing an entry there makes remaining uses of its key fail to compile.
 */
export type SummaryShapeClass = (typeof SummaryShapeClass)[keyof typeof SummaryShapeClass]

/** The last one is only found in older documents; it is never offered. */
export const RelationshipShapeClass = {
  Curved: 'org.korva.relationshipShape.curved',
  Straight: 'org.korva.relationshipShape.straight',
  Angled: 'org.korva.relationshipShape.angled',
  Zigzag: 'org.korva.relationshipShape.zigzag',
  FlexibleCurved: 'org.korva.relationshipShape.flexible.curved',
  FlexibleAngled: 'org.korva.relationshipShape.flexible.angled',
  FlexibleZigzag: 'org.korva.relationshipShape.flexible.zigzag',
  ThreePointCurved: 'org.korva.relationshipShape.threePoint.curved',
} as const
/**
 * Includes `ThreePointCurved`, so an exhaustive switch has to handle it, and a list of choices
 * made from the record's values has to leave it out. Three ids end in "curved": the plain, the
 * flexible and the three-point one.
 */
export type RelationshipShapeClass = (typeof RelationshipShapeClass)[keyof typeof RelationshipShapeClass]

/**
 * `None` has an id of its own, so a line end without an arrow can be stored explicitly and told
 * apart from one with no value.
 */
export const ArrowShapeClass = {
  None: 'org.korva.arrowShape.none',
  Spearhead: 'org.korva.arrowShape.spearhead',
  Dot: 'org.korva.arrowShape.dot',
  Triangle: 'org.korva.arrowShape.triangle',
  Square: 'org.korva.arrowShape.square',
  Diamond: 'org.korva.arrowShape.diamond',
  Herringbone: 'org.korva.arrowShape.herringbone',
  DoubleArrow: 'org.korva.arrowShape.doublearrow',
  AntiTriangle: 'org.korva.arrowShape.antiTriangle',
  Attached: 'org.korva.arrowShape.attached',
  Hook: 'org.korva.arrowShape.hook',
} as const
/**
 * `None` belongs to the union as well, so holding a value of this type does not yet mean that
 * there is an arrow to draw.
 */
export type ArrowShapeClass = (typeof ArrowShapeClass)[keyof typeof ArrowShapeClass]

/** A shape or line that a structure uses for its own drawing, and that people can't choose. */
export function isInternalClass(id: string): boolean {
  // Tests the prefix alone, so a new internal class is covered without a change here as long as
  // its id starts this way. The closing dot makes "internal" match as a whole part:
  // "org.korva.internal.topicShape.matrix-cell" gives true, "org.korva.topicShape.card" and an
  // empty string give false. The answer does not tell whether the id is a known one, since any
  // other ending after the prefix gives true as well.
  return id.startsWith('org.korva.internal.')
}

import type { LineDrawing, TextView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { TopicStyleKey } from '../../toolkit/vocabulary/styleKeys'
import type {
  BoundaryBodyShape,
  BoundaryComputedStyle,
  BoundaryModelAttributes,
  BoundaryStyleKey,
  BoundaryViewAttributes,
} from '../figures/boundaryFigure'
import type { Branch, BranchConnectionShape, LayoutFactors } from '../figures/branch'
import type {
  BoundaryBackgroundContext,
  BoundaryBorderContext,
  BoundaryContentContext,
  BoundaryContext,
  BoundaryTitleBackgroundContext,
  RelationshipContext,
  RelationshipPreviewContext,
  RelationshipReroutingContext,
  SummaryContentContext,
  SummaryContext,
  SummaryLineContext,
  ZoneBackgroundContext,
  ZoneBorderContext,
  ZoneContext,
  ZoneShapeContext,
  ZoneTitleBackgroundContext,
} from '../figures/elementContexts'
import type { LegendViewAttributes } from '../figures/legendFigure'
import type {
  RelationshipComputedStyle,
  RelationshipStyleKey,
  RelationshipViewAttributes,
} from '../figures/relationshipFigure'
import type { RelationshipRerouting, RelationshipRoute } from '../figures/relationshipRoute'
import type { ContextWithRecord, RunContext } from '../figures/runContext'
import type { SheetComputedStyle, SheetStyleKey, SheetViewAttributes } from '../figures/sheetFigure'
import type {
  SummaryBodyShape,
  SummaryComputedStyle,
  SummaryStyleKey,
  SummaryViewAttributes,
} from '../figures/summaryFigure'
import type {
  BranchContext,
  ChildDirectionContext,
  ConnectionArrowContext,
  ConnectionLineContext,
  ConnectionShapeContext,
  DropIndicatorContext,
  LayoutFactorsContext,
  NodeBackgroundContext,
  NodeBorderContext,
  NodeContentContext,
  NodeContentWidthContext,
  NodeContext,
  NodeShapeContext,
  RevisedBranchContext,
  RevisedLayoutContext,
  RevisedLayoutFactorsContext,
  StructureFamilyContext,
  SupplementariesContext,
  TopicContext,
  TopicLayout,
} from '../figures/topicContext'
import type {
  TopicComputedStyle,
  TopicExtendedAttributes,
  TopicExtendedStyle,
  TopicSupplementaries,
} from '../figures/topicFigure'
import type { NodeShapeDescription, TopicNode, TopicNodeContent } from '../figures/topicNode'
import type { TopicViewAttributes } from '../figures/topicViewAttributes'
import type { ZoneBodyShape, ZoneComputedStyle, ZoneStyleKey, ZoneViewAttributes } from '../figures/zoneFigure'
import type { StyleCascadeExtensionTable } from '../style/styleCascade'
import { chainExtensionFunctions, type ExtensionFunction, type ExtensionTable } from './extensionChain'

/**
 * What a structure, a shape, a pattern or a style rule adds to the layout: functions that wrap the engine's own
 * computations, and the ids that it makes available. A function that has no answer for an element calls `next`.
 */
export interface LayoutExtensions {
  readonly sheetExtensions?: SheetExtensions
  readonly topicExtensions?: TopicExtensions
  readonly boundaryExtensions?: BoundaryExtensions
  readonly summaryExtensions?: SummaryExtensions
  readonly relationshipExtensions?: RelationshipExtensions
  readonly legendExtensions?: LegendExtensions
  readonly zoneExtensions?: ZoneExtensions
  readonly registeredFillPatterns?: readonly string[]
  readonly registeredLinePatterns?: readonly string[]
  readonly registeredNumberingPatterns?: readonly string[]
  readonly registeredConnectionArrowShapeClasses?: readonly string[]
  readonly registeredTopicNodeShapeClasses?: readonly string[]
  readonly registeredTopicConnectionShapeClasses?: readonly string[]
  readonly registeredTopicStructureClasses?: readonly string[]
  readonly registeredRelationshipConnectionShapeClasses?: readonly string[]
  readonly registeredBoundaryBodyShapeClasses?: readonly string[]
  readonly registeredSummaryBodyShapeClasses?: readonly string[]
}

/** Functions that wrap the properties of one record; the record is in their context under `Key`. */
type RecordTable<Context, Key extends string, Values> = ExtensionTable<ContextWithRecord<Context, Key, Values>, Values>

/** A drawing to be filled or stroked in the element's color; null draws nothing. */
type DrawingFunction<Context> = ExtensionFunction<Context, LineDrawing | null>

export interface SheetExtensions {
  readonly styleCascade?: StyleCascadeExtensionTable<RunContext, SheetStyleKey>
  readonly computedStyle?: RecordTable<RunContext, 'computedStyle', SheetComputedStyle>
  readonly viewAttributes?: RecordTable<RunContext, 'viewAttributes', SheetViewAttributes>
}

export interface TopicExtensions {
  readonly extendedAttributes?: RecordTable<TopicContext, 'extendedAttributes', TopicExtendedAttributes>
  readonly styleCascade?: StyleCascadeExtensionTable<TopicContext, TopicStyleKey>
  readonly computedStyle?: RecordTable<TopicContext, 'computedStyle', TopicComputedStyle>
  readonly viewAttributes?: RecordTable<TopicContext, 'viewAttributes', TopicViewAttributes>
  readonly supplementaries?: ExtensionTable<SupplementariesContext, TopicSupplementaries>
  readonly extendedStyle?: ExtensionFunction<TopicContext, TopicExtendedStyle>
  readonly availableExtendedStyle?: ExtensionFunction<TopicContext, TopicExtendedStyle>
  /** The name of the family that a structure class belongs to; null for an unknown class. */
  readonly structureFamily?: ExtensionFunction<StructureFamilyContext, string | null>

  /** For all passes; the functions of single passes come before it. */
  readonly layoutFactors?: ExtensionFunction<LayoutFactorsContext, LayoutFactors>
  readonly estimatedLayoutFactors?: ExtensionFunction<LayoutFactorsContext, LayoutFactors>
  readonly coordinatedLayoutFactors?: ExtensionFunction<RevisedLayoutFactorsContext, LayoutFactors>
  readonly validatedLayoutFactors?: ExtensionFunction<RevisedLayoutFactorsContext, LayoutFactors>
  /** The text that the topic's content will most likely measure; null when that can't be told before it is drawn. */
  readonly expectedText?: ExtensionFunction<TopicContext, TextView | null>
  readonly nodeContent?: ExtensionFunction<NodeContentContext, TopicNodeContent>
  readonly node?: ExtensionFunction<NodeContext, TopicNode>
  /** For all passes; the functions of single passes come before it. */
  readonly branch?: ExtensionFunction<BranchContext, Branch>
  readonly estimatedBranch?: ExtensionFunction<BranchContext, Branch>
  readonly coordinatedBranch?: ExtensionFunction<RevisedBranchContext, Branch>
  readonly validatedBranch?: ExtensionFunction<RevisedBranchContext, Branch>
  readonly estimatedLayout?: ExtensionFunction<TopicContext, TopicLayout>
  /** These two see, and may change, the layout with the bounds of the whole branch. */
  readonly coordinatedLayout?: ExtensionFunction<RevisedLayoutContext, TopicLayout>
  readonly validatedLayout?: ExtensionFunction<RevisedLayoutContext, TopicLayout>
  /**
   * Whether the functions for all passes answer the same in each of them, as long as the topic's constraints and its
   * children stay the same: they ask neither for the pass nor for the layouts of other topics. Such topics may be laid
   * out only once. False by default. A structure answers for the whole chain: whoever else wraps these functions with
   * one that differs by the pass has to answer false before it.
   */
  readonly isSameInAllPasses?: ExtensionFunction<TopicContext, boolean>

  readonly nodeContentPreferredWidth?: ExtensionFunction<NodeContentWidthContext, number | null>
  readonly nodeShape?: ExtensionFunction<NodeShapeContext, NodeShapeDescription>
  readonly nodeBackground?: DrawingFunction<NodeBackgroundContext>
  readonly nodeBorder?: DrawingFunction<NodeBorderContext>
  readonly connectionShape?: ExtensionFunction<ConnectionShapeContext, BranchConnectionShape>
  readonly connectionLine?: DrawingFunction<ConnectionLineContext>
  readonly connectionSourceArrow?: DrawingFunction<ConnectionArrowContext>
  readonly connectionTargetArrow?: DrawingFunction<ConnectionArrowContext>
  /** The direction of a branch line whose child is drawn elsewhere than it was laid out. */
  readonly singleChildPassiveGrowthDirection?: ExtensionFunction<ChildDirectionContext, LinearGrowthDirection>
  readonly dropIndicatorView?: ExtensionFunction<DropIndicatorContext, ViewRecord | null>
}

export interface BoundaryExtensions {
  readonly modelAttributes?: RecordTable<BoundaryContext, 'modelAttributes', BoundaryModelAttributes>
  readonly styleCascade?: StyleCascadeExtensionTable<BoundaryContext, BoundaryStyleKey>
  readonly computedStyle?: RecordTable<BoundaryContext, 'computedStyle', BoundaryComputedStyle>
  readonly viewAttributes?: RecordTable<BoundaryContext, 'viewAttributes', BoundaryViewAttributes>
  readonly bodyShape?: ExtensionFunction<BoundaryContentContext, BoundaryBodyShape>
  readonly bodyBackground?: DrawingFunction<BoundaryBackgroundContext>
  readonly bodyBorder?: DrawingFunction<BoundaryBorderContext>
  readonly titleBackground?: DrawingFunction<BoundaryTitleBackgroundContext>
}

export interface SummaryExtensions {
  readonly styleCascade?: StyleCascadeExtensionTable<SummaryContext, SummaryStyleKey>
  readonly computedStyle?: RecordTable<SummaryContext, 'computedStyle', SummaryComputedStyle>
  readonly viewAttributes?: RecordTable<SummaryContext, 'viewAttributes', SummaryViewAttributes>
  readonly bodyShape?: ExtensionFunction<SummaryContentContext, SummaryBodyShape>
  readonly bodyLine?: DrawingFunction<SummaryLineContext>
}

export interface RelationshipExtensions {
  readonly styleCascade?: StyleCascadeExtensionTable<RelationshipContext, RelationshipStyleKey>
  readonly computedStyle?: RecordTable<RelationshipContext, 'computedStyle', RelationshipComputedStyle>
  readonly viewAttributes?: RecordTable<RelationshipContext, 'viewAttributes', RelationshipViewAttributes>
  readonly route?: ExtensionFunction<RelationshipContext, RelationshipRoute>
  /** A sample line for menus. The engine itself never asks for it. */
  readonly routeForPreview?: ExtensionFunction<RelationshipPreviewContext, RelationshipRoute | null>
  readonly connectionLine?: DrawingFunction<RelationshipContext>
  readonly connectionSourceArrow?: DrawingFunction<RelationshipContext>
  readonly connectionTargetArrow?: DrawingFunction<RelationshipContext>
  readonly rerouting?: ExtensionFunction<RelationshipReroutingContext, RelationshipRerouting>
}

export interface LegendExtensions {
  readonly viewAttributes?: RecordTable<RunContext, 'viewAttributes', LegendViewAttributes>
}

export interface ZoneExtensions {
  readonly styleCascade?: StyleCascadeExtensionTable<ZoneContext, ZoneStyleKey>
  readonly computedStyle?: RecordTable<ZoneContext, 'computedStyle', ZoneComputedStyle>
  readonly viewAttributes?: RecordTable<ZoneContext, 'viewAttributes', ZoneViewAttributes>
  readonly bodyShape?: ExtensionFunction<ZoneShapeContext, ZoneBodyShape>
  readonly bodyBackground?: DrawingFunction<ZoneBackgroundContext>
  readonly bodyBorder?: DrawingFunction<ZoneBorderContext>
  readonly titleBackground?: DrawingFunction<ZoneTitleBackgroundContext>
}

/**
 * One record for a list of them. Functions of the same name form a chain in which the first record's runs first; the
 * lists of ids follow each other in the order of the records, each id at its first place.
 */
export function mergeLayoutExtensions(records: readonly LayoutExtensions[]): LayoutExtensions {
  return mergeExtensionTables(records)
}

/** The same for the tables within the records: a table maps names to functions, to lists of ids or to further tables. */
function mergeExtensionTables<Table extends object>(tables: readonly Table[]): Table {
  const valuesByName = new Map<string, unknown[]>()
  for (const table of tables) {
    for (const [name, value] of Object.entries(table)) {
      if (value === undefined || value === null) continue
      const values = valuesByName.get(name)
      if (values) values.push(value)
      else valuesByName.set(name, [value])
    }
  }
  // Every member is merged into a value of its own kind.
  return Object.fromEntries(Array.from(valuesByName, ([name, values]) => [name, mergeValues(values)])) as Table
}

function mergeValues(values: readonly unknown[]): unknown {
  if (values.every(isExtensionFunction)) return chainExtensionFunctions(values)
  if (values.every(value => Array.isArray(value))) return [...new Set(values.flat())]
  return mergeExtensionTables(values as readonly object[])
}

function isExtensionFunction(value: unknown): value is ExtensionFunction<unknown, unknown> {
  return typeof value === 'function'
}

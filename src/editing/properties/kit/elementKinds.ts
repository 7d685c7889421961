import type { AttributesOf } from '../../../document/commands/patchEditor'
import type { BoundaryPatch, RelationshipPatch, SummaryPatch, ZonePatch } from '../../../document/repository/patches'
import type { ElementListQueryResult } from '../../../document/views/queries/elementListQueryResult'
import type { SheetView } from '../../../document/views/sheetView'
import type { BoundaryFigure } from '../../../layout/figures/boundaryFigure'
import type { RelationshipFigure } from '../../../layout/figures/relationshipFigure'
import type { SummaryFigure } from '../../../layout/figures/summaryFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import type { ZoneFigure } from '../../../layout/figures/zoneFigure'
import type { EditContext } from '../../context/editContext'
import { elementsOf, type TopicAttributes } from '../../context/sheetChanges'
import {
  selectedBoundaryFigures,
  selectedImageTopicFigures,
  selectedRelationshipFigures,
  selectedSummaryFigures,
  selectedTopicFigures,
  selectedTopicFiguresWithSheetFigure,
  selectedZoneFigures,
  type TopicInSheet,
} from './collectors'
import {
  type ChangeDescriber,
  makeCollectionChangeDescriber,
  makeObjectBasedPropertyComputer,
  makePossibleValueCollector,
  makeValueCollector,
  type ObjectCollector,
  type PropertyComputer,
} from './propertyComputer'

/** How the selected elements of one kind are found, and how they are written. */
export interface ElementKind<Figure, Attributes> {
  readonly selected: ObjectCollector<Figure>
  readonly idOf: (figure: Figure) => string
  /** In one commit. Elements that are gone are left out. */
  readonly write: (sheet: SheetView, attributesById: ReadonlyMap<string, Attributes>) => SheetView
}

export const topics: ElementKind<TopicFigure, TopicAttributes> = {
  selected: selectedTopicFigures,
  idOf: figure => figure.topicId,
  write: batchWriterOf(list => list.asTopics()),
}

/** For what depends on the sheet too. */
export const topicsInSheet: ElementKind<TopicInSheet, TopicAttributes> = {
  selected: selectedTopicFiguresWithSheetFigure,
  idOf: ({ figure }) => figure.topicId,
  write: topics.write,
}

export const images: ElementKind<TopicFigure, TopicAttributes> = { ...topics, selected: selectedImageTopicFigures }

export const boundaries: ElementKind<BoundaryFigure, AttributesOf<BoundaryPatch>> = {
  selected: selectedBoundaryFigures,
  idOf: figure => figure.boundaryId,
  write: batchWriterOf(list => list.asBoundaries()),
}

export const relationships: ElementKind<RelationshipFigure, AttributesOf<RelationshipPatch>> = {
  selected: selectedRelationshipFigures,
  idOf: figure => figure.relationshipId,
  write: batchWriterOf(list => list.asRelationships()),
}

export const zones: ElementKind<ZoneFigure, AttributesOf<ZonePatch>> = {
  selected: selectedZoneFigures,
  idOf: figure => figure.zoneId,
  write: batchWriterOf(list => list.asZones()),
}

/** All summaries get the attributes of the first: their properties depend on the value alone. */
export const summaries: ElementKind<SummaryFigure, AttributesOf<SummaryPatch>> = {
  selected: selectedSummaryFigures,
  idOf: figure => figure.summaryTopicId,
  write(sheet, attributesById) {
    const [attributes = {}] = attributesById.values()
    const found = elementsOf(sheet, attributesById.keys()).asSummaries()
    return found?.asMutable().attrs(attributes).commit().primaryOwnerSheet ?? sheet
  },
}

export interface ElementPropertyDescription<Figure, Attributes, Value> {
  readonly value: (figure: Figure) => Value
  /** What to store; null for a value that isn't accepted. */
  readonly write: (value: Value, figure: Figure, context: EditContext) => Attributes | null
  /** Whether the element may be changed; by default, unless it has choices and only one of them. */
  readonly allowed?: (figure: Figure, context: EditContext) => boolean
  readonly choices?: (figure: Figure) => readonly Value[]
  /** What else the change takes along; the figures are those from before it. */
  readonly complete?: (sheet: SheetView, figures: readonly Figure[]) => SheetView
}

/** A property that is read from the figures of the selected elements, and stored in their attributes. */
export function elementProperty<Figure, Attributes, Value>(
  kind: ElementKind<Figure, Attributes>,
  { value, write, choices, allowed, complete }: ElementPropertyDescription<Figure, NoInfer<Attributes>, Value>,
): PropertyComputer<Value> {
  return makeObjectBasedPropertyComputer(
    kind.selected,
    makeValueCollector(value),
    makeAttributeWriter(kind, write, allowed ?? (figure => !choices || choices(figure).length > 1), complete),
    choices && makePossibleValueCollector(choices),
  )
}

/** Writes the attributes of all elements in one commit; read-only if one of them doesn't allow it. */
export function makeAttributeWriter<Figure, Attributes, Value>(
  kind: ElementKind<Figure, Attributes>,
  attributesOf: (value: Value, figure: Figure, context: EditContext) => Attributes | null,
  allowed: (figure: Figure, context: EditContext) => boolean = () => true,
  complete: (sheet: SheetView, figures: readonly Figure[]) => SheetView = sheet => sheet,
): ChangeDescriber<Figure, Value> {
  return makeCollectionChangeDescriber((figures, context) => {
    if (!figures.every(figure => allowed(figure, context))) return null
    return value => {
      const changed = withAttributes(context, kind, figures, figure => attributesOf(value, figure, context))
      return changed === context ? context : { ...changed, sheet: complete(changed.sheet, figures) }
    }
  })
}

/** The very context where there is nothing to write. */
export function withAttributes<Figure, Attributes>(
  context: EditContext,
  { idOf, write }: ElementKind<Figure, Attributes>,
  figures: readonly Figure[],
  attributesOf: (figure: Figure) => Attributes | null,
): EditContext {
  const attributesById = new Map<string, Attributes>()
  for (const figure of figures) {
    const attributes = attributesOf(figure)
    if (attributes) attributesById.set(idOf(figure), attributes)
  }
  return attributesById.size > 0 ? { ...context, sheet: write(context.sheet, attributesById) } : context
}

/** Gives all the elements the same attributes. */
export function writeToAll<Attributes>(
  { write }: Pick<ElementKind<never, Attributes>, 'write'>,
  sheet: SheetView,
  ids: readonly string[],
  attributes: NoInfer<Attributes>,
): SheetView {
  return write(sheet, new Map(ids.map(id => [id, attributes])))
}

interface Batch<Attributes> {
  asMutable(): {
    mapAttrs(attributesFor: (id: string) => Attributes): { commit(): { readonly primaryOwnerSheet: SheetView | null } }
  }
}

function batchWriterOf<Attributes>(select: (list: ElementListQueryResult) => Batch<Attributes> | null) {
  return (sheet: SheetView, attributesById: ReadonlyMap<string, Attributes>): SheetView =>
    select(elementsOf(sheet, attributesById.keys()))
      ?.asMutable()
      .mapAttrs(id => attributesById.get(id) as Attributes)
      .commit().primaryOwnerSheet ?? sheet
}

/*
 * Turns the current selection into the figures that properties are read from. Most collectors are
 * made by figuresOf, from a function that picks ids out of the selection and one that picks the
 * matching map of the sheet figure. Others narrow such a collector, pair its figures with the
 * sheet figure, or ignore the selection and take the sheet or its central topic.
 */
import { compactMap } from '../../../basics/existence'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import type { Selection } from '../../context/editContext'
import { hasTopicsLocked, hasZonesLocked, type LockedObject } from '../../context/lockedObjects'
import { selectedBoundariesOf, selectedImagesOf, selectedRelationshipsOf } from '../../context/selections'
import type { ObjectCollector } from './propertyComputer'

// What properties are read from. Without a figure of the sheet there is nothing; ids without a figure are skipped.

/** Nothing while one of the topics is locked. */
export const selectedTopicFigures = figuresOf(
  (selection, locks) =>
    selection.kind === 'topics' && !hasTopicsLocked(selection.topics, locks) ? selection.topics : [],
  figure => figure.topicFigureByTopicId,
)

/**
 * The selector is passed as it stands, and is called with both the selection and the locked
 * objects.
 */
export const selectedBoundaryFigures = figuresOf(selectedBoundariesOf, figure => figure.boundaryFigureByBoundaryId)

export const selectedRelationshipFigures = figuresOf(
  selectedRelationshipsOf,
  figure => figure.relationshipFigureByRelationshipId,
)

/** Nothing while one of the zones is locked. */
export const selectedZoneFigures = figuresOf(
  (selection, locks) => (selection.kind === 'zones' && !hasZonesLocked(selection.zones, locks) ? selection.zones : []),
  figure => figure.zoneFigureByZoneId,
)

/** A summary is selected by its topic. */
export const selectedSummaryFigures = figuresOf(
  selection => (selection.kind === 'topics' ? selection.topics : []),
  figure => figure.summaryFigureBySummaryTopicId,
)

/**
 * A topic whose layout shows no image is dropped, even if its image is what is selected.
 */
export const selectedImageTopicFigures = collectorWhere(
  figuresOf(selectedImagesOf, figure => figure.topicFigureByTopicId),
  ({ nodeContent }) => nodeContent.imageGroupView !== null,
)

export interface TopicInSheet {
  readonly figure: TopicFigure
  readonly sheetFigure: SheetFigure
}

/**
 * Built on selectedTopicFigures, so a locked topic empties this list as well.
 */
export const selectedTopicFiguresWithSheetFigure: ObjectCollector<TopicInSheet> = (context, options) => {
  const { sheetFigure } = options
  return sheetFigure ? selectedTopicFigures(context, options).map(figure => ({ figure, sheetFigure })) : []
}

export const sheetFigureOfContext: ObjectCollector<SheetFigure> = (_, { sheetFigure }) =>
  sheetFigure ? [sheetFigure] : []

/**
 * Asks neither the selection nor the locks. A sheet whose central topic has no figure gives an
 * empty list.
 */
export const centralTopicFigureOfSheetFigure: ObjectCollector<TopicInSheet> = (_, { sheetFigure }) => {
  const figure = sheetFigure?.topicFigureByTopicId.get(sheetFigure.modelAttributes.centralTopicId ?? '')
  return sheetFigure && figure ? [{ figure, sheetFigure }] : []
}

export function collectorWhere<Subject>(
  collect: ObjectCollector<Subject>,
  isWanted: (object: Subject) => boolean,
): ObjectCollector<Subject> {
  return (context, options) => collect(context, options).filter(isWanted)
}

/**
 * The collectors above call this while the module loads, which works because function declarations
 * are hoisted. As a const arrow function it would fail there; the same holds for collectorWhere.
 */
export function figuresOf<Figure>(
  idsOf: (selection: Selection, lockedObjects: readonly LockedObject[] | undefined) => readonly string[],
  figuresIn: (sheetFigure: SheetFigure) => ReadonlyMap<string, Figure>,
): ObjectCollector<Figure> {
  return ({ selection }, { sheetFigure, lockedObjects }) => {
    if (!selection || !sheetFigure) return []
    const figures = figuresIn(sheetFigure)
    // Figures come in the order of the ids. With ids a, b, c and no figure for b, the result is
    // the figures of a and c, so it can't be matched to the selection by index.
    return compactMap(idsOf(selection, lockedObjects), id => figures.get(id))
  }
}

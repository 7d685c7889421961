/*
 * Clones the topmost selected branches, inserts each copy next to its source and selects the
 * copies. The clone is taken once for all sources together, so that idMap can pair each source
 * with its copy. insertForEach then places the copies one by one through addCopy, and
 * relationships are added last, when their ends are on the sheet.
 */
import { type Point, translate } from '../../basics/geometry/point'
import type { BoundaryBuilder } from '../../document/commands/builders/boundaryBuilder'
import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { Selector } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { TopicType } from '../../document/vocabulary/topicType'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { topmostTopicIds } from '../../layout/queries/topicFigures'
import type { ExecutorFactory } from '../context/executor'
import { hasBranchesLocked } from '../context/lockedBranches'
import { plainTopicsOf, selectionOfTopics } from '../context/selections'
import { elementsOf, topicOf } from '../context/sheetChanges'
import { interrupted } from '../titles/inPlaceEditing'
import { addSiblingTopic, sheetPositionOf } from './insertedTopics'
import { insertForEach } from './insertion'

/** Between a branch that the user has placed and its copy. */
const COPY_GAP = 20

/** Puts a copy behind each selected branch, or below one that the user has placed, and selects the copies. */
export const makeExecutorForDuplicatingSelectedTopics: ExecutorFactory = (context, options) => {
  const { sheetFigure } = options
  // The type is read from the figure, so a topic without one is left out, as are the root,
  // summaries and callouts.
  const selected = plainTopicsOf(context.selection)?.filter(id => {
    const type = sheetFigure?.topicFigureByTopicId.get(id)?.modelAttributes.topicType
    return type === TopicType.Attached || type === TopicType.Detached
  })
  if (!sheetFigure || !selected?.length || hasBranchesLocked(selected, options)) return null
  return () => {
    const sources = topmostTopicIds(selected, sheetFigure.topicFigureByTopicId)
    // The copies take what is being typed, too, while the title stays open.
    const typed = interrupted(context, options).sheet
    const { topics, boundaries, idMap, relationships } = elementsOf(typed, sources).clone()
    const copies = new Map(
      topics.map((topic, index) => {
        // Cloned ranges count positions in the list of cloned topics, so a boundary from 1 to 1
        // belongs to the second copy alone, while one from 0 to 1 matches none.
        const around = boundaries.filter(({ patch }) => patch.rangeStart === index && patch.rangeEnd === index)
        return [topic.id, { topic, around }]
      }),
    )
    // Insertion starts from the context's own sheet, not from the one with the typed text, so the
    // source's open title is left as it is.
    const { sheet, topicIds } = insertForEach(context.sheet, sources, (latest, id) => {
      const source = topicOf(latest, id)
      const copy = copies.get(idMap.get(id) ?? '')
      return source && copy ? { sheet: addCopy(source, copy, sheetFigure), newTopicId: copy.topic.id } : null
    })
    if (topicIds.length === 0) return context
    // Boundaries and summaries over siblings take the copies in instead of being copied, and so can be no ends.
    const isThere = (end: Selector | null | undefined) => end && sheet.query(end)
    const joined = relationships.filter(({ patch }) => isThere(patch.source) && isThere(patch.target))
    return {
      ...context,
      sheet: joined.length > 0 ? sheet.asMutable().addRelationships(joined).commit() : sheet,
      selection: selectionOfTopics(topicIds),
      pointerTarget: null,
    }
  }
}

interface Copy {
  readonly topic: TopicBuilder
  readonly around: readonly BoundaryBuilder[]
}

function addCopy(source: TopicView, { topic, around }: Copy, sheetFigure: SheetFigure): SheetView {
  const { anchorPoint, branch } = sheetFigure.topicFigureByTopicId.get(source.id)!
  // Uses the height of the whole branch: one that is 100 high puts the copy 120 lower.
  const below = (point: Point) => translate(point, 0, branch.bounds.height + COPY_GAP)
  if (source.topicType === TopicType.Attached) {
    // A source without a stored position passes that on, and the copy just follows it among the
    // siblings.
    const position = source.position && below(source.position)
    return addSiblingTopic(source, 'after', topic.attrs({ position }), sheetFigure)
  }
  // A floating copy is placed from where the source is shown, not from its stored position. It is
  // the only topic in this call, so its boundaries are renumbered to run from 0 to 0.
  return source
    .parentTopic!.asMutable()
    .addDetachedChildren({
      topics: [topic.attrs({ position: below(sheetPositionOf(anchorPoint, sheetFigure)) })],
      boundaries: around.map(boundary => boundary.rangeStart(0).rangeEnd(0)),
    })
    .commit().ownerSheet
}

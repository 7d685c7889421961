/*
 * Carries out the drop at the end of a topic drag. dropDraggedTopics packs the surviving topics
 * and the offset of the drag into a Drop, and the move or copy path turns that, with the session's
 * possibleDrop, into a new sheet: free placement, detaching, or insertion under a parent. Sheets
 * are passed along and returned, so a refused move can fall back on the original one, and an
 * unchanged revisionId tells the entry function that nothing was done. Positions are worked out
 * from where the given figure shows the topics, plus the offset.
 */
import { compactMap } from '../../basics/existence'
import { type Point, pointOf, translate } from '../../basics/geometry/point'
import { type Vector, vectorFor } from '../../basics/geometry/vector'
import type { TopicMoveOptions } from '../../document/repository/moves/topicMove'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { TopicType } from '../../document/vocabulary/topicType'
import type { TopicDrop } from '../../layout/figures/branch'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { DragDropSession } from '../context/dragDropSession'
import type { EditContext, Selection } from '../context/editContext'
import { elementsOf, topicOf, topicsOf, updateTopics } from '../context/sheetChanges'
import {
  addChildTopics,
  adjustInsertedChildTopics,
  adjustRemovedChildTopics,
  sheetPositionOf,
} from '../topics/insertedTopics'
import { moveTopicsIntoZone } from './zoneMembership'

type TopicDragSession = Extract<DragDropSession, { readonly source: 'topic' }>

/** Dragged topics at the moment they are let go. */
interface Drop {
  readonly sheet: SheetView
  readonly sheetFigure: SheetFigure
  /** Those of the dragged topics that still exist. */
  readonly topics: readonly string[]
  readonly currentPoint: Point
  /** From where a topic is shown to the position that is stored for it. */
  readonly offset: Vector
  /**
   * Read when topics end up detached; null then means that they belong to no zone.
   */
  readonly zoneTarget: string | null
}

/**
 * Moves or copies the dragged topics to where their session says. Copies become the selection. The session stays,
 * committed, if the sheet has changed, and ends if not.
 */
export function dropDraggedTopics(
  context: EditContext,
  session: TopicDragSession,
  sheetFigure: SheetFigure,
): EditContext {
  const { sheet } = context
  const { sourceTopics, startPoint, currentPoint, possibleDrop, zoneTarget = null } = session
  const topics = topicsOf(sheet, sourceTopics).map(({ id }) => id)
  if (!possibleDrop || topics.length === 0) return { ...context, editSession: null }
  // The end point is converted to the sheet's coordinates and the start point is not, so the
  // offset holds both the drag and that conversion and must be added to unconverted figure points.
  // If the drag starts at (100, 40) and its end converts to (120, 50), the offset is (20, 10), and
  // a topic anchored at (200, 80) lands at (220, 90).
  const offset = vectorFor(sheetPositionOf(currentPoint, sheetFigure), startPoint)
  const drop: Drop = { sheet, sheetFigure, topics, currentPoint, offset, zoneTarget }
  const change = session.shouldCopy
    ? copyDraggedTopics(drop, possibleDrop)
    : { sheet: moveDraggedTopics(drop, possibleDrop) }
  // The move and copy functions hand back the sheet they were given when they can do nothing, and
  // then the revision is the same.
  if (change.sheet.revisionId === sheet.revisionId) return { ...context, editSession: null }
  // A copy brings its own selection in change, which replaces that of the context; a move brings
  // just the sheet.
  return { ...context, ...change, editSession: { ...session, committed: true } }
}

type Destination = NonNullable<TopicDragSession['possibleDrop']>

function moveDraggedTopics(drop: Drop, destination: Destination): SheetView {
  if (destination === 'freePosition') return moveDraggedTopicsFreely(drop)
  return destination === 'detach' ? moveDraggedTopicsDetached(drop) : moveDraggedTopicsToParent(drop, destination)
}

/** Only main topics and callouts have free positions; others that were dragged along stay where they are. */
function moveDraggedTopicsFreely(drop: Drop): SheetView {
  const { sheet, sheetFigure, topics } = drop
  const centralTopicId = centralTopicIdOf(sheet, sheetFigure)
  const free = topicsOf(sheet, topics).filter(
    ({ topicType, parentTopic }) => topicType === TopicType.Callout || parentTopic?.id === centralTopicId,
  )
  return moveToPreviews(sheet, { ...drop, topics: free.map(({ id }) => id) })
}

/** A callout that was dragged along keeps its topic, and so it can be in no zone. */
function moveDraggedTopicsDetached(drop: Drop): SheetView {
  const { sheet, sheetFigure, topics, offset, zoneTarget } = drop
  const floating = topicsOf(sheet, topics).filter(({ topicType }) => topicType !== TopicType.Callout)
  // Topics that float already need no change of parent, but they still get a new position and zone
  // below.
  const toDetach = floating.filter(({ topicType }) => topicType !== TopicType.Detached)
  // Runs while the attached topics are still with their parents, before the move takes them away.
  const adjusted = adjustParentsOfDraggedTopics(drop)
  const options = { parent: { id: sheet.rootTopic.id }, as: 'detached' } as const
  const detached =
    toDetach.length > 0
      ? moveTopics(
          adjusted,
          toDetach.map(({ id }) => id),
          options,
        )
      : adjusted
  // Returning the original sheet also drops the adjustments made to the old parents.
  if (!detached) return sheet
  const hasMoved = offset.x !== 0 || offset.y !== 0
  const placed = hasMoved ? moveToPreviews(detached, drop) : detached
  const floatingIds = floating.map(({ id }) => id)
  return moveTopicsIntoZone(placed, floatingIds, zoneTarget, sheetFigure)
}

function moveDraggedTopicsToParent(
  drop: Drop,
  { parentTopicId, insertionIndex, attributeChanges }: TopicDrop,
): SheetView {
  const { sheet, sheetFigure, topics, currentPoint } = drop
  const parentFigure = sheetFigure.topicFigureByTopicId.get(parentTopicId)
  const parent = topicOf(sheet, parentTopicId)
  if (!parentFigure || !parent) return sheet
  // The insertion index still counts dragged topics that are already children here, and the index
  // for the move must not. For children a, b, c, d with a dragged to index 3, the slice a, b, c
  // loses a and the result is 2. In a folded branch the index is ignored and the topics go to the
  // end.
  const at = childInsertIndexAfterRemoval(
    parent,
    topics,
    parentFigure.viewAttributes.isBranchFolded ? null : insertionIndex,
  )
  const unfolded = updateTopics(adjustParentsOfDraggedTopics(drop), [parentTopicId], { branchState: null })
  const changed = attributeChanges ? updateTopics(unfolded, topics, attributeChanges) : unfolded
  const moved = moveTopics(changed, topics, { parent: { id: parentTopicId }, at })
  if (!moved) return sheet
  // A position is stored just where the parent allows free positioning; elsewhere the index alone
  // gives the place.
  const placed = parentFigure.viewAttributes.isFreePositioningEnabled ? moveToPreviews(moved, drop) : moved
  return adjustInsertedChildTopics(placed, parentTopicId, topics, sheetFigure, { insertPoint: currentPoint })
}

/** A place among the children, the end when it is null, counted without those that are leaving theirs. */
function childInsertIndexAfterRemoval(parent: TopicView, movedIds: readonly string[], at: number | null): number {
  const moved = new Set(movedIds)
  return parent.children.slice(0, at ?? undefined).filter(({ id }) => !moved.has(id)).length
}

function adjustParentsOfDraggedTopics({ sheet, sheetFigure, topics }: Drop): SheetView {
  const attached = topicsOf(sheet, topics).filter(({ topicType }) => topicType === TopicType.Attached)
  return adjustRemovedChildTopics(
    sheet,
    attached.map(({ id }) => id),
    sheetFigure,
  )
}

/** Null for a move that the document refuses. */
function moveTopics(sheet: SheetView, ids: readonly string[], options: TopicMoveOptions): SheetView | null {
  return elementsOf(sheet, ids).asTopics()?.asMovable(options)?.move().primaryOwnerSheet ?? null
}

function copyDraggedTopics(drop: Drop, destination: Destination): Pick<EditContext, 'sheet'> & Partial<EditContext> {
  const { sheet, sheetFigure, topics, currentPoint, offset, zoneTarget } = drop
  const copies = elementsOf(sheet, topics).clone()
  const copyIds = copies.topics.map(({ id }) => id)
  const selection: Selection = { kind: 'topics', topics: copyIds }
  // With no copies the sheet goes back as it was, which ends the session in dropDraggedTopics.
  if (copyIds.length === 0) return { sheet }

  if (typeof destination !== 'string') {
    const { parentTopicId, insertionIndex, attributeChanges = {} } = destination
    const parent = topicOf(sheet, parentTopicId)
    if (!parent) return { sheet }
    for (const copy of copies.topics) copy.attrs(attributeChanges)
    // The originals stay among the children, so the index needs no correction as it does for a
    // move.
    const place = { at: insertionIndex, insertPoint: currentPoint }
    return { sheet: addChildTopics(parent, copies, sheetFigure, place), selection }
  }

  // Previews are known by the ids of the originals, so idMap turns those into the ids of the
  // copies. The positions stay in the sheet's coordinates even for the copy of a callout, because
  // it is added as a child of the central topic or as a detached one.
  const positionOfCopy = new Map(
    Array.from(positionsAtPreviews(drop), ([id, position]) => [copies.idMap.get(id), position]),
  )
  for (const copy of copies.topics) copy.attrs({ position: positionOfCopy.get(copy.id) ?? offset })
  if (destination === 'freePosition') {
    const central = topicOf(sheet, centralTopicIdOf(sheet, sheetFigure))
    if (!central) return { sheet }
    const { ownerSheet } = central.asMutable().addChildren(copies).commit()
    const placement = { insertPoint: currentPoint }
    return { sheet: adjustInsertedChildTopics(ownerSheet, central.id, copyIds, sheetFigure, placement), selection }
  }
  const { ownerSheet } = sheet.rootTopic.asMutable().addDetachedChildren(copies).commit()
  return { sheet: moveTopicsIntoZone(ownerSheet, copyIds, zoneTarget, sheetFigure), selection }
}

/** By topic id, in the coordinates of the sheet. */
function positionsAtPreviews({ sheetFigure, topics, offset }: Drop): ReadonlyMap<string, Point> {
  // A topic without a figure drops out here, and so a move leaves its position alone.
  const figures = compactMap(topics, id => sheetFigure.topicFigureByTopicId.get(id))
  return new Map(figures.map(({ topicId, anchorPoint }) => [topicId, translate(pointOf(anchorPoint), offset)]))
}

/** The position of a callout is stored relative to its topic. */
function moveToPreviews(sheet: SheetView, drop: Drop): SheetView {
  const { sheetFigure } = drop
  const positions = positionsAtPreviews(drop)
  return updateTopics(sheet, positions.keys(), ({ id, topicType, parentTopic }) => {
    const position = positions.get(id)
    if (!position || topicType !== TopicType.Callout) return { position }
    const parent = sheetFigure.topicFigureByTopicId.get(parentTopic?.id ?? '')
    // A callout previewed at (320, 90) whose topic sits at (300, 150) is stored as (20, -60). If
    // that topic has no figure, the empty change keeps the old position.
    return parent ? { position: vectorFor(position, sheetPositionOf(parent.anchorPoint, sheetFigure)) } : {}
  })
}

function centralTopicIdOf(sheet: SheetView, { modelAttributes }: SheetFigure): string {
  return modelAttributes.centralTopicId ?? sheet.rootTopic.id
}

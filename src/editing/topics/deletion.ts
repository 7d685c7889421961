/*
 * Deletes topics in two ways: whole branches, or single nodes whose children move up a level. Each
 * factory answers null when the command can't run, and otherwise a function that builds the next
 * context. Both call adjustRemovedChildTopics before removeTopics, because the sides of a map are
 * settled while the topics are still in place. Branch deletion then compares the old and new
 * sheets to find what to select, while node deletion takes its targets one at a time, each on the
 * sheet that the last one left.
 */
import { compactMap } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { doRectsIntersect } from '../../basics/geometry/rect'
import { unique } from '../../basics/lists'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { TopicType } from '../../document/vocabulary/topicType'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { ExecutorFactory, ExecutorOptions } from '../context/executor'
import { hasBranchesLocked } from '../context/lockedBranches'
import { plainTopicsOf, selectionOfTopics, topicsOrGridCellsOf } from '../context/selections'
import { elementsOf, topicOf, topicsOf } from '../context/sheetChanges'
import { interrupted } from '../titles/inPlaceEditing'
import { adjustInsertedChildTopics, adjustRemovedChildTopics } from './insertedTopics'
import { attachedTopicIdsOf } from './numbering'

/** Deletes the selected branches and selects their nearest neighbours. The root stays. */
export const makeExecutorForDeletingSelectedTopics: ExecutorFactory = (context, options) => {
  const ids = topicsOrGridCellsOf(context.selection)
  const isRemovable = ids.some(id => topicOf(context.sheet, id)?.parentTopic)
  if (context.editSession || !isRemovable || hasBranchesLocked(ids, options)) return null
  return () => {
    const sheet = removeTopics(adjustRemovedChildTopics(context.sheet, ids, options.sheetFigure), ids)
    // The new sheet tells which topics are left, but only the old one still knows the siblings and
    // parents of the deleted ones.
    const survivors = nearestSurvivingTopicIds(ids, sheet, context.sheet)
    // Neighbours out of view are left out. If that drops them all, the selection is an empty topic
    // list; null is kept for no survivor at all.
    const topics = survivors.filter(id => isInVisibleArea(id, options))
    return {
      ...context,
      sheet,
      selection: survivors.length > 0 ? { kind: 'topics', topics } : null,
      pointerTarget: null,
    }
  }
}

/** Deletes the selected topics, whose children take their places and are selected. */
export const makeExecutorForDeletingTopicNodeOnly: ExecutorFactory = (context, options) => {
  const targets = attachedTopicIdsOf(plainTopicsOf(context.selection) ?? [], context.sheet)
  if (targets.length === 0 || hasBranchesLocked(targets, options)) return null
  return () => {
    const before = interrupted(context, options)
    let { sheet } = before
    const promoted = new Set<string>()
    for (const id of targets) {
      const target = topicOf(sheet, id)
      if (!target) continue
      // A target promoted in an earlier round is about to go itself, so it must leave the set.
      // With P and its child C both targets, C is added in P's round and then gives way to its own
      // children.
      promoted.delete(id)
      for (const child of target.children) promoted.add(child.id)
      // The children must be moved out first, because removing the topic takes its whole branch.
      sheet = promoteChildren(target, options.sheetFigure)
      sheet = removeTopics(adjustRemovedChildTopics(sheet, [id], options.sheetFigure), [id])
    }
    const selection = selectionOfTopics(topicsOf(sheet, promoted).map(({ id }) => id))
    return { ...before, sheet, selection, pointerTarget: null }
  }
}

/** With their branches, in one change. */
export function removeTopics(sheet: SheetView, ids: readonly string[]): SheetView {
  return elementsOf(sheet, ids).asTopics()?.asRemovable()?.remove().primaryOwnerSheet ?? sheet
}

/**
 * What to select in place of deleted topics, each once: the nearest sibling before, else after, else the same for the
 * parent. A floating topic leaves nothing.
 */
function nearestSurvivingTopicIds(ids: readonly string[], newSheet: SheetView, oldSheet: SheetView): string[] {
  const survives = (id: string) => topicOf(newSheet, id) !== null
  // For each deleted topic of the lists looked at so far, the sibling that stands in for it.
  const standIns = new Map<string, string | null>()

  // One pass over the sibling list settles all its deleted topics. Starting from the first
  // survivor gives leading ones a neighbour after them: in A, B, C, D with A and C deleted, A gets
  // B, and C gets B as the last survivor passed.
  function standInFor(topic: TopicView): string | null {
    if (!standIns.has(topic.id)) {
      const siblings = siblingIdsOf(topic)
      let nearest = siblings.find(survives) ?? null
      for (const id of siblings) {
        if (survives(id)) nearest = id
        else standIns.set(id, nearest)
      }
    }
    // Null when no sibling survives or the type has no sibling list; the caller then goes on to
    // the parent.
    return standIns.get(topic.id) ?? null
  }

  function nearestSurvivingTopicId(id: string): string | null {
    for (let topic = topicOf(oldSheet, id); topic; topic = topic.parentTopic) {
      if (survives(topic.id)) return topic.id
      // Checked before the step to the parent, so the walk ends at a deleted floating topic.
      if (topic.topicType === TopicType.Detached) return null
      const sibling = standInFor(topic)
      if (sibling !== null) return sibling
    }
    return null
  }

  return unique(compactMap(ids, nearestSurvivingTopicId))
}

function siblingIdsOf({ topicType, parentTopic }: TopicView): readonly string[] {
  if (topicType === TopicType.Attached) return parentTopic?.internalElement.children ?? []
  return (topicType === TopicType.Summary && parentTopic?.internalElement.summaries) || []
}

function isInVisibleArea(topicId: string, { sheetFigure, visibleArea }: ExecutorOptions): boolean {
  const figure = sheetFigure?.topicFigureByTopicId.get(topicId)
  if (!visibleArea || !figure) return true
  return doRectsIntersect(translate(figure.node.nodeHitTestRegion, figure.anchorPoint), visibleArea)
}

/** Moves the children right behind the topic, and into the boundaries and summaries that end at it. */
function promoteChildren(topic: TopicView, sheetFigure: SheetFigure | null | undefined): SheetView {
  const children = topic.children.map(({ id }) => id)
  const parentId = topic.parentTopic!.id
  const moved = elementsOf(adjustRemovedChildTopics(topic.ownerSheet, children, sheetFigure), children)
    .asTopics()
    ?.asMovable({ parent: { id: parentId }, after: { id: topic.id } })
    ?.move().primaryOwnerSheet
  if (!moved) return topic.ownerSheet

  const insertPoint = sheetFigure?.topicFigureByTopicId.get(topic.id)?.anchorPoint
  let sheet = adjustInsertedChildTopics(moved, parentId, children, sheetFigure, { after: topic.id, insertPoint })
  const parent = topicOf(sheet, parentId)!
  // The topic itself is still in the list here, with its children right behind it: at index 2 with
  // three children, a range ending at 2 is stretched to end at 5.
  const index = parent.children.findIndex(({ id }) => id === topic.id)
  const ranges = [...parent.boundaries.filter(({ rangeType }) => rangeType === 'children'), ...parent.summaries]
  for (const { id } of ranges.filter(({ rangeEnd }) => rangeEnd === index)) {
    // Each move yields a new sheet, so the range is looked up afresh by id.
    const found = sheet.query({ id })
    const ranged = found?.asBoundary() ?? found?.asSummary()
    sheet = ranged?.asMovable({ rangeEnd: index + children.length })?.move().ownerSheet ?? sheet
  }
  return sheet
}

/*
 * Selects all visible topics, clears the selection, or sets a given one and makes it visible.
 * Setting first reduces the selection to what the sheet has, then finds the topics related to it,
 * and from those decides whether the scope must end and which branches unfold. The validity and
 * scope checks are exported functions that take the sheet as an argument and change nothing.
 */
import { compactMap } from '../../basics/existence'
import type { ElementQueryResult } from '../../document/views/queries/elementQueryResult'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { TopicType } from '../../document/vocabulary/topicType'
import { topicFiguresIn } from '../../layout/queries/topicFigures'
import { isTopicOrAncestor } from '../../layout/topic/model/topicAncestry'
import { ancestorTopicsOf } from '../../toolkit/vocabulary/topicTraversal'
import type { EditContext, Selection } from '../context/editContext'
import type { ExecutorFactory } from '../context/executor'
import { isTopicUnselectable } from '../context/lockedObjects'
import { topicIdsRelatedToSelection } from '../context/selections'
import { topicOf, topicsOf } from '../context/sheetChanges'
import { interrupted } from '../titles/inPlaceEditing'
import { isFolded, unfoldAncestorsOfTopics } from '../topics/folding'

/**
 * The two fields belong together: which floating topics are hidden matters only while a scope
 * topic is set.
 */
type Scope = Pick<EditContext, 'scopeTopicId' | 'hiddenFloatingTopics'>

/** Selects every topic that shows, without scrolling. */
export const makeExecutorForSelectingAllTopics: ExecutorFactory = (context, { sheetFigure, lockedObjects }) => {
  if (!sheetFigure || context.editSession) return null
  return () => {
    const { scopeTopicId, hiddenFloatingTopics } = context
    // Floating topics stay visible beside the scope unless they are listed as hidden, so they join
    // the scope topic as starting points.
    const floating = sheetFigure.modelAttributes.floatingTopics.filter(id => !hiddenFloatingTopics?.includes(id))
    const figures = topicFiguresIn(sheetFigure, {
      scopeTopics: scopeTopicId ? [scopeTopicId, ...floating] : undefined,
      includesPlaceholderTopics: true,
      // A folded topic is still listed itself; only what lies below it is cut off.
      prune: ({ viewAttributes }) => viewAttributes.isBranchFolded,
    })
    // Being locked affects the topic alone, so the children of an unselectable one can still be
    // selected.
    const topics = compactMap(figures, ({ topicId, viewAttributes }) =>
      viewAttributes.isOutOfScope || isTopicUnselectable(topicId, lockedObjects) ? null : topicId,
    )
    return { ...context, selection: { kind: 'topics', topics, noReveal: true }, pointerTarget: null }
  }
}

export const makeExecutorForDeselectingAllTopics: ExecutorFactory = context =>
  context.selection && (() => ({ ...context, selection: null }))

/**
 * Selects what the sheet has of the given things, and makes it visible: branches above it unfold, and a scope that hides
 * it ends. Things of other sheets count as missing.
 */
export const makeExecutorForSettingSelection: ExecutorFactory<{ readonly selection: Selection }> =
  (context, options) => payload => {
    // Comes first because it may give a new context; from here on the sheet is read from its
    // result and not from the old one.
    const before = interrupted(context, options)
    const selection = validSelectionForSheet(payload.selection, before.sheet)
    const topicIds = topicIdsRelatedToSelection(selection, before.sheet)
    // Returns the context after the interruption, not the original, and leaves its selection as it
    // is.
    if (topicIds.length === 0) return before
    return {
      ...before,
      ...(!isSelectionVisibleInScope(before, topicIds, before.sheet) && noScope),
      sheet: unfoldAncestorsOfTopics(topicIds, before.sheet),
      selection,
      pointerTarget: null,
    }
  }

/**
 * Spread into the context, it clears both fields at once, so no hidden topics remain from a scope
 * that has ended.
 */
const noScope: Scope = { scopeTopicId: null, hiddenFloatingTopics: null }

/** The selection without what the sheet lacks; null when nothing is left. */
export function validSelectionForSheet(selection: Selection, sheet: SheetView): Selection | null {
  function keeping(
    ids: readonly string[],
    kind: keyof Pick<ElementQueryResult, 'asTopic' | 'asBoundary' | 'asRelationship' | 'asZone'>,
    select: (ids: readonly string[]) => Selection,
  ): Selection | null {
    // An id is dropped when the sheet doesn't know it and also when it names a thing of another
    // kind.
    const kept = ids.filter(id => sheet.query({ id })?.[kind]())
    return kept.length > 0 ? select(kept) : null
  }
  switch (selection.kind) {
    case 'boundaries':
      return keeping(selection.boundaries, 'asBoundary', boundaries => ({ ...selection, boundaries }))
    case 'relationships':
      return keeping(selection.relationships, 'asRelationship', relationships => ({ ...selection, relationships }))
    case 'zones':
      return keeping(selection.zones, 'asZone', zones => ({ ...selection, zones }))
    case 'matrix-heads':
    case 'matrix-leading-head':
      // Only the matrix topic is checked; the rest of the selection passes through as given.
      return topicOf(sheet, selection.matrixTopicId) && selection
    // The remaining kinds all carry topics, and the spread keeps their kind.
    default:
      return keeping(selection.topics, 'asTopic', topics => ({ ...selection, topics }))
  }
}

export function isSelectionVisibleInScope(
  { scopeTopicId, hiddenFloatingTopics }: Scope,
  topicIds: readonly string[],
  sheet: SheetView,
): boolean {
  // Folding plays no part in this answer when there is no scope, as the caller unfolds branches
  // anyway.
  if (!scopeTopicId) return true
  const scopeTopic = topicOf(sheet, scopeTopicId)
  // A fold above the scope topic hides the scope as a whole. The way starts at its parent, so a
  // fold on the scope topic itself doesn't count.
  if (scopeTopic?.parentTopic && wayToTopOfTree(scopeTopic.parentTopic).some(isFolded)) return false
  return topicsOf(sheet, topicIds).every(topic => {
    // The way always holds at least the topic itself, so there is a last entry.
    const top = wayToTopOfTree(topic).at(-1)!
    const floatsInView = top.topicType === TopicType.Detached && !hiddenFloatingTopics?.includes(top.id)
    // One topic that neither floats in view nor lies in the scope's branch is enough to make the
    // whole selection count as hidden.
    return floatsInView || isTopicOrAncestor(topic, scopeTopicId)
  })
}

/** From the topic itself up to a floating topic or the root. */
function wayToTopOfTree(topic: TopicView): readonly TopicView[] {
  const way = [topic, ...ancestorTopicsOf(topic)]
  // The nearest floating topic ends the way. If x hangs below a floating f, the index is 1 and the
  // way is x, f; without one it goes on to the root.
  const floating = way.findIndex(({ topicType }) => topicType === TopicType.Detached)
  return floating === -1 ? way : way.slice(0, floating + 1)
}

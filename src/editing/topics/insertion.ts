/*
 * Adds new topics as children, siblings or floating topics, and selects them. Each factory checks
 * the figure, the selection and the locks first and answers null when the command can't run. The
 * function it returns starts from the context that interrupted gives, changes the sheet and hands
 * the result to withInsertedTopics. The commands for selected topics share insertingAtSelected,
 * which filters the targets and has insertForEach work through them.
 */
import type { Point } from '../../basics/geometry/point'
import { bottomOf, centerOf } from '../../basics/geometry/rect'
import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { TopicType } from '../../document/vocabulary/topicType'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBoundsOfTopicNode, absoluteBranchBoundsOf } from '../../layout/queries/figureBounds'
import { isTodo } from '../content/todoTopics'
import type { EditContext } from '../context/editContext'
import type { ExecutorFactory, ExecutorOptions } from '../context/executor'
import { hasTopicsLocked, isZoneContentLocked } from '../context/lockedObjects'
import { selectionOfTopics, topicsOrGridCellsOf } from '../context/selections'
import { topicOf } from '../context/sheetChanges'
import { interrupted, makeExecutorForStartingTitleEditingAfterInsertingTopic } from '../titles/inPlaceEditing'
import {
  addChildTopics,
  addFloatingTopicAt,
  addSiblingTopic,
  addTopicsToZone,
  canHaveFloatingTopics,
  defaultChildTopicTitle,
  sheetPositionOf,
} from './insertedTopics'

type Options = ExecutorOptions & { readonly sheetFigure: SheetFigure }

export interface Insertion {
  readonly sheet: SheetView
  readonly newTopicId: string
}

/** Between a floating topic's branch and a new floating topic below it. */
const FLOATING_SIBLING_GAP = 5

/** Adds a floating topic at a point of the figure, while nothing but zones is selected. */
export const makeExecutorForInsertingFloatingTopicAtLocation: ExecutorFactory<
  { readonly location: Point },
  { readonly zoneTargetId?: string | null }
> = (context, options) => {
  const { sheetFigure, zoneTargetId = null } = options
  if (!sheetFigure || (context.selection && context.selection.kind !== 'zones')) return null
  // Made here and not in the returned function, so that a locked zone or a sheet that takes no
  // floating topics turns the command down at once.
  const insert = floatingTopicInserter(zoneTargetId, { ...options, sheetFigure })
  if (!insert) return null
  return ({ location }) => {
    const before = interrupted(context, options)
    const { sheet, newTopicId } = insert(before.sheet, location)
    return withInsertedTopics({ ...before, editSession: null }, sheet, [newTopicId], options)
  }
}

/** Adds a child to each selected topic that can have one. */
export const makeExecutorForInsertingSubtopic = insertingAtSelected(canHaveChildren, (parent, _, options) =>
  insertSubtopic(parent, options),
)

/** Adds a topic before each selected one. The top of the map has no siblings. */
export const makeExecutorForInsertingSiblingTopicBefore = insertSiblingTopic('before')

/** Adds a topic after each selected one. The top of the map gets a child instead. */
export const makeExecutorForInsertingSiblingTopicAfter = insertSiblingTopic('after')

/** Selects the new topics and, if the options ask for that, opens the title of a single one. */
export function withInsertedTopics(
  context: EditContext,
  sheet: SheetView,
  topicIds: readonly string[],
  options: ExecutorOptions,
): EditContext {
  if (topicIds.length === 0) return context
  // Title editing is started from this context, in which the new topics are already selected. If
  // that is declined with null, this context is the result as it stands.
  const inserted = { ...context, sheet, selection: selectionOfTopics(topicIds), pointerTarget: null }
  return makeExecutorForStartingTitleEditingAfterInsertingTopic(inserted, options)?.() ?? inserted
}

/** Makes one insertion for each of the items in turn, each on the sheet that the one before left. */
export function insertForEach<Item>(
  sheet: SheetView,
  items: readonly Item[],
  insert: (sheet: SheetView, item: Item) => Insertion | null,
): { readonly sheet: SheetView; readonly topicIds: readonly string[] } {
  const topicIds: string[] = []
  let latest = sheet
  for (const item of items) {
    const insertion = insert(latest, item)
    // A null leaves the sheet as it was and adds no id, so topicIds can be shorter than items.
    if (!insertion) continue
    latest = insertion.sheet
    topicIds.push(insertion.newTopicId)
  }
  return { sheet: latest, topicIds }
}

/**
 * Targets are judged by their figures when the command is made, and looked up on the sheet only
 * when it runs. A selected topic that isn't accepted is dropped without stopping the others.
 */
function insertingAtSelected(
  accepts: (figure: TopicFigure, context: EditContext) => boolean,
  insert: (topic: TopicView, context: EditContext, options: Options) => Insertion | null,
): ExecutorFactory {
  return (context, options) => {
    const { sheetFigure, lockedObjects } = options
    const targets = topicsOrGridCellsOf(context.selection).filter(id => {
      const figure = sheetFigure?.topicFigureByTopicId.get(id)
      return figure && accepts(figure, context)
    })
    if (!sheetFigure || targets.length === 0 || hasTopicsLocked(targets, lockedObjects)) return null
    return () => {
      const before = interrupted(context, options)
      const { sheet, topicIds } = insertForEach(before.sheet, targets, (latest, id) => {
        // Each insertion leaves a new sheet, so the target is fetched anew from the latest one.
        const topic = topicOf(latest, id)
        return topic && insert(topic, context, { ...options, sheetFigure })
      })
      return withInsertedTopics(before, sheet, topicIds, options)
    }
  }
}

function canHaveChildren({ modelAttributes, viewAttributes }: TopicFigure): boolean {
  return modelAttributes.topicType !== TopicType.Callout && viewAttributes.canHaveChildrenTopics
}

function insertSubtopic(parent: TopicView, { sheetFigure, $T }: Options): Insertion {
  const topic = newChildOf(parent, parent, $T)
  return { sheet: addChildTopics(parent, [topic], sheetFigure), newTopicId: topic.id }
}

function insertSiblingTopic(side: 'before' | 'after'): ExecutorFactory {
  // The scope's topic counts as a top, too, whatever its type, so no sibling is added beside it.
  const isTop = (id: string, type: TopicType, { scopeTopicId }: EditContext) =>
    type === TopicType.Root || id === scopeTopicId

  function accepts({ topicId, modelAttributes: { topicType } }: TopicFigure, context: EditContext): boolean {
    if (topicType === TopicType.Summary || topicType === TopicType.Callout) return false
    return side === 'after' || !isTop(topicId, topicType, context)
  }

  return insertingAtSelected(accepts, (target, context, options) => {
    const figure = options.sheetFigure.topicFigureByTopicId.get(target.id)!
    // Only the command for after gets here with a top, as accepts turns it down for before. A null
    // for a top that takes no children just skips it.
    if (isTop(target.id, target.topicType, context)) {
      return canHaveChildren(figure) ? insertSubtopic(target, options) : null
    }
    // The new floating topic goes below for either side, and into the target's zone if it has one.
    // A null from the inserter skips the target.
    if (target.topicType === TopicType.Detached) {
      return (
        floatingTopicInserter(target.parentZone?.id ?? null, options)?.(target.ownerSheet, placeBelow(figure)) ?? null
      )
    }
    // The title goes by the number of the parent's children, not by the place: beside any of
    // three, the new one is Subtopic 4, or Main Topic 4 under the root. Its numbering comes from
    // the target.
    const topic = newChildOf(target.parentTopic!, target, options.$T)
    if (isTodo(target)) topic.extensionBy(ExtensionProviders.Task, { content: { status: 'todo' } })
    return { sheet: addSiblingTopic(target, side, topic, options.sheetFigure), newTopicId: topic.id }
  })
}

/** It is numbered like the topic that it was made from. */
function newChildOf(parent: TopicView, origin: TopicView, $T: ExecutorOptions['$T']): TopicBuilder {
  // Without a pattern neither attribute is set. With one, a tiered flag that is off is stored as
  // null.
  const { numberingPattern, numberingTiered } = origin
  return parent.ownerSheet.Topic().attrs({
    title: defaultChildTopicTitle(parent, $T),
    titleUnedited: true,
    ...(numberingPattern && { numberingPattern, numberingTiered: numberingTiered || null }),
  })
}

function placeBelow(figure: TopicFigure): Point {
  // The point is meant as the centre of the new node. With a branch bottom of 200 and a node 40
  // high, y is 200 + 5 + 20 = 225, so a new node of the same height starts at 205, just past the
  // gap.
  const node = absoluteBoundsOfTopicNode(figure)
  return { x: centerOf(node).x, y: bottomOf(absoluteBranchBoundsOf(figure)) + FLOATING_SIBLING_GAP + node.height / 2 }
}

/** Null where the sheet, or the zone, takes no new floating topic. */
function floatingTopicInserter(zoneId: string | null, { sheetFigure, lockedObjects, $T }: Options) {
  if (!canHaveFloatingTopics(sheetFigure) || (zoneId && isZoneContentLocked(zoneId, lockedObjects))) return null
  return (before: SheetView, location: Point): Insertion => {
    const { sheet, newTopicId } = addFloatingTopicAt(before, sheetPositionOf(location, sheetFigure), $T)
    // The zone takes its items by id, so the topic must be on the sheet first. It has no figure
    // yet, so addTopicsToZone gives it no structure class.
    return { sheet: zoneId ? addTopicsToZone(sheet, zoneId, [newTopicId], sheetFigure) : sheet, newTopicId }
  }
}

import { unique } from '../../basics/lists'
import type { SheetView } from '../../document/views/sheetView'
import { TopicType } from '../../document/vocabulary/topicType'
import { plainTextOf } from '../../toolkit/text/textSpan'
import type { ExecutorFactory } from '../context/executor'
import { isTopicLocked } from '../context/lockedObjects'
import { plainTopicsOf } from '../context/selections'
import { topicOf, topicsOf, updateTopics } from '../context/sheetChanges'
import { interrupted } from '../titles/inPlaceEditing'

/** Numbers all siblings like the first numbered one among the selected; if there is none, none of them. */
export const makeExecutorForApplyingNumberingAttributesToSiblings: ExecutorFactory = (context, options) => {
  const targets = new Set(attachedTopicIdsOf(plainTopicsOf(context.selection) ?? [], context.sheet))
  if (targets.size === 0) return null
  return () => {
    const before = interrupted(context, options)
    const parentIds = unique(topicsOf(before.sheet, targets).map(({ parentTopic }) => parentTopic!.id))
    const sheet = topicsOf(before.sheet, parentIds).reduce((latest, { children }) => {
      const source = children.find(({ id, numberingPattern }) => targets.has(id) && numberingPattern)
      const unlocked = children.map(({ id }) => id).filter(id => !isTopicLocked(id, options.lockedObjects))
      const numbering = { pattern: source?.numberingPattern ?? null, tiered: source?.numberingTiered ?? null }
      return setNumberingAttributesOfTopics(unlocked, latest, numbering)
    }, before.sheet)
    return { ...before, sheet }
  }
}

export const makeExecutorForClearingTopicsNumbering: ExecutorFactory = context => {
  const topics = plainTopicsOf(context.selection)
  return topics && (() => ({ ...context, sheet: clearTopicsNumbering(topics, context.sheet) }))
}

/** What the host's outline makes of a typed "1. ": a new count begins at the topic, and the title loses the number. */
export const makeExecutorForNumberingWithTitle: ExecutorFactory<{
  readonly id: string
  readonly pattern: string
  readonly title: string
}> =
  context =>
  ({ id, pattern, title }) => ({
    ...context,
    sheet: updateTopics(context.sheet, [id], ({ attributedTitle }) => ({
      title,
      // Beside an empty title, the runs of the former one would show.
      ...(plainTextOf(attributedTitle) !== title && { attributedTitle: null }),
      titleUnedited: null,
      numberingPattern: pattern,
      numberingFixedIndex: 0,
    })),
  })

export function clearTopicsNumbering(topicIds: readonly string[], sheet: SheetView): SheetView {
  return updateTopics(sheet, topicIds, { numberingPattern: null, numberingTiered: null, numberingFixedIndex: null })
}

/** What isn't given stays; null clears. */
export interface NumberingChange {
  readonly pattern?: string | null
  readonly tiered?: boolean | null
  /** The count begins anew at the topic. */
  readonly startsHere?: boolean | null
}

/** Only attached topics are numbered. */
export function setNumberingAttributesOfTopics(
  topicIds: readonly string[],
  sheet: SheetView,
  { pattern, tiered, startsHere }: NumberingChange,
): SheetView {
  return updateTopics(sheet, attachedTopicIdsOf(topicIds, sheet), {
    ...(pattern !== undefined && { numberingPattern: pattern }),
    ...(tiered !== undefined && { numberingTiered: tiered }),
    ...(startsHere !== undefined && { numberingFixedIndex: startsHere ? 0 : null }),
  })
}

export function attachedTopicIdsOf(topicIds: readonly string[], sheet: SheetView): readonly string[] {
  return topicIds.filter(id => topicOf(sheet, id)?.topicType === TopicType.Attached)
}

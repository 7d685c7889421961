/*
 * Cuts the selection by pairing a way of copying with the matching way of removing. Both halves
 * are made from one context before either runs, and a pair answers null unless both can be had, so
 * the clipboard isn't touched for something that has to stay. Selected topics are narrowed down
 * before they are paired. Title text is the exception: the payload deletes it, and the context
 * comes back unchanged.
 */
import { makeExecutorForRemovingSelectedImages } from '../../../editing/content/images'
import { type ExecutorFactory, firstExecutableMutationFactoryFrom } from '../../../editing/context/executor'
import { plainTopicsOf } from '../../../editing/context/selections'
import { topicsOf } from '../../../editing/context/sheetChanges'
import { makeExecutorForDeletingSelectedZones } from '../../../editing/elements/zones'
import { makeExecutorForDeletingSelectedTopics } from '../../../editing/topics/deletion'
import { hasAncestorAmong } from '../../../toolkit/vocabulary/topicTraversal'
import {
  makeExecutorForCopyingCalloutOrSummaryTopic,
  makeExecutorForCopyingSelectedImages,
  makeExecutorForCopyingSelectedTopics,
  makeExecutorForCopyingSelectedZones,
} from './copying'
import { makeExecutorForCopyingTitleText } from './copyingText'
import type { CopyExecutorFactory } from './copyPayload'

/** Only the outermost of the selected topics count: with its whole branch each of them goes, and so is copied. */
const makeExecutorForCuttingSelectedTopics: CopyExecutorFactory = (context, options) => {
  const selected = new Set(plainTopicsOf(context.selection))
  if (selected.size === 0 || !options.sheetFigure) return null
  // Ancestors are looked up in the whole selection, so the order of the topics doesn't matter:
  // with a topic, its child and its grandchild selected, only the first is left.
  const topics = topicsOf(context.sheet, selected)
    .filter(topic => !hasAncestorAmong(topic, selected))
    .map(({ id }) => id)
  const cut = copyingAndRemoving(makeExecutorForCopyingSelectedTopics, makeExecutorForDeletingSelectedTopics)
  // The narrowed selection goes into a new context that both halves get, so that what is copied
  // and what is deleted can't differ.
  return cut({ ...context, selection: { kind: 'topics', topics } }, options)
}

/** The session hears of the shorter text from the text input, as of any key. */
const makeExecutorForCuttingTitleText: CopyExecutorFactory = (context, options) => {
  const copy = makeExecutorForCopyingTitleText(context, options)
  if (!copy) return null
  return payload => {
    copy(payload)
    payload.deleteText?.()
    return context
  }
}

/** What can't be removed, such as the central topic, isn't copied either. */
export const makeExecutorForCuttingSelectedObjects: CopyExecutorFactory = firstExecutableMutationFactoryFrom([
  copyingAndRemoving(makeExecutorForCopyingCalloutOrSummaryTopic, makeExecutorForDeletingSelectedTopics),
  copyingAndRemoving(makeExecutorForCopyingSelectedImages, makeExecutorForRemovingSelectedImages),
  copyingAndRemoving(makeExecutorForCopyingSelectedZones, makeExecutorForDeletingSelectedZones),
  makeExecutorForCuttingSelectedTopics,
  makeExecutorForCuttingTitleText,
])

/**
 * This has to stay a function declaration: the list above calls it while the module loads, and a
 * `const` would not be initialized by then.
 */
function copyingAndRemoving(
  makeCopy: CopyExecutorFactory,
  makeRemoval: ExecutorFactory<void, object>,
): CopyExecutorFactory {
  return (context, options) => {
    const copy = makeCopy(context, options)
    const remove = copy && makeRemoval(context, options)
    if (!copy || !remove) return null
    return payload => {
      copy(payload)
      // The copy runs first and its answer is dropped; the context after the removal is the
      // result.
      return remove()
    }
  }
}

/*
 * Provides the commands that add topics for files and recordings and that take such contents off
 * again. Each factory first looks at the selection and answers null if the command does not apply;
 * otherwise it returns what carries the command out. The two insertions share `insertingChildren`
 * and differ in the topics they build. An insertion interrupts editing in place, whereas the
 * removals are not offered during an edit session.
 */
import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { audioNotesAttributesFromExtension } from '../../toolkit/vocabulary/topicContent/extensionContents'
import { attachmentLinkFor, isAttachmentLink } from '../../toolkit/vocabulary/topicContent/links'
import type { ExecutorFactory } from '../context/executor'
import { plainTopicsOf, selectionOfTopics } from '../context/selections'
import { topicOf, updateTopics, updateTopicsExtension } from '../context/sheetChanges'
import { changingSheet, interrupted } from '../titles/inPlaceEditing'
import { addChildTopics } from '../topics/insertedTopics'

// Files and recordings lie among the document's resources, and each gets a topic of its own.

export interface AttachedFile {
  readonly fileName: string
  readonly resourcePath: string
}
export interface AudioNote {
  readonly title: string
  readonly resourcePath: string
}

/**
 * The file becomes the topic's own link. No files, or an empty list, leads to no topics, and
 * nothing is inserted.
 */
export const makeExecutorForInsertingAttachmentTopics = insertingChildren<{ readonly files?: readonly AttachedFile[] }>(
  (sheet, { files }) =>
    (files ?? []).map(({ fileName, resourcePath }) =>
      sheet.Topic().attrs({ title: fileName, href: attachmentLinkFor(resourcePath) }),
    ),
)

/**
 * Unlike a file, a recording goes into the audio notes extension, which leaves the topic's `href`
 * free.
 */
export const makeExecutorForInsertingAudioNoteTopic = insertingChildren<AudioNote>((sheet, { title, resourcePath }) => [
  sheet
    .Topic()
    .attrs({ title })
    .extensionBy(ExtensionProviders.AudioNotes, { resources: [attachmentLinkFor(resourcePath)] }),
])

/** The topics stay, and so do their other links. */
export const makeExecutorForRemovingAttachmentLinks: ExecutorFactory = (context, options) => {
  // Keeps just the topics whose link is an attachment, so in a mixed selection a link to something
  // else is not cleared.
  const ids = plainTopicsOf(context.selection)?.filter(id => isAttachmentLink(topicOf(context.sheet, id)?.href))
  if (context.editSession || !ids?.length) return null
  return changingSheet(context, options, sheet => updateTopics(sheet, ids, { href: null }))
}

export const makeExecutorForRemovingAudioNotes: ExecutorFactory = (context, options) => {
  const ids = plainTopicsOf(context.selection)
  // One topic with a recording is enough. The update then goes to all selected topics, and answers
  // null for the extension in each.
  if (context.editSession || !ids?.some(id => audioNotesFromTopic(topicOf(context.sheet, id)))) return null
  return changingSheet(context, options, sheet =>
    updateTopicsExtension(sheet, ids, ExtensionProviders.AudioNotes, () => null),
  )
}

/**
 * The extension has no say in the title: it is taken from the topic. Null if there is no topic or
 * no recording.
 */
export function audioNotesFromTopic(topic: TopicView | null): AudioNote | null {
  const recording = audioNotesAttributesFromExtension(topic?.extensionBy(ExtensionProviders.AudioNotes))
  return recording && { ...recording, title: topic?.title ?? '' }
}

/** Adds topics below the one selected topic, and selects them. */
function insertingChildren<Payload>(
  topicsFor: (sheet: SheetView, payload: Payload) => readonly TopicBuilder[],
): ExecutorFactory<Payload> {
  return (context, options) => {
    const { sheetFigure } = options
    const [parentId, ...others] = plainTopicsOf(context.selection) ?? []
    if (parentId === undefined || others.length > 0) return null
    // Without a sheet figure this question is skipped. With one, a parent that has no figure in it
    // is refused, just like one that cannot have children.
    if (sheetFigure && !sheetFigure.topicFigureByTopicId.get(parentId)?.viewAttributes.canHaveChildrenTopics)
      return null
    return payload => {
      // The parent is looked up in the sheet after the interruption and not in the earlier one, so
      // that the children are added to the current state.
      const before = interrupted(context, options)
      const parent = topicOf(before.sheet, parentId)
      const topics = topicsFor(before.sheet, payload)
      // Returns `before` and not the context, so the interruption holds even when nothing is
      // added.
      if (!parent || topics.length === 0) return before
      // The builders have their ids already, so the selection can name the topics before they are
      // in the sheet.
      const selection = selectionOfTopics(topics.map(({ id }) => id))
      return { ...before, sheet: addChildTopics(parent, topics, sheetFigure), selection, pointerTarget: null }
    }
  }
}

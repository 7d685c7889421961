/*
 * Turns the host's editing messages into changes of the sheet. Most handlers unpack the payload,
 * put the fields that the edit can't do without through `requireValue`, and give an executor
 * factory to `execWithPayload` or `execActionFrom` to run. The arguments are worked out before the
 * run begins, so a missing field stops the command with the sheet untouched. Selecting a topic and
 * cancelling a relationship go other ways, through `selectTopicForHost` and the edit session
 * itself.
 */
import { requireValue } from '../../basics/existence'
import {
  makeExecutorForInsertingAttachmentTopics,
  makeExecutorForInsertingAudioNoteTopic,
  makeExecutorForRemovingAttachmentLinks,
  makeExecutorForRemovingAudioNotes,
} from '../../editing/content/attachments'
import { makeExecutorForSettingImageSource } from '../../editing/content/images'
import {
  makeExecutorForAddingMarkerToTopics,
  makeExecutorForRemovingMarkerFromTopics,
} from '../../editing/content/markers'
import {
  makeExecutorForExtendingTopicSelectionByDirection,
  makeExecutorForNavigatingBetweenTopics,
} from '../../editing/selection/navigation'
import { makeExecutorForApplyingTopicStyleClass } from '../../editing/styles/quickStyles'
import { makeExecutorForMovingTopic } from '../../editing/topics/movingByCommand'
import { makeExecutorForNumberingWithTitle } from '../../editing/topics/numbering'
import { isSameMarkerGroup } from '../../themes/pictures/markers'
import { execAction } from '../actions/actionTable'
import { execActionFrom, execWithPayload } from '../actions/runOperations'
import { selectTopicForHost } from '../actions/selectTopic'
import { requireEditor } from '../pageState'
import type { CommandHandlers } from './commandTable'

/** What the host's menus do to the shown sheet. A command that lacks a value fails before it changes anything. */
export const editCommands = {
  CancelRelationshipCreation() {
    const { $editSession } = requireEditor().getCurrentSheetState()
    // A cancel that comes late must leave an edit session of another kind running.
    if ($editSession.value?.kind === 'relationship-creation') $editSession.next(null)
  },
  DeleteTopicNodeOnly(request) {
    execAction('DeleteTopicNodeOnly')
    // Selects only after the deletion; without an id the selection stays as the deletion left it.
    if (request?.nextTopicId) selectTopicForHost(request.nextTopicId)
  },
  // The fields are named one by one, so anything else in the payload stays out of the executor's
  // options.
  MoveTopic: ({ src, dest, toFloating, after, before }) =>
    execWithPayload(makeExecutorForMovingTopic, undefined, { src, dest, toFloating, after, before }),
  CreateTopicsNumberingWithTitle: ({ id, pattern, title }) =>
    execWithPayload(makeExecutorForNumberingWithTitle, {
      id,
      pattern: requireValue(pattern),
      title: requireValue(title),
    }),
  ChangeQuickStyle: ({ styleClass }) =>
    execWithPayload(makeExecutorForApplyingTopicStyleClass, undefined, { styleClass: requireValue(styleClass) }),

  SelectTopic: ({ id }) => selectTopicForHost(requireValue(id)),
  Navigate: ({ direction }) => execWithPayload(makeExecutorForNavigatingBetweenTopics, undefined, { direction }),
  MultiSelectingTopicsByDirection: ({ direction }) =>
    execWithPayload(makeExecutorForExtendingTopicSelectionByDirection, undefined, { direction }),

  // Unlike the marker commands this one lets a missing `value` through to the executor.
  ChangeImage: ({ value }) => execWithPayload(makeExecutorForSettingImageSource, { imageSource: value }),
  // `isSameMarkerGroup` is handed over as a function, for the executor to call when it decides
  // whether a marker gives way.
  AddMarker: ({ markerId }) =>
    execWithPayload(
      makeExecutorForAddingMarkerToTopics,
      { markerId: requireValue(markerId) },
      { shouldReplaceMarker: isSameMarkerGroup },
    ),
  RemoveMarker: ({ markerId }) =>
    execWithPayload(makeExecutorForRemovingMarkerFromTopics, { markerId: requireValue(markerId) }),
  // One file without a `resourcePath` fails the whole command: of three files with the second
  // incomplete, none is inserted. Without `files` the executor gets undefined.
  ChangeAttachment: ({ files }) =>
    execWithPayload(makeExecutorForInsertingAttachmentTopics, {
      files: files?.map(({ fileName, resourcePath }) => ({ fileName, resourcePath: requireValue(resourcePath) })),
    }),
  RemoveAttachment: () => execActionFrom(makeExecutorForRemovingAttachmentLinks),
  AddAudioNote: ({ title, resourcePath }) =>
    execWithPayload(makeExecutorForInsertingAudioNoteTopic, { title, resourcePath: requireValue(resourcePath) }),
  RemoveAudioNote: () => execActionFrom(makeExecutorForRemovingAudioNotes),
} satisfies Partial<CommandHandlers>

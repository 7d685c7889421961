import { makeExecutorForResettingImageSize } from '../../editing/content/images'
import { makeExecutorForRemovingTopicsTask } from '../../editing/content/tasks'
import {
  makeExecutorForAddingTopicsTodo,
  makeExecutorForCancelingTopicsTodo,
  makeExecutorForCheckingTopicsTodo,
  makeExecutorForRemovingTopicsTodo,
  makeExecutorForUncheckingTopicsTodo,
} from '../../editing/content/todos'
import { firstNonNullFrom } from '../../editing/context/executor'
import { makeExecutorForDeletingSelectedObjects } from '../../editing/deleteSelection'
import { makeExecutorForInsertingBoundaries } from '../../editing/elements/boundaries'
import {
  makeExecutorForInsertingRelationship,
  makeExecutorForResettingRelationshipPointPositions,
} from '../../editing/elements/relationships'
import { makeExecutorForInsertingSummaries } from '../../editing/elements/summaries'
import {
  makeExecutorForDeselectingAllTopics,
  makeExecutorForSelectingAllTopics,
} from '../../editing/selection/settingSelection'
import { makeExecutorForResettingStyle } from '../../editing/styles/resettingStyle'
import {
  makeExecutorForUpdatingStyle,
  makeExecutorForUpdatingStyleToSameLevel,
} from '../../editing/styles/updatingStyle'
import {
  makeExecutorForFinishingInPlaceEditing,
  makeExecutorForStartingInPlaceEditingForPrimarilySelectedObjectReveal,
} from '../../editing/titles/inPlaceEditing'
import { makeExecutorForDeletingTopicNodeOnly } from '../../editing/topics/deletion'
import { makeExecutorForDuplicatingSelectedTopics } from '../../editing/topics/duplication'
import {
  makeExecutorForFolding,
  makeExecutorForTogglingTopicBranchState,
  makeExecutorForUnfolding,
} from '../../editing/topics/folding'
import {
  makeExecutorForInsertingSiblingTopicAfter,
  makeExecutorForInsertingSiblingTopicBefore,
  makeExecutorForInsertingSubtopic,
} from '../../editing/topics/insertion'
import {
  makeExecutorForApplyingNumberingAttributesToSiblings,
  makeExecutorForClearingTopicsNumbering,
} from '../../editing/topics/numbering'
import { makeExecutorForSettingTopicWidthFitToContent } from '../../editing/topics/topicWidth'
import { makeCrumbExecutorForCopyingStyle, makeCrumbExecutorForPastingStyle } from '../clipboard/copiedStyle'
import { makeCrumbExecutorForCopying, makeCrumbExecutorForCutting } from '../clipboard/pageClipboard'
import { makeCrumbExecutorForPasting, makeExecutorForDroppingAwaitedPaste } from '../clipboard/pasteAction'
import type { CommandName } from '../commands/commandTable'
import { requireEditor } from '../pageState'
import { makeExecutorForOpenAttachment, makeExecutorForPreviewImage } from '../panels/topicContent/attachments'
import { makeExecutorForPlayWebVideo } from '../panels/topicContent/hyperlinkPanel'
import { type Action, execActionFrom } from './runOperations'
import { endEditSession } from './selectTopic'

// The commands that need nothing but the state of the sheet, by the names that the host knows them by.

/**
 * While one of these doesn't apply, the host is told so and greys out its menu entry. It is told in this order: a new one
 * goes last.
 */
export const ActionsMayDisabled = {
  AddBoundary: makeExecutorForInsertingBoundaries,
  AddRelationship: makeExecutorForInsertingRelationship,
  AddSubTopic: makeExecutorForInsertingSubtopic,
  AddSummary: makeExecutorForInsertingSummaries,
  AddTopicAfter: makeExecutorForInsertingSiblingTopicAfter,
  Copy: makeCrumbExecutorForCopying,
  Cut: makeCrumbExecutorForCutting,
  Paste: makeCrumbExecutorForPasting,
  Duplicate: makeExecutorForDuplicatingSelectedTopics,
  Delete: makeExecutorForDeletingSelectedObjects,
  DeleteTopicNodeOnly: makeExecutorForDeletingTopicNodeOnly,
  ToggleFold: makeExecutorForTogglingTopicBranchState,
  Fold: makeExecutorForFolding,
  Unfold: makeExecutorForUnfolding,
  StartEditingTitle: makeExecutorForStartingInPlaceEditingForPrimarilySelectedObjectReveal,
  Undo: firstNonNullFrom([makeExecutorForDroppingAwaitedPaste, historyAction('makeUndoHandler')]),
  Redo: historyAction('makeRedoHandler'),
  PreviewImage: makeExecutorForPreviewImage,
  UpdateStyle: makeExecutorForUpdatingStyle,
  ResetStyle: makeExecutorForResettingStyle,
  UpdateStyleToSameLevel: makeExecutorForUpdatingStyleToSameLevel,
  PlayWebVideo: makeExecutorForPlayWebVideo,
  OpenAttachment: makeExecutorForOpenAttachment,
  ResetImageSize: makeExecutorForResettingImageSize,
  CopyStyle: makeCrumbExecutorForCopyingStyle,
  PasteStyle: makeCrumbExecutorForPastingStyle,
  SelectAll: (value, options) =>
    !value.selection || value.selection.kind === 'topics' ? makeExecutorForSelectingAllTopics(value, options) : null,
  DeselectAll: makeExecutorForDeselectingAllTopics,
  ResetRelationship: makeExecutorForResettingRelationshipPointPositions,
  ResetTopicWidth: makeExecutorForSettingTopicWidthFitToContent,
  AddTopicsTask: makeExecutorForAddingTopicsTodo,
  CancelTopicsTask: makeExecutorForCancelingTopicsTodo,
  CheckTopicsTask: makeExecutorForCheckingTopicsTodo,
  RemoveTopicsTask: makeExecutorForRemovingTopicsTodo,
  UncheckTopicsTask: makeExecutorForUncheckingTopicsTodo,
} satisfies Readonly<Record<string, Action>>

/** With those of which the host is not told. For the topic before, it goes by `AddTopicAfter`. */
export const Actions = {
  ...ActionsMayDisabled,
  AddTopicBefore: makeExecutorForInsertingSiblingTopicBefore,
  FinishEditingTitle: makeExecutorForFinishingInPlaceEditing,
  RemoveTaskInfo: makeExecutorForRemovingTopicsTask,
  ClearTopicsNumbering: makeExecutorForClearingTopicsNumbering,
  ApplyNumberingAttributesToSiblings: makeExecutorForApplyingNumberingAttributesToSiblings,
} satisfies Readonly<Record<string, Action>>

export type ActionName = keyof typeof Actions

/** What was typed into an open title is the latest step: the title is committed before a step is taken back or repeated. */
function historyAction(name: 'makeUndoHandler' | 'makeRedoHandler'): Action {
  return ({ editSession }) => {
    const handler = requireEditor()[name]()
    if (editSession?.kind !== 'text-edit') return handler
    if (!handler && !(name === 'makeUndoHandler' && editSession.edited)) return null
    return () => {
      endEditSession()
      requireEditor()[name]()?.()
    }
  }
}

/** Runs the action on the shown sheet. */
export function execAction(name: ActionName): void {
  if (!execActionFrom(Actions[name])) console.info(`No executor found for ${name}`)
}

// The host has no commands for these two.
const { ToggleFold: _toggleFold, RemoveTaskInfo: _removeTaskInfo, ...actionsOfHost } = Actions
const namesForHost = Object.keys(actionsOfHost) as (keyof typeof actionsOfHost)[] satisfies CommandName[]

/** Each action as the host's command of its name. A command that does more has a handler of its own beside these. */
export const actionCommands = Object.fromEntries(namesForHost.map(name => [name, () => execAction(name)])) as Record<
  (typeof namesForHost)[number],
  () => void
>

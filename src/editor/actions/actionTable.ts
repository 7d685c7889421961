import { makeExecutorForResettingImageSize } from '../../editing/content/images'
import { makeExecutorForRemovingTopicsTask } from '../../editing/content/tasks'
import {
  makeExecutorForAddingTopicsTodo,
  makeExecutorForCancelingTopicsTodo,
  makeExecutorForCheckingTopicsTodo,
  makeExecutorForRemovingTopicsTodo,
  makeExecutorForUncheckingTopicsTodo,
} from '../../editing/content/todos'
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
import { makeExecutorForPreviewImage } from '../clipboard/imagePreview'
import { makeCrumbExecutorForCopying, makeCrumbExecutorForCutting } from '../clipboard/pageClipboard'
import { makeCrumbExecutorForPasting } from '../clipboard/pasteAction'
import { requireEditor } from '../pageState'
import { makeExecutorForOpenAttachment } from '../panels/topicContent/attachments'
import { makeExecutorForPlayWebVideo } from '../panels/topicContent/hyperlinkPanel'
import { type Action, execActionFrom } from './runOperations'

/** The commands that need nothing but the state of the sheet, by the names that the host knows them by. */
export const actions = {
  AddBoundary: makeExecutorForInsertingBoundaries,
  AddRelationship: makeExecutorForInsertingRelationship,
  AddSubTopic: makeExecutorForInsertingSubtopic,
  AddSummary: makeExecutorForInsertingSummaries,
  AddTopicAfter: makeExecutorForInsertingSiblingTopicAfter,
  AddTopicBefore: makeExecutorForInsertingSiblingTopicBefore,
  Copy: makeCrumbExecutorForCopying,
  Cut: makeCrumbExecutorForCutting,
  Paste: makeCrumbExecutorForPasting,
  Duplicate: makeExecutorForDuplicatingSelectedTopics,
  Delete: makeExecutorForDeletingSelectedObjects,
  DeleteTopicNodeOnly: makeExecutorForDeletingTopicNodeOnly,
  Fold: makeExecutorForFolding,
  Unfold: makeExecutorForUnfolding,
  ToggleFold: makeExecutorForTogglingTopicBranchState,
  StartEditingTitle: makeExecutorForStartingInPlaceEditingForPrimarilySelectedObjectReveal,
  FinishEditingTitle: makeExecutorForFinishingInPlaceEditing,
  Undo: () => requireEditor().makeUndoHandler(),
  Redo: () => requireEditor().makeRedoHandler(),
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
  AddTopicsTask: makeExecutorForAddingTopicsTodo,
  RemoveTopicsTask: makeExecutorForRemovingTopicsTodo,
  RemoveTaskInfo: makeExecutorForRemovingTopicsTask,
  CheckTopicsTask: makeExecutorForCheckingTopicsTodo,
  UncheckTopicsTask: makeExecutorForUncheckingTopicsTodo,
  CancelTopicsTask: makeExecutorForCancelingTopicsTodo,
  ClearTopicsNumbering: makeExecutorForClearingTopicsNumbering,
  ResetRelationship: makeExecutorForResettingRelationshipPointPositions,
  ResetTopicWidth: makeExecutorForSettingTopicWidthFitToContent,
  ApplyNumberingAttributesToSiblings: makeExecutorForApplyingNumberingAttributesToSiblings,
} satisfies Readonly<Record<string, Action>>

export type ActionName = keyof typeof actions

/** Runs the action on the shown sheet. */
export function execAction(name: ActionName): void {
  if (!execActionFrom(actions[name])) console.info(`No executor found for ${name}`)
}

/** The handlers of commands that do nothing but run the actions of their names. */
export function commandsRunning<Name extends ActionName>(...names: readonly Name[]): Record<Name, () => void> {
  return Object.fromEntries(names.map(name => [name, () => execAction(name)])) as Record<Name, () => void>
}

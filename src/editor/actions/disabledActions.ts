import { $editable } from '../pageState'
import type { SheetStateValue } from '../sheets/sheetState'
import { actions } from './actionTable'
import { type MenuTest, menuTests } from './menuTests'
import { executorOptionsFor } from './runOperations'

/** The actions of which the host is told when they are disabled, in the order in which it is told. */
const ActionsMayDisabled = [
  'AddBoundary',
  'AddRelationship',
  'AddSubTopic',
  'AddSummary',
  'AddTopicAfter',
  'Copy',
  'Cut',
  'Paste',
  'Duplicate',
  'Delete',
  'DeleteTopicNodeOnly',
  'ToggleFold',
  'Fold',
  'Unfold',
  'StartEditingTitle',
  'Undo',
  'Redo',
  'PreviewImage',
  'UpdateStyle',
  'ResetStyle',
  'UpdateStyleToSameLevel',
  'PlayWebVideo',
  'OpenAttachment',
  'ResetImageSize',
  'CopyStyle',
  'PasteStyle',
  'SelectAll',
  'DeselectAll',
  'ResetRelationship',
  'ResetTopicWidth',
  'AddTopicsTask',
  'CancelTopicsTask',
  'CheckTopicsTask',
  'RemoveTopicsTask',
  'UncheckTopicsTask',
] as const

/** The names of the actions and menu entries that don't apply now; all of them while the map can only be read. */
export function computeDisabledActions(value: SheetStateValue): readonly string[] {
  const isEditable = $editable.value
  const options = executorOptionsFor(value)
  const tests = Object.entries<MenuTest>(menuTests)
  return [
    ...ActionsMayDisabled.filter(name => !(isEditable && actions[name](value, options))),
    ...tests.filter(([, isAvailable]) => !(isEditable && isAvailable(value))).map(([name]) => name),
  ]
}

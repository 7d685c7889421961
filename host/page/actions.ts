import type { CommandName } from '../../src/editor/commands/commandTable'
import type { Host } from './host'
import { isReadOnly } from './input/modes'
import { selectedTopicIds } from './selection'
import { button, place } from './shell/elements'
import { greyOutItems, type MenuItem } from './shell/menus'
import { say } from './shell/messages'

/** The commands without a payload: what a menu calls each, and the keys that run it. */
const actions = {
  Undo: ['Undo', 'Ctrl+Z'],
  Redo: ['Redo', 'Ctrl+Y'],
  Cut: ['Cut', 'Ctrl+X'],
  Copy: ['Copy', 'Ctrl+C'],
  Duplicate: ['Duplicate', 'Ctrl+D'],
  Delete: ['Delete', 'Del'],
  DeleteTopicNodeOnly: ['Delete, keep subtopics'],
  StartEditingTitle: ['Edit title', 'F2'],
  SelectAll: ['Select all', 'Ctrl+A'],
  DeselectAll: ['Select nothing'],
  Fold: ['Fold'],
  Unfold: ['Unfold'],
  CopyStyle: ['Copy style'],
  PasteStyle: ['Paste style'],
  ResetStyle: ['Reset style'],
  UpdateStyle: ['Use style for its kind'],
  UpdateStyleToSameLevel: ['Use style for its level'],
  ResetTopicWidth: ['Reset width'],
  ResetImageSize: ['Reset picture size'],
  ResetRelationship: ['Reset relationship'],
  ClearTopicsNumbering: ['Clear numbering'],
  ApplyNumberingAttributesToSiblings: ['Number siblings alike'],
  AddSubTopic: ['Subtopic', 'Tab'],
  AddTopicAfter: ['Topic after', 'Enter'],
  AddTopicBefore: ['Topic before', 'Shift+Enter'],
  InsertFloatingTopic: ['Floating topic'],
  AddRelationship: ['Relationship'],
  AddBoundary: ['Boundary'],
  AddSummary: ['Summary'],
  AddTopicsTask: ['To-do'],
  CheckTopicsTask: ['Tick to-do'],
  UncheckTopicsTask: ['Untick to-do'],
  CancelTopicsTask: ['Cross out to-do'],
  RemoveTopicsTask: ['Remove to-do'],
} as const satisfies Partial<Record<CommandName, readonly [label: string, keys?: string]>>

export type ActionName = keyof typeof actions

/** A menu's item for a command, greyed while the page calls it disabled. */
export function actionItem(host: Host, name: ActionName): MenuItem {
  const { editor } = host
  const [label, keys] = actions[name]
  // The page reports the one for both.
  const reportedName = name === 'AddTopicBefore' ? 'AddTopicAfter' : name
  return {
    label,
    ...(keys && { keys }),
    run() {
      // The page adds one only where nothing is selected.
      if (name === 'InsertFloatingTopic') editor.send('DeselectAll')
      editor.sendAny(name)
    },
    isEnabled: () =>
      !isReadOnly(host) && !editor.last('UpdateDisabledActions')?.some(disabled => disabled === reportedName),
  }
}

/** Fills the menus Edit and Insert, and puts undo and redo into the bar. `paste` is the item that reads the clipboard. */
export function offerActions(host: Host, paste: readonly MenuItem[]): void {
  const { menus, editor } = host
  const items = (...names: readonly ActionName[]) => names.map(name => actionItem(host, name))
  menus.Edit.add(...items('Cut', 'Copy'), ...paste, ...items('Duplicate', 'Delete', 'DeleteTopicNodeOnly'))
  menus.Edit.add(...items('StartEditingTitle', 'Fold', 'Unfold', 'SelectAll', 'DeselectAll'))
  menus.Edit.add(...items('CopyStyle', 'PasteStyle', 'UpdateStyle', 'UpdateStyleToSameLevel', 'ResetStyle'))
  menus.Edit.add(...items('ResetTopicWidth', 'ResetImageSize', 'ResetRelationship'))
  menus.Edit.add(...items('ApplyNumberingAttributesToSiblings', 'ClearTopicsNumbering'))
  menus.Edit.add(...items('CheckTopicsTask', 'UncheckTopicsTask', 'CancelTopicsTask', 'RemoveTopicsTask'))
  menus.Insert.add(...items('AddSubTopic', 'AddTopicAfter', 'AddTopicBefore', 'InsertFloatingTopic'))
  menus.Insert.add(...items('AddRelationship', 'AddBoundary', 'AddSummary', 'AddTopicsTask'))

  for (const { label, keys = '', run, isEnabled } of items('Undo', 'Redo')) {
    const tool = button(label, run, { title: keys })
    place('tools').append(tool)
    editor.on('UpdateDisabledActions', () => {
      tool.disabled = !isEnabled?.()
    })
  }
  editor.on('UpdateDisabledActions', greyOutItems)
}

/** Tells that a change has taken something else along, and offers to take it back. */
export const sayReplaced = ({ editor }: Host, text: string): void =>
  say(text, { label: 'Undo', run: () => editor.send('Undo') })

export const hasSelectedTopics = ({ editor }: Host): boolean => selectedTopicIds(editor).length > 0

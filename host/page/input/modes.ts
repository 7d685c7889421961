import type { Host } from '../host'
import { say } from '../shell/messages'
import { allowEditingInPanels } from '../shell/sidePanel'
import { followTitleEditing } from './titleEditing'

/** The switches for what gestures do, and the hint while a relationship waits for its end. */
export function offerModes({ editor, menus }: Host): void {
  const selectSeveral = switchItem('Select several', enabled => {
    if (enabled) {
      editor.send('FinishEditingTitle')
      // Delete would take along what was selected before, also out of view.
      editor.send('DeselectAll')
    }
    editor.send('ToggleMultiSelect', { enabled })
  })
  const isEditingTitle = followTitleEditing(editor)
  // While it is on, the page loses what is typed into titles. The event also comes just before a title is finished.
  editor.on('StartEditingTitle', () => isEditingTitle() && selectSeveral.isChecked() && selectSeveral.run())
  menus.View.add(
    selectSeveral,
    switchItem('Guidelines', show => editor.send('SetShouldShowGuideline', { show })),
    switchItem('Read-only', readOnly => editor.send('SetNetworkReadOnly', { readOnly })),
  )

  editor.on('SetEditorMode', ({ editable }) => {
    menus.Insert.enable(editable)
    menus.Map.enable(editable)
    allowEditingInPanels(editable)
  })

  let wasCreating = false
  editor.on('UpdateRelationshipCreation', ({ isCreating }) => {
    if (isCreating) say('Tap the other end', { label: 'Cancel', run: () => editor.send('CancelRelationshipCreation') })
    else if (wasCreating) say('')
    wasCreating = isCreating
  })
}

/** The page then refuses a person's gestures, and trusts the app's commands: the app must not send any that edits. */
export const isReadOnly = ({ editor }: Host): boolean => editor.last('SetEditorMode')?.editable === false

export const isSelectingSeveral = ({ editor }: Host): boolean =>
  editor.last('UpdateDisabledActions')?.includes('EnableMultiSelect') ?? false

function switchItem(label: string, onSwitch: (isOn: boolean) => void) {
  let isOn = false
  return {
    label,
    isChecked: () => isOn,
    run() {
      isOn = !isOn
      onSwitch(isOn)
    },
  }
}

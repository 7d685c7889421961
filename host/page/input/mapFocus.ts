import type { Host } from '../host'
import { keepFocus } from '../shell/menus'
import { handInTypedWithoutPress, resumeWork } from './focusBesideMap'
import { followTitleEditing, shownSheetOf, titleInputOf } from './titleEditing'

/**
 * Hands the focus on from the sheet to the input that waits over the selected title: dead keys and input methods need
 * a text before their first key. Not while a finger or a pen is used, which would bring up the soft keyboard.
 */
export function waitForTyping({ editor }: Host): void {
  const isEditingTitle = followTitleEditing(editor)
  let isMouseUsed = matchMedia('(pointer: fine)').matches
  const notePointer = ({ pointerType }: PointerEvent) => {
    isMouseUsed = pointerType === 'mouse'
  }
  window.addEventListener('pointerdown', notePointer, true)
  let isLeaving = false
  const handOn = () => {
    const { activeElement } = editor.frame.contentDocument ?? {}
    const isWaiting = isMouseUsed && !isLeaving && activeElement === shownSheetOf(editor)
    if (isWaiting) titleInputOf(editor)?.focus({ preventScroll: true })
  }
  // A map that can only be read has no such input: who has been in it since, as while co-editing starts, gets it now.
  editor.on('SetEditorMode', () => editor.frame.contentDocument?.hasFocus() && handOn())
  editor.beforeScripts(page => {
    page.addEventListener('pointerdown', notePointer, true)
    /** Shift+Tab goes from the sheet to the bar above the map. The input would keep that key. */
    const leaveMap = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' || !event.shiftKey || isEditingTitle()) return
      event.stopImmediatePropagation()
      isLeaving = true
      shownSheetOf(editor)?.focus({ preventScroll: true })
      isLeaving = false
    }
    page.addEventListener('keydown', leaveMap, true)
    page.addEventListener('focusin', handOn)
    // A sheet that has the focus since a finger's tap doesn't get it anew.
    page.addEventListener('click', handOn)
  })
}

/** A native app's bars never take the keyboard from the text that one is writing, in the map or beside it. */
export function keepKeysWithMap({ editor }: Host): void {
  const isEditingTitle = followTitleEditing(editor)
  // What has had the focus in the map lets go of it once something beside the map gets it, also a title that stays open.
  editor.beforeScripts(page =>
    page.addEventListener('focus', () => {
      if (page.document.activeElement !== page.document.body) return
      const target = isEditingTitle() ? titleInputOf(editor) : shownSheetOf(editor)
      target?.focus({ preventScroll: true })
    }),
  )
  // The map selects at the press, and a field hands in what was typed when it loses the focus, which comes later.
  editor.beforeScripts(page => page.addEventListener('pointerdown', handInTypedWithoutPress, true))
  const isWriting = () =>
    document.activeElement?.closest('input:not([type=checkbox]), select, textarea, dialog, iframe, #gantt')
  let opensTitle = false
  editor.onAny(({ name }) => {
    if (name === 'StartEditingTitle') opensTitle = true
  })
  for (const bar of document.querySelectorAll<HTMLElement>('header, footer, aside')) {
    keepFocus(bar)
    bar.addEventListener('click', () => (opensTitle = false), true)
    // Who presses a bar goes on where he was, or in the title that this has opened.
    bar.addEventListener('click', ({ detail, target }) => {
      // A panel's texts are there to be selected.
      const selection = getSelection()
      const selectsText = selection?.type === 'Range' && selection.containsNode(target as Node, true)
      // A button that was pressed by a key keeps the focus, unless it has gone.
      const isFree = document.activeElement === document.body || (detail > 0 && !isWriting())
      if (opensTitle) editor.frame.focus()
      else if (isFree && !selectsText) resumeWork(null)
    })
    // So does who chooses from a list, or a color, by mouse. The arrow keys walk on through the list.
    let isPressed = false
    bar.addEventListener('pointerdown', () => (isPressed = true), true)
    bar.addEventListener('keydown', () => (isPressed = false), true)
    bar.addEventListener('change', ({ target }) => {
      if (isPressed && (target as Element).matches('select, [type=color]')) resumeWork(null)
    })
  }
}

import type { EditorConnection } from '../connection'
import type { Host } from '../host'
import { tapMap } from './taps'

export function shownSheetOf({ frame }: EditorConnection): HTMLElement | null {
  return frame.contentDocument?.querySelector<HTMLElement>('.sheet.active') ?? null
}

/** Lies over the title that is being edited, and waits over a selected one. */
export function titleInputOf(editor: EditorConnection): HTMLElement | null {
  return shownSheetOf(editor)?.querySelector<HTMLElement>(':scope > [contenteditable]') ?? null
}

/** Answers the function that tells whether a title is being edited. */
export function followTitleEditing(editor: EditorConnection): () => boolean {
  let isEditing = false
  editor.onAny(({ name }) => {
    if (name === 'StartEditingTitle') isEditing = true
    else if (name === 'FinishEditingTitle') isEditing = false
  })
  return () => isEditing
}

/** How the open title looked when `reopenTitle` had opened it: the map has it so. */
let reopenedLook: string | null = null

/** Answers the function that tells whether a title is open that may differ from what the map has. */
export function followTyping(editor: EditorConnection): () => boolean {
  const isEditing = followTitleEditing(editor)
  editor.on('FinishEditingTitle', () => {
    reopenedLook = null
  })
  return () => isEditing() && titleInputOf(editor)?.innerHTML !== reopenedLook
}

/** Once the running edit of a title has ended, opens that title again, with the same letters selected. */
export async function reopenTitle(editor: EditorConnection, isEditingTitle: () => boolean): Promise<void> {
  const input = titleInputOf(editor)
  const selection = input?.ownerDocument.getSelection()
  if (!input || !selection) return
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection
  // The title has a child with a text for each run of a format, and gets new ones.
  const [anchorRun = -1, focusRun = -1] = [anchorNode, focusNode].map(node =>
    [...input.children].findIndex(run => run.contains(node)),
  )
  const place = input.getBoundingClientRect()
  await editor.next('FinishEditingTitle')
  // It may wait for the next key by now, and would not get the focus anew.
  input.blur()
  const hasFocus = new Promise(resolve => input.addEventListener('focus', resolve, { once: true }))
  editor.send('StartEditingTitle')
  // No command opens a name in the legend, but a double tap does.
  const point = { x: place.x + 1, y: place.y + place.height / 2 }
  for (let taps = 0; taps < 2 && !isEditingTitle(); taps++) tapMap(editor, point)
  // The next title that gets the focus would be another one.
  if (!isEditingTitle()) return
  // The command puts the caret at the end.
  await hasFocus
  reopenedLook = input.innerHTML
  const [anchor, focus] = [input.children[anchorRun]?.firstChild, input.children[focusRun]?.firstChild]
  if (anchor && focus) selection.setBaseAndExtent(anchor, anchorOffset, focus, focusOffset)
}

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
  editor.beforeScripts(page => {
    page.addEventListener('pointerdown', notePointer, true)
    let isLeaving = false
    const handOn = () => {
      const isWaiting = isMouseUsed && !isLeaving && page.document.activeElement === shownSheetOf(editor)
      if (isWaiting) titleInputOf(editor)?.focus({ preventScroll: true })
    }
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

/** A native app's bars and panels never take the keyboard from its web view. */
export function keepKeysWithMap({ editor }: Host): void {
  const isEditingTitle = followTitleEditing(editor)
  // A dialog takes the focus from all that lies below it, also from a title that stays open.
  editor.beforeScripts(page =>
    page.addEventListener('focus', () => {
      if (page.document.activeElement !== page.document.body) return
      const target = isEditingTitle() ? titleInputOf(editor) : shownSheetOf(editor)
      target?.focus({ preventScroll: true })
    }),
  )
  // A dialog gives the focus back, but not to a frame that had got it by a press inside.
  const takeOver = ({ target }: Event) => {
    if (target instanceof HTMLElement && target.contains(document.activeElement)) editor.frame.focus()
  }
  document.addEventListener('close', takeOver, true)
  // Nobody can press what lies below a dialog, but an embedded page can take the focus all the same.
  document.addEventListener('focusout', ({ target }) =>
    setTimeout(() => {
      const isInDialog = target instanceof HTMLElement && target.closest('dialog[open]')
      if (!isInDialog || document.activeElement !== editor.frame) return
      // Tells the map of it, which hides a page that does so again and again.
      editor.send('StartContiguousEditing', { type: 'dialog' })
      editor.send('FinishContiguousEditing', { type: 'dialog' })
      target.focus()
    }),
  )
  // The map selects at the press, and a field hands in what was typed when it loses the focus, which comes later.
  editor.beforeScripts(page =>
    page.addEventListener(
      'pointerdown',
      () => {
        // The chart takes what is typed in a cell at a press beside it, and learns of none in another frame.
        document.dispatchEvent(new MouseEvent('mousedown'))
        if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur()
      },
      true,
    ),
  )
  for (const bar of document.querySelectorAll('header, footer, aside')) {
    bar.addEventListener('click', event => {
      // A label hands its click on to its field, and a panel's texts are there to be selected.
      const controls = 'button, [type=checkbox]'
      if (bar.matches('aside') && !(event.target instanceof Element && event.target.closest(controls))) return
      // A button that was pressed by a key keeps the focus, and so do fields to type in and what the click has opened.
      const isByPointer = event instanceof MouseEvent && event.detail > 0
      const fields = 'input:not([type=checkbox]), select, textarea, dialog, iframe'
      if (isByPointer && !document.activeElement?.closest(fields)) editor.frame.focus()
    })
  }
}

/** Tells the page how much of it a soft keyboard covers, and the dialogs where they can be seen. */
export function reportSoftKeyboard({ editor }: Host): void {
  const root = document.documentElement
  let reported = 0
  function report(): void {
    // A page that is zoomed by two fingers has a smaller view too.
    if (visualViewport?.scale !== 1) return
    const { offsetTop, height } = visualViewport
    root.style.setProperty('--hidden-top', `${offsetTop}px`)
    root.style.setProperty('--hidden-bottom', `${Math.max(0, root.clientHeight - offsetTop - height)}px`)
    const covered = editor.frame.getBoundingClientRect().bottom - offsetTop - height
    const bottom = Math.max(0, Math.round(covered * devicePixelRatio))
    if (bottom !== reported) editor.send('OnViewportInsetsChanged', { left: 0, top: 0, right: 0, bottom })
    reported = bottom
  }
  visualViewport?.addEventListener('resize', report)
  visualViewport?.addEventListener('scroll', report)
}

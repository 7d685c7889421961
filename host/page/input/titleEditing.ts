import type { EditorConnection } from '../connection'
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

/** Answers the function that selects the letters that are selected now, once the title has been opened again. */
export function rememberLetters(input: HTMLElement): () => void {
  const selection = input.ownerDocument.getSelection()
  if (!selection) return () => {}
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection
  // The title has a child with a text for each run of a format, and gets new ones.
  const indexOfRun = (node: Node | null) => [...input.children].findIndex(run => run.contains(node))
  const [anchorRun, focusRun] = [indexOfRun(anchorNode), indexOfRun(focusNode)]
  const placeIn = (run: number, offset: number) => {
    const text = input.children[run]?.firstChild
    return text && ([text, Math.min(offset, text.textContent?.length ?? 0)] as const)
  }
  return () => {
    const [anchor, focus] = [placeIn(anchorRun, anchorOffset), placeIn(focusRun, focusOffset)]
    if (anchor && focus) selection.setBaseAndExtent(...anchor, ...focus)
  }
}

/** Once the running edit of a title has ended, opens that title again, with the same letters selected. */
export async function reopenTitle(editor: EditorConnection, isEditingTitle: () => boolean): Promise<void> {
  const input = titleInputOf(editor)
  if (!input) return
  const selectLetters = rememberLetters(input)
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
  selectLetters()
}

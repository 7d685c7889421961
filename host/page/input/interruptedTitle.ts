import type { Host } from '../host'
import { isCharacter } from './keys'
import { isReadOnly, isSelectingSeveral } from './modes'
import { followTitleEditing, rememberLetters, titleInputOf } from './titleEditing'

/**
 * Many a command ends the edit of a title, as when a marker is chosen in the middle of it. The next key that writes goes
 * on there: in a title that is merely selected, it would replace everything. All other keys are the map's.
 */
export function goOnInTitle(host: Host): void {
  const { editor } = host
  const isEditingTitle = followTitleEditing(editor)
  const selected = () => editor.last('UpdateSelectedTopics') ?? { ids: [], titles: [] }
  let interrupted: { readonly id: string; readonly title: string; readonly selectLetters: () => void } | null = null
  const forget = () => {
    interrupted = null
  }

  function remember(): void {
    const input = isEditingTitle() && titleInputOf(editor)
    if (input)
      interrupted = { id: selected().ids.join(), title: input.textContent, selectLetters: rememberLetters(input) }
  }
  editor.beforeCommands(remember)
  editor.on('UpdateSelectedTopics', ({ ids }) => ids.join() !== interrupted?.id && forget())

  function hearKey(event: KeyboardEvent): void {
    // In an open title, the key itself may end the edit.
    if (isEditingTitle() || event.key === 'Escape') forget()
    const isWriting = isCharacter(event) || event.key === 'Backspace'
    if (!interrupted || !isWriting || isReadOnly(host) || isSelectingSeveral(host)) return
    const { title, selectLetters } = interrupted
    // What was written may have been undone since.
    if (beginningOf(title) !== beginningOf(selected().titles.join())) return
    editor.send('StartEditingTitle')
    const input = isEditingTitle() && titleInputOf(editor)
    if (!input) return
    // The title is drawn there before the key lands in it.
    const drawing = new MutationObserver(() => {
      drawing.disconnect()
      selectLetters()
    })
    drawing.observe(input, { childList: true })
  }
  editor.beforeScripts(page => {
    // A file that is dragged over the map ends the edit, too.
    page.addEventListener('dragenter', remember, true)
    page.addEventListener('pointerdown', forget, true)
    page.addEventListener('keydown', hearKey, true)
  })
}

/** The input lacks the end of a very long title. */
const beginningOf = (title: string) => title.slice(0, 9000)

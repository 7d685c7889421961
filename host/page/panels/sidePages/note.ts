import type { HostNotes } from '../../../../src/editor/panels/topicContent/notesPanel'
import type { NoteEvents, NotePage } from '../../../../src/pages/note/notePage'
import type { Host } from '../../host'
import { selectedTopicIds } from '../../selection'
import { askDialog } from '../../shell/dialogs'
import { button, element, row } from '../../shell/elements'
import { guarded } from '../../shell/messages'
import { makePanel, type Panel } from '../../shell/sidePanel'
import { makeSidePage, onOtherTopics } from './sidePage'

const commands = [
  { key: 'bold', name: 'Bold', label: 'B', style: 'font-weight: bold' },
  { key: 'italic', name: 'Italic', label: 'I', style: 'font-style: italic' },
  { key: 'underline', name: 'Underline', label: 'U', style: 'text-decoration: underline' },
  { key: 'numbers', name: 'Numbered list', label: '1.', style: '' },
  { key: 'bullets', name: 'Bulleted list', label: '•', style: '' },
  { key: 'href', name: 'Link', label: 'Link', style: '' },
] as const

/** In milliseconds. */
const stepPause = 3000

/** The note of the selected topic. Every change goes into the map at once. */
export function offerNote(host: Host): Panel {
  const { editor, menus } = host
  const focusText = () => note()?.focus()
  const page = makeSidePage<NoteEvents, { NOTE: NotePage }>(host, 'Note', '/note.html', focusText, { withToken: false })
  const note = () => page.globals().NOTE
  const buttons = new Map<string, HTMLElement>(
    commands.map(({ key, name, label, style }) => [
      key,
      button(label, () => (key === 'href' ? note()?.getHref() : note()?.toggle(key)), {
        ariaLabel: name,
        title: name,
        style: `min-width: 30px; ${style}`,
        // The cursor stays in the note.
        onmousedown: event => event.preventDefault(),
      }),
    ]),
  )
  /** The HTML in the page; null while it holds another topic's note, or none. */
  let shownHTML: string | null = null
  let pause: ReturnType<typeof setTimeout> | undefined
  /** What is written up to a pause is one step to undo: one press must not take away the work of an hour. */
  function startStep(): void {
    editor.send('StartContiguousEditing', { type: 'note' })
    clearTimeout(pause)
    pause = setTimeout(endStep, stepPause)
  }
  const endStep = () => editor.send('FinishContiguousEditing', { type: 'note' })
  /**
   * Until the keyboard goes elsewhere no colleague can select the topic: of two notes that are written to it at once,
   * only one would stay.
   */
  const lockTopic = (hasLock: boolean) => editor.send('SetHasCollaborationLock', { hasLock })
  function endWriting(): void {
    endStep()
    lockTopic(false)
  }
  const askForNote = () => editor.send('ToggleNotes', { isShowing: true })
  const showNoteAnew = () => {
    shownHTML = null
    askForNote()
  }
  /** For the page that hasn't loaded yet. */
  function addToNote(typed: string): void {
    askForNote()
    const { plain, realHTML }: HostNotes = JSON.parse(editor.last('UpdateNotes')?.notes ?? '{}')
    const content = [plain?.content.replace(/\n$/, ''), typed].filter(Boolean).join('\n')
    const lines = typed.split('\n').map(textContent => element('div', { textContent }).outerHTML)
    const html = realHTML?.content && [realHTML.content, ...lines].join('')
    editor.send('ChangeNotes', { plain: { content }, ...(html && { realHTML: { content: html } }) })
  }
  const panel = makePanel(
    'Note',
    guarded(async isShown => {
      if (!isShown) {
        endWriting()
        return editor.send('ToggleNotes', { isShowing: false })
      }
      await page.open(showNoteAnew, addToNote)
    }),
    { focusText },
  )
  panel.content.append(row(...buttons.values()), page.frame)
  page.beforeScripts(framed => framed.addEventListener('blur', endWriting, true))
  menus.Insert.add(panel.menuItem)

  onOtherTopics(host, () => panel.isShown() && showNoteAnew())
  // An undo in the map, or another person, may have changed the note.
  editor.on('UpdateContentJson', () => panel.isShown() && askForNote())
  editor.on('UpdateNotes', ({ notes }) => {
    const html = htmlOf(JSON.parse(notes))
    if (html === shownHTML) return
    // An undo may lead to another topic while somebody writes. There he begins at the end, not where he was in the first.
    const isWriting = shownHTML === null && page.frame.contentDocument?.hasFocus()
    if (isWriting) note()?.blurFocus()
    if (shownHTML === null) page.frame.contentWindow?.scrollTo(0, 0)
    shownHTML = html
    const isOneTopic = selectedTopicIds(editor).length === 1
    note()?.reset(notes)
    note()?.setEditable(isOneTopic)
    if (isWriting) note()?.focus()
    note()?.setPlaceholder(isOneTopic ? 'Write a note' : 'Select one topic')
    for (const each of buttons.values()) each.toggleAttribute('disabled', !isOneTopic)
  })
  page.on('NoteContent', ({ html }) => {
    const notes: HostNotes = html ? JSON.parse(html) : {}
    shownHTML = htmlOf(notes)
    if (page.frame.contentDocument?.hasFocus()) {
      startStep()
      lockTopic(true)
    }
    editor.send('ChangeNotes', notes)
  })
  page.on('NoteState', ({ active }) => {
    for (const [key, each] of buttons) each.ariaPressed = String(active.split(',').includes(key))
  })
  page.on('NoteHref', async ({ href }) => {
    const entered = await askDialog('Link to', href)
    if (entered !== null) note()?.setHref(entered.trim())
  })
  return panel
}

const htmlOf = ({ realHTML }: HostNotes) => realHTML?.content ?? ''

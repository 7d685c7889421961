/*
 * Runs co-editing sessions: a map is shared or a file joined, the page shows the server's map, and
 * the session lasts until it is stopped or another map is shown. `share` uploads the map and then
 * goes the same way as `join`. That way has two halves: `join` notes in `joining` what it expects,
 * and the InitSheets handler turns it into the current `fileId` if the expected map arrives. The
 * menu items, presence and comments go by these two variables.
 */
import type { AwarenessUser } from '../../../src/collaboration/presence/collaborators'
import { drawnTextOf } from '../../../src/toolkit/text/drawnText'
import type { Host } from '../host'
import { isReadOnly } from '../input/modes'
import { followTitleEditing } from '../input/titleEditing'
import { rememberPlace, selectedTopicIds } from '../selection'
import { post } from '../server'
import { askDialog, confirmDialog } from '../shell/dialogs'
import { element, field, place } from '../shell/elements'
import { say, unsay } from '../shell/messages'
import { layLine } from './line'

const sessionIsLost = 'The server was restarted, and nobody gets your changes any more. Save the map to keep it.'
const changesAreRefused = 'The others no longer get your changes: topics are nested too deeply.'

interface JoinedFile {
  readonly name: string
  readonly userName: string
}

/** Puts the open map on the server, for other tabs to join. Answers the function that joins such a file. */
export function offerCoEditing(host: Host): (fileId: string) => Promise<void> {
  const { editor, menus, document } = host
  const line = layLine(editor)
  const isEditingTitle = followTitleEditing(editor)
  const user = { korvaId: crypto.randomUUID(), name: '' }
  const presence = showPresence(host)
  // Null outside a session. It is changed through `setFile`, which keeps the address and the
  // presence display in step.
  let fileId: string | null = null
  /** The file that is about to be co-edited, and the map that it will be on the server. */
  let joining: { readonly fileId: string; readonly mapId: string } | null = null
  /** Leads to where the person was when the shown map took the place of the one before. */
  let goBack = () => {}

  const addressOf = (id: string | null) => `${location.origin}/?${new URLSearchParams(id ? { join: id } : {})}`

  function setFile(id: string | null): void {
    // An unchanged id leaves the address alone, as when one ordinary map follows another.
    // Replacing adds no step to the browser's history.
    if (id !== fileId) history.replaceState(null, '', addressOf(id))
    fileId = id
    presence.hidden = id === null
  }

  async function share(): Promise<void> {
    const password = element('input', { type: 'password', placeholder: 'none', autocomplete: 'new-password' })
    if (!(await confirmDialog('Co-edit this map', 'Start', field('Password', password)))) return
    // Asked for before the page is held read-only, but awaited inside the try, so that a failure
    // still lifts the hold.
    const settling = document.settled({ keepsTyping: true })
    // What was edited from now on would be gone once the server's map is shown.
    const isHeld = !isReadOnly(host)
    // A page that was read-only already is not held here, and so is not made editable at the end
    // either.
    if (isHeld) editor.send('SetNetworkReadOnly', { readOnly: true })
    try {
      const map = await settling
      const shared = await document.post<{ fileId: string }>('/co-editing/share', map, { password: password.value })
      await join(shared.fileId, true)
      // Skipped if the shared map did not become the current one, since the place would then
      // belong to another map.
      if (fileId === shared.fileId) goBack()
    } finally {
      if (isHeld) editor.send('SetNetworkReadOnly', { readOnly: false })
    }
  }

  async function join(id: string, isSameMap = false): Promise<void> {
    const { name, userName } = await post<JoinedFile>('/co-editing/read', { fileId: id, userId: user.korvaId })
    user.name = userName
    // The page's event and the command sent to it have the same name; this waits for the event,
    // and from before the command goes out.
    const started = editor.next('InitCollaboration')
    const start = (mapId: string) => {
      // Has to be set before the command is sent, because the InitSheets handler compares the map
      // that arrives with it.
      joining = { fileId: id, mapId }
      say('Co-editing starts…')
      editor.send('InitCollaboration', { fileId: id, token: user.korvaId, host: location.host, user })
    }
    await document.showNew(name, start, { fileId: id, isSameMap })
    await started
    // InitSheets clears `joining`, so if it is still set, no map has been shown and the opening is
    // given up. If a different map was shown meanwhile, `fileId` doesn't match either, and nothing
    // is said.
    if (joining) document.giveUpOpening('The map could not be opened for co-editing.')
    else if (fileId === id)
      say(`Others join at ${addressOf(id)}`, { label: 'Open in a new tab', run: () => open(addressOf(id)) })
    joining = null
  }

  async function stop(): Promise<void> {
    await document.settled()
    // Awaited before `setFile(null)`, so the page counts as co-editing until it has confirmed the
    // end.
    const end = editor.next('QuitCollaborationEditor')
    editor.send('PrepareQuitingCollaborationEditor')
    await end
    setFile(null)
    say('Co-editing has ended.')
  }

  async function exchangeFiles(): Promise<void> {
    const { id } = document.current()
    const { paths } = await post<{ paths: string[] }>('/co-editing/files', { fileId, id })
    // Another map may have been opened during the request, and these paths don't belong to it.
    if (document.current().id === id) await document.keepFiles(paths)
  }

  async function comment(): Promise<void> {
    const [topicId] = selectedTopicIds(editor)
    const sheetId = editor.last('UpdateSheetId')?.id
    // Checked before the dialog, so that nobody writes a comment that has no topic to go to.
    if (!topicId) throw new Error('Select a topic first.')
    const text = await askDialog('Comment')
    const anchor = { sheetId, topicId, position: { x: -50, y: -34 } }
    if (text) await post('/co-editing/comment', { fileId, anchor, author: user, text })
  }

  editor.onAny(({ name }) => {
    if (name === 'InitSheets') goBack = rememberPlace(editor, isEditingTitle)
  })
  // Any other map that is shown ends the session, also one that has not begun.
  editor.on('InitSheets', () => {
    // While file F is joined as map M, showing M sets F as the current file. Showing another map
    // sets null, as does showing one when nothing is being joined.
    setFile(joining?.mapId === document.current().id ? joining.fileId : null)
    joining = null
  })
  // Outside a session `fileId` is null, and the message is left out.
  editor.on('OnFileNotFound', () => fileId && say(sessionIsLost))
  // All get the pictures with the next change if the server cannot be reached now.
  editor.on('UpdateContentJson', () => fileId && exchangeFiles().catch(() => {}))
  // This host's server has no other message.
  editor.on('OnCollaborationStatelessEvent', () => say(changesAreRefused))
  editor.on('OnCollaborationConnectionStatusChange', ({ online }) => online && unsay(changesAreRefused))
  editor.on('OpenCommentThread', ({ comments }) => {
    const lines = comments.map(({ author, content }) => element('p', {}, `${author.name}: ${content.text}`))
    return confirmDialog('Comments', 'OK', ...lines)
  })

  const isCoEditing = () => fileId !== null
  // Counts a join under way too, so a second one can't be started from the menu and the first can
  // be stopped.
  const hasStarted = () => isCoEditing() || joining !== null
  // Any reported status counts, also an offline one, so the item stays usable after the line was
  // cut.
  const hasBeenOnline = () => editor.last('OnCollaborationConnectionStatusChange') !== undefined
  menus.File.add(
    { label: 'Co-edit…', run: share, isEnabled: () => !hasStarted() },
    {
      label: 'Work offline',
      run: () => line.setCut(!line.isCut()),
      isChecked: line.isCut,
      isEnabled: hasBeenOnline,
    },
    { label: 'Stop co-editing', run: stop, isEnabled: hasStarted },
  )
  menus.Insert.add({ label: 'Comment…', run: comment, isEnabled: isCoEditing })
  return join
}

/** Who is there, and whether the page is online. */
function showPresence({ editor }: Host): HTMLElement {
  const people = element('span', { className: 'people' })
  const state = element('span', { className: 'faint' })
  const presence = element('div', { id: 'presence', hidden: true }, people, state)
  place('tools').prepend(presence)

  function chipOf({ name, color }: AwarenessUser, index: number): HTMLElement {
    // The first user in the list is taken to be the person at this page.
    const chip = element('span', { className: 'person' }, index === 0 ? `${name} (you)` : drawnTextOf(String(name)))
    chip.style.setProperty('--own', color)
    return chip
  }
  // The chips are rebuilt from the full list each time, so people who left disappear without being
  // tracked.
  editor.on('OnCollaboratorChanged', users => people.replaceChildren(...users.map(chipOf)))
  editor.on('OnCollaborationConnectionStatusChange', ({ online }) =>
    state.replaceChildren(online ? 'online' : 'offline'),
  )
  // Hidden at first; `setFile` shows it for as long as there is a file.
  return presence
}

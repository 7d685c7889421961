/*
 * Offers New, Open, Open file and Save in the File menu and carries each choice through to the
 * open document. A listed or uploaded map is read on the server, asking for a password as often as
 * needed, and then shown. A new one is built here as JSON and reaches the page with the Init
 * command. Menu and list choices that replace the map first pass mayLeave. Opening and creating
 * share one counter, which decides whether a late answer may still be shown.
 */
import type { Host } from './host'
import { closeFiles, type MapTexts } from './openDocument'
import { post } from './server'
import { askDialog, chooseFile, confirmDialog } from './shell/dialogs'
import { button, element, field } from './shell/elements'
import { guarded, say } from './shell/messages'
import { makePanel } from './shell/sidePanel'

/** Opens a file of another kind than a map's archive; answers false for one that isn't of its kind. */
export type FileImporter = (host: Host, file: File) => Promise<boolean>

/** New, Open and Save. Answers the function that opens a listed map, such as "samples/plain". */
export function offerFiles(host: Host, importers: readonly FileImporter[]): (listed: string) => Promise<void> {
  const { menus, document } = host
  /** Counts choices: one that arrives late replaces nothing newer. */
  let choice = 0

  async function open(name: string, read: (password: string) => Promise<MapTexts>): Promise<void> {
    // Of two quick choices the first holds 1 and the second 2. If the read for 1 ends last, 1 no
    // longer equals the count, so its texts are closed instead of shown.
    const ownChoice = ++choice
    const texts = await withPassword(read)
    if (ownChoice === choice) document.show({ name, ...texts })
    else closeFiles(texts)
  }

  // "samples/plain" becomes folder "samples" and name "plain". Unsaved changes are not asked about
  // here: the list's buttons do that before they call it.
  function openListed(listed: string): Promise<void> {
    const [folder, name = ''] = listed.split('/')
    return open(name, password => post('/open', { folder, name, password }))
  }

  async function openFile(): Promise<void> {
    const file = await chooseFile()
    // The file is chosen first, so a cancelled choice never raises the question about unsaved
    // changes.
    if (!file || !(await mayLeave(host))) return
    // Importers are tried in turn until one answers true. One that throws ends the whole opening,
    // and nothing is uploaded.
    for (const importer of importers) if (await importer(host, file)) return
    // Header values can't hold characters beyond Latin-1, so the password is percent-encoded: "ü"
    // travels as "%C3%BC".
    await open(nameOfFile(file), password => post('/upload', file, { 'x-password': encodeURIComponent(password) }))
  }

  async function create(): Promise<void> {
    if (!(await mayLeave(host))) return
    // Makes an opening that is still under way stale, or its map would replace the new one when it
    // arrives.
    choice++
    await createMap(host, 'Untitled', JSON.stringify(newContent()))
  }

  const list = makePanel(
    'Open',
    guarded(async isShown => {
      if (!isShown) return
      const { samples, maps } = await listMaps()
      const choose = guarded(async (listed: string) => {
        if (!(await mayLeave(host))) return
        // Hidden only after the person agrees to leave: who declines still has the list.
        list.hide()
        await openListed(listed)
      })
      const group = (title: string, folder: string, names: readonly string[]) => [
        element('h3', { hidden: names.length === 0 }, title),
        element('div', { className: 'list' }, ...names.map(name => button(name, () => choose(`${folder}/${name}`)))),
      ]
      list.content.replaceChildren(...group('Saved maps', 'maps', maps), ...group('Samples', 'samples', samples))
    }),
  )

  menus.File.add(
    { label: 'New', run: create },
    { label: 'Open…', run: list.show },
    { label: 'Open file…', run: openFile },
    { label: 'Save…', keys: 'Ctrl+S', run: () => saveMap(host) },
  )
  window.addEventListener('beforeunload', event => {
    if (document.hasUnsavedChanges()) event.preventDefault()
  })
  return openListed
}

const listMaps = async (): Promise<Record<'samples' | 'maps', string[]>> => (await fetch('/maps')).json()

/**
 * Cuts the last ending only: "plan.v2.korva" becomes "plan.v2".
 */
export const nameOfFile = (file: File): string => file.name.replace(/\.[^.]*$/, '')

/** Asks before changes are thrown away. */
export async function mayLeave({ document }: Host): Promise<boolean> {
  // What is still being typed counts as a change only once it has arrived, so this comes before
  // the check.
  await document.settled()
  return !document.hasUnsavedChanges() || confirmDialog('This map has unsaved changes. Leave it?', 'Leave')
}

/** Starts a map from a content text; it gets the default themes unless `isCreatingDefault` is false. */
function createMap({ editor, document }: Host, name: string, sheets: string, isCreatingDefault = true) {
  return document.showNew(name, () =>
    editor.sendAny('Init', {
      sheets,
      metadata: '{}',
      isCreating: true,
      isCreatingDefault,
      themes: { skeleton: '', color: '' },
    }),
  )
}

export async function saveMap({ document }: Host): Promise<void> {
  const name = element('input', { value: (await document.settled()).name, required: true })
  const password = element('input', {
    type: 'password',
    placeholder: 'none, or as before',
    autocomplete: 'new-password',
  })
  const { maps } = await listMaps()
  const warning = element('p', { role: 'alert' }, '⚠ This replaces the saved map of that name.')
  const warn = () => {
    warning.hidden = !maps.includes(name.value.trim())
  }
  name.oninput = warn
  // Typing alone triggers oninput, and the suggested name may already be taken.
  warn()
  if (!(await confirmDialog('Save the map', 'Save', field('Name', name), field('Password', password), warning))) return
  say(`Saved as ${await document.save(name.value, password.value || undefined)}`)
}

/** Asks for the password as long as the map needs one. */
async function withPassword(read: (password: string) => Promise<MapTexts>): Promise<MapTexts> {
  let password = ''
  for (;;) {
    try {
      // The await keeps a rejection inside this try; a bare return would pass it to the caller
      // without asking for a password.
      return await read(password)
    } catch (error) {
      const { message } = error as Error
      // The wording of the error decides: only one that mentions a password leads to a question.
      // Other errors, and a cancelled dialog, give null and end the loop with the original error.
      const entered = /password/i.test(message) ? await askDialog(message, '', 'password') : null
      if (entered === null) throw error
      password = entered
    }
  }
}

function newContent(): object[] {
  const topic = (title: string) => ({ id: crypto.randomUUID(), class: 'topic', title, titleUnedited: true })
  const rootTopic = {
    ...topic('Central Topic'),
    structureClass: 'org.korva.ui.map.unbalanced',
    children: { attached: [1, 2, 3, 4].map(number => topic(`Main Topic ${number}`)) },
  }
  return [{ id: crypto.randomUUID(), class: 'sheet', title: 'Map 1', rootTopic }]
}

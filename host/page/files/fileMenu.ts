import type { Host } from '../host'
import { followTyping } from '../input/titleEditing'
import { ask } from '../server'
import { chooseFile, confirmDialog } from '../shell/dialogs'
import { button, element, field } from '../shell/elements'
import { guarded, say } from '../shell/messages'
import { makePanel } from '../shell/sidePanel'
import { readFile, readListed } from './mapReading'
import type { NamedMap } from './openDocument'
import { closeFiles, type OpenedMap } from './servedFiles'

/** Opens a file of another kind than a map's archive; answers false for one that isn't of its kind. */
export type FileImporter = (host: Host, file: File) => Promise<boolean>

/** New, Open and Save. Answers the function that opens a listed map, such as "samples/plain". */
export function offerFiles(host: Host, importers: readonly FileImporter[]): (listed: string) => Promise<void> {
  const { editor, menus, document } = host
  /** Counts choices: one that arrives late replaces nothing newer. */
  let choice = 0

  async function open(name: string, read: () => Promise<OpenedMap>, isSaved = false): Promise<void> {
    const ownChoice = ++choice
    const texts = await read()
    const { isDamaged = false } = texts
    const isWanted =
      !isDamaged || (await confirmDialog('This file is damaged. Parts of the map may be missing.', 'Open'))
    // A damaged one is saved under a name that the person chooses: nothing replaces the file by itself.
    if (isWanted && ownChoice === choice)
      document.show({ name, isSaved: isSaved && !isDamaged, reopen: read, ...texts })
    else closeFiles(texts)
  }

  function openListed(listed: string): Promise<void> {
    const [folder = '', name = ''] = listed.split('/')
    return open(name, () => readListed(folder, name), folder === 'maps')
  }

  async function openFile(file: File | null): Promise<void> {
    if (!file || !(await mayLeave(host))) return
    for (const importer of importers) if (await importer(host, file)) return
    await open(nameOfFile(file), () => readFile(file))
  }

  async function create(): Promise<void> {
    if (!(await mayLeave(host))) return
    choice++
    await createMap(host)
  }

  const list = makePanel(
    'Open',
    guarded(async isShown => {
      if (!isShown) return
      const { samples, maps } = await listMaps()
      const choose = guarded(async (listed: string) => {
        if (!(await mayLeave(host))) return
        list.hide()
        await openListed(listed)
      })
      const buttonOf = (folder: string) => (name: string) => button(name, () => choose(`${folder}/${name}`))
      const group = (title: string, folder: string, names: readonly string[]) =>
        names.length > 0
          ? [element('h3', {}, title), element('div', { className: 'list' }, ...names.map(buttonOf(folder)))]
          : []
      list.content.replaceChildren(...group('Saved maps', 'maps', maps), ...group('Samples', 'samples', samples))
    }),
    { changesMap: false },
  )

  function showList(): void {
    // One that stands open already lacks what was saved since.
    list.hide()
    list.show()
  }

  menus.File.add(
    { label: 'New', run: create },
    { label: 'Open…', run: showList },
    { label: 'Open file…', run: async () => openFile(await chooseFile()) },
    { label: 'Save', keys: 'Ctrl+S', run: () => saveMap(host) },
    { label: 'Save as…', run: () => saveMapAs(host) },
  )
  editor.on('OnOpenAttachment', async ({ resourceName, fileName }) => {
    const bytes = await document.readFile(`resources/${resourceName}`)
    await openFile(new File([bytes], fileNameOf(fileName, resourceName)))
  })

  const isTyping = followTyping(editor)
  window.addEventListener('beforeunload', event => {
    if (document.hasUnsavedChanges() || isTyping()) event.preventDefault()
  })
  return openListed
}

const listMaps = async (): Promise<Record<'samples' | 'maps', string[]>> => (await ask('/maps')).json()

export const nameOfFile = (file: File): string => file.name.replace(/\.[^.]*$/, '')

/** A file is known by its ending, which is gone when its topic has been renamed. Without a title the resource names it. */
export function fileNameOf(title: string, resource: string): string {
  const ending = /\.\w+$/.exec(resource)?.[0] ?? ''
  const name = title || resource
  return name.toLowerCase().endsWith(ending.toLowerCase()) ? name : `${name}${ending}`
}

/** Asks before changes are thrown away. */
export async function mayLeave({ document }: Host): Promise<boolean> {
  await document.settled({ keepsTyping: true })
  return !document.hasUnsavedChanges() || confirmDialog('This map has unsaved changes. Discard them?', 'Discard')
}

/** Shows a map with the default themes. */
async function createMap(host: Host): Promise<void> {
  const sheets = newContent()
  await host.document.showNew('Untitled', () =>
    host.editor.sendAny('Init', {
      sheets: JSON.stringify(sheets),
      metadata: '{}',
      isCreating: true,
      isCreatingDefault: true,
      themes: { skeleton: '', color: '' },
    }),
  )
  selectOnceDrawn(host, sheets)
}

/** Selects the central topic of a new map: what is typed first becomes its title. */
export function selectOnceDrawn({ editor }: Host, [sheet]: readonly ContentSheet[]): void {
  const stop = editor.on('SheetFigurePending', ({ pending }) => {
    if (pending || !sheet) return
    stop()
    editor.send('SelectTopic', { id: sheet.rootTopic.id })
    editor.frame.focus()
  })
}

interface ContentSheet {
  readonly rootTopic: { readonly id: string }
}

/** Writes a map that has a place among the saved ones to it, and asks for the name of any other. */
export async function saveMap(host: Host): Promise<void> {
  const map = await host.document.settled({ keepsTyping: true })
  if (map.isSaved) say(`Saved as ${await host.document.save(map)}`)
  else await saveMapAs(host, map)
}

/** The name is asked for as soon as can be: what is typed before that would go into the map. */
async function saveMapAs({ document }: Host, settled?: NamedMap): Promise<void> {
  const [map, { maps }] = await Promise.all([settled ?? document.settled({ keepsTyping: true }), listMaps()])
  const name = element('input', { value: map.name, required: true })
  const placeholder = map.hasPassword ? 'as before' : 'none'
  const password = element('input', { type: 'password', placeholder, autocomplete: 'new-password' })
  const removesPassword = element('input', { type: 'checkbox' })
  removesPassword.onchange = () => {
    password.disabled = removesPassword.checked
  }
  const warning = element('p', { role: 'alert' }, '⚠ This replaces the saved map of that name.')
  // The keyboards of phones add a blank after a word.
  const chosenName = () => name.value.trim()
  const warn = () => {
    warning.hidden = !maps.includes(chosenName()) || (map.isSaved === true && chosenName() === map.name)
  }
  name.oninput = warn
  warn()
  const fields = [field('Name', name), field('Password', password)]
  if (map.hasPassword) fields.push(field('Remove the password', removesPassword))
  if (!(await confirmDialog('Save the map', 'Save', ...fields, warning))) return
  const newPassword = removesPassword.checked ? '' : password.value || undefined
  say(`Saved as ${await document.save({ ...map, name: chosenName() }, newPassword)}`)
}

function newContent() {
  const topic = (title: string) => ({ id: crypto.randomUUID(), class: 'topic', title, titleUnedited: true })
  const rootTopic = {
    ...topic('Central Topic'),
    structureClass: 'org.korva.ui.map.unbalanced',
    // Two of the main topics stand on the right.
    extensions: [{ provider: 'org.korva.ui.map.unbalanced', content: [{ name: 'right-number', content: '2' }] }],
    children: { attached: [1, 2, 3, 4].map(number => topic(`Main Topic ${number}`)) },
  }
  return [{ id: crypto.randomUUID(), class: 'sheet', title: 'Map 1', rootTopic }]
}

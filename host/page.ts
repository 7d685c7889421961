/** The page around the editor: it does what a native app does for its web view. */
import { commandNames } from '../src/editor/commands/commandTable'

type PageWindow = Window & { toReedchime?: (name: string, payload?: object) => void }
type Message = { readonly name: string; readonly payload: Record<string, unknown> }

const element = <E extends HTMLElement>(id: string) => document.getElementById(id) as E
const frame = element<HTMLIFrameElement>('page')
const status = element<HTMLOutputElement>('status')
const bridgeToken = crypto.randomUUID()

type MapTexts = {
  /** Under which the server keeps the files of the map; null for a new one. */
  readonly id: string | null
  readonly content: string
  readonly metadata: string
}
type OpenDocument = MapTexts & { readonly name: string }

/** What the page shows, as it would be saved. */
let open: OpenDocument = { id: null, name: 'Untitled', content: '', metadata: '{}' }
/** What the page was asked to show. Until it does, what it sends still belongs to the document before. */
let opening: OpenDocument | null = null

declare global {
  interface Window {
    receiveFromPage: (text: string) => void
    /** The events of the page, oldest first, for tests and for a look around. */
    receivedEvents: Message[]
  }
}

window.receivedEvents = []
window.receiveFromPage = text => {
  const { name, param, token } = JSON.parse(text)
  if (token !== bridgeToken) return
  const message = { name, payload: JSON.parse(param) }
  window.receivedEvents.push(message)
  listEvent(message)
  // A web view hands messages over after the script that sent them has ended.
  queueMicrotask(() => receive(message))
}

function send(name: string, payload: object = {}) {
  ;(frame.contentWindow as PageWindow).toReedchime?.(name, payload)
}

function receive({ name, payload }: Message) {
  const text = (key: string) => String(payload[key] ?? '')
  const answer = (result: unknown, success = true) =>
    send('OnNativeCallback', { requestId: payload.requestId, success, result })
  switch (name) {
    case 'UpdateContentJson':
      open = { ...open, content: text('content') }
      showSheets(payload.sheets as readonly Sheet[])
      break
    case 'UpdateMetadataJson':
      open = { ...open, metadata: text('content') }
      break
    case 'InitSheets':
      if (opening) {
        closeFiles(open)
        open = opening
      }
      opening = null
      document.title = open.name
      showSheets(payload as unknown as readonly Sheet[])
      break
    case 'UpdateSheetId':
      shownSheetId = text('id')
      element<HTMLSelectElement>('sheets').value = shownSheetId
      showZoom()
      break
    case 'UpdateZoomScale':
      zoomBySheetId.set(shownSheetId, Number(payload.scale))
      showZoom()
      break
    case 'OnArchivingIncompatibility':
      if (confirm('This map has an older format. Open it and save it in the current one?')) {
        send('ApproveDataStructureOverriding')
      } else {
        giveUpOpening()
      }
      break
    case 'OnUnarchiveKorvaDocumentFailed':
      if (confirm('This map is damaged. Repair it?')) send('RepairDocument')
      else giveUpOpening()
      break
    case 'OnContentRepaired':
      send('Init', { sheets: payload.content, metadata: opening?.metadata, isCreating: false })
      break
    case 'OnContentRepairedFailed':
      giveUpOpening('The map cannot be repaired.')
      break
    case 'OnUnsupportedDataStructure':
      giveUpOpening('This map was made with a newer version.')
      break
    case 'MeasureImage':
      measureImage(text('src')).then(answer, () => answer(null, false))
      break
    case 'LoadImage':
      loadDataUrl(text('src')).then(
        dataUrl => answer({ dataUrl }),
        () => answer(null, false),
      )
      break
    case 'FlushRootTitle':
      answer(null)
      break
    case 'RequestFilePassword':
      answer({ password: prompt('Password') ?? '' })
      break
  }
}

/** The page goes on with the map that it shows. */
function giveUpOpening(reason = '') {
  if (opening) closeFiles(opening)
  opening = null
  markListed('')
  status.value = reason
}

/** A beacon arrives even when this page is left. */
function closeFiles({ id }: MapTexts) {
  if (id !== null) navigator.sendBeacon('/close', id)
}

async function measureImage(src: string) {
  const image = new Image()
  image.src = `/${src}`
  await image.decode()
  return { width: image.naturalWidth, height: image.naturalHeight }
}

async function loadDataUrl(src: string): Promise<string> {
  const response = await fetch(`/${src}`)
  if (!response.ok) throw new Error(response.statusText)
  const blob = await response.blob()
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}

type Sheet = { readonly id: string; readonly title: string }

/** The page shows a new sheet before it sends the list that has it. */
let shownSheetId = ''

/** The page reports a zoom when it changes, and not when people come back to a sheet. */
const zoomBySheetId = new Map<string, number>()

function showZoom() {
  element('zoom').textContent = `${Math.round((zoomBySheetId.get(shownSheetId) ?? 1) * 100)} %`
}

function showSheets(sheets: readonly Sheet[]) {
  element('sheets').replaceChildren(...sheets.map(({ id, title }) => new Option(title, id, false, id === shownSheetId)))
}

function listEvent({ name, payload }: Message) {
  const item = document.createElement('li')
  const detail = document.createElement('code')
  detail.textContent = JSON.stringify(payload).slice(0, 500)
  item.append(name, detail)
  const list = element('events')
  list.prepend(item)
  while (list.children.length > 200) list.lastChild?.remove()
}

async function post(path: string, body: object | File, headers: Record<string, string> = {}) {
  const response = await fetch(path, {
    method: 'POST',
    headers,
    body: body instanceof File ? body : JSON.stringify(body),
  })
  if (!response.ok) throw new Error(await response.text())
  return response.json()
}

/** Runs what a button asks for and shows its failure in the bar. */
const guarded =
  <Args extends unknown[]>(action: (...args: Args) => Promise<void>) =>
  (...args: Args) => {
    status.value = ''
    action(...args).catch((error: Error) => {
      status.value = error.message
    })
  }

/** Asks for the password as long as the map needs one. */
async function withPassword<Result>(openWith: (password: string) => Promise<Result>): Promise<Result> {
  let password = ''
  for (;;) {
    try {
      return await openWith(password)
    } catch (error) {
      const { message } = error as Error
      const entered = /password/i.test(message) ? prompt(message) : null
      if (entered === null) throw error
      password = entered
    }
  }
}

/** What was chosen in the list last, until it is there or people turn to another map. */
let awaitedChoice = ''

function show(name: string, texts: MapTexts, isCreating = false) {
  awaitedChoice = ''
  if (opening) closeFiles(opening)
  opening = { name, ...texts }
  status.value = ''
  markListed('')
  send('Init', {
    sheets: texts.content,
    metadata: texts.metadata,
    isCreating,
    isCreatingDefault: isCreating,
    themes: { skeleton: '', color: '' },
  })
}

async function openListed(value: string) {
  awaitedChoice = value
  const [folder, name = ''] = value.split('/')
  try {
    const texts: MapTexts = await withPassword(password => post('/open', { folder, name, password }))
    if (value !== awaitedChoice) return closeFiles(texts)
    show(name, texts)
    markListed(value)
  } catch (error) {
    if (value === awaitedChoice) markListed('')
    throw error
  }
}

/** The list names what shows, or nothing: people can't choose what is chosen already. */
function markListed(value: string) {
  element<HTMLSelectElement>('maps').value = value
}

async function listMaps() {
  const { samples, maps } = await (await fetch('/maps')).json()
  const group = (label: string, folder: string, names: readonly string[]) => {
    const options = document.createElement('optgroup')
    options.label = label
    options.append(...names.map(name => new Option(name, `${folder}/${name}`)))
    return options
  }
  element('maps').replaceChildren(group('Samples', 'samples', samples), group('Saved maps', 'maps', maps))
}

async function save() {
  const name = prompt('Save the map as', open.name)
  if (name === null) return
  const saved = await post('/save', { ...open, name })
  open = { ...open, name: saved.name }
  document.title = open.name
  await listMaps()
  markListed(`maps/${saved.name}`)
  status.value = `Saved as ${saved.name}`
}

function create() {
  const topics = ['Main Topic 1', 'Main Topic 2', 'Main Topic 3', 'Main Topic 4']
  const content = [
    {
      id: crypto.randomUUID(),
      class: 'sheet',
      title: 'Map 1',
      rootTopic: {
        id: crypto.randomUUID(),
        class: 'topic',
        title: 'Central Topic',
        structureClass: 'org.korva.ui.map.unbalanced',
        children: { attached: topics.map(title => ({ id: crypto.randomUUID(), class: 'topic', title })) },
      },
    },
  ]
  show('Untitled', { id: null, content: JSON.stringify(content), metadata: '{}' }, true)
}

element('maps').addEventListener(
  'change',
  guarded(async event => openListed((event.target as HTMLSelectElement).value)),
)
element('file').addEventListener(
  'change',
  guarded(async event => {
    const input = event.target as HTMLInputElement
    const file = input.files?.[0]
    if (!file) return
    // The same file can be chosen again, also when it doesn't open.
    input.value = ''
    const texts = await withPassword(password => post('/upload', file, { 'x-password': encodeURIComponent(password) }))
    show(file.name.replace(/\.[^.]*$/, ''), texts)
  }),
)
element('new').addEventListener('click', create)
element('save').addEventListener('click', guarded(save))
element('sheets').addEventListener('change', event =>
  send('SwitchSheet', { id: (event.target as HTMLSelectElement).value }),
)
for (const button of document.querySelectorAll<HTMLElement>('[data-command]')) {
  button.addEventListener('click', () => send(button.dataset.command ?? ''))
}
element('drawer-button').addEventListener('click', event => {
  const drawer = element('drawer')
  drawer.hidden = !drawer.hidden
  ;(event.target as HTMLElement).setAttribute('aria-expanded', String(!drawer.hidden))
})
element('names').append(...[...commandNames].map(name => new Option(name)))
element('command').addEventListener('submit', event => {
  event.preventDefault()
  const form = new FormData(event.target as HTMLFormElement)
  try {
    send(String(form.get('name')), JSON.parse(String(form.get('payload') || '{}')))
  } catch (error) {
    status.value = (error as Error).message
  }
})

window.addEventListener('pagehide', ({ persisted }) => {
  if (!persisted) closeFiles(open)
})
frame.addEventListener(
  'load',
  guarded(async () => {
    await listMaps()
    const wanted = new URLSearchParams(location.search).get('map') ?? 'samples/travel'
    markListed(wanted)
    await openListed(wanted)
  }),
)
frame.src = `/editor.html?lang=en&bridgeToken=${bridgeToken}`

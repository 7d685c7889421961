import type { EditorConnection } from '../connection'
import { followTitleEditing, reopenTitle } from '../input/titleEditing'
import { post } from '../server'
import { say } from '../shell/messages'
import { readListed } from './mapReading'
import { closeFiles, makeServedFiles, type OpenedMap, type ServedMap } from './servedFiles'
import { offerRepair } from './unreadableMaps'

export type NamedMap = OpenedMap & {
  readonly name: string
  /** Whether a saved map of this name is where it was read from or written to. */
  readonly isSaved?: boolean
  /** Whether it comes with changes that are saved nowhere. */
  readonly isChanged?: boolean
  readonly reopen?: ServedMap['reopen']
}

/** With the files that were added to it since it was opened. */
type MapOfPage = NamedMap & ServedMap

/** The one map that the app has open, with its files on the server. */
export interface OpenDocument {
  /** What the page last sent of it. */
  current(): NamedMap
  /**
   * Ends a running title edit, and answers the map once all that was changed has arrived. Who `keepsTyping` finds the
   * title open again: in one that is merely selected, the next key would replace everything.
   */
  settled(options?: { readonly keepsTyping: boolean }): Promise<NamedMap>
  /** Shows a map that the server has opened. One that `isCreating` is a template: the page translates its texts. */
  show(map: NamedMap, options?: { readonly isCreating: boolean }): void
  /**
   * Makes room on the server for a map without files, and runs `load`, which sends the command that brings it. Until
   * the page shows it, what it sends still belongs to the map before. If it is `coEdited` and `isSameMap`, only shown in
   * another way, it keeps its password, its place among the saved maps, and its unsaved changes.
   */
  showNew(
    name: string,
    load: (id: string) => void,
    coEdited?: { readonly fileId: string; readonly isSameMap: boolean },
  ): Promise<void>
  /** The page goes on with the map that it shows. */
  giveUpOpening(reason?: string): void
  /** Keeps a file with the map that is being opened, else with the open one. Fails if that has another one there. */
  writeFile(path: string, bytes: Blob): Promise<void>
  /** Keeps a file under a path made of its bytes and the extension of its name; answers "resources/…". */
  addFile(bytes: Blob, name: string): Promise<string>
  /** Fetches one of the open map's files. Fails if the map doesn't hold it. */
  readFile(path: string): Promise<Blob>
  /** Fetches those of the open map's files that the page hasn't kept yet, for a server that is restarted. */
  keepFiles(paths: readonly string[]): Promise<void>
  /** Asks the server for what needs the map's files. One that was restarted gets them again. */
  post<Answer>(path: string, map: NamedMap, more?: object): Promise<Answer>
  /** Ends once the server has the map's files, for what loads them by itself: one that was restarted gets them again. */
  bringFiles(): Promise<void>
  /** Lets "/document_cache/" serve the map as it is now. */
  cache(): Promise<void>
  /**
   * Writes a map as `settled` answered it, under its name: another one may be shown by now. With a password, or without
   * for the empty one; with the one that it had if none is given.
   */
  save(map: NamedMap, password?: string): Promise<string>
  hasUnsavedChanges(): boolean
}

/** The page sends a change this long after it, in milliseconds, and a little more. */
const pushDelay = 80

export function makeOpenDocument(editor: EditorConnection): OpenDocument {
  const isEditingTitle = followTitleEditing(editor)
  let open: MapOfPage = {
    id: '',
    name: 'Untitled',
    content: '',
    metadata: '{}',
    hasPassword: false,
    addedFiles: new Map(),
  }
  let opening: MapOfPage | null = null
  /** Null until the page has sent the map that it was given. */
  let savedContent: string | null = null
  /** Or an older version that takes longer would replace a newer one. */
  const savingInTurn = makeQueue()
  /** Or every change to a map with large files would fetch them all once more. */
  const keepingInTurn = makeQueue()
  const files = makeServedFiles(() => (opening ? [opening, open] : [open]))
  /** The names under which the browser's other windows save. What they wrote is replaced only by who says so. */
  const foreignSaves = new BroadcastChannel('saves')
  foreignSaves.onmessage = ({ data }) => {
    const withoutPlace = (map: MapOfPage) => (map.name === data ? { ...map, isSaved: false } : map)
    open = withoutPlace(open)
    opening &&= withoutPlace(opening)
  }

  function begin(map: NamedMap): void {
    if (opening) closeFiles(opening)
    opening = { ...map, addedFiles: new Map() }
    say('')
  }

  function giveUpOpening(reason = ''): void {
    if (opening) closeFiles(opening)
    opening = null
    say(reason)
  }

  const hasUnsavedChanges = () => savedContent !== null && savedContent !== open.content

  async function settled({ keepsTyping } = { keepsTyping: false }): Promise<NamedMap> {
    if (keepsTyping && isEditingTitle()) void reopenTitle(editor, isEditingTitle)
    editor.sendAny('FinishEditingTitle')
    // A timer of the page's own thread that is set later and runs longer ends after the page's.
    await new Promise(resolve => setTimeout(resolve, pushDelay))
    return open
  }

  const writeFile = (path: string, bytes: Blob) => files.write(opening ?? open, path, bytes)
  const readFile = (path: string) => files.read(open, path)
  const postMap: OpenDocument['post'] = (path, map, more) => files.withFiles(map, () => post(path, { ...map, ...more }))

  editor.on('UpdateContentJson', ({ content }) => {
    open = { ...open, content }
    savedContent ??= content
  })
  editor.on('UpdateMetadataJson', ({ content }) => {
    open = { ...open, metadata: content }
  })
  editor.on('InitSheets', () => {
    if (!opening) return
    closeFiles(open)
    open = opening
    opening = null
    savedContent = open.isChanged ? '' : null
    document.title = open.name
    editor.moveTo(open.id)
  })
  offerRepair(editor, { giveUp: giveUpOpening, metadata: () => opening?.metadata })
  window.addEventListener('pagehide', ({ persisted }) => {
    if (!persisted) closeFiles(open)
  })

  return {
    current: () => open,
    settled,
    giveUpOpening,
    writeFile,
    readFile,
    post: postMap,
    show(map, { isCreating } = { isCreating: false }) {
      begin(map)
      editor.send('Init', { sheets: map.content, metadata: map.metadata, isCreating })
    },
    async showNew(name, load, coEdited) {
      const kept = coEdited?.isSameMap && { isSaved: open.isSaved === true, isChanged: hasUnsavedChanges() }
      const openNew = () => post<OpenedMap>('/new', { passwordOf: kept ? open.id : null, fileId: coEdited?.fileId })
      // A restarted server learns the password only from where the map was read.
      const reopen = (kept && open.reopen) || openNew
      const map = { name, ...kept, ...(await openNew()), reopen }
      begin(map)
      load(map.id)
    },
    async addFile(bytes, name) {
      const extension = /\.[a-z0-9]{1,10}$/i.exec(name)?.[0].toLowerCase() ?? ''
      const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', await bytes.arrayBuffer()))
      const path = `resources/${Array.from(hash, byte => byte.toString(16).padStart(2, '0')).join('')}${extension}`
      await writeFile(path, bytes)
      return path
    },
    keepFiles(paths) {
      const { id, addedFiles } = open
      return keepingInTurn(async () => {
        for (const path of paths) {
          if (open.id !== id) return
          if (!addedFiles.has(path)) addedFiles.set(path, await readFile(path))
        }
      })
    },
    bringFiles: () => files.withFiles(open, () => post('/check', { id: open.id })),
    cache: async () => void (await postMap('/cache', await settled())),
    async save(map, password) {
      const saved = await savingInTurn(() =>
        postMap<{ name: string; hasPassword: boolean }>('/save', map, { password }),
      )
      foreignSaves.postMessage(saved.name)
      if (open.id === map.id) {
        open = { ...open, ...saved, isSaved: true, reopen: () => readListed('maps', saved.name) }
        savedContent = map.content
        document.title = saved.name
      }
      return saved.name
    },
    hasUnsavedChanges,
  }
}

/** Answers a function that runs each task when those before it have ended, also if they have failed. */
function makeQueue(): <Result>(run: () => Promise<Result>) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve()
  return run => {
    const running = last.then(run)
    last = running.catch(() => {})
    return running
  }
}

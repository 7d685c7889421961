/*
 * Measures what working together adds to plain editing: a local pass, a colleague's title, joining
 * a session and applying a patch. Most rows open the editor in a frame and replace its WebSocket
 * with a class that answers from a Y.Doc in this page, so no network time is counted. The sockets
 * have to be in place before a session starts, which openMap sees to. Two rows subtract an
 * unshared run from a shared one, which leaves the extra cost alone.
 */
import { messageYjsSyncStep1, messageYjsSyncStep2, messageYjsUpdate } from 'y-protocols/sync'
import * as Y from 'yjs'
import { generateContent } from '../../samples/generated'
import { patchBetween } from '../../src/collaboration/assistant/patchBetween'
import { indexOf, sharedElementsOf } from '../../src/collaboration/binding/elements'
import { join, serverWith } from '../../src/collaboration/session/team.fixture'
import { painted, pause } from '../frames'
import { generatedDocument, withTitle } from '../maps'
import type { PageTools } from '../page'
import { median, medianTime, type Row } from '../row'
import { type EditorWindow, editorOf, openEditorPage, timeOfOpening } from './editor'

/** Gives the page sockets that accept it and hand it the file at once. Answers what sends it a colleague's update. */
function serve(page: EditorWindow, file: Y.Doc): (update: Uint8Array) => void {
  // The first two are message types, the third is the subtype that follows AUTH. The two equal
  // numbers stand at different places in a message.
  const [SYNC, AUTH, AUTHENTICATED] = [0, 2, 2]
  // Both states are encoded once, so a session that joins later gets the file as it was when serve
  // ran.
  const states = new Map([
    ['doc.file', Y.encodeStateAsUpdate(file)],
    ['shared.file', Y.encodeStateAsUpdate(new Y.Doc())],
  ])
  // The latest socket to send something under a name is the one that receives updates for it.
  const sockets = new Map<string, ServedSocket>()

  class ServedSocket extends EventTarget {
    readonly readyState = WebSocket.OPEN
    constructor() {
      super()
      // Waits until the constructor has returned, because the page can add its listeners only
      // after that.
      queueMicrotask(() => this.dispatchEvent(new Event('open')))
    }
    close(): void {}
    send(message: Uint8Array): void {
      // One byte is enough for the length of names below 128 bytes. For 'doc.file' it is 8, so the
      // name takes bytes 1 to 8, and type and subtype are bytes 9 and 10.
      const nameEnd = 1 + message[0]!
      const name = new TextDecoder().decode(message.subarray(1, nameEnd))
      const [type, subtype] = message.subarray(nameEnd)
      sockets.set(name, this)
      if (type === AUTH) this.answer(name, [AUTH, AUTHENTICATED], new TextEncoder().encode('read-write'))
      if (type === SYNC && subtype === messageYjsSyncStep1)
        this.answer(name, [SYNC, messageYjsSyncStep2], states.get(name)!)
    }
    /**
     * Writes the length of the name, the name, the types, the length of the body and the body. The
     * types need no encoding of their own, as each is below 128. The event is dispatched in a
     * microtask, so send returns before its answer arrives.
     */
    answer(name: string, types: readonly number[], body: Uint8Array): void {
      const head = [...lengthOf(name), ...new TextEncoder().encode(name), ...types, ...lengthOf(body)]
      const data = new Uint8Array(head.length + body.length)
      data.set(head)
      data.set(body, head.length)
      queueMicrotask(() => this.dispatchEvent(new MessageEvent('message', { data })))
    }
  }
  Object.assign(page, { WebSocket: ServedSocket })
  // Until the page has sent a message for this name there is no socket, and the update is dropped.
  return update => sockets.get('doc.file')?.answer('doc.file', [SYNC, messageYjsUpdate], update)
}

/** As messages write it: seven bits a byte, the lowest first. */
function lengthOf({ length }: { readonly length: number }): readonly number[] {
  // The high bit says that another byte follows: 300 gives 128 | 44 = 172 and then 300 >>> 7 = 2,
  // so [172, 2].
  return length < 128 ? [length] : [128 | (length & 127), ...lengthOf({ length: length >>> 7 })]
}

function startSession(page: EditorWindow): void {
  page.toReedchime('InitCollaboration', { fileId: 'file', token: '', host: 'bench', user: {} })
}

/**
 * Opens the map once without keeping the time, so that callers start with a page that has already
 * run its code. The open it answers does the same again with the same content.
 */
async function openMap(count: number, isShared: boolean) {
  const page = await openEditorPage()
  const file = serverWith(await generatedDocument(count))
  const deliver = serve(page, file)
  const content = JSON.stringify(generateContent(count))
  const open = () => timeOfOpening(page, content, isShared ? startSession : undefined)
  await open()
  return { page, file, deliver, open }
}

/**
 * The edit is made in the unmeasured step, so only the flush of the waiting change is timed.
 */
async function timeOfLocalPass(count: number): Promise<number> {
  const page = join(serverWith(await generatedDocument(count)), 1)
  const time = await medianTime(
    run => page.edit(document => withTitle(document, 'topic-5', `typed ${run}`)),
    () => page.history().flushLocalChanges(),
    { warmUps: 10 },
  )
  page.sync.stop()
  return time
}

/** Both with all that follows them, as the sending to the host. */
async function busyTimeOfTitle(count: number, isColleagues: boolean): Promise<number> {
  const { page, file, deliver } = await openMap(count, isColleagues)
  // This is the topic in the file on the serving side. Setting its title makes the file emit an
  // update, which deliver passes on to the page.
  const topic = indexOf(sharedElementsOf(file)).get('topic-5')?.node
  file.on('update', deliver)
  const { $doc } = editorOf(page)
  const { mainThreadTime } = window as unknown as PageTools
  const times: number[] = []
  for (let run = 0; run < 15; run++) {
    const before = await mainThreadTime()
    if (isColleagues) topic?.set('title', `typed ${run}`)
    else $doc.next(withTitle($doc.value, 'topic-5', `typed ${run}`))
    // Long enough for delayed work to be counted too. The wait itself adds nothing, since only the
    // time the main thread is at work is read.
    await pause(700)
    await painted(page)
    times.push((await mainThreadTime()) - before)
  }
  // The first six of the 15 runs warm up, which leaves nine for the median.
  return median(times.slice(6))
}

async function timeOfNextOpening(count: number, isShared: boolean): Promise<number> {
  const { open } = await openMap(count, isShared)
  const times: number[] = []
  for (let run = 0; run < 7; run++) {
    await pause(300)
    times.push(await open())
  }
  return median(times)
}

/**
 * Making the patch and the pause before it belong to the unmeasured step. The time runs from the
 * command to the page's report that the patch has landed; any other report fails the row.
 */
async function timeOfPatch(count: number, isShared: boolean): Promise<number> {
  const { page } = await openMap(count, isShared)
  const map = await generatedDocument(count)
  return medianTime(
    run => pause(400).then(() => patchBetween(map, withTitle(map, 'topic-5', `patched ${run}`))),
    details =>
      new Promise<void>((resolve, reject) => {
        // Set for each run, as it settles that run's promise, and before the command, so that no
        // answer is missed.
        page.Native = {
          toNative(envelope) {
            const { name, param } = JSON.parse(envelope)
            if (name === 'ChatbotApplyResult') JSON.parse(param).landed ? resolve() : reject(new Error(param))
          },
        }
        page.toReedchime('ApplyChatbotToolEnd', { requestId: 0, toolCallId: 'bench', details })
      }),
  )
}

const sizes = [
  { count: 1000, localPass: 8, colleague: 8, joining: 30, patch: 50 },
  { count: 5000, localPass: 30, colleague: 35, joining: 100, patch: 200 },
]

export default sizes.flatMap(({ count, ...goals }): readonly Row[] => [
  {
    name: `${count} topics: a local pass after one title`,
    goal: goals.localPass,
    measure: () => timeOfLocalPass(count),
  },
  {
    name: `${count} topics: busy with a colleague's title, more than with an own one`,
    goal: goals.colleague,
    // The goal limits the difference, not the whole: 40 ms with a colleague's title and 12 ms with
    // an own one would count as 28.
    measure: async () => (await busyTimeOfTitle(count, true)) - (await busyTimeOfTitle(count, false)),
  },
  {
    name: `${count} topics: joining, more than Init`,
    goal: goals.joining,
    measure: async () => (await timeOfNextOpening(count, true)) - (await timeOfNextOpening(count, false)),
  },
  { name: `${count} topics: a patch of one title, local`, goal: goals.patch, measure: () => timeOfPatch(count, false) },
  { name: `${count} topics: the same, shared`, goal: goals.patch, measure: () => timeOfPatch(count, true) },
])

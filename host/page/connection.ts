import type { CommandPayloads } from '../../src/editor/commands/commandTable'
import type { HostEvents, HostRequests } from '../../src/editor/hostEvents'
import { folderOf } from './server'
import { guarded } from './shell/messages'

export interface Message {
  readonly name: string
  readonly payload: Record<string, unknown>
  /** Of its text, in characters. */
  readonly size: number
}

/** A page in a frame, as a native app has one in a web view. `Events` are the payloads of what it sends, by name. */
export interface FramedPage<Events> {
  readonly frame: HTMLIFrameElement
  /** Calls the listener, after the page's script has ended, for every event of that name. */
  on<Name extends keyof Events & string>(name: Name, listener: (payload: Events[Name]) => unknown): () => void
  /** Hears every event at once. */
  onAny(listener: (message: Message) => void): void
  /** Runs before the scripts of every page that the frame loads: the place to inject objects and listeners. */
  beforeScripts(prepare: (page: Window & typeof globalThis) => void): void
  /** Loads a page such as "/note.html"; ends when it has loaded. */
  load(path: string, parameters?: Readonly<Record<string, string>>): Promise<void>
}

/** A page that sends no token, as the note page, is trusted for its frame alone: pass `withToken` false. */
export function connectTo<Events>(frame: HTMLIFrameElement, { withToken = true } = {}): FramedPage<Events> {
  const bridgeToken = withToken ? crypto.randomUUID() : undefined
  const listeners = new Set<(message: Message) => void>()
  const preparations: ((page: Window & typeof globalThis) => void)[] = [
    page => Object.assign(page, { Native: { toNative } }),
  ]
  // The server writes the call into each page's head.
  Object.assign(frame, { prepare: (page: Window & typeof globalThis) => preparations.map(prepare => prepare(page)) })

  function toNative(text: string): void {
    const { name, param, token } = JSON.parse(text)
    if (token !== bridgeToken) return
    const message = { name, payload: typeof param === 'string' ? JSON.parse(param) : param, size: text.length }
    for (const listener of [...listeners]) listener(message)
  }

  return {
    frame,
    on(wanted, listener) {
      const hear = ({ name, payload }: Message) => {
        if (name === wanted) queueMicrotask(() => guarded(listener)(payload as Events[typeof wanted]))
      }
      listeners.add(hear)
      return () => void listeners.delete(hear)
    },
    onAny: listener => void listeners.add(listener),
    beforeScripts: prepare => void preparations.push(prepare),
    load(path, parameters = {}) {
      const query = new URLSearchParams({ lang: 'en', ...(bridgeToken && { bridgeToken }), ...parameters })
      return new Promise(resolve => {
        frame.addEventListener('load', () => resolve(), { once: true })
        frame.src = `${path}?${query}`
      })
    },
  }
}

export type EditorConnection = FramedPage<HostEvents> & {
  /** From then on, the pictures that the page loads are those of this map. */
  moveTo(mapId: string): void
  send<Name extends keyof CommandPayloads>(
    name: Name,
    ...payload: undefined extends CommandPayloads[Name] ? [CommandPayloads[Name]?] : [CommandPayloads[Name]]
  ): void
  /** Sends what a person typed, unchecked. */
  sendAny(name: string, payload?: unknown): void
  /** Calls the listener before every command. */
  beforeCommands(listener: () => void): void
  /** The next event of that name. */
  next<Name extends keyof HostEvents>(name: Name): Promise<HostEvents[Name]>
  /** The newest event of that name. */
  last<Name extends keyof HostEvents>(name: Name): HostEvents[Name] | undefined
  /** Answers every request of that name; an answer that fails tells the page so. */
  answer<Name extends keyof HostRequests>(
    name: Name,
    answer: (request: HostRequests[Name]['request']) => Promise<HostRequests[Name]['result']>,
  ): void
}

export function connectToEditor(frame: HTMLIFrameElement): EditorConnection {
  const page = connectTo<HostEvents>(frame)
  const newest = new Map<string, unknown>()
  const commandListeners: (() => void)[] = []
  page.onAny(({ name, payload }) => newest.set(name, payload))

  function sendAny(name: string, payload: unknown = {}): void {
    for (const listener of commandListeners) listener()
    ;(frame.contentWindow as Partial<Window> | null)?.toReedchime?.(name, payload)
  }

  return {
    ...page,
    moveTo(mapId) {
      const { location, history } = frame.contentWindow!
      history.replaceState(null, '', `${folderOf(mapId)}/editor.html${location.search}`)
    },
    sendAny,
    beforeCommands: listener => void commandListeners.push(listener),
    send: (name, ...[payload]) => sendAny(name, payload),
    last: <Name extends keyof HostEvents>(name: Name) => newest.get(name) as HostEvents[Name] | undefined,
    next: name =>
      new Promise(resolve => {
        const stop = page.on(name, payload => {
          stop()
          resolve(payload)
        })
      }),
    answer(wanted, answer) {
      page.onAny(({ name, payload: { requestId, ...request } }) => {
        if (name !== wanted) return
        answer(request as HostRequests[typeof wanted]['request']).then(
          result => sendAny('OnNativeCallback', { requestId, success: true, result }),
          () => sendAny('OnNativeCallback', { requestId, success: false }),
        )
      })
    },
  }
}

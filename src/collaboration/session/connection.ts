import { HocuspocusProvider, HocuspocusProviderWebsocket } from '@hocuspocus/provider'
import { fromEvent, NEVER, type Observable } from 'rxjs'
import { Awareness } from 'y-protocols/awareness'
import type * as Y from 'yjs'
import type { RawObject } from '../../basics/rawJson'
import { type Publisher, publisher, pusher } from '../../toolkit/streams/streams'
import { unnestDeletion } from '../binding/deepDeletion'
import type { AwarenessState } from '../presence/collaborators'

/** Keeps one shared document in step with the server, over as many sockets as that takes. */
export interface Connection {
  readonly shared: Y.Doc
  /** True while the server has accepted the page and has sent what it holds. */
  readonly $online: Publisher<boolean>
  /** Settles when no further attempt will be made. */
  readonly ended: Promise<void>
  /** What the server said when it accepted the page last. */
  canWrite(): boolean
  /** The server has confirmed all that was written. */
  readonly $confirmed: Observable<void>
  /** A message is about to be handled after more than ten minutes without any. */
  readonly $longSilence: Observable<void>
  readonly $statelessMessage: Observable<string>
  /** What each client says about itself, this one included. */
  readonly $awarenessStates: Publisher<readonly AwarenessState[]>
  setAwarenessField(name: string, value: unknown): void
  close(): void
}

export interface ConnectionSettings {
  readonly shared: Y.Doc
  readonly name: string
  readonly token: string
  /** Asked at each attempt. */
  url(): string
  /** After how many milliseconds to try again; null gives up. */
  answerRefusal(reason: string): Promise<number | null>
}

export function computeWebsocketUrl(
  host: string,
  category: 'doc' | 'shared',
  fileId: string,
  parameters: Readonly<Record<string, string>>,
): string {
  return `wss://${host}/api/drive/connection/${category}/${encodeURIComponent(fileId)}?${new URLSearchParams(parameters)}`
}

// In milliseconds. The pauses double, until a connection has held for a while.
const FIRST_PAUSE = 500
const LONGEST_PAUSE = 30_000
const STEADY_TIME = 5000
const LONG_SILENCE = 600_000
/** Colleagues forget a page that has said nothing about itself for 30 seconds. */
const PRESENCE_RENEWAL = 10_000
/** After which a line counts as dead. */
const LONGEST_WAIT_FOR_MESSAGE = 30_000
// The same while page and server bring each other up to date: on a slow line, one large message looks like silence. Each
// attempt that ends so gives the next one twice the time.
const FIRST_EXCHANGE = 60_000
const LONGEST_EXCHANGE = 300_000

export function openConnection({ shared, name, token, url, answerRefusal }: ConnectionSettings): Connection {
  const $online = publisher(false)
  const $confirmed = pusher()
  const $longSilence = pusher()
  const $statelessMessage = pusher<string>()
  const $awarenessStates = publisher<readonly AwarenessState[]>([])
  let provider: HocuspocusProvider | null = null
  let ownState: RawObject = {}
  let awarenessClock = 0
  let canWrite = false
  let isClosed = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let isPausing = false
  let pause = FIRST_PAUSE
  let exchangeTime = FIRST_EXCHANGE
  let onlineSince = 0
  // By the calendar's clock: timers stand still while a device sleeps.
  let lastMessageTime = Date.now()
  let noteEnd = () => {}
  const ended = new Promise<void>(resolve => {
    noteEnd = resolve
  })
  const watchingDevice = deviceGoes('online').subscribe(endPause)

  // Each attempt has a provider of its own. The library's way to connect again notices neither a refusal nor a document
  // that the server has closed, and its pauses cannot be ended.
  function attempt(): void {
    isPausing = false
    const awareness = new Awareness(shared)
    // Others ignore a state whose clock isn't later than the last that they know.
    awareness.meta.set(shared.clientID, { clock: awarenessClock, lastUpdated: Date.now() })
    awareness.setLocalState(ownState)
    const onLoss = () => {
      if (provider === present) pauseAndAttempt()
    }
    const socket = new HocuspocusProviderWebsocket({
      url: url(),
      autoConnect: false,
      maxAttempts: 1,
      // Until the first message; the library looks after the others.
      timeout: LONGEST_WAIT_FOR_MESSAGE,
      onMaxAttemptsFailed: onLoss,
    })
    const present: HocuspocusProvider = new HocuspocusProvider({
      websocketProvider: socket,
      document: shared,
      name,
      token,
      awareness,
      onMessage() {
        if (Date.now() - lastMessageTime > LONG_SILENCE) $longSilence.next()
        if (!present.isAuthenticated) return
        lastMessageTime = Date.now()
        // The timer that renews it may run once a minute while the page is in the background. Messages always come.
        const { lastUpdated = 0 } = awareness.meta.get(shared.clientID) ?? {}
        if (lastMessageTime - lastUpdated >= PRESENCE_RENEWAL) awareness.setLocalState(ownState)
      },
      onAuthenticated() {
        socket.configuration.messageReconnectTimeout = exchangeTime
        exchangeTime = Math.min(2 * exchangeTime, LONGEST_EXCHANGE)
      },
      onSynced() {
        if (!present.isAuthenticated) return
        canWrite = present.authorizedScope === 'read-write'
        onlineSince = Date.now()
        $online.next(true)
      },
      onAuthenticationFailed: ({ reason }) => void takeRefusal(reason),
      onUnsyncedChanges({ number }) {
        if (number > 0) return
        socket.configuration.messageReconnectTimeout = LONGEST_WAIT_FOR_MESSAGE
        exchangeTime = FIRST_EXCHANGE
        $confirmed.next()
      },
      onStateless: ({ payload }) => $statelessMessage.next(payload),
      onAwarenessChange: ({ states }) => $awarenessStates.next(states),
      onClose: onLoss,
      onDisconnect: onLoss,
    })
    provider = present
    present.attach()
    void socket.connect()
  }

  function hangUp(): void {
    if (!provider) return
    const { awareness, configuration } = provider
    const leaving = provider
    provider = null
    leaving.destroy()
    configuration.websocketProvider.destroy()
    awarenessClock = awareness?.meta.get(shared.clientID)?.clock ?? awarenessClock
    $awarenessStates.next([])
    if ($online.value && !isClosed) $online.next(false)
  }

  function pauseAndAttempt(): void {
    if ($online.value && Date.now() - onlineSince >= STEADY_TIME) pause = FIRST_PAUSE
    hangUp()
    isPausing = true
    timer = setTimeout(attempt, pause)
    pause = Math.min(2 * pause, LONGEST_PAUSE)
  }

  async function takeRefusal(reason: string): Promise<void> {
    hangUp()
    const delay = await answerRefusal(reason)
    if (delay === null) close()
    else if (!isClosed) timer = setTimeout(attempt, delay)
  }

  function endPause(): void {
    if (!isPausing) return
    clearTimeout(timer)
    attempt()
  }

  function close(): void {
    isClosed = true
    watchingDevice.unsubscribe()
    clearTimeout(timer)
    hangUp()
    noteEnd()
  }

  unnestDeletion()
  attempt()
  return {
    shared,
    $online,
    ended,
    canWrite: () => canWrite,
    $confirmed,
    $longSilence,
    $statelessMessage,
    $awarenessStates,
    setAwarenessField(field, value) {
      ownState = { ...ownState, [field]: value }
      provider?.awareness?.setLocalState(ownState)
    },
    close,
  }
}

/** The device knows sooner than a socket that its network is gone, or back. */
export function deviceGoes(state: 'online' | 'offline'): Observable<unknown> {
  return typeof window === 'undefined' ? NEVER : fromEvent(window, state)
}

/** Answers true as soon as the connection is online and the condition holds, and false if it ends before. */
export function whenOnline(connection: Connection, condition: () => boolean = () => true): Promise<boolean> {
  return new Promise(resolve => {
    const check = () => {
      if (connection.$online.value && condition()) finish(true)
    }
    function finish(isOnline: boolean): void {
      following.unsubscribe()
      connection.shared.off('update', check)
      resolve(isOnline)
    }
    const following = connection.$online.subscribe(() => queueMicrotask(check))
    connection.shared.on('update', check)
    void connection.ended.then(() => finish(false))
  })
}

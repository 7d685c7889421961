/*
 * Runs a connection against a fake WebSocket and a clock that starts at zero, and checks when it
 * makes sockets, what it sends and what it reports. Each test picks the events that its sockets
 * fire, then plays the server through the newest one. Advancing the timers lets pauses and
 * timeouts run; setting the system time moves the date alone.
 */
import { OutgoingMessage } from '@hocuspocus/server'
import { expect, onTestFinished, test, vi } from 'vitest'
import * as Y from 'yjs'
import { type Connection, openConnection } from './connection'

// The library keeps the function that it finds when it is loaded.
vi.hoisted(() => {
  // biome-ignore lint/complexity/useDateNow: asks the clock that a test has set.
  Date.now = () => new Date().getTime()
})

interface TestConnection {
  readonly connection: Connection
  /** In which seconds its sockets were made. */
  readonly times: readonly number[]
  /** To the newest socket. */
  readonly send: (message: OutgoingMessage) => void
  /** What the page has sent. */
  readonly sent: readonly Uint8Array[]
}

/** Each of its sockets tells of these events, and of what the test sends. */
function connectBySockets(...events: readonly string[]): TestConnection {
  const times: number[] = []
  const sent: Uint8Array[] = []
  let newest = new EventTarget()
  class Socket extends EventTarget {
    readonly readyState = 1
    constructor() {
      super()
      times.push(Date.now() / 1000)
      newest = this
      // Nobody can listen to a socket before its constructor has returned, so the events wait for
      // a microtask.
      queueMicrotask(() => {
        for (const name of events) this.dispatchEvent(new Event(name))
      })
    }
    send(message: Uint8Array): void {
      sent.push(message)
    }
    close(): void {}
  }
  vi.useFakeTimers({ now: 0 })
  vi.stubGlobal('WebSocket', Socket)
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals())
  const settings = { name: 'doc.file', token: '', url: () => 'wss://nowhere', answerRefusal: async () => null }
  return {
    connection: openConnection({ shared: new Y.Doc(), ...settings }),
    times,
    sent,
    // Looks up the newest socket at each call, so the same function still works after a reconnect.
    send: message => newest.dispatchEvent(new MessageEvent('message', { data: message.toUint8Array() })),
  }
}

test('the pauses between attempts grow to half a minute, and end when the device is online again', async () => {
  const device = new EventTarget()
  // Has to stand before the connection opens, which looks for a window only then.
  vi.stubGlobal('window', device)
  const { connection, times } = connectBySockets('error', 'close')
  await vi.advanceTimersByTimeAsync(70_000)
  device.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(1000)
  connection.close()
  device.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(70_000)
  // The pauses last 0.5, 1, 2, 4, 8, 16 and 30 seconds. The next would end at 91.5, but the device
  // cuts it short at 70. Its second event comes after closing and adds nothing.
  expect(times).toEqual([0, 0.5, 1.5, 3.5, 7.5, 15.5, 31.5, 61.5, 70])
  expect(vi.getTimerCount()).toBe(0)
})

test('a line that dies before the first message is given up', async () => {
  const { connection, times } = connectBySockets('open')
  await vi.advanceTimersByTimeAsync(35_000)
  // The first socket is given up after about 30 seconds, and the second follows half a second
  // later.
  expect(times).toHaveLength(2)
  connection.close()
})

test('a line may be silent for a minute while a map comes over it, twice that at the next attempt, and half a minute later on', async () => {
  const { connection, times, send } = connectBySockets('open')
  const accept = () => send(new OutgoingMessage('doc.file').writeAuthenticated(false))
  await vi.advanceTimersByTimeAsync(1000)
  accept()
  await vi.advanceTimersByTimeAsync(55_000)
  // The minute counts from the acceptance at second 1: the line holds at 56 and is gone by 76.
  expect(times).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(times).toHaveLength(2)
  accept()
  await vi.advanceTimersByTimeAsync(110_000)
  expect(times).toHaveLength(2)
  // Once nothing is unconfirmed, the limit falls from two minutes to 30 seconds.
  send(new OutgoingMessage('doc.file').writeSyncStatus(true))
  await vi.advanceTimersByTimeAsync(45_000)
  expect(times).toHaveLength(3)
  connection.close()
})

test('a page whose timers stand still in the background tells the others that it is there when it hears of them', async () => {
  const { connection, send, sent } = connectBySockets('open')
  connection.setAwarenessField('user', 'Ann')
  await vi.advanceTimersByTimeAsync(1000)
  send(new OutgoingMessage('doc.file').writeAuthenticated(false))
  const hear = (time: number) => {
    const before = sent.length
    vi.setSystemTime(time)
    send(new OutgoingMessage('doc.file').writeSyncStatus(true))
    return sent.slice(before).map(message => String.fromCharCode(...message).includes('Ann'))
  }
  // The state dates from 0. It is too young to renew at 5 seconds, is sent again at 15, and is
  // only 5 seconds old at 20.
  expect([hear(5000), hear(15_000), hear(20_000)]).toEqual([[], [true], []])
  connection.close()
})

test('only more than ten minutes without a message are a long silence', async () => {
  const { connection, send } = connectBySockets('open')
  let silences = 0
  connection.$longSilence.subscribe(() => silences++)
  await vi.advanceTimersByTimeAsync(1000)
  send(new OutgoingMessage('doc.file').writeAuthenticated(false))
  const silencesAt = [5, 16].map(minute => {
    vi.setSystemTime(minute * 60_000)
    send(new OutgoingMessage('doc.file').writeSyncStatus(true))
    return silences
  })
  // The first message comes after 5 minutes, the second 11 minutes after the first.
  expect(silencesAt).toEqual([0, 1])
  connection.close()
})

import { expect, onTestFinished, test, vi } from 'vitest'
import * as Y from 'yjs'
import { type Connection, openConnection } from './connection'

/** Each of its sockets tells of these events and nothing more. Answers in which seconds they were made, too. */
function connectBySockets(...events: readonly string[]): { readonly connection: Connection; readonly times: number[] } {
  const times: number[] = []
  class Socket extends EventTarget {
    constructor() {
      super()
      times.push(Date.now() / 1000)
      queueMicrotask(() => {
        for (const name of events) this.dispatchEvent(new Event(name))
      })
    }
    close(): void {}
  }
  vi.useFakeTimers({ now: 0 })
  vi.stubGlobal('WebSocket', Socket)
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals())
  const settings = { name: 'doc.file', token: '', url: () => 'wss://nowhere', answerRefusal: async () => null }
  return { connection: openConnection({ shared: new Y.Doc(), ...settings }), times }
}

test('the pauses between attempts grow to half a minute, and end when the device is online again', async () => {
  const device = new EventTarget()
  vi.stubGlobal('window', device)
  const { connection, times } = connectBySockets('error', 'close')
  await vi.advanceTimersByTimeAsync(70_000)
  device.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(1000)
  connection.close()
  device.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(70_000)
  expect(times).toEqual([0, 0.5, 1.5, 3.5, 7.5, 15.5, 31.5, 61.5, 70])
  expect(vi.getTimerCount()).toBe(0)
})

test('a line that dies before the first message is given up', async () => {
  const { connection, times } = connectBySockets('open')
  await vi.advanceTimersByTimeAsync(35_000)
  expect(times).toHaveLength(2)
  connection.close()
})

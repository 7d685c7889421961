import { expect, onTestFinished, test, vi } from 'vitest'
import * as Y from 'yjs'
import { openConnection } from './connection'

test('the pauses between attempts grow to half a minute, and end when the device is online again', async () => {
  const device = new EventTarget()
  const times: number[] = []
  class SocketToNowhere extends EventTarget {
    constructor() {
      super()
      times.push(Date.now())
      queueMicrotask(() => {
        for (const name of ['error', 'close']) this.dispatchEvent(new Event(name))
      })
    }
    close(): void {}
  }
  vi.useFakeTimers({ now: 0 })
  vi.stubGlobal('WebSocket', SocketToNowhere)
  vi.stubGlobal('window', device)
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals())

  const settings = { name: 'doc.file', token: '', url: () => 'wss://nowhere', answerRefusal: async () => null }
  const connection = openConnection({ shared: new Y.Doc(), ...settings })
  await vi.advanceTimersByTimeAsync(70_000)
  device.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(1000)
  connection.close()
  device.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(70_000)
  expect(times.map(time => time / 1000)).toEqual([0, 0.5, 1.5, 3.5, 7.5, 15.5, 31.5, 61.5, 70])
  expect(vi.getTimerCount()).toBe(0)
})

test('a line that dies before the first message is given up', async () => {
  let count = 0
  class SilentSocket extends EventTarget {
    constructor() {
      super()
      count++
      queueMicrotask(() => this.dispatchEvent(new Event('open')))
    }
    close(): void {}
  }
  vi.useFakeTimers({ now: 0 })
  vi.stubGlobal('WebSocket', SilentSocket)
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals())

  const settings = { name: 'doc.file', token: '', url: () => 'wss://silent', answerRefusal: async () => null }
  const connection = openConnection({ shared: new Y.Doc(), ...settings })
  await vi.advanceTimersByTimeAsync(35_000)
  expect(count).toBe(2)
  connection.close()
})

/*
 * Checks the page's side of the bridge: how events are wrapped for the host, and how answers find
 * their requests. Each test loads a fresh copy of the module against a stubbed address and host
 * object, and reads what was sent from `envelopes`.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'

/** A page with its own address and its own state, and what it sends to the host. */
async function openPage(search = '') {
  const envelopes: string[] = []
  // The module reads the token once, while it loads, and keeps its request counter and open
  // requests. Without the reset, a second page would share them, and the address must be stubbed
  // before the import.
  vi.resetModules()
  vi.stubGlobal('location', { search })
  vi.stubGlobal('Native', { toNative: (envelope: string) => envelopes.push(envelope) })
  const bridge = await import('./hostBridge')
  return { ...bridge, envelopes }
}

afterEach(() => vi.unstubAllGlobals())

describe('events to the host', () => {
  it('wrap the payload as text, with the token that the page was given', async () => {
    const open = await openPage('?bridgeToken=&lang=de')
    open.toNative('Ready')
    open.toNative('InitSheets', [{ id: 'a' }])
    expect(open.envelopes).toEqual([
      '{"name":"Ready","param":"{}"}',
      '{"name":"InitSheets","param":"[{\\"id\\":\\"a\\"}]"}',
    ])
    expect(open.isBridgeIsolated()).toBe(false)

    // An encoded plus sign is needed here, since a bare one in a query is read as a space.
    const isolated = await openPage('?bridgeToken=t%2B1')
    isolated.toNative('Ready')
    expect(isolated.envelopes).toEqual(['{"name":"Ready","param":"{}","token":"t+1"}'])
    expect(isolated.isBridgeIsolated()).toBe(true)
  })

  it('may hold data that is deeper than the call stack', async () => {
    const { toNative, envelopes } = await openPage()
    let data = {}
    for (let depth = 0; depth < 20_000; depth++) data = { data }
    toNative('OnContentRepaired', data)
    // Each level adds the 9 characters of its wrapper, and the innermost empty object adds 2:
    // 180,002 in all.
    expect(JSON.parse(envelopes[0] ?? '').param).toHaveLength(20_000 * '{"data":}'.length + 2)
  })

  it('are dropped without a host', async () => {
    const { toNative } = await openPage()
    // The host object is looked up at each sending, so removing it after the import takes effect.
    vi.stubGlobal('Native', undefined)
    expect(() => toNative('Ready')).not.toThrow()
  })
})

describe('requests to the host', () => {
  it('end with their own answer, in any order, once', async () => {
    const { toNativeAsync, resolveNativeCallback, envelopes } = await openPage()
    const first = toNativeAsync('MeasureImage', { src: 'a' })
    const second = toNativeAsync('MeasureImage', { src: 'b' })
    const third = toNativeAsync('FlushRootTitle')
    expect(envelopes.map(envelope => JSON.parse(envelope).param)).toEqual([
      '{"requestId":0,"src":"a"}',
      '{"requestId":1,"src":"b"}',
      '{"requestId":2}',
    ])
    // Request 1 is settled by its first answer, so the later failure changes nothing. A missing
    // success flag counts as failure for request 2, and the unknown id 77 is ignored.
    resolveNativeCallback(1, true, 'of b')
    resolveNativeCallback(1, false)
    resolveNativeCallback(0, true, 'of a')
    resolveNativeCallback(2)
    resolveNativeCallback(77, true)
    expect(await Promise.all([first, second])).toEqual(['of a', 'of b'])
    await expect(third).rejects.toBeUndefined()
  })
})

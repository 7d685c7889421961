/*
 * Tests the providers of pictures, markers and task members, mostly through the callbacks they
 * answer. Upload statuses are shared by the whole module and aren't reset between tests, so the
 * tests use different keys. The host and the window are stubbed where a test needs them and
 * restored afterwards.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { BuiltinImageSource } from '../../toolkit/vocabulary/imageSources'
import { makeResourceProvider } from './imageSources'
import { makeMarkerComparer, makeMarkerProvider } from './markers'
import { makeTaskImageLoader } from './taskImageLoader'
import { makeTaskModule } from './taskModule'
import { setZuqUploadStatus } from './uploadStatus'

// Without this, the stubbed Native and window of the marker test would reach the tests after it.
afterEach(() => void vi.unstubAllGlobals())

const errorPlaceholder = '/fernwing/addons/image_error_placeholder.svg'

describe('image sources', () => {
  it('are answered at once where they are known', () => {
    setZuqUploadStatus('resources/there.png', 'succeeded')
    setZuqUploadStatus('resources/lost.png', 'failed')
    const provide = makeResourceProvider()
    // The three sources answered with null climb out in different ways: with dots after the
    // prefix, with dots in a bare path, and with percent-encoded dots.
    for (const [source, expected] of [
      ['zuq:resources/unknown.png', 'zuq/resources/unknown.png'],
      ['zuq:resources/there.png', 'zuq/resources/there.png'],
      ['zuq:resources/lost.png', errorPlaceholder],
      ['zuq:../../../secret.png', null],
      ['zuq/../../x.svg', null],
      ['zuq:resources/%2e%2e/%2e%2e/x.png', null],
      [BuiltinImageSource.ImageErrorPlaceholder, errorPlaceholder],
    ] as const) {
      const callback = vi.fn()
      provide(source)(callback)
      // Nothing is awaited before this check, so an answer given in a later turn would fail it.
      expect(callback).toHaveBeenCalledExactlyOnceWith(expected)
    }
  })

  it.each([
    ['succeeded', 'zuq/resources/succeeded.png'],
    ['failed', errorPlaceholder],
  ])('wait for an upload until it has %s', async (status, expected) => {
    const key = `resources/${status}.png`
    setZuqUploadStatus(key, 'pending')
    const callback = vi.fn()
    makeResourceProvider()(`zuq:${key}`)(callback)
    // Reporting pending a second time must not count as the end of the upload.
    setZuqUploadStatus(key, 'pending')
    // A timer turn lets the promise callbacks queued so far run first, so that the silence checked
    // next means something.
    await new Promise(resolve => setTimeout(resolve))
    expect(callback).not.toHaveBeenCalled()
    setZuqUploadStatus(key, status)
    await vi.waitFor(() => expect(callback).toHaveBeenCalledExactlyOnceWith(expected))
  })
})

describe('markers', () => {
  // The same marker stands in the group, which the comparer reads, and behind the lookup by id,
  // which the provider uses.
  const own = { id: 'own', name: 'Mine', resource: 'zuq:resources/own.png' }
  const sheet = {
    customMarkerGroups: [{ id: 'group', name: 'Group', markers: [own] }],
    customMarkerDescriptionFor: (id: string) => (id === own.id ? own : null),
  }

  it('are ordered as in the catalogue, then as in the document, then not at all', () => {
    const compare = makeMarkerComparer(() => [sheet])
    // Places follow first appearance: the priorities come from the catalogue and own comes after
    // it, while strange has no place and goes last.
    expect(['strange', 'own', 'priority-2', 'priority-1'].sort(compare)).toEqual([
      'priority-1',
      'priority-2',
      'own',
      'strange',
    ])
    // Both get Number.MAX_SAFE_INTEGER as their place, so the difference is 0.
    expect(compare('strange', 'unknown')).toBe(0)
  })

  it('have pictures from the document, or none', () => {
    const provide = makeMarkerProvider(() => [sheet])
    const callback = vi.fn()
    // Neither id is in the catalogue, so the document is searched and no stub of the host is
    // needed.
    provide('own')(callback)
    provide('strange')(callback)
    expect(callback.mock.calls).toEqual([[{ imageSource: 'zuq/resources/own.png', name: 'Mine' }], [null]])
  })

  it('have none when the host cannot load it, until the device is back online', async () => {
    const { resolveNativeCallback } = await import('../../toolkit/bridge/hostBridge')
    let isOnline = false
    vi.stubGlobal('Native', {
      // The envelope is parsed twice because its param is itself a JSON string. isOnline is read
      // at each request and decides whether the request succeeds.
      toNative: (envelope: string) =>
        resolveNativeCallback(JSON.parse(JSON.parse(envelope).param).requestId, isOnline, { dataUrl: 'data:one' }),
    })
    // A bare EventTarget is enough of a window, since the retry just listens for the online event.
    const device = new EventTarget()
    vi.stubGlobal('window', device)
    const callback = vi.fn()
    makeMarkerProvider(() => [])('priority-1')(callback)
    await vi.waitFor(() => expect(callback).toHaveBeenCalledExactlyOnceWith(null))
    // Has to change before the event, because the listener asks the host again at once.
    isOnline = true
    device.dispatchEvent(new Event('online'))
    await vi.waitFor(() =>
      expect(callback).toHaveBeenLastCalledWith(expect.objectContaining({ imageSource: 'data:one' })),
    )
  })
})

describe('task pictures', () => {
  const colors = { frontColor: '#112233ff', backColor: '#445566ff' }
  // Relies on the loader answering before it returns. Without a picture uri is '', where indexOf
  // gives -1, slice starts at 0 and the decoded text is '' as well.
  const svgOf = (appearance: string, options: object) => {
    let uri = ''
    makeTaskImageLoader()(appearance, { ...colors, ...options })(answer => {
      uri = answer
    })
    return atob(uri.slice(uri.indexOf(',') + 1))
  }

  it('show a quarter of a pie as an arc from the top to the right', () => {
    // The flags 0 0 1 ask for the shorter arc, drawn clockwise. If nothing matches, both ends are
    // undefined, become NaN and fail the checks.
    const [, endX, endY] = /A\S+ \S+ 0 0 1 (\S+) (\S+) L8 8 Z/.exec(svgOf('todo-progress', { progress: 0.25 })) ?? []
    // The centre is 8, 8 and the radius 16/3, so a quarter ends at about 13.33, 8.
    expect(Number(endX)).toBeCloseTo(8 + 16 / 3)
    expect(Number(endY)).toBeCloseTo(8)
  })

  it('never show less than a tenth of a pie, or more than nine', () => {
    // Compares whole pictures: 0.05 is drawn as 0.1, and below 0.95 as 0.9.
    expect(svgOf('todo-progress', { progress: 0.05 })).toBe(svgOf('todo-progress', { progress: 0.1 }))
    expect(svgOf('todo-progress', { progress: 0.95 })).toBe(svgOf('todo-progress', { progress: 0.9 }))
    // A progress of exactly 0 isn't raised to a tenth; it has no slice at all.
    expect(svgOf('todo-progress', { progress: 0 })).not.toContain('<path')
  })

  it('are missing for a priority that has no color', () => {
    // Priority 0 has a color of its own, so zero must not be taken for a missing priority.
    expect(svgOf('task-priority', { priority: 0 })).toContain('#BF2A2A')
    expect(svgOf('task-priority', { priority: 10 })).toBe('')
  })
})

it('stands in for a task member that the host has not told', () => {
  const tasks = makeTaskModule()
  // Two calls show that appending keeps the members told earlier.
  tasks.appendTaskMembers(new Map([['a', { id: 'a', displayName: 'Ann' }]]))
  tasks.appendTaskMembers(new Map([['b', { id: 'b', displayName: 'Bob' }]]))
  // The answer keeps the order asked for, not the order of telling, and the unknown c gets its id
  // as display name.
  expect(tasks.loadTaskMembers(['b', 'c', 'a']).map(({ displayName }) => displayName)).toEqual(['Bob', 'c', 'Ann'])
  expect(tasks.loadTaskMember('')).toBeNull()
})

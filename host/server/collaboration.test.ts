/*
 * Starts the real server inside the test and lets real clients join it over websockets, each with
 * a document of its own. The first test forges updates with a copy of one client's document,
 * pushes them through another's connection, and then looks at the result through clients that join
 * later. The second one reads the message that the server sends back when it refuses a change.
 */
import { tmpdir } from 'node:os'
import { firstValueFrom } from 'rxjs'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import * as Y from 'yjs'
import { isSharedList, type SharedList, sharedContentOf } from '../../src/collaboration/binding/sharedJson'
import { type Connection, openConnection, whenOnline } from '../../src/collaboration/session/connection'
import { startHostServer } from './server'

/** Answers a function that joins a new shared map, which holds an empty list. */
async function shareMap(): Promise<() => Promise<Connection>> {
  vi.stubGlobal('WebSocket', WebSocket)
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => {
    vi.unstubAllGlobals()
    log.mockRestore()
  })
  const server = await startHostServer({ port: 0, built: true, folders: { samples: tmpdir(), maps: tmpdir() } })
  onTestFinished(server.close)
  const body = JSON.stringify({ name: 'Map', content: '[[]]', metadata: '{}' })
  const { fileId } = await (await fetch(`${server.url}co-editing/share`, { method: 'POST', body })).json()
  return async () => {
    // The server finds the file by what follows the dot in the name. The map was shared without a
    // password, so none is sent.
    const connection = openConnection({
      shared: new Y.Doc(),
      name: `doc.${fileId}`,
      token: 'anybody',
      // Only the first "http" gives way to "ws". The server destroys sockets whose path doesn't
      // begin with /api/drive/connection/.
      url: () => `${server.url.replace('http', 'ws')}api/drive/connection/doc/${fileId}`,
      answerRefusal: async () => null,
    })
    onTestFinished(connection.close)
    await whenOnline(connection)
    return connection
  }
}

/**
 * At the front, so that get(0) finds the new list whatever else is there.
 */
const addList = (content: SharedList) => content.insert(0, [new Y.Array()])

/** In steps that are small enough, one by one. */
function nestDeeply(list: unknown): void {
  let innermost = list as SharedList
  const nest = () => {
    for (let level = 0; level < 900; level++) {
      addList(innermost)
      innermost = innermost.get(0) as SharedList
    }
  }
  // Each transaction makes one update of 900 levels. Two bring 1800, which is allowed; the third
  // would reach 2700 and pass the limit of 2500.
  for (let step = 0; step < 4; step++) innermost.doc?.transact(nest)
}

function levelsOf(list: unknown): number {
  let levels = 0
  for (let inner = list; isSharedList(inner); inner = inner.get(0)) levels++
  return levels
}

test.each<[string, (content: SharedList) => void]>([
  ['nests lists in several messages at once', content => nestDeeply(content.get(1))],
  ['nests lists in what another is about to write', content => nestDeeply(content.get(0))],
  ['deletes what another is about to write', content => content.delete(0)],
])('a client that %s harms nobody', async (_, change) => {
  const join = await shareMap()
  const [{ shared: honest }, { shared: hostile }] = [await join(), await join()]

  const copy = new Y.Doc()
  Y.applyUpdate(copy, Y.encodeStateAsUpdate(honest))
  const { clientID } = copy
  // Under the honest client's id the copy writes the very item that the honest page will write
  // below, with the same clock. No listener is attached yet, so this item is never sent.
  // Afterwards index 0 holds it, and index 1 the list that was there from the beginning.
  copy.clientID = honest.clientID
  addList(sharedContentOf(copy))
  copy.clientID = clientID
  // The connection sends whatever its document calls an update.
  copy.on('update', (update, ...rest) => hostile.emit('update', [update, ...rest]))
  change(sharedContentOf(copy))

  const { shared: witness } = await join()
  addList(sharedContentOf(honest))
  // The honest change has to arrive although the server got updates that refer to it beforehand.
  await expect.poll(() => sharedContentOf(witness).length).toBe(2)
  const content = sharedContentOf((await join()).shared).toArray()
  expect(content).toHaveLength(2)
  // Leaves a little room above the 2500 levels that the server takes.
  expect(Math.max(...content.map(levelsOf))).toBeLessThan(2600)
})

test('who nests too deeply is told why nobody gets the changes', async () => {
  const { shared, $statelessMessage } = await (await shareMap())()
  // Subscribes before the change is made, or the answer could be missed.
  const message = firstValueFrom($statelessMessage)
  nestDeeply(sharedContentOf(shared).get(0))
  expect(JSON.parse(await message)).toEqual({ refused: 'tooDeep' })
})

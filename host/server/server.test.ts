/*
 * Starts one real server on the loopback address and asks it over HTTP and WebSocket, so that the
 * request check, the decoding of paths and the routes are tested together. Most tests go through
 * `ask`; a few call `openMap` and `saveMap` directly to prepare a file. The server and its folder
 * of maps are shared by all tests, and a map that one test leaves open stays open for the next. A
 * request that names no map gets its file from the newest one that has it, so the order in which a
 * test opens or caches maps decides what it is answered.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { strToU8, zipSync } from 'fflate'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { openMap, saveMap } from './mapFiles'
import { type HostServer, startHostServer } from './server'

const root = fileURLToPath(new URL('../..', import.meta.url))
let maps: string
let server: HostServer
beforeAll(async () => {
  maps = mkdtempSync(join(tmpdir(), 'maps-'))
  const folders = { samples: join(root, 'samples'), maps }
  // Vite's cache lies within the temporary folder, so it goes away with it. The list of maps
  // leaves it out, since its name doesn't end with ".korva".
  server = await startHostServer({ port: 0, built: false, folders, cacheFolder: join(maps, '.vite') })
})
afterAll(async () => {
  // The server has to stop first, because its cache is in the folder that is removed next.
  await server.close()
  rmSync(maps, { recursive: true, force: true })
})

interface Answer {
  readonly status: number
  readonly body: string
}

/** Sends the path and the headers as they are, which a browser and `fetch` would not do. */
function ask(path: string, headers: Record<string, string> = {}, body?: object | string): Promise<Answer> {
  // Only the host name and the port are taken from the parsed address. A path that went through
  // `URL` would lose its ".." before it is sent.
  const { hostname, port } = new URL(server.url)
  return new Promise((resolve, reject) => {
    // Any body makes it a POST, even `{}`, which is how "/new" is asked with nothing to say.
    const asked = request({ hostname, port, path, headers, method: body === undefined ? 'GET' : 'POST' }, response => {
      const chunks: Buffer[] = []
      response.on('data', chunk => chunks.push(chunk))
      response.on('end', () => resolve({ status: response.statusCode ?? 0, body: String(Buffer.concat(chunks)) }))
    })
    // Only a failed connection rejects. A refusal such as 403 resolves like any other answer.
    asked.on('error', reject)
    // Strings go out as they are, for "/close" and "/resource", which read the plain body; objects
    // go out as JSON.
    asked.end(typeof body === 'object' ? JSON.stringify(body) : body)
  })
}

describe('only the own page is answered', () => {
  test.each<[string, (port: string) => Record<string, string>, number]>([
    ['itself', port => ({ host: `127.0.0.1:${port}`, origin: `http://127.0.0.1:${port}` }), 200],
    ['itself by its other name', port => ({ host: `localhost:${port}`, 'sec-fetch-site': 'same-origin' }), 200],
    ['the address bar', () => ({ 'sec-fetch-site': 'none' }), 200],
    ['a name that leads here', port => ({ host: `evil.example:${port}` }), 403],
    ['another port', () => ({ host: '127.0.0.1:1' }), 403],
    ['a foreign page', () => ({ origin: 'https://evil.example' }), 403],
    ['a page without an address', () => ({ origin: 'null' }), 403],
    ['a picture in a foreign page', () => ({ 'sec-fetch-site': 'cross-site' }), 403],
    ['a page on another local port', () => ({ 'sec-fetch-site': 'same-site' }), 403],
  ])('%s', async (_, headersOf, status) => {
    // The table holds functions because it is built before `beforeAll` has run, when the port
    // isn't known yet.
    const headers = headersOf(new URL(server.url).port)
    expect((await ask('/maps', headers)).status).toBe(status)
    // A POST has to pass the same check. Closing an unknown id changes nothing and still answers
    // 200, so it can be asked in every case.
    expect((await ask('/close', headers, 'unknown')).status).toBe(status)
  })
})

test('no path leads out of the served folders', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // These have to be served, or a server that refuses everything would pass the loop below.
  for (const path of ['/fernwing/fonts/files/Arvo-Regular.ttf', '/editor.html', '/src/editor/start.ts']) {
    expect([path, (await ask(path)).status]).toEqual([path, 200])
  }
  for (const path of [
    '/fernwing/../../package.json',
    '/fernwing/..%2f..%2fpackage.json',
    '/fernwing/%2e%2e%2f%2e%2e%2fpackage.json',
    '/fernwing/..%5c..%5cpackage.json',
    '/fernwing/a%00b',
    '/zuq/..%2fcontent.json',
    '/@fs/etc/passwd',
    '/package.json',
    '/src/../package.json',
    `/@fs${root}package.json`,
    '/__open-in-editor?file=package.json',
    '/__open-in-editor/../src/x?file=package.json',
    '/..%2f..%2f..%2f..%2f..%2f..%2fetc/passwd',
  ]) {
    const { status, body } = await ask(path)
    // The path is in both arrays so that a failure names it. The body is looked at too, since a
    // refusal could still quote the file.
    expect([path, status, /reedchime|root:/.test(body)]).toEqual([path, expect.toSatisfy(code => code >= 400), false])
  }
  log.mockRestore()
})

test('why a file cannot be read is told in short, whatever it holds', async () => {
  // Valid JSON of 200,001 letters, but an array. The reason quotes it, and the server cuts the
  // reason to 300 letters.
  const manifest = strToU8(JSON.stringify(Array(1e5).fill(1)))
  writeFileSync(join(maps, 'Odd.korva'), zipSync({ 'manifest.json': manifest }))
  const { status, body } = await ask('/open', {}, { folder: 'maps', name: 'Odd' })
  expect([status, body.slice(0, 23)]).toEqual([400, 'Not a JSON object: [1,1'])
  expect(body.length).toBeLessThan(1000)
})

test('a map is saved with its own files while another one is open', async () => {
  const open = async (name: string, folder = 'samples') =>
    JSON.parse((await ask('/open', {}, { folder, name })).body) as { readonly id: string }
  const first = await open('elements')
  const second = await open('plain')
  expect(await ask('/save', {}, { ...first, name: 'Elements' })).toMatchObject({ status: 200 })
  await ask('/close', {}, first.id)
  await ask('/close', {}, second.id)
  // Neither map is open now, so the picture that is found at the end can only come from the saved
  // archive.
  expect(await ask('/zuq/resources/landscape.svg')).toMatchObject({ status: 404 })
  expect(await ask('/save', {}, { ...first, name: 'Elements' })).toMatchObject({ status: 409 })

  await open('Elements', 'maps')
  expect(await ask('/zuq/resources/landscape.svg')).toMatchObject({ status: 200 })
})

test('a file whose name holds a code is found by the address that pages make of it', async () => {
  const { id } = JSON.parse((await ask('/open', {}, { folder: 'samples', name: 'plain' })).body)
  // The encoding turns "%20" into "%2520", and the query is decoded once, so the entry's name
  // keeps its "%20".
  await ask(`/resource?id=${id}&path=${encodeURIComponent('resources/my%20photo.png')}`, {}, 'a photo')
  // Decoded, this path asks for "my photo.png", which no map has; the entry is found by the
  // address as it was sent.
  expect(await ask('/zuq/resources/my%20photo.png')).toMatchObject({ status: 200, body: 'a photo' })
  // Here it is the other way round: decoding once gives the very name of the entry.
  expect(await ask('/zuq/resources%2Fmy%2520photo.png')).toMatchObject({ status: 200, body: 'a photo' })
})

test('a file that is brought along takes the place of no other one', async () => {
  const { id } = JSON.parse((await ask('/open', {}, { folder: 'samples', name: 'elements' })).body)
  const own = (await ask('/zuq/resources/lake.svg')).body
  const bring = async (name: string, bytes: string) =>
    JSON.parse((await ask(`/resource?id=${id}&path=resources/${name}`, {}, bytes)).body)
  expect(await bring('lake.svg', 'another lake')).toEqual({ isTaken: false })
  // The same bytes under the same name are no conflict, so they count as taken.
  expect(await bring('lake.svg', own)).toEqual({ isTaken: true })
  expect(await bring('pond.svg', 'a pond')).toEqual({ isTaken: true })
  expect((await ask('/zuq/resources/lake.svg')).body).toBe(own)
  expect((await ask('/zuq/resources/pond.svg')).body).toBe('a pond')
})

test('the hint at a password goes with it', async () => {
  const folders = { samples: join(root, 'samples'), maps }
  const sample = await openMap(folders, 'samples', 'plain', null)
  await saveMap(folders, 'Hinted', sample.texts, { ...sample, password: 'old', passwordHint: 'the old one' })
  const hinted = { folder: 'maps', name: 'Hinted' }
  const map = JSON.parse((await ask('/open', {}, { ...hinted, password: 'old' })).body)
  // The first save sets a new password and empties the hint. JSON drops the `undefined` of the
  // second, which therefore uses what the first one left with the open map.
  for (const password of ['new', undefined]) await ask('/save', {}, { ...map, name: 'Hinted', password })
  // Had the hint stayed, the answer would end with "(the old one)".
  expect((await ask('/open', {}, hinted)).body).toBe('This map needs its password')
})

test('a map that is being presented keeps its entries while colleagues edit it', async () => {
  const post = async (path: string, body: object) => JSON.parse((await ask(path, {}, body)).body)
  const content = JSON.stringify([{ id: 'sheet', rootTopic: { id: 'root', title: 'My talk' } }])
  const map = { content, metadata: '{}', id: (await post('/new', {})).id }
  const { fileId } = await post('/co-editing/share', map)
  // This writes content.json into the map's entries and makes the map the newest, so the last
  // request, which names no map, finds it first.
  await post('/cache', map)
  await post('/co-editing/files', { fileId, id: map.id })
  expect((await ask('/document_cache/content.json')).body).toContain('My talk')
})

test('of two maps that are presented at the same time, each talk gets its own', async () => {
  const ids: string[] = []
  for (const title of ['First', 'Second']) {
    const { id } = JSON.parse((await ask('/new', {}, {})).body)
    const content = JSON.stringify([{ id: 'sheet', rootTopic: { id: 'root', title } }])
    await ask('/cache', {}, { id, content, metadata: '{}' })
    ids.push(id)
  }
  // Only the referer tells the two talks apart. Without it both would get the newest map,
  // "Second".
  const contentFor = async (id: string) =>
    (await ask('/document_cache/content.json', { referer: `${server.url}map/${id}/presentation.html?lang=en` })).body
  expect(await Promise.all(ids.map(contentFor))).toEqual([
    expect.stringContaining('First'),
    expect.stringContaining('Second'),
  ])
})

test('a map has the files that colleagues add to it, and none of any other map', async () => {
  const newMap = async (fileId?: string) => JSON.parse((await ask('/new', {}, { fileId })).body).id
  // Two maps share a file id and the third has none.
  const [own, colleague, stranger] = [await newMap('shared'), await newMap('shared'), await newMap()]
  await ask(`/resource?id=${colleague}&path=resources/team.svg`, {}, 'of the team')
  await ask(`/resource?id=${stranger}&path=resources/strange.svg`, {}, 'strange')
  // The picture was added to the colleague's map alone and is found through the shared file id.
  expect(await ask(`/map/${own}/zuq/resources/team.svg`)).toMatchObject({ status: 200, body: 'of the team' })
  expect(await ask(`/map/${own}/zuq/resources/strange.svg`)).toMatchObject({ status: 404 })
  expect(await ask(`/map/${stranger}/zuq/resources/team.svg`)).toMatchObject({ status: 404 })
  // Its page knows by this that it has to open the map once more.
  expect(await ask('/map/forgotten/zuq/resources/team.svg')).toMatchObject({ status: 409 })
})

test('the files of a map run no scripts as the page of the host', async () => {
  await ask('/open', {}, { folder: 'samples', name: 'elements' })
  // `ask` doesn't return headers, so `fetch` is used here.
  const { headers } = await fetch(`${server.url}zuq/resources/landscape.svg`)
  expect(headers.get('content-security-policy')).toBe('sandbox')
})

test.each([
  ['a connection to no place', '//', ''],
  ['a message that is no text', '/api/drive/connection/doc/a', Buffer.from([0xff])],
])('%s closes, and the server goes on', async (_, path, message) => {
  const socket = new WebSocket(new URL(server.url).origin.replace('http', 'ws') + path)
  // Sent as a text frame, the byte 0xff breaks the protocol, as it can't occur in UTF-8.
  socket.on('open', () => socket.send(message, { binary: false }))
  // An error without a listener would be thrown and fail the test. The close follows it, so
  // waiting for that is enough.
  await new Promise(resolve => socket.on('error', () => {}).on('close', resolve))
  expect((await ask('/maps')).status).toBe(200)
})

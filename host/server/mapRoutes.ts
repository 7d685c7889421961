import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { isSafeResourcePath } from '../../src/document/archive/entryPaths'
import { addressOf, bodyOf, json, jsonBodyOf, mapIdOf, mimeTypeOf, RequestError, type Route } from './http'
import {
  archiveEntriesOf,
  listMaps,
  type MapFolders,
  type OpenMap,
  openMap,
  openUploadedMap,
  saveMap,
} from './mapFiles'

/** By an id that the host's page gets, the newest last. While it opens another map, a page still shows the one before. */
export type OpenMaps = Map<string, OpenMap>

/** Lists, opens and saves maps, and serves the files in those that are open. */
export function mapRoutes(folders: MapFolders, openMaps: OpenMaps): Route {
  function keep(map: OpenMap, id: string = randomUUID()) {
    openMaps.delete(id)
    openMaps.set(id, map)
    return { id, ...map.texts, hasPassword: map.password !== '', isDamaged: map.isDamaged }
  }

  function requireOpen(id: string | null): OpenMap {
    const map = openMaps.get(id ?? '')
    // Without its pictures and its password it would not be the same map.
    if (!map) throw new RequestError(409, 'The files of this map are no longer open.')
    return map
  }

  /** Where to look for a file. Who names no map gets that of the newest. */
  function mapsFor(id: string | undefined): readonly OpenMap[] {
    const newestFirst = [...openMaps.values()].reverse()
    if (id === undefined) return newestFirst
    const map = requireOpen(id)
    // A picture that a colleague has just added is still in that page's map alone.
    return [map, ...newestFirst.filter(({ fileId }) => fileId !== undefined && fileId === map.fileId)]
  }

  const actions: Readonly<Record<string, (request: IncomingMessage) => Promise<unknown>>> = {
    async '/new'(request) {
      const { passwordOf, fileId } = await jsonBodyOf(request)
      const { password = '', passwordHint = '' } = openMaps.get(passwordOf) ?? {}
      return keep({ texts: { content: '', metadata: '{}' }, entries: new Map(), password, passwordHint, fileId })
    },
    async '/open'(request) {
      const { folder, name, password } = await jsonBodyOf(request)
      return keep(await openMap(folders, folder, name, password))
    },
    async '/upload'(request) {
      const password = request.headers['x-password']
      const bytes = await bodyOf(request)
      return keep(await openUploadedMap(bytes, typeof password === 'string' ? decodeURIComponent(password) : ''))
    },
    /** Fails for a map that is no longer open. */
    async '/check'(request) {
      requireOpen((await jsonBodyOf(request)).id)
      return {}
    },
    /** For a page that has opened its map once more: it goes on under the former id. */
    async '/rename'(request) {
      const { id, formerId } = await jsonBodyOf(request)
      keep(requireOpen(id), formerId)
      openMaps.delete(id)
      return {}
    },
    async '/close'(request) {
      openMaps.delete(String(await bodyOf(request)))
      return {}
    },
    async '/save'(request) {
      const { id, name, content, metadata, password } = await jsonBodyOf(request)
      const opened = id === null ? null : requireOpen(id)
      const map = opened && typeof password === 'string' ? { ...opened, password, passwordHint: '' } : opened
      const savedName = await saveMap(folders, name, { content, metadata }, map)
      if (map && openMaps.has(id)) openMaps.set(id, { ...map, entries: requireOpen(id).entries })
      return { name: savedName, hasPassword: Boolean(map?.password) }
    },
    async '/resource'(request) {
      const query = addressOf(request).searchParams
      const [id, path] = [query.get('id') ?? '', query.get('path') ?? '']
      if (!isSafeResourcePath(path)) throw new RequestError(400, 'A map cannot hold a file of this name.')
      const bytes = await bodyOf(request)
      const map = requireOpen(id)
      const kept = map.entries.get(path)
      // A copy may bring along a file that has the name of another one. Without that the map would not be whole.
      if (kept && !bytes.equals(kept)) return { isTaken: false }
      openMaps.set(id, { ...map, entries: new Map(map.entries).set(path, bytes) })
      return { isTaken: true }
    },
    async '/cache'(request) {
      const { id, content, metadata } = await jsonBodyOf(request)
      const written = await archiveEntriesOf({ content, metadata }, requireOpen(id).entries)
      const map = requireOpen(id)
      keep({ ...map, entries: new Map([...map.entries, ...written]) }, id)
      return {}
    },
  }

  return async (path, request) => {
    const entry = /^\/(?:zuq|document_cache)\/(.+)$/.exec(path)?.[1]
    if (entry) {
      const maps = mapsFor(mapIdOf(request))
      // The name itself may hold codes, as "a%20b.png", which pages leave as they are.
      const names = [entry, addressOf(request).pathname.replace(/^\/\w+\//, '')]
      const body = maps
        .flatMap(({ entries }) => names.map(name => entries.get(name)))
        .find(found => found !== undefined)
      if (!body) throw new RequestError(404, `No open map has an entry ${entry}.`)
      // Maps come from anywhere: a script in one of their pictures must not run as this host's page.
      return { body, type: mimeTypeOf(entry), headers: { 'content-security-policy': 'sandbox' } }
    }
    if (path === '/maps') return json(await listMaps(folders))
    const action = request.method === 'POST' ? actions[path] : undefined
    return action ? json(await action(request)) : null
  }
}

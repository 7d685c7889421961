import { ask, ClosedMapError, folderOf, post } from '../server'

/** A map as the server has opened it. */
export interface OpenedMap {
  /** Under which the server keeps the files of the map. */
  readonly id: string
  readonly content: string
  readonly metadata: string
  readonly hasPassword: boolean
  readonly isDamaged?: boolean
}

/** A map that the page has, with all that it takes to open it on the server once more. */
export interface ServedMap extends Pick<OpenedMap, 'id' | 'hasPassword'> {
  readonly reopen?: (() => Promise<OpenedMap>) | undefined
  /** The files that this page and its colleagues have added to it, by their paths. */
  readonly addedFiles: Map<string, Blob>
}

/** The files of the page's maps on the server. One that was restarted gets them again. */
export interface ServedFiles {
  /** Runs a request that needs the files of a map. */
  withFiles<Answer>(map: Pick<OpenedMap, 'id'>, request: () => Promise<Answer>): Promise<Answer>
  /** Fails if the map has another file there. */
  write(map: ServedMap, path: string, bytes: Blob): Promise<void>
  /** Fails if the map doesn't hold it. */
  read(map: ServedMap, path: string): Promise<Blob>
}

const filesAreLost =
  'The server was restarted and has lost the files of this map. To keep its topics, copy them into a new map.'

/** `mapsOfPage` are those that it has by then: no other map is opened once more. */
export function makeServedFiles(mapsOfPage: () => readonly ServedMap[]): ServedFiles {
  /** By the maps' ids. All that find the server restarted wait for the same one, which may ask for the password. */
  const reopenings = new Map<string, Promise<void>>()

  async function withFiles<Answer>({ id }: Pick<OpenedMap, 'id'>, request: () => Promise<Answer>): Promise<Answer> {
    try {
      return await request()
    } catch (error) {
      const map = mapsOfPage().find(each => each.id === id)
      if (!(error instanceof ClosedMapError && map)) throw error
      const reopening = reopenings.get(id) ?? reopen(map).finally(() => reopenings.delete(id))
      reopenings.set(id, reopening)
      await reopening
      return request()
    }
  }

  return {
    withFiles,
    async write(map, path, bytes) {
      // First, or of two files that find the server restarted, the one would replace the other.
      if (!map.addedFiles.has(path)) map.addedFiles.set(path, bytes)
      const { isTaken } = await withFiles(map, () => postFile(map, path, bytes))
      if (isTaken) return
      if (map.addedFiles.get(path) === bytes) map.addedFiles.delete(path)
      throw new Error(`this map has another one named "${path.replace(/^.*\//, '')}".`)
    },
    async read(map, path) {
      const address = `${folderOf(map.id)}/zuq/${encodeURIComponent(path)}`
      const response = await withFiles(map, () => ask(address))
      if (!response.ok) throw new Error('The map does not hold this file.')
      return response.blob()
    },
  }
}

async function reopen(map: ServedMap): Promise<void> {
  const reopened = await map.reopen?.()
  // Another window may have saved a map without a password in its place.
  if (!reopened || (map.hasPassword && !reopened.hasPassword)) throw new Error(filesAreLost)
  for (const [path, bytes] of map.addedFiles) await postFile(reopened, path, bytes)
  await post('/rename', { id: reopened.id, formerId: map.id })
}

const postFile = ({ id }: Pick<OpenedMap, 'id'>, path: string, bytes: Blob) =>
  post<{ isTaken: boolean }>(`/resource?${new URLSearchParams({ id, path })}`, bytes)

/** The server forgets them. A beacon arrives even when this page is left. */
export function closeFiles({ id }: Pick<OpenedMap, 'id'>): void {
  if (id) navigator.sendBeacon('/close', id)
}

import { unsay } from './shell/messages'

const unreachable = 'The server cannot be reached.'

/**
 * Where the server has the files of an open map, and every page once more: what a page there asks for is of this map.
 * Another one may have a file of the same name.
 */
export const folderOf = (mapId: string): string => `/map/${mapId}`

/** `fetch`, with a sentence for a lost connection. The person sees it only as long as that is true. */
export async function ask(path: string, options?: RequestInit): Promise<Response> {
  const forgive = () => unsay(unreachable)
  const response = await fetch(path, options).catch(() => {
    window.addEventListener('online', forgive, { once: true })
    throw new Error(unreachable)
  })
  forgive()
  if (response.status === 409) throw new ClosedMapError(await response.text())
  return response
}

/** The server has not got the map open whose files are needed: it may have been restarted. */
export class ClosedMapError extends Error {}

/** Asks the host's server; fails with its words. */
export async function post<Answer>(path: string, body: object | Blob, headers: Record<string, string> = {}) {
  const response = await ask(path, {
    method: 'POST',
    headers,
    body: isBlob(body) ? body : JSON.stringify(body),
  })
  if (!response.ok) throw new Error(await response.text())
  return (await response.json()) as Answer
}

/** A file from an event of a framed page, such as a paste, is no instance of this page's `Blob`. */
function isBlob(body: object): body is Blob {
  return 'arrayBuffer' in body
}

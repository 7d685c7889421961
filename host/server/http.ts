import { readFile } from 'node:fs/promises'
import type { IncomingMessage, Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, normalize, sep } from 'node:path'
import { jsonTextOf } from '../../src/basics/jsonText'

export interface Answer {
  readonly body: string | Uint8Array
  readonly type: string
  readonly headers?: Readonly<Record<string, string>>
}

/** Answers a request, or null where the path is another route's. */
export type Route = (path: string, request: IncomingMessage) => Promise<Answer | null>

export class RequestError extends Error {
  readonly status: number
  constructor(status: number, message: string) {
    super(message)
    this.status = status
  }
}

const mimeTypes = new Map([
  ['.html', 'text/html; charset=utf-8'],
  ['.js', 'text/javascript; charset=utf-8'],
  ['.css', 'text/css; charset=utf-8'],
  ['.json', 'application/json; charset=utf-8'],
  ['.svg', 'image/svg+xml'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.gif', 'image/gif'],
  ['.webp', 'image/webp'],
  ['.ttf', 'font/ttf'],
  ['.otf', 'font/otf'],
  ['.woff', 'font/woff'],
  ['.woff2', 'font/woff2'],
  ['.mp3', 'audio/mpeg'],
])

export const mimeTypeOf = (path: string): string =>
  mimeTypes.get(extname(path).toLowerCase()) ?? 'application/octet-stream'

export const json = (value: unknown): Answer => ({ body: jsonTextOf(value), type: mimeTypeOf('answer.json') })

/** A file of the folder and of no other place. */
export async function fileIn(folder: string, path: string): Promise<Answer & { readonly body: Buffer }> {
  const file = normalize(join(folder, path))
  if (!file.startsWith(folder + sep) || file.includes('\0')) throw new RequestError(404, 'Not found.')
  const body = await readFile(file).catch(() => {
    throw new RequestError(404, `${path} is not there.`)
  })
  return { body, type: mimeTypeOf(file) }
}

/**
 * Any website that the user visits can send requests to a local port. Host shows that the name was not rebound, Origin
 * and Sec-Fetch-Site that the request comes from this server's own pages or from the address bar.
 */
export function isFromOwnPage(request: IncomingMessage, server: Server): boolean {
  const port = (server.address() as AddressInfo).port
  const hosts = [`127.0.0.1:${port}`, `localhost:${port}`]
  const { host, origin } = request.headers
  const site = request.headers['sec-fetch-site']
  if (!host || !hosts.includes(host)) return false
  if (origin !== undefined && origin !== `http://${host}`) return false
  return site === undefined || site === 'same-origin' || site === 'none'
}

/** What begins the addresses of an open map's files, and of the pages that show it. */
const mapFolder = /^\/map\/([^/]+)(?=\/)/

/** The address without the map's folder. */
export const addressOf = (request: IncomingMessage): URL =>
  new URL(`http://host${(request.url ?? '/').replace(mapFolder, '')}`)

/** The id of the map that the request is about, or else that of the page that asks. */
export function mapIdOf({ url = '/', headers }: IncomingMessage): string | undefined {
  const page = new URL(headers.referer ?? '', 'http://host')
  return (mapFolder.exec(url) ?? mapFolder.exec(page.pathname))?.[1]
}

export function decodedPathOf(request: IncomingMessage): string {
  try {
    return decodeURIComponent(addressOf(request).pathname)
  } catch {
    throw new RequestError(400, 'The address cannot be read.')
  }
}

const largestBody = 256 * 1024 * 1024

export async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request) {
    size += chunk.length
    if (size > largestBody) throw new RequestError(413, 'The file is too large.')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

export const jsonBodyOf = async (request: IncomingMessage) => JSON.parse(String(await bodyOf(request)))

import { randomUUID } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, normalize, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { createServer as createViteServer } from 'vite'
import { listMaps, type MapFolders, type MapTexts, type OpenMap, openMap, openUploadedMap, saveMap } from './mapFiles'

const root = resolve(fileURLToPath(new URL('..', import.meta.url)))
const pageNames = new Set(['editor', 'presentation', 'note', 'equation', 'templates'])

/** Vite is asked for the modules of the pages alone: by itself it serves the whole repository, and opens editors. */
const folderNamesOfSources = ['src', 'host', 'node_modules']
const modulePath = new RegExp(`^/(?:${folderNamesOfSources.join('|')}|@vite|@id|@fs)/`)

const mimeTypes: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
}

/**
 * What a native web view injects before a page's own scripts run: the object through which the page talks to its
 * host. Here the host is the page around the frame.
 */
const injectedNative = '<script>window.Native = { toNative: text => parent.receiveFromPage(text) }</script>'

export type HostServer = { readonly url: string; readonly close: () => Promise<void> }

class RequestError extends Error {
  readonly status: number
  constructor(status: number, message: string) {
    super(message)
    this.status = status
  }
}

/**
 * Serves the stand-in for the native app on the loopback address; the port 0 stands for any free one. The system's pages
 * come from their sources, or from dist/ when they are to be the `built` ones.
 */
export async function startHostServer({
  port,
  built,
  folders,
  cacheFolder,
}: {
  readonly port: number
  readonly built: boolean
  readonly folders: MapFolders
  /** For servers that run at the same time. */
  readonly cacheFolder?: string
}): Promise<HostServer> {
  const sourceFolders = [...folderNamesOfSources.map(name => join(root, name)), ...(cacheFolder ? [cacheFolder] : [])]
  const vite = await createViteServer({
    root,
    configFile: false,
    appType: 'custom',
    publicDir: false,
    ...(cacheFolder !== undefined && { cacheDir: cacheFolder }),
    server: { middlewareMode: true, hmr: false, ws: false, watch: null, fs: { allow: sourceFolders } },
    logLevel: 'error',
  })
  /** By an id that the page gets, the newest last. While it opens another map, the page still shows the one before. */
  const openMaps = new Map<string, OpenMap>()

  function keep(map: OpenMap): MapTexts & { readonly id: string } {
    const id = randomUUID()
    openMaps.set(id, map)
    return { id, ...map.texts }
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const path = decodedPathOf(request)
    if (path === '/') return sendPage(response, '/host/page.html', '')
    const page = /^\/([a-z]+)\.html$/.exec(path)?.[1]
    if (page && pageNames.has(page)) {
      if (built) return sendFile(response, join(root, 'dist'), `${page}.html`, html => injectInto(html))
      return sendPage(response, `/${page}.html`, injectedNative)
    }
    if (/^\/(?:fernwing|illustrations|templates)\//.test(path)) return sendFile(response, join(root, 'resources'), path)
    if (built && pageNames.has(path.split('/')[1] ?? '')) return sendFile(response, join(root, 'dist'), path)
    const entry = /^\/(?:zuq|document_cache)\/(.+)$/.exec(path)?.[1]
    if (entry) {
      const bytes = [...openMaps.values()]
        .reverse()
        .find(({ entries }) => entries.has(entry))
        ?.entries.get(entry)
      if (!bytes) throw new RequestError(404, `No open map has an entry ${entry}.`)
      // Maps come from anywhere: a script in one of their pictures must not run as this host's page.
      response.setHeader('content-security-policy', 'sandbox')
      return send(response, bytes, mimeTypes[extname(entry).toLowerCase()])
    }
    if (path === '/maps') return sendJson(response, await listMaps(folders))
    if (request.method === 'POST' && path === '/open') {
      const { folder, name, password } = JSON.parse(String(await bodyOf(request)))
      return sendJson(response, keep(await openMap(folders, folder, name, password)))
    }
    if (request.method === 'POST' && path === '/upload') {
      const password = request.headers['x-password']
      const bytes = await bodyOf(request)
      const map = await openUploadedMap(bytes, typeof password === 'string' ? decodeURIComponent(password) : '')
      return sendJson(response, keep(map))
    }
    if (request.method === 'POST' && path === '/close') {
      openMaps.delete(String(await bodyOf(request)))
      return sendJson(response, {})
    }
    if (request.method === 'POST' && path === '/save') {
      const { id, name, content, metadata } = JSON.parse(String(await bodyOf(request)))
      const opened = openMaps.get(id) ?? null
      // Without its pictures and its password it would not be the same map.
      if (id !== null && !opened) throw new RequestError(409, 'The files of this map are no longer open.')
      return sendJson(response, { name: await saveMap(folders, name, { content, metadata }, opened) })
    }
    if (!modulePath.test(request.url ?? '')) throw new RequestError(404, 'Not found.')
    return false
  }

  const server = createServer((request, response) => {
    if (!isFromOwnPage(request, server)) {
      response.writeHead(403).end('Only the page of this host may ask.')
      return
    }
    answer(request, response)
      .then(done => {
        if (!done) vite.middlewares(request, response, () => response.writeHead(404).end('Not found.'))
      })
      .catch((error: Error) => {
        response.writeHead(error instanceof RequestError ? error.status : 400, {
          'content-type': 'text/plain; charset=utf-8',
        })
        response.end(error.message)
      })
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    close: async () => {
      server.closeAllConnections()
      await new Promise(resolve => server.close(resolve))
      await vite.close()
    },
  }
}

/**
 * Any website that the user visits can send requests to a local port. Host shows that the name was not rebound, Origin
 * and Sec-Fetch-Site that the request comes from this server's own pages or from the address bar.
 */
function isFromOwnPage(request: IncomingMessage, server: Server): boolean {
  const port = (server.address() as AddressInfo).port
  const hosts = [`127.0.0.1:${port}`, `localhost:${port}`]
  const { host, origin } = request.headers
  const site = request.headers['sec-fetch-site']
  if (!host || !hosts.includes(host)) return false
  if (origin !== undefined && origin !== `http://${host}`) return false
  return site === undefined || site === 'same-origin' || site === 'none'
}

function decodedPathOf(request: IncomingMessage): string {
  try {
    return decodeURIComponent(new URL(request.url ?? '/', 'http://host').pathname)
  } catch {
    throw new RequestError(400, 'The address cannot be read.')
  }
}

const largestBody = 256 * 1024 * 1024

async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request) {
    size += chunk.length
    if (size > largestBody) throw new RequestError(413, 'The map is too large.')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

function send(response: ServerResponse, body: string | Uint8Array, type = 'application/octet-stream'): true {
  response.writeHead(200, {
    'content-type': type,
    'cache-control': 'no-store',
    'cross-origin-resource-policy': 'same-origin',
  })
  response.end(body)
  return true
}

const sendJson = (response: ServerResponse, value: unknown) => send(response, JSON.stringify(value), mimeTypes['.json'])

const injectInto = (html: string, script = injectedNative) => html.replace('<head>', () => `<head>${script}`)

/** Vite's own change to a page would only add its client, which looks in vain for a socket to hear of new code. */
function sendPage(response: ServerResponse, path: string, script: string): Promise<true> {
  return sendFile(response, root, path, html => injectInto(html, script))
}

/** Sends a file of the folder and of no other place. */
async function sendFile(
  response: ServerResponse,
  folder: string,
  path: string,
  change?: (text: string) => string,
): Promise<true> {
  const file = normalize(join(folder, path))
  if (!file.startsWith(folder + sep) || file.includes('\0')) throw new RequestError(404, 'Not found.')
  const bytes = await readFile(file).catch(() => {
    throw new RequestError(404, `${path} is not there.`)
  })
  return send(response, change ? change(bytes.toString('utf8')) : bytes, mimeTypes[extname(file).toLowerCase()])
}

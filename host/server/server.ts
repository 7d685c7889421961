import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { makeCollaborationServer } from './collaboration'
import { decodedPathOf, isFromOwnPage, RequestError, type Route } from './http'
import type { MapFolders } from './mapFiles'
import { mapRoutes, type OpenMaps } from './mapRoutes'
import { pageRoutes } from './pageRoutes'
import { startSourceModules } from './sourceModules'

export interface HostServer {
  readonly url: string
  readonly close: () => Promise<void>
}

/** In letters. Some reasons quote the file that cannot be read, whatever it holds. */
const LONGEST_REASON = 300

/**
 * Serves the stand-in for the native app on the loopback address; the port 0 stands for any free one. The system's pages
 * come from their sources, or from dist/ when they are to be the `built` ones.
 */
export async function startHostServer({
  port,
  built,
  folders,
  cacheFolder,
  firstInHead,
}: {
  readonly port: number
  readonly built: boolean
  readonly folders: MapFolders
  /** For servers of sources that run at the same time. */
  readonly cacheFolder?: string
  /** Markup for the head of every page, for a test whose browser cannot run a script before the page's own. */
  readonly firstInHead?: string
}): Promise<HostServer> {
  const sources = built ? null : await startSourceModules(cacheFolder)
  const openMaps: OpenMaps = new Map()
  const collaboration = makeCollaborationServer(openMaps)
  const routes: readonly Route[] = [pageRoutes(built, firstInHead), mapRoutes(folders, openMaps), collaboration.route]

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (!isFromOwnPage(request, server)) throw new RequestError(403, 'Only the page of this host may ask.')
    const path = decodedPathOf(request)
    for (const route of routes) {
      const found = await route(path, request)
      if (!found) continue
      response.writeHead(200, {
        'content-type': found.type,
        'cache-control': 'no-store',
        'cross-origin-resource-policy': 'same-origin',
        ...found.headers,
      })
      return void response.end(found.body)
    }
    if (!sources?.serve(request, response)) throw new RequestError(404, 'Not found.')
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: Error) => {
      const status = error instanceof RequestError ? error.status : 400
      response
        .writeHead(status, { 'content-type': 'text/plain; charset=utf-8' })
        .end(error.message.slice(0, LONGEST_REASON))
    })
  })
  server.on('upgrade', (request, socket, head) => {
    if (isFromOwnPage(request, server)) collaboration.upgrade(request, socket, head)
    else socket.destroy()
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    close: async () => {
      collaboration.close()
      server.closeAllConnections()
      await new Promise(resolve => server.close(resolve))
      await sources?.close()
    },
  }
}

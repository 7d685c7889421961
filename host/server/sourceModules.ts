import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { createServer } from 'vite'
import { repositoryFolder } from './pageRoutes'

/** Vite is asked for the modules of the pages alone: by itself it serves the whole repository, and opens editors. */
const folderNames = ['src', 'host', 'node_modules']
const modulePath = new RegExp(`^/(?:${folderNames.join('|')}|@vite|@id|@fs)/`)

export interface SourceModules {
  /** False for a request that is for no module. */
  serve(request: IncomingMessage, response: ServerResponse): boolean
  close(): Promise<void>
}

/** Serves the pages' sources as a browser can run them. Servers that run at the same time need a `cacheFolder` each. */
export async function startSourceModules(cacheFolder?: string): Promise<SourceModules> {
  const folders = folderNames.map(name => join(repositoryFolder, name))
  const vite = await createServer({
    root: repositoryFolder,
    configFile: false,
    appType: 'custom',
    publicDir: false,
    ...(cacheFolder !== undefined && { cacheDir: cacheFolder }),
    server: {
      middlewareMode: true,
      hmr: false,
      ws: false,
      fs: { allow: cacheFolder ? [...folders, cacheFolder] : folders },
    },
    logLevel: 'error',
  })
  return {
    serve(request, response) {
      if (!modulePath.test(request.url ?? '')) return false
      vite.middlewares(request, response, () => response.writeHead(404).end('Not found.'))
      return true
    },
    close: () => vite.close(),
  }
}

import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { pagesFolder } from '../../scripts/pagesFolder'
import { fileIn, type Route } from './http'

export const repositoryFolder = resolve(fileURLToPath(new URL('../..', import.meta.url)))

const pageNames = new Set(['editor', 'presentation', 'note', 'equation', 'templates'])

/**
 * What a native web view injects before a page's own scripts run. Here the host is the page around the frame, and it
 * puts its objects into the frame's window itself.
 */
const injectedScript = '<script>(window.frameElement && frameElement.prepare || (() => {}))(window)</script>'

/** Serves the host's own page, the system's pages from their sources or as they were `built`, and their resources. */
export function pageRoutes(built: boolean): Route {
  return async path => {
    if (path === '/') return fileIn(repositoryFolder, 'host/page/index.html')
    const page = /^\/([a-z]+)\.html$/.exec(path)?.[1]
    if (page && pageNames.has(page)) {
      // Vite's own change to a page would only add its client, which looks in vain for a socket to hear of new code.
      const { body, type } = await fileIn(built ? pagesFolder : repositoryFolder, path)
      return { type, body: String(body).replace('<head>', () => `<head>${injectedScript}`) }
    }
    const [, folder = '', ...rest] = path.split('/')
    // The templates page's scripts share their folder's name with the templates themselves.
    const isScript = /\.(?:js|css)$/.test(path)
    if (rest.length > 0 && isScript && ((built && pageNames.has(folder)) || folder === 'gantt')) {
      return fileIn(pagesFolder, path)
    }
    if (['fernwing', 'illustrations', 'templates'].includes(folder)) {
      return fileIn(join(repositoryFolder, 'resources'), path)
    }
    return built && pageNames.has(folder) ? fileIn(pagesFolder, path) : null
  }
}

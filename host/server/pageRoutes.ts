import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { pagesFolder, partsFolderOf } from '../../scripts/pagesFolder'
import { fileIn, type Route } from './http'

export const repositoryFolder = resolve(fileURLToPath(new URL('../..', import.meta.url)))

const pageNames = new Set(['editor', 'presentation', 'note', 'equation', 'templates'])
const builtFolders = new Set(['host', ...[...pageNames].map(partsFolderOf)])
const resourceFolders = new Set(['fernwing', 'illustrations', 'templates'])

/**
 * What a native web view injects before a page's own scripts run. Here the host is the page around the frame, and it
 * puts its objects into the frame's window itself.
 */
const injectedScript = '<script>(window.frameElement && frameElement.prepare || (() => {}))(window)</script>'

/**
 * Serves the host's own page, the system's pages from their sources or as they were `built`, and their resources. The
 * markup `firstInHead` goes into each of these pages.
 */
export function pageRoutes(built: boolean, firstInHead = ''): Route {
  async function pageAt(path: string, injected = '') {
    const { body, type } = await fileIn(built ? pagesFolder : repositoryFolder, path)
    return { type, body: String(body).replace('<head>', () => `<head>${firstInHead}${injected}`) }
  }
  return async path => {
    if (path === '/') return pageAt(built ? 'host/index.html' : 'host/page/index.html')
    if (path === '/minimal.html') return fileIn(repositoryFolder, 'host/minimal.html')
    const page = /^\/([a-z]+)\.html$/.exec(path)?.[1]
    // Vite's own change to a page would only add its client, which looks in vain for a socket to hear of new code.
    if (page && pageNames.has(page)) return pageAt(path, injectedScript)
    const folder = path.split('/')[1] ?? ''
    // The chart is always the built module.
    if (folder === 'gantt' || (built && builtFolders.has(folder))) return fileIn(pagesFolder, path)
    return resourceFolders.has(folder) ? fileIn(join(repositoryFolder, 'resources'), path) : null
  }
}

import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import { build, type Plugin } from 'vite'
import { partsFolderOf } from './pagesFolder'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Web views of phones and desktops that were last updated up to four years ago. */
export const oldestBrowsers = ['chrome108', 'edge108', 'firefox108', 'safari16.2']

/** Compressed sizes in bytes. */
export interface PageSizes {
  /** The page with the scripts and styles that it loads at start. */
  readonly atStart: number
  /** What it loads on first use. */
  readonly later: number
}

/** Makes a bundle of one page, whose name is that of its HTML file. */
export async function buildPage(page: string, folder: string): Promise<PageSizes> {
  await build({
    root,
    base: './',
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    plugins: [inlineScripts],
    build: {
      target: oldestBrowsers,
      outDir: folder,
      emptyOutDir: false,
      assetsDir: partsFolderOf(page),
      modulePreload: { polyfill: false },
      rolldownOptions: { input: join(root, `${page}.html`) },
      chunkSizeWarningLimit: 4000,
    },
  })
  return sizesOf(page, folder)
}

/** The stand-in host's own page, in the folder "host". */
export async function buildHostPage(folder: string): Promise<void> {
  await build({
    root: join(root, 'host/page'),
    base: '/host/',
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    resolve: { alias: { '/host/page': join(root, 'host/page') } },
    build: { outDir: join(folder, 'host'), emptyOutDir: true, chunkSizeWarningLimit: 4000 },
  })
}

/** Writes the scripts that are marked "data-inline" into the page: they must have run before anything is painted. */
const inlineScripts: Plugin = {
  name: 'inline-scripts',
  transformIndexHtml: {
    order: 'pre',
    handler: html =>
      html.replace(
        /<script src="([^"]+)" data-inline>/g,
        (_tag, path: string) => `<script>${readFileSync(join(root, path), 'utf8').trim()}`,
      ),
  },
}

function sizesOf(page: string, folder: string): PageSizes {
  const html = readFileSync(join(folder, `${page}.html`), 'utf8')
  const sizes = { atStart: gzipSync(html).length, later: 0 }
  const partsFolder = partsFolderOf(page)
  const parts = join(folder, partsFolder)
  if (!existsSync(parts)) return sizes
  for (const file of readdirSync(parts)) {
    const size = gzipSync(readFileSync(join(parts, file))).length
    sizes[html.includes(`${partsFolder}/${file}`) ? 'atStart' : 'later'] += size
  }
  return sizes
}

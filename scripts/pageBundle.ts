import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import { build, type Plugin } from 'vite'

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
    plugins: [inlineScripts, compileAhead],
    build: {
      target: oldestBrowsers,
      outDir: folder,
      emptyOutDir: false,
      assetsDir: page,
      modulePreload: { polyfill: false },
      rolldownOptions: {
        input: join(root, `${page}.html`),
        ...(page === 'editor' && { output: { codeSplitting: { groups: [openingCode] } } }),
      },
      chunkSizeWarningLimit: 4000,
    },
  })
  return sizesOf(page, folder)
}

/** What a map needs to open: most of these files' functions run before it is drawn for the first time. */
const openingCode = {
  name: 'opening',
  test: /src\/(layout|toolkit\/(svg|geometry|color)|document\/(views|repository)|drawing\/(node|patterns|lines))\/|node_modules\/rxjs/,
}

/**
 * Has Chromium compile that code while it loads, beside everything else, and not function by function while somebody
 * waits for the map. Other browsers take the line for a comment.
 */
const compileAhead: Plugin = {
  name: 'compile-ahead',
  generateBundle(_options, bundle) {
    for (const file of Object.values(bundle)) {
      if (file.type === 'chunk' && file.name === openingCode.name) {
        file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
      }
    }
  },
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
  const parts = join(folder, page)
  if (!existsSync(parts)) return sizes
  for (const file of readdirSync(parts)) {
    const size = gzipSync(readFileSync(join(parts, file))).length
    sizes[html.includes(`${page}/${file}`) ? 'atStart' : 'later'] += size
  }
  return sizes
}

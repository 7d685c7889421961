import { existsSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import { build } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Each page is a bundle of its own: a web view loads one of them and nothing of the others. */
const pages = ['editor', 'presentation', 'note', 'equation', 'templates']

/** Web views of phones and desktops that were last updated up to four years ago. */
const oldestBrowsers = ['chrome108', 'edge108', 'firefox108', 'safari16.2']

const kB = (bytes: number) => `${(bytes / 1000).toFixed(1)} kB`

/** The compressed size of the scripts and styles that the page loads at start, and of those loaded on first use. */
function sizesOf(page: string): { atStart: number; later: number } {
  const html = readFileSync(join(root, 'dist', `${page}.html`), 'utf8')
  const sizes = { atStart: gzipSync(html).length, later: 0 }
  const folder = join(root, 'dist', page)
  if (!existsSync(folder)) return sizes
  for (const file of readdirSync(folder)) {
    const size = gzipSync(readFileSync(join(folder, file))).length
    sizes[html.includes(`${page}/${file}`) ? 'atStart' : 'later'] += size
  }
  return sizes
}

rmSync(join(root, 'dist'), { recursive: true, force: true })
for (const page of pages) {
  const input = join(root, `${page}.html`)
  if (!existsSync(input)) continue
  await build({
    root,
    base: './',
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: {
      target: oldestBrowsers,
      outDir: 'dist',
      emptyOutDir: false,
      assetsDir: page,
      modulePreload: { polyfill: false },
      rolldownOptions: { input },
      chunkSizeWarningLimit: 4000,
    },
  })
  const { atStart, later } = sizesOf(page)
  console.log(`${page.padEnd(13)} ${kB(atStart)} compressed${later ? `, ${kB(later)} more on first use` : ''}`)
}

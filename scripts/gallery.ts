/**
 * Takes pictures of maps as the editor draws them.
 *
 *   npm run gallery                                   all samples and structures, into docs/gallery.png
 *   npm run gallery -- samples/travel /tmp/travel.png     one sample, or any content.json
 *   npm run gallery -- themes                         a map in every theme, into docs/themes.png
 */
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findChromium } from './chromium'
import type { GalleryMap, GalleryWindow } from './gallery/page'
import { mapsInAllThemes } from './gallery/themeSamples'

const root = fileURLToPath(new URL('..', import.meta.url))
const [source, target] = process.argv.slice(2)

function requestedMaps(): readonly GalleryMap[] {
  if (source === undefined) return allSamples()
  return source === 'themes' ? mapsInAllThemes() : [mapAt(source)]
}

function targetFile(): string {
  if (target !== undefined) return resolve(target)
  if (source === undefined) return join(root, 'docs/gallery.png')
  return source === 'themes' ? join(root, 'docs/themes.png') : resolve('map.png')
}

function mapAt(path: string): GalleryMap {
  const file = statSync(path).isDirectory() ? join(path, 'content.json') : path
  const metadataFile = join(dirname(file), 'metadata.json')
  return {
    name: basename(dirname(resolve(file))),
    content: readFileSync(file, 'utf8'),
    metadata: existsSync(metadataFile) ? readFileSync(metadataFile, 'utf8') : '{}',
    folder: `/@fs${pathToFileURL(dirname(resolve(file))).pathname}/`,
  }
}

function allSamples(): readonly GalleryMap[] {
  const folders = readdirSync(join(root, 'samples'), { withFileTypes: true }).filter(entry => entry.isDirectory())
  return folders.map(({ name }) => mapAt(join(root, 'samples', name)))
}

const vite = await createServer({
  root,
  configFile: false,
  publicDir: join(root, 'resources'),
  cacheDir: join(root, 'node_modules/.vite/gallery'),
  // Libraries that turn up while the page runs would make it load anew.
  optimizeDeps: { entries: ['scripts/gallery/page.html'] },
  server: { host: '127.0.0.1', port: 0, watch: null, fs: { strict: false } },
  logLevel: 'error',
})
await vite.listen()
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--lang=en-US'] })
let failed = false
try {
  const page = await browser.newPage({ viewport: { width: 1800, height: 1000 } })
  const complain = (text: string) => {
    failed = true
    console.error(text)
  }
  page.on('pageerror', error => complain(String(error.stack ?? error)))
  page.on('console', message => {
    const { url } = message.location()
    // Some built-in pictures are there for the host app alone.
    if (message.type() === 'error' && !url.startsWith('korva-asset:')) complain(`${message.text()} ${url}`)
  })
  await page.goto(new URL('scripts/gallery/page.html', vite.resolvedUrls?.local[0]).href)
  await page.waitForFunction(() => 'drawMaps' in window)
  const input = {
    maps: requestedMaps(),
    withStructures: source === undefined,
  }
  await page.evaluate(given => (window as unknown as GalleryWindow).drawMaps(given), input)
  const path = targetFile()
  await page.locator('main').screenshot({ path })
  console.log(path)
} finally {
  await browser.close()
  await vite.close()
}
process.exit(failed ? 1 : 0)

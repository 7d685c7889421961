/**
 * Takes pictures of maps as the editor draws them.
 *
 *   npm run gallery                                   all samples and structures, into docs/gallery.png,
 *                                                     and every shape, into docs/shapes.png
 *   npm run gallery -- samples/travel /tmp/travel.png     one sample, or any content.json
 *   npm run gallery -- themes                         a map in every theme, into docs/themes.png
 *   npm run gallery -- shapes                         every shape alone
 */
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findChromium } from './chromium'
import type { GalleryInput, GalleryMap, GalleryWindow } from './gallery/page'
import { mapsInAllShapes } from './gallery/shapeSamples'
import { mapsInAllThemes } from './gallery/themeSamples'

const root = fileURLToPath(new URL('..', import.meta.url))
/**
 * The target comes second, so it can't be given without a source. With no arguments both pictures
 * of the first case thus go to their own default files.
 */
const [source, target] = process.argv.slice(2)

interface Picture extends GalleryInput {
  readonly file: string
}

function requestedPictures(): readonly Picture[] {
  // Draws the maps that scripts/zzBig.ts leaves in /tmp/maps.json. The target has no default here
  // and must be named.
  if (source==='json') return [{ maps: JSON.parse(readFileSync('/tmp/maps.json','utf8')), withStructures: false, file: target! }]
  // Default files lie in the repository, while a target from the command line is relative to the
  // current folder.
  const pictureOf = (maps: readonly GalleryMap[], defaultFile: string, withStructures = false): Picture => ({
    maps,
    withStructures,
    file: target === undefined ? resolve(root, defaultFile) : resolve(target),
  })
  switch (source) {
    case undefined:
      return [pictureOf(allSamples(), 'docs/gallery.png', true), pictureOf(mapsInAllShapes(), 'docs/shapes.png')]
    case 'themes':
      return [pictureOf(mapsInAllThemes(), 'docs/themes.png')]
    case 'shapes':
      return [pictureOf(mapsInAllShapes(), 'docs/shapes.png')]
    default:
      // Resolved here already, so that `pictureOf` finds an absolute path and map.png lands in the
      // current folder, not in the repository.
      return [pictureOf([mapAt(source)], resolve('map.png'))]
  }
}

function mapAt(path: string): GalleryMap {
  const file = statSync(path).isDirectory() ? join(path, 'content.json') : path
  const metadataFile = join(dirname(file), 'metadata.json')
  // The path is resolved before its folder is taken: for a bare content.json, `dirname` alone
  // would give "." as the name.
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
/**
 * An error on the page doesn't stop the run: the pictures are still taken, and the exit code
 * reports it at the end.
 */
let failed = false
try {
  const page = await browser.newPage({ viewport: { width: 1800, height: 1000 } })
  const complain = (text: string) => {
    failed = true
    console.error(text)
  }
  // Both listeners are set before the first page is opened, so that errors while it loads count
  // too.
  page.on('pageerror', error => complain(String(error.stack ?? error)))
  page.on('console', message => {
    const { url } = message.location()
    // Some built-in pictures are there for the host app alone.
    if (message.type() === 'error' && !url.startsWith('korva-asset:')) complain(`${message.text()} ${url}`)
  })
  // The file name stays here, and the rest goes to the page as its input. Loading the page anew
  // for each picture clears away the maps of the one before.
  for (const { file, ...input } of requestedPictures()) {
    await page.goto(new URL('scripts/gallery/page.html', vite.resolvedUrls?.local[0]).href)
    // `drawMaps` is called next, so the page's script must have defined it.
    await page.waitForFunction(() => 'drawMaps' in window)
    await page.evaluate(given => (window as unknown as GalleryWindow).drawMaps(given), input)
    await page.locator('main').screenshot({ path: file })
    console.log(file)
  }
} finally {
  // Closed even when a picture fails, so that neither the browser nor the server outlives the run.
  await browser.close()
  await vite.close()
}
process.exit(failed ? 1 : 0)

/**
 * Takes pictures of maps as the editor draws them, and of slides.
 *
 *   npm run gallery                                   the next four
 *   npm run gallery -- showcase                       what the README shows, into docs/gallery.png
 *   npm run gallery -- shapes                         every shape, into docs/shapes.png
 *   npm run gallery -- themes                         a map in every theme, into docs/themes.png
 *   npm run gallery -- structures                     every structure with all contents, into docs/structures.png
 *   npm run gallery -- slides                         a choice of slides into docs/slides.png, and sheets of all, to check
 *   npm run gallery -- slides /tmp/sheets hand-drawn  only the sheets whose names begin so, into a folder
 *   npm run gallery -- samples/travel /tmp/travel.png one sample, or any content.json
 */
import { existsSync, readFileSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, dirname, join, resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { chromium, type Page } from 'playwright-core'
import { createServer } from 'vite'
import { findChromium } from './chromium'
import type { GalleryInput, GalleryMap, GalleryWindow } from './gallery/page'
import { mapsInAllShapes } from './gallery/shapeSamples'
import { showcaseOf } from './gallery/showcase'
import { choiceOfSlides, type SlideCell, sheetsOfAllThemes } from './gallery/slideSheets'
import type { SlidesWindow } from './gallery/slidesPage'
import { mapsInAllStructures } from './gallery/structureSamples'
import { mapsInAllThemes } from './gallery/themeSamples'

const root = fileURLToPath(new URL('..', import.meta.url))
const [source, target, sheetName = ''] = process.argv.slice(2)

type Picture = (GalleryInput | { readonly cells: readonly SlideCell[] }) & {
  /** Pixels of the file for each of the page. */
  readonly sharpness: number
  readonly file: string
}

function requestedPictures(): readonly Picture[] {
  const fileOf = (defaultFile: string) => (target === undefined ? resolve(root, defaultFile) : resolve(target))
  const showcase = () => ({ ...showcaseOf(sheetsOfSample), sharpness: 2, file: fileOf('docs/gallery.png') })
  const shapes = () => ({ maps: mapsInAllShapes(), sharpness: 1, file: fileOf('docs/shapes.png') })
  const themes = () => ({ maps: mapsInAllThemes(), sharpness: 1, file: fileOf('docs/themes.png') })
  const structures = () => ({ maps: mapsInAllStructures(), sharpness: 1, file: fileOf('docs/structures.png') })
  switch (source) {
    case undefined:
      return [showcase(), shapes(), themes(), structures()]
    case 'showcase':
      return [showcase()]
    case 'shapes':
      return [shapes()]
    case 'structures':
      return [structures()]
    case 'themes':
      return [themes()]
    case 'slides':
      return picturesOfSlides()
    default:
      return [{ maps: [mapAt(source)], sharpness: 2, file: resolve(target ?? 'map.png') }]
  }
}

function picturesOfSlides(): readonly Picture[] {
  const folder = resolve(target ?? join(tmpdir(), 'slides'))
  const sheets = sheetsOfAllThemes()
    .filter(({ name }) => name.startsWith(sheetName))
    .map(({ name, cells }) => ({ cells, sharpness: 1, file: join(folder, `${name}.png`) }))
  const choice = { cells: choiceOfSlides(), sharpness: 1, file: join(root, 'docs/slides.png') }
  return target === undefined ? [choice, ...sheets] : sheets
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

function sheetsOfSample(name: string): readonly GalleryMap[] {
  const map = mapAt(join(root, 'samples', name))
  const sheets: readonly unknown[] = JSON.parse(map.content)
  return sheets.map(sheet => ({ ...map, content: JSON.stringify([sheet]) }))
}

const vite = await createServer({
  root,
  configFile: false,
  publicDir: join(root, 'resources'),
  cacheDir: join(root, 'node_modules/.vite/gallery'),
  // Libraries that turn up while the page runs would make it load anew.
  optimizeDeps: { entries: ['scripts/gallery/*.html'] },
  server: { host: '127.0.0.1', port: 0, watch: null, fs: { strict: false } },
  logLevel: 'error',
})
await vite.listen()
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--lang=en-US'] })
let failed = false
try {
  for (const { file, sharpness, ...input } of requestedPictures()) {
    const page = await browser.newPage({ viewport: { width: 1800, height: 1000 }, deviceScaleFactor: sharpness })
    listenForErrors(page)
    await page.goto(
      new URL(`scripts/gallery/${'cells' in input ? 'slides' : 'page'}.html`, vite.resolvedUrls?.local[0]).href,
    )
    await page.waitForFunction(() => 'drawMaps' in window || 'drawSlides' in window)
    if ('cells' in input)
      await page.evaluate(cells => (window as unknown as SlidesWindow).drawSlides(cells), input.cells)
    else await page.evaluate(given => (window as unknown as GalleryWindow).drawMaps(given), input)
    await page.locator('main').screenshot({ path: file })
    await page.close()
    console.log(file)
  }
} finally {
  await browser.close()
  await vite.close()
}
process.exit(failed ? 1 : 0)

function listenForErrors(page: Page): void {
  const complain = (text: string) => {
    failed = true
    console.error(text)
  }
  page.on('pageerror', error => complain(String(error.stack ?? error)))
  page.on('console', message => {
    const { url } = message.location()
    // Some built-in pictures are there for the host app alone, and so is the Chinese handwriting.
    const isForHostAlone = url.startsWith('korva-asset:') || url.endsWith('/allseto.ttf')
    if (message.type() === 'error' && !isForHostAlone) complain(`${message.text()} ${url}`)
  })
}

/**
 * Measures the system in Chromium, bundled as it is for its users.
 *
 *   npm run bench                 everything
 *   npm run bench -- layout       the rows of bench/rows/layout.ts; more names may follow
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { loadavg, tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { findChromium } from '../scripts/chromium'
import { buildGantt } from '../scripts/ganttBundle'
import { buildPage, oldestBrowsers } from '../scripts/pageBundle'
import type { BenchmarkName, BenchmarkWindow, PageTools } from './page'
import { preparePresentation } from './presentationFiles'
import type { Row } from './row'

const root = fileURLToPath(new URL('..', import.meta.url))
/**
 * The order here is the order of the runs. Each name is also a key of `benchmarks` in the page.
 */
const allNames: readonly BenchmarkName[] = [
  'document',
  'toolkit',
  'layout',
  'structures',
  'drawing',
  'editor',
  'editing',
  'panels',
  'gestures',
  'typing',
  'exchange',
  'tasks',
  'gantt',
  'coEditing',
  'sidePages',
  'slides',
  'presentation',
]
const wanted = process.argv.slice(2)
/**
 * Checked before anything is built, so that a mistyped name fails at once.
 */
const unknown = wanted.find(name => !allNames.some(known => known === name))
if (unknown) throw new Error(`There is no bench/rows/${unknown}.ts; there are ${allNames.join(', ')}.`)
/**
 * Filters the full list rather than the arguments: `slides layout slides` runs `layout` and then
 * `slides`, each once.
 */
const names = wanted.length > 0 ? allNames.filter(name => wanted.includes(name)) : allNames

/**
 * All builds of this run go into one new folder, which the server below serves and the `finally`
 * block removes.
 */
const folder = mkdtempSync(join(tmpdir(), 'bench-'))
await build({
  root: join(root, 'bench'),
  base: './',
  configFile: false,
  publicDir: join(root, 'resources'),
  logLevel: 'error',
  build: {
    target: oldestBrowsers,
    outDir: folder,
    rolldownOptions: { input: join(root, 'bench/page.html') },
    chunkSizeWarningLimit: 4000,
  },
})
const editorSizes = await buildPage('editor', folder)
/**
 * Port 0 lets the system choose a free one; `measure` reads the address from `resolvedUrls`.
 */
const server = await preview({
  configFile: false,
  logLevel: 'error',
  build: { outDir: folder },
  preview: { host: '127.0.0.1', port: 0 },
})
/**
 * The flags fix the language, give pages a `gc` function and make the memory figures precise.
 */
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--lang=en-US', '--js-flags=--expose-gc', '--enable-precise-memory-info'],
})
try {
  for (const name of names) {
    // The names are padded to 14 characters, and a longer one would make `repeat` throw. The load
    // of the last minute helps to judge whether the machine was busy with other things.
    console.log(`\n${name}${' '.repeat(14 - name.length)}value         goal   (load ${loadavg()[0]?.toFixed(1)})`)
    // The pages have to be in the served folder before their rows open them.
    if (name === 'sidePages') await buildSidePages()
    if (name === 'presentation') {
      print(
        { name: 'size without the typesetter, compressed', unit: 'kB', goal: 150 },
        await preparePresentation(folder),
      )
    }
    await measure(name)
    if (name === 'gantt') {
      // Only the size is wanted here, so this build goes into a folder of its own after the rows
      // have run.
      const { atStart } = await buildGantt(join(folder, 'sizes'))
      print({ name: 'size of the module and its styles at start, compressed', unit: 'kB', goal: 70 }, atStart / 1000)
    }
    if (name === 'editor') {
      const { atStart } = editorSizes
      print(
        { name: 'size of the bundle, compressed, without what is loaded on first use', unit: 'kB', goal: 400 },
        atStart / 1000,
      )
    }
  }
} finally {
  // Runs after a failed row as well, so that no browser, server or folder is left behind.
  await browser.close()
  await server.close()
  rmSync(folder, { recursive: true, force: true })
}

/** They are measured as they are built for hosts. */
async function buildSidePages(): Promise<void> {
  for (const [page, goal] of Object.entries({ note: 120, equation: 15, templates: 5 })) {
    const { atStart } = await buildPage(page, join(folder, 'side'))
    print({ name: `size of the ${page} page at start, compressed`, unit: 'kB', goal }, atStart / 1000)
  }
}

/** Each file in a page of its own, so that none runs code that another one has warmed up. */
async function measure(name: BenchmarkName): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 1200, height: 800 } })
  // Errors that nothing in the page catches are only printed; the rows go on.
  page.on('pageerror', error => console.error(error.stack ?? error.message))
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable')
  const tools: PageTools = {
    async mainThreadTime() {
      const { metrics } = await session.send('Performance.getMetrics')
      // The browser counts in seconds, summed up since the start, so a caller needs the difference
      // of two readings. A missing metric becomes NaN instead of a time of zero.
      return 1000 * (metrics.find(metric => metric.name === 'TaskDuration')?.value ?? Number.NaN)
    },
  }
  // Before `goto`, so that the function exists when the page's own scripts start.
  await page.exposeFunction('mainThreadTime', tools.mainThreadTime)
  await page.goto(new URL('page.html', server.resolvedUrls?.local[0]).href)
  await page.waitForFunction(() => 'benchmarks' in window)
  // Functions cannot be passed from the page to Node. Only the plain fields come over, and a row
  // is found again by its index, so a module must list its rows in a fixed order.
  const rows = await page.evaluate(async wantedName => {
    const { default: found } = await (window as unknown as BenchmarkWindow).benchmarks[wantedName]()
    return found.map(({ name: rowName, unit, goal }) => ({ name: rowName, unit, goal }))
  }, name)
  for (const [index, row] of rows.entries()) {
    const value = await page.evaluate(
      async ([wantedName, wantedIndex]) => {
        const { default: found } = await (window as unknown as BenchmarkWindow).benchmarks[wantedName]()
        return found[wantedIndex]?.measure()
      },
      [name, index] as const,
    )
    print(row, value ?? Number.NaN)
  }
  await page.close()
}

function print({ name, unit = 'ms', goal }: Omit<Row, 'measure'>, value: number): void {
  // Plain counts and values from 100 get no decimals, values from 10 get one and smaller ones two:
  // 250, 42.5, 3.14.
  const digits = unit === '' || value >= 100 ? 0 : value >= 10 ? 1 : 2
  const shown = `${value.toFixed(digits).padStart(12)} ${unit.padEnd(3)}`
  // A value that only equals its goal has missed it: 40 with a goal of 40 shows `! < 40`. NaN is
  // marked as well, since it is less than nothing.
  const aim = goal === undefined ? '' : `${value < goal ? '' : '! '}< ${goal}`
  console.log(`${shown} ${aim.padStart(10)}   ${name}`)
}

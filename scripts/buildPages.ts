/**
 * Builds the pages and the Gantt chart's module, and prints their compressed sizes. The stand-in host's page is
 * always built too.
 *
 *   npm run build              all of them
 *   npm run build -- note      only those that are named
 */
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { buildGantt } from './ganttBundle'
import { buildHostPage, buildPage, type PageSizes } from './pageBundle'
import { pagesFolder, partsFolderOf } from './pagesFolder'

/** Each page is a bundle of its own: a web view loads one of them and nothing of the others. */
const pages = ['editor', 'presentation', 'note', 'equation', 'templates']
const wanted = process.argv.slice(2)

const kB = (bytes: number) => `${(bytes / 1000).toFixed(1)} kB`

const isWanted = (name: string) => wanted.length === 0 || wanted.includes(name)

function print(name: string, { atStart, later }: PageSizes): void {
  console.log(`${name.padEnd(13)} ${kB(atStart)} compressed${later ? `, ${kB(later)} more on first use` : ''}`)
}

for (const page of pages.filter(isWanted)) {
  rmSync(join(pagesFolder, partsFolderOf(page)), { recursive: true, force: true })
  print(page, await buildPage(page, pagesFolder))
}
if (isWanted('gantt')) print('gantt', await buildGantt(pagesFolder))
await buildHostPage(pagesFolder)

import { existsSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { buildPage } from './pageBundle'

const root = fileURLToPath(new URL('..', import.meta.url))
const folder = join(root, 'dist')

/** Each page is a bundle of its own: a web view loads one of them and nothing of the others. */
const pages = ['editor', 'presentation', 'note', 'equation', 'templates']

const kB = (bytes: number) => `${(bytes / 1000).toFixed(1)} kB`

rmSync(folder, { recursive: true, force: true })
for (const page of pages) {
  if (!existsSync(join(root, `${page}.html`))) continue
  const { atStart, later } = await buildPage(page, folder)
  console.log(`${page.padEnd(13)} ${kB(atStart)} compressed${later ? `, ${kB(later)} more on first use` : ''}`)
}

import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { buildPage } from '../scripts/pageBundle'

/** Puts the built presentation page and 200 pictures where its rows look for them; answers the page's size in kB. */
export async function preparePresentation(folder: string): Promise<number> {
  const resources = join(folder, 'document_cache/resources')
  mkdirSync(resources, { recursive: true })
  for (let index = 0; index < 200; index++) {
    const picture = `<circle cx="400" cy="300" r="${index + 50}" fill="teal"/>`
    const markup = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600">${picture}</svg>`
    writeFileSync(join(resources, `${index}.svg`), markup)
  }
  return (await buildPage('presentation', join(folder, 'talk'))).atStart / 1000
}

// Draws the pictures that the host serves to the pages:
//   node scripts/run.js scripts/pictures/drawPictures.ts [SHEET.png]
// With a file name it also takes a picture of them all, at the size in which maps show them and larger.
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { getBuiltinIllustrations } from '../../src/themes/pictures/illustrations'
import { Language } from '../../src/themes/texts/languages'
import { illustrationGroupNames } from '../../src/themes/texts/resourceGroupNames'
import { textsIn } from '../../src/themes/texts/textTable'
import { takeContactSheet } from './contactSheet'
import { pictures } from './servedPictures'

const resources = fileURLToPath(new URL('../../resources/fernwing/', import.meta.url))

for (const folder of new Set(pictures.map(picture => picture.folder))) {
  await rm(join(resources, folder), { recursive: true, force: true })
}
for (const { folder, name, svg } of pictures) {
  const file = join(resources, folder, `${name}.svg`)
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, svg)
}
console.log(`${resources}: ${pictures.length} pictures`)

// The lists of illustrations that the host offers are those that the page has for want of a host.
const lists = fileURLToPath(new URL('../../resources/illustrations/', import.meta.url))
const groupNames = Object.fromEntries(
  Object.values(Language).map(language => [language, textsIn(illustrationGroupNames, language)]),
)
await mkdir(lists, { recursive: true })
await writeFile(join(lists, 'illustrations.json'), `${JSON.stringify(getBuiltinIllustrations(), null, 1)}\n`)
await writeFile(join(lists, 'i18n.json'), `${JSON.stringify(groupNames, null, 1)}\n`)

const sheet = process.argv[2]
if (sheet) await takeContactSheet(pictures, sheet)

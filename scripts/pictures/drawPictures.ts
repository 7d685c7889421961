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
import { addons, watermarks } from './addons'
import { takeContactSheet } from './contactSheet'
import { illustrations } from './illustrations'
import { markerSets } from './markerSets'
import { type Drawing, svgOf } from './pen'
import { smileys } from './smileys'
import { stickers } from './stickers'
import { symbols } from './symbols'

const resources = fileURLToPath(new URL('../../resources/fernwing/', import.meta.url))

interface Folder {
  readonly size: readonly [width: number, height: number]
  readonly pixels?: number
  readonly drawings: Readonly<Record<string, Drawing>>
}

/** Pictures by their paths without extension. */
const folders: Readonly<Record<string, Folder>> = {
  markers: { size: [24, 24], drawings: { ...markerSets, ...smileys, ...symbols } },
  illustrations: { size: [160, 120], pixels: 2, drawings: illustrations },
  stickers: { size: [48, 48], pixels: 2, drawings: stickers },
}

const pictures = [
  ...Object.entries(folders).flatMap(([folder, { size, pixels, drawings }]) =>
    Object.entries(drawings).map(([name, drawing]) => ({ folder, name, svg: svgOf(...size, drawing, pixels) })),
  ),
  ...Object.entries(addons).map(([name, svg]) => ({ folder: 'addons', name, svg })),
  ...Object.entries(watermarks).map(([name, svg]) => ({ folder: 'watermarks', name, svg })),
]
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

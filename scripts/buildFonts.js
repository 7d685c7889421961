// Makes the font files that the host serves out of free fonts. Their packages serve nothing else, so they are installed
// for this alone, and not kept. Without them their types can't be checked: hence JavaScript.
//   npm install --no-save --ignore-scripts subset-font $(node scripts/run.js scripts/buildFonts.js packages)
//   node scripts/run.js scripts/buildFonts.js
// FONT_PACKAGES may name another folder that has a node_modules with them.
import { copyFile, mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { join, resolve } from 'node:path'
import { declaredFonts } from '../src/themes/declaredFonts'

/**
 * The family of each package that texts of a declared family are drawn in. Fonts whose names are reserved stay as they
 * are; the others lose the scripts and hints that maps don't need.
 */
const sources = {
  Arvo: { font: 'arvo', untouched: true },
  'Indie Flower': { font: 'indie-flower', untouched: true },
  'Lobster Two': { font: 'lobster-two', untouched: true },
  Audiowide: { font: 'audiowide', untouched: true },
  TenorSans: { font: 'tenor-sans', untouched: true },
  Montserrat: { font: 'montserrat' },
  Kalam: { font: 'kalam' },
  Modak: { font: 'modak' },
  Lumenhand: { font: 'fira-sans', characters: 'all' },
  'Lumenhand Condense': { font: 'fira-sans-condensed' },
  'Lumenhand Hand': { font: 'playpen-sans' },
  'Lumenhand Handwriting': { font: 'caveat' },
  'Lumenhand Rounded': { font: 'nunito' },
  'Lumenhand semi-serif': { font: 'philosopher' },
  'Lumenhand Serif Title': { font: 'playfair-display' },
  'Lumenhand Display': { font: 'bricolage-grotesque' },
  'Lumenhand Mono': { font: 'jetbrains-mono' },
  'Lumenhand Slab': { font: 'roboto-slab' },
}
const scope = '@expo-google-fonts'

const charactersIn = (ranges, others) =>
  ranges
    .flatMap(([first, last]) =>
      Array.from({ length: last - first + 1 }, (_, index) => String.fromCodePoint(first + index)),
    )
    .join('') + others

/** Of Latin and Cyrillic what the languages of the pages and their neighbors write. */
const letters = charactersIn(
  [
    [0x20, 0x17f],
    [0x218, 0x21b],
    [0x2c6, 0x2dd],
    [0x300, 0x304],
    [0x400, 0x45f],
    [0x2010, 0x203a],
    [0x2190, 0x2193],
  ],
  'ҐґҒғҚқҢңҮүҰұҺһӘәӨөẞ€₴₸₽₿™−',
)
/** With Vietnamese and Greek, and the signs of sums. */
const allCharacters = charactersIn(
  [
    [0x300, 0x309],
    [0x384, 0x3ce],
    [0x1e80, 0x1e85],
    [0x1ea0, 0x1ef9],
    [0x2010, 0x2044],
    [0x2070, 0x208e],
    [0x20a0, 0x20bf],
    [0x2100, 0x2126],
    [0x2190, 0x2199],
    [0x2200, 0x2265],
    [0x25a0, 0x25cf],
  ],
  `${letters}ƠơƯư`,
)
const features = ['ccmp', 'kern', 'liga', 'locl', 'mark', 'mkmk']

if (process.argv[2] === 'packages') {
  console.log([...new Set(Object.values(sources).map(({ font }) => `${scope}/${font}`))].join(' '))
} else {
  await buildFonts(resolve(process.env.FONT_PACKAGES ?? '.'))
}

async function buildFonts(packagesRoot) {
  const subsetFont = createRequire(join(packagesRoot, 'package.json'))('subset-font')
  const target = 'resources/fernwing/fonts'
  await rm(target, { recursive: true, force: true })
  await mkdir(join(target, 'files'), { recursive: true })
  await mkdir(join(target, 'licenses'))
  let size = 0
  for (const { family, faces } of declaredFonts) {
    const source = sources[family]
    if (!source) continue
    const folder = join(packagesRoot, 'node_modules', scope, source.font)
    await copyFile(join(folder, 'LICENSE_FONT'), join(target, 'licenses', `${family}.txt`))
    const available = await facesIn(folder)
    for (const face of faces) {
      const original = await readFile(closestFace(face, available).file)
      const font = source.untouched
        ? original
        : renamed(
            await subsetFont(original, source.characters === 'all' ? allCharacters : letters, {
              targetFormat: 'truetype',
              noHinting: true,
              keepFeatures: features,
            }),
            original,
            family,
            face.style,
          )
      await writeFile(join(target, 'files', face.file), font)
      size += font.length
    }
    console.log(`${family}: ${faces.length} faces of ${source.font}, ${Math.round(size / 1024)} kB so far`)
  }
}

async function facesIn(folder) {
  const names = (await readdir(folder)).filter(name => /^\d/.test(name))
  return Promise.all(
    names.map(async name => ({
      weight: Number.parseInt(name, 10),
      italic: name.endsWith('Italic'),
      file: join(
        folder,
        name,
        (await readdir(join(folder, name))).find(file => file.endsWith('.ttf')),
      ),
    })),
  )
}

/** Upright letters stand in for slanted ones where the font has no others. */
function closestFace({ weight, italic }, available) {
  const distanceOf = face => Math.abs(face.weight - weight) + (face.italic === italic ? 0 : 10_000)
  return available.toSorted((a, b) => distanceOf(a) - distanceOf(b))[0]
}

/**
 * A changed font may not go by the name that its makers reserved, and has to say that it was changed. What they say of
 * their rights stays.
 */
function renamed(font, original, family, style) {
  const tables = tablesOf(font)
  const names = namesOf(tablesOf(original).get('name'))
  const kept = names.filter(({ id }) => [0, 7, 13, 14].includes(id))
  const originalFamily = (names.find(({ id }) => id === 16) ?? names.find(({ id }) => id === 1)).text
  const own = [
    [1, `${family} ${style}`],
    [2, 'Regular'],
    [4, `${family} ${style}`],
    [6, `${family}-${style}`.replaceAll(' ', '')],
    [10, `Changed from ${originalFamily}: it has fewer characters and features, no hints, and other names.`],
  ]
  tables.set('name', nameTable([...kept, ...own.map(([id, text]) => ({ id, text }))].toSorted((a, b) => a.id - b.id)))
  return fontOf(font.readUInt32BE(0), tables)
}

function tablesOf(font) {
  const count = font.readUInt16BE(4)
  return new Map(
    Array.from({ length: count }, (_, index) => {
      const at = 12 + 16 * index
      const start = font.readUInt32BE(at + 8)
      return [font.toString('latin1', at, at + 4), font.subarray(start, start + font.readUInt32BE(at + 12))]
    }),
  )
}

/** English names of the platform that writes them in UTF-16. */
function namesOf(table) {
  const texts = table.readUInt16BE(4)
  return Array.from({ length: table.readUInt16BE(2) }, (_, index) => {
    const field = place => table.readUInt16BE(6 + 12 * index + 2 * place)
    const start = texts + field(5)
    const text = Buffer.from(table.subarray(start, start + field(4)))
      .swap16()
      .toString('utf16le')
    return { isEnglish: field(0) === 3 && field(2) === 0x409, id: field(3), text }
  }).filter(({ isEnglish }) => isEnglish)
}

function nameTable(names) {
  const texts = names.map(({ text }) => Buffer.from(text, 'utf16le').swap16())
  const head = Buffer.alloc(6 + 12 * names.length)
  head.writeUInt16BE(names.length, 2)
  head.writeUInt16BE(head.length, 4)
  let start = 0
  for (const [index, { id }] of names.entries()) {
    const fields = [3, 1, 0x409, id, texts[index].length, start]
    for (const [place, value] of fields.entries()) head.writeUInt16BE(value, 6 + 12 * index + 2 * place)
    start += texts[index].length
  }
  return Buffer.concat([head, ...texts])
}

function fontOf(version, tables) {
  const entries = [...tables].toSorted(([a], [b]) => (a < b ? -1 : 1))
  const directory = Buffer.alloc(12 + 16 * entries.length)
  const largestPower = Math.floor(Math.log2(entries.length))
  directory.writeUInt32BE(version)
  for (const [place, value] of [
    entries.length,
    16 * 2 ** largestPower,
    largestPower,
    16 * (entries.length - 2 ** largestPower),
  ].entries()) {
    directory.writeUInt16BE(value, 4 + 2 * place)
  }
  const bodies = []
  let start = directory.length
  for (const [index, [tag, table]] of entries.entries()) {
    const body = Buffer.alloc(4 * Math.ceil(table.length / 4))
    table.copy(body)
    // The font's whole sum, which goes here, counts as 0 in the sums themselves.
    if (tag === 'head') body.writeUInt32BE(0, 8)
    const at = 12 + 16 * index
    directory.write(tag, at, 'latin1')
    for (const [place, value] of [sumOf(body), start, table.length].entries()) {
      directory.writeUInt32BE(value, at + 4 + 4 * place)
    }
    bodies.push(body)
    start += body.length
  }
  const font = Buffer.concat([directory, ...bodies])
  const head = font.readUInt32BE(12 + 16 * entries.findIndex(([tag]) => tag === 'head') + 8)
  font.writeUInt32BE((0xb1b0afba - sumOf(font)) >>> 0, head + 8)
  return font
}

function sumOf(bytes) {
  let sum = 0
  for (let at = 0; at < bytes.length; at += 4) sum = (sum + bytes.readUInt32BE(at)) >>> 0
  return sum
}

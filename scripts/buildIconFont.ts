// Draws the icons of topics' info buttons and writes them as a font into the editor's source:
//   node scripts/run.js scripts/buildIconFont.ts
import { writeFile } from 'node:fs/promises'
import svg2ttf from 'svg2ttf'

type Point = readonly [x: number, y: number]

/** Icons are drawn on a grid of 16 by 16 with one pen. */
const gridSize = 16
const penWidth = 1.5

/** Font units of one em, and how far it reaches above the line that texts stand on. */
const unitsPerEm = 1024
const ascent = 960

const scale = unitsPerEm / gridSize
const half = penWidth / 2

// A font fills outlines. Those of overlapping strokes add up as long as they all run the same way around; holes run
// the other way. The grid's y axis points down, the font's points up: angles turn to the left, 0 is on the right.

const at = ([x, y]: Point) => `${round(x * scale)} ${round(ascent - y * scale)}`
const round = (value: number) => Math.round(value * 10) / 10
const arcTo = (radius: number, end: Point, { large = 0, left = 0 } = {}) =>
  `A${round(radius * scale)} ${round(radius * scale)} 0 ${large} ${left} ${at(end)}`
const around = ([x, y]: Point, radius: number, degrees: number): Point => {
  const angle = (degrees * Math.PI) / 180
  return [x + radius * Math.cos(angle), y - radius * Math.sin(angle)]
}

function line(...points: readonly Point[]): string {
  return points
    .slice(1)
    .map((end, index) => {
      const start = points[index]!
      const length = Math.hypot(end[0] - start[0], end[1] - start[1])
      const across: Point = [((end[1] - start[1]) / length) * half, (-(end[0] - start[0]) / length) * half]
      const beside = ([x, y]: Point, side: 1 | -1): Point => [x + side * across[0], y + side * across[1]]
      const [first, second, third, last] = [beside(start, 1), beside(end, 1), beside(end, -1), beside(start, -1)]
      return `M${at(first)}L${at(second)}${arcTo(half, third)}L${at(last)}${arcTo(half, first)}Z`
    })
    .join('')
}

/** From one angle on to a larger one. */
function arc(center: Point, radius: number, from: number, to: number): string {
  const large = to - from > 180 ? 1 : 0
  const [outer, inner] = [radius + half, radius - half]
  return [
    `M${at(around(center, outer, to))}`,
    arcTo(outer, around(center, outer, from), { large }),
    arcTo(half, around(center, inner, from)),
    arcTo(inner, around(center, inner, to), { large, left: 1 }),
    arcTo(half, around(center, outer, to)),
    'Z',
  ].join('')
}

function disc(center: Point, radius: number, left = 0): string {
  const [right, opposite] = [around(center, radius, 0), around(center, radius, 180)]
  return `M${at(right)}${arcTo(radius, opposite, { left })}${arcTo(radius, right, { left })}Z`
}

const ring = (center: Point, radius: number) => disc(center, radius + half) + disc(center, radius - half, 1)

function frame([x, y]: Point, width: number, height: number, corner: number): string {
  const [left, right, top, bottom] = [x + corner, x + width - corner, y + corner, y + height - corner]
  return [
    line([left, y], [right, y]),
    line([x + width, top], [x + width, bottom]),
    line([right, y + height], [left, y + height]),
    line([x, bottom], [x, top]),
    arc([right, top], corner, 0, 90),
    arc([left, top], corner, 90, 180),
    arc([left, bottom], corner, 180, 270),
    arc([right, bottom], corner, 270, 360),
  ].join('')
}

const icons: readonly (readonly [name: string, outline: string])[] = [
  [
    'web link: a globe',
    ring([8, 8], 6) + line([2, 8], [14, 8]) + arc([13.03, 8], 7.83, 130, 230) + arc([2.97, 8], 7.83, -50, 50),
  ],
  [
    'file: a sheet with a folded corner',
    line([3.5, 2], [9.25, 2], [12.5, 5.25], [12.5, 14], [3.5, 14], [3.5, 2]) +
      line([9.25, 2], [9.25, 5.25], [12.5, 5.25]),
  ],
  [
    'topic link: an arrow to another place',
    line([3, 2.75], [3, 7.5]) +
      arc([5.5, 7.5], 2.5, 180, 270) +
      line([5.5, 10], [13, 10]) +
      line([9.75, 6.75], [13, 10], [9.75, 13.25]),
  ],
  [
    'attachment: a paper clip',
    line([12.25, 5.5], [12.25, 9.75]) +
      arc([8, 9.75], 4.25, 180, 360) +
      line([3.75, 9.75], [3.75, 4.9]) +
      arc([6.625, 4.9], 2.875, 0, 180) +
      line([9.5, 4.9], [9.5, 9.75]) +
      arc([8.05, 9.75], 1.45, 180, 360) +
      line([6.6, 9.75], [6.6, 6]),
  ],
  ['audio: a microphone', frame([5.5, 2], 5, 7.5, 2.25) + arc([8, 7.25], 5, 180, 360) + line([8, 12.25], [8, 14.25])],
  ['comment: a speech bubble', frame([2, 2.5], 12, 8.75, 2) + line([5, 11.25], [5, 14], [8, 11.25])],
  ['several: three dots', ring([8, 8], 6) + disc([5.25, 8], 0.95) + disc([8, 8], 0.95) + disc([10.75, 8], 0.95)],
  [
    'note: lines of text',
    frame([2.5, 2.5], 11, 11, 2) + line([5.5, 6.25], [10.5, 6.25]) + line([5.5, 9.75], [8.5, 9.75]),
  ],
  ['task: a tick', frame([2.5, 2.5], 11, 11, 2) + line([5.25, 8.25], [7.25, 10.25], [10.75, 5.9])],
  [
    'map link: a small map',
    frame([1.75, 6], 4.5, 4, 1.5) +
      line([6.25, 8], [9, 8]) +
      line([11, 3.75], [9, 3.75], [9, 12.25], [11, 12.25]) +
      disc([12.5, 3.75], 1.75) +
      disc([12.5, 12.25], 1.75),
  ],
]

const firstCode = 0xe900
const glyphs = icons.map(
  ([, outline], index) =>
    `<glyph unicode="&#x${(firstCode + index).toString(16)};" horiz-adv-x="${unitsPerEm}" d="${outline}"/>`,
)
const svgFont = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="icons" horiz-adv-x="${unitsPerEm}">
<font-face font-family="icons" units-per-em="${unitsPerEm}" ascent="${ascent}" descent="${ascent - unitsPerEm}"/>
<missing-glyph horiz-adv-x="${unitsPerEm}"/>${glyphs.join('\n')}</font></defs></svg>`

// A fixed time of creation: the same drawings make the same file.
const font = Buffer.from(svg2ttf(svgFont, { ts: 0 }).buffer).toString('base64')
const file = 'src/editor/fonts/informationIconFontData.ts'
await writeFile(
  file,
  `// Made by scripts/buildIconFont.ts.

/** A TrueType font as Base64 text. */
export const informationIconFontData =
  '${font}'
`,
)
console.log(`${file}: ${icons.length} icons, ${font.length} characters`)

/*
 * Builds the markers that come in series and collects them in one record by name. Each series
 * pairs a list of names, colors or counts with a function that draws one figure, so a new entry in
 * a list becomes a new marker. The names end up in the names of the served pictures, and in
 * several lists the position of an entry matters as well. The star outline is also used for
 * stickers.
 */
import { textPath } from './characters'
import { box, type Color, circlePath, type Drawing, disc, flat, line, solid, tidy } from './pen'

// Markers that follow a system: one figure in many colors, or one that counts. All are drawn on a grid of 24 by 24.

/** What a white sign stands on. */
export const badge = (color: Color, ...sign: Drawing): Drawing => [disc(color, 12, 12, 11), ...sign]
export const tile = (color: Color, ...sign: Drawing): Drawing => [box(color, 1.5, 1.5, 21, 21, 5), ...sign]

/** White is hard to read on yellow. */
const signColorOn = (color: Color): Color => (color === 'yellow' ? 'ink' : 'white')

type Pictures = Readonly<Record<string, Drawing>>

/**
 * Joins the prefix and the key into the name, and hands the value to `draw`: `dark-green` under
 * `flag` becomes `flag-dark-green`, drawn in `darkGreen`.
 */
const inColors = (prefix: string, colors: Readonly<Record<string, Color>>, draw: (color: Color) => Drawing): Pictures =>
  Object.fromEntries(Object.entries(colors).map(([name, color]) => [`${prefix}-${name}`, draw(color)]))

const figureColors = {
  red: 'red',
  orange: 'orange',
  yellow: 'yellow',
  green: 'green',
  'dark-green': 'darkGreen',
  blue: 'blue',
  'dark-blue': 'darkBlue',
  purple: 'purple',
  gray: 'gray',
  'dark-gray': 'darkGray',
} as const

/**
 * The position gives the number: yellow is third and so becomes `priority-3`, with an ink digit.
 * Inserting a color renumbers those after it.
 */
const priorityColors: readonly Color[] = [
  'red',
  'orange',
  'yellow',
  'green',
  'blue',
  'darkBlue',
  'purple',
  'gray',
  'darkGray',
]

const priorities: Pictures = Object.fromEntries(
  priorityColors.map((color, index) => [
    `priority-${index + 1}`,
    badge(color, line(signColorOn(color), textPath(String(index + 1), 12, 12, 10.5, 0), 2.5)),
  ]),
)

/** A pie of so many eighths. */
function progress(eighths: number): Drawing {
  const ring: Drawing = [disc('white', 12, 12, 10), line('blue', circlePath(12, 12, 10))]
  // An arc that ends where it starts is not drawn in SVG, so zero needs its own case. Eight would
  // meet the same problem, which is why the finished task is a badge and not `progress(8)`.
  if (eighths === 0) return ring
  const angle = (eighths * Math.PI) / 4
  // The angle runs clockwise from the top, and y grows downwards, hence sine for x and minus
  // cosine for y. Two eighths end at 19, 12.
  const [x, y] = [tidy(12 + 7 * Math.sin(angle)), tidy(12 - 7 * Math.cos(angle))]
  // The first flag picks the longer arc once the pie exceeds a half; at exactly four both arcs are
  // equally long. The radius of 7 leaves a white gap inside the ring.
  return [...ring, flat('blue', `M12 12V5A7 7 0 ${eighths > 4 ? 1 : 0} 1 ${x} ${y}z`)]
}

const tasks: Pictures = {
  'task-start': progress(0),
  'task-oct': progress(1),
  'task-quarter': progress(2),
  'task-3oct': progress(3),
  'task-half': progress(4),
  'task-5oct': progress(5),
  'task-3quar': progress(6),
  'task-7oct': progress(7),
  'task-done': badge('green', line('white', 'M7 12.4l3.5 3.5 6.6-7.4', 2.5)),
  'task-pause': [
    disc('white', 12, 12, 10),
    line('orange', circlePath(12, 12, 10)),
    line('orange', 'M9.5 8.5v7M14.5 8.5v7', 2.5),
  ],
}

const flag = (color: Color): Drawing => [
  solid(color, 'M5 4c3.5-1.8 5.5-1.3 8 0s4.5 1.2 7.5.2v9.3c-3 1-5 1-7.5-.2s-4.5-1.8-8 0z'),
  line('darkGray', 'M4.5 3v18.5'),
]

/** Corners lie on two circles around the middle. */
export function starPath(x: number, y: number, outer: number, inner: number, corners = 5, turn = 0): string {
  // Two points per corner, outer and inner in turn, clockwise from the top; `turn` is in radians.
  const points = Array.from({ length: 2 * corners }, (_, index) => {
    const radius = index % 2 === 0 ? outer : inner
    const angle = (index * Math.PI) / corners + turn
    return `${tidy(x + radius * Math.sin(angle))} ${tidy(y - radius * Math.cos(angle))}`
  })
  return `M${points.join('L')}z`
}

/**
 * The middle is at 12.8 because a star with five corners reaches less far down than up: this one
 * runs from 2.4 to about 21.2.
 */
const starOutline = starPath(12, 12.8, 10.4, 5)
const star = (color: Color): Drawing => [solid(color, starOutline, 2.5)]

const paleColors: Partial<Record<Color, Color>> = {
  red: 'rose',
  yellow: 'cream',
  green: 'mint',
  blue: 'sky',
  purple: 'lilac',
  gray: 'mist',
}
/**
 * Takes the outline apart again, so it depends on the exact format of `starPath` and on five
 * corners. Of the ten points it keeps 0, the top, and 5 to 9, from the lowest notch up the left
 * side; the edge from 0 to 5 is the upright middle line.
 */
const leftHalfOfStar = `M${starOutline
  .slice(1, -1)
  .split('L')
  .filter((_, index) => index < 1 || index > 4)
  .join('L')}z`
/**
 * The pale star is whole and lies beneath, so it shows only on the right.
 */
const halfStar = (color: Color): Drawing => [
  solid(paleColors[color] ?? 'mist', starOutline, 2.5),
  solid(color, leftHalfOfStar, 2.5),
]

const person = (color: Color): Drawing => [
  disc(color, 12, 7, 5),
  solid(color, 'M3.5 21c0-4.5 3.5-7 8.5-7s8.5 2.5 8.5 7z'),
]

const tag = (color: Color): Drawing => [
  solid(
    color,
    'M3.5 4.5a1 1 0 0 1 1-1h7.3a2 2 0 0 1 1.4.6l7.3 7.3a2 2 0 0 1 0 2.8l-6.3 6.3a2 2 0 0 1-2.8 0l-7.3-7.3a2 2 0 0 1-.6-1.4z',
  ),
  disc('white', 8.2, 8.2, 2),
]

/**
 * Only the sign turns, around the middle of the grid; the tile stays upright.
 */
const arrowSign = (turn: number): Drawing => [
  { ...line('white', 'M12 17.5v-11M7 11.5l5-5 5 5', 2.5), transform: `rotate(${turn} 12 12)` },
]
const twoWaySign = (turn: number): Drawing => [
  { ...line('white', 'M12 5.5v13M8 9l4-4 4 4M8 15l4 4 4-4', 2.25), transform: `rotate(${turn} 12 12)` },
]
/**
 * Clockwise from the top, because the index times 45 is the turn: `down-left` is fifth after `up`,
 * so 225 degrees.
 */
const directions = ['up', 'up-right', 'right', 'down-right', 'down', 'down-left', 'left', 'up-left']
const arrows: Pictures = {
  ...Object.fromEntries(directions.map((name, index) => [`arrow-${name}`, tile('blue', ...arrowSign(45 * index))])),
  'arrow-up-down': tile('blue', ...twoWaySign(0)),
  'arrow-left-right': tile('blue', ...twoWaySign(90)),
  'arrow-refresh': tile('blue', line('white', 'M17.8 13a6 6 0 1 1-1.6-5.2l1.6 1.7M17.9 5.5v4h-4', 2.25)),
}

/** A leaf of a calendar with its head in the color. */
const months: readonly (readonly [name: string, color: Color])[] = [
  ['jan', 'blue'],
  ['feb', 'blue'],
  ['mar', 'green'],
  ['apr', 'green'],
  ['may', 'green'],
  ['jun', 'yellow'],
  ['jul', 'yellow'],
  ['aug', 'yellow'],
  ['sep', 'orange'],
  ['oct', 'orange'],
  ['nov', 'orange'],
  ['dec', 'blue'],
]
const calendarLeaf = (color: Color, text: string): Drawing => [
  box(color, 1, 2.5, 22, 20, 4),
  line(color, 'M7 2v2M17 2v2', 2.5),
  line(signColorOn(color), textPath(text.toUpperCase(), 12, 13.2, 7.8, 2.5, 17), 1.75),
]

/**
 * Monday has to come first, since the first five are gray and the last two red.
 */
const weekdays = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun']

export const markerSets: Pictures = {
  ...priorities,
  ...tasks,
  ...inColors('flag', figureColors, flag),
  ...inColors('star', figureColors, star),
  ...inColors(
    'half-star',
    { red: 'red', yellow: 'yellow', green: 'green', blue: 'blue', purple: 'purple', gray: 'gray' },
    halfStar,
  ),
  ...inColors('people', figureColors, person),
  ...inColors(
    'tag',
    {
      red: 'red',
      orange: 'orange',
      yellow: 'yellow',
      green: 'green',
      blue: 'blue',
      'dark-blue': 'darkBlue',
      purple: 'purple',
      'dark-purple': 'darkPurple',
      grey: 'gray',
    },
    tag,
  ),
  ...arrows,
  ...Object.fromEntries(months.map(([name, color]) => [`month-${name}`, calendarLeaf(color, name)])),
  ...Object.fromEntries(
    weekdays.map((name, index) => [`week-${name}`, calendarLeaf(index < 5 ? 'darkGray' : 'red', name)]),
  ),
}

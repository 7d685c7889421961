/*
 * Joins small pieces of SVG, such as circles, rings and shifted groups, into one text that
 * picture() wraps in the svg element. The functions share nothing but constants, so equal
 * arguments give equal texts. Shapes lie in a square of 16 with its centre at 8 8, unless a
 * function passes the size 20.
 */
import { clamp } from '../../basics/numbers'

// The pictures of to-dos and tasks as SVG texts. Colors are put in as they are given.

const checkMark = 'M4.42987,8.12265 L6.65668,10.3531 C6.66092,10.3574 6.6679,10.357 6.67161,10.3523 L10.5701,5.4126'
/**
 * Made for a group shifted by 1, while checkMark is made for one shifted by 0.5: both start at x
 * 4.92987 in the picture.
 */
const checkMarkInBox = 'M3.92987,7.59409 L6.15668,9.8246 C6.16092,9.8288 6.1679,9.8284 6.17161,9.8237 L10.0701,4.88403'

/**
 * Gives a ringRadius of 22 / 3; with half the line, 2 / 3, that makes 8, the distance from the
 * centre to the edge.
 */
const ringWidth = 4 / 3
/** Of the middle of the ring's line, which touches the edge of the picture. */
const ringRadius = (16 - ringWidth) / 2

/**
 * The fill of "none" is inherited: without it, rings and stroked paths would be filled with black.
 */
function picture(content: string, size = 16, viewBox = `0 0 ${size} ${size}`): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="${viewBox}" fill="none">${content}</svg>`
}

const strokedCheckMark = (path: string, color: string) =>
  `<path d="${path}" stroke="${color}" stroke-width="2" stroke-linecap="round"/>`

const shifted = (distance: number, content: string) =>
  `<g transform="translate(${distance} ${distance})">${content}</g>`

const circle = (radius: number, attributes: string) => `<circle cx="8" cy="8" r="${radius}" ${attributes}/>`

const ring = (color: string, attributes = '') =>
  circle(ringRadius, `stroke="${color}" stroke-width="${ringWidth}" ${attributes}`)

export function getTodoCheckboxCheckedSvgResource(frontColor: string, backColor: string): string {
  const box = `<rect width="14" height="14" rx="4" fill="${frontColor}"/>`
  return picture(shifted(1, box + strokedCheckMark(checkMarkInBox, backColor)))
}

export function getTodoCheckboxSvgResource(frontColor: string): string {
  // The line reaches 0.75 beyond the rectangle, so the box spans 1 to 15 with an outer corner
  // radius of 4, just like the filled box of the checked one.
  return picture(
    shifted(1.75, `<rect width="12.5" height="12.5" rx="3.25" stroke="${frontColor}" stroke-width="1.5"/>`),
  )
}

/** A pie in a ring; `progress` goes from 0 to 1, where the pie becomes a disc with a check mark. */
export function getTodoProgressSvgResource(frontColor: string, backColor: string, progress: number): string {
  return picture(ring(frontColor) + contentOfTodoRing(frontColor, backColor, progress))
}

function contentOfTodoRing(frontColor: string, backColor: string, progress: number): string {
  if (progress === 0) return ''
  if (progress === 1) {
    // The radius 8 covers the ring up to its outer edge.
    return circle(8, `fill="${frontColor}"`) + shifted(0.5, strokedCheckMark(checkMark, backColor))
  }
  // The first and the last tenth would hardly show.
  const degrees = 360 * clamp(progress, 0.1, 0.9)
  // Goes from the middle of the line to its inner edge, then leaves a gap as wide as the line: 22
  // / 3 - 2 / 3 - 4 / 3 = 16 / 3.
  const radius = ringRadius - ringWidth / 2 - ringWidth
  // Angle 0 points right and y grows downwards, so taking off 90 degrees starts the pie at the
  // top, clockwise. A progress of 0.25 gives angle 0 and ends at the right.
  const angle = ((degrees - 90) * Math.PI) / 180
  const end = `${8 + radius * Math.cos(angle)} ${8 + radius * Math.sin(angle)}`
  // Two arcs join the same points; beyond half a turn the flag must be 1 to get the longer one.
  const arc = `A${radius} ${radius} 0 ${degrees > 180 ? 1 : 0} 1 ${end}`
  return `<path d="M8 ${8 - radius} ${arc} L8 8 Z" fill="${frontColor}" stroke-width="0"/>`
}

/** A ring that fills up; `progress` goes from 0 to 1, where a check mark is added. */
export function getTaskProgressSvgResource(frontColor: string, backColor: string, progress: number): string {
  if (progress === 1) return picture(ring(frontColor) + shifted(0.5, strokedCheckMark(checkMark, frontColor)))
  if (progress === 0) return picture(ring(backColor))
  const length = 2 * Math.PI * ringRadius
  // One dash as long as the whole ring is pushed back by the part still to do: at 0.25, about 34.6
  // of 46.1 is hidden. The rotation below moves the start from the right to the top.
  const dashes = `stroke-dasharray="${length}" stroke-dashoffset="${length * (1 - progress)}"`
  return picture(ring(backColor) + ring(frontColor, `transform="rotate(-90 8 8)" ${dashes}`))
}

/**
 * The index is the priority, so the order matters.
 */
const priorityColors = [
  '#BF2A2A',
  '#FA4A1E',
  '#F4913A',
  '#F7C103',
  '#7AC82D',
  '#49C3D2',
  '#1588F2',
  '#6751F6',
  '#A241CA',
  '#DD64A2',
]

/** A disc in the color of a priority from 0 to 9; null for others. */
export function getTaskPrioritySvgResource(priority: number): string | null {
  const color = priorityColors[priority]
  if (!color) return null
  // Later circles cover earlier ones. The white line spans 48 / 7 to 8 and hides the disc's rim;
  // the faint dark line ends exactly at 48 / 7, inside it.
  return picture(
    circle(7.5, `fill="${color}"`) +
      circle(52 / 7, `stroke="#ffffff" stroke-width="${8 / 7}"`) +
      circle(185 / 28, 'stroke="#000000" stroke-opacity="0.1" stroke-width="0.5"'),
  )
}

/**
 * Runs clockwise from the end of the upper left corner. Width and height must be at least twice
 * the radius.
 */
const roundedRect = (x: number, y: number, width: number, height: number, radius: number) => {
  const corner = (dx: number, dy: number) => `a${radius} ${radius} 0 0 1 ${dx * radius} ${dy * radius}`
  const [across, down] = [width - 2 * radius, height - 2 * radius]
  return `M${x + radius} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}Z`
}

/** The days of the calendar: rows of three, four and three. */
const calendarDays = [
  [7.9, 7.8],
  [11.05, 7.8],
  [14.2, 7.8],
  [4.75, 10.35],
  [7.9, 10.35],
  [11.05, 10.35],
  [14.2, 10.35],
  [4.75, 12.9],
  [7.9, 12.9],
  [11.05, 12.9],
] as const

export function getTaskCalendarSvgResource(frontColor: string): string {
  // Under the even-odd rule the second rectangle cuts a window into the first, and the days, lying
  // within both, are filled again.
  const frame = roundedRect(2, 2.6, 15.9, 14.6, 2.6) + roundedRect(3.3, 6.3, 13.3, 9.6, 1.3)
  const days = calendarDays.map(([x, y]) => roundedRect(x, y, 1.6, 1.6, 0.5)).join('')
  return picture(
    '<defs><clipPath id="area"><rect width="20" height="20"/></clipPath></defs>' +
      `<g opacity="0.3" clip-path="url(#area)"><path fill-rule="evenodd" d="${frame}${days}" fill="${frontColor}"/></g>`,
    20,
  )
}

export function getTaskArrowRightSvgResource(frontColor: string): string {
  const outline = 'M4.7 9.1H12.6L9.9 6.4L10.9 5.4L15.3 9.8L10.9 14.2L9.9 13.2L12.6 10.5H4.7A.7 .7 0 0 1 4.7 9.1Z'
  return picture(`<g opacity="0.3"><path d="${outline}" fill="${frontColor}"/></g>`, 20)
}

export function getTaskFallbackAvatarSvgResource(frontColor: string): string {
  const disc = 'M2 10a8 8 0 1 0 16 0a8 8 0 1 0 -16 0Z'
  const head = 'M7.4 8a2.6 2.6 0 1 0 5.2 0a2.6 2.6 0 1 0 -5.2 0Z'
  const shoulders = 'M10 11.6c-2.5 0 -4.4 1.2 -5 3.2a7 7 0 0 0 10 0c-.6 -2 -2.5 -3.2 -5 -3.2Z'
  // Head and shoulders are holes in the disc. The view box crops to the disc, which spans 2 to 18.
  return picture(
    `<path opacity="0.3" fill-rule="evenodd" d="${disc}${head}${shoulders}" fill="${frontColor}"/>`,
    20,
    '2 2 16 16',
  )
}

export function getTaskMemberMoreSvgResource(frontColor: string): string {
  return picture(`<rect width="20" height="20" rx="10" fill="${frontColor}" fill-opacity="0.08"/>`, 20)
}

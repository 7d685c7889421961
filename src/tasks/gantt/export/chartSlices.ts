import { doRectsIntersect, type Rect } from '../../../basics/geometry/rect'
import { px } from '../styles/classNames'

const ROW = '.gantt-grid-row-container'

/** What a chart has any number of. */
const PARTS = `${ROW}, .gantt-task, .gantt-task-link-line, .gantt-task-link-arrow, .gantt-time-scale-cell,
  .gantt-non-working-day-cell`

/** How far a part may draw beyond its box, in pixels. */
const BLEED = 4

/**
 * Answers a function that copies the chart for one slice of it, in its own pixels: all that shows there, at its place,
 * and none of the rows, bars, links and cells that don't.
 */
export function chartSlicer(chart: HTMLElement): (slice: Rect) => HTMLElement {
  const boxes = boxesOfParts(chart)

  function copy<Copied extends Node>(original: Copied, slice: Rect): Copied {
    const copied = document.importNode(original, false)
    let skippedHeight = 0
    for (const child of original.childNodes) {
      const box = boxes.get(child)
      if (!box || doRectsIntersect(box, slice)) {
        if (skippedHeight > 0) copied.appendChild(gapOf(skippedHeight))
        skippedHeight = 0
        copied.appendChild(box ? document.importNode(child, true) : copy(child, slice))
      } else if (child instanceof HTMLElement && child.matches(ROW)) skippedHeight += child.offsetHeight
    }
    return copied
  }
  return slice => copy(chart, slice)
}

function boxesOfParts(chart: HTMLElement): ReadonlyMap<Node, Rect> {
  const origin = chart.getBoundingClientRect()
  // The page may be zoomed.
  const scale = chart.offsetWidth / origin.width
  const boxes = new Map<Node, Rect>()
  for (const part of chart.querySelectorAll(PARTS)) {
    const { x, y, width, height } = part.getBoundingClientRect()
    boxes.set(part, {
      x: (x - origin.x) * scale - BLEED,
      y: (y - origin.y) * scale - BLEED,
      width: width * scale + 2 * BLEED,
      height: height * scale + 2 * BLEED,
    })
  }
  return boxes
}

/** Only the rows of the grid follow each other; all other parts have a place of their own. */
function gapOf(height: number): HTMLElement {
  const gap = document.createElement('div')
  gap.style.height = px(height)
  return gap
}

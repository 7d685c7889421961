/* Pictures of one cell with a line on some of its edges, as data URLs; empty where the page can't draw. */

type Corner = readonly [x: 0 | 1, y: 0 | 1]

const cellImage =
  (...corners: readonly Corner[]) =>
  (width: number, height: number, color: string): string => {
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    // Kept off the graphics card, from which reading it back would take longer than drawing it.
    const context = canvas.getContext('2d', { willReadFrequently: true })
    if (!context) return ''
    // A line on the edge then fills the last column or row of pixels.
    context.translate(-0.5, -0.5)
    context.strokeStyle = color
    for (const [x, y] of corners) context.lineTo(x * width, y * height)
    context.stroke()
    return canvas.toDataURL()
  }

/** The right and the bottom edge. */
export const toTopLeftGridCellURL = cellImage([1, 0], [1, 1], [0, 1])

/** For the last row: the right edge. */
export const toBottomGridCellURL = cellImage([1, 0], [1, 1])

/** For the last column: the bottom edge. */
export const toRightGridCellURL = cellImage([1, 1], [0, 1])

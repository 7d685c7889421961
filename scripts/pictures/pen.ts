// The hand in which all pictures of the app are drawn: one palette, one pen, corners as round as the pen is wide.

export const palette = {
  red: '#e5484d',
  orange: '#f2762e',
  yellow: '#f9b62b',
  green: '#3fa95c',
  darkGreen: '#1f7a54',
  blue: '#3b8eed',
  darkBlue: '#3350bd',
  purple: '#9a5cf0',
  darkPurple: '#5f35a8',
  pink: '#f27fa8',
  brown: '#9a6441',
  gray: '#98a0ae',
  darkGray: '#565e6e',
  ink: '#2c3140',
  white: '#ffffff',
  paper: '#f3f5f9',
  // The same colors, thinned.
  rose: '#fbd0d0',
  peach: '#fbd5ba',
  cream: '#fde7b3',
  mint: '#c4e8cd',
  sky: '#c7e0fb',
  lilac: '#e0d0fb',
  mist: '#dde2ea',
} as const
export type Color = keyof typeof palette

export const penWidth = 2

/** A shape filled, stroked, or both. */
export interface Mark {
  readonly path: string
  readonly fill?: Color
  readonly stroke?: Color
  readonly width?: number
  readonly transform?: string
}

/** A filled shape. The pen runs around it too, so that its corners are round: it reaches half a pen further out. */
export const solid = (color: Color, path: string, width = penWidth): Mark => ({
  path,
  fill: color,
  stroke: color,
  width,
})

/** A filled shape with sharp corners, for what ends inside another shape. */
export const flat = (color: Color, path: string): Mark => ({ path, fill: color })

export const line = (color: Color, path: string, width = penWidth): Mark => ({ path, stroke: color, width })

export const circlePath = (x: number, y: number, radius: number, height = radius) =>
  `M${tidy(x - radius)} ${tidy(y)}a${tidy(radius)} ${tidy(height)} 0 1 0 ${tidy(2 * radius)} 0` +
  `a${tidy(radius)} ${tidy(height)} 0 1 0 ${tidy(-2 * radius)} 0z`

export const disc = (color: Color, x: number, y: number, radius: number, height = radius): Mark =>
  flat(color, circlePath(x, y, radius, height))

export const box = (color: Color, x: number, y: number, width: number, height: number, corner = 1): Mark => {
  const inner = { width: width - 2 * corner, height: height - 2 * corner }
  const arc = (dx: number, dy: number) => `a${corner} ${corner} 0 0 1 ${dx} ${dy}`
  return flat(
    color,
    `M${tidy(x + corner)} ${tidy(y)}h${tidy(inner.width)}${arc(corner, corner)}v${tidy(inner.height)}` +
      `${arc(-corner, corner)}h${tidy(-inner.width)}${arc(-corner, -corner)}v${tidy(-inner.height)}${arc(corner, -corner)}z`,
  )
}

export type Drawing = readonly Mark[]

export const transformed = (transform: string, drawing: Drawing): Drawing =>
  drawing.map(mark => ({ ...mark, transform: mark.transform ? `${transform} ${mark.transform}` : transform }))

export const placed = (x: number, y: number, scale: number, drawing: Drawing): Drawing =>
  transformed(`translate(${tidy(x)} ${tidy(y)}) scale(${tidy(scale)})`, drawing)

/** As it would look in a mirror that stands upright at x. */
export const mirrored = (x: number, drawing: Drawing): Drawing =>
  transformed(`matrix(-1 0 0 1 ${tidy(2 * x)} 0)`, drawing)

export const tidy = (value: number) => Math.round(value * 100) / 100

/** The drawing as cut out of white paper, its edge a little shaded. */
export function cutOut(drawing: Drawing): Drawing {
  const edge = (color: Color, margin: number) =>
    drawing.map(
      (mark): Mark => ({
        ...mark,
        fill: mark.fill && color,
        stroke: color,
        width: (mark.stroke ? (mark.width ?? penWidth) : 0) + 2 * margin,
      }),
    )
  return [...edge('mist', 2.9), ...edge('white', 2.4), ...drawing]
}

/** The picture shows each unit of the drawing's grid as so many pixels. */
export function svgOf(width: number, height: number, drawing: Drawing, pixels = 1): string {
  const marks = drawing.map(({ path, fill, stroke, width: strokeWidth, transform }) =>
    [
      '<path',
      fill && ` fill="${palette[fill]}"`,
      stroke && ` stroke="${palette[stroke]}"`,
      stroke && strokeWidth !== penWidth && ` stroke-width="${strokeWidth}"`,
      transform && ` transform="${transform}"`,
      ` d="${path}"/>`,
    ]
      .filter(Boolean)
      .join(''),
  )
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width * pixels}" height="${height * pixels}" viewBox="0 0 ${width} ${height}"`,
    ` fill="none" stroke-width="${penWidth}" stroke-linecap="round" stroke-linejoin="round">`,
    ...marks,
    '</svg>\n',
  ].join('')
}

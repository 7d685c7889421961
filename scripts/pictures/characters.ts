/*
 * Turns text into SVG path data made of pen strokes, so that pictures need no font. textPath looks
 * up the glyphs, works out the gap and the total width, and then walks from left to right, while
 * placedPath scales and moves each glyph to its place. The result is one path string for the whole
 * text.
 */
import { circlePath, tidy } from './pen'

/** Digits and capitals as lines of a pen, in boxes 7 high. */
const characters: Readonly<Record<string, readonly [width: number, path: string]>> = {
  0: [4, 'M2 0C.7 0 0 1.2 0 3.5S.7 7 2 7 4 5.8 4 3.5 3.3 0 2 0z'],
  1: [1.8, 'M0 1.4L1.8 0V7'],
  2: [4, 'M.1 1.7A1.95 1.95 0 0 1 4 1.9C4 3.6 0 5 0 7H4'],
  3: [3.9, 'M.1 0H3.6L1.6 2.6A2.2 2.2 0 1 1 0 6.2'],
  4: [4.4, 'M3.2 7V0L0 4.8H4.4'],
  5: [3.9, 'M3.6 0H.7L.3 3.1A2.15 2.15 0 1 1 0 6.1'],
  6: [4.2, `M3.1 0L.5 3.6${circlePath(2.1, 4.9, 2.1)}`],
  7: [3.8, 'M0 0H3.8L1.3 7'],
  8: [4.2, `${circlePath(2.1, 1.7, 1.7)}${circlePath(2.1, 5.1, 1.9)}`],
  9: [4.2, `M1.1 7L3.7 3.4${circlePath(2.1, 2.1, 2.1)}`],
  A: [4, 'M0 7L2 0 4 7M.8 4.7H3.2'],
  B: [3.7, 'M0 0V7H1.9A1.8 1.8 0 0 0 1.9 3.4H0M1.9 3.4A1.7 1.7 0 0 0 1.7 0H0'],
  C: [3.8, 'M3.8 1.2C3.3.4 2.8 0 2 0 .7 0 0 1.3 0 3.5S.7 7 2 7C2.8 7 3.3 6.6 3.8 5.8'],
  D: [3.9, 'M0 0V7H1.2C3 7 3.9 5.8 3.9 3.5S3 0 1.2 0z'],
  E: [3.2, 'M3.2 0H0V7H3.2M0 3.4H2.8'],
  F: [3.2, 'M3.2 0H0V7M0 3.6H2.8'],
  G: [4, 'M3.8 1.2C3.3.4 2.8 0 2 0 .7 0 0 1.3 0 3.5S.7 7 2 7 4 6 4 3.9H2.4'],
  H: [3.8, 'M0 0V7M3.8 0V7M0 3.5H3.8'],
  I: [0, 'M0 0V7'],
  J: [2.8, 'M2.8 0V5C2.8 7.4.4 7.5 0 6'],
  K: [3.6, 'M0 0V7M3.6 0L0 4M1.4 2.6L3.6 7'],
  L: [3, 'M0 0V7H3'],
  M: [4.4, 'M0 7V0L2.2 4.2 4.4 0V7'],
  N: [3.8, 'M0 7V0L3.8 7V0'],
  O: [4.2, 'M2.1 0C.8 0 0 1.3 0 3.5S.8 7 2.1 7 4.2 5.7 4.2 3.5 3.4 0 2.1 0z'],
  P: [3.6, 'M0 7V0H1.7A1.95 1.95 0 0 1 1.7 4H0'],
  R: [3.7, 'M0 7V0H1.7A1.95 1.95 0 0 1 1.7 3.9H0M1.7 3.9L3.7 7'],
  S: [3.7, 'M3.6 1.1C3.1.4 2.6 0 1.8 0 .8 0 .1.7.1 1.7c0 2.2 3.6 1.3 3.6 3.6C3.7 6.3 3 7 1.9 7 1.1 7 .5 6.6 0 5.8'],
  T: [3.8, 'M0 0H3.8M1.9 0V7'],
  U: [3.8, 'M0 0V4.8C0 7.7 3.8 7.7 3.8 4.8V0'],
  V: [3.8, 'M0 0L1.9 7 3.8 0'],
  W: [5.2, 'M0 0L1.3 7 2.6 1.8 3.9 7 5.2 0'],
  ' ': [1.5, ''],
  Y: [3.8, 'M0 0L1.9 3.6 3.8 0M1.9 3.6V7'],
}

/** The lines of a text around its middle. The gap is measured between the pen's middles; it gives way in a wide text. */
export function textPath(
  text: string,
  x: number,
  y: number,
  height: number,
  widestGap: number,
  widest = Number.POSITIVE_INFINITY,
): string {
  // Glyphs are drawn 7 high, so a height of 6.5 scales them by about 0.93.
  const scale = height / 7
  const glyphs = [...text].map(character => {
    const glyph = characters[character]
    // There are no small letters and no Q, X or Z. A text with one of them fails here rather than
    // lose a character.
    if (!glyph) throw new Error(`The pen can't write ${character}`)
    return glyph
  })
  const glyphWidths = glyphs.reduce((sum, [glyphWidth]) => sum + glyphWidth * scale, 0)
  // With "10" at height 7 the glyphs take 1.8 + 4 = 5.8. If widest is 8 and widestGap 3, the gap
  // shrinks to 2.2 and the text is exactly 8 wide. The glyphs themselves don't shrink: if they
  // alone exceed widest, the gap turns negative. Math.max avoids a division by zero for a single
  // character.
  const gap = Math.min(widestGap, (widest - glyphWidths) / Math.max(1, glyphs.length - 1))
  const width = glyphWidths + gap * (glyphs.length - 1)
  // Moves on with each glyph, so the map below has to run in the order of the text.
  let left = x - width / 2
  return glyphs
    .map(([glyphWidth, path]) => {
      const placed = placedPath(path, left, y - height / 2, scale)
      left += glyphWidth * scale + gap
      return placed
    })
    .join('')
}

/** Numbers of lower-case commands only change their size. */
function placedPath(path: string, left: number, top: number, scale: number): string {
  return path.replace(/([a-z])([^a-z]*)/gi, (_, command: string, written: string) => {
    // Path data may leave out separators: "3.3.4" is read as 3.3 and .4.
    const values = (written.match(/-?(?:\d+\.?\d*|\.\d+)/g) ?? []).map(Number)
    const isAbsolute = command === command.toUpperCase()
    const moved = values.map((value, index) => {
      // An arc takes seven numbers: two radii that are scaled but not moved (0), the rotation and
      // two flags that stay as they are (null), then x (1) and y (2). Other commands alternate x
      // and y.
      const place = command.toUpperCase() === 'A' ? [0, 0, null, null, null, 1, 2][index % 7] : (index % 2) + 1
      if (place === null) return value
      // V has a single number, which the alternation would take for an x, so it is named here.
      const isDown = command === 'V' || place === 2
      // With left 10, top 3 and scale 0.5, "L2 0" becomes "L11 3", while "l2 0" becomes "l1 0".
      return tidy(value * scale + (isAbsolute && place !== 0 ? (isDown ? top : left) : 0))
    })
    return command + moved.join(' ')
  })
}

/*
 * Composes the SVG texts of buttons, placeholders and watermarks once, when the module loads.
 * Small functions return lists of shapes, which are joined into one drawing and passed to svgOf
 * with the size of the picture. Shapes that come later in a list lie over the earlier ones, so
 * their order matters.
 */
import { textPath } from './characters'
import { box, type Color, circlePath, type Drawing, disc, line, solid, svgOf, transformed } from './pen'

// Buttons and placeholders that the pages put on a map.

const frame: Drawing = [box('paper', 0, 0, 100, 100, 8)]
/**
 * A picture frame with a sun and hills, placed for a box of 100 by 100: it spans 28 to 72 across
 * and 32 to 68 down. The color tells the states apart, as the loading placeholder has it paler
 * than the others.
 */
const landscape = (color: Color): Drawing => [
  line(color, 'M33 32h34a5 5 0 0 1 5 5v26a5 5 0 0 1-5 5H33a5 5 0 0 1-5-5V37a5 5 0 0 1 5-5z', 3),
  disc(color, 39, 42, 3.5),
  line(color, 'M30 63l11-11 8 7 10-12 11 12', 3),
]

/** Round buttons stand out from any map: white, with a pale rim. */
const roundButton = (size: number, sign: string, width: number): Drawing => [
  disc('mist', size / 2, size / 2, size / 2),
  disc('white', size / 2, size / 2, size / 2 - 1),
  line('darkGray', sign, width),
]

/**
 * Three tiles 36 wide with 8 between them: they run from 38 to 162, which leaves 38 on either side
 * of the 200. The index picks the sign of each tile: flag, check mark, star. There must be as many
 * signs as positions, since a fourth position would find undefined, and spreading that throws.
 */
const emptyLegend: Drawing = [
  ...[38, 82, 126].flatMap((x, index) => [
    box('paper', x, 7, 36, 36, 8),
    line('mist', `M${x + 8} 7h20a8 8 0 0 1 8 8v20a8 8 0 0 1-8 8H${x + 8}a8 8 0 0 1-8-8V15a8 8 0 0 1 8-8z`, 1.5),
    ...[
      [line('gray', `M${x + 13} 16v19`, 2.5), solid('gray', `M${x + 14} 17c4-2 6 2 11 0v8c-5 2-7-2-11 0z`, 1.5)],
      [disc('gray', x + 18, 25, 10), line('white', `M${x + 13.5} 25.5l3 3 6-6.5`, 2.5)],
      [solid('gray', `M${x + 18} 15.5l2.9 6.1 6.6.8-4.9 4.6 1.3 6.5-5.9-3.2-5.9 3.2 1.3-6.5-4.9-4.6 6.6-.8z`)],
    ][index]!,
  ]),
]

/**
 * Wide strokes and discs in the color of the paper come before the sign that they set off. Under
 * the red stroke of 3 lies one of 9, which keeps 3 clear on each side between the stroke and the
 * landscape.
 */
export const addons: Readonly<Record<string, string>> = {
  image_error_placeholder: svgOf(100, 100, [
    ...frame,
    ...landscape('gray'),
    line('paper', 'M24 76l52-52', 9),
    line('red', 'M27 73l46-46', 3),
  ]),
  image_untrusted_placeholder: svgOf(100, 100, [
    ...frame,
    ...landscape('gray'),
    disc('paper', 70, 66, 16),
    solid('orange', 'M70 55l10 3.5v7c0 6-4 9.5-10 12-6-2.5-10-6-10-12v-7z'),
    line('white', 'M70 61v6', 2.5),
    disc('white', 70, 72, 1.6),
  ]),
  image_loading_placeholder: svgOf(100, 100, [...frame, ...landscape('mist')]),
  legend_empty_state: svgOf(200, 50, emptyLegend),
  web_video_play_start_button: svgOf(64, 64, [
    disc('ink', 32, 32, 30),
    line('white', circlePath(32, 32, 29), 2.5),
    solid('white', 'M26.5 21.5l17 10.5-17 10.5z', 4),
  ]),
  add_action_button: svgOf(32, 32, roundButton(32, 'M16 10v12M10 16h12', 2)),
  boundary_add_title_button: svgOf(32, 32, roundButton(32, 'M11 10.5h10M16 10.5v11.5', 2)),
  grid_action_button: svgOf(32, 32, roundButton(32, 'M10.5 10.5h11v11h-11zM16 10.5v11M10.5 16h11', 1.75)),
  zone_folded_button: svgOf(20, 20, roundButton(20, 'M6 8.3l4 4 4-4', 1.75)),
  zone_unfolded_button: svgOf(20, 20, roundButton(20, 'M6 11.7l4-4 4 4', 1.75)),
}

/** A small map and the words beside it. */
const watermark = (color: Color): Drawing => [
  line(color, 'M6 6h3M13.5 2.2H11a2 2 0 0 0-2 2v3.6a2 2 0 0 0 2 2h2.5', 1.1),
  disc(color, 4, 6, 2.5),
  disc(color, 14.5, 2.2, 1.4),
  disc(color, 14.5, 9.8, 1.4),
  line(color, textPath('MADE WITH KORVA', 75.5, 6, 6.5, 4.1), 1.1),
]

/**
 * Factors on a drawing of 134 by 12, so medium is 201 by 18 and large 268 by 24.
 */
const watermarkSizes = { small: 1, medium: 1.5, large: 2 }

/**
 * Two themes by three sizes give six entries, with keys such as "print-watermark-light-medium".
 */
export const watermarks: Readonly<Record<string, string>> = Object.fromEntries(
  (['light', 'dark'] as const).flatMap(theme =>
    Object.entries(watermarkSizes).map(([size, scale]) => {
      // The drawing and the size given to svgOf must grow by the same factor, or the watermark
      // would be cut off or leave a margin.
      const drawing = transformed(`scale(${scale})`, watermark(theme === 'light' ? 'mist' : 'gray'))
      return [`print-watermark-${theme}-${size}`, svgOf(134 * scale, 12 * scale, drawing)]
    }),
  ),
)

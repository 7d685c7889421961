/*
 * Builds a table of small SVG drawings, keyed by picture name, on a grid of about 24 by 24 units
 * with its centre at (12, 12). Each drawing is a list of shapes from back to front, so a later
 * shape covers an earlier one, and reordering the list changes the picture. Four tables are filled
 * from shared helpers, outlines and ready-made drawings, then merged into the one exported object.
 * All of it runs once, when the module loads, so a helper or shared drawing has to be defined
 * above the first table that uses it.
 */
import { textPath } from './characters'
import { badge, starPath } from './markerSets'
import { box, type Color, circlePath, type Drawing, disc, flat, line, mirrored, solid, transformed } from './pen'
import { heartPath } from './smileys'

/**
 * Annotating the tables with this type checks each value as a Drawing but widens the keys to
 * string, so the compiler does not notice a misspelt picture name. Readonly holds for assignments
 * to the table's entries in typed code; it freezes nothing at run time.
 */
type Pictures = Readonly<Record<string, Drawing>>

// Signs are white and stand on a badge.

const dot = (x: number, y: number, radius = 1.5) => disc('white', x, y, radius)
/**
 * An open stroke, not a filled shape, so the width alone sets how heavy the mark looks.
 * 'symbol-no-entry' and 'symbol-minus' use the same path, M7 12h10, and differ only in badge color
 * and in width, 4 against 2.5.
 */
const sign = (path: string, width = 2.25) => line('white', path, width)

/**
 * Puts hand and cuff into one Drawing, which callers must spread into badge because badge takes
 * its shapes one by one. In signOfThumb the cuff runs from x 5.7 to 8.3 and the hand's path begins
 * at 10.3, and the badge color in that gap is what separates the two white shapes.
 */
const thumb = (hand: Drawing[number], cuff: Drawing[number]): Drawing => [hand, cuff]
const signOfThumb = thumb(
  solid('white', 'M10.3 11.2l2.6-4.6c1.3 0 2 .9 1.8 2l-.4 2.1h2.6c.8 0 1.3.7 1.1 1.4l-1.1 4c-.2.6-.7 1-1.3 1h-5.3z', 1),
  box('white', 5.7, 10.7, 2.6, 7, 0.8),
)
/**
 * A half turn about the centre takes (x, y) to (24 - x, 24 - y), so it swaps left and right as
 * well as top and bottom. 'symbol-dislike' accepts that, and its cuff ends up on the right.
 * c_symbol_dislike mirrors the drawing first, which cancels the sideways swap: its cuff keeps x
 * 1.5 to 7.5 while y 10.5 to 21.5 becomes 2.5 to 13.5.
 */
const upsideDown = (drawing: Drawing) => transformed('rotate(180 12 12)', drawing)
/**
 * The plane points straight up, nose at (12, 2.5), wing tips at x 3 and 21, symmetrical about x =
 * 12. Both pictures that use it turn it 45 degrees clockwise about the centre, which brings the
 * nose to about (18.7, 5.3) at full size. An edit must keep the outline upright and centred, or
 * both pictures tilt wrongly.
 */
const planePath =
  'M12 2.5c1 0 1.6 1.2 1.6 2.6v4.2l7.4 4.7v2l-7.4-2.2v4.2l2.1 1.7v1.6L12 20.3l-3.7 1v-1.6l2.1-1.7v-4.2L3 16v-2l7.4-4.7V5.1c0-1.4.6-2.6 1.6-2.6z'
/**
 * Drawn at full size, from about 3 to 21 both ways, for c_symbol_telephone. The badge version
 * passes it through small, which at 0.6 brings it to about 6.8 to 17.3, in line with the other
 * signs.
 */
const handsetPath =
  'M7.2 3.2C4.6 4 3 6 3.3 9c.8 6.4 5.3 10.9 11.7 11.7 3 .3 5-1.3 5.8-3.9l-5-3.3-2.3 2.1c-2.3-1.1-4-2.8-5.1-5.1l2.1-2.3z'
/**
 * SVG applies a transform list from right to left: the centre moves to the origin, the drawing is
 * scaled, and the centre moves back. So x becomes 12 + (x - 12) * scale, and at 0.6 a point at 3
 * lands on 6.6 while 12 stays put. With scale alone, the centre would slide to 7.2, towards the
 * top left corner. Stroke widths shrink by the same factor.
 */
const small = (drawing: Drawing, scale = 0.6) =>
  transformed(`translate(12 12) scale(${scale}) translate(-12 -12)`, drawing)

/**
 * Details inside a white shape, such as the dots of 'symbol-comment' or the keyhole of
 * 'symbol-unlock', look like holes but are painted on top in the badge's color. Whoever changes a
 * badge color must change these details with it. 'symbol-attention' is the exception here: it is a
 * plain list with its own yellow triangle and no badge. 'symbol-exclam' and 'symbol-exclamation'
 * are separate pictures, with two marks on red and one on orange.
 */
const badges: Pictures = {
  'symbol-right': badge('green', sign('M7 12.4l3.5 3.5 6.6-7.4', 2.5)),
  'symbol-wrong': badge('red', sign('M8.2 8.2l7.6 7.6M15.8 8.2l-7.6 7.6', 2.5)),
  'symbol-question': badge('purple', sign('M8.9 9.3a3.2 3.2 0 1 1 4.9 2.7c-1.2.8-1.8 1.3-1.8 2.4'), dot(12, 17.7)),
  'symbol-exclamation': badge('orange', sign('M12 6.3v6.9', 2.5), dot(12, 17, 1.6)),
  'symbol-exclam': badge('red', sign('M9 6.3v6.9M15 6.3v6.9', 2.5), dot(9, 17, 1.6), dot(15, 17, 1.6)),
  'symbol-info': badge('blue', dot(12, 7, 1.6), sign('M12 11v6.7', 2.5)),
  'symbol-attention': [
    solid('yellow', 'M12 3.5L21.5 20.5h-19z', 3),
    line('ink', 'M12 9.5v5', 2.25),
    disc('ink', 12, 18, 1.4),
  ],
  'symbol-notice': badge(
    'orange',
    solid('white', 'M12 6.7a4 4 0 0 1 4 4c0 2.5.7 3.6 1.4 4.5H6.6c.7-.9 1.4-2 1.4-4.5a4 4 0 0 1 4-4z', 1.5),
    sign('M12 5.5v1M11 18.4h2', 2),
  ),
  'symbol-no-entry': badge('red', sign('M7 12h10', 4)),
  'symbol-pause': badge('darkGray', sign('M9.3 8v8M14.7 8v8', 2.75)),
  'symbol-plus': badge('darkBlue', sign('M12 7v10M7 12h10', 2.5)),
  'symbol-minus': badge('darkBlue', sign('M7 12h10', 2.5)),
  'symbol-divide': badge('darkBlue', sign('M6.8 12h10.4', 2.5), dot(12, 7.5, 1.7), dot(12, 16.5, 1.7)),
  'symbol-equality': badge('darkBlue', sign('M7 9.5h10M7 14.5h10', 2.5)),
  'symbol-not-equality': badge('darkBlue', sign('M7 9.5h10M7 14.5h10M14.5 6.2l-5 11.6')),
  'symbol-about': badge(
    'darkBlue',
    sign('M6.8 10.3c1.8-2.4 3.4-2 5.2-.9s3.4 1.4 5.2-.9M6.8 15.5c1.8-2.4 3.4-2 5.2-.9s3.4 1.4 5.2-.9'),
  ),
  'symbol-like': badge('blue', ...signOfThumb),
  'symbol-dislike': badge('darkGray', ...upsideDown(signOfThumb)),
  'symbol-heart': badge('pink', flat('white', heartPath(12, 12.3, 6.2))),
  'symbol-idea': badge(
    'darkPurple',
    solid('yellow', 'M12 6a4.2 4.2 0 0 1 2.4 7.7c-.5.4-.7.8-.7 1.3h-3.4c0-.5-.2-.9-.7-1.3A4.2 4.2 0 0 1 12 6z', 1),
    sign('M10.7 18h2.6', 1.75),
  ),
  'symbol-lightning': badge('purple', solid('white', 'M13.5 5.5L7.8 13h3.7l-1 5.5 5.7-7.5h-3.7z', 1)),
  'symbol-diamond': badge(
    'blue',
    solid('white', 'M8.3 7.5h7.4l2.3 3.3-6 6.7-6-6.7z', 1.5),
    line('blue', 'M6.5 11h11M9.8 11l2.2 5.5 2.2-5.5', 1),
  ),
  'symbol-100': badge('red', sign(textPath('100', 12, 12, 7.5, 2.9), 1.9)),
  'symbol-comment': badge(
    'green',
    solid('white', 'M7 8h10v7h-5.5l-2.5 2.5v-2.5h-2z', 2),
    disc('green', 8.9, 11.5, 1),
    disc('green', 12, 11.5, 1),
    disc('green', 15.1, 11.5, 1),
  ),
  'symbol-share': badge(
    'blue',
    sign('M15.5 7.8L8.3 12l7.2 4.2', 1.75),
    dot(8.2, 12, 2.3),
    dot(15.6, 7.6, 2.3),
    dot(15.6, 16.4, 2.3),
  ),
  symbol_forward: badge('green', sign('M6.8 16.5c.2-4 3-6.3 9.2-6.3M13 6.7l3.7 3.5-3.7 3.5')),
  'symbol-rss': badge(
    'orange',
    dot(8.3, 15.9, 1.9),
    sign('M7.5 11.3a5.4 5.4 0 0 1 5.4 5.4M7.5 7.2a9.5 9.5 0 0 1 9.5 9.5'),
  ),
  'symbol-code': badge('ink', sign('M8.7 8.3L5.3 12l3.4 3.7M15.3 8.3l3.4 3.7-3.4 3.7M13 7l-2 10', 2)),
  'symbol-image': badge(
    'green',
    box('white', 5.5, 6.5, 13, 11, 2),
    disc('yellow', 9.3, 10, 1.5),
    flat('green', 'M7 16l3-3 1.8 1.7 3-3.7 2.7 3.3V16z'),
  ),
  'symbol-pin': badge('red', solid('white', 'M9.8 6.5h4.4l-.3 4 2.1 2.5H8l2.1-2.5z', 1.5), sign('M12 13.5v5', 1.75)),
  'symbol-unlock': badge(
    'green',
    box('white', 7, 11.3, 10, 7, 1.5),
    sign('M9.3 11.5V8.8a2.7 2.7 0 0 1 5.2-1', 2),
    disc('green', 12, 14.8, 1.3),
  ),
  'symbol-pen': badge(
    'orange',
    solid('white', 'M7 17l.7-3.5 6.8-6.8 2.8 2.8-6.8 6.8z', 1.25),
    line('orange', 'M13 8.2l2.8 2.8', 1.25),
  ),
  'symbol-telephone': badge('green', ...small([solid('white', handsetPath)])),
  'symbol-hourglass': badge(
    'brown',
    solid(
      'white',
      'M8.8 6.5h6.4c0 3-1.7 4-2.7 5.5 1 1.5 2.7 2.5 2.7 5.5H8.8c0-3 1.7-4 2.7-5.5-1-1.5-2.7-2.5-2.7-5.5z',
      1,
    ),
    sign('M7.7 6.3h8.6M7.7 17.7h8.6', 1.75),
  ),
  'symbol-music': badge('pink', sign('M10 15.7V8l6.3-1.5v7.7', 2), dot(8.2, 15.8, 2.1), dot(14.5, 14.2, 2.1)),
  'symbol-entertainment': badge(
    'purple',
    solid(
      'white',
      'M8.5 9h7c2 0 2.8 1.5 3.2 4.5.3 2.6-1.7 3.2-2.8 1.8l-1.2-1.5H9.3l-1.2 1.5c-1.1 1.4-3.1.8-2.8-1.8.4-3 1.2-4.5 3.2-4.5z',
      1,
    ),
    line('purple', 'M9.3 10.2v2.6M8 11.5h2.6', 1.25),
    disc('purple', 14.7, 11.5, 1),
  ),
  'symbol-run': badge(
    'orange',
    dot(14.6, 6.4, 1.8),
    sign('M12.6 9.7l-1.8 3.6 2.8 1.6-.4 3.6M10.6 13.6l-1.4 2.2H6.3M7.8 11.3l2.3-2 2.9.2 1.7 2.3h2.3', 2),
  ),
  'symbol-airplane': badge('blue', ...transformed('rotate(45 12 12)', small([solid('white', planePath, 1)], 0.72))),
}

// Things and strokes stand alone, in colors of their own.

const bold = 4
/**
 * A single shape, not yet a Drawing, with a larger outline of its own than the white one in
 * signOfThumb, so a change to one does not reach the other. The parameter of the same name in
 * thumb has nothing to do with it.
 */
const hand = solid(
  'yellow',
  'M9.5 11.5l3.8-7.8c2.2 0 3.3 1.5 3 3.4l-.6 3.4h3.8c1.3 0 2 1.1 1.7 2.2l-1.7 6.3c-.3 1-1.1 1.5-2 1.5h-8z',
)
/**
 * The cuff ends at x 7.5 and the hand begins at 9.5. c_symbol_like uses this drawing as it is and
 * c_symbol_dislike turns it over, so an edit here shows in both.
 */
const thumbUp: Drawing = [hand, box('blue', 1.5, 10.5, 6, 11, 1.5)]
/**
 * The order is glass, sand, caps: the sand would vanish under the glass if it came first. The
 * glass narrows to x 11 to 13 at y 12, and the upper sand ends in a point at (12, 12), inside that
 * waist. The badge 'symbol-hourglass' has its own path and does not follow changes here.
 */
const hourglass: Drawing = [
  solid('sky', 'M6.5 4h11c0 4.5-3.5 6-4.5 8 1 2 4.5 3.5 4.5 8h-11c0-4.5 3.5-6 4.5-8-1-2-4.5-3.5-4.5-8z', 1.5),
  flat('yellow', 'M8 7.5h8c-.8 1.7-3 2.8-4 4.5-1-1.7-3.2-2.8-4-4.5zM7 19.5c.4-2.5 3-4 5-4s4.6 1.5 5 4z'),
  line('brown', 'M5 3h14M5 21h14', 2.5),
]

/**
 * With no badge around them, these drawings use nearly the whole grid. The keys are spelled in two
 * ways, 'c_simbol-' and 'c_symbol_', and a lookup needs the exact spelling. Some pictures depend
 * on sums that must stay in step: in the bar chart, y plus height is 22 for each bar (12 + 10, 7 +
 * 15, 2 + 20), which gives a common baseline. In the pie chart, the yellow quarter shares the blue
 * disc's centre and radius, while the red one is moved out by 1.8 and has radius 9.2.
 */
const things: Pictures = {
  'c_simbol-right': [line('green', 'M4 13l5.5 5.5L20 6.5', bold)],
  'c_simbol-wrong': [line('red', 'M5 5l14 14M19 5L5 19', bold)],
  'c_simbol-question': [
    line('purple', 'M7 7.8a5 5 0 1 1 7.7 4.2c-1.9 1.2-2.7 2-2.7 3.5', bold),
    disc('purple', 12, 21, 2.2),
  ],
  'c_simbol-exclam': [line('orange', 'M12 4v10', bold), disc('orange', 12, 20.5, 2.3)],
  'c_simbol-info': [disc('blue', 12, 4, 2.4), line('blue', 'M12 10.5v9.5', bold)],
  'c_simbol-plus': [line('darkBlue', 'M12 4v16M4 12h16', bold)],
  'c_simbol-minus': [line('darkBlue', 'M4 12h16', bold)],
  'c_simbol-pause': [line('darkGray', 'M7.5 4.5v15M16.5 4.5v15', bold)],
  c_symbol_quote: [
    disc('purple', 6.5, 9.5, 4),
    disc('purple', 17, 9.5, 4),
    line('purple', 'M9.3 9.5c.3 4.5-1.3 7.5-4.3 9M19.8 9.5c.3 4.5-1.3 7.5-4.3 9', 2.5),
  ],
  c_symbol_apostrophe: [disc('purple', 11, 8.5, 5), line('purple', 'M14.5 9c.3 5-1.5 8.5-5 10.5', 3)],
  c_symbol_heart: [flat('red', heartPath(12, 12.2, 10.5))],
  c_symbol_broken_heart: [
    flat('red', heartPath(12, 12.2, 10.5)),
    line('white', 'M12.5 5.5L9.8 10.2l4.4 2.7-2.7 4.6', 2),
  ],
  c_symbol_like: thumbUp,
  c_symbol_dislike: upsideDown(mirrored(12, thumbUp)),
  c_symbol_trophy: [
    line('orange', 'M7 5.5H3.5c0 4 1.5 6 4.5 6.5M17 5.5h3.5c0 4-1.5 6-4.5 6.5'),
    solid('yellow', 'M7 3.5h10V9c0 3.5-2 5.5-5 5.5S7 12.5 7 9z'),
    line('orange', 'M12 15.5v3', 2.5),
    solid('brown', 'M8.5 20.5c0-1.5 1-2 2-2h3c1 0 2 .5 2 2z'),
  ],
  c_symbol_medals: [
    solid('red', 'M7 2.5h4l2.5 7-4 1.5z', 1.5),
    solid('blue', 'M17 2.5h-4l-2.5 7 4 1.5z', 1.5),
    disc('yellow', 12, 15.7, 7),
    solid('white', starPath(12, 16, 3.4, 1.6), 1),
  ],
  c_symbol_contact: [
    line('darkGray', 'M3 7h3M3 12h3M3 17h3'),
    box('blue', 4.5, 1.5, 17, 21, 3),
    disc('white', 13, 9, 2.8),
    solid('white', 'M8.5 17c0-2.5 2-3.5 4.5-3.5s4.5 1 4.5 3.5z', 1),
  ],
  c_symbol_telephone: [solid('green', handsetPath)],
  c_symbol_pen: [
    solid('yellow', 'M6.2 13.7L15.7 4.2l4.1 4.1-9.5 9.5z', 1.5),
    solid('pink', 'M16.7 3.2l.8-.8c.6-.6 1.5-.6 2.1 0l2 2c.6.6.6 1.5 0 2.1l-.8.8z', 1),
    solid('cream', 'M5.5 14.5l4 4L3 21z', 1.5),
    flat('ink', 'M3.5 17.7l2.7 2.7-3.9 1.5z'),
  ],
  c_symbol_lock: [
    line('gray', 'M7.5 11V7.5a4.5 4.5 0 0 1 9 0V11', 2.75),
    box('yellow', 3.5, 10.5, 17, 12, 3),
    disc('ink', 12, 15.5, 1.8),
    line('ink', 'M12 16v2.5', 1.75),
  ],
  c_symbol_money: [
    box('green', 1, 5, 22, 14, 3),
    disc('mint', 12, 12, 4),
    disc('mint', 4.8, 12, 1.2),
    disc('mint', 19.2, 12, 1.2),
    line('darkGreen', 'M12 10v4', 2),
  ],
  c_symbol_shopping_cart: [
    solid('orange', 'M6 6.5h15l-2 7.5H7.5z'),
    line('darkGray', 'M1.5 3h2.7l3.3 14.5H18.5'),
    disc('darkGray', 9, 21, 1.9),
    disc('darkGray', 17.5, 21, 1.9),
  ],
  c_symbol_bar_chart: [
    box('blue', 2, 12, 5.5, 10, 1.5),
    box('green', 9.25, 7, 5.5, 15, 1.5),
    box('orange', 16.5, 2, 5.5, 20, 1.5),
  ],
  c_symbol_line_graph: [line('gray', 'M3 3v18h18.5'), line('red', 'M7 15.5l4-5 3.5 3L20.5 5.5', 2.5)],
  c_symbol_pie_chart: [
    disc('blue', 11.5, 12.5, 10),
    flat('yellow', 'M11.5 12.5h10a10 10 0 0 1-10 10z'),
    flat('red', 'M13.3 10.7V1.5a9.2 9.2 0 0 1 9.2 9.2z'),
  ],
  c_symbol_hourglass: hourglass,
  c_symbol_thermometer: [
    line('mist', 'M12 5v12', 7),
    disc('mist', 12, 17.5, 5.5),
    line('red', 'M12 8v9', 3),
    disc('red', 12, 17.5, 3.4),
    line('gray', 'M17.5 5.5h2.5M17.5 9.5h2.5', 1.75),
  ],
  c_symbol_drink: [
    solid('orange', 'M6.5 10h11l-1.5 11h-8z'),
    flat('cream', 'M5.5 9h13l-.4 3H5.9z'),
    line('red', 'M11.5 9l2-6.5h4'),
    disc('yellow', 18, 8.5, 3.5),
    line('cream', 'M18 6.5v4M16 8.5h4', 1),
  ],
  c_symbol_music: [
    line('purple', 'M8.5 18.5V5.5l12-2.5v12.5M8.5 9.5l12-2.5', 2.25),
    disc('purple', 5.6, 18.5, 3.6, 3),
    disc('purple', 17.6, 15.5, 3.6, 3),
  ],
  c_symbol_exercise: [
    line('gray', 'M6 12h12', 3),
    box('blue', 4.5, 4.5, 4, 15, 1.5),
    box('blue', 15.5, 4.5, 4, 15, 1.5),
    box('darkBlue', 1, 8, 3.5, 8, 1.5),
    box('darkBlue', 19.5, 8, 3.5, 8, 1.5),
  ],
  c_symbol_flight: transformed('rotate(45 12 12)', [solid('blue', planePath, 1.5)]),
}

/**
 * Four strokes for the fingers and a slanted one for the thumb run into a filled palm. They share
 * one color so that the joins do not show. The fingers stand 3.2 to 3.3 apart and are 3 wide, so
 * only a sliver of 0.2 to 0.3 keeps them apart; slightly wider strokes would merge them.
 */
const handIn = (color: Color): Drawing => [
  line(color, 'M8 12V5.5M11.3 11V3.5M14.6 11V4M17.8 12.5V7', 3),
  line(color, 'M4.3 12.2L8 16.5', 3.25),
  solid(color, 'M7.5 11.5h10.8V16c0 3-2 5-5.2 5-2.6 0-4-1-5.6-3.5z'),
]
/**
 * Serves alone as 'celebration-five' and, shrunk and turned, as the front hand of
 * 'celebration-clap'.
 */
const openHand = handIn('yellow')
/**
 * The back hand of 'celebration-clap'. It needs another color than openHand, since the two overlap
 * there and would otherwise melt into one shape.
 */
const otherHand = handIn('orange')
/**
 * Stands upright around x = 6.5, the axis on which 'celebration-cheers' tilts it by 14 degrees.
 * That brings the right corner of the rim to about (13, 7), just past the middle, so the glass and
 * its mirror image touch. The yellow fill is slightly wider than the bowl, 3.4 to 9.6 against 3.5
 * to 9.5, so that it covers the cream at the sides.
 */
const glass: Drawing = [
  solid('cream', 'M3.5 3.5h6l-.5 6.5a2.5 2.5 0 0 1-5 0z', 1.5),
  flat('yellow', 'M3.4 6.5h6.2l-.4 4a2.7 2.7 0 0 1-5.4 0z'),
  line('gray', 'M6.5 13v6.5M4 20h5', 1.75),
]

/**
 * In 'celebration-clap' each hand is scaled first, then turned, then moved. This scale works from
 * the corner (0, 0), unlike small, and takes the centre from 12 to 9.36, so the translation also
 * has to bring the hand back. The icing of 'celebration-birthday' has four scallops of 4.75,
 * together 19, exactly the width of the cake; a new width needs new scallops.
 */
const celebration: Pictures = {
  'celebration-birthday': [
    line('blue', 'M7.5 8.5v3M12 8.5v3M16.5 8.5v3', 2.25),
    flat(
      'orange',
      'M7.5 3c1.5 2 1.5 4 0 4s-1.5-2 0-4zM12 3c1.5 2 1.5 4 0 4s-1.5-2 0-4zM16.5 3c1.5 2 1.5 4 0 4s-1.5-2 0-4z',
    ),
    box('pink', 2.5, 11, 19, 11.5, 2.5),
    flat(
      'white',
      'M2.5 13.5c0-1.5 1-2.5 2.5-2.5h14c1.5 0 2.5 1 2.5 2.5v1.3c-1.6 2.2-3.2 2.2-4.750 0-1.6 2.2-3.2 2.2-4.750 0-1.6 2.2-3.2 2.2-4.750 0-1.6 2.2-3.2 2.2-4.750 0z',
    ),
  ],
  'celebration-cheers': [
    ...transformed('translate(1.5 2.5) rotate(14 6.5 12)', glass),
    ...mirrored(12, transformed('translate(1.5 2.5) rotate(14 6.5 12)', glass)),
    line('orange', 'M12 1.5v2M8.5 2l.7 1.5M15.5 2l-.7 1.5', 1.5),
  ],
  'celebration-ribbon': [
    solid('purple', 'M8.5 8.5l7 7L3 21z'),
    line('yellow', 'M6 13.5l4.5 4.5', 2),
    line('green', 'M13 8.5c2.5-1.5 1-4-.5-5.5', 2),
    line('blue', 'M15.5 11c1.5-2.5 4-1 5.5.5', 2),
    disc('red', 17.5, 6.5, 1.8),
    disc('orange', 21, 2.8, 1.4),
    disc('yellow', 8.5, 3.5, 1.4),
    disc('pink', 20.5, 16.5, 1.4),
  ],
  'celebration-clap': [
    ...transformed('translate(2.2 4.8) rotate(-30 12 12) scale(.78)', otherHand),
    ...transformed('translate(5.5 5) rotate(-8 12 12) scale(.78)', openHand),
    line('red', 'M4.5 5L3 2.8M8.5 3.5L8 1.2M2.7 8.5L1 7.5', 1.75),
  ],
  'celebration-five': openHand,
  'celebration-100': [
    line('red', textPath('100', 12, 8.5, 9.5, 3.5), 2.5),
    line('red', 'M3.5 19.2c5.5-1.5 11-2 17-1.7M8.5 22.5c3-.7 6-1 9-.8', 1.75),
  ],
  'celebration-king': [
    solid('yellow', 'M3 7.5l5 4 4-7.5 4 7.5 5-4-1.8 11H4.8z'),
    disc('red', 12, 14.5, 1.7),
    disc('blue', 7.5, 15, 1.2),
    disc('blue', 16.5, 15, 1.2),
    line('orange', 'M5 20.5h14', 2.5),
  ],
  'celebration-boom': [
    solid('red', starPath(12, 12, 10.8, 6.5, 9)),
    solid('yellow', starPath(12, 12, 6.4, 3.6, 9, 0.3), 1.5),
  ],
  'celebration-kiss': [
    solid(
      'red',
      'M2.5 11.5C6 10 7.5 6 9.7 6c1 0 1.5.8 2.3.8S13.3 6 14.3 6c2.2 0 3.7 4 7.2 5.5C19 16 15.5 18.5 12 18.5S5 16 2.5 11.5z',
    ),
    line('darkPurple', 'M4.5 11.6c2.5.6 5-.6 7.5-.2 2.5-.4 5 .8 7.5.2', 1.5),
  ],
}

/**
 * The body spans x 4 to 16 and y 5 to 13, with a tail down to (6, 16). The three dots of
 * 'other-chat' are centred on the body at (10, 9), so they must move with it.
 */
const bubble = 'M4 5h12v8H9l-3 3v-3H4z'

/**
 * Holds both kinds of picture, on badges and standing alone. The marks of 'other-yes', 'other-no',
 * 'other-question' and 'other-exclam' are copies of paths in badges, so a change there has to be
 * repeated here; 'other-exclam' matches 'symbol-exclamation', not 'symbol-exclam'. The dots of
 * 'other-calendar' need only map, one disc for each x, while the keys of 'other-fax' need flatMap,
 * because each x gives two discs and the list must stay flat.
 */
const others: Pictures = {
  'other-calendar': [
    box('white', 2, 3.5, 20, 19, 3),
    line('gray', 'M3 8v11.5a2 2 0 0 0 2 2h14a2 2 0 0 0 2-2V8'),
    flat('red', 'M2 10V6.5a3 3 0 0 1 3-3h14a3 3 0 0 1 3 3V10z'),
    line('darkGray', 'M7.5 2v4M16.5 2v4'),
    ...[7.5, 12, 16.5].map(x => disc('gray', x, 13.8, 1.4)),
    ...[7.5, 12].map(x => disc('gray', x, 18, 1.4)),
  ],
  'other-clock': [
    disc('white', 12, 12, 10),
    line('darkBlue', circlePath(12, 12, 10)),
    line('darkBlue', 'M12 6v6l4 2.5', 2.25),
  ],
  'other-email': [box('blue', 1, 4, 22, 16.5, 3), line('white', 'M4 7.5l8 6 8-6', 2)],
  'other-phone': [
    solid('red', 'M3 8.5c0-6 18-6 18 0v1.5h-4.5V8c-3-1-6-1-9 0v2H3z', 1.5),
    solid('red', 'M8.5 10.5h7l4 5v5h-15v-5z'),
    disc('white', 12, 15.5, 3.2),
  ],
  'other-phone2': [box('darkGray', 5, 1, 14, 22, 3), box('sky', 7, 4, 10, 14, 0.5), disc('white', 12, 20.5, 1.2)],
  'other-fax': [
    box('white', 7, 1.5, 10, 9, 1),
    line('gray', 'M9 4.5h6', 1.5),
    line('gray', 'M7 9V2.5h10V9', 1.5),
    box('darkGray', 1.5, 8.5, 21, 13, 3),
    box('sky', 4.5, 11.5, 6, 3, 0.5),
    ...[14, 17, 20].flatMap(x => [disc('white', x - 0.3, 13, 1), disc('white', x - 0.3, 16.7, 1)]),
    line('gray', 'M5 17.5h5', 1.5),
  ],
  'other-people': [
    disc('brown', 12, 6.5, 5),
    disc('cream', 12, 8, 4),
    solid('green', 'M3.5 21c0-4.5 3.5-7 8.5-7s8.5 2.5 8.5 7z'),
  ],
  'other-people2': [
    disc('gray', 17, 7.5, 3.8),
    solid('gray', 'M12 20c0-4 2-6.5 5-6.5s5 2.5 5 6.5z'),
    disc('blue', 8.5, 7, 4.5),
    solid('blue', 'M2 21c0-4.5 2.5-7 6.5-7s6.5 2.5 6.5 7z'),
  ],
  'other-businesscard': [
    box('sky', 1, 4, 22, 16, 3),
    disc('darkBlue', 7.5, 9.8, 2.4),
    solid('darkBlue', 'M4.5 16c0-2 1-2.5 3-2.5s3 .5 3 2.5z', 1.25),
    line('darkBlue', 'M14 9h5.5M14 12.5h5.5M14 16h3', 1.75),
  ],
  'other-social': [
    line('gray', 'M12 11.5V5M12 11.5l-7 7M12 11.5l7 7', 2),
    disc('orange', 12, 4.5, 3.3),
    disc('green', 4.8, 18.7, 3.3),
    disc('purple', 19.2, 18.7, 3.3),
    disc('blue', 12, 12.5, 3.8),
  ],
  'other-chat': [
    solid('green', 'M10.5 9h10v8h-1v3l-3-3h-6z'),
    solid('blue', bubble),
    ...[6.5, 10, 13.5].map(x => disc('white', x, 9, 1.2)),
  ],
  'other-note': [
    solid('yellow', 'M4 4h16v11l-5 5H4z'),
    flat('orange', 'M15 21v-4a2 2 0 0 1 2-2h4z'),
    line('brown', 'M7.5 8.5h9M7.5 12.5h5.5'),
  ],
  'other-lightbulb': [
    solid(
      'yellow',
      'M12 2.5a6.8 6.8 0 0 1 4 12.3c-.8.7-1.2 1.5-1.2 2.2H9.2c0-.7-.4-1.5-1.2-2.2a6.8 6.8 0 0 1 4-12.3z',
      1.5,
    ),
    line('white', 'M8.5 9a3.5 3.5 0 0 1 3-3.4', 1.75),
    line('gray', 'M9.7 19h4.6M10.7 22h2.6', 2),
  ],
  'other-coffee-cup': [
    line('brown', 'M17 11.5h2.5a2.5 2.5 0 0 1 0 5H17'),
    solid('brown', 'M4 10.5h13v5c0 3-2 5-4.5 5h-4c-2.5 0-4.5-2-4.5-5z'),
    line('gray', 'M8 6.5c-1.3-1.5 1.3-2.5 0-4M13 6.5c-1.3-1.5 1.3-2.5 0-4', 1.75),
  ],
  'other-bomb': [
    disc('ink', 10, 14.5, 8.5),
    solid('ink', 'M14 6.5l3.5 3.5-2 2-3.5-3.5z', 1.5),
    line('brown', 'M16.5 7.5c1-1.5 1.8-2.5 3.3-2.8', 1.75),
    solid('orange', starPath(20.7, 3.7, 2.4, 1.1, 5), 1),
    line('white', 'M5 13a5 5 0 0 1 3.5-3.5', 1.75),
  ],
  'other-lock': badge(
    'darkGray',
    box('white', 7, 11, 10, 7, 1.5),
    sign('M9.3 11.5V9a2.7 2.7 0 0 1 5.4 0v2.5', 2),
    disc('darkGray', 12, 14.5, 1.3),
  ),
  'other-unlock': [
    line('gray', 'M7.5 11V7.5a4.5 4.5 0 0 1 8.7-1.6', 2.75),
    box('green', 3.5, 10.5, 17, 12, 3),
    disc('white', 12, 15.5, 1.8),
    line('white', 'M12 16v2.5', 1.75),
  ],
  'other-yes': badge('darkGreen', sign('M7 12.4l3.5 3.5 6.6-7.4', 2.5)),
  'other-no': badge('darkGray', sign('M8.2 8.2l7.6 7.6M15.8 8.2l-7.6 7.6', 2.5)),
  'other-question': badge('darkBlue', sign('M8.9 9.3a3.2 3.2 0 1 1 4.9 2.7c-1.2.8-1.8 1.3-1.8 2.4'), dot(12, 17.7)),
  'other-exclam': badge('darkGray', sign('M12 6.3v6.9', 2.5), dot(12, 17, 1.6)),
}

/**
 * If two tables held the same key, the later one would win without an error. The prefixes prevent
 * that today, so a new picture should keep the prefix of its table. An unknown name yields
 * undefined at run time, although the type promises a Drawing.
 */
export const symbols: Pictures = { ...badges, ...things, ...celebration, ...others }

/*
 * Draws the sticker motifs in themed groups and turns them all into stickers with a paper edge at
 * the end. Symmetrical parts are drawn once, on one side, and `twice` adds their mirror image
 * around the middle line at 24, so x becomes 48 - x. Within a motif the order is again the depth:
 * ears, handles and stems come before the shape that hides their ends. The groups are exported
 * without the edge because the illustrations place single motifs in their scenes.
 */
import { starPath } from './markerSets'
import { box, type Color, cutOut, type Drawing, disc, flat, line, mirrored, solid, transformed } from './pen'
import { heartPath } from './smileys'

// Stickers are drawn on a grid of 48 by 48 and keep 4 away from its sides, where the paper shows.

const twice = (drawing: Drawing): Drawing => [...drawing, ...mirrored(24, drawing)]
/**
 * Give the place of one eye; the other follows by mirroring. The glint sits a little up and
 * towards the middle, and since it is mirrored along with the pupil, both eyes seem to look
 * inwards: for x 16.5 the pupils are at 16.5 and 31.5, the glints at 17 and 31. It has a third of
 * the pupil's radius, so it grows with the eye.
 */
const eyes = (x: number, y: number, radius = 1.8): Drawing =>
  twice([disc('ink', x, y, radius), disc('white', x + 0.5, y - 0.6, radius / 3)])
/**
 * Like `eyes`, this takes one side and mirrors it: x 12.5 also gives 35.5. Cheeks are flat
 * ellipses, so they have to come after the head they lie on.
 */
const cheeks = (x: number, y: number, color: Color = 'pink') => twice([disc(color, x, y, 2.2, 1.5)])

/**
 * Only what is the same on both sides goes through `twice`; the dog's patch over one eye stays
 * outside, and the whale, seen from the side, draws its single eye and cheek directly. The panda's
 * eye patch carries a rotation of its own. Mirroring puts its matrix in front of that rotation, so
 * the patch is tilted first and mirrored afterwards, and the two lean in opposite directions.
 * Replacing the rotation instead of adding to it would lose the tilt.
 */
export const animals: Readonly<Record<string, Drawing>> = {
  cat: [
    ...twice([solid('orange', 'M9 21L9.5 7.5l10 7z', 3), flat('rose', 'M11 17l.4-6 5 4z')]),
    solid('orange', 'M24 13c10 0 17 5.5 17 14.5S34 41 24 41 7 36.5 7 27.5 14 13 24 13z'),
    line('brown', 'M24 13v5M19.5 13.5v3.5M28.5 13.5v3.5'),
    ...eyes(16.5, 26, 2.2),
    ...cheeks(12.5, 31.5),
    solid('pink', 'M22.8 30.5h2.4L24 32z'),
    line('ink', 'M19.5 33.5c1 2 3.5 2 4.5-.5 1 2.5 3.5 2.5 4.5.5', 1.5),
    ...twice([line('brown', 'M5 27.5l5 .7M5 32l4.5-.5', 1.25)]),
  ],
  dog: [
    solid('cream', 'M24 8c9 0 14.5 6 14.5 15.5S33 41 24 41 9.5 33 9.5 23.5 15 8 24 8z'),
    ...twice([solid('brown', 'M13 9.5c-5.5-.5-7.5 4-7.5 10s2 11 4.5 11 3.5-5 4-10 3-9 2-10z')]),
    solid('brown', 'M29 17c4-.5 6.5 2 6 6s-3.5 6-6 5-3.5-10.5 0-11z', 1),
    ...eyes(17.5, 23, 2),
    solid('white', 'M24 27.5c5 0 7 2.5 7 5.5s-3 5.5-7 5.5-7-2.5-7-5.5 2-5.5 7-5.5z'),
    solid('ink', 'M21.5 28h5L24 31z'),
    line('ink', 'M24 31.5v2.5M20 33.5c1 2 3 2 4 .5 1 1.5 3 1.5 4-.5', 1.5),
    flat('red', 'M22.5 35.3h3.5v2a1.75 1.75 0 0 1-3.5 0z'),
  ],
  fox: [
    ...twice([solid('orange', 'M8 22L7 7.5l11 7z', 3), flat('ink', 'M9 15.5L8.3 9l5.5 3.7z')]),
    solid('orange', 'M24 13c9 0 16 4 17.5 12L24 41 6.5 25C8 17 15 13 24 13z', 3),
    ...twice([flat('white', 'M6 24.5c8 .5 14 5 17.5 15.5z')]),
    ...eyes(17, 24.5, 1.9),
    disc('ink', 24, 39.5, 2.8, 2.3),
  ],
  panda: [
    ...twice([disc('ink', 11.5, 12, 6)]),
    solid('white', 'M24 8.5c10 0 17 6 17 16S34 41 24 41 7 34.5 7 24.5 14 8.5 24 8.5z'),
    ...twice([{ ...disc('ink', 16, 24, 4, 5), transform: 'rotate(28 16 24)' }, disc('white', 17, 23.5, 1.7)]),
    disc('ink', 24, 30, 2.4, 1.8),
    line('ink', 'M20.5 33.5c1 1.5 2.7 1.5 3.5 0 .8 1.5 2.5 1.5 3.5 0', 1.5),
    ...cheeks(12.5, 32),
  ],
  frog: [
    ...twice([disc('green', 14.5, 14, 7), disc('white', 14.5, 13.5, 4.3), disc('ink', 15.2, 13.8, 2.3)]),
    solid('green', 'M24 15c11 0 18 4 18 13s-8 13-18 13S6 37 6 28s7-13 18-13z'),
    flat('mint', 'M12 36.5c4-3 20-3 24 0-2.5 3.5-7 5.5-12 5.5s-9.5-2-12-5.5z'),
    line('darkGreen', 'M13 28c4 5.5 18 5.5 22 0'),
    disc('darkGreen', 22, 23, 0.8),
    disc('darkGreen', 26, 23, 0.8),
    ...cheeks(10.5, 30.5),
  ],
  penguin: [
    ...twice([
      solid('ink', 'M12 21c-5 3-6.5 8-6.5 12.5 2.5 0 5.5-2 7.5-5z'),
      solid('orange', 'M15 40.5h6.5v1.5H13.5z'),
    ]),
    solid('ink', 'M24 6.5c8.5 0 12.5 6 13 15 .5 11-3.5 19-13 19s-13.5-8-13-19c.5-9 4.5-15 13-15z'),
    flat(
      'white',
      'M24 17c2-4 9.5-3.5 10 3 0 3-1 4-1 7.5 0 7-3 11.5-9 11.5s-9-4.5-9-11.5c0-3.5-1-4.5-1-7.5.5-6.5 8-7 10-3z',
    ),
    ...eyes(19, 19.5, 1.8),
    solid('orange', 'M21.5 22.5h5L24 25.5z'),
    ...cheeks(16, 24),
  ],
  owl: [
    ...twice([solid('brown', 'M10 18L9 7l10 5z', 3)]),
    solid('brown', 'M24 10c9.5 0 14.5 5.5 14.5 15.5S33 41 24 41 9.5 35.5 9.5 25.5 14.5 10 24 10z'),
    flat('cream', 'M24 25c6 0 9 3.5 9 8s-3.5 8-9 8-9-3.5-9-8 3-8 9-8z'),
    line('brown', 'M19.5 33.5l2 1.5 2-1.5M24.5 33.5l2 1.5 2-1.5M22 37.5l2 1.5 2-1.5', 1.5),
    ...twice([disc('white', 17.5, 20.5, 6.2), disc('ink', 18.2, 20.7, 3), disc('white', 19, 19.6, 1)]),
    solid('orange', 'M22.5 23.5h3L24 27z'),
  ],
  whale: [
    line('sky', 'M17.5 14.5V9.5M17.5 9.5c-1-3.5-5-3.5-6.5-1M17.5 9.5c1-3.5 5-3.5 6.5-1', 2.5),
    solid(
      'blue',
      'M6 28.5c0-7 5-11.5 12.5-11.5 8 0 11 6.5 15.5 7 3 .3 3.5-2.5 3-5-3-.5-4.5-2.5-4.5-5 3-.5 5 .5 6 2.5 1-2 3-3 5.5-2.5 0 3-1.5 5-4 5.5 1.5 11.5-5 20.5-17 20.5-10.5 0-17-4-17-11.5z',
    ),
    flat('sky', 'M7 34c5 2.5 14 2.5 21-1-1 3.5-3.5 7-7 8C13.5 41.5 8.5 38.5 7 34z'),
    disc('ink', 13.5, 27, 1.8),
    disc('white', 14, 26.4, 0.6),
    disc('pink', 18, 30, 2.2, 1.5),
  ],
}

/**
 * Many of these are layers that shrink from the outside in, such as the rind, the pale layer and
 * the flesh of the watermelon, so swapping two of them hides the smaller one. The cookie's lighter
 * disc sits half a unit higher than the brown one below it, which leaves a rim of 1.5 at the top
 * and 2.5 at the bottom and makes it look thick. The ice cream's drips follow the scoops, because
 * they cover the seam between scoops and cone.
 */
export const food: Readonly<Record<string, Drawing>> = {
  pizza: [
    solid('orange', 'M7.5 12.5c10-5.5 23-5.5 33 0l-1.5 4c-9-4.5-21-4.5-30 0z', 3),
    solid('yellow', 'M10.5 17c8.5-4 18.5-4 27 0L24 42z', 2.5),
    disc('red', 18.5, 21, 3),
    disc('red', 28.5, 22, 3),
    disc('red', 23.5, 31, 2.8),
    line('green', 'M23.5 18.5l1.5 1.5M21 26.5l-1.5 1M29 28l-1 1.5', 1.75),
  ],
  icecream: [
    solid('orange', 'M14.5 24.5h19L24 42z'),
    line('brown', 'M18.5 27l7.5 10.5M24.5 26l4.5 6.5M29.5 27L22 37.5M23.5 26l-4.5 6.5', 1.25),
    disc('cream', 30, 18.5, 7.5),
    disc('pink', 18, 18.5, 7.5),
    disc('mint', 24, 11.5, 7),
    solid('pink', 'M11.5 23.5h12.5c0 3-2.5 3-3.200 1-.8 3-4.300 3-5 0-1 2-4.300 2-4.300-1z', 1),
    solid('cream', 'M24 23.5h12.5c0 3-2.5 3-3.200 1-.8 3-4.300 3-5 0-1 2-4.300 2-4.300-1z', 1),
    disc('red', 24, 5.5, 2.5),
    line('red', 'M20 12l1.5-1M27 9.5l1 1.5M24.5 14.5h1.5', 1.5),
  ],
  cupcake: [
    solid('blue', 'M12 26h24l-3 15H15z'),
    line('sky', 'M18 28.5l1.5 11M24 28.5v11M30 28.5l-1.5 11'),
    solid(
      'pink',
      'M11 26c-3-3.5-.5-7 3-7-1-4.5 2.5-6.5 5.5-5.5.5-4 3-6.5 7-7-1 3 4.5 3 3.5 7.5 3.5 0 5.5 2.5 4 5.5 4 0 6 3.5 3 6.5z',
    ),
    line('white', 'M16 21.5c4 1.5 9 1 12.5-1M21 15c2.5 1 5 .5 6.5-1', 1.75),
    disc('red', 24.5, 7, 2.7),
  ],
  avocado: [
    solid(
      'darkGreen',
      'M24 6.5c5 0 6.5 5 8 10.5 1.3 4.5 5 7 5 13 0 7-5.5 11.5-13 11.5S11 37 11 30c0-6 3.7-8.5 5-13 1.5-5.5 3-10.5 8-10.5z',
    ),
    solid(
      'mint',
      'M24 10.5c3 0 4 4 5.2 8 1.3 4.5 4.3 6.5 4.3 11.5s-4 8-9.5 8-9.5-3-9.5-8 3-7 4.3-11.5c1.2-4 2.2-8 5.2-8z',
      1.5,
    ),
    disc('brown', 24, 29.5, 5.5),
    line('peach', 'M21.5 28a3 3 0 0 1 2-2', 1.5),
  ],
  watermelon: [
    solid('green', 'M5.5 18h37C42 30.5 34.5 38.5 24 38.5S6 30.5 5.5 18z', 2.5),
    flat('mint', 'M7.5 17.5h33C40 28.5 33 36 24 36S8 28.5 7.5 17.5z'),
    flat('red', 'M10 17h28c-.5 9.5-6 16-14 16s-13.5-6.5-14-16z'),
    ...[
      [17, 21],
      [24, 22],
      [31, 21],
      [20.5, 27],
      [27.5, 27],
    ].map(([x = 0, y = 0]) => disc('ink', x, y, 0.9, 1.5)),
  ],
  coffee: [
    line('mist', 'M17 11c-2-2 2-3.5 0-5.5M24 11c-2-2 2-3.5 0-5.5M31 11c-2-2 2-3.5 0-5.5', 2),
    line('red', 'M35.5 21.5h2a4.5 4.5 0 0 1 0 9h-3', 3),
    solid('red', 'M10 16.5h26V29c0 5-3 8-8 8H18c-5 0-8-3-8-8z'),
    flat('brown', 'M12 16h22c0 3.5-22 3.5-22 0z'),
    flat('white', heartPath(23, 26, 4.5)),
    line('gray', 'M8 41h30', 2.5),
  ],
  sushi: [
    solid('white', 'M7 26c0-3 3-4 6-4h22c3 0 6 1 6 4v5c0 4-3 6-7 6H14c-4 0-7-2-7-6z'),
    line('mist', 'M12 31.5h2M19 33.5h2M33 32h2M14.5 27.5h1.5M31 28h2', 1.75),
    solid('orange', 'M5.5 24c0-8 8-12 18.5-12s18.5 4 18.5 12c0 3-4 1.5-6.5 1.5H12c-2.5 0-6.5 1.5-6.5-1.5z'),
    line('peach', 'M12 17.5l4 6M19 14.5l6 9M27 14l6.5 9.5'),
    flat('darkGreen', 'M20.5 11h7v27h-7z'),
  ],
  cookie: [
    disc('brown', 24, 24, 18),
    disc('peach', 24, 23.5, 16),
    ...[
      [17, 17, 2.6],
      [28, 15, 2.1],
      [33, 24, 2.6],
      [23, 25, 2.3],
      [15, 28, 2.1],
      [27, 34, 2.6],
      [19, 35, 1.6],
    ].map(([x = 0, y = 0, radius = 0]) => disc('ink', x, y, radius, radius * 0.85)),
  ],
}

/**
 * Draws the same ellipse `count` times, directly above x, y, and turns each copy around that point
 * by an equal share of the circle: six petals stand 60 degrees apart, five 72. `radius` is the
 * distance from the flower's middle to the middle of a petal, not the size of the flower; the tips
 * reach 1.85 times as far, about 5.2 for the cactus with its 2.8. The petals crowd together in the
 * middle, so the callers paint a yellow disc over it afterwards.
 */
const petals = (color: Color, x: number, y: number, radius: number, count = 6): Drawing =>
  Array.from({ length: count }, (_, index) => ({
    ...disc(color, x, y - radius, radius * 0.62, radius * 0.85),
    transform: `rotate(${(360 / count) * index} ${x} ${y})`,
  }))

/**
 * The rainbow's arcs share the middle 24, 33, and each radius is 3.3 smaller than the one before.
 * The pen is 3.5 wide, so neighbors overlap by 0.2 and no gap shows between them; a new band has
 * to keep that step. The clouds at its feet come last to cover the ends of the arcs. The sun is a
 * star with twelve corners whose inner radius of 12.5 is larger than its yellow disc of 11.5, so
 * an orange rim stays visible between the rays.
 */
export const nature: Readonly<Record<string, Drawing>> = {
  sun: [
    solid('orange', starPath(24, 24, 18, 12.5, 12)),
    disc('yellow', 24, 24, 11.5),
    ...eyes(20, 22.5, 1.5),
    line('ink', 'M20.5 27c1.5 2 5.5 2 7 0', 1.5),
    ...cheeks(17, 26.5, 'orange'),
  ],
  rain: [
    line('blue', 'M15 35l-2 5M23 35l-2 5M31 35l-2 5', 3),
    solid(
      'sky',
      'M13.5 31C8.5 31 6 28 6 24.5S8.5 18 12.5 18C13 12 17.5 8 23.5 8c5 0 9 3 10.5 7.5 4.5-.5 8 3 8 7.5s-3.5 8-8 8z',
    ),
    ...eyes(20, 22, 1.5),
    line('ink', 'M22 26c1 1.3 3 1.3 4 0', 1.5),
  ],
  rainbow: [
    line('red', 'M8 33a16 16 0 0 1 32 0', 3.5),
    line('yellow', 'M11.3 33a12.7 12.7 0 0 1 25.4 0', 3.5),
    line('green', 'M14.6 33a9.4 9.4 0 0 1 18.8 0', 3.5),
    line('blue', 'M17.9 33a6.1 6.1 0 0 1 12.2 0', 3.5),
    ...twice([solid('paper', 'M7.5 38.5a3.5 3.5 0 0 1 0-6.5c.5-3 5-4 6.5-1 3.5-1 6 1.5 5.5 4.5.5 1.5-.5 3-2.5 3z')]),
  ],
  cactus: [
    solid('orange', 'M14.5 33h19l-2 8.5h-15z', 2.5),
    line('green', 'M13 17v4c0 3 1.5 4.5 4.5 4.5H24M35 13v5c0 3-1.5 4.5-4.5 4.5H24', 5),
    line('green', 'M24 11.5V31', 9),
    line('mint', 'M22 12.5v3M26 18v3M22 24v3', 1.5),
    ...petals('pink', 24, 7.5, 2.8, 5),
    disc('yellow', 24, 7.5, 1.6),
  ],
  flower: [
    line('darkGreen', 'M24 26v15.5', 2.5),
    solid('green', 'M24 39c-1-6-5-8.5-10-8 0 5.5 4 8.5 10 8zM24 36c1-5 4.5-7.5 9-7 0 4.5-3.5 7.5-9 7z', 1.5),
    ...petals('pink', 24, 17, 7.5, 7),
    disc('yellow', 24, 17, 5),
  ],
  tree: [
    solid('brown', 'M22 31h4v10.5h-4z'),
    solid(
      'green',
      'M24 6c5 0 7.5 3 8 6.5 4.5.5 7 3.5 7 7.5 0 5-3.5 8-8 8-1.5 3-4 4.5-7 4.5s-5.5-1.5-7-4.5c-4.5 0-8-3-8-8 0-4 2.5-7 7-7.5C16.5 9 19 6 24 6z',
    ),
    ...[
      [18, 18],
      [29, 14],
      [31, 23],
      [21, 26],
    ].map(([x = 0, y = 0]) => disc('red', x, y, 2)),
  ],
  mushroom: [
    solid('cream', 'M18 26h12c0 5 3 8 1.5 12.5-.5 2-2 2.5-4 2.5h-7c-2 0-3.5-.5-4-2.5C15 34 18 31 18 26z'),
    solid('red', 'M6.5 24.5C6.5 14 14 7.5 24 7.5s17.5 6.5 17.5 17c0 2.5-2 3-4.5 3H11c-2.5 0-4.5-.5-4.5-3z'),
    disc('white', 16.5, 17.5, 3.3),
    disc('white', 27.5, 13.5, 2.6),
    disc('white', 33, 21.5, 3),
    disc('white', 24, 23, 1.9),
    ...eyes(21, 33, 1.3),
  ],
  moon: [
    solid('yellow', 'M30 7a18 18 0 1 0 11 25.5C27 35.5 20.5 19 30 7z'),
    line('ink', 'M15 26c1 1.3 3 1.3 4 0M21 33c2 1 4 .5 5-1', 1.5),
    solid('orange', starPath(35.5, 14.5, 4, 1.9)),
    solid('orange', starPath(33, 24.5, 2, 1), 1.5),
  ],
}

/**
 * Flat shapes on top of solid ones are fitted to the outer edge, which lies half a pen beyond the
 * path. The tent's peak is at 9.5 with a pen of 3, so its dark flap starts at 8; the balloon
 * starts at 5.5 with a pen of 2, so its stripes start at 4.5. Changing a pen width there means
 * moving the flat parts too. The compass needle is two triangles on a shared base through the
 * middle, and the white hub covers the place where they meet.
 */
export const travel: Readonly<Record<string, Drawing>> = {
  suitcase: [
    line('darkGray', 'M18 14V9.5a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2V14', 2.5),
    box('blue', 6, 13, 36, 27, 5),
    flat('darkBlue', 'M12.5 13h4v27h-4zM31.5 13h4v27h-4z'),
    disc('yellow', 24, 23, 4.5),
    box('red', 20, 30, 8, 5, 1),
  ],
  camera: [
    solid('darkGray', 'M17 13l2-4h10l2 4z'),
    box('ink', 5, 12, 38, 27, 5),
    flat('red', 'M5 19h38v4H5z'),
    disc('white', 24, 26, 10),
    disc('darkBlue', 24, 26, 7.5),
    disc('blue', 24, 26, 4.5),
    disc('white', 22, 24, 1.5),
    disc('yellow', 37, 16, 1.8),
  ],
  balloon: [
    line('brown', 'M18 30l2.5 6M30 30l-2.5 6', 1.75),
    solid('red', 'M24 5.5c9 0 14.5 6 14.5 13 0 6-4.5 9.5-8.5 13H18c-4-3.5-8.5-7-8.5-13 0-7 5.5-13 14.5-13z'),
    flat('yellow', 'M24 4.5c-5 0-8 7-8 14 0 5.5 2.5 10 4 14h8c1.5-4 4-8.5 4-14 0-7-3-14-8-14z'),
    flat('red', 'M24 4.5c-2 0-3.5 7-3.5 14 0 5.5 1.5 10 2 14h3c.5-4 2-8.5 2-14 0-7-1.5-14-3.5-14z'),
    solid('brown', 'M20 37h8l-.8 4.5h-6.4z'),
  ],
  sailboat: [
    line('brown', 'M23 7v25', 2.5),
    solid('cream', 'M26 9c7 4.5 11.5 11 13 19.5H26z'),
    solid('red', 'M20 13.5c-2 6.5-6 11.5-11 15h11z'),
    solid('darkBlue', 'M6.5 33h35c-1.5 5-5 8.5-10 8.5H16c-5 0-8.5-3.5-9.5-8.5z'),
    line('sky', 'M12 37.5h24', 1.75),
  ],
  tent: [
    solid('green', 'M24 9.5L42 39.5H6z', 3),
    flat('darkGreen', 'M24 8l-6 31.5h12z'),
    solid('ink', 'M24 24l5.5 15.5h-11z', 1),
    line('brown', 'M21.5 6L24 9.5 26.5 6'),
  ],
  compass: [
    disc('orange', 24, 24, 19),
    disc('white', 24, 24, 15),
    line('gray', 'M24 11.5v2M24 34.5v2M11.5 24h2M34.5 24h2'),
    solid('red', 'M31.5 16.5l-5 10-5-5z', 1),
    solid('darkBlue', 'M16.5 31.5l5-10 5 5z', 1),
    disc('white', 24, 24, 1.7),
  ],
  car: [
    solid('red', 'M9 22.5l4-9c.7-1.5 1.5-2 3-2h16c1.5 0 2.3.5 3 2l4 9c2.5 1 3 2.5 3 5V35H6v-7.5c0-2.5.5-4 3-5z'),
    flat('sky', 'M12.5 21.5l3-7h17l3 7z'),
    box('ink', 8, 34, 7, 6.5, 2),
    box('ink', 33, 34, 7, 6.5, 2),
    ...twice([disc('cream', 11.5, 28.5, 2.7)]),
    line('darkGray', 'M19.5 30h9', 2.5),
  ],
  globe: [
    line('brown', 'M24 38v3.5M16.5 42h15', 2.5),
    line('yellow', 'M34 7.5a18.5 18.5 0 0 1-20 28', 2.5),
    disc('blue', 23, 20.5, 14),
    flat(
      'green',
      'M15 11c4-3.5 8-4.5 11-3.5-1 3.5-4 3-4.5 6s4 2 3.5 5.5-4 3-4 6.5c-4-1-5-4.5-8.5-5.5-1-3 .5-7 2.5-9zM28.5 22c3-1.5 6 .5 7.5 3-2 4.5-5 7.5-8.5 8.5-1.5-3.5-2.5-9 1-11.5z',
    ),
  ],
}

/**
 * The rocket is drawn upright and turned as a whole by 35 degrees around the middle of its grid,
 * so its parts can be edited without thinking of the tilt. When a scene places it, the new
 * transform goes in front, and the rocket is still turned in its own grid first. The target's
 * rings must run from large to small, or a larger disc would cover the ones before it. `as const`
 * there keeps the colors as literal types, which `disc` requires.
 */
export const work: Readonly<Record<string, Drawing>> = {
  laptop: [
    box('darkGray', 9, 9, 30, 23, 3),
    box('sky', 11.5, 11.5, 25, 18, 1),
    line('blue', 'M15 25l5-5 4 3 8-7.5', 2.5),
    solid('gray', 'M5.5 34h37c0 3-1.5 4.5-4 4.5h-29c-2.5 0-4-1.5-4-4.5z'),
  ],
  rocket: transformed('rotate(35 24 24)', [
    solid('orange', 'M20.5 36h7c0 4-2 5.5-3.5 8-1.5-2.5-3.5-4-3.5-8z', 1.5),
    solid('red', 'M16 24c-4 2.5-5.5 6-5 11.5 2-2 4-2.5 6.5-2.5zM32 24c4 2.5 5.5 6 5 11.5-2-2-4-2.5-6.5-2.5z'),
    solid('mist', 'M24 4.5c5.5 4 8 10 8 17 0 5-1 9-3 13H19c-2-4-3-8-3-13 0-7 2.5-13 8-17z'),
    solid('red', 'M24 4.5c2.8 2 4.8 4.5 6 7.5H18c1.2-3 3.2-5.5 6-7.5z'),
    disc('darkBlue', 24, 20, 4.2),
    disc('sky', 24, 20, 2.5),
  ]),
  target: [
    ...(
      [
        ['red', 18],
        ['white', 14],
        ['red', 10],
        ['white', 6],
        ['red', 2.5],
      ] as const
    ).map(([color, radius]) => disc(color, 23, 25, radius)),
    line('brown', 'M23 25L37 11', 2.5),
    solid('yellow', 'M35 13l.5-5 4-3.5.5 4 4 .5-3.5 4z', 1.5),
  ],
  megaphone: [
    solid('red', 'M13 30h7l2 9.5c.3 1.5-.5 2-1.5 2h-3c-1 0-1.8-.5-2-1.5z'),
    solid('mist', 'M9 18h11v13H9a3 3 0 0 1-3-3v-7a3 3 0 0 1 3-3z'),
    solid('orange', 'M20 18c7 0 11-3.5 14-8.5v30C31 34.5 27 31 20 31z'),
    line('red', 'M34 9v31', 3),
    line('yellow', 'M39 17l3-2M39.5 24.5h3.5M39 32l3 2', 2.5),
  ],
  puzzle: [
    solid(
      'green',
      'M7.5 16.5h8c-2-5 .5-8.5 4-8.5s6 3.5 4 8.5h8.5v8c5-2 8.5.5 8.5 4s-3.5 6-8.5 4v8.5H23c1.5-4.5-.5-7-3.5-7s-5 2.5-3.5 7H7.5z',
      2.5,
    ),
    line('mint', 'M11 20.5v6', 2),
  ],
  magnifier: [
    line('brown', 'M30 30l10 10', 6),
    disc('darkGray', 20, 20, 15),
    disc('sky', 20, 20, 11.5),
    line('white', 'M13 19a7.5 7.5 0 0 1 6-6.3', 2.5),
  ],
  books: [
    box('blue', 7, 31, 33, 10, 2),
    flat('white', 'M12 33.5h28v5H12a2.5 2.5 0 0 1 0-5z'),
    box('yellow', 10, 21, 31, 10, 2),
    flat('white', 'M10 23.5h26a2.5 2.5 0 0 1 0 5H10z'),
    box('red', 8, 11, 30, 10, 2),
    flat('white', 'M13 13.5h25v5H13a2.5 2.5 0 0 1 0-5z'),
    line('green', 'M20 11c0-3 2-5 5-5', 2),
    solid('green', 'M25 6c2-1.5 5-1 6 .5-1.5 2-4.5 2-6-.5z', 1),
  ],
  idea: [
    line('orange', 'M24 4.5v2M8 9.5l1.5 1.5M40 9.5L38.5 11M5 24h2M41 24h2', 2.5),
    solid(
      'yellow',
      'M24 10c7.5 0 12.5 5.5 12.5 12 0 4-2 7-4.5 9.5-1.5 1.5-2 2.5-2 4H18c0-1.5-.5-2.5-2-4-2.5-2.5-4.5-5.5-4.5-9.5 0-6.5 5-12 12.5-12z',
    ),
    line('orange', 'M21.5 34v-7l-2.5-3M26.5 34v-7l2.5-3', 1.75),
    line('gray', 'M19 38.5h10M21.5 42h5', 2.5),
  ],
}

/**
 * Keeps the names and replaces each drawing with its cut-out, which has three times as many marks:
 * all shapes widened in gray, all of them widened in white, then the drawing itself. Since each
 * silhouette is complete before the next begins, no edge shows between neighboring parts. The gray
 * reaches 2.9 beyond the shapes and the white 2.4, so a line of 0.5 remains visible. Both fit
 * within the 4 units that a motif should keep free at the sides.
 */
const asStickers = (group: Readonly<Record<string, Drawing>>) =>
  Object.fromEntries(Object.entries(group).map(([name, drawing]) => [name, cutOut(drawing)]))

/**
 * Merges the groups into one flat record, so a name has to be unique across all of them: with two
 * equal names the later group would win and the other motif would vanish without an error. The
 * group is not part of the name, unlike in the illustrations, whose keys carry their folder. The
 * edge is added here, once for each motif; adding it in the groups as well would give the motifs a
 * paper rim inside the scenes.
 */
export const stickers: Readonly<Record<string, Drawing>> = asStickers({
  ...animals,
  ...food,
  ...nature,
  ...travel,
  ...work,
})

/*
 * Puts the smileys together from shared parts: a face, then eyes, brows, a mouth and extras such
 * as hearts or tears. The parts are marks at fixed places on the 24 grid and are not moved
 * afterwards, so they fit only a face centered on 12, 12. The face has to come first, since it
 * would cover whatever was painted before it. The heart is also used for stickers.
 */
import { type Color, type Drawing, disc, flat, line, solid } from './pen'

const face = (color: Color): Drawing => [disc(color, 12, 12, 11)]
const eyes: Drawing = [disc('ink', 8.2, 10, 1.5, 1.8), disc('ink', 15.8, 10, 1.5, 1.8)]
const closedEyes: Drawing = [line('ink', 'M5.8 10.7c.8-1.8 3.2-1.8 4 0M14.2 10.7c.8-1.8 3.2-1.8 4 0', 1.75)]
const squeezedEyes: Drawing = [line('ink', 'M6.2 8l3.2 1.9-3.2 1.7M17.8 8l-3.2 1.9 3.2 1.7', 1.75)]
/**
 * The tongue is flat, without a pen around it, so it does not grow beyond the lower edge of the
 * mouth.
 */
const openMouth: Drawing = [
  solid('ink', 'M7.2 14.2h9.6c-.3 3-2.2 4.6-4.8 4.6s-4.5-1.6-4.8-4.6z', 1),
  flat('red', 'M9 18c.7-1.6 5.3-1.6 6 0-1.6 1.3-4.4 1.3-6 0z'),
]
const mouth = (path: string) => line('ink', path, 1.75)
const smile = mouth('M7.5 14.5c1.8 3.2 7.2 3.2 9 0')
const frown = mouth('M8 17.5c1.6-2.6 6.4-2.6 8 0')
const blush: Drawing = [disc('orange', 5.4, 13.8, 1.9, 1.3), disc('orange', 18.6, 13.8, 1.9, 1.3)]
const angryBrows = line('ink', 'M6 7l3.8 1.9M18 7l-3.8 1.9', 1.75)
const sadBrows = line('ink', 'M5.8 8.2l3-1.7M18.2 8.2l-3-1.7', 1.5)

export const heartPath = (x: number, y: number, size: number) => {
  // Turns offsets in units of `size` into points. The heart reaches one unit to either side of x,
  // and its tip lies 0.9 below y: at y 9.7 and size 3.3 that is 12.67.
  const at = (dx: number, dy: number) =>
    `${Math.round((x + dx * size) * 100) / 100} ${Math.round((y + dy * size) * 100) / 100}`
  // The ends of each lobe are about 1.02 units apart, so a radius of 0.52 is just over half of
  // that and gives nearly a half circle.
  const radius = Math.round(size * 52) / 100
  return `M${at(0, 0.9)}C${at(-0.75, 0.35)} ${at(-1, 0)} ${at(-1, -0.35)}A${radius} ${radius} 0 0 1 ${at(0, -0.55)}A${radius} ${radius} 0 0 1 ${at(1, -0.35)}C${at(1, 0)} ${at(0.75, 0.35)} ${at(0, 0.9)}z`
}

/**
 * The point is at x, y and the drop hangs 6.3 below it, 2.1 to either side.
 */
const tear = (x: number, y: number): Drawing => [
  flat('blue', `M${x} ${y}c1.5 2.2 2.1 3.2 2.1 4.2a2.1 2.1 0 0 1-4.2 0c0-1 .6-2 2.1-4.2z`),
]

/**
 * The devil has no `face`: its horns come first so that its own, slightly lower disc covers their
 * roots.
 */
export const smileys: Readonly<Record<string, Drawing>> = {
  'smiley-smile': [...face('yellow'), ...eyes, smile],
  'smiley-laugh': [...face('yellow'), ...closedEyes, ...openMouth],
  'smiley-cry-laugh': [...face('yellow'), ...squeezedEyes, ...openMouth, ...tear(3.5, 10.5), ...tear(20.5, 10.5)],
  'smiley-love': [
    ...face('yellow'),
    flat('red', heartPath(7.7, 9.7, 3.3)),
    flat('red', heartPath(16.3, 9.7, 3.3)),
    smile,
  ],
  'smiley-adore': [...face('yellow'), ...closedEyes, ...blush, smile, solid('red', heartPath(18.3, 5, 3.4), 1)],
  'smiley-embarrass': [
    ...face('yellow'),
    ...eyes,
    ...blush,
    mouth('M8 16c1-1.3 2-1.3 2.7 0s1.7 1.3 2.6 0 1.7-1.3 2.7 0'),
  ],
  'smiley-think': [
    ...face('yellow'),
    disc('ink', 8.4, 10.2, 1.5, 1.8),
    disc('ink', 15.4, 10.2, 1.5, 1.8),
    line('ink', 'M6.3 6.8c1.2-.9 2.6-.9 3.7-.2M13.8 5.8c1.3-.7 2.8-.4 3.7.7', 1.5),
    mouth('M9.5 15.3l4.5-.8'),
    solid('orange', 'M6 22l1.2-3.7 4.3-1.3c1.3-.3 1.8 1.2.6 1.7l-2 .9c1.5.5 1 2.8-1 3z', 1.5),
  ],
  'smiley-surprise': [
    ...face('yellow'),
    ...eyes,
    line('ink', 'M6.3 6.5c.9-.8 2.3-.9 3.3-.3M17.7 6.5c-.9-.8-2.3-.9-3.3-.3', 1.5),
    disc('ink', 12, 16.3, 2.4, 2.9),
  ],
  'smiley-boring': [
    ...face('yellow'),
    line('ink', 'M6.2 9.8h4M13.8 9.8h4', 1.75),
    disc('ink', 8.6, 10.8, 1.3),
    disc('ink', 16.2, 10.8, 1.3),
    mouth('M8.5 16h7'),
  ],
  'smiley-sad': [...face('yellow'), ...eyes, frown],
  'smiley-cry': [...face('yellow'), ...eyes, sadBrows, frown, ...tear(6.7, 13)],
  'smiley-upset': [...face('yellow'), ...squeezedEyes, mouth('M7.7 17.2l2.2-2 2.1 2 2.1-2 2.2 2')],
  'smiley-angry': [...face('red'), angryBrows, disc('ink', 8.5, 11, 1.5), disc('ink', 15.5, 11, 1.5), frown],
  'smiley-devil': [
    solid(
      'darkPurple',
      'M4 9.5C1.8 7 2 4 2.8 2 4.5 3.5 7 4 9 4.2zM20 9.5c2.2-2.5 2-5.5 1.2-7.5-1.7 1.5-4.2 2-6.2 2.2z',
      1,
    ),
    disc('purple', 12, 13, 10),
    line('ink', 'M6.5 8.8l3.6 1.7M17.5 8.8l-3.6 1.7', 1.75),
    disc('ink', 8.8, 12.3, 1.4),
    disc('ink', 15.2, 12.3, 1.4),
    mouth('M7.7 15.7c1.8 3 6.8 3 8.6 0'),
  ],
}

/*
 * Composes the larger scenes as flat lists of marks, where a later mark is painted over an earlier
 * one, so the order of entries is the depth of the scene. Small builders draw people, furniture,
 * plants and clouds, and most scenes put these in place by moving and scaling them around their
 * own origin. Motifs come straight from the sticker groups, so they carry no paper edge. A scaled
 * part has its pen scaled too, because the scale is written as an SVG transform and the
 * coordinates stay as they are.
 */
import { box, type Color, type Drawing, disc, flat, line, placed, solid, transformed } from './pen'
import { food, nature, travel, work } from './stickers'

// Illustrations are scenes on a grid of 160 by 120.

const backdrop = (color: Color) => flat(color, 'M30 22c20-16 38-6 58-9s42-2 53 20 8 48-6 62-98 18-118 2S6 42 30 22z')
/**
 * An ellipse from 18 to 142 across and from 104 to 112 down. A standing figure ends 56 below its
 * neck, so one placed at y 50 with scale 1 has its soles at 106, on this floor.
 */
const floor = disc('mist', 80, 108, 62, 4)
const ground = (color: Color): Drawing => [backdrop(color), floor]

/**
 * The skin color also paints the neck and hands, and the shirt color the sleeves. Long hair adds
 * one more shape behind the neck; leaving the flag out means short hair.
 */
interface Looks {
  readonly skin: Color
  readonly hair: Color
  readonly shirt: Color
  readonly longHair?: boolean
}

/** Where a line ends that moves on from its first point. */
function endOf(path: string): [x: number, y: number] {
  // A minus sign or a second decimal point starts a new number, as in SVG: `8-7` gives 8 and -7.
  // Without numbers the result is 0, 0.
  const values = (path.match(/-?(?:\d+\.?\d*|\.\d+)/g) ?? []).map(Number)
  // Adds every other number, starting with x or y. This holds only for a first point followed by
  // relative x y pairs: `h`, `v`, arcs or absolute commands would break the pairing or the sum.
  // `M9.5 5l8 1 8-7` ends at 9.5 + 8 + 8 = 25.5 and 5 + 1 - 7 = -1, which is where `bust` puts the
  // hand.
  const sumOf = (start: 0 | 1) => values.reduce((sum, value, index) => (index % 2 === start ? sum + value : sum), 0)
  return [sumOf(0), sumOf(1)]
}

/** From the waist up; the neck is at 0, 0. Arms are lines from the shoulders, which are 9 from the middle. */
const bust = ({ skin, hair, shirt, longHair }: Looks, arms: readonly string[]): Drawing => [
  ...(longHair ? [solid(hair, 'M-8.5-10c0-7 4-10 8.5-10s8.5 3 8.5 10v9c0 2-17 2-17 0z')] : []),
  line(skin, 'M0-4v5', 5),
  solid(shirt, 'M-9 4c0-2 2.5-3 5-3h8c2.5 0 5 1 5 3v22H-9z', 3),
  disc(skin, 0, -10, 7.5),
  solid(hair, 'M-7.2-10c-1.5-8 3-10 7.2-10s9 2 7.2 10c-1.5-1-2.5-2.5-3-4.5-3 2-7.5 2.5-11.4 4.5z', 1),
  disc('ink', -2.6, -8.5, 1),
  disc('ink', 2.8, -8.5, 1),
  line('ink', 'M-1.8-5.3c1 1 2.7 1 3.7 0', 1),
  ...arms.flatMap(arm => [line(shirt, arm, 5.5), disc(skin, ...endOf(arm), 3)]),
]

/**
 * Legs and shoes come before the bust, so that the shirt, whose hem is at 26, covers the round
 * upper ends of the legs. The origin stays at the neck, as in `bust`.
 */
const standing = (looks: Looks, trousers: Color, arms: readonly string[]): Drawing => [
  line(trousers, 'M-4.5 26v24M4.5 26v24', 7),
  line('ink', 'M-6 54h4M4 54h4', 4),
  ...bust(looks, arms),
]

/**
 * The cast that recurs through the scenes. A scene that needs other clothes spreads one of these
 * into a new object with another shirt, which leaves the shared one as it is.
 */
const ana: Looks = { skin: 'peach', hair: 'brown', shirt: 'red', longHair: true }
const ben: Looks = { skin: 'brown', hair: 'ink', shirt: 'yellow' }
const chi: Looks = { skin: 'cream', hair: 'ink', shirt: 'blue', longHair: true }
const dan: Looks = { skin: 'peach', hair: 'orange', shirt: 'green' }

/**
 * Ends at -11, 22, which puts the hand beside the hem of the shirt.
 */
const hanging = 'M-9.5 5l-2.5 9 1 8'
const hangingRight = 'M9.5 5l2.5 9-1 8'

/**
 * `y` is the middle of the top, which is 6 thick and is painted last to hide the upper ends of the
 * legs. With x 20, y 84 and width 120, the legs stand at 28 and 132 and the top runs from 81 to
 * 87. In the meeting that is enough to cover the lower edge of the busts, which ends near 85.
 */
const table = (color: Color, x: number, y: number, width: number, height: number): Drawing => [
  line('darkGray', `M${x + 8} ${y}v${height}M${x + width - 8} ${y}v${height}`, 3),
  box(color, x, y - 3, width, 6, 2),
]

/**
 * The origin is the middle of the pot's base, so `y` says where the plant stands, and it grows
 * upwards to about 37 at scale 1. The pot comes last and hides the lower end of the stem.
 */
const plant = (x: number, y: number, scale = 1): Drawing =>
  placed(x, y, scale, [
    line('darkGreen', 'M0-8v-16', 2),
    solid(
      'green',
      'M0-18c-2-7-7-9-12-8 1 6 6 9 12 8zM0-22c2-7 7-9 12-8-1 6-6 9-12 8zM0-12c-3-4-7-5-10-3 2 4 6 5 10 3zM0-24c-3-4-3-9 0-13 3 4 3 9 0 13z',
      1,
    ),
    solid('orange', 'M-7-9H7L5 0H-5z'),
  ])

/**
 * Drawn around its own middle. The ends of the first arc are about 10.05 apart, a little more than
 * twice its radius of 5; SVG then enlarges the radius until it fits, which makes a half circle.
 */
const cloud = (x: number, y: number, scale = 1, color: Color = 'white'): Drawing =>
  placed(x, y, scale, [solid(color, 'M-12 5a5 5 0 0 1-1-10c1-5 7-7 11-4 5-3 11 0 11 5 4-1 7 2 6 5s-2 4-5 4z')])

/**
 * The front hill has to follow the back one: its base at 107, with the pen around it, covers the
 * sharp base of the back hill at 106.
 */
const hills = (back: Color, front: Color): Drawing => [
  flat(back, 'M20 106c8-22 24-36 42-36 22 0 30 16 46 18 14 1 24-2 30 4 5 5 6 10 6 14z'),
  solid(front, 'M16 107c14-14 32-20 52-16 24 4 40 8 76 16z'),
]

/**
 * Unlike the people, this is drawn in the coordinates of the scene and is spread in without
 * `placed`. The frame hides the tops of the legs, and the white sheet is inset by 3 on each side.
 * The bars share a base line: their y and height add up to 67, as in 52 + 15 and 36 + 31, so
 * changing one height means changing that y too.
 */
const chartBoard: Drawing = [
  line('darkGray', 'M70 74l-6 32M112 74l6 32M91 74v24', 3),
  box('darkGray', 56, 20, 70, 56, 4),
  box('white', 59, 23, 64, 50, 2),
  box('blue', 66, 52, 9, 15, 1.5),
  box('green', 79, 44, 9, 23, 1.5),
  box('orange', 92, 36, 9, 31, 1.5),
  line('red', 'M66 42l14-8 12 2 18-9', 2.5),
  line('mist', 'M108 46h9M108 54h9M108 62h6', 2.5),
]

/**
 * Drawn level around 0, 0 with the nose to the right. The far wing and the tail fin come before
 * the body, which covers their roots; the near wing comes after it. The flight scene turns the
 * plane by -14 degrees and then moves it, since SVG applies the rightmost transform first. That
 * lifts the nose from 58, 1 to about 140, 47 in the scene. In the other order the plane would
 * swing around the corner of the scene.
 */
const plane: Drawing = [
  solid('darkBlue', 'M10-10L-6-27h8l24 17z'),
  solid('blue', 'M-44-7l-9-21h9l18 19z'),
  solid('white', 'M-46-7C-30-11 20-12 38-10 52-8 58-3 58 1c0 5-11 8-25 8h-53C-34 9-42 2-46-7z'),
  solid('sky', 'M43-5c4 .5 7 2 9 4H43z', 1.5),
  ...[-24, -14, -4, 6, 16, 26].map(x => disc('blue', x, -2, 1.8)),
  solid('blue', 'M12 5l-28 24h10L30 6z'),
  solid('darkBlue', 'M-36 0l-16 7h8l20-4z', 1.5),
]

/**
 * The keys become paths of served pictures, so the part before the slash is a folder and renaming
 * a key moves the picture. The `!` after a sticker's name only quiets the type checker: if that
 * sticker is renamed, `placed` receives undefined and loading this module throws. Stickers have
 * their origin at the upper left of a 48 grid, not in the middle: the laptop placed at 64, 66 with
 * scale 0.4 fills the area from there to about 83, 85.
 */
export const illustrations: Readonly<Record<string, Drawing>> = {
  'work/presentation': [
    ...ground('sky'),
    ...chartBoard,
    ...placed(36, 50, 1, standing(ana, 'darkBlue', [hanging, 'M9.5 5l8 1 8-7'])),
    ...plant(138, 107),
  ],
  'work/meeting': [
    ...ground('lilac'),
    box('white', 58, 18, 44, 26, 3),
    line('blue', 'M65 36l8-7 7 4 14-9', 2.5),
    ...placed(42, 56, 1.05, bust(ben, ['M9.5 6l6 9 8 1'])),
    ...placed(80, 57, 1.05, bust(chi, ['M-9.5 6l-5 10 5 3', 'M9.5 6l5 10-5 3'])),
    ...placed(118, 56, 1.05, bust(dan, ['M-9.5 6l-6 9-8 1'])),
    ...table('brown', 20, 84, 120, 24),
    ...placed(64, 66, 0.4, work.laptop!),
    box('white', 96, 77, 12, 4, 1),
    box('red', 112, 74, 6, 7, 1),
  ],
  'work/launch': [
    backdrop('sky'),
    ...cloud(36, 44),
    ...cloud(126, 34, 0.8),
    ...placed(50, 8, 1.45, work.rocket!),
    ...cloud(52, 99, 1.5),
    ...cloud(84, 102, 1.7),
    ...cloud(112, 100, 1.3),
    ...[
      [30, 24],
      [118, 60],
      [134, 76],
      [44, 70],
    ].map(([x = 0, y = 0]) => disc('yellow', x, y, 2)),
  ],
  'work/goal': [
    ...ground('peach'),
    solid('darkBlue', 'M24 106L78 34l20 26 10-10 34 56z', 3),
    solid('white', 'M78 34l-13 17 7 2 6-4 6 5 7-2z', 2),
    line('sky', 'M50 104c16-6 8-14 20-18s6-14 10-18', 2),
    line('brown', 'M78 34V14', 2.5),
    solid('red', 'M79 14c5-3 8 2 15 0v10c-7 2-10-3-15 0z'),
    ...placed(126, 76, 0.55, standing(dan, 'ink', [hanging, 'M9.5 5l6-8 1-9'])),
    ...cloud(34, 40, 0.8),
  ],
  'work/teamwork': [
    ...ground('mint'),
    ...placed(38, 50, 1, standing(ben, 'darkBlue', [hanging, 'M9.5 5l9-2 9-9'])),
    ...placed(122, 50, 1, standing(chi, 'darkGray', ['M-9.5 5l-9-2-9-9', hangingRight])),
    ...placed(56, 18, 0.75, work.puzzle!),
    ...placed(82, 24, 0.5, work.idea!),
  ],
  'study/reading': [
    ...ground('cream'),
    ...placed(48, 62, 1.05, work.books!),
    ...placed(76, 44, 1, [
      line('darkBlue', 'M-2 26l22 2 2 20', 8),
      line('ink', 'M20 52h7', 4),
      ...bust(ana, ['M-9.5 6l4 10 10 1', 'M9.5 6l3 8-3 4']),
      solid('white', 'M2 12l9 2 9-2v10l-9 2-9-2z', 1.5),
      line('blue', 'M11 14v10M2 12l9 2 9-2v10l-9 2-9-2z', 1.5),
    ]),
    ...plant(128, 107, 1.3),
    line('orange', 'M30 107V34c0-8 12-8 14-2', 2.5),
    solid('orange', 'M36 40l4-9h9l4 9z'),
  ],
  'study/experiment': [
    ...ground('lilac'),
    ...placed(50, 48, 1.1, bust({ ...dan, shirt: 'white' }, ['M9.5 6l9 4 8-6'])),
    ...table('blue', 22, 82, 116, 26),
    line('gray', 'M83 38v14M95 38v14', 2),
    solid('sky', 'M84 40h10v14l12 22c1 2 0 3-2 3H74c-2 0-3-1-2-3l12-22z'),
    flat('green', 'M79 63h20l7 14c.5 1 0 2-1 2H73c-1 0-1.5-1-1-2z'),
    disc('white', 86, 71, 2),
    disc('white', 93, 67, 1.5),
    disc('green', 90, 32, 2.5),
    disc('green', 86, 24, 1.8),
    line('gray', 'M116 52v22a4 4 0 0 0 8 0V52M113 52h14', 2.5),
    line('pink', 'M120 62v12', 5),
  ],
  'study/graduation': [
    ...ground('sky'),
    ...placed(80, 52, 1.1, [
      ...standing({ ...chi, shirt: 'darkPurple' }, 'darkPurple', [hanging, 'M9.5 5l8-5 5-9']),
      solid('ink', 'M0-25l13 5.5L0-14l-13-5.5z'),
      line('yellow', 'M0-19.5l10 2v7', 1.5),
      line('white', 'M19-14l8-4', 5),
      line('red', 'M23-18.5l1.5 4', 2),
    ]),
    ...[
      [34, 40, 'red'],
      [48, 26, 'yellow'],
      [126, 52, 'green'],
      [118, 24, 'pink'],
      [30, 66, 'blue'],
      [134, 76, 'orange'],
    ].map(([x, y, color]) => box(color as Color, Number(x), Number(y), 5, 5, 1.5)),
  ],
  'study/stars': [
    ...ground('darkBlue'),
    ...placed(96, 12, 0.8, nature.moon!),
    ...[
      [36, 36],
      [54, 24],
      [70, 44],
      [90, 72],
      [126, 70],
      [80, 22],
    ].map(([x = 0, y = 0]) => disc('cream', x, y, 1.5)),
    flat('darkGreen', 'M14 100c30-14 90-16 132 0-4 10-126 14-132 0z'),
    line('gray', 'M66 78l-8 24M66 78l10 24M66 78v24', 3),
    line('white', 'M56 80l26-18', 9),
    line('red', 'M78 65l4-3', 9),
    ...placed(42, 60, 0.8, standing(ben, 'gray', ['M9.5 6l5 8 4 4', hanging])),
  ],
  'life/garden': [
    ...ground('mint'),
    ...placed(100, 8, 0.75, nature.sun!),
    ...placed(18, 52, 1.1, nature.tree!),
    ...placed(84, 46, 1, standing(dan, 'blue', ['M9.5 5l8 7 7-1', hanging])),
    solid('red', 'M108 54h12l-1 12h-10z'),
    line('red', 'M120 57l8-4M108 56c-5 0-5 7 0 7', 2.5),
    line('blue', 'M130 56l2 6M133 54l4 8M128 60v5', 1.75),
    ...placed(118, 72, 0.75, nature.flower!),
    ...placed(102, 80, 0.55, nature.flower!),
  ],
  'life/home': [
    ...ground('peach'),
    ...placed(106, 52, 1.1, nature.tree!),
    box('red', 88, 30, 9, 20, 1),
    box('cream', 42, 58, 62, 48, 2),
    solid('red', 'M73 24l40 34H33z', 4),
    solid('brown', 'M66 82h15v24H66z'),
    disc('yellow', 78, 95, 1.3),
    ...[48, 86].flatMap(x => [
      box('white', x - 1, 67, 14, 14, 2),
      box('sky', x + 1, 69, 10, 10, 1),
      line('white', `M${x + 6} 69v10M${x + 1} 74h10`, 1.5),
    ]),
    disc('sky', 73, 44, 5),
    ...cloud(30, 32, 0.7),
    ...plant(30, 107, 0.8),
  ],
  'life/workout': [
    ...ground('sky'),
    ...placed(
      80,
      50,
      1.1,
      standing({ ...ben, shirt: 'orange' }, 'darkGray', ['M-9.5 5l-12-4-2-14', 'M9.5 5l12-4 2-14']),
    ),
    line('gray', 'M38 33h84', 3),
    ...[34, 122].map(x => box('darkBlue', x - 3, 20, 8, 26, 2)),
    ...[27, 131].map(x => box('red', x - 2, 25, 6, 16, 2)),
    box('green', 26, 98, 14, 9, 4),
    line('mist', 'M33 98v-6', 4),
  ],
  'life/party': [
    ...ground('lilac'),
    line('darkGray', 'M18 26c40 16 84 16 124 0', 1.5),
    ...['red', 'yellow', 'green', 'blue', 'pink', 'orange'].map((color, index) => {
      // Six pennants, 20 apart, from 30 to 130.
      const x = 30 + index * 20
      // Follows the cord with a parabola: 26 at its ends, 62 to either side of 80, and 38 in the
      // middle, where the curve of the cord also hangs lowest. At x 30 this gives about 30.2,
      // rounded to 30. If the cord changes, these numbers have to change with it.
      const y = 26 + 12 * (1 - ((x - 80) / 62) ** 2)
      // The upper edge is 10 wide and centered on x, and the tip hangs 9 below it.
      return solid(color as Color, `M${x - 5} ${Math.round(y)}h10l-5 9z`, 1.5)
    }),
    ...placed(44, 56, 1, bust(ana, ['M9.5 6l5-9 2-9'])),
    ...placed(116, 56, 1, bust({ ...ben, shirt: 'green' }, ['M-9.5 6l-5-9-2-9'])),
    ...table('white', 24, 84, 112, 24),
    ...placed(60, 43, 0.85, food.cupcake!),
  ],
  'travel/beach': [
    ...ground('sky'),
    ...placed(16, 12, 0.75, nature.sun!),
    flat('blue', 'M147.5 66C146.5 77.4 142.2 87.8 135 95C121 109 37 113 17 97C8.2 89.9 5 78.4 6.3 66z'),
    line('sky', 'M52 74h14M88 72h18M124 76h10', 2.5),
    ...placed(96, 36, 0.75, travel.sailboat!),
    flat('cream', 'M16 96c30-18 70-14 124-2-10 16-108 20-124 2z'),
    line('brown', 'M62 96l-8-44', 2.5),
    solid('red', 'M54 48c-14 0-24 8-26 18l54-10c-5-7-16-9-28-8z'),
    flat('white', 'M53 47c-7 3-12 9-13 17.5l13-2.5zM55 47c7 1 13 5 15 12l-12 2z'),
    line('orange', 'M76 98l20-3 8-8', 4),
  ],
  'travel/camping': [
    ...ground('mint'),
    ...placed(104, 10, 0.7, nature.moon!),
    ...hills('green', 'darkGreen'),
    ...placed(26, 44, 1.25, travel.tent!),
    line('brown', 'M94 104l18-6M94 98l18 6', 4),
    solid('orange', 'M103 76c6 6 9 10 9 14a9 9 0 0 1-18 0c0-3 2-5 4-7 1 2 2 2 3 2 1-3 1-6 2-9z'),
    solid('yellow', 'M103 87c3 3 4 5 4 7a4 4 0 0 1-8 0c0-2 2-4 4-7z', 1),
  ],
  'travel/city': [
    ...ground('cream'),
    ...placed(100, 6, 0.65, nature.sun!),
    ...(
      [
        [24, 54, 20, 'blue'],
        [48, 30, 22, 'darkBlue'],
        [74, 48, 18, 'orange'],
        [96, 38, 20, 'purple'],
        [120, 60, 18, 'green'],
      ] as const
    ).flatMap(([x, y, width, color]) => [box(color, x, y, width, 107 - y, 2), ...windows(x, y, width)]),
    ...placed(56, 82, 0.62, travel.car!),
    line('darkGray', 'M18 108h124', 3),
  ],
  'travel/flight': [
    ...ground('sky'),
    ...cloud(44, 40, 1.1),
    ...cloud(118, 84, 1.3),
    ...cloud(60, 92, 0.9),
    line('white', 'M14 84c12 2 18 0 26-3', 2.5),
    ...transformed('translate(84 60) rotate(-14)', plane),
  ],
}

/**
 * Has to stay a function declaration: the scenes above call it while the module loads, when a
 * `const` down here would not be initialized yet.
 */
function windows(x: number, y: number, width: number): Drawing {
  // Rows are 10 apart, and the lowest window ends at 97 or higher, clear of the street. A house
  // whose top is at 54 gets floor(4.1) = 4 rows, one at 30 gets 6. From a top below 85 on there
  // are none.
  const rows = Math.floor((95 - y) / 10)
  // Each row has two windows, 4 wide and 4 away from the walls; `flat` joins the pairs into one
  // drawing.
  return Array.from({ length: rows }, (_, row) =>
    [x + 4, x + width - 8].map(left => box('cream', left, y + 7 + row * 10, 4, 5, 0.5)),
  ).flat()
}

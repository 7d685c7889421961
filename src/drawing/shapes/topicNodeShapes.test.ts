/*
 * Pins down the geometry of the topic shapes by numbers. Most tests build a setting with
 * `settingWith`, let `describeTopicNodeShape` turn it into paddings and paths, and compare these
 * as short texts of rounded end points. Further tests go through the whole table: its order, its
 * shapes for callouts, and the distance between border and text over many settings. The last one
 * asks the shapes directly how wide a text may be in a node of given width.
 */
import { describe, expect, it } from 'vitest'
import { inset, insetsOf } from '../../basics/geometry/insets'
import type { Path, PathCommand } from '../../basics/geometry/path'
import { intersectionsOfPathWithSegment } from '../../basics/geometry/pathIntersections'
import { polylinesOfPath } from '../../basics/geometry/pathWalk'
import { cornersOf } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { nodePaddingsFor } from '../../layout/topic/node/nodePaddings'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { contentWidthBetweenPaddings } from './frame/contentWidth'
import { describeTopicNodeShape, type ShapeSetting, type TopicNodeShape } from './frame/topicNodeShape'
import { TOPIC_NODE_SHAPES, topicNodeShapeExtensions } from './topicNodeShapes'

/**
 * Pairs of shape class and shape. The class also serves as the test title where the whole table is
 * run through.
 */
const shapes = Object.entries(TOPIC_NODE_SHAPES)

/**
 * Throws for a class without an entry, so that a gap in the table shows up under its name and not
 * as an error on undefined.
 */
function shapeNamed(name: keyof typeof TopicShapeClass): TopicNodeShape {
  const shape = TOPIC_NODE_SHAPES[TopicShapeClass[name]]
  if (!shape) throw new Error(`There is no shape ${name}`)
  return shape
}

/**
 * The expected numbers below rest on these defaults, so changing one means calculating the tables
 * anew. `changes` replaces whole fields: a new `contentSize` needs both its width and its height.
 */
function settingWith(changes: Partial<ShapeSetting>): ShapeSetting {
  return {
    contentSize: { width: 100, height: 40 },
    basePaddings: insetsOf(10, 6),
    lineWidth: 2,
    isBorderHandDrawn: false,
    nodeFillPattern: 'solid',
    nodeBorderLinePattern: 'solid',
    borderOpacity: 1,
    primaryClass: 'subTopic',
    hasCustomWidth: false,
    ...changes,
  }
}

/**
 * Two decimals at most, and none for whole numbers: 66.8528 becomes "66.85", 12 stays "12".
 */
const rounded = (value: number): string => `${Math.round(value * 100) / 100 + 0}`

/** Where each piece of the path ends. */
function endPointsOf(path: Path): string {
  // Control points are left out, so a curve reads like a straight line to the same end.
  // 'RoundedRect' therefore shows eight points, two for each corner, and how far a corner bulges
  // is not compared.
  const textOf = (command: PathCommand): string => {
    if (command === 'close') return 'z'
    const { x, y } =
      'moveTo' in command
        ? command.moveTo
        : 'lineTo' in command
          ? command.lineTo
          : 'quadTo' in command
            ? command.quadTo
            : command.cubicTo
    return `${rounded(x)},${rounded(y)}`
  }
  return path.map(textOf).join(' ')
}

// Around a content of 100 by 40 with base paddings of 10 and 6 and a border of 2.
it.each<[keyof typeof TopicShapeClass, string, string, string?]>([
  ['Rect', '12 8 12 8', '1,1 123,1 123,55 1,55 z'],
  ['RoundedRect', '12 8 12 8', '1,9 9,1 115,1 123,9 123,47 115,55 9,55 1,47 z'],
  ['Underline', '10 6 10 8', '0,0 120,0 120,52 0,52 z', '0,53 120,53'],
  ['DoubleUnderline', '10 6 10 13', '0,0 120,0 120,58 0,58 z', '0,58 120,58 0,53 120,53'],
  ['Circle', '36.85 66.85 36.85 66.85', '1,86.85 86.85,1 172.71,86.85 86.85,172.71 1,86.85 z'],
  ['Drop', '36.85 66.85 36.85 66.85', '1,86.85 86.85,1 172.71,1 172.71,86.85 86.85,172.71 1,86.85 z'],
  ['Ellipse', '28.19 24.19 28.19 24.19', '1,44.19 78.19,1 155.38,44.19 78.19,87.38 1,44.19 z'],
  ['EllipseRect', '28 8 28 8', '28,55 1,28 28,1 128,1 155,28 128,55 z'],
  ['Diamond', '70.8 26.33 70.8 26.33', '2.92,46.33 120.8,1.06 238.67,46.33 120.8,91.59 z'],
  ['Parallelogram', '23.98 8 23.98 8', '1.3,55 15.28,1 146.65,1 132.67,55 z'],
  ['HorizontalHexagon', '16.29 12 16.29 12', '1,32 15.51,1 117.06,1 131.57,32 117.06,63 15.51,63 z'],
  [
    'VerticalHexagon',
    '12 20 12 20',
    '1,18 4.91,13.17 58.09,1.83 65.91,1.83 119.09,13.17 123,18 123,62 119.09,66.83 65.91,78.17 58.09,78.17 4.91,66.83 1,62 z',
  ],
  [
    'RoundedHexagon',
    '12 18 12 18',
    '1,18.2 5.64,11.34 118.36,11.34 123,18.2 123,57.8 118.36,64.66 5.64,64.66 1,57.8 z',
  ],
  ['SingleBreakAngle', '12 14.48 12 8', '1,1 112.2,1 123,11.8 123,61.48 1,61.48 z 112.2,1 112.2,11.8 123,11.8'],
  [
    'Stack',
    '12 8 17.5 13.5',
    '1,1 123,1 123,55 1,55 z',
    '1,1 123,1 123,55 1,55 z 123,6.5 128.5,6.5 128.5,60.5 6.5,60.5 6.5,55 123,55 z',
  ],
  ['Card', '15 8 12 8', '1,10 12,1 118,1 126,9 126,47 118,55 12,55 1,46 z', '12,1 118,1 126,9 126,47 118,55 12,55'],
  ['ShadowCard', '12 8 15 11', '1,9 9,1 115,1 126,9 126,48 116,58 9,58 1,47 z', '1,47 1,9 9,1 115,1'],
  ['SingleBookQuote', '44 7 44 7', '0,0 188,0 188,54 0,54 z', '23,1 5,27 23,53 165,1 183,27 165,53'],
  [
    'CurlyBracket',
    '27.4 13 27.4 13',
    '0,0 154.8,0 154.8,66 0,66 z',
    '17.4,5 14,5 9,10 9,28 4,33 17.4,61 14,61 9,56 9,38 4,33 137.4,5 140.8,5 145.8,10 145.8,28 150.8,33 137.4,61 140.8,61 145.8,56 145.8,38 150.8,33',
  ],
  [
    'DoubleQuote',
    '32 10 32 10',
    '0,0 164,0 164,60 0,60 z',
    '6.4,32 8,30.4 9.6,32 8,33.6 6.4,32 z 7,32 8,31 9,32 8,33 7,32 z 6.4,32 10.4,25.2 12.4,32 14,30.4 15.6,32 14,33.6 12.4,32 z 13,32 14,31 15,32 14,33 13,32 z 12.4,32 16.4,25.2 154.4,28 156,26.4 157.6,28 156,29.6 154.4,28 z 155,28 156,27 157,28 156,29 155,28 z 157.6,28 153.6,34.8 148.4,28 150,26.4 151.6,28 150,29.6 148.4,28 z 149,28 150,27 151,28 150,29 149,28 z 151.6,28 147.6,34.8',
  ],
  [
    'DoubleBookQuote',
    '47 7 47 7',
    '0,0 194,0 194,54 0,54 z',
    '13,1 5,27 13,53 19,1 11,27 19,53 181,1 189,27 181,53 175,1 183,27 175,53',
  ],
  ['RoundBracket', '22 7 22 7', '0,0 144,0 144,54 0,54 z', '11,1 11,53 133,1 133,53'],
  ['SquareBracket', '25 11 25 11', '0,0 150,0 150,62 0,62 z', '15,5 5,5 5,57 15,57 135,5 145,5 145,57 135,57'],
  [
    'SquareQuote',
    '30.11 22.54 30.11 22.54',
    '0,0 160.22,0 160.22,85.08 0,85.08 z',
    '20.11,5 5,5 5,33.85 140.11,80.08 155.22,80.08 155.22,51.23',
  ],
  ['Bookmark', '63.17 22 12 22', '2.75,1 174.17,1 174.17,83 2.75,83 51.61,42 z'],
  ['DoubleCircle', '25.39 55.39 25.39 55.39', '1,75.39 75.39,1 149.78,75.39 75.39,149.78 1,75.39 z'],
  ['Flag', '32 8 12 8', '1,28 21,1 143,1 143,55 21,55 z'],
  ['Trapezoid', '23.98 8 23.98 8', '1.3,55 15.28,1 132.67,1 146.65,55 z'],
  ['TrapezoidInverse', '23.98 8 23.98 8', '15.28,55 1.3,1 146.65,1 132.67,55 z'],
  ['Decision', '32.83 58.83 32.83 58.83', '1.41,78.83 82.83,1.41 164.24,78.83 82.83,156.24 z'],
  ['ManualInput', '12 25.63 12 8', '1,25.23 5.54,19.9 118.46,1.73 123,5.6 123,68.03 118.4,72.63 5.6,72.63 1,68.03 z'],
  ['PredefinedProcess', '30 8 30 8', '1,1 159,1 159,55 1,55 z', '1,1 159,1 159,55 1,55 z 19,1 19,55 141,1 141,55'],
  [
    'Database',
    '12 34 12 20.5',
    '1,13.5 62,1 123,13.5 123,81 62,93.5 1,81 z',
    '1,13.5 62,1 123,13.5 123,81 62,93.5 1,81 z 1,13.5 62,26 123,13.5',
  ],
  ['Document', '12 8 12 15', '1,1 123,1 123,58.5 62,58.5 1,58.5 z'],
  [
    'MultiDocument',
    '12 16 20 16',
    '1,9 123,9 123,67 62,67 1,67 z',
    '1,9 123,9 123,67 62,67 1,67 z 5,5 127,5 127,63 9,1 131,1 131,59',
  ],
  ['Delay', '12 8 17.72 8', '1,9 9,1 101.72,1 128.72,28 101.72,55 9,55 1,47 z'],
  ['Data', '23.98 8 23.98 8', '4.8,55 2.18,51.61 14.4,4.39 18.78,1 143.15,1 145.77,4.39 133.55,51.61 129.17,55 z'],
  ['OnPageReference', '11 78 11 6', '29,39 61,7 93,39 61,71 29,39 z'],
  ['OffPageReference', '11 72 11 6', '29,1 93,1 93,33 61,65 29,33 z'],
  ['CircleCompact', '17.39 47.39 17.39 47.39', '1,67.39 67.39,1 133.78,67.39 67.39,133.78 1,67.39 z'],
  ['BookmarkCompact', '32 8 12 8', '1,1 143,1 143,55 1,55 21,28 z'],
  ['LabelCompact', '12 8 32 8', '143,28 123,1 1,1 1,55 123,55 z'],
  ['LeftArrowCompact', '26 18 12 18', '1,38 31,1 31,11 137,11 137,65 31,65 31,75 z'],
  ['RightArrowCompact', '12 18 26 18', '137,38 107,1 107,11 1,11 1,65 107,65 107,75 z'],
  ['DecisionCompact', '48.64 37.18 48.64 37.18', '2,57.18 98.64,1.15 195.28,57.18 98.64,113.2 z'],
])('%s', (name, paddings, path, borderPath) => {
  // 'Rect' shows how the numbers hang together: paddings of 10 + 2 and 6 + 2 around 100 by 40 give
  // a node of 124 by 56. The path runs along the middle of the border, 1 inside the node, hence
  // from 1 to 123 and from 1 to 55.
  const description = describeTopicNodeShape(shapeNamed(name), settingWith({}))
  const { left, top, right, bottom } = description.paddings
  expect([left, top, right, bottom].map(rounded).join(' ')).toBe(paddings)
  expect(endPointsOf(description.path)).toBe(path)
  // Without a border path of its own the description yields undefined, which matches the missing
  // fourth entry in the table. A shape that gains or loses a separate border path fails here.
  expect(description.borderPath && endPointsOf(description.borderPath)).toBe(borderPath)
})

it.each([
  ['Card', '12.1,54 5.1,47 5.1,9 12.1,2 12.1,0 0,10 0,46 12.1,56 z'],
  ['ShadowCard', '115,2 122,9 122,47 115,54 9,54 2,47 0,47 9,59 116,59 127,48 127,9 115,0 z'],
] as const)('the area of a %s is drawn in the color of a border that is there', (name, area) => {
  // One text per decorative area, or undefined if the shape has no such areas at all. The next
  // three expectations tell these cases apart.
  const areaWith = (changes: Partial<ShapeSetting>) =>
    describeTopicNodeShape(shapeNamed(name), settingWith(changes)).decorativeShapes?.map(({ path }) =>
      endPointsOf(path),
    )
  expect(areaWith({})).toEqual([area])
  // With a width of 0 the area is still there, but its path is empty and so gives an empty text.
  // With the pattern 'none' the list itself is missing.
  expect(areaWith({ lineWidth: 0 })).toEqual([''])
  expect(areaWith({ nodeBorderLinePattern: 'none' })).toBeUndefined()
})

it.each([
  ['PredefinedProcess', 3],
  ['Database', 2],
  ['MultiDocument', 3],
] as const)('a %s without a border falls into %d areas', (name, count) => {
  // Counts the closed pieces of the outline. With a visible border the inner lines are in
  // `borderPath`, and the outline is a single piece; without one, the outline itself has to show
  // the parts, so it falls into several.
  const areasWith = (changes: Partial<ShapeSetting>) =>
    describeTopicNodeShape(shapeNamed(name), settingWith(changes)).path.filter(command => command === 'close').length
  expect(areasWith({})).toBe(1)
  expect(areasWith({ nodeBorderLinePattern: 'none' })).toBe(count)
  // A fully transparent border counts as none, even though its pattern is still 'solid'.
  expect(areasWith({ borderOpacity: 0 })).toBe(count)
})

it('there are all shapes, in the order of the panel, and callouts can have boxes, but no lines', () => {
  // Comparing arrays checks the order too, so a class that has no shape, or stands in another
  // place than in `TopicShapeClass`, fails.
  expect(topicNodeShapeExtensions.registeredTopicNodeShapeClasses).toEqual(Object.values(TopicShapeClass))
  const idsForCallouts = shapes.filter(([, shape]) => shape.suitsCallouts).map(([id]) => id)
  const { Rect, Ellipse, Card, Underline } = TopicShapeClass
  // Other shapes may suit callouts as well: `arrayContaining` asks just for these three, in any
  // order.
  expect(idsForCallouts).toEqual(expect.arrayContaining([Rect, Ellipse, Card]))
  expect(idsForCallouts).not.toContain(Underline)
})

describe('a diamond', () => {
  // The rows reach both limits and the middle. Around 20 by 200 the angle would be 15 * 10 = 150
  // degrees and is held at 70; around 20 by 40 it would be 15 * 2 = 30 and is raised to 45. The
  // wide content ends at the lower limit of 20.
  it.each([
    [200, 20, 20],
    [20, 200, 70],
    [20, 40, 45],
  ])('around %d by %d has edges of %d degrees', (width, height, degrees) => {
    const { path } = describeTopicNodeShape(
      shapeNamed('Diamond'),
      settingWith({ contentSize: { width, height }, basePaddings: insetsOf(0) }),
    )
    // Relies on the outline starting at the left corner and going to the top one next.
    const [left, top] = polylinesOfPath(path, 0, 1)[0]!
    // `y` grows downwards, so the top corner has the smaller `y`, and the differences are taken in
    // opposite order to get a positive angle. The border of 2 does not disturb it, since its share
    // along both axes has the same slope as the edge.
    expect((Math.atan2(left!.y - top!.y, top!.x - left!.x) * 180) / Math.PI).toBeCloseTo(degrees, 1)
  })
})

describe('every shape', () => {
  const contentSizes: readonly Size[] = [
    { width: 8, height: 17 },
    { width: 90, height: 17 },
    { width: 300, height: 34 },
    { width: 150, height: 140 },
    { width: 30, height: 200 },
  ]
  // 5 sizes, 2 topic classes, compact or not, and 3 border widths make 60 settings for each shape.
  // `isCompact` also decides about the hand-drawn border, so these two vary together and not
  // independently.
  const settings = contentSizes.flatMap(contentSize =>
    (['centralTopic', 'subTopic'] as const).flatMap(topicClass =>
      [true, false].flatMap(isCompact =>
        [0, 1, 4].map(lineWidth => {
          const basePaddings = nodePaddingsFor(topicClass, isCompact)
          return settingWith({ contentSize, basePaddings, lineWidth, isBorderHandDrawn: isCompact })
        }),
      ),
    ),
  )

  it.each(shapes)('%s keeps its border off the text', (_id, shape) => {
    for (const setting of settings) {
      // Shapes that draw their border along the outline have no `borderPath`; then the outline is
      // what must not touch the text.
      const { paddings, path, borderPath = path } = describeTopicNodeShape(shape, setting)
      // The place of the text within the node: the left and top paddings lead to its corner.
      const text = { x: paddings.left, y: paddings.top, ...setting.contentSize }
      // A line of text leaves half a unit free on its own.
      const { topLeft, topRight, bottomRight, bottomLeft } = cornersOf(
        inset(text, insetsOf(0.5 - setting.lineWidth / 2)),
      )
      // The first corner comes again at the end, so that the left side is tested as well.
      const sides = [topLeft, topRight, bottomRight, bottomLeft, topLeft]
      // After `slice(1)` the index lags one behind, so `sides[index]` is the corner before
      // `corner`, and the two make up one side.
      const crossings = sides
        .slice(1)
        .flatMap((corner, index) => intersectionsOfPathWithSegment(borderPath, sides[index]!, corner, 0.01))
      // The setting becomes the message, since the title names just the shape and not which of its
      // settings failed.
      expect(crossings, JSON.stringify(setting)).toEqual([])
    }
  })
})

// Texts with a width of their own must break where they always did.
it.each<[number, readonly (keyof typeof TopicShapeClass)[]]>([
  [176, ['Rect', 'RoundedRect', 'VerticalHexagon', 'RoundedHexagon', 'SingleBreakAngle', 'Card', 'ShadowCard']],
  [
    176,
    ['CircleCompact', 'DoubleCircle', 'Decision', 'ManualInput', 'PredefinedProcess', 'ManualOperation', 'Database'],
  ],
  [176, ['Document', 'MultiDocument', 'Delay', 'Data', 'OnPageReference', 'OffPageReference']],
  [180, ['Underline', 'DoubleUnderline']],
  [118.59, ['Circle', 'Drop', 'DropCompact']],
  [152.44, ['HorizontalHexagon']],
  [170.5, ['Stack']],
  [112, ['SingleBookQuote']],
  [106, ['DoubleBookQuote']],
  [156, ['RoundBracket']],
  [150, ['SquareBracket', 'CurlyBracket']],
  [139.78, ['SquareQuote']],
  [136, ['DoubleQuote']],
  [83.83, ['Star']],
  [139.93, ['Shield']],
  [102.5, ['Cloud']],
  [89.47, ['CutDiamond', 'CutDiamondCompact']],
  [119.79, ['Label']],
  [112.16, ['Heart']],
  [119.64, ['LeftArrow', 'RightArrow']],
  [72.95, ['StarCompact']],
  [83.16, ['CloudCompact']],
  [111.99, ['HeartCompact']],
  [124.53, ['ShieldCompact']],
])('a node of 200 has room for a text of %d: %s', (contentWidth, names) => {
  // `measureNodeContent` answers null below, so these widths have to come about without measuring
  // any text. For 'Stack' the paddings are subtracted: 200 - 12 - 17.5 = 170.5. 'Data' arrives at
  // 176 = 200 - 2 * (10 + 2), which leaves its slanted sides out of account.
  const request = { ...settingWith({}), targetNodeWidth: 200, preferredWidthSource: 'custom' } as const
  for (const name of names) {
    const shape = shapeNamed(name)
    // A shape that does not define `contentWidth` is tested with the width between its paddings.
    const computeWidth = shape.contentWidth ?? contentWidthBetweenPaddings
    expect(computeWidth({ ...request, measureNodeContent: () => null }, shape), name).toBeCloseTo(contentWidth)
  }
})

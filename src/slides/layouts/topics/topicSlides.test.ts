/*
 * Checks topic slides from outline to finished boxes. Small outlines go through `slidesOf`, whose
 * `template` shows the layout, while `at(start)` gives the slide as presented, with its animations
 * and scrolling. Most expectations find boxes by topic id, so the ids in the outlines and in the
 * assertions must match.
 */
import { expect, it } from 'vitest'
import { bottomOf, rightOf } from '../../../basics/geometry/rect'
import type { OutlineTopic } from '../../content/outlineProvider'
import { decomposeTransformList } from '../../records/transformList'
import { boxIn, entranceOf, picture, type SlideOrder, slidesOf } from '../slides.fixture'

const start = { kind: 'startOfTopic' } as const
/**
 * Puts the topic below a root. As the central topic it could not yield to its note, and its parts
 * would rise instead of fading in.
 */
const under = (topic: Partial<OutlineTopic>) => ({ id: 'root', children: [{ id: 't', ...topic }] })
const words = (count: number) => 'word '.repeat(count).trim()

it('raises the parts of the opening slide in turn, while on other slides all but the title fade in', () => {
  const topic = { id: 't', labels: ['label'] }
  expect(entranceOf(slidesOf('topic', topic).at(start))).toEqual([
    'transition (+0, 1.75): title:t transform',
    'transition (+0, 2.5): title:t opacity',
    'transition (+0.75, 1.75): label-list:t transform',
    'transition (+0.75, 2.5): label-list:t opacity',
  ])
  // The same topic one level down: its title is missing from the list, since the fade leaves it
  // out.
  expect(entranceOf(slidesOf('topic', under(topic)).at(start))).toEqual([
    'postTransition (+0.75, 1): label-list:t opacity',
  ])
  expect(entranceOf(slidesOf('epilogue', { id: 't' }).at(start))).toEqual([])
})

it('scrolls a long note step by step, and back before the slide is left', () => {
  const slide = slidesOf('topic', { id: 't', note: { plainText: words(400) } }).at(start)
  expect(slide.multistepBoxes).toEqual(['topic:content-group:t'])
  // Leaving sets the offset back to 0.
  expect(slide.leavingAnimations?.[0]?.finalState).toEqual({
    boxes: [{ id: 'topic:content-group:t', scrollOffset: 0 }],
  })
  expect(boxIn(slide, 'watermark', 'svg-template').transformOrigin).toBe('100% 0%')
})

it.each([{}, { image: picture(400, 400) }])(
  'scrolls a long note below the header, which it would run through',
  image => {
    // The topic sits two levels down, so that its parent "night" supplies the header whose
    // underline is measured below.
    const night = { id: 'night', children: [{ id: 't', title: 'Stars', note: { plainText: words(400) }, ...image }] }
    const { template } = slidesOf('topic', { id: 'root', children: [night] })
    const column = boxIn(template, 'content-group:t', 'group').absBounds
    expect(column.y).toBeCloseTo(bottomOf(boxIn(template, 'header-underline:night', 'shape').absBounds))
    expect(bottomOf(column)).toBe(template.height)
  },
)

it('places a short title left of its note where the theme asks for it, over the brick', () => {
  const slideOf = (title: string) =>
    slidesOf('topic', under({ title, note: { plainText: 'note' } }), { appearance: 'hubble-bubble' }).at(start)
  const slide = slideOf('Short')
  // A missing brick gives an edge of 0, which the title can't lie left of, so the test then fails
  // rather than passing by accident.
  const brickEdge = slide.boxes.find(box => box.id.endsWith('vertical-dark-green'))?.bounds.width ?? 0
  const title = boxIn(slide, 'title:t', 'group').absBounds
  expect(title.x + title.width).toBeLessThan(brickEdge)
  expect(boxIn(slide, 'note:t', 'text').absBounds.x).toBeGreaterThan(brickEdge)
  // One character past the limit of 24, the title is no longer placed left.
  expect(slideOf('x'.repeat(25)).titlePlacement).toBeUndefined()
})

it.each(['16:9', '4:3'] as const)('lets no bubble lie under a note beside its title on a %s slide', size => {
  const order = { appearance: 'hubble-bubble', size } as const
  const slide = slidesOf('topic', under({ title: 'Short', note: { plainText: words(400) } }), order).at(start)
  const bubbles = slide.boxes.filter(box => box.contentType === 'background-shape')
  const leftEdges = bubbles.map(({ bounds, transform }) => {
    const { translate, scale } = decomposeTransformList(transform)
    // Bounds lie at the origin and scaling is about the centre, so a shrunken shape's left edge
    // moves inwards: width 200, scale 0.5 and translation 100 give 100 + 50 = 150.
    return translate.x + ((1 - scale.x) * bounds.width) / 2
  })
  // Needed before the next line: `Math.min` of an empty list is Infinity, which would pass.
  expect(leftEdges).toHaveLength(3)
  expect(Math.min(...leftEdges)).toBeGreaterThan(rightOf(boxIn(slide, 'note:t', 'text').absBounds))
})

it('tells how much of the topic it shows', () => {
  const markers = Array.from({ length: 9 }, () => ({ imageSource: 'marker.svg' }))
  const { template } = slidesOf('topic', {
    id: 't',
    markers,
    labels: ['a'],
    image: picture(500, 500),
    note: { html: '<b>only markup</b>' },
  })
  // Order counts here. Nine markers are reported as partial, and the note that has markup alone
  // gets no entry.
  expect(template.contentFeatures?.map(({ kind, integrity }) => `${kind} ${integrity}`)).toEqual([
    'image full',
    'title full',
    'markers partial',
    'labels full',
  ])
})

// Shape alone doesn't decide: 1200 by 500 goes above the title, yet the small 300 by 100, wider
// still in proportion, goes left. On a portrait slide even 1200 by 900 goes above.
it.each<[string, number, number, SlideOrder]>([
  ['left', 1200, 900, {}],
  ['aboveTitle', 1200, 500, {}],
  ['left', 300, 100, {}],
  ['aboveTitle', 1200, 900, { size: '9:16' }],
])('puts a picture %s when it is %i by %i', (placement, width, height, order) => {
  const { template } = slidesOf('topic', { id: 't', image: picture(width, height) }, order)
  const [image, title] = [boxIn(template, 'image:t', 'image').absBounds, boxIn(template, 'title:t', 'group').absBounds]
  // Both directions are compared, so a picture that is left of the title as well as above it
  // fails.
  expect([image.x + image.width <= title.x, image.y + image.height <= title.y]).toEqual([
    placement === 'left',
    placement !== 'left',
  ])
  expect(image.width / image.height).toBeCloseTo(width / height)
})

it('lets a full picture settle before the title rises over it', () => {
  const slide = slidesOf('topic', { id: 't', image: picture(400, 400), topicSlideImagePlacement: 'full' }).at(start)
  // The 400 square is enlarged four times, to a width of 1600, and starts at the slide's corner.
  expect(boxIn(slide, 'image:t', 'image').bounds).toEqual({ x: 0, y: 0, width: 1600, height: 1600 })
  // The title's steps wait for `scaleDownImage`, which the picture's own steps lead to.
  expect(entranceOf(slide)).toEqual([
    'postTransition (+0, 2.5) → scaleDownImage: image:t opacity',
    'postTransition (+0, 1.75) → scaleDownImage: image:t transform',
    'scaleDownImage (+0, 1.75): title:t transform',
    'scaleDownImage (+0, 2.5): title:t opacity',
  ])
})

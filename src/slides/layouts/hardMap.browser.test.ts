/*
 * Builds one outline of awkward titles, pictures and list lengths, lays it out in each appearance
 * and slide size, and checks the resulting slides as data. `hardMap` makes the outline, `ordersOf`
 * turns it into pairs of slide type and topic id, and `strayTextsOf` walks a slide's boxes for
 * texts off its edge. A second test pins down one long word in a lyric list. The tests share the
 * topic counter and the measurer, and the fonts have to be loaded before either test measures.
 */
import { beforeAll, expect, it } from 'vitest'
import { inset, insetsOf } from '../../basics/geometry/insets'
import { isRectInside } from '../../basics/geometry/rect'
import { imagePlacements, slideAppearanceIds, slideSizeIds } from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { OutlineTopic } from '../content/outlineProvider'
import type { Box, GroupBox } from '../records/box'
import { filterBoxes } from '../records/boxTree'
import type { SlideType } from '../records/requests'
import type { Slide } from '../records/slide'
import { makeTextMeasurer, rememberingMeasurer } from '../text/textMeasurer'
import { slideFontFacesOf } from '../themes/slideFonts'
import { variantOf } from './slideComposer'
import { boxIn, picture, slidesOf, themes } from './slides.fixture'

const TITLES = [
  '',
  'Three hundred letters in words of no great length. '.repeat(6).slice(0, 300),
  `https://example.org/${'unbreakable'.repeat(9)}`,
  '今晚抬头看星空远离城市灯光带上毛毯和热茶'.repeat(2),
  'انظر إلى السماء هذه الليلة بعيدا عن أضواء المدينة',
  '🌙🔭🪐'.repeat(16),
]

/**
 * Never reset, so ids stay unique over the maps of all test cases, and the round of titles goes on
 * where the previous map stopped.
 */
let lastId = 0
/** The hard titles go round, and so meet every place of every layout in one theme or another. */
function topic(attributes: Partial<OutlineTopic> = {}): OutlineTopic {
  lastId++
  // The first topic is `t1` with the title at index 1; `t6` wraps round to index 0, the empty
  // title. The attributes come last, so a title given there wins over the one whose turn it is.
  return { id: `t${lastId}`, title: TITLES[lastId % TITLES.length], ...attributes }
}

/**
 * Six topics in a row get all six hard titles, wherever the round stands. From the seventh on they
 * are called 'Plain', 34 of them in a list of 40, unless the attributes bring a title.
 */
const several = (count: number, attributes?: Partial<OutlineTopic>) =>
  Array.from({ length: count }, (_, index) =>
    topic({ ...(index >= TITLES.length && { title: 'Plain' }), ...attributes }),
  )
const pictured = { title: '', image: picture(900, 600) }
const panorama = { title: '', image: picture(2000, 300) }

function hardMap(): OutlineTopic {
  const extras = { labels: TITLES, note: { plainText: TITLES.join('\n') }, hyperlink: { href: 'x', type: 'webpage' } }
  const lists = (['brace-list', 'bullet-list', 'lyric-list', 'fishbone', 'timeline'] as const).flatMap(layout => [
    topic({
      preferredDefaultListSlideLayout: layout,
      children: [topic({ children: several(2) }), topic({ children: several(7) })],
    }),
    topic({ preferredDefaultListSlideLayout: layout, children: several(40) }),
  ])
  // Made ahead of the root, because the summaries refer to these ids. The cube gives the end
  // indices 0, 1 and 8, so the three ranges start at the same child and nest in one another.
  const summaryTopics = several(3)
  return topic({
    ...extras,
    summaryTopics,
    summaries: summaryTopics.map(({ id }, index) => ({ topicId: id, startIndex: 0, endIndex: index ** 3 })),
    children: [
      ...lists,
      topic({ children: several(1, { ...extras, markers: [{ imageSource: 'marker.svg' }] }) }),
      topic({ title: 'A note', ...extras }),
      ...imagePlacements.map(placement => topic({ image: pictured.image, topicSlideImagePlacement: placement })),
      ...[pictured, panorama].flatMap(only => [
        topic({ ...only, children: several(6) }),
        topic({ ...only, children: several(1) }),
        topic({ title: TITLES[2], children: several(1, only) }),
      ]),
      topic({ title: TITLES[1], children: several(40, pictured) }),
      topic({ ...pictured, children: several(2, panorama) }),
    ],
  })
}

/** Of a long list only the first few topics get slides of their own. */
function ordersOf({ id, children = [], summaryTopics = [] }: OutlineTopic, depth = 0): [SlideType, string][] {
  const own: [SlideType, string][] =
    children.length > 0
      ? [
          ['topic', id],
          ['list', id],
        ]
      : [['topic', id]]
  // The root passes on all its children. Below it the limit is 3 - depth: two at depth 1, one at
  // depth 2 and none at depth 3, where the recursion ends.
  return [
    ...own,
    ...summaryTopics.map((summary): [SlideType, string] => ['summary', summary.id]),
    ...children.slice(0, depth === 0 ? undefined : 3 - depth).flatMap(child => ordersOf(child, depth + 1)),
  ]
}

/** Texts that reach beyond the slide in a direction in which no group of theirs scrolls. */
function strayTextsOf(
  slide: Slide,
  boxes: readonly Box[] = slide.boxes,
  scrolling: readonly GroupBox[] = [],
): string[] {
  return boxes.flatMap(box => {
    if (box.contentType === 'group')
      return strayTextsOf(slide, box.children, box.overflow === 'scroll' ? [...scrolling, box] : scrolling)
    // In the '-head' layouts, titles of topics other than the slide's own may lie beyond its edge.
    const isSibling =
      slide.layout.endsWith('-head') && box.roles.includes('title') && !box.id.endsWith(`:${slide.topicId}`)
    if (box.contentType !== 'text' || isSibling) return []
    // A scrolling group opens a direction if its content is larger than its bounds there;
    // otherwise a text has one unit of leeway. A group 900 high with content 1400 high, but no
    // wider than itself, opens the vertical alone.
    const roomX = scrolling.some(group => group.contentWidth > group.bounds.width) ? 1e9 : 1
    const roomY = scrolling.some(group => group.contentHeight > group.bounds.height) ? 1e9 : 1
    const room = inset({ x: 0, y: 0, width: slide.width, height: slide.height }, insetsOf(-roomX, -roomY))
    return isRectInside(room, box.absBounds) ? [] : [`${box.id} at ${JSON.stringify(box.absBounds)}`]
  })
}

// The same few titles come again and again, and all fonts are there before the first is measured.
const measurer = rememberingMeasurer(makeTextMeasurer())

beforeAll(async () => {
  const faces = Object.values(themes).flatMap(slideFontFacesOf)
  const loaded = faces.map(({ family, source, weight, style }) =>
    new FontFace(family, source.replace('/fernwing', '/resources/fernwing'), { weight: String(weight), style }).load(),
  )
  // A single face that fails to load rejects the whole hook, so nothing is measured in a fallback
  // font by mistake.
  for (const face of await Promise.all(loaded)) document.fonts.add(face)
})

it.each(slideAppearanceIds.flatMap(appearance => slideSizeIds.map(size => ({ appearance, size }))))(
  'lays a hard map out in $appearance at $size',
  ({ appearance, size }) => {
    const root = hardMap()
    const variants = new Set<string>()
    for (const [type, topicId] of ordersOf(root)) {
      const { content, listSlide, at } = slidesOf(type, root, { topicId, appearance, size, measurer })
      const slide = type === 'list' ? listSlide(0) : at({ kind: type === 'topic' ? 'startOfTopic' : 'startOfSummary' })
      const variant = variantOf(slide, content).id
      variants.add(variant)
      // Nested and background boxes count too: an id has to be unique on the whole slide.
      const ids = filterBoxes([...slide.boxes, ...slide.backgroundBoxes], () => true).map(box => box.id)
      // The slide has to be plain data. A property set to undefined is dropped here, and the
      // strict comparison below then fails.
      const json = JSON.stringify(slide)
      expect(strayTextsOf(slide), variant).toEqual([])
      expect(new Set(ids).size, variant).toBe(ids.length)
      // A number that isn't finite would come back as null; half an emoji is escaped.
      expect(JSON.parse(json), variant).toStrictEqual(slide)
      // Numbers inside path strings survive the round trip as text, hence the search for their
      // names. A text cut within an emoji ends in the first half of a surrogate pair, d800 to
      // dbff, which the last alternative matches.
      expect(json, variant).not.toMatch(/NaN|Infinity|\\ud[89ab]/)
    }
    // The exact count fails when a change to the map or to the layout rules leaves a variant
    // unreached, even if the slides that were made all pass.
    expect(variants.size).toBe(size === '16:9' || size === '4:3' ? 16 : 12)
  },
)

it("keeps a lyric on its line, and clear of its link's icon, when it loses its emphasis", () => {
  const hyperlink = { href: 'x', type: 'webpage' }
  // Together with the icon it just fits.
  const lyric = topic({ title: 'Donaudampfschifffahrtsgesellschaftskapitän', hyperlink })
  const root = topic({ preferredDefaultListSlideLayout: 'lyric-list', children: [lyric, topic()] })
  const { template } = slidesOf('list', root, { topicId: root.id, measurer })
  // Two text boxes carry the lyric's id, and either could wrap without the other.
  const lineCountOf = (part: string) => boxIn(template, `${part}:${lyric.id}`, 'text').lineCount
  expect([lineCountOf('title-text'), lineCountOf('shadow-title-text')]).toEqual([1, 1])
})

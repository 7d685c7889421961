/*
 * Checks the list slides as built: a fixture turns a small topic tree into a template and numbered
 * slides, and each test finds boxes in them by id. The first block runs one scrolling check over
 * eight layouts; the later ones pin down a single rule each, such as a font size, a cut title or
 * the steps of an entrance. Text goes through a fixed-width measurer, so line counts and heights
 * follow from the number of characters. The topic under test has the id 't', and its subtopics are
 * 's0', 's1' and so on, which is what the box ids in the assertions rely on.
 */
import { describe, expect, it, vi } from 'vitest'
import { bottomOf, centerOf, rightOf } from '../../../basics/geometry/rect'
import type { OutlineTopic } from '../../content/outlineProvider'
import { filterBoxes, findBoxById } from '../../records/boxTree'
import type { SlideLayoutId } from '../../records/layoutIds'
import type { SlideType } from '../../records/requests'
import type { Slide } from '../../records/slide'
import { decomposeTransformList } from '../../records/transformList'
import { fixedWidthMeasurer } from '../../text/fixedWidthMeasurer.fixture'
import type { TextMeasurer } from '../../text/textMeasurer'
import { boxIn, entranceOf, picture, type SlideOrder, slidesOf, subtopics } from '../slides.fixture'

/**
 * Here 't' is the root, so its list stands on a slide of its own.
 */
const listOf = (layout: SlideLayoutId, children: OutlineTopic[], order?: SlideOrder) =>
  slidesOf('list', { id: 't', preferredDefaultListSlideLayout: layout, children }, order)
/**
 * Here 't' is the second child of a root that has the layout, so its list is drawn within its
 * parent's fishbone or timeline.
 */
const headOf = (layout: SlideLayoutId, children: OutlineTopic[]) =>
  slidesOf('list', {
    id: 'root',
    preferredDefaultListSlideLayout: layout,
    children: [{ id: 'first' }, { id: 't', children }],
  })
const listIn = (slide: Slide) => boxIn(slide, 'subtopic-list-group:t', 'group')
/**
 * Each word takes four characters and a space, and the last space is trimmed: 12 words make 59
 * characters.
 */
const words = (count: number) => 'word '.repeat(count).trim()

describe.each<[string, (children: OutlineTopic[]) => ReturnType<typeof slidesOf>]>([
  ['a brace list', children => listOf('brace-list', children)],
  ['a bullet list', children => listOf('bullet-list', children)],
  ['a lyric list', children => listOf('lyric-list', children)],
  ['a tree chart', children => listOf('brace-list', children, { size: '9:16' })],
  ['a fishbone', children => listOf('fishbone', children)],
  ['a timeline', children => listOf('timeline', children)],
  ['the head of a fishbone', children => headOf('fishbone', children)],
  ['the head of a timeline', children => headOf('timeline', children)],
])('%s', (_name, slidesFor) => {
  it('scrolls each subtopic into view in its turn, hides all of the later ones, and leaves its template alone', () => {
    const { template, listSlide } = slidesFor(subtopics(20))
    // A deep copy, because comparing the template with itself would pass even if building a slide
    // had changed it in place.
    const before = structuredClone(template)
    for (const index of [0, 7, 19]) {
      const slide = listSlide(index)
      const { bounds, contentHeight, scrollOffset = 0, children } = listIn(slide)
      const title = boxIn(slide, `title:s${index}`, 'group').bounds
      // A list taller than its box has to scroll down, so the title is checked along y. Otherwise
      // the same check runs along x, which covers the lists that scroll sideways.
      const [axis, side] = contentHeight > bounds.height ? (['y', 'height'] as const) : (['x', 'width'] as const)
      expect(title[axis]).toBeGreaterThanOrEqual(scrollOffset)
      expect(title[axis] + title[side]).toBeLessThanOrEqual(scrollOffset + bounds[side])

      // The number comes from the end of the id. A child without one, such as a brace, gives NaN,
      // and NaN > index is false, so it is not expected to be hidden.
      const later = children.filter(({ id }) => Number(/:s(\d+)$/.exec(id)?.[1]) > index).map(box => box.id)
      expect(children.filter(box => box.opacity === 0).map(box => box.id)).toEqual(later)
      // Both sides are sorted, as the order of the states does not matter here. The sort changes
      // `later` in place, so it has to come after the comparison above, which needs the order of
      // the children. At index 19 nothing is left to hide, and missing states count as an empty
      // list.
      expect(slide.presenterPerspectiveStates?.boxes?.map(box => box.id).sort() ?? []).toEqual(later.sort())
    }
    expect(template).toEqual(before)
  })
})

// A title of 12 words wraps on a portrait slide, so the middle of the subtopic and the level of
// its line can differ; the bead has to follow the line.
it('puts the bead of a long subtopic at the line that leads to it', () => {
  const order = { appearance: 'shape-for-you', size: '9:16' } as const
  const list = listIn(listOf('brace-list', subtopics(2, { title: words(12) }), order).listSlide(1))
  const beads = filterBoxes(list.children, box => box.contentType === 'background-shape')
  // A bead is placed by its transform, so its level is the translation plus half its height: moved
  // down by 100 and 20 high, it sits at 110.
  const levels = beads.map(({ bounds, transform }) => decomposeTransformList(transform).translate.y + bounds.height / 2)
  const lines = filterBoxes(list.children, box => box.roles.includes('indicator'))
  // The comparison function matters, since a plain sort would order numbers as text and put 1000
  // before 200. The lines are not sorted, so they are expected from top to bottom already.
  expect(levels.sort((a, b) => a - b)).toEqual(lines.map(line => centerOf(line.bounds).y))
})

it('looks for the cuts of long titles in one size alone, the one that it chooses', () => {
  // Collects the font of each measured text that ends in three dots, which marks a trial cut.
  // Cutting at every size tried would leave several fonts in the set.
  const fontsOfCuts = new Set<string>()
  const measurer: TextMeasurer = {
    ...fixedWidthMeasurer,
    measureText(text, style, options) {
      if (text.endsWith('...')) fontsOfCuts.add(style.font)
      return fixedWidthMeasurer.measureText(text, style, options)
    },
  }
  listOf('brace-list', subtopics(10, { title: words(80) }), { size: '9:16', measurer })
  expect(fontsOfCuts.size).toBe(1)
})

it('keeps the first line of the current lyric at the arrow, in its own weight, and dims those before it', () => {
  // The first subtopic gets a title of several lines, while the others keep theirs. This shows
  // that the arrow points at a first line and not at the middle of a title.
  const { listSlide } = listOf('lyric-list', [{ id: 's0', title: words(15) }, ...subtopics(3).slice(1)])
  for (const index of [0, 1, 2]) {
    const slide = listSlide(index)
    const { absBounds, lineCount = 1 } = boxIn(slide, `title-text:s${index}`, 'text')
    // Height divided by the number of lines gives one line, and half of that its middle: a box 120
    // high with 3 lines has it 20 below its top. The absolute bounds leave out scrolling, so the
    // offset is taken off.
    const lineMiddle = absBounds.y + absBounds.height / lineCount / 2 - (listIn(slide).scrollOffset ?? 0)
    expect(lineMiddle).toBeCloseTo(centerOf(boxIn(slide, 'arrow:t', 'shape').bounds).y)
  }
  const opacities = (slide: Slide, part: string) =>
    ['s0', 's1', 's2'].map(id => findBoxById(slide.boxes, `topic:${part}:${id}`)?.opacity)
  // One row for each part, one column for each subtopic. On the slide of s1, the passed s0 has its
  // whole group dimmed, s1 shows its emphasised text in place of the shadow, and s2 still shows
  // its shadow.
  expect(['title', 'title-text', 'shadow-title-text'].map(part => opacities(listSlide(1), part))).toEqual([
    [0.4, 1, 0],
    [0, 1, 0],
    [1, 0, 1],
  ])
  // Beyond the last of the three subtopics, with all of them visible, nothing is being revealed
  // any more and no title stays dimmed.
  expect(opacities(listSlide(4, { numberOfVisibleTopics: 3, numberOfVisitedTopics: 1 }), 'title')).toEqual([1, 1, 1])
})

it.each([
  ['spreads three subtopics over the height', 3, '56px', 900],
  ['shrinks seven until they fit', 7, '40px', 900],
  ['scrolls twenty in the largest size', 20, '56px', 2640],
])('a brace list %s', (_name, count, fontSize, height) => {
  const slide = listOf('brace-list', subtopics(count)).listSlide(0, {
    numberOfVisibleTopics: count,
    inSlideScroll: true,
  })
  expect(boxIn(slide, 'title-text:s0', 'text').fontSize).toBe(fontSize)
  // A precision of -1 accepts a difference of less than 5, so small changes in spacing do not
  // break the test.
  expect(listIn(slide).contentHeight).toBeCloseTo(height, -1)
  // Only the case of 2640 exceeds 900, and there the list has more to show than fits, so its group
  // is named as a box with several steps.
  expect(slide.multistepBoxes).toEqual(height > 900 ? ['topic:subtopic-list-group:t'] : undefined)
})

it('keeps a subtopic of three lines whole, and cuts one of four to two', () => {
  const { template } = listOf('lyric-list', [
    { id: 's0', title: words(24) },
    { id: 's1', title: words(32) },
  ])
  // The first title needs three lines and keeps them. The second would need a fourth, and drops to
  // two and not to three.
  expect(['s0', 's1'].map(id => boxIn(template, `title-text:${id}`, 'text').lineCount)).toEqual([3, 2])
  // The first feature belongs to the parent's title, which is why there are three for two
  // subtopics.
  expect(template.contentFeatures?.map(feature => feature.integrity)).toEqual(['full', 'full', 'partial'])
})

it('measures no text twice', () => {
  // The spy still calls the real measurer, so the layout is unaffected. Each call is turned into a
  // string, and a repeated text, style and options would make the set smaller than the list of
  // calls.
  const measureText = vi.fn(fixedWidthMeasurer.measureText)
  listOf('brace-list', subtopics(9, { title: words(30) }), { measurer: { ...fixedWidthMeasurer, measureText } })
  const asked = measureText.mock.calls.map(call => JSON.stringify(call))
  expect(new Set(asked).size).toBe(asked.length)
})

it("gives each subtopic its own shape and colour, also when its id is part of another's", () => {
  // Reversed, the subtopics are s, s1 and s10, so slide 1 is that of s1 and s10 is still hidden. A
  // lookup that compared only part of an id would mix them up.
  const slide = listOf('brace-list', ['s10', 's1', 's'].map(id => ({ id })).reverse(), {
    appearance: 'shape-for-you',
  }).listSlide(1)
  const shapes = filterBoxes(slide.boxes, box => box.contentType === 'background-shape')
  // The colon anchors the match: ':s1' is not the end of an id that ends in ':s10', nor is ':s'
  // the end of one that ends in ':s1'.
  const shapeOf = (id: string) => shapes.find(shape => shape.id.endsWith(`:${id}`))
  const ids = ['s', 's1', 's10']
  expect(ids.map(id => shapeOf(id)?.opacity)).toEqual([1, 1, 0])
  expect(ids.map(id => boxIn(slide, `indicator:${id}`, 'shape').strokeColor)).toEqual(
    ids.map(id => shapeOf(id)?.fillColor),
  )
  expect(boxIn(slide, 'top-curly-brace:t', 'shape').strokeColor).toBe('#F4B7B8')
})

it('draws the brace first, and then reveals a subtopic before its underline, but only going forward', () => {
  const { listSlide } = listOf('brace-list', subtopics(3), {
    appearance: 'hand-drawn',
    delivery: 'one-by-one-drill-in',
  })
  // The steps are chained by named moments: the braces are made visible, then drawn, and the first
  // subtopic waits for curlyBracesReady.
  expect(entranceOf(listSlide(0))).toEqual([
    'postTransition (+0.75, 1): subtopic-list-group:t opacity',
    'postTransition (+0.5, 0) → curlyBracesVisible: primary-indicator:t opacity',
    'curlyBracesVisible (+0, 1) → curlyBracesReady: primary-indicator:t strokeOffset',
    'postTransition (+0.5, 0) → curlyBracesVisible: top-curly-brace:t opacity, bottom-curly-brace:t opacity',
    'curlyBracesVisible (+0, 1) → curlyBracesReady: top-curly-brace:t strokeOffset, bottom-curly-brace:t strokeOffset',
    'curlyBracesReady (+1, 1): indicator:s0 strokeOffset+opacity',
    'curlyBracesReady (+0, 1): title:s0 opacity',
  ])
  expect(entranceOf(listSlide(1, { numberOfVisibleTopics: 0 }))).toEqual([])
  // With one subtopic visible, s1 is the next to enter. Its starting state has it hidden and its
  // line undrawn, and the condition ties that state to a forward request from this topic's own
  // list slide, so going back does not replay it.
  expect(listSlide(3, { numberOfVisibleTopics: 1 }).additionalEnteringStates).toEqual([
    {
      state: {
        boxes: [
          { id: 'topic:indicator:s1', strokeOffset: 1, opacity: 0 },
          { id: 'topic:title:s1', opacity: 0 },
        ],
      },
      when: { request: 'forward', sourceSlideType: 'list', sourceSlideTopicId: 't' },
    },
  ])
})

it('scrolls a long portrait summary to its last two subtopics before it draws its line', () => {
  // The end index is inclusive: 0 to 11 covers all twelve subtopics.
  const summaries = [{ topicId: 't', startIndex: 0, endIndex: 11 }]
  const { at, template } = slidesOf(
    'summary',
    { id: 'root', children: subtopics(12), summaries, summaryTopics: [{ id: 't', title: words(80) }] },
    { size: '3:4' },
  )
  const { scrollOffset = 0, scrollFaderSize } = boxIn(template, 'summary-content:t', 'group')
  // Of s0 to s11, s10 is the last but one. Its middle has to lie below the fader at the top of the
  // scrolled list, or it would be faded out.
  const firstInView = boxIn(template, 'title:s10', 'group').bounds
  expect(centerOf(firstInView).y - scrollOffset).toBeGreaterThan(scrollFaderSize ?? 0)
  // Scrolling comes first, because the brace starts at subtopicListVisible. The upper part is
  // drawn for 0.75 and the lower one for the remaining 0.25, so that they read as one stroke.
  expect(entranceOf(at({ kind: 'startOfSummary' }))).toEqual([
    'postTransition (+0.5, 1) → subtopicListVisible: summary-content:t scrollOffset',
    'subtopicListVisible (+0.5, 0) → curlyBracesVisible: summary-top-brace:t opacity, summary-bottom-brace:t opacity',
    'curlyBracesVisible (+0, 0.75) → curlyBracesReady: summary-top-brace:t strokeOffset',
    'curlyBracesVisible (+0.75, 0.25) → curlyBracesReady: summary-bottom-brace:t strokeOffset',
    'curlyBracesReady (+0.75, 1): title:t opacity',
  ])
  expect(entranceOf(at({ kind: 'outroOfTopic' }))).toEqual([])
})

it("ends a summarised title at its link's icon, and any other at the brace", () => {
  const summaries = [{ topicId: 't', startIndex: 0, endIndex: 1 }]
  const children = [{ id: 'linked', hyperlink: { href: 'x', type: 'webpage' } }, { id: 'plain' }]
  const { template } = slidesOf('summary', { id: 'root', children, summaries, summaryTopics: [{ id: 't' }] })
  const alignmentOf = (id: string) => boxIn(template, `title-text:${id}`, 'text').textAlignment
  expect(['linked', 'plain'].map(alignmentOf)).toEqual(['leading', 'trailing'])
})

it("ends a title that is only a picture at its link's icon", () => {
  const pictured = { title: '', image: picture(9, 9), hyperlink: { href: 'x', type: 'webpage' } }
  const { template } = listOf('bullet-list', [{ id: 's0', ...pictured }, ...subtopics(3).slice(1)])
  const { bounds, children } = boxIn(template, 'title:s0', 'group')
  // The group has to reach as far as its rightmost child. With an empty title, a width taken from
  // the text alone would leave the icon outside.
  expect(bounds.width).toBeGreaterThanOrEqual(Math.max(...children.map(child => rightOf(child.bounds))))
})

it("clips nothing off a title of full width at the slanted edge of a fishbone's head", () => {
  const { template } = headOf('fishbone', subtopics(2, { title: 'x'.repeat(100) }))
  const { x, width, height } = boxIn(template, 'title:s0', 'group').bounds
  // The edge leans by π/9, or 20 degrees, so a title loses height × tan 20° of its room at the
  // right: about 36 for a title 100 high.
  expect(x + width + height * Math.tan(Math.PI / 9)).toBeLessThanOrEqual(listIn(template).bounds.width)
})

it("lets a long list below a fishbone's spine end under the header", () => {
  // The list of 't' lies one level down, within the fishbone of 'night', so the slide has a header
  // for it to meet.
  const night = {
    id: 'night',
    preferredDefaultListSlideLayout: 'fishbone',
    children: [{ id: 'a' }, { id: 't', children: subtopics(20) }],
  } as const
  const { template } = slidesOf('list', { id: 'root', children: [night] })
  const header = boxIn(template, 'header-underline:night', 'shape').absBounds
  expect(listIn(template).absBounds.y).toBeCloseTo(bottomOf(header))
})

describe('a word that cannot break is cut to its room', () => {
  const title = `https://example.org/${'x'.repeat(200)}`
  // One tree serves two kinds of slide: 't' lies under s0, which puts s0 in the header of its
  // topic slide, and the summary spans s0 as well.
  const branch: OutlineTopic = {
    id: 'root',
    children: [{ id: 's0', title, children: [{ id: 't' }] }],
    summaries: [{ topicId: 'sum', startIndex: 0, endIndex: 0 }],
    summaryTopics: [{ id: 'sum' }],
  }
  // Both 't' and its subtopic carry the long word, so that the parent's title and the subtopic's
  // are both checked on the head.
  const headWithin = (layout: SlideLayoutId) => ({
    id: 'root',
    preferredDefaultListSlideLayout: layout,
    children: [{ id: 't', title, children: [{ id: 's0', title }] }],
  })

  // In these places "innocence" lets no word break.
  it.each<[string, SlideType, OutlineTopic, SlideOrder, string[]]>([
    ['in a header', 'topic', branch, {}, ['s0']],
    ['in a summary', 'summary', branch, { topicId: 'sum' }, ['s0']],
    ['in a portrait summary', 'summary', branch, { topicId: 'sum', size: '9:16' }, ['s0']],
    ["on a fishbone's head", 'list', headWithin('fishbone'), {}, ['t', 's0']],
    ["on a timeline's head", 'list', headWithin('timeline'), {}, ['t', 's0']],
  ])('%s', (_name, type, root, order, ids) => {
    const { template } = slidesOf(type, root, { appearance: 'innocence', ...order })
    for (const id of ids) {
      const { text, absBounds } = boxIn(template, `title-text:${id}`, 'text')
      // The text still starts as the title does and ends in dots, so it was shortened at its end
      // and not emptied.
      expect(text).toMatch(/^https:.*\.\.\.$/)
      expect(rightOf(absBounds)).toBeLessThan(template.width)
    }
  })
})

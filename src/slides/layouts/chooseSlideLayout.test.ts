/*
 * Checks which layout a list slide gets and which variant of it then draws the slide. The first
 * table and the single test call `chooseSlideLayout` directly; the second goes through composed
 * slides, where size and pictures also count. Every case builds on the same small map and changes
 * only what it is about.
 */
import { expect, it } from 'vitest'
import type { OutlineTopic } from '../content/outlineProvider'
import { chooseSlideLayout } from './chooseSlideLayout'
import { variantOf } from './slideComposer'
import { contentOf, picture, type SlideOrder, slidesOf, subtopics } from './slides.fixture'

type Part = Partial<OutlineTopic>
/**
 * One character over the 24 that a brace list allows.
 */
const long = { title: 'x'.repeat(25) }
const pictured = { title: '', image: picture(800, 600) }
/**
 * The children come after the parent's spread, so a parent can't replace them, while a topic's own
 * `children` do replace the two default subtopics.
 */
const mapOf = (topic: Part, parent: Part = {}) => ({
  id: 'root',
  ...parent,
  children: [{ id: 't', children: subtopics(2), ...topic }],
})

// The long title under 'root' still gives a brace list because the central topic skips the length
// check. A lyric list chosen for all-at-once delivery isn't eligible, so the default applies.
it.each<[string, Part, Part, SlideOrder]>([
  ['brace-list', {}, {}, {}],
  ['brace-list', long, {}, { topicId: 'root', delivery: 'all-at-once' }],
  ['lyric-list', { children: subtopics(2, long) }, {}, {}],
  ['bullet-list', long, {}, { delivery: 'all-at-once' }],
  ['bullet-list', { listSlideLayout: 'bullet-list' }, {}, {}],
  ['brace-list', { listSlideLayout: 'lyric-list', listSlideDelivery: 'all-at-once' }, {}, {}],
  ['fishbone', { preferredDefaultListSlideLayout: 'fishbone' }, {}, {}],
  ['timeline-head', { listSlideLayout: 'bullet-list' }, { listSlideLayout: 'timeline' }, {}],
  ['brace-list', {}, { listSlideLayout: 'timeline', listSlides: 'skip' }, {}],
])('chooses %s for %j under %j', (layout, topic, parent, order) => {
  expect(chooseSlideLayout('list', contentOf(mapOf(topic, parent), order))).toBe(layout)
})

it("can ignore a person's choices, but not the provider's preference", () => {
  // Without the option the parent's own choice would win and give 'timeline-head'.
  const content = contentOf(mapOf({}, { listSlideLayout: 'timeline', preferredDefaultListSlideLayout: 'fishbone' }))
  expect(chooseSlideLayout('list', content, { ignoresUserValue: true })).toBe('fishbone-head')
})

it.each<[string, Part, SlideOrder]>([
  ['tree-chart', {}, { size: '3:4' }],
  ['bullet-list', { listSlideLayout: 'bullet-list' }, { size: '3:4' }],
  ['only-child', { children: subtopics(1) }, { size: '3:4' }],
  ['only-child', { ...pictured, children: subtopics(1), preferredDefaultListSlideLayout: 'timeline' }, {}],
  ['imageable-parent-slide', pictured, {}],
  ['brace-list', { title: '', image: picture(0, 600) }, {}],
  ['only-child-imageable-parent', { ...pictured, children: subtopics(1) }, {}],
  ['imageable-children-slide', { children: subtopics(2, pictured) }, {}],
  ['only-imageable-child', { children: subtopics(1, pictured) }, {}],
  ['imageable-list-slide', { ...pictured, children: subtopics(1, pictured) }, {}],
])('hands a list to %s', (variant, topic, order) => {
  const { template, content } = slidesOf('list', mapOf(topic), order)
  expect(variantOf(template, content).id).toBe(variant)
})

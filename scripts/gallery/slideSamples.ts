/*
 * Lists small topic trees, each with the type of slide and the topic to show, and can put other
 * words into such trees. The helper functions build a tree around one topic: as a main branch,
 * below a branch, or in a list that prefers a certain layout. Titles mostly serve as ids, and
 * references between topics go by these ids, so reworded changes titles, labels and notes but
 * leaves the ids alone.
 */
import type { OutlineTopic } from '../../src/slides/content/outlineProvider'
import type { TopicImage } from '../../src/slides/content/topicContentProvider'
import type { SlideLayoutId } from '../../src/slides/records/layoutIds'
import type { SlideType } from '../../src/slides/records/requests'

/** One slide of a small map. */
export interface SlideSample {
  readonly name: string
  readonly type: SlideType
  readonly root: OutlineTopic
  /** The root by default. */
  readonly topicId?: string
  /** Which subtopic a list is at; by default all show. */
  readonly revealed?: number
  /** A layout that a portrait slide hands to a variant which another sample shows already. */
  readonly isLandscapeOnly?: boolean
}

const picture = (file: string, width: number, height: number): TopicImage => ({
  source: `/samples/talk/resources/${file}`,
  size: { width, height },
})
const camp = picture('camp.jpeg', 1200, 800)
const horizon = picture('horizon.svg', 1800, 400)
const moon = picture('moon.svg', 800, 800)
const planets = [picture('jupiter.svg', 1000, 800), picture('mars.svg', 640, 800), picture('saturn.svg', 1200, 800)]
const marker = { imageSource: '/samples/talk/resources/telescope.svg' }

/**
 * The title is the id, so titles have to differ within one tree.
 */
const titled = (...titles: readonly string[]): OutlineTopic[] => titles.map(id => ({ id }))
const onlyPictures = (...images: readonly TopicImage[]): OutlineTopic[] =>
  images.map(image => ({ id: image.source, title: '', image }))

const TALK = 'Look up tonight'
const steps = titled('Find the dark', 'Pack lightly', 'What you will see', 'Go outside')
const kit = titled('A warm blanket', 'A red torch', 'Hot tea', 'A patient friend')
const hours = titled('Sunset', 'First stars', 'Milky Way', 'Moonrise', 'Dawn')
const note = { plainText: 'Give your eyes twenty minutes in the dark. One glance at a phone starts the clock again.' }

/** A slide of a main topic; themes dress each branch differently. */
function ofBranch(
  name: string,
  type: SlideType,
  index: number,
  topic: OutlineTopic,
  more?: Partial<SlideSample>,
): SlideSample {
  // Fills the places before the topic: index 2 gives branch 0, branch 1 and then the topic as the
  // third child, while index 0 adds none.
  const before = Array.from({ length: index }, (_, place) => ({ id: `branch ${place}` }))
  // The further fields come last, so a sample can show another topic than the one it hands in, as
  // the summary does.
  return { name, type, root: { id: TALK, children: [...before, topic] }, topicId: topic.id, ...more }
}

function ofSubtopic(
  name: string,
  type: SlideType,
  index: number,
  topic: OutlineTopic,
  more?: Partial<SlideSample>,
): SlideSample {
  // The index counts the parent among the main topics. Without this topicId, ofBranch would show
  // the parent instead of the subtopic.
  return ofBranch(name, type, index, { id: 'Before you go', children: [topic] }, { topicId: topic.id, ...more })
}

/**
 * Shows one hour within a list that prefers the layout. The index serves twice, as the place of
 * the hour and as that of the whole list among the branches: timeline with 1 shows First stars,
 * with the kit below it, in the second branch. It has to lie between 0 and 4, as there are five
 * hours.
 */
function ofHead(layout: SlideLayoutId, index: number): SlideSample {
  const children = hours.map((hour, place) => (place === index ? { ...hour, children: kit } : hour))
  const night = { id: 'One night', preferredDefaultListSlideLayout: layout, children }
  return ofBranch(`${layout}-head`, 'list', index, night, { topicId: hours[index]?.id, isLandscapeOnly: true })
}

/**
 * Shows the list itself, with the first four hours, where ofHead shows one of its entries.
 */
function ofAxis(layout: SlideLayoutId, index: number): SlideSample {
  const night = { id: 'One night', preferredDefaultListSlideLayout: layout, children: hours.slice(0, 4) }
  return ofBranch(layout, 'list', index, night, { isLandscapeOnly: true })
}

/**
 * The range from 0 to 3 covers the four topics of kit, and the summary refers to its topic by an
 * id that has to be among summaryTopics.
 */
const summarised = {
  id: 'Pack lightly',
  children: kit,
  summaries: [{ topicId: 'All fits in one bag', startIndex: 0, endIndex: 3 }],
  summaryTopics: titled('All fits in one bag'),
}

/** Every variant, and every kind of slide that a theme decorates in its own way. */
export const slideSamples: readonly SlideSample[] = [
  { name: 'cover', type: 'topic', root: { id: TALK, labels: ['a talk in ten minutes'] } },
  { name: 'agenda', type: 'list', root: { id: TALK, children: steps } },
  { name: 'agenda as bullets', type: 'list', root: { id: TALK, children: steps, listSlideLayout: 'bullet-list' } },
  ofBranch('main topic', 'topic', 0, { id: 'Find the dark' }),
  ofBranch('note', 'topic', 1, { id: 'Night vision', note, labels: ['eyes', 'patience'] }),
  ofSubtopic('subtopic', 'topic', 2, {
    id: 'Print a chart',
    markers: [marker],
    hyperlink: { href: 'https://example.org', type: 'webpage' },
    calloutTopicId: 'Paper never runs flat',
    summaryTopics: titled('Paper never runs flat'),
    labels: ['north', 'autumn'],
  }),
  ofBranch('brace-list', 'list', 3, { id: 'Pack lightly', children: kit, listSlideLayout: 'brace-list' }),
  ofSubtopic('bullet-list', 'list', 4, { id: 'Pack lightly', children: kit, listSlideLayout: 'bullet-list' }),
  ofBranch(
    'lyric-list',
    'list',
    5,
    { id: 'One night', children: hours, listSlideLayout: 'lyric-list' },
    { revealed: 1 },
  ),
  ofSubtopic('only-child', 'list', 6, { id: 'Telescopes', children: titled('Use your own eyes first') }),
  ofBranch('summary', 'summary', 7, summarised, { topicId: 'All fits in one bag' }),
  ofSubtopic('picture left', 'topic', 0, { id: 'Leave town', image: camp, labels: ['30 minutes'] }),
  ofBranch('picture above', 'topic', 1, { id: 'Stars dim near the horizon', image: horizon }),
  ofBranch('picture behind', 'topic', 2, { id: 'Go outside', image: camp, topicSlideImagePlacement: 'full' }),
  ofBranch('imageable-parent', 'list', 3, {
    id: 'moon',
    title: '',
    image: moon,
    children: titled('Dark seas', 'Craters', 'Earthshine'),
  }),
  ofBranch('imageable-children', 'list', 4, { id: 'Planets', children: onlyPictures(...planets) }),
  ofBranch('imageable-list', 'list', 5, {
    id: 'camp',
    title: '',
    image: camp,
    children: onlyPictures(moon, ...planets),
  }),
  ofBranch('only-child-imageable-parent', 'list', 6, {
    id: 'moon',
    title: '',
    image: moon,
    children: titled('Our nearest neighbour'),
  }),
  ofBranch('only-imageable-child', 'list', 7, { id: 'The Moon', children: onlyPictures(moon) }),
  ofAxis('fishbone', 1),
  ofHead('fishbone', 0),
  ofAxis('timeline', 2),
  ofHead('timeline', 1),
  { name: 'closing', type: 'epilogue', root: { id: 'Thank you' } },
]

export type Wording = 'short' | 'long' | 'chinese'

const LONG_ENDING = ', and why it matters far more than any of the gear that you could buy'
const CHINESE = '今晚抬头看星空远离城市灯光带上毛毯和热茶耐心等待银河升起'

/** The topic with all titles, labels and notes in other words. */
export function reworded(topic: OutlineTopic, wording: Wording): OutlineTopic {
  if (wording === 'short') return topic
  // The length of the text chooses where the cut starts, so that titles vary, and about 2.5
  // letters become one character: "Go outside" has 10, so it skips 10 % 9 = 1 and takes 4
  // characters. Three repetitions suffice for texts of up to 190 letters.
  const inChinese = (text: string) =>
    CHINESE.repeat(3)
      .slice(text.length % 9)
      .slice(0, Math.ceil(text.length / 2.5))
  // An empty title counts as a title, so the id doesn't take its place.
  const title = topic.title ?? topic.id
  const all = (topics?: readonly OutlineTopic[]) => topics?.map(each => reworded(each, wording))
  // Ids, summaries and callouts stay as they were, so a sample's topicId still finds its topic.
  // Missing children stay missing.
  const tree = { ...topic, children: all(topic.children), summaryTopics: all(topic.summaryTopics) }
  // Labels and notes keep their words here. The check keeps an empty title empty instead of making
  // the ending a title.
  if (wording === 'long') return { ...tree, title: title && title + LONG_ENDING }
  return {
    ...tree,
    title: inChinese(title),
    labels: topic.labels?.map(inChinese),
    note: topic.note && { plainText: inChinese(topic.note.plainText ?? '') },
  }
}

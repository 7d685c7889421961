/*
 * Checks which slides a preview of one topic passes through and where it stops, how it gets on
 * with other requests and with an abort, and when all slides of a topic count as switched off. The
 * table writes each run as slide names in the order of the transitions.
 */
import { describe, expect, it } from 'vitest'
import type { OutlineTopic } from '../../slides/content/outlineProvider'
import type { SlideType } from '../../slides/records/requests'
import { areTopicSlidesSkipped, previewTopicSlides } from './preview'
import { nameOf, slideshowOf, topic, watchTransitions } from './talk.fixture'

/**
 * Seven are more than the five that a preview reveals, so the limit can be seen.
 */
const sevenLeaves = [...'abcdefg'].map(id => topic(id))
const mapWith = (main: Partial<OutlineTopic>) => topic('R', [topic('M', sevenLeaves, main), topic('Z')])
const oneByOne = mapWith({ listSlideDelivery: 'one-by-one' })

describe('a preview', () => {
  it.each<[string, OutlineTopic, SlideType | undefined, string]>([
    ['reveals five subtopics at most', oneByOne, undefined, 'M M0 M1 M2 M3 M4 -'],
    ['stops at a list that shows all at once', mapWith({ listSlideDelivery: 'all-at-once' }), 'topic', 'M M0 -'],
    ['stops before a subtopic without slides', mapWith({}), 'topic', 'M M0 M1 -'],
    [
      'drills into the first subtopic',
      mapWith({ children: [topic('a', [], { labels: ['x'] }), topic('b')] }),
      'list',
      'M0 M1 a -',
    ],
    ['shows the topic in place of a list that is switched off', mapWith({ listSlides: 'skip' }), 'list', 'M -'],
    ['shows the list in place of a topic that is switched off', mapWith({ topicSlide: 'skip' }), 'topic', 'M0 M1 -'],
  ])('%s', async (_, root, slideType, shown) => {
    const slideshow = slideshowOf(root)
    const transitions = watchTransitions(slideshow)
    await previewTopicSlides(slideshow, 'M', slideType)
    expect(transitions.map(({ targetSlide }) => nameOf(targetSlide)).join(' ')).toBe(shown)
    // The flag must be back at false after a full run, and after an aborted one, as the last test
    // of this group checks.
    expect(slideshow.disablesAutoTransition).toBe(false)
  })

  it('waits for its turn, and finds its stop among slides that were made anew meanwhile', async () => {
    const slideshow = slideshowOf(oneByOne)
    watchTransitions(slideshow, 1)
    const updates: Promise<unknown>[] = []
    slideshow.on('transitionEnd', () => {
      // The update runs once, on arrival at M1, in the middle of the preview. It replaces the
      // slide objects, so a stop remembered as an object would no longer match.
      if (nameOf(slideshow.currentSlide) === 'M1' && !updates[0]) updates.push(slideshow.forceUpdateSlideContent())
    })
    // Neither request is awaited, so both are still under way when the preview is asked for.
    void slideshow.present()
    void slideshow.forward()
    await previewTopicSlides(slideshow, 'M', 'topic', { skipDissolve: true })
    expect([nameOf(slideshow.currentSlide), await updates[0]]).toEqual(['M4', {}])
  })

  it('leaves the slide where it is when it is aborted', async () => {
    const slideshow = slideshowOf(oneByOne)
    const abort = new AbortController()
    slideshow.on('transitionEnd', () => nameOf(slideshow.currentSlide) === 'M1' && abort.abort())
    // The interval far exceeds Vitest's default time limit, so the test passes only if the abort
    // cuts the pause short.
    await previewTopicSlides(slideshow, 'M', 'topic', { signal: abort.signal, interval: 60_000 })
    expect([nameOf(slideshow.currentSlide), slideshow.disablesAutoTransition]).toEqual(['M1', false])
  })
})

// Without children there are no list slides, so switching off the topic slide is enough for true;
// with children, the lists remain and the answer is false. An unknown topic gives null.
it.each<[Partial<OutlineTopic>, string, boolean | null]>([
  [{ topicSlide: 'skip', listSlides: 'skip' }, 'M', true],
  [{ topicSlide: 'skip', children: [] }, 'M', true],
  [{ topicSlide: 'skip' }, 'M', false],
  [{}, 'nowhere', null],
])('tells whether all slides are switched off: %j', (main, topicId, areSkipped) => {
  expect(areTopicSlidesSkipped(slideshowOf(mapWith(main)), topicId)).toBe(areSkipped)
})

/*
 * Builds small slideshows from nested topic literals and turns what they do into values that a
 * test can compare. Topics made by `topic` go into `slideshowOf`, `watchTransitions` records what
 * the slideshow then asks of a presenter, and `nameOf` shortens the recorded slides to strings.
 */
import { type OutlineTopic, providerOf } from '../../slides/content/outlineProvider'
import type { TopicContentProvider } from '../../slides/content/topicContentProvider'
import type { Slide } from '../../slides/records/slide'
import { fixedWidthMeasurer } from '../../slides/text/fixedWidthMeasurer.fixture'
import type { TextMeasurer } from '../../slides/text/textMeasurer'
import { makeSlideThemes } from '../../slides/themes/slideThemes'
import type { Presenter } from './presenter'
import { Slideshow } from './slideshow'
import type { Transition } from './transition'
import { sleep } from './waiting'

const themes = makeSlideThemes(() => 0)

export function topic(
  id: string,
  children: readonly OutlineTopic[] = [],
  more: Partial<OutlineTopic> = {},
): OutlineTopic {
  return { id, children, ...more }
}

export function slideshowOf(
  root: OutlineTopic,
  provider: Partial<TopicContentProvider> = {},
  {
    floating = [],
    measurer = fixedWidthMeasurer,
  }: { floating?: readonly OutlineTopic[]; measurer?: TextMeasurer } = {},
): Slideshow {
  // Members of `provider` come last and replace those derived from the topics, so a test can swap
  // a single one.
  return new Slideshow({ ...providerOf(root, floating), ...provider }, { themes, measurer })
}

/** "A" is a topic slide, "A2" a list slide, "(A)" a summary slide, "end" the closing slide and "-" none. */
export function nameOf(slide: Slide | null): string {
  if (!slide) return '-'
  const { type, topicId, aliases } = slide
  // A list slide is told apart by the index of its first alias: topic "A" with index 2 gives "A2".
  return { topic: topicId, list: `${topicId}${aliases?.[0]?.index}`, summary: `(${topicId})`, epilogue: 'end' }[type]
}

/** Adds a presenter whose transitions take so many milliseconds, and answers the list in which it notes them. */
export function watchTransitions(slideshow: Slideshow, duration = 0, more: Partial<Presenter> = {}): Transition[] {
  const transitions: Transition[] = []
  slideshow.addPresenter({
    performTransition(transition) {
      // Noted before the wait, so a transition is in the list while it still runs. If `more`
      // brings its own `performTransition`, the list stays empty.
      transitions.push(transition)
      return sleep(duration)
    },
    async performStateChange() {},
    presentModalDisplay() {},
    async dismissModalDisplay() {},
    ...more,
  })
  return transitions
}

/*
 * Builds slides from a plain outline through the same two stages as the composer, with fixed
 * inputs in place of real text measuring. An outline becomes content, the content becomes one
 * template, and each presentational slide is derived from that template. The last two helpers read
 * the result, as a typed box or as lines of text about its animations.
 */
import { requireValue } from '../../basics/existence'
import type {
  ListSlideDelivery,
  SlideAppearanceId,
  SlideSizeId,
} from '../../toolkit/vocabulary/topicContent/slideSettings'
import { type OutlineTopic, providerOf } from '../content/outlineProvider'
import { buildSlideContent, type SlideContent } from '../content/slideContent'
import type { TopicImage } from '../content/topicContentProvider'
import type { BoxContentType, BoxOfType } from '../records/box'
import { findBoxById, requireBox } from '../records/boxTree'
import type { SlideType } from '../records/requests'
import type { Slide } from '../records/slide'
import type { LayoutOptions, SlideAlias } from '../records/slideAlias'
import { SLIDE_SIZES } from '../records/slideGeometry'
import { fixedWidthMeasurer } from '../text/fixedWidthMeasurer.fixture'
import type { TextMeasurer } from '../text/textMeasurer'
import { makeSlideThemes } from '../themes/slideThemes'
import { layOutTemplateSlide, presentationalSlideOf } from './slideComposer'

export const themes = makeSlideThemes(() => 0)

export const picture = (width: number, height: number): TopicImage => ({ source: 'photo.png', size: { width, height } })

/** "s0", "s1" and so on. */
export function subtopics(count: number, attributes: Partial<OutlineTopic> = {}): OutlineTopic[] {
  // `attributes` come last, so an `id` among them would replace "s0", "s1" and so on, and give all
  // subtopics the same id.
  return Array.from({ length: count }, (_, index) => ({ id: `s${index}`, ...attributes }))
}

export interface SlideOrder {
  /** "t" by default. */
  readonly topicId?: string
  readonly appearance?: SlideAppearanceId
  readonly size?: SlideSizeId
  readonly delivery?: ListSlideDelivery
  /**
   * `layOutTemplateSlide` calls `remove()` on it after each layout, even a failed one, so a
   * measurer used for several slides must bear that.
   */
  readonly measurer?: TextMeasurer
}

export function contentOf(
  root: OutlineTopic,
  { topicId = 't', delivery = 'one-by-one' }: SlideOrder = {},
): SlideContent {
  return requireValue(buildSlideContent(topicId, providerOf(root), delivery))
}

/** A template, and what gives its presentational slides. */
export function slidesOf(type: SlideType, root: OutlineTopic, order: SlideOrder = {}) {
  const { appearance = 'default', size = '16:9', measurer = fixedWidthMeasurer } = order
  const content = contentOf(root, order)
  const template = layOutTemplateSlide(type, content, { size: SLIDE_SIZES[size], theme: themes[appearance], measurer })
  // The alias needs the content's own topic id, because `isListSlideNumber` ignores aliases of
  // other topics.
  const at = (alias: Omit<SlideAlias, 'topicId'>, options?: LayoutOptions) =>
    presentationalSlideOf(template, { aliases: [{ ...alias, topicId: content.topic.id }] }, content, false, options)
  /** The list slide of that number, which reveals the subtopic of that index unless the options say otherwise. */
  const listSlide = (index: number, options: LayoutOptions = { numberOfVisibleTopics: index }) =>
    at({ kind: 'listOfTopic', index }, options)
  // With a variant made by `listPresenter`, `listSlide(1)` reveals "s1" and leaves "s2" onwards
  // pending. Options that are passed replace the default whole: without `numberOfVisibleTopics`
  // the count falls back to 0, whatever the index.
  return { content, template, at, listSlide }
}

/** The id is given without its "topic:". */
export function boxIn<Type extends BoxContentType>(slide: Slide, id: string, type: Type): BoxOfType<Type> {
  return requireBox(findBoxById(slide.boxes, `topic:${id}`, type))
}

/** One line for each animation: "start (+delay, duration) → group: box change, …". */
export function entranceOf({ enteringAnimations = [] }: Slide): string[] {
  return enteringAnimations.map(({ on, after, delayMultiplier = 0, durationMultiplier, groups, finalState }) => {
    const changes = finalState?.boxes?.map(
      ({ id, ...to }) => `${id.replace('topic:', '')} ${Object.keys(to).join('+')}`,
    )
    // A `fadeInLate` step for the title of "s0" starts with "postTransition (+0.75, 1): ". Only
    // the names of the changed properties are given, not their values.
    return `${on ?? after} (+${delayMultiplier}, ${durationMultiplier})${groups ? ` → ${groups}` : ''}: ${changes?.join(', ')}`
  })
}

import type { ExtensionRecord, JsonObject, JsonValue } from '../../../document/repository/elements'
import { recordContentOf } from './extensionContents'

// What a person has chosen for the slides of a topic: the editor writes it, the presentation page reads it.

/** Its content is the JSON text of one object, with the keys of `SlideSettingKeys`. */
export const PLUM_JELLY_MUFFIN_PROVIDER = 'org.korva.ui.plum-jelly-muffin'

/** The stored key of each setting. A missing key means that no choice was made. */
export const SlideSettingKeys = {
  topicSlideVisibility: 'topic-slide-visibility',
  summarySlideVisibility: 'summary-slide-visibility',
  listSlideVisibility: 'list-slide-visibility',
  slideAppearanceId: 'slide-appearance',
  slideSizeId: 'slide-aspect-ratio',
  listSlideLayoutId: 'list-slide-layout',
  listSlideDeliveryId: 'list-slide-delivery',
  slideImagePlacement: 'topic-slide-image-placement',
} as const

export type SlideSettingKey = (typeof SlideSettingKeys)[keyof typeof SlideSettingKeys]

export const slideVisibilities = ['show', 'skip'] as const
export const slideAppearanceIds = [
  'default',
  'light',
  'innocence',
  'shape-for-you',
  'hubble-bubble',
  'midnight-rose',
  'hand-drawn',
] as const
export const slideSizeIds = ['16:9', '4:3', '9:16', '3:4'] as const
export const listSlideLayoutIds = ['brace-list', 'bullet-list', 'lyric-list'] as const
export const listSlideDeliveryIds = ['one-by-one-drill-in', 'one-by-one', 'all-at-once'] as const
export const imagePlacements = ['left', 'right', 'aboveTitle', 'belowTitle', 'full'] as const

export type SlideVisibility = (typeof slideVisibilities)[number]
export type SlideAppearanceId = (typeof slideAppearanceIds)[number]
export type SlideSizeId = (typeof slideSizeIds)[number]
export type ListSlideLayoutId = (typeof listSlideLayoutIds)[number]
export type ListSlideDelivery = (typeof listSlideDeliveryIds)[number]
export type ImagePlacement = (typeof imagePlacements)[number]

// Each answers the value when it is allowed, else null.
export const sanitySlideVisibility = oneOf(slideVisibilities)
export const sanitySlideAppearanceId = oneOf(slideAppearanceIds)
export const sanitySlideSizeId = oneOf(slideSizeIds)
export const sanityListSlideLayoutId = oneOf(listSlideLayoutIds)
export const sanityListSlideDeliveryId = oneOf(listSlideDeliveryIds)
export const sanityImagePlacement = oneOf(imagePlacements)

function oneOf<Value extends string>(allowed: readonly Value[]): (value: unknown) => Value | null {
  return value => allowed.find(candidate => candidate === value) ?? null
}

/** A lyric list points at one subtopic at a time, so it can't show all at once. */
export function isLyricListAvailable(delivery: ListSlideDelivery): boolean {
  return delivery !== 'all-at-once'
}

/** The settings that slides are made from; null where no choice was made. */
export interface SlideSettings {
  readonly topicSlide: SlideVisibility | null
  readonly topicSlideImagePlacement: ImagePlacement | null
  readonly listSlides: SlideVisibility | null
  readonly listSlideLayout: ListSlideLayoutId | null
  readonly listSlideDelivery: ListSlideDelivery | null
  readonly summarySlide: SlideVisibility | null
}

interface TopicWithExtensions {
  extensionBy(provider: string): ExtensionRecord | null
}

/** Null for a topic without settings or with malformed ones. Takes the object as well as its JSON text. */
export function readSlideSettings(topic: TopicWithExtensions): SlideSettings | null {
  const stored = settingsInEitherFormOf(topic)
  return (
    stored && {
      topicSlide: sanitySlideVisibility(stored[SlideSettingKeys.topicSlideVisibility]),
      topicSlideImagePlacement: sanityImagePlacement(stored[SlideSettingKeys.slideImagePlacement]),
      listSlides: sanitySlideVisibility(stored[SlideSettingKeys.listSlideVisibility]),
      listSlideLayout: sanityListSlideLayoutId(stored[SlideSettingKeys.listSlideLayoutId]),
      listSlideDelivery: sanityListSlideDeliveryId(stored[SlideSettingKeys.listSlideDeliveryId]),
      summarySlide: sanitySlideVisibility(stored[SlideSettingKeys.summarySlideVisibility]),
    }
  )
}

/** What is stored under a key, unchecked; null unless the content is the JSON text of an object with that key. */
export function getTopicExtensionContent(topic: TopicWithExtensions, key: string): JsonValue {
  const stored = storedSettingsOf(topic)
  return stored && Object.hasOwn(stored, key) ? (stored[key] ?? null) : null
}

/**
 * The extension to write under `PLUM_JELLY_MUFFIN_PROVIDER` so that one setting changes and all other keys stay.
 * An empty value removes the key; the extension itself is never removed.
 */
export function slideSettingsExtensionWith(
  topic: TopicWithExtensions,
  key: SlideSettingKey,
  value: string | null,
): ExtensionRecord {
  const { [key]: _replaced, ...others } = settingsInEitherFormOf(topic) ?? {}
  return { content: JSON.stringify(value ? { ...others, [key]: value } : others), resources: [] }
}

function settingsInEitherFormOf(topic: TopicWithExtensions): JsonObject | null {
  return storedSettingsOf(topic) ?? recordContentOf(topic.extensionBy(PLUM_JELLY_MUFFIN_PROVIDER))
}

function storedSettingsOf(topic: TopicWithExtensions): JsonObject | null {
  const content = topic.extensionBy(PLUM_JELLY_MUFFIN_PROVIDER)?.content
  if (typeof content !== 'string') return null
  try {
    return recordContentOf({ content: JSON.parse(content) })
  } catch {
    return null
  }
}

import type { TopicAttributes, TopicMarker } from '../../content/topicContentProvider'
import { rolesFromFlags } from '../../records/box'
import type { TransitionRequest } from '../../records/requests'
import type { ContentFeature } from '../../records/slide'
import type { LayoutContext } from '../layoutContext'
import { layoutTitleGroup, type TitleGroup, type TitleGroupOptions } from './titleGroup'

/** A topic's title as one layout shows it, ready to be tried in any size and cut. */
export interface TopicTitle {
  /** Before any cut. */
  readonly text: string
  readonly maxWidth: number
  at(fontSize: number, trial?: TitleTrial): LaidOutTitle
}

export interface TitleTrial extends Pick<TitleGroupOptions, 'overflowWrap' | 'textAlignment'> {
  readonly text?: string
}

export interface LaidOutTitle extends TitleGroup {
  readonly topic: TopicAttributes
}

export interface TopicTitleOptions extends Partial<Omit<TitleGroupOptions, 'fontSize'>> {
  readonly maxWidth: number
  /** By default the title with its placeholder. */
  readonly text?: string
  /** By default as many as the theme allows. */
  readonly markers?: readonly TopicMarker[]
}

export function topicTitle(context: LayoutContext, topic: TopicAttributes, options: TopicTitleOptions): TopicTitle {
  const { metrics } = context
  const { text = titleWithPlaceholder(topic), markers = topic.markers?.slice(0, metrics.maxMarkerCount) ?? [] } =
    options
  const groupOptions = {
    markerRightMargin: metrics.hPaddingXSmall,
    traillingIconLeftMargin: metrics.hPaddingSmall,
    placeholder: titlePlaceholderKind(topic),
    ...options,
  }
  return {
    text,
    maxWidth: options.maxWidth,
    at: (fontSize, trial = {}) => ({
      topic,
      ...layoutTitleGroup(context, topic, trial.text ?? text, markers, { ...groupOptions, ...trial, fontSize }),
    }),
  }
}

/** The title over a list; a tap on it leads back. */
export function parentTitle(context: LayoutContext, topic: TopicAttributes, options: TopicTitleOptions): TopicTitle {
  return topicTitle(context, topic, { textRoles: ['title'], requestForHit: { kind: 'fastBackward' }, ...options })
}

/** An entry of a list; a tap on it leads into its topic. */
export function subtopicTitle(context: LayoutContext, topic: TopicAttributes, options: TopicTitleOptions): TopicTitle {
  return topicTitle(context, topic, { textRoles: ['subtopic'], requestForHit: requestToEnter(topic), ...options })
}

export function requestToEnter({ id }: TopicAttributes): TransitionRequest {
  return { kind: 'present', topicId: id, viaIntro: true }
}

/** For the lists whose templates already tell the entries that are still to come by their role. */
export function pendingRolesAt({ numberOfVisibleTopics }: LayoutContext, index: number) {
  return rolesFromFlags({ pending: index > numberOfVisibleTopics })
}

/** A topic that has only labels or a note gets blanks for a title, so that there is something to tap. */
export function titleWithPlaceholder({ title, markers, image, labels, note }: TopicAttributes): string {
  const showsNothing = title === '' && !markers?.length && !image
  return showsNothing && (labels?.length || (note?.html ?? note?.plainText)) ? '\u00a0'.repeat(6) : title
}

export function titlePlaceholderKind(topic: TopicAttributes): 'image' | 'none' {
  return topic.image ? 'image' : 'none'
}

/** How much of a topic's title and markers a title group shows. */
export function titleContentFeatures(
  group: TitleGroup | null,
  { id: topicId, title, markers = [] }: Pick<TopicAttributes, 'id' | 'title' | 'markers'>,
): ContentFeature[] {
  const shownMarkers = group?.markerImageBoxes.length ?? 0
  const feature = (kind: ContentFeature['kind'], isFull: boolean): ContentFeature => ({
    kind,
    topicId,
    integrity: isFull ? 'full' : 'partial',
  })
  const ofTitle = feature('title', (group?.textBox.text ?? '') === title)
  return shownMarkers > 0 ? [ofTitle, feature('markers', shownMarkers >= markers.length)] : [ofTitle]
}

export function featuresOfTitles(titles: readonly LaidOutTitle[]): ContentFeature[] {
  return titles.flatMap(title => titleContentFeatures(title, title.topic))
}

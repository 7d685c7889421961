/*
 * Builds the ids by which layouts name their boxes and later steps find them again. Most have the
 * form "topic:name:topicId", so equal calls give equal strings and no registry is needed. Because
 * equal ids on two slides link their boxes, changing a name or what goes into an id changes which
 * boxes glide.
 */
import type { BoxId } from './box'

// Each takes the id of the topic whose content the box shows; boxes of the whole slide take the slide's topic.

const part = (name: string) => (topicId: string) => `topic:${name}:${topicId}`
/**
 * For parts that a topic can have several of: `markerBoxId('t', 2)` gives "topic:marker:t:2". The
 * index is part of the identity, so an item whose index changes takes another id.
 */
const repeatedPart = (name: string) => (topicId: string, index: number) => `topic:${name}:${topicId}:${index}`

export const titleBoxId = part('title')
export const titleTextBoxId = part('title-text')
export const shadowTitleTextBoxId = part('shadow-title-text')
export const markerBoxId = repeatedPart('marker')
export const labelBoxId = repeatedPart('label')
export const labelBorderBoxId = repeatedPart('label-border')
export const labelTextBoxId = repeatedPart('label-text')
export const labelListBoxId = part('label-list')
export const noteBoxId = part('note')
export const calloutBoxId = part('callout')
export const imageBoxId = part('image')
/**
 * The presenting pass of the topic slide looks its column up by this id.
 */
export const contentGroupBoxId = part('content-group')
export const hyperlinkBoxId = part('hyperlink')
export const curlyBraceBoxId = part('curly-brace')
export const topCurlyBraceBoxId = part('top-curly-brace')
export const bottomCurlyBraceBoxId = part('bottom-curly-brace')
export const primaryIndicatorBoxId = part('primary-indicator')
export const indicatorBoxId = part('indicator')
export const bulletDotBoxId = part('bullet-dot')
export const fishboneBoxId = part('fishbone')
export const fishboneHeadBoxId = part('fishbone-head')
export const fishboneHeadSubtopicLeadingLineBoxId = part('fishbone-head-subtopic-leading-line')
export const timelineMainLineBoxId = part('timeline-main-line')
export const timelineVerticalLineBoxId = part('timeline-vertical-line')
export const timelineTimePointBoxId = part('timeline-time-point')
export const timelineSubtopicLeadingLineBoxId = part('timeline-subtopic-leading-line')
export const separatorLineBoxId = part('separator-line')
export const subtopicListGroupBoxId = part('subtopic-list-group')
export const decorGroupBoxId = part('decor-group')
export const arrowBoxId = part('arrow')
export const treeBranchBoxId = part('tree-branch')
export const headerUnderlineBoxId = part('header-underline')
export const summarySubtopicEllipsisBoxId = part('summary-subtopic-ellipsis')
export const summaryTopBraceBoxId = part('summary-top-brace')
export const summaryBottomBraceBoxId = part('summary-bottom-brace')
export const summaryBraceShapeBoxId = part('summary-brace-shape')
export const summaryContentBoxId = part('summary-content')

/**
 * Holds no topic id, so it is the same on all slides and must occur once on each.
 */
export const WATERMARK_BOX_ID = 'topic:watermark'

/**
 * With the topic in the id, one shape gets a different id on the slide of another topic.
 */
export function backgroundShapeBoxId(shapeId: string, topicId: string): BoxId {
  return `background-shape:${shapeId}:${topicId}`
}

/**
 * Leaves the topic out, unlike the shapes above, so a brick is the same box throughout the deck.
 */
export function backgroundColorBrickBoxId(brickId: string): BoxId {
  return `background-color-brick:${brickId}`
}

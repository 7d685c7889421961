import type { Insets } from '../../../basics/geometry/insets'
import { moveTo } from '../../boxes/boxMakers'
import { type ContentGroupOptions, layoutCalloutText, layoutContentGroup, layoutNote } from '../../boxes/contentGroup'
import type { LayoutResult } from '../../boxes/finishLayout'
import { headerBottomOf } from '../../boxes/header'
import { layoutLabel, layoutLabelList } from '../../boxes/labels'
import type { LayoutContext } from '../../boxes/layoutContext'
import type { TitleGroup } from '../../boxes/titles/titleGroup'
import {
  type TopicTitle,
  type TopicTitleOptions,
  titleContentFeatures,
  topicTitle,
} from '../../boxes/titles/topicTitle'
import type { SlideContent } from '../../content/slideContent'
import type { TopicAttributes } from '../../content/topicContentProvider'
import type { GroupBox, ImageBox, TextAlignment, TextBox } from '../../records/box'
import type { ContentFeature, Slide } from '../../records/slide'
import { addMultistepBox, appendLeavingAnimations, type SlideDraft } from '../../records/slideDraft'
import { fitTitleFontSize } from '../../text/textFitting'
import type { LayoutTraits } from '../../themes/slideStyles'
import { scrollsDown } from '../presenting/scrolling'

// What the slides of a single topic share, with a picture or without: a column of callout, title, labels and note.

export function hasTitleContent({ title, markers, hyperlink }: TopicAttributes): boolean {
  return title !== '' || !!markers?.length || !!hyperlink
}

/** As a topic's own slide shows it: without a placeholder, and a tap on it does nothing. */
export function ownTitle(context: LayoutContext, topic: TopicAttributes, options: TopicTitleOptions): TopicTitle {
  const markerRightMargin = context.metrics.hPaddingSmall
  return topicTitle(context, topic, {
    text: topic.title,
    placeholder: 'none',
    markerRightMargin,
    textRoles: ['title'],
    ...options,
  })
}

/** What goes with a title. It is measured once, however many sizes the title is tried in. */
export interface SecondaryBoxes {
  readonly callout: TextBox | null
  readonly labels: readonly GroupBox[]
  readonly note: TextBox | null
}

export function layoutSecondaryBoxes(
  context: LayoutContext,
  { topic, calloutTopic }: SlideContent,
  maxWidth: number,
  note: { readonly isShown: boolean } & Pick<LayoutTraits, 'contentPrincipal'>,
): SecondaryBoxes {
  return {
    callout: calloutTopic?.title ? layoutCalloutText(context, topic.id, calloutTopic.title, maxWidth) : null,
    labels: topic.labels?.map((label, index) => layoutLabel(context, topic.id, label, index, maxWidth)) ?? [],
    note: note.isShown ? layoutNote(context, topic, maxWidth, note.contentPrincipal) : null,
  }
}

export interface ColumnFrame
  extends Pick<
    ContentGroupOptions,
    'maxWidth' | 'imagePlacement' | 'spacingAroundImage' | 'spacingBetweenLabelListAndNote'
  > {
  readonly secondary: SecondaryBoxes
  readonly imageBox?: ImageBox
  /** Left and right. */
  readonly padding: number
  /** Where labels wrap. */
  readonly labelListWidth: number
}

export interface TopicColumn {
  readonly groupBox: GroupBox
  readonly title: TitleGroup | null
}

export function layoutTopicColumn(
  context: LayoutContext,
  { secondary, imageBox, padding, labelListWidth, ...options }: ColumnFrame,
  title: TitleGroup | null,
  alignment: TextAlignment,
): TopicColumn {
  const { slide, metrics } = context
  const paddings: Insets = { left: padding, top: metrics.vSlidePadding, right: padding, bottom: metrics.vSlidePadding }
  const parts = {
    imageBox,
    calloutTextBox: secondary.callout,
    titleGroup: title?.groupBox,
    labelListGroupBox:
      secondary.labels.length > 0
        ? layoutLabelList(context, slide.topicId, secondary.labels, { maxWidth: labelListWidth, alignment })
        : null,
    noteTextBox: secondary.note,
  }
  const groupBox = layoutContentGroup(context, slide.topicId, parts, {
    maxHeight: slide.height,
    paddings,
    contentAlignment: alignment,
    spacingBetweenCalloutAndTitle: metrics.vPaddingXXSmall,
    spacingBetweenTitleAndLabelList: metrics.vPaddingXXSmall,
    spacingBetweenTitleAndNote: metrics.vPaddingXLarge,
    spacingBetweenLabelListAndNote: metrics.vPaddingXLarge,
    scrollFaderSize: metrics.topicSlideTitleScrollFaderHeight,
    ...options,
  })
  return { groupBox, title }
}

/** The column for one size of its title. It is centred, unless the title has several lines or it `leads` anyway. */
export function layoutTitledColumn(
  context: LayoutContext,
  frame: ColumnFrame,
  title: TopicTitle | null,
  fontSize: number,
  leads: boolean,
): TopicColumn {
  const plain = title?.at(fontSize) ?? null
  if (!leads && (plain?.textMeasurement.lineCount ?? 0) <= 1) return layoutTopicColumn(context, frame, plain, 'center')
  return layoutTopicColumn(context, frame, title?.at(fontSize, { textAlignment: 'leading' }) ?? null, 'leading')
}

export interface TitleSizes {
  readonly large: number
  readonly medium: number
  readonly small: number
  readonly scrollable: number
}

export function fitTopicColumn(
  context: LayoutContext,
  columnAt: (fontSize: number) => TopicColumn,
  { large, medium, small, scrollable }: TitleSizes,
  secondary: SecondaryBoxes,
): TopicColumn {
  const isTitleAlone = secondaryKindsOf(secondary).length === 0
  return fitTitleFontSize(
    columnAt,
    column => column.title?.textMeasurement.lineCount ?? 0,
    column => column.groupBox.contentHeight,
    {
      singleLine: [large, medium],
      doubleLine: [Math.round(0.8 * large), medium],
      multiline: [medium, small],
      scrollable,
      maxHeight: context.slide.height,
      compactMaxHeight: isTitleAlone ? context.contentHeight : undefined,
    },
  )
}

export function topicContentFeatures(
  topic: TopicAttributes,
  title: TitleGroup | null,
  secondary: SecondaryBoxes,
): ContentFeature[] {
  return [
    ...titleContentFeatures(title, topic),
    ...secondaryKindsOf(secondary).map(kind => ({ kind, topicId: topic.id, integrity: 'full' as const })),
  ]
}

function secondaryKindsOf({ callout, labels, note }: SecondaryBoxes): ContentFeature['kind'][] {
  const isShown = { callout: !!callout, labels: labels.length > 0, note: !!note }
  return (['callout', 'labels', 'note'] as const).filter(kind => isShown[kind])
}

/** For placed boxes: a column that scrolls would run through the header, so it fades out below that. */
export function scrollingBelowHeader(
  context: LayoutContext,
  { headerTopic }: SlideContent,
  boxes: LayoutResult['boxes'],
): LayoutResult['boxes'] {
  const top = headerTopic ? headerBottomOf(context) : 0
  return boxes.map(box => (box?.contentType === 'group' && scrollsDown(box) ? withoutTop(box, top) : box))
}

/** What it shows stays where it is. */
function withoutTop(column: GroupBox, height: number): GroupBox {
  const { bounds, contentHeight, children } = column
  return {
    ...column,
    bounds: { ...bounds, y: bounds.y + height, height: bounds.height - height },
    contentHeight: contentHeight - height,
    children: children.map(child => moveTo(child, child.bounds.x, child.bounds.y - height)),
  }
}

/** A column that is too tall is scrolled through step by step, and back to its top before the slide is left. */
export function addColumnScrolling(slide: SlideDraft, column: GroupBox): void {
  if (!scrollsDown(column)) return
  addMultistepBox(slide, column.id)
  const finalState = { boxes: [{ id: column.id, scrollOffset: 0 }] }
  appendLeavingAnimations(slide, [
    { on: 'preTransition', effect: 'mutate', durationMultiplier: 1, easing: 'easeInOutCubic', finalState },
  ])
}

/** The title of a root comes from no list slide, so it has an entrance of its own. */
export function opensDeckSection({ type, topicLevel }: Slide): boolean {
  return type !== 'epilogue' && (topicLevel === 'centralTopic' || topicLevel === 'floatingTopic')
}

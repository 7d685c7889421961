/*
 * Lays out a topic together with its picture and animates its entrance. A placement, taken from
 * the topic or derived from the shape of slide and picture, is reduced to one of three
 * arrangements, which decides the room for the picture, the width of the text and the title's font
 * sizes. The picture is sized first; the text column is then fitted around or next to it, with the
 * helpers shared by single-topic slides. Placement and animation flag are stored on the slide,
 * where the presentational step reads them.
 */
import type { Size } from '../../../basics/geometry/size'
import type { ImagePlacement } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import { placeBackgroundShapes } from '../../boxes/backgroundShapes'
import { centerIn } from '../../boxes/boxMakers'
import { finishLayout } from '../../boxes/finishLayout'
import { centeredRow } from '../../boxes/flow'
import { beginLayout, type LayoutContext, type TemplateOptions } from '../../boxes/layoutContext'
import { imageFeatureOf, imageSizeClass, makePictureBox, ratioOf, sizeCovering, sizeInside } from '../../boxes/pictures'
import type { SlideContent } from '../../content/slideContent'
import type { TopicImage } from '../../content/topicContentProvider'
import type { Box, GroupBox, ImageBox } from '../../records/box'
import { contentGroupBoxId, imageBoxId, titleBoxId } from '../../records/boxIds'
import { findBoxById, requireBox } from '../../records/boxTree'
import type { SlideDraft } from '../../records/slideDraft'
import { isLandscape, isPortrait } from '../../records/slideGeometry'
import { isSvgMarkup } from '../../text/svgMarkup'
import type { SlideLayoutEntry, SlideLayoutVariant } from '../layoutEntry'
import {
  addEntrance,
  fadeIn,
  fromTopToBottom,
  ONCE_SHOWN,
  RISING_DEPTH,
  RISING_INTERVAL,
  rise,
  riseInTurn,
} from '../presenting/entrances'
import {
  addColumnScrolling,
  fitTopicColumn,
  hasTitleContent,
  layoutSecondaryBoxes,
  layoutTitledColumn,
  opensDeckSection,
  ownTitle,
  scrollingBelowHeader,
  type TitleSizes,
  topicContentFeatures,
} from './topicColumn'

// A topic with its picture: beside its text, above or below its title, or behind it all.

export const imageTopicSlideLayout: SlideLayoutEntry<'image-topic-slide'> = {
  id: 'image-topic-slide',
  isEligibleFor: (type, content) => type === 'topic' && !!content.topic.image,
  computeLayoutVariant: () => 'image-topic-slide',
}

export const imageTopicSlideVariant: SlideLayoutVariant<'image-topic-slide'> = {
  id: 'image-topic-slide',
  layoutTemplateSlide: layoutImageTopicTemplateSlide,
  generatePresentationalSlide: generatePresentationalImageTopicSlide,
}

export function imagePlacementFor(
  size: Size,
  content: SlideContent,
  image: TopicImage,
  { ignoresUserValue = false } = {},
): ImagePlacement {
  // Both a topic without a placement of its own and `ignoresUserValue` end in the default; the
  // flag tells a caller what would apply if the topic's choice were disregarded.
  return (ignoresUserValue ? null : content.topic.topicSlideImagePlacement) ?? defaultImagePlacement(size, image)
}

/** Equations and panoramas go above the title. */
export function defaultImagePlacement(size: Size, image: TopicImage): ImagePlacement {
  // A ratio of exactly 2 already counts as a panorama. Pictures of other size classes don't,
  // whatever their shape.
  const isPanorama = imageSizeClass(image) === 'normal' && ratioOf(image) >= 2
  // On a portrait slide every picture goes above the title, since there is little width to share.
  return isPortrait(size) || isPanorama || isSvgMarkup(image.source) ? 'aboveTitle' : 'left'
}

type Arrangement = 'beside' | 'inColumn' | 'behind'

/**
 * `inColumn` means the picture becomes part of the text column and scrolls with it; in the other
 * two it is a box of its own.
 */
const ARRANGEMENTS: Readonly<Record<ImagePlacement, Arrangement>> = {
  left: 'beside',
  right: 'beside',
  aboveTitle: 'inColumn',
  belowTitle: 'inColumn',
  full: 'behind',
}

function layoutImageTopicTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void {
  const { topic, headerTopic, calloutTopic } = content
  const { image } = topic
  if (!image) throw new Error('Missing image attributes for Topic Slide With Image')
  const placement = imagePlacementFor(slide, content, image)
  // The placement may come from topic content, so it is checked at run time too. `Object.hasOwn`
  // doesn't accept inherited names such as `toString`, which `in` would.
  if (!Object.hasOwn(ARRANGEMENTS, placement)) {
    throw new Error(`Undetermined slide layout for image placed for "${placement}"`)
  }
  // The entrance animations depend on this value and on the flag below, and they are added in a
  // later step that has only the slide to go by.
  slide.imagePlacement = placement
  slide.shouldSkipImageAnimations = topic.title === '' && !topic.markers?.length
  const context = beginLayout(slide, 'image-topic-slide', options)

  const hasText = hasTitleContent(topic) || !!(calloutTopic?.title || topic.labels?.length || topic.note?.plainText)
  const isFull = placement === 'full'
  // A full picture may use the whole slide. Without any text the arrangement is null, and the
  // picture gets the slide less its margins, whatever its placement.
  const zone = isFull ? slide : imageZoneOf(context, image, hasText ? ARRANGEMENTS[placement] : null)
  // A full picture covers its zone, so parts may reach beyond it; any other is kept inside the
  // zone. An outline is meant for pictures of normal size that aren't full.
  const imageBox = makePictureBox(context, { ...topic, image }, (isFull ? sizeCovering : sizeInside)(image, zone), {
    roles: ['primaryImage'],
    outlineWidth: imageSizeClass(image) === 'normal' && !isFull ? slide.normalImageOutlineWidth : undefined,
  })
  const text = hasText ? layoutImageTopicContentGroup(context, content, placement, imageBox, zone) : null
  const boxes = text ? arrange(context, placement, imageBox, text.groupBox) : [centerIn(imageBox, slide)]
  // The header adjustment needs boxes in their final places, so it comes after `arrange`.
  finishLayout(context, {
    boxes: scrollingBelowHeader(context, content, boxes),
    features: [imageFeatureOf(topic), ...(text?.features ?? [])],
    headerTopic,
  })
}

/** A small picture keeps twice the margins, and leaves more room to the text. */
function imageZoneOf({ slide, metrics }: LayoutContext, image: TopicImage, arrangement: Arrangement | null): Size {
  const isSmall = imageSizeClass(image) === 'small'
  const margins = isSmall ? 4 : 2
  const besideText = isSmall
    ? metrics.imageTopicSlideHLayoutImageZoneWidthForSmallImage
    : metrics.imageTopicSlideHLayoutImageZoneWidth
  const inColumn = isSmall
    ? metrics.imageTopicSlideVLayoutImageZoneHeightForSmallImage
    : metrics.imageTopicSlideVLayoutImageZoneHeight
  // Beside the text the width is set by the metrics, in the column the height is, and the other
  // side follows from the slide. On a slide 900 high with a vertical padding of 40, a picture
  // beside the text may be 820 high, a small one 740.
  return {
    width: arrangement === 'beside' ? besideText : slide.width - margins * metrics.hSlidePadding,
    height: arrangement === 'inColumn' ? inColumn : slide.height - margins * metrics.vSlidePadding,
  }
}

function layoutImageTopicContentGroup(
  context: LayoutContext,
  content: SlideContent,
  placement: ImagePlacement,
  imageBox: ImageBox,
  zone: Size,
) {
  const { slide, metrics, contentWidth } = context
  const { topic } = content
  const arrangement = ARRANGEMENTS[placement]
  const isBeside = arrangement === 'beside'
  // This subtracts the zone's width and not the picture's, so the text is equally wide next to a
  // narrow picture. With a content width of 1500, a zone of 700 and a spacing of 60, the text gets
  // 740.
  const textWidth = isBeside
    ? contentWidth - zone.width - metrics.imageTopicSlideHLayoutSpacingAroundImage
    : contentWidth
  const secondary = layoutSecondaryBoxes(context, content, textWidth, { isShown: !!topic.note?.plainText })
  const title = hasTitleContent(topic) ? ownTitle(context, topic, { maxWidth: textWidth }) : null
  // Beside a picture the column is as wide as its text and has no side padding; otherwise it spans
  // the slide and pads itself. The picture joins the frame above or below the title only, because
  // in the other placements `arrange` positions it. The spacing between labels and note given here
  // overrides the default in `layoutTopicColumn`.
  const frame = {
    secondary,
    maxWidth: isBeside ? textWidth : slide.width,
    padding: isBeside ? 0 : metrics.hSlidePadding,
    labelListWidth: textWidth,
    spacingBetweenLabelListAndNote: metrics.vPaddingMedium,
    ...((placement === 'aboveTitle' || placement === 'belowTitle') && {
      imageBox,
      imagePlacement: placement,
      spacingAroundImage: metrics.vPaddingSmall,
    }),
  }
  // On a landscape slide a picture as wide as its zone makes the text start at the leading edge,
  // even a title of one line. The tolerance of 1 absorbs rounding: 1499.6 in a zone of 1500 still
  // counts as full width.
  const fillsWidth = arrangement === 'inColumn' && isLandscape(slide) && imageBox.bounds.width > zone.width - 1
  // The fitting calls this with the font sizes it tries, so it has to build a complete column from
  // the size alone.
  const columnAt = (fontSize: number) => layoutTitledColumn(context, frame, title, fontSize, isBeside || fillsWidth)
  const column = fitTopicColumn(context, columnAt, titleSizesOf(context, arrangement), secondary)
  return { groupBox: column.groupBox, features: topicContentFeatures(topic, column.title, secondary) }
}

/**
 * These are the beginnings of metric names. `behind` uses the sizes of a topic slide without a
 * picture.
 */
const FONT_METRICS = {
  beside: 'imageTopicSlideHLayout',
  inColumn: 'imageTopicSlideVLayout',
  behind: 'topicSlide',
} as const

function titleSizesOf({ metrics }: LayoutContext, arrangement: Arrangement): TitleSizes {
  const sizeOf = (step: 'Large' | 'Medium' | 'Small') => metrics[`${FONT_METRICS[arrangement]}TitleFontSize${step}`]
  // For `beside` and `Large` the key is `imageTopicSlideHLayoutTitleFontSizeLarge`. A title in a
  // column that has to scroll is set in the medium size.
  return { large: sizeOf('Large'), medium: sizeOf('Medium'), small: sizeOf('Small'), scrollable: sizeOf('Medium') }
}

/** In the order of drawing. */
function arrange({ slide, metrics }: LayoutContext, placement: ImagePlacement, image: Box, column: Box): Box[] {
  const gap = metrics.imageTopicSlideHLayoutSpacingAroundImage
  switch (placement) {
    case 'left':
      // Reversing changes the drawing order and not the positions: the text comes first and the
      // picture last, as in the case of `right`.
      return centeredRow(image, gap, column, slide).reverse()
    case 'right':
      return centeredRow(column, gap, image, slide)
    case 'full':
      // The picture has to come first here, or it would cover the text.
      return [image, centerIn(column, slide)]
    default:
      // Above or below the title the picture is already inside the column, so returning it as well
      // would draw it twice.
      return [centerIn(column, slide)]
  }
}

function generatePresentationalImageTopicSlide(
  slide: SlideDraft,
  content: SlideContent,
  disablesAnimations: boolean,
): void {
  // A slide that shows nothing but its picture has no column, so this may be null.
  const column = findBoxById(slide.boxes, contentGroupBoxId(slide.topicId), 'group')
  if (column) addColumnScrolling(slide, column)
  addImageTopicSlideEnteringAnimations(slide, requireBox(findBoxById(slide.boxes, imageBoxId(slide.topicId))), column)
  placeBackgroundShapes(slide, content, disablesAnimations)
}

function addImageTopicSlideEnteringAnimations(slide: SlideDraft, image: Box, column: GroupBox | null): void {
  // The order of the tests matters. A full picture is handled before the column is looked at, so
  // it gets the same entrance with or without text.
  if (!opensDeckSection(slide)) addImageTopicFadeInAnimations(slide, image, column?.children ?? [])
  else if (slide.imagePlacement === 'full') addFullImageEntranceAnimations(slide, image, column?.children ?? [])
  else if (column) addImageAndContentRisingAnimations(slide, image, column.children)
  else addLoneImageEntranceAnimations(slide, image)
}

function addFullImageEntranceAnimations(slide: SlideDraft, image: Box, texts: readonly Box[]): void {
  // Fade and scaling share this group, and the texts wait for it by name. The picture starts at
  // 1.2 times its size and shrinks to its normal size while it fades in.
  const settling = { group: 'scaleDownImage', easing: 'easeInOutCubic' }
  const scaleDown = { id: image.id, from: { transform: [{ scale: 1.2 }] }, to: { transform: [{ scale: 1 }] } }
  addEntrance(slide, [
    { moves: fadeIn(image), duration: 2.5, ...settling },
    { moves: [scaleDown], duration: 1.75, ...settling },
    ...riseInTurn(texts, { after: settling.group }),
  ])
}

/** A picture beside the text rises with the title. */
function addImageAndContentRisingAnimations(slide: SlideDraft, image: Box, boxes: readonly Box[]): void {
  // `findIndex` gives -1 when the column has no title; the picture then rises without delay. With
  // a callout above the title the index is 1, so the picture waits one interval.
  const titleIndex = Math.max(
    0,
    fromTopToBottom(boxes).findIndex(box => box.id === titleBoxId(slide.topicId)),
  )
  // A picture inside the column already rises in turn with the other boxes, and must not be
  // animated a second time.
  const beside = boxes.includes(image) ? [] : [image]
  addEntrance(slide, [
    ...riseInTurn(boxes, ONCE_SHOWN),
    ...rise(beside, RISING_DEPTH, ONCE_SHOWN, RISING_INTERVAL * titleIndex),
  ])
}

function addLoneImageEntranceAnimations(slide: SlideDraft, image: Box): void {
  addEntrance(slide, riseInTurn([image], ONCE_SHOWN))
}

/** What glides in from the list slide is there already: the title, or the picture of a topic without one. */
function addImageTopicFadeInAnimations(slide: SlideDraft, image: Box, boxes: readonly Box[]): void {
  // The picture is taken out here because it is passed to `fadeIn` separately, and a picture
  // within the column would otherwise fade in twice.
  const others = boxes.filter(box => box !== image && box.id !== titleBoxId(slide.topicId))
  addEntrance(slide, [{ moves: fadeIn(slide.shouldSkipImageAnimations ? null : image, ...others), duration: 1 }])
}

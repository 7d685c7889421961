import type { Size } from '../../basics/geometry/size'
import { addWatermarkBox } from '../boxes/watermark'
import type { SlideContent } from '../content/slideContent'
import { presentFields } from '../records/presentFields'
import type { SlideType } from '../records/requests'
import type { DeckPlace, Slide } from '../records/slide'
import type { LayoutOptions } from '../records/slideAlias'
import { appendSlideAliases, type SlideDraft } from '../records/slideDraft'
import { DEFAULT_SLIDE_SIZE } from '../records/slideGeometry'
import type { TextMeasurer } from '../text/textMeasurer'
import type { SlideTheme } from '../themes/slideTheme'
import { chooseSlideLayout } from './chooseSlideLayout'
import type { SlideLayoutVariant } from './layoutEntry'
import { SLIDE_LAYOUT_VARIANTS, SLIDE_LAYOUTS } from './slideLayouts'

export interface TemplateSlideOptions {
  readonly size?: Size
  readonly theme: SlideTheme
  /** The theme's fonts must have loaded. Its element is removed again afterwards. */
  readonly measurer: TextMeasurer
  readonly disablesWatermark?: boolean
}

/** The boxes of a topic's slides of one type. This is the costly stage: keep what it gives. */
export function layOutTemplateSlide(
  type: SlideType,
  content: SlideContent,
  { size = DEFAULT_SLIDE_SIZE, theme, measurer, disablesWatermark }: TemplateSlideOptions,
): Slide {
  const slide = presentFields<SlideDraft>({
    type,
    layout: chooseSlideLayout(type, content),
    topicId: content.topic.id,
    parentTopicId: content.parentTopic?.id ?? null,
    subtopics: content.subtopics.map(subtopic => subtopic.id),
    headerTopicId: content.headerTopic?.id,
    calloutTopicId: content.calloutTopic?.id,
    topicLevel: content.topicLevel,
    boxes: [],
    backgroundBoxes: [],
    width: size.width,
    height: size.height,
  })
  try {
    variantOf(slide, content).layoutTemplateSlide(slide, content, { theme, measurer })
  } finally {
    measurer.remove()
  }
  if (!disablesWatermark) addWatermarkBox(slide, { theme })
  return slide
}

/** The template at one place of its deck. The template stays as it is, and shares the boxes that don't change. */
export function presentationalSlideOf(
  template: Slide,
  { aliases = [], ...neighbours }: DeckPlace,
  content: SlideContent,
  disablesAnimations: boolean,
  layoutOptions?: LayoutOptions,
): Slide {
  const slide: SlideDraft = { ...template, ...presentFields(neighbours) }
  appendSlideAliases(slide, ...aliases)
  variantOf(slide, content).generatePresentationalSlide(slide, content, disablesAnimations, layoutOptions)
  return slide
}

export function variantOf(slide: Slide, content: SlideContent): SlideLayoutVariant {
  return SLIDE_LAYOUT_VARIANTS[SLIDE_LAYOUTS[slide.layout].computeLayoutVariant(slide, content)]
}

import type { Size } from '../../basics/geometry/size'
import type {
  ImagePlacement,
  ListSlideDelivery,
  SlideVisibility,
} from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { SlideLayoutId } from '../records/layoutIds'

/**
 * All that slides know of a map. Every id that `getSubtopics` gives for a topic has that topic as its parent; the
 * starting topic and the floating topics are the roots of the deck.
 */
export interface TopicContentProvider {
  /** The root topic, or a topic that the host chose. */
  getStartingTopicId(): string | null
  getFloatingTopics?(): readonly string[]
  /** Null for an id that is not in the map. */
  getTopicAttributes(id: string): TopicAttributes | null
  getSubtopics(id: string): readonly string[]
  getParentTopicId(id: string): string | null
  /** Without it no ending screen is shown. */
  getEndingScreenContent?(theme: AppearanceTheme): Promise<EndingScreenContent | null>
}

export interface AppearanceTheme {
  readonly map: { readonly background: string }
}

export interface EndingScreenContent extends Size {
  readonly svgString: string
}

/** One topic as the slides see it. A setting that is null or absent means that no choice was made. */
export interface TopicAttributes {
  readonly id: string
  readonly title: string
  readonly labels?: readonly string[]
  readonly note?: { readonly plainText?: string; readonly html?: string }
  readonly image?: TopicImage | null
  /** What the topic's image plays. */
  readonly video?: { readonly videoSource: string }
  /** The summaries over this topic's subtopics. */
  readonly summaries?: readonly SummaryRange[]
  readonly hyperlink?: TopicHyperlink | null
  readonly markers?: readonly TopicMarker[]
  readonly calloutTopicId?: string
  readonly topicSlide?: SlideVisibility | null
  readonly topicSlideImagePlacement?: ImagePlacement | null
  readonly listSlides?: SlideVisibility | null
  readonly listSlideLayout?: SlideLayoutId | null
  readonly listSlideDelivery?: ListSlideDelivery | null
  readonly summarySlide?: SlideVisibility | null
  /** Replaces the default rule. "fishbone" and "timeline" also give the children's list slides their head layouts. */
  readonly preferredDefaultListSlideLayout?: SlideLayoutId
}

export interface TopicImage {
  /** A URL, or SVG markup, which is drawn in the slide's foreground colour. */
  readonly source: string
  /** The natural size; with a side of 0 the image counts as none when a layout is chosen. */
  readonly size: Size
}

export interface TopicHyperlink {
  readonly href: string
  /** The kind of link, such as "webpage"; it selects the icon. */
  readonly type: string
}

export interface TopicMarker {
  readonly imageSource: string
}

/** A summary topic and the subtopics that it covers, both ends included. */
export interface SummaryRange {
  readonly topicId: string
  readonly startIndex: number
  readonly endIndex: number
}

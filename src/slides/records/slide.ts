import type { Size } from '../../basics/geometry/size'
import type { ImagePlacement } from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { TopicLevel } from '../content/topicRelations'
import type { Box, BoxId } from './box'
import type { BackgroundColorBrick, BackgroundShapeTemplate } from './decoration'
import type { SlideLayoutId } from './layoutIds'
import type { SlideType } from './requests'
import type { SlideAlias } from './slideAlias'
import type { AdditionalEnteringState, SlideState, SlideWideValues, StageAnimation } from './slideState'

/**
 * One screen of a talk, as plain data. A template slide has the boxes of one slide type and topic; a presentational
 * slide is a template with a place in the deck, states, animations and decoration. Neither changes once it is made.
 */
export interface Slide extends Size, SlideStyleValues, DeckPlace {
  readonly type: SlideType
  readonly layout: SlideLayoutId
  readonly topicId: string
  readonly parentTopicId: string | null
  readonly subtopics: readonly string[]
  readonly headerTopicId?: string
  readonly calloutTopicId?: string
  readonly topicLevel: TopicLevel
  /** The first lies lowest. */
  readonly boxes: readonly Box[]
  /** On a layer beneath all of `boxes`. */
  readonly backgroundBoxes: readonly Box[]
  readonly contentClipPath?: string
  readonly imagePlacement?: ImagePlacement
  readonly shouldSkipImageAnimations?: boolean
  readonly contentFeatures?: readonly ContentFeature[]

  /** Taken before the slide enters. */
  readonly enteringStates?: SlideState
  readonly additionalEnteringStates?: readonly AdditionalEnteringState[]
  readonly enteringAnimations?: readonly StageAnimation[]
  readonly leavingAnimations?: readonly StageAnimation[]
  readonly presenterPerspectiveStates?: SlideState
  /** Undoes the presenter's perspective. */
  readonly revertedPresenterPerspectiveStates?: SlideState
  /** The groups that going forward or backward scrolls through before the slide is left. */
  readonly multistepBoxes?: readonly BoxId[]
}

/** Where a presentational slide stands in its deck. */
export interface DeckPlace {
  readonly aliases?: readonly SlideAlias[]
  readonly previousSlide?: SlideAlias
  readonly nextSlide?: SlideAlias
}

/** What a theme gives a slide. A shape style that is absent means "default", or no indicator. */
export interface SlideStyleValues extends SlideWideValues {
  /** The colour of icons and equations. */
  readonly foregroundColor?: string
  readonly watermarkColor?: string
  readonly hitRegionActiveFillColor?: string
  readonly hitRegionHighlightTextColor?: string
  readonly opacityForPendingSubtopicsUnderPresenterPerspectiveMode?: number
  readonly braceCurveShapeStyle?: 'none' | 'default' | 'innocence' | 'shape-for-you' | 'hubble-bubble' | 'hand-drawn'
  readonly braceParentTopicIndicatorShapeStyle?: 'underline'
  readonly braceSubtopicIndicatorShapeStyle?: 'leading-line' | 'underline'
  readonly bulletDotShapeStyle?: 'default' | 'midnight-rose' | 'hand-drawn'
  readonly lyricArrowShapeStyle?: 'default' | 'innocence' | 'hand-drawn'
  readonly lyricParentIndicatorShapeStyle?: 'underline'
  readonly timelineTimePointShapeStyle?: 'default' | 'hand-drawn'
  readonly treeChartSubtopicIndicatorShapeStyle?: 'leading-line' | 'underline'
  readonly treeChartTreeBranchShapeStyle?: 'default' | 'shape-for-you' | 'none'
  readonly titlePlacement?: 'top' | 'left'
  readonly normalImageOutlineWidth?: number
  /** After how many main branches the sets of shapes repeat. */
  readonly backgroundShapeGroupCount?: number
  readonly backgroundShapeTemplates?: readonly BackgroundShapeTemplate[]
  /** Further shapes for a topic slide whose content leaves room. */
  readonly fitInPageTopicAddedBackgroundShapeTemplates?: readonly BackgroundShapeTemplate[]
  readonly backgroundColorBricks?: readonly BackgroundColorBrick[]
  /** How the shapes come in; without one they fly in. */
  readonly backgroundShapeLaunchEffect?: 'scale' | 'stroke-offset'
}

/** Something of a topic that a slide shows. A topic slide that adds nothing to its list slide can be skipped. */
export interface ContentFeature {
  readonly kind: 'title' | 'markers' | 'image' | 'callout' | 'labels' | 'note'
  readonly topicId: string
  readonly integrity: 'partial' | 'full'
}

export function isContentFeatureCoveredBy(feature: ContentFeature, other: ContentFeature): boolean {
  return (
    feature.kind === other.kind &&
    feature.topicId === other.topicId &&
    (feature.integrity === 'partial' || other.integrity === 'full')
  )
}

/*
 * Holds the resolved display values of a topic as one readonly record, so that later steps need
 * not return to the stored attributes. A TopicFigure carries this record next to its model
 * attributes and computed style, where values are still texts and can be null. Here colors are
 * Rgba, sizes are numbers and many open choices are settled as booleans. The recommended styles
 * close the circle: they are functions that take the whole figure and give the value that goes
 * with a new shape. Everything here is a type, and the imports are type-only, so the mutual
 * reference with the figure's module does not exist at run time.
 */
import type { Insets } from '../../basics/geometry/insets'
import type { Size } from '../../basics/geometry/size'
import type { Rgba } from '../../toolkit/color/rgba'
import type { TextAlignment, TextDecoration, TextLineWrapRule, TextTransform } from '../../toolkit/text/textEnums'
import type { ArrowPaddingLevel, ConnectionSpacingLevel } from '../../toolkit/vocabulary/spacingLevels'
import type { LinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import type { LayoutInput } from '../engine/layoutInput'
import type { RangeAllocation } from './branch'
import type { TitleTextSpan } from './titleText'
import type { TopicFigure } from './topicFigure'

/** Everything that drawing, placing and editing a topic read about it. */
export interface TopicViewAttributes {
  readonly isOutOfScope: boolean
  /** Visible children, then summary topics, then the callout. */
  readonly allVisibleSubtopics: readonly string[]
  /**
   * Being foldable, being folded and showing a button are separate flags, and the type ties none
   * of them to another. Code that draws a button has to read the visibility flag, not infer it
   * from the folded state.
   */
  readonly isBranchFoldable: boolean
  readonly isBranchFolded: boolean
  readonly isBranchExportable: boolean
  readonly isFoldButtonVisible: boolean
  readonly isUnfoldButtonVisible: boolean
  /**
   * A number even when the button is hidden, so a radius above 0 does not show that there is a
   * button.
   */
  readonly foldButtonRadius: number
  readonly unfoldButtonRadius: number
  readonly foldingPointDistance: number
  readonly unfoldButtonFontFamily: readonly string[]
  readonly isConnectionLineVisibleForUnfoldButton: boolean
  readonly canHaveFloatingTopics: boolean

  /**
   * Says what the topic may hold, while the list after it says what is shown; an empty list
   * therefore does not mean that children are forbidden.
   */
  readonly canHaveChildrenTopics: boolean
  readonly visibleChildrenTopics: readonly string[]
  readonly canHaveBoundaries: boolean
  /** Those over children, inner ones before the ones that contain them. */
  readonly visibleNormalBoundaries: readonly string[]
  /**
   * Keyed by the child's topic id. The value is a list because ranges can nest: with one boundary
   * over A and B inside another over A to C, two ranges cover A. A lookup for an id without an
   * entry gives undefined, which callers must handle.
   */
  readonly boundaryAllocationStackForChildTopicById: ReadonlyMap<string, readonly RangeAllocation[]>
  readonly areBoundariesOverNode: boolean
  readonly canHaveMasterBoundaries: boolean
  /** Those around the topic's whole branch. */
  readonly visibleMasterBoundaries: readonly string[]
  readonly visibleBoundaries: readonly string[]
  readonly canHaveSummaries: boolean
  readonly summaryAllocationStackForChildTopicById: ReadonlyMap<string, readonly RangeAllocation[]>
  readonly visibleSummaryTopics: readonly string[]
  readonly canHaveCallouts: boolean
  /**
   * Null when there is no callout to show. When set, it is also the last entry of
   * `allVisibleSubtopics`.
   */
  readonly visibleCalloutId: string | null

  /** The loading indicator while the image loads; null without one and after a failure. */
  readonly imageViewSource: string | null
  /**
   * Needed besides the source, which holds the loading indicator in the meantime: a source that
   * isn't null does not prove that the picture has arrived. Likewise, a null source needs the
   * failure flag to tell a failed image from a topic without one.
   */
  readonly isImageLoadingInProgress: boolean
  readonly isImageTrusted: boolean
  readonly hasImageLoadingFailed: boolean
  readonly imageSizeConstraints: ImageSizeConstraints
  readonly imageViewBorderLineColor: Rgba
  readonly imageViewBorderLineWidth: number
  readonly imageViewOpacity: number
  readonly imageViewShadow: { readonly color: Rgba; readonly blur: number } | null
  /** The side of the title on which the image stands: "left", "top", "right" or "bottom". */
  readonly imageViewPlacement: string
  /**
   * Settled to a plain boolean, whereas the stored `imageLockRatio` can also be null.
   */
  readonly isImageRatioLocked: boolean

  readonly linkPreviewInfo: LinkPreviewInfo | null
  readonly linkPreviewImageSource: string | null
  readonly isLinkPreviewImageLoading: boolean
  readonly hasLinkPreviewImageFailed: boolean
  readonly linkPreviewImageSizeConstraints: ImageSizeConstraints
  /** Null for a link that isn't embedded. */
  readonly embedViewSize: Size | null
  readonly embedViewSource: string | null

  readonly nodeShapeClass: string
  readonly availableNodeShapeClasses: readonly string[]
  /** Per shape class, the attributes that should change together with the shape. */
  readonly recommendedStylesForChangingNodeShapeClass: ReadonlyMap<string, Readonly<Record<string, RecommendedStyle>>>
  readonly nodeFillColor: Rgba
  /**
   * The fill as seen over what lies behind the node. A black fill at half opacity over white looks
   * mid-gray here, while `nodeFillColor` keeps the black and its alpha. Without a fill, the
   * computed style gives the backdrop itself, so this color can't tell whether the node is filled.
   */
  readonly nodeBlendedFillColor: Rgba
  readonly allowChangingNodeFillColor: boolean
  readonly nodeFillPattern: string
  readonly availableNodeFillPatterns: readonly string[]
  readonly nodeBorderLineWidth: number
  readonly allowChangingNodeBorderLineWidth: boolean
  readonly nodeBorderLineColor: Rgba
  readonly allowChangingNodeBorderLineColor: boolean
  readonly nodeBorderLinePattern: string
  readonly availableNodeBorderLinePatterns: readonly string[]
  /**
   * Null when the topic has no width of its own, which is different from a width of 0.
   */
  readonly nodeCustomWidth: number | null
  readonly isNodeWidthCustomizable: boolean
  readonly isNodeShapeProportional: boolean
  readonly isNodeBorderLineHandDrawn: boolean
  readonly nodeBasePaddings: Insets
  readonly isNodeBackgroundViewIsolated: boolean
  readonly includesLabelGroupInNode: boolean
  readonly usesNodeContentAsCalloutTargetBounds: boolean

  /** In the stored order; markers whose picture is missing or still loading are left out. */
  readonly visibleMarkers: readonly TopicMarker[]
  /**
   * Its order can differ from the stored one, so match markers between the lists by id, not by
   * index. Positions in `visibleMarkers` can also differ from those in the document: with a, b and
   * c stored and b still loading, c is at index 1, not 2.
   */
  readonly sortedMarkers: readonly TopicMarker[]
  readonly markerImageSize: Size
  /** Negative: markers overlap. */
  readonly markerSpacing: number
  readonly markerBorderLineWidth: number
  readonly markerBorderLineColor: Rgba

  readonly connectionShapeClass: string
  readonly availableConnectionShapeClasses: readonly string[]
  readonly connectionSourceArrowShapeClass: string
  readonly connectionTargetArrowShapeClass: string
  readonly availableConnectionTargetArrowShapeClasses: readonly string[]
  readonly connectionLineWidth: number
  readonly allowChangingConnectionLineWidth: boolean
  readonly connectionLineColor: Rgba
  readonly allowChangingConnectionLineColor: boolean
  readonly connectionLinePattern: string
  readonly availableConnectionLinePatterns: readonly ConnectionLinePatternChoice[]
  /**
   * When true, a pattern choice that has a `taperedFallback` stands for that fallback, not for its
   * own id.
   */
  readonly isConnectionLineTapered: boolean

  readonly isFreePositioningSupported: boolean
  readonly isFreePositioningEnabled: boolean
  readonly isPositionResettable: boolean
  /**
   * The two structure classes between which the topic can switch. Null means that there is no such
   * pair, so check it before acting on `isBalancedMapEnabled`, which has a value either way.
   */
  readonly balancedMapSupport: {
    readonly balancedStructureClass: string
    readonly unbalancedStructureClass: string
  } | null
  readonly isBalancedMapEnabled: boolean
  /** The visible children to which a line is drawn. */
  readonly connectableChildrenTopics: readonly string[]
  readonly majorSpacingLevel: ConnectionSpacingLevel
  readonly treeLikeMajorSpacingLevel: ConnectionSpacingLevel
  readonly connectionArrowPaddingLevel: ArrowPaddingLevel
  readonly connectionArrowLength: number
  readonly enableOutwardOffset: boolean

  readonly titleText: string
  readonly titleTextFontFamily: readonly string[]
  readonly titleTextFontSize: number
  readonly titleTextFontWeight: number
  readonly titleTextFontItalic: boolean
  readonly titleTextTransform: TextTransform
  readonly titleTextDecoration: TextDecoration
  readonly titleTextAlign: TextAlignment
  readonly titleTextColor: Rgba
  /**
   * The key can be missing altogether, so test for undefined; the stored spans may use null for
   * the same case.
   */
  readonly titleTextBackgroundColor?: Rgba
  /**
   * The title after `titleTextTransform`. A transform can change the length, as "ß" becomes "SS"
   * in upper case, so offsets in this text must not be used in `titleText`, nor the other way
   * round.
   */
  readonly transformedTitleText: string
  readonly attributedTitleText: readonly TitleTextSpan[]
  readonly transformedAttributedTitleText: readonly TitleTextSpan[]
  readonly titleTextLineWrap: TextLineWrapRule
  /**
   * Check for 'normal' before calculating with it; the line height of labels is a plain number.
   */
  readonly titleTextLineHeight: number | 'normal'

  readonly sortedLabels: readonly string[]
  /**
   * Not yet the labels on screen: the label group of the node keeps those that have room and lets
   * an ellipsis stand for the others.
   */
  readonly renderableLabels: readonly string[]
  readonly labelTextFontFamily: readonly string[]
  readonly labelTextFontSize: number
  readonly labelTextLineHeight: number
  readonly labelTextAlignment: TextAlignment
  readonly labelTextColor: Rgba
  readonly labelBackgroundColor: Rgba
  readonly labelBorderLineWidth: number
  readonly labelBorderColor: Rgba
  readonly labelCornerRadius: number
  readonly labelPaddings: Insets
  readonly labelTextMinWidth: number
  readonly labelMaxRows: number
  readonly horizontalSpacingBetweenLabelViews: number
  readonly verticalSpacingBetweenLabelRows: number
  readonly verticalSpacingBetweenNodeAndLabelGroup: number

  readonly infoButtonText: string | null
  readonly infoButtonTextColor: Rgba
  readonly infoButtonFontFamily: readonly string[]
  readonly infoButtonFontSize: number
  readonly infoButtonFontWeight: number
  readonly taskButtonFontFamily: readonly string[]
  readonly taskButtonFontWeight: number
  readonly taskPriorityFontFamily: readonly string[]
  readonly taskPriorityFontWeight: number
  readonly subContentTextFontFamily: readonly string[]
  readonly subContentTextFontWeight: number
  readonly subContentTextFontSize: number
  readonly subContentTextColor: Rgba
  readonly linkPreviewTextFontFamily: readonly string[]
  readonly linkPreviewSurfaceColor: Rgba
  readonly linkPreviewNameTextColor: Rgba
  readonly linkPreviewMetadataTextColor: Rgba
  readonly linkPreviewBorderColor: Rgba
  readonly linkPreviewShadowColor: Rgba
  readonly subContentCellBackgroundColor: Rgba
  readonly taskIconFrontColor: Rgba
  readonly taskIconBackColor: Rgba
  readonly taskIconImageSize: Size
  readonly taskMemberNameMaxWidth: number
  readonly taskMemberMoreIconContentFontSize: number

  readonly connectionLineHandDrawnRoughness: number
  /** Joints of the hand-drawn border that stay open, as stroke indexes. */
  readonly nodeBorderLineHandDrawnBrokenLine: readonly number[]
  readonly nodeBorderHandDrawnConfig: HandDrawnConfig
  readonly connectionLineHandDrawnConfig: HandDrawnConfig
  readonly requiresNodeWidthJustification: boolean
  readonly calloutConnectionShapeFillColor: Rgba | null
  readonly supportsNumbering: boolean
  /** Empty for a topic without a number. */
  readonly nodeNumberingText: string
  /**
   * NonNullable strips null and undefined from the input's type and null is added back, so absence
   * has one form here and a check against null is enough.
   */
  readonly titleTextFolding: NonNullable<LayoutInput['titleTextFolding']> | null
  readonly requiresRelayoutForBranchExport: boolean
  readonly preferredBranchConnectionTarget: string
  readonly extrudesConnectionLineStart: boolean
  readonly emphasizesBorderForTaskedTopic: boolean
}

/**
 * Test a limit for 0 before using it. A picture 800 wide shrinks to 200 under a `maximumWidth` of
 * 200 but keeps its 800 under 0, where a bare Math.min would give 0.
 */
export interface ImageSizeConstraints {
  /** 0 for no limit. */
  readonly maximumWidth: number
  readonly maximumHeight: number
}

/** A marker of the topic with the picture that shows it. */
export interface TopicMarker {
  readonly id: string
  readonly name?: string | null
  /**
   * The type allows null, so code that takes markers from a list not filtered by picture has to
   * handle it.
   */
  readonly imageSource: string | null
}

/** Options for the hand-drawn line generator; empty for a line that isn't hand-drawn. */
export type HandDrawnConfig = Readonly<Record<string, unknown>>

/** Given the topic's figure, the value that its attribute should take with the new shape; null leaves it alone. */
export type RecommendedStyle = (topicFigure: TopicFigure) => string | number | null

/**
 * A choice with id A and fallback B draws A on an even line and B on a tapered one; without a
 * fallback, A serves for both.
 */
export interface ConnectionLinePatternChoice {
  readonly id: string
  /** The pattern to take instead where the line is tapered. */
  readonly taperedFallback?: string
}

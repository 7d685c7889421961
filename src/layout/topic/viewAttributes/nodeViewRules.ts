/*
 * Gives the default answers for a topic's node, its markers and its connection lines, one function
 * per view attribute. Most rules read the computed style or the registered extensions, and several
 * build on sibling attributes through `viewAttributes`, so an answer that replaces a default also
 * reaches the rules that depend on it. Marker sizes start from the title's font size, which comes
 * from the text rules merged into the same record. Lists and constant values are shared objects,
 * so topics with the same answer hold the same reference.
 */
import { compactMap } from '../../../basics/existence'
import { NONE } from '../../../basics/lists'
import { TopicType } from '../../../document/vocabulary/topicType'
import { white } from '../../../toolkit/color/rgba'
import { ArrowPaddingLevel, ConnectionSpacingLevel } from '../../../toolkit/vocabulary/spacingLevels'
import type { TopicStyleKey } from '../../../toolkit/vocabulary/styleKeys'
import { TopicClass } from '../../../toolkit/vocabulary/topicClass'
import type { ConnectionLinePatternChoice, TopicViewAttributes } from '../../figures/topicViewAttributes'
import { requiredColorOf, requiredNumberOf } from '../../style/styleValues'
import { nodePaddingsFor } from '../node/nodePaddings'
import type { ViewContext, ViewRules } from './viewRules'

// One object for all topics.
const NO_RECOMMENDATIONS: TopicViewAttributes['recommendedStylesForChangingNodeShapeClass'] = new Map()
const MARKER_BORDER_COLOR = white()

/** A topic's shape, fill and border, its markers, the lines to its children and the room between them. */
export const nodeViewRules = {
  nodeShapeClass: ({ topicFigure }) => topicFigure.computedStyle.shapeClass,
  availableNodeShapeClasses: ({ extensions }) => extensions.registeredTopicNodeShapeClasses ?? NONE,
  recommendedStylesForChangingNodeShapeClass: () => NO_RECOMMENDATIONS,
  nodeFillColor: ({ topicFigure }) => requiredColorOf(topicFigure.computedStyle.fillColor),
  nodeBlendedFillColor: ({ topicFigure }) => requiredColorOf(topicFigure.computedStyle.blendedFillColor),
  allowChangingNodeFillColor: isFreeToChoose('fillColor'),
  nodeFillPattern: ({ topicFigure }) => topicFigure.computedStyle.fillPattern,
  availableNodeFillPatterns: ({ extensions }) => extensions.registeredFillPatterns ?? NONE,
  nodeBorderLineWidth: ({ topicFigure }) => requiredNumberOf(topicFigure.computedStyle.borderLineWidth),
  allowChangingNodeBorderLineWidth: isFreeToChoose('borderLineWidth'),
  nodeBorderLineColor: ({ topicFigure }) => requiredColorOf(topicFigure.computedStyle.borderLineColor),
  allowChangingNodeBorderLineColor: isFreeToChoose('borderLineColor'),
  // Falls back to `solid` for a pattern that isn't on the topic's own list of available ones. With
  // no patterns registered that list is empty, so the answer is `solid` whatever the style says.
  nodeBorderLinePattern: ({ topicFigure, viewAttributes }) => {
    const { borderLinePattern } = topicFigure.computedStyle
    return viewAttributes.availableNodeBorderLinePatterns.includes(borderLinePattern) ? borderLinePattern : 'solid'
  },
  availableNodeBorderLinePatterns: ({ extensions }) => extensions.registeredLinePatterns ?? NONE,
  nodeCustomWidth: ({ topicFigure }) => topicFigure.modelAttributes.customWidth,
  isNodeWidthCustomizable: () => true,
  isNodeShapeProportional: () => false,
  isNodeBorderLineHandDrawn: () => false,
  // The padding depends on the class of the topic and on the sheet's compact setting, not on the
  // computed style.
  nodeBasePaddings: ({ topicFigure, sheetFigure }) =>
    nodePaddingsFor(topicFigure.modelAttributes.primaryClass, sheetFigure.viewAttributes.isCompactLayoutEnabled),
  isNodeBackgroundViewIsolated: () => false,
  includesLabelGroupInNode: () => false,
  usesNodeContentAsCalloutTargetBounds: () => false,

  // An id for which the instruments have no asset gives an empty result for `compactMap` to leave
  // out. The id is spread last, so the topic's marker id wins over an `id` that the asset might
  // carry.
  visibleMarkers: ({ topicFigure, instruments }) => {
    const { markers } = topicFigure.modelAttributes
    if (markers.length === 0) return NONE
    return compactMap(markers, id => {
      const asset = instruments.assetForMarker(id)
      return asset && { ...asset, id }
    })
  },
  // Sorts a copy, because `sort` works in place and would reorder the `visibleMarkers` that other
  // rules read. With fewer than two markers there is nothing to order and the same array is passed
  // on.
  sortedMarkers: ({ viewAttributes: { visibleMarkers }, instruments }) =>
    visibleMarkers.length < 2
      ? visibleMarkers
      : [...visibleMarkers].sort((a, b) => instruments.compareMarkers(a.id, b.id)),
  markerImageSize: ({ viewAttributes: { titleTextFontSize } }) => ({
    width: titleTextFontSize,
    height: titleTextFontSize,
  }),
  // Negative, so that neighbours overlap by half an image: a title of size 24 gives images of 24
  // by 24, a spacing of -12 and, in the next rule, a border of 4.
  markerSpacing: ({ viewAttributes }) => -viewAttributes.titleTextFontSize / 2,
  markerBorderLineWidth: ({ viewAttributes }) => viewAttributes.markerImageSize.width / 6,
  markerBorderLineColor: () => MARKER_BORDER_COLOR,

  connectionShapeClass: ({ topicFigure }) => topicFigure.computedStyle.lineClass,
  availableConnectionShapeClasses: ({ extensions }) => extensions.registeredTopicConnectionShapeClasses ?? NONE,
  connectionSourceArrowShapeClass: () => 'org.korva.arrowShape.none',
  connectionTargetArrowShapeClass: ({ topicFigure }) => topicFigure.computedStyle.arrowEndClass,
  availableConnectionTargetArrowShapeClasses: ({ extensions }) =>
    extensions.registeredConnectionArrowShapeClasses ?? NONE,
  connectionLineWidth: ({ topicFigure }) => requiredNumberOf(topicFigure.computedStyle.lineWidth),
  allowChangingConnectionLineWidth: isFreeToChoose('lineWidth'),
  connectionLineColor: ({ topicFigure }) => requiredColorOf(topicFigure.computedStyle.lineColor),
  allowChangingConnectionLineColor: isFreeToChoose('lineColor'),
  connectionLinePattern: ({ topicFigure }) => topicFigure.computedStyle.linePattern,
  availableConnectionLinePatterns: ({ extensions }) => linePatternChoicesOf(extensions.registeredLinePatterns ?? NONE),
  // The sheet's setting reaches only the central topic; other topics answer false even while it is
  // on.
  isConnectionLineTapered: ({ topicFigure, sheetFigure }) =>
    topicFigure.modelAttributes.primaryClass === TopicClass.CentralTopic &&
    sheetFigure.viewAttributes.isMainBranchLineTapered,

  isFreePositioningSupported: () => false,
  // All three conditions must hold. The first is read from the record, so the default above keeps
  // this false until another rule supports free positioning.
  isFreePositioningEnabled: ({ topicFigure, sheetFigure, viewAttributes }) =>
    viewAttributes.isFreePositioningSupported &&
    topicFigure.modelAttributes.topicType === TopicType.Root &&
    sheetFigure.viewAttributes.allowsMainTopicFreePositioning,
  // A topic without a stored position has nothing to reset. Otherwise the parent's attributes
  // decide, not the topic's own, and a topic without a parent figure answers false.
  isPositionResettable: ({ topicFigure, parentTopicFigure }) => {
    if (topicFigure.modelAttributes.position === null) return false
    const parent = parentTopicFigure()?.viewAttributes
    return !!parent?.isFreePositioningSupported && parent.isFreePositioningEnabled
  },
  balancedMapSupport: () => null,
  isBalancedMapEnabled: () => false,
  connectableChildrenTopics: ({ viewAttributes }) => viewAttributes.visibleChildrenTopics,
  majorSpacingLevel: () => ConnectionSpacingLevel.Thin,
  treeLikeMajorSpacingLevel: () => ConnectionSpacingLevel.Thin,
  connectionArrowPaddingLevel: () => ArrowPaddingLevel.None,
  connectionArrowLength: () => 0,
  enableOutwardOffset: () => true,
} satisfies Partial<ViewRules>

/** Whether the user's choice of the style counts: not where a structure fixes it. */
function isFreeToChoose(key: TopicStyleKey): (context: ViewContext) => boolean {
  // True only while the cascade holds null as `preUserValue` for this key. The key is bound once,
  // when the rules object is built, while the cascade is read on each call. The object above can
  // call this function before its declaration because function declarations are hoisted.
  return ({ topicFigure }) => topicFigure.styleCascade[key].preUserValue === null
}

// One list for all topics of an engine.
const choicesByPatterns = new WeakMap<readonly string[], readonly ConnectionLinePatternChoice[]>()

function linePatternChoicesOf(patterns: readonly string[]): readonly ConnectionLinePatternChoice[] {
  // The key is the array itself, not its contents: two equal lists get separate choices, and a
  // list changed in place would keep its old ones. Being weak, the map doesn't keep a list alive
  // that nothing else uses.
  let choices = choicesByPatterns.get(patterns)
  if (!choices) {
    choices = patterns.map(id => ({ id }))
    choicesByPatterns.set(patterns, choices)
  }
  return choices
}

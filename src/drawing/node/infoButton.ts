/*
 * Composes what follows a topic's title: a text button for its info item inside a group of its
 * own, or nothing where there is no such item. The type and the style come from the topic's
 * figure, and the button is sized before it is stacked. Group and button are both returned, along
 * with an expansion for touch that doesn't enter the laid-out size.
 */
import { insetsOf } from '../../basics/geometry/insets'
import type { Size } from '../../basics/geometry/size'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { NodeSuffixContent } from '../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../layout/figures/topicViewAttributes'
import { TextAlignment } from '../../toolkit/text/textEnums'
import type { TextView } from '../../toolkit/view/viewRecord'
import { InfoItemType } from '../../toolkit/vocabulary/topicContent/infoItems'
import { stackViewsHorizontally } from './stacking'

const NO_SUFFIX: NodeSuffixContent = {
  suffixGroupView: null,
  infoButtonView: null,
  infoButtonViewTouchHitRegionExpansion: null,
}

/** How much larger the button is for a finger. */
const TOUCH_EXPANSION = insetsOf(5)

/** What stands after the title: the sign that the topic has notes, a link or the like behind it. */
export function composeTopicSuffixContent({ topicId, topicFigure, instruments }: TopicContext): NodeSuffixContent {
  const { infoItemType } = topicFigure.extendedAttributes
  if (infoItemType === null) return NO_SUFFIX
  const infoButtonView = makeTopicInfoButtonView(
    topicId,
    infoItemType,
    topicFigure.viewAttributes,
    topicFigure.modelAttributes.href,
    instruments.measureText,
  )
  return {
    suffixGroupView: stackViewsHorizontally([{ view: infoButtonView }], {
      id: `topic-main-node-suffix-group-view:${topicId}`,
    }),
    infoButtonView,
    infoButtonViewTouchHitRegionExpansion: TOUCH_EXPANSION,
  }
}

/** A button for a page on the web is also a link, for exported pictures. */
export function makeTopicInfoButtonView(
  topicId: string,
  infoItemType: InfoItemType,
  {
    infoButtonText,
    infoButtonTextColor,
    infoButtonFontFamily,
    infoButtonFontSize,
    infoButtonFontWeight,
  }: Pick<
    TopicViewAttributes,
    'infoButtonText' | 'infoButtonTextColor' | 'infoButtonFontFamily' | 'infoButtonFontSize' | 'infoButtonFontWeight'
  >,
  href: string | null,
  measureText: LayoutInstruments['measureText'],
): TextView & Size {
  // Only these two types pass the address on. For others the link stays null, even when the topic
  // has one.
  const isWebLink = infoItemType === InfoItemType.WebLink || infoItemType === InfoItemType.MapLink
  const view: TextView = {
    id: `topic-info-button:${topicId}`,
    type: 'text',
    content: [{ text: infoButtonText ?? infoItemType }],
    fontFamily: infoButtonFontFamily,
    fontSize: infoButtonFontSize,
    fontWeight: infoButtonFontWeight,
    textColor: infoButtonTextColor,
    textAlignment: TextAlignment.Center,
    href: isWebLink ? href : null,
  }
  // A given button text gets a square box with the font size as its side, so size 14 makes 14x14
  // without measuring. Without one, the info item's type is shown as text instead, and its length
  // has to be measured.
  const { width, height } =
    infoButtonText === null ? measureText(view) : { width: infoButtonFontSize, height: infoButtonFontSize }
  return { ...view, width, height, minimumWidth: width }
}

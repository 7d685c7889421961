import { requireValue } from '../../../basics/existence'
import { topicElementOf } from '../../../document/repository/access'
import { ExtensionProviders } from '../../../document/vocabulary/extensionIds'
import { recordContentOf } from '../../../toolkit/vocabulary/topicContent/extensionContents'
import { runExtensionChain } from '../../extensions/extensionChain'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicExtendedStyle } from '../../figures/topicFigure'

const NO_STYLE: TopicExtendedStyle = {}

/** The sheet's settings for the topic's class, under those of the topic itself. */
export function computeTopicExtendedStyle(context: TopicContext): TopicExtendedStyle {
  return runExtensionChain(
    context,
    () => storedExtendedStyle(context),
    context.extensions.topicExtensions?.extendedStyle,
  )
}

/** What the topic's structure lets the user choose from; nothing without such a structure. */
export function computeTopicAvailableExtendedStyle(context: TopicContext): TopicExtendedStyle {
  return runExtensionChain(context, () => NO_STYLE, context.extensions.topicExtensions?.availableExtendedStyle)
}

function storedExtendedStyle({ input, topicId, topicFigure, sheetFigure }: TopicContext): TopicExtendedStyle {
  const { levelClass, primaryClass } = topicFigure.modelAttributes
  const { extendedStyles } = sheetFigure.modelAttributes
  const sheetStyle = (levelClass === null ? null : extendedStyles.get(levelClass)) ?? extendedStyles.get(primaryClass)
  const topic = topicElementOf(requireValue(input.sheet).ownerDocument.internalRepository, topicId)
  const ownStyle = recordContentOf(topic?.extensions?.[ExtensionProviders.ExtendedStyle])
  return sheetStyle || ownStyle ? { ...sheetStyle, ...ownStyle } : NO_STYLE
}

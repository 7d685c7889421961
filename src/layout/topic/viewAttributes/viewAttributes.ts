import { makeLazyPropertyRecord } from '../../extensions/lazyPropertyRecord'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicViewAttributes } from '../../figures/topicViewAttributes'
import { type LookRecords, lookOf } from '../styles/topicLook'
import { branchViewRules } from './branchViewRules'
import { imageViewRules } from './imageViewRules'
import { nodeViewRules } from './nodeViewRules'
import { textViewRules } from './textViewRules'
import { copyViewAttributes } from './viewAttributeRecord'
import type { ViewRules } from './viewRules'

const RECORDS_BEHIND: LookRecords = { own: ['extendedAttributes', 'styleCascade', 'computedStyle'], parent: [] }

/**
 * Computes every attribute at once, so that the images, markers and glyphs of all visible topics start to load before
 * anything is laid out.
 */
export function computeTopicViewAttributes(context: TopicContext): TopicViewAttributes {
  return makeLazyPropertyRecord(context, 'viewAttributes', rules, context.extensions.topicExtensions?.viewAttributes, {
    copyRecord: copyViewAttributes,
    look: lookOf(context, RECORDS_BEHIND),
  })
}

// How a plain topic of a logic chart looks and behaves; structures, shapes and style rules answer otherwise.
const rules: ViewRules = { ...branchViewRules, ...imageViewRules, ...nodeViewRules, ...textViewRules }

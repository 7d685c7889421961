/*
 * Binds the generic rule and context types to a topic's `viewAttributes` record, so that rule
 * tables and their helpers share one signature.
 */
import type { PropertyRules } from '../../extensions/lazyPropertyRecord'
import type { ContextWithRecord } from '../../figures/runContext'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicViewAttributes } from '../../figures/topicViewAttributes'

export type ViewRules = PropertyRules<TopicContext, 'viewAttributes', TopicViewAttributes>

export type ViewContext = ContextWithRecord<TopicContext, 'viewAttributes', TopicViewAttributes>

import { requireValue } from '../../document/repository/access'
import type { Rgba } from '../../toolkit/color/rgba'
import type { PropertyRules } from '../extensions/lazyPropertyRecord'
import type { ContextWithRecord } from '../figures/runContext'
import type { TopicContext } from '../figures/topicContext'
import type { TopicViewAttributes } from '../figures/topicFigure'
import { colorOf, numberOf } from '../style/styleValues'

export type ViewRules = PropertyRules<TopicContext, 'viewAttributes', TopicViewAttributes>

export type ViewContext = ContextWithRecord<TopicContext, 'viewAttributes', TopicViewAttributes>

/** One list for all that have nothing, so that they are equal at once. */
export const NONE: readonly never[] = []

/** Of a computed style, which holds only texts that can be read. */
export function requiredColorOf(text: string): Rgba {
  return requireValue(colorOf(text))
}

export function requiredNumberOf(text: string): number {
  return requireValue(numberOf(text))
}

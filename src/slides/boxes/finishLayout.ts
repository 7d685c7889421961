import type { TopicAttributes } from '../content/topicContentProvider'
import type { Box } from '../records/box'
import { updateAbsoluteBounds } from '../records/boxTree'
import type { ContentFeature } from '../records/slide'
import { appendContentFeatures } from '../records/slideDraft'
import { layoutHeader } from './header'
import type { LayoutContext } from './layoutContext'

export interface LayoutResult {
  /** Placed on the slide, the lowest first. */
  readonly boxes: readonly (Box | null)[]
  readonly features: readonly ContentFeature[]
  readonly headerTopic?: TopicAttributes | null
  readonly hasCompactHeader?: boolean
}

/** Puts the boxes on the slide, under its header; every variant ends with it. */
export function finishLayout(context: LayoutContext, result: LayoutResult): void {
  const { boxes, features, headerTopic, hasCompactHeader } = result
  const header = headerTopic ? layoutHeader(context, headerTopic, { compact: hasCompactHeader }) : []
  context.slide.boxes = updateAbsoluteBounds([...boxes.filter(box => box !== null), ...header])
  appendContentFeatures(context.slide, ...features)
}

import { isStructurallyEqual } from '../../../basics/equality'
import { oneForEachRun } from '../../../layout/figures/runContext'
import type { NodeShapeDescription } from '../../../layout/figures/topicNode'
import { describeTopicNodeShape, type ShapeSetting, type TopicNodeShape } from './topicNodeShape'

interface Outline {
  readonly shape: TopicNodeShape
  readonly setting: ShapeSetting
  readonly description: NodeShapeDescription
}

/** Where more differ, to look through them would take longer than to draw another. */
const MOST_OUTLINES_OF_ONE_WIDTH = 8

/** Titles are a whole number of units wide, so many topics of a large map have the very same outline: they share it. */
export const sharedOutlinesOf = oneForEachRun(() => {
  const outlinesByWidth = new Map<number, readonly Outline[]>()
  return (shape: TopicNodeShape, setting: ShapeSetting): NodeShapeDescription => {
    const outlines = outlinesByWidth.get(setting.contentSize.width) ?? []
    const known = outlines.find(each => each.shape === shape && isSameSetting(each.setting, setting))
    if (known) return known.description
    const description = describeTopicNodeShape(shape, setting)
    const kept = outlines.slice(0, MOST_OUTLINES_OF_ONE_WIDTH - 1)
    outlinesByWidth.set(setting.contentSize.width, [{ shape, setting, description }, ...kept])
    return description
  }
})

function isSameSetting(a: ShapeSetting, b: ShapeSetting): boolean {
  return (
    a.contentSize.height === b.contentSize.height &&
    a.lineWidth === b.lineWidth &&
    a.primaryClass === b.primaryClass &&
    a.hasCustomWidth === b.hasCustomWidth &&
    a.isBorderHandDrawn === b.isBorderHandDrawn &&
    a.nodeMinWidth === b.nodeMinWidth &&
    a.nodeMinHeight === b.nodeMinHeight &&
    a.nodeFillPattern === b.nodeFillPattern &&
    a.nodeBorderLinePattern === b.nodeBorderLinePattern &&
    a.borderOpacity === b.borderOpacity &&
    isStructurallyEqual(a.basePaddings, b.basePaddings)
  )
}

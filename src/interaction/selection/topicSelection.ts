/*
 * Finds the topic node at a point and defines how presses, taps and the modifier keys change a
 * selection of topics. Plain selecting and toggling come from the shared extension; added here are
 * a check on the topic's size and the run of siblings for Shift. All of them answer with a
 * function that yields the next context, or with null to let another extension try.
 */
import { isPointInside } from '../../basics/geometry/rect'
import { unique } from '../../basics/lists'
import { TopicType } from '../../document/vocabulary/topicType'
import type { PointerTarget, Selection } from '../../editing/context/editContext'
import type { ExecutorFactory, ExecutorOptions } from '../../editing/context/executor'
import { topicIdOfPointerTarget } from '../../editing/context/pointerTargets'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { absoluteHitRegionOfTopicNode } from '../../layout/queries/topicsInRect'
import type { HitTester } from '../handling/hitTesting'
import {
  makeSelectionExtension,
  pointedPartOfTopic,
  type SelectionRequestHandlingExtension,
} from './selectionExtensions'

export function makeHitTesterForTopicNode(): HitTester {
  return {
    testTopic: ({ point, topicFigure }) =>
      !topicFigure.viewAttributes.isOutOfScope && isPointInside(point, absoluteHitRegionOfTopicNode(topicFigure))
        ? { kind: 'topic', id: topicFigure.topicId }
        : null,
  }
}

/** Any part of a topic selects the topic. */
export function makeSelectionRequestHandlingExtensionForTopics(): SelectionRequestHandlingExtension {
  const { selectOnReach, selectOnTap } = makeSelectionExtension(pointedPartOfTopic('topics', topicIdOutsideOfGridCell))
  // Toggling accepts grid cells too, whereas a plain press or tap on a cell isn't answered here
  // and is left to other extensions.
  const { handleMultiSelection } = makeSelectionExtension(pointedPartOfTopic('topics', topicIdOfPointerTarget))
  return {
    selectOnReach: withoutRevealingLargeTopics(selectOnReach),
    selectOnTap: withoutRevealingLargeTopics(selectOnTap),
    handleMultiSelection,
    handleSequentialSelection: extendSelectionToSiblingRange,
  }
}

function topicIdOutsideOfGridCell(target: PointerTarget | null): string | null {
  return target?.kind === 'grid-cell' ? null : topicIdOfPointerTarget(target)
}

/** The map would jump away under the pointer to centre a topic that doesn't fit. One without a figure isn't selected. */
function withoutRevealingLargeTopics(select: ExecutorFactory): ExecutorFactory {
  return (context, options) => {
    // The selection is computed right away, not in the returned function, because its result
    // decides what is returned.
    const selected = select(context, options)?.()
    if (!selected) return null
    const { sheetFigure, visibleArea }: ExecutorOptions = options
    const figure = sheetFigure?.topicFigureByTopicId.get(topicIdOfPointerTarget(context.pointerTarget) ?? '')
    // Answering with the unchanged context, not with null, matters: after null, a press would
    // clear the selection. This also covers a press on a topic that is already selected.
    if (!figure || !selected.selection || selected === context) return () => context
    const { width, height } = figure.node.nodeOutlineBounds
    // One side that is too long is enough: a topic 900 wide is large in an area of 800 by 600.
    // Without a known area no topic is large.
    const isLarge = !!visibleArea && (width > visibleArea.width || height > visibleArea.height)
    const selection: Selection = isLarge ? { ...selected.selection, noReveal: true } : selected.selection
    return () => ({ ...selected, selection })
  }
}

const extendSelectionToSiblingRange: ExecutorFactory = (context, { sheetFigure }) => {
  const { selection, pointerTarget } = context
  const topicId = topicIdOutsideOfGridCell(pointerTarget)
  // With things of another kind selected there is no run, and the caller goes on to the toggling
  // operation.
  if (!sheetFigure || topicId === null || (selection && selection.kind !== 'topics')) return null
  return () => {
    const added = selection ? siblingRunTo(topicId, selection.topics, sheetFigure) : [topicId]
    if (!added) return context
    // Topics selected before come first and keep their order; the run adds only those that are not
    // yet among them.
    return { ...context, selection: { kind: 'topics', topics: unique([...(selection?.topics ?? []), ...added]) } }
  }
}

/** From the first selected sibling to the topic; the topic alone when there is none. Null where figures are missing. */
function siblingRunTo(
  topicId: string,
  selectedTopics: readonly string[],
  { topicFigureByTopicId }: SheetFigure,
): readonly string[] | null {
  const topic = topicFigureByTopicId.get(topicId)?.modelAttributes
  if (!topic) return null
  // Only attached topics form a run with their siblings; any other is added by itself.
  if (topic.topicType !== TopicType.Attached) return [topicId]
  const siblings = topicFigureByTopicId.get(topic.parentTopicId ?? '')?.viewAttributes.visibleChildrenTopics
  if (!siblings) return null
  const siblingIds = new Set(siblings)
  // First in the order of selection, not in that of the siblings, so this one stays the fixed end
  // of later runs.
  const firstSelected = selectedTopics.find(id => siblingIds.has(id))
  if (firstSelected === undefined) return [topicId]
  const ends = [siblings.indexOf(firstSelected), siblings.indexOf(topicId)]
  // The topic may lie on either side. For siblings [a, b, c, d] with d selected and b pressed, the
  // ends are 3 and 1, and the slice from 1 to 4 gives b, c and d.
  return siblings.slice(Math.min(...ends), Math.max(...ends) + 1)
}

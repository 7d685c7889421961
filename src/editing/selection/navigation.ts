/*
 * Moves or extends the selection of topics by one arrow direction. Both executors return null when
 * they can't apply, and otherwise a function that gives the next context. They share a search that
 * asks the structures' rules first and falls back on the positions of the nodes. The search runs
 * on the sheet's figure, while the sheet itself decides whether a topic still exists.
 */
import type { NavigationMove } from '../../layout/figures/branch'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { parentTopicFigureOf, topicFiguresIn } from '../../layout/queries/topicFigures'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { EditContext } from '../context/editContext'
import type { ExecutorFactory } from '../context/executor'
import { isTopicUnselectable } from '../context/lockedObjects'
import { plainTopicsOf, topicsOrGridCellsOf } from '../context/selections'
import { topicOf } from '../context/sheetChanges'

export interface DirectionOption {
  readonly direction?: LinearGrowthDirection
}

/** Selects the neighbour of the first selected topic. */
export const makeExecutorForNavigatingBetweenTopics: ExecutorFactory<void, DirectionOption> = (context, options) => {
  // Grid cells count as a starting point here, unlike in the extending executor, which takes plain
  // topics alone.
  const { sheetFigure, direction, lockedObjects } = options
  const [start] = topicsOrGridCellsOf(context.selection)
  if (!sheetFigure || !direction || start === undefined) return null
  return () => {
    const found = neighbourOf(start, direction, sheetFigure, context)
    // A locked neighbour stops the move: the context comes back as it was, and no topic behind the
    // locked one is tried.
    const canSelect = found !== null && !isTopicUnselectable(found, lockedObjects)
    return canSelect ? selecting(context, [found]) : context
  }
}

/** Adds the neighbour of the last selected topic. A step back onto a selected one takes the last one out again. */
export const makeExecutorForExtendingTopicSelectionByDirection: ExecutorFactory<void, DirectionOption> = (
  context,
  { sheetFigure, direction },
) => {
  const topics = plainTopicsOf(context.selection)
  if (context.editSession || !topics || !sheetFigure || !direction) return null
  return () => {
    const found = neighbourOf(topics.at(-1)!, direction, sheetFigure, context)
    if (found === null) return context
    // With a and b selected, a step from b back to a leaves just a. A topic that isn't selected
    // yet goes to the end, where the next step starts.
    return selecting(context, topics.includes(found) ? topics.slice(0, -1) : [...topics, found])
  }
}

/** The figure may still show what was deleted a moment ago. The way goes on past it. */
function neighbourOf(
  start: string,
  direction: LinearGrowthDirection,
  sheetFigure: SheetFigure,
  { sheet }: EditContext,
): string | null {
  // Two deleted topics may lead to each other by the rules of their structure. Meeting one a
  // second time ends the search instead of looping forever.
  const passed = new Set<string>()
  let found = topicInDirection(sheetFigure, start, direction)
  while (found !== null && !topicOf(sheet, found)) {
    if (passed.has(found)) return null
    passed.add(found)
    found = topicInDirection(sheetFigure, found, direction)
  }
  return found
}

/**
 * The result is a selection of topics whatever was selected before, so a move that starts in a
 * grid cell ends on a topic.
 */
function selecting(context: EditContext, topics: readonly string[]): EditContext {
  return { ...context, selection: { kind: 'topics', topics }, pointerTarget: null }
}

/** Where the structures say that an arrow key leads; where they say nothing, the nearest topic that way. */
export function topicInDirection(
  sheetFigure: SheetFigure,
  topicId: string,
  direction: LinearGrowthDirection,
): string | null {
  const figures = sheetFigure.topicFigureByTopicId
  const figure = figures.get(topicId)
  if (!figure || !axes.has(direction)) return null
  const parent = parentTopicFigureOf(topicId, figures)
  // The topic's own rules come before those that its parent holds for it, and the first usable one
  // wins.
  const moves = [
    ...(figure.supplementaries.navigationRules[direction] ?? []),
    ...(parent?.supplementaries.navigationRulesForChildTopicById.get(topicId)?.[direction] ?? []),
  ]
  // A move that leads nowhere, such as to a first child where none is visible, or to a topic out
  // of scope, gives way to the next one.
  for (const move of moves) {
    const found = figures.get(resolveNavigationRule(move, figure, parent) ?? '')
    if (found && !found.viewAttributes.isOutOfScope) return found.topicId
  }
  return findNearestTopicInDirection(sheetFigure, figure, direction)
}

function resolveNavigationRule(move: NavigationMove, figure: TopicFigure, parent: TopicFigure | null) {
  const children = figure.viewAttributes.visibleChildrenTopics
  const siblings = parent?.viewAttributes.visibleChildrenTopics ?? []
  // This is -1 when there is no parent or the topic isn't among its visible children.
  const index = siblings.indexOf(figure.topicId)
  switch (move) {
    case 'parent':
      return parent?.topicId
    case 'firstChild':
      return children[0]
    case 'secondChild':
      return children[1]
    case 'lastChild':
      return children.at(-1)
    case 'prevSibling':
      return siblings[index - 1]
    case 'nextSibling':
      // Without the check, -1 would lead to index 0, the first sibling. The previous sibling needs
      // none, as negative indexes give undefined.
      return index === -1 ? undefined : siblings[index + 1]
  }
}

const horizontal = { along: 'x', across: 'y', length: 'width', breadth: 'height' } as const
const vertical = { along: 'y', across: 'x', length: 'height', breadth: 'width' } as const
/**
 * The sign turns a difference of coordinates into a distance ahead: right and down count upwards,
 * left and up downwards.
 */
const axes = new Map(
  Object.entries({
    left: { ...horizontal, sign: -1 },
    right: { ...horizontal, sign: 1 },
    up: { ...vertical, sign: -1 },
    down: { ...vertical, sign: 1 },
  }),
)

/** Of the topics that the node would touch if it slid that way, the one with the smallest gap. */
function findNearestTopicInDirection(
  sheetFigure: SheetFigure,
  source: TopicFigure,
  direction: LinearGrowthDirection,
): string | null {
  const { along, across, length, breadth, sign } = axes.get(direction)!
  let nearest: { readonly id: string; readonly gap: number; readonly aside: number } | null = null
  for (const candidate of topicFiguresIn(sheetFigure, { includesPlaceholderTopics: true })) {
    // The distance between two anchors at which the nodes just touch, with each anchor taken as
    // the middle of its node.
    const meanOf = (side: 'width' | 'height') => (source.node.nodeView[side] + candidate.node.nodeView[side]) / 2
    // The source is among the candidates too, but lies 0 ahead of itself and so drops out.
    const ahead = sign * (candidate.anchorPoint[along] - source.anchorPoint[along])
    const aside = Math.abs(candidate.anchorPoint[across] - source.anchorPoint[across])
    if (ahead <= 0 || aside > meanOf(breadth) || candidate.viewAttributes.isOutOfScope) continue
    // For widths of 100 and 60 and anchors 120 apart, the gap is 120 - 80 = 40. Overlapping nodes
    // give a negative gap and count as nearer still.
    const gap = ahead - meanOf(length)
    // Between equal gaps, the topic less far to the side wins.
    if (!nearest || gap < nearest.gap || (gap === nearest.gap && aside < nearest.aside)) {
      nearest = { id: candidate.topicId, gap, aside }
    }
  }
  return nearest?.id ?? null
}

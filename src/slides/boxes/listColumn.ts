import type { Insets } from '../../basics/geometry/insets'
import { DEFAULT_TOLERANCE } from '../../basics/numbers'
import type { Box, GroupBox } from '../records/box'
import { subtopicListGroupBoxId } from '../records/boxIds'
import { type GroupFields, makeGroupBox, moveTo, scrollFaderOf } from './boxMakers'
import type { LayoutContext } from './layoutContext'
import type { LaidOutTitle } from './titles/topicTitle'

/** A list's group, at the origin, and the titles in it. */
export interface SubtopicList {
  readonly groupBox: GroupBox
  readonly titles: readonly LaidOutTitle[]
}

export function sumOfHeights(titles: readonly LaidOutTitle[]): number {
  return titles.reduce((sum, { groupBox }) => sum + groupBox.bounds.height, 0)
}

export function widestOf(titles: readonly LaidOutTitle[]): number {
  return titles.reduce((widest, { groupBox }) => Math.max(widest, groupBox.bounds.width), 0)
}

export function tallestOf(titles: readonly LaidOutTitle[]): number {
  return titles.reduce((tallest, { groupBox }) => Math.max(tallest, groupBox.bounds.height), 0)
}

export function columnHeight(
  titles: readonly LaidOutTitle[],
  spacing: number,
  { top, bottom }: Pick<Insets, 'top' | 'bottom'> = { top: 0, bottom: 0 },
): number {
  return top + sumOfHeights(titles) + spacing * Math.max(titles.length - 1, 0) + bottom
}

/** What the titles leave of a height, in so many gaps; a hair less, so that rounding can't make the list scroll. */
export function spreadSpacing(
  titles: readonly LaidOutTitle[],
  gapCount: number,
  height: number,
  paddings: Pick<Insets, 'top' | 'bottom'>,
): number {
  return (height - columnHeight(titles, 0, paddings) - DEFAULT_TOLERANCE) / gapCount
}

/** The titles with their groups one below the other. */
export function stackTitles(titles: readonly LaidOutTitle[], x: number, top: number, spacing: number): LaidOutTitle[] {
  let y = top
  return titles.map(title => {
    const groupBox = moveTo(title.groupBox, x, y)
    y += groupBox.bounds.height + spacing
    return { ...title, groupBox }
  })
}

export function groupBoxesOf(titles: readonly LaidOutTitle[]): GroupBox[] {
  return titles.map(title => title.groupBox)
}

export function makeListGroup(context: LayoutContext, topicId: string, fields: Omit<GroupFields, 'id'>): GroupBox {
  return makeGroupBox(context, { id: subtopicListGroupBoxId(topicId), roles: ['subtopicListGroup'], ...fields })
}

export interface ColumnOptions {
  readonly width: number
  readonly contentHeight: number
  /** A taller column scrolls. */
  readonly maxHeight: number
  readonly scrollFaderSize: number
}

/** The group of the slide's own subtopics, for a list that runs downwards. */
export function makeColumnGroup(
  context: LayoutContext,
  children: readonly Box[],
  { width, contentHeight, maxHeight, scrollFaderSize }: ColumnOptions,
): GroupBox {
  return makeListGroup(context, context.slide.topicId, {
    bounds: { width, height: Math.min(contentHeight, maxHeight) },
    children,
    contentHeight,
    overflow: contentHeight > maxHeight ? 'scroll' : 'hidden',
    ...scrollFaderOf(context, scrollFaderSize),
  })
}

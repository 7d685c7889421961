// A tree as merged cells: each topic stands in the column of its depth, as high as its branch has leaves.
//
//   ┌──────┬───┬────┐
//   │      │ A │ A1 │
//   │ root │   ├────┤
//   │      │   │ A2 │
//   │      ├───┼────┘
//   │      │ B │
//   └──────┴───┘

import { TopicView } from '../../../document/views/topicView'
import type { ZoneView } from '../../../document/views/zoneView'
import { getNumberingTextOfTopic } from '../../../document/vocabulary/numberingText'
import { nameOfZone, outlineChildrenOf, unseenItemsOf } from '../../archive/floatingTopics'

/** A range of the worksheet that is merged into one cell. Rows and columns count from 1. */
export interface PlacedCell {
  readonly row: number
  readonly column: number
  readonly height: number
  readonly width: number
  readonly text?: string
}

/** A topic or zone with all below it, and the rows and columns that this takes. */
export interface Branch {
  readonly text: string
  readonly children: readonly Branch[]
  readonly height: number
  readonly width: number
}

export function branchOf(item: TopicView | ZoneView, seen = new Set<string>()): Branch {
  const isTopic = item instanceof TopicView
  const children = Array.from(isTopic ? outlineChildrenOf(item) : unseenItemsOf(item, seen), child =>
    branchOf(child, seen),
  )
  const text = isTopic ? textOf(item) : nameOfZone(item)
  return { text, children, height: Math.max(1, heightOf(children)), width: 1 + widthOf(children) }
}

function textOf(topic: TopicView): string {
  const number = getNumberingTextOfTopic(topic)
  return (number ? `${number} ` : '') + (topic.title ?? '')
}

/** Of branches that stand one below the other. */
export const heightOf = (branches: readonly Branch[]): number => branches.reduce((sum, { height }) => sum + height, 0)

export const widthOf = (branches: readonly Branch[]): number =>
  branches.reduce((widest, { width }) => Math.max(widest, width), 0)

/** Adds the cells of the branches, one below the other. */
export function placeBranches(
  branches: readonly Branch[],
  firstRow: number,
  column: number,
  cells: PlacedCell[],
): void {
  let row = firstRow
  for (const { text, children, height } of branches) {
    cells.push({ row, column, height, width: 1, text })
    placeBranches(children, row, column + 1, cells)
    row += height
  }
}

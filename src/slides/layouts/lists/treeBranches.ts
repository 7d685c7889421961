import { makeShapeBox } from '../../boxes/boxMakers'
import type { LayoutContext } from '../../boxes/layoutContext'
import type { ShapeBox } from '../../records/box'
import { indicatorBoxId, treeBranchBoxId } from '../../records/boxIds'
import { pathData } from '../../text/svgMarkup'

export interface BranchMeasures {
  readonly width: number
  /** From the level of the previous subtopic down to this one's. */
  readonly height: number
  /** Only for the geometry: the theme's rules give the width that is drawn. */
  readonly stroke: number
  readonly isFirst: boolean
}

type BranchDrawing = Pick<ShapeBox, 'shapePath' | 'markerStart'> & { readonly height: number }

const TREE_BRANCH_SHAPES = {
  default: makeDefaultTreeBranchShape,
  'shape-for-you': makeShapeForYouTreeBranchShape,
  none: () => null,
}

/** The piece of the trunk that leads to a subtopic. */
export function makeTreeBranchShape(
  context: LayoutContext,
  subtopicId: string,
  measures: BranchMeasures,
): ShapeBox | null {
  const drawing = TREE_BRANCH_SHAPES[context.slide.treeChartTreeBranchShapeStyle ?? 'default'](measures)
  if (!drawing) return null
  const { height, ...path } = drawing
  const bounds = { width: measures.width, height }
  return makeShapeBox(context, { id: treeBranchBoxId(subtopicId), roles: ['treeBranch'], bounds, ...path })
}

/** A round elbow. Each but the first starts inside the elbow before it, where a marker fills the notch between them. */
function makeDefaultTreeBranchShape({ width, height: drop, stroke, isFirst }: BranchMeasures): BranchDrawing {
  const [radius, x] = [width / 2, stroke / 2]
  const height = drop + radius + x
  const notch = Math.sqrt((radius + x) ** 2 - (radius - x) ** 2)
  const shapePath = pathData`M${x} ${isFirst ? x : notch}V${height - radius - x}A${radius} ${radius} 0 0 0 ${radius + x} ${height - x}H${width - x}`
  if (isFirst) return { height, shapePath }
  const path = pathData`M0 0V${notch}H${stroke}A${radius + x} ${radius + x} 0 0 1 0 0`
  return { height, shapePath, markerStart: { size: { width: stroke, height: notch }, ref: { x, y: notch }, path } }
}

/** Only the trunk; leading lines reach the subtopics. */
function makeShapeForYouTreeBranchShape({ height, stroke }: BranchMeasures): BranchDrawing {
  return { height, shapePath: pathData`M${stroke / 2} 0V${height - stroke / 2}` }
}

export function makeTreeChartIndicator(
  context: LayoutContext,
  subtopicId: string,
  length: number,
  thickness: number,
): ShapeBox {
  const inset = thickness / 2
  return makeShapeBox(context, {
    id: indicatorBoxId(subtopicId),
    roles: ['indicator'],
    bounds: { width: length, height: thickness },
    shapePath: pathData`M${inset} ${inset}L${length - inset} ${inset}`,
  })
}

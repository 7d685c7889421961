/*
 * Checks the five summary brackets as path texts around one fixed block of topics. The shapes are
 * merged into a single set of extensions, and `shapeBeside` asks it for one class on one side. The
 * forms are compared on the right, where no turning is needed; the other sides are then tested
 * with 'Angle' alone.
 */
import { expect, it } from 'vitest'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { SummaryContentContext } from '../../layout/figures/elementContexts'
import type { SummaryBodyShape } from '../../layout/figures/summaryFigure'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { SummaryShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { pathText } from '../pathText.fixture'
import {
  makeSummaryBodyShapeForAngle,
  makeSummaryBodyShapeForCurly,
  makeSummaryBodyShapeForRound,
  makeSummaryBodyShapeForSquare,
  makeSummaryBodyShapeForStraight,
} from './summaryBodyShapes'

const shapes = mergeLayoutExtensions([
  makeSummaryBodyShapeForAngle(),
  makeSummaryBodyShapeForSquare(),
  makeSummaryBodyShapeForRound(),
  makeSummaryBodyShapeForCurly(),
  makeSummaryBodyShapeForStraight(),
] satisfies LayoutExtensions[])

/**
 * The context holds just the fields that the shapes read, hence the cast. The callback stands for
 * the end of the chain: it is reached, and throws, if none of the merged shapes handles the class.
 */
function shapeBeside(name: keyof typeof SummaryShapeClass, side: LinearGrowthDirection): SummaryBodyShape {
  const viewAttributes = { bodyShapeClass: SummaryShapeClass[name], bodyLineWidth: 1 }
  const content = { contentGrowthDirection: side, contentBounds: { x: 50, y: 10, width: 200, height: 100 } }
  const context = { summaryFigure: { viewAttributes }, content } as SummaryContentContext
  return shapes.summaryExtensions!.bodyShape!(context, () => {
    throw new Error('No shape has answered')
  })
}

// The open ends are 9.5 away from the covered topics, the tip 24 further out.
it.each<[keyof typeof SummaryShapeClass, string]>([
  ['Angle', 'M 259.5 7.5 L 283.5 60 L 259.5 112.5'],
  ['Square', 'M 259.5 7.5 L 271.5 7.5 L 271.5 112.5 L 259.5 112.5 M 271.5 60 L 283.5 60'],
  ['Round', 'M 259.5 7.5 Q 275.5 7.5, 275.5 60 Q 275.5 112.5, 259.5 112.5 M 275.5 60 L 283.5 60'],
  ['Curly', 'M 259.5 7.5 C 293.5 7.5, 249.5 60, 283.5 60 C 249.5 60, 293.5 112.5, 259.5 112.5'],
  ['Straight', 'M 271.5 7.5 L 271.5 112.5 M 271.5 60 L 283.5 60'],
])('%s', (name, path) => {
  const shape = shapeBeside(name, 'right')
  expect(pathText(shape.path)).toBe(path)
  // Half a line above the start, 7.5 - 0.5 = 7, and on the right up to the reference point: 283.5
  // + 0.5 + 9 = 293.
  expect(shape.bounds).toEqual({ x: 250, y: 7, width: 43, height: 106 })
  expect(shape.topicRefPoint).toEqual({ x: 293, y: 60 })
})

it.each<[LinearGrowthDirection, string]>([
  ['left', 'M 40.5 7.5 L 16.5 60 L 40.5 112.5'],
  ['down', 'M 47.5 119.5 L 150 143.5 L 252.5 119.5'],
  ['up', 'M 47.5 0.5 L 150 -23.5 L 252.5 0.5'],
])('points away from the topics on the side "%s"', (side, path) => {
  // On the left the distances are mirrored: 50 - 9.5 = 40.5 for the open ends, and 24 less for the
  // tip. For 'up' and 'down' the axes change places, so the bracket overhangs in `x`: 50 - 2.5 =
  // 47.5.
  expect(pathText(shapeBeside('Angle', side).path)).toBe(path)
})

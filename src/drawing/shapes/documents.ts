import { concatInsets, insetsOf } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import { LinePattern } from '../../toolkit/vocabulary/patterns'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { contentWidthInsideBorder } from './frame/contentWidth'
import { closedOutlineFrom, curveTo, lineTo, polygon, polyline } from './frame/outlines'
import { visibleBorder } from './frame/recommendedStyles'
import {
  borderAndBasePaddings,
  isBorderVisible,
  type ShapeFrame,
  type ShapeOutline,
  type TopicNodeShape,
  type TopicNodeShapeTable,
} from './frame/topicNodeShape'

const documentStyle = {
  reachesMinimumSize: true,
  suitsCallouts: true,
  hasBorderInFillColor: true,
  recommendedStyles: { ...visibleBorder, borderLinePattern: () => LinePattern.Solid },
} satisfies Partial<TopicNodeShape>

/** Sheets of paper whose lower edge is a wave. */
export const documents: TopicNodeShapeTable = {
  [TopicShapeClass.Document]: {
    ...documentStyle,
    paddings: borderAndBasePaddings,
    outline: frame => {
      const wave = Math.min(frame.width, frame.height) / 8
      return { path: sheetOfPaper(frame, wave), ...withRoomBelow(frame, wave) }
    },
  },

  // Two more sheets show above and to the right of the first.
  [TopicShapeClass.MultiDocument]: {
    ...documentStyle,
    paddings: setting => {
      const offset = 2 * sheetOffset(setting.lineWidth)
      return concatInsets(borderAndBasePaddings(setting), insetsOf(0, offset, offset, 0))
    },
    outline: frame => {
      const wave = Math.min(frame.width / 8, frame.height / 8, 16)
      const offset = sheetOffset(frame.lineWidth)
      const front = { ...frame, top: frame.top + 2 * offset, right: frame.right - 2 * offset }
      const path = sheetOfPaper(front, wave)
      const sheetsBehind = [offset, 2 * offset].map(shift => ({
        left: front.left + shift,
        top: front.top - shift,
        right: front.right + shift,
        bottom: front.bottom + wave / 2 - shift,
      }))
      if (!isBorderVisible(frame)) {
        const strips = sheetsBehind.flatMap(sheet => stripOf(sheet, offset / 2))
        return { path: [...path, ...strips], ...withRoomBelow(frame, wave) }
      }
      const borderPath = [...path, ...sheetsBehind.flatMap(visibleEdgesOf)]
      return { path, borderPath, connectiveBoundingPath: borderPath, ...withRoomBelow(frame, wave) }
    },
    contentWidth: contentWidthInsideBorder,
  },
}

type Edges = Pick<ShapeFrame, 'left' | 'top' | 'right' | 'bottom'>

/** The wave swings by half its height around a line that lies as far below the bottom. */
function sheetOfPaper({ left, top, right, bottom }: Edges, wave: number): Path {
  const middle = (left + right) / 2
  const base = bottom + wave / 2
  const bend = (right - left) / 4
  return closedOutlineFrom(
    [left, top],
    lineTo(right, top),
    lineTo(right, base),
    curveTo({ x: right - bend, y: base - wave }, { x: middle, y: base }),
    curveTo({ x: left + bend, y: base + wave }, { x: left, y: base }),
  )
}

function withRoomBelow({ paddings }: ShapeFrame, room: number): Pick<ShapeOutline, 'paddings'> {
  return { paddings: concatInsets(paddings, insetsOf(0, 0, 0, room)) }
}

/** From one sheet to the next, to the right and upwards. */
function sheetOffset(lineWidth: number): number {
  return 2 + lineWidth
}

/** What a sheet shows of its outline behind the one before it. */
function visibleEdgesOf({ left, top, right, bottom }: Edges): Path {
  return polyline([left, top], [right, top], [right, bottom])
}

/** What a sheet without a border shows, with a gap before the next sheet. */
function stripOf({ left, top, right, bottom }: Edges, width: number): Path {
  return polygon(
    [left, top],
    [right, top],
    [right, bottom],
    [right - width, bottom],
    [right - width, top + width],
    [left, top + width],
  )
}

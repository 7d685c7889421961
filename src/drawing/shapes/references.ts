/*
 * Draws a small figure with the topic's content below it, outside the outline.
 * `figureAboveContent` builds the whole shape from two functions, one for extra room on top and
 * one for the figure around a given center. `paddings` reserves the place above the content and
 * `outline` must put the figure in that same place, so both go through `roomAbove`.
 */
import { concatInsets, type Insets, insetsOf } from '../../basics/geometry/insets'
import { type Path, pathForOval } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { contentWidthInsideBorder } from './frame/contentWidth'
import { polygon } from './frame/outlines'
import type { ShapeSetting, TopicNodeShape, TopicNodeShapeTable } from './frame/topicNodeShape'

/** Half the width and height of the figure. */
const RADIUS = 32

/** Lines stay away from the figure, and from the content below it. */
const LINE_GAP = 8

/** Small figures above their content, which stands on the sheet. */
export const references: TopicNodeShapeTable = {
  [TopicShapeClass.OnPageReference]: figureAboveContent({
    roomAbove: ({ basePaddings }) => basePaddings.top,
    figure: center => pathForOval(center, RADIUS),
  }),

  // A square that comes to a point below.
  [TopicShapeClass.OffPageReference]: figureAboveContent({
    roomAbove: () => 0,
    figure: ({ x, y }) =>
      polygon([x - RADIUS, y - RADIUS], [x + RADIUS, y - RADIUS], [x + RADIUS, y], [x, y + RADIUS], [x - RADIUS, y]),
  }),
}

interface FigureAboveContent {
  readonly roomAbove: (setting: ShapeSetting) => number
  readonly figure: (center: Point) => Path
}

function figureAboveContent({ roomAbove, figure }: FigureAboveContent): TopicNodeShape {
  return {
    paddings: (setting): Insets => {
      const { contentSize, basePaddings, lineWidth } = setting
      // Content narrower than the figure gets the difference as padding: a width of 8 gives 32 - 4
      // = 28 on either side, plus half the border. From a width of 64 on, that part is 0.
      const beside = Math.max(0, RADIUS - contentSize.width / 2) + lineWidth / 2
      return concatInsets(basePaddings, insetsOf(beside, roomAbove(setting) + 2 * RADIUS + lineWidth, beside, 0))
    },
    outline: frame => {
      const center = { x: frame.width / 2, y: roomAbove(frame) + frame.top + RADIUS }
      const { x, y } = center
      const gap = LINE_GAP + frame.lineWidth / 2
      // The path ends with the figure, so the expansion below also has to span the top base
      // padding and the content: with a border of 2, a padding of 6 and a content height of 40 it
      // is 9 + 6 + 40 = 55.
      return {
        path: figure(center),
        preferredAnchorPoint: center,
        preferredConnectiveAnchorPoint: center,
        preferredConnectionPoints: {
          left: { x: x - RADIUS, y },
          right: { x: x + RADIUS, y },
          up: { x, y: y - RADIUS },
          down: { x, y: y + RADIUS },
        },
        boundingPathExpansion: insetsOf(gap, gap, gap, gap + frame.basePaddings.top + frame.contentSize.height),
      }
    },
    contentWidth: contentWidthInsideBorder,
    isNodeContentOutside: true,
    hidesTopicImageView: true,
    extrudesConnectionLineStart: true,
  }
}

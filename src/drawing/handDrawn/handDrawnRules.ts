import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { type HandDrawnOptions, handDrawnBaseOptions, isHandDrawnLinePattern } from './handDrawnOptions'

/**
 * Per node shape, the strokes of its hand-drawn border that keep their loose start: the shape looks more like drawn by
 * a pen that was lifted there. They count the segments of the border path that the shape draws.
 */
const OPEN_JOINTS: ReadonlyMap<string, readonly number[]> = new Map<string, readonly number[]>([
  [TopicShapeClass.RoundedRect, [6]],
  [TopicShapeClass.EllipseRect, [0]],
  [TopicShapeClass.RoundedHexagon, [0, 1, 2, 3]],
  [TopicShapeClass.VerticalHexagon, [0, 1, 2, 3]],
  [TopicShapeClass.Cloud, [0, 2, 4, 6]],
  [TopicShapeClass.Heart, [0, 4]],
  [TopicShapeClass.Shield, [0, 2, 4, 6]],
  [TopicShapeClass.Star, [8, 11, 14]],
])

export function makeHandDrawnSealPointRules(): LayoutExtensions {
  return {
    topicExtensions: {
      viewAttributes: {
        nodeBorderLineHandDrawnBrokenLine: ({ viewAttributes }, next) =>
          OPEN_JOINTS.get(viewAttributes.nodeShapeClass) ?? next(),
      },
    },
  }
}

/** Brackets and quotes, whose strokes would blur when drawn twice. */
const SHAPES_DRAWN_ONCE: ReadonlySet<string> = new Set([TopicShapeClass.DoubleQuote, TopicShapeClass.RoundBracket])

const SHAPES_WITH_SMOOTH_JOINTS: ReadonlySet<string> = new Set([
  TopicShapeClass.CurlyBracket,
  TopicShapeClass.RoundedRect,
])

/** How each hand-drawn line of the map is drawn. */
export function makeHandDrawnConfigRules(): LayoutExtensions {
  return {
    topicExtensions: {
      viewAttributes: {
        nodeBorderHandDrawnConfig: ({ viewAttributes }, next) =>
          configFor(viewAttributes.nodeBorderLinePattern, next, () => ({
            disableMultiStroke: SHAPES_DRAWN_ONCE.has(viewAttributes.nodeShapeClass),
            skipedSealPoints: viewAttributes.nodeBorderLineHandDrawnBrokenLine,
            smoothLinkPoint: SHAPES_WITH_SMOOTH_JOINTS.has(viewAttributes.nodeShapeClass),
          })),
        connectionLineHandDrawnConfig: ({ viewAttributes }, next) =>
          configFor(viewAttributes.connectionLinePattern, next, () => ({
            roughness: viewAttributes.connectionLineHandDrawnRoughness,
            disableMultiStroke: false,
            preserveVertices: true,
            smoothLinkPoint: true,
          })),
      },
    },
    boundaryExtensions: {
      viewAttributes: {
        bodyBorderHandDrawnConfig: ({ viewAttributes }, next) =>
          configFor(viewAttributes.bodyBorderLinePattern, next, () => ({ roughness: 1.2 })),
      },
    },
    summaryExtensions: {
      viewAttributes: {
        bodyLineHandDrawnConfig: ({ viewAttributes }, next) =>
          configFor(viewAttributes.bodyLinePattern, next, () => ({
            disableMultiStroke: false,
            preserveVertices: true,
          })),
      },
    },
    relationshipExtensions: {
      viewAttributes: {
        connectionLineHandDrawnConfig: ({ viewAttributes }, next) =>
          // The line must reach its arrows, which are not hand-drawn.
          configFor(viewAttributes.connectionLinePattern, next, () => ({ preserveVertices: true })),
      },
    },
  }
}

type HandDrawnConfig = Readonly<Record<string, unknown>>

function configFor(
  linePattern: string,
  next: () => HandDrawnConfig,
  ownOptions: () => HandDrawnOptions,
): HandDrawnConfig {
  return isHandDrawnLinePattern(linePattern) ? { ...handDrawnBaseOptions(), ...ownOptions() } : next()
}

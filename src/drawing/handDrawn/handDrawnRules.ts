/*
 * Decides with which options the hand-drawn borders and lines of topics, boundaries, summaries and
 * relationships are sketched. Each rule looks at the line pattern of its element: a hand-drawn one
 * gets the base options with a few of its own on top, any other goes on to next(). Borders of
 * topics also depend on the traits of the node shape, and their open joints come from a view
 * attribute with a rule of its own.
 */
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { HandDrawnTraits } from '../shapes/frame/topicNodeShape'
import { TOPIC_NODE_SHAPES } from '../shapes/topicNodeShapes'
import { type HandDrawnOptions, handDrawnBaseOptions, isHandDrawnLinePattern } from './handDrawnOptions'

/**
 * Shapes without hand-drawn traits have no entry, so the lookups below need their fallbacks.
 */
const traitsByShape: ReadonlyMap<string, HandDrawnTraits> = new Map(
  Object.entries(TOPIC_NODE_SHAPES).flatMap(([shapeClass, { handDrawn }]) =>
    handDrawn ? [[shapeClass, handDrawn] as const] : [],
  ),
)

export function makeHandDrawnSealPointRules(): LayoutExtensions {
  return {
    topicExtensions: {
      viewAttributes: {
        // An empty list is an answer too and stops here; only a shape that names no joints goes on
        // to next().
        nodeBorderLineHandDrawnBrokenLine: ({ viewAttributes }, next) =>
          traitsByShape.get(viewAttributes.nodeShapeClass)?.openJoints ?? next(),
      },
    },
  }
}

/** How each hand-drawn line of the map is drawn. */
export function makeHandDrawnConfigRules(): LayoutExtensions {
  return {
    topicExtensions: {
      viewAttributes: {
        // The joints are read through the view attribute, not from the traits, so another
        // extension can still change them.
        nodeBorderHandDrawnConfig: ({ viewAttributes }, next) =>
          configFor(viewAttributes.nodeBorderLinePattern, next, () => ({
            disableMultiStroke: traitsByShape.get(viewAttributes.nodeShapeClass)?.isDrawnOnce ?? false,
            skipedSealPoints: viewAttributes.nodeBorderLineHandDrawnBrokenLine,
            smoothLinkPoint: traitsByShape.get(viewAttributes.nodeShapeClass)?.hasSmoothJoints ?? false,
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
        // Boundaries keep disableMultiStroke from the base options, so their border is drawn once,
        // while branch and summary lines are drawn twice.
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
  // Own options come last and win: a boundary's roughness of 1.2 replaces the base's 1. They are a
  // function so that their attributes are read for hand-drawn lines alone.
  return isHandDrawnLinePattern(linePattern) ? { ...handDrawnBaseOptions(), ...ownOptions() } : next()
}

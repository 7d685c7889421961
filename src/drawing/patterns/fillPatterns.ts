/*
 * Defines the concrete fill patterns as extensions built by `defineFillPattern`. The plain ones
 * draw nothing, fill the path itself or fill a roughened version of it. The hatched ones share
 * `defineHatchedFillPattern`, differ only in their options and draw strokes instead of a filled
 * area.
 */
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { FillPattern } from '../../toolkit/vocabulary/patterns'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import { type HandDrawnOptions, handDrawnBaseOptions } from '../handDrawn/handDrawnOptions'
import { roughFillPath } from '../handDrawn/roughFill'
import { defineFillPattern } from './fillPattern'

export function makeFillPatternForNone(): LayoutExtensions {
  return defineFillPattern(FillPattern.None, () => null)
}

export function makeFillPatternForSolid(): LayoutExtensions {
  return defineFillPattern(FillPattern.Solid, path => ({ kind: 'fill', path }))
}

/**
 * `fillStyle` comes after the base options so that it wins over theirs. The base options are
 * fetched anew at each fill, unlike those of the hatched patterns.
 */
export function makeFillPatternForSolidHandDrawn(): LayoutExtensions {
  return defineFillPattern(FillPattern.SolidHandDrawn, path => ({
    kind: 'fill',
    path: roughFillPath(path, { ...handDrawnBaseOptions(), fillStyle: 'solid' }),
  }))
}

export function makeFillPatternForHachure(): LayoutExtensions {
  return defineHatchedFillPattern(FillPattern.Hachure, { roughness: 1.4 })
}

export function makeFillPatternForHachureLeftHand(): LayoutExtensions {
  return defineHatchedFillPattern(FillPattern.HachureLeftHand, { roughness: 1.4, hachureAngle: 45 })
}

/**
 * The `fillWidth` of 2 goes to `roughFillPath` and also becomes the `lineWidth` of the stroke, so
 * both agree.
 */
export function makeFillPatternForHachureThin(): LayoutExtensions {
  return defineHatchedFillPattern(FillPattern.HachureThin, { roughness: 1.2, fillWidth: 2, hachureGap: 1.1 })
}

export function makeFillPatternForCrossing(): LayoutExtensions {
  return defineHatchedFillPattern(FillPattern.Crossing, { roughness: 0.9, hachureAngle: 90, hachureGap: 6 })
}

export function makeFillPatternForCrossingThin(): LayoutExtensions {
  return defineHatchedFillPattern(FillPattern.CrossingThin, {
    roughness: 1.2,
    hachureAngle: 90,
    fillWidth: 2,
    hachureGap: 1,
  })
}

/**
 * `ownOptions` are spread last and win over the base: `HachureLeftHand` sets its angle to 45,
 * while `Hachure` leaves the angle to the base options.
 */
function defineHatchedFillPattern(id: FillPattern, ownOptions: HandDrawnOptions): LayoutExtensions {
  const options: HandDrawnOptions = { ...handDrawnBaseOptions(), fillStyle: 'hachure', ...ownOptions }
  return defineFillPattern(
    id,
    path => ({ kind: 'stroke', path: roughFillPath(path, options), lineWidth: options.fillWidth }),
    // A callout is one area with its wedge, which is always filled evenly.
    {
      isAvailableForTopicNodeBackground: ({ modelAttributes }) =>
        modelAttributes.primaryClass !== TopicClass.CalloutTopic,
    },
  )
}

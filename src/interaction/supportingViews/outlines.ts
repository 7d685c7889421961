import { type Insets, inset, insetsOf, invertInsets, scaleInsets, zeroInsets } from '../../basics/geometry/insets'
import { pathForRect, pathForRoundedRect } from '../../basics/geometry/path'
import { translate } from '../../basics/geometry/point'
import { type Rect, rectOf } from '../../basics/geometry/rect'
import { type Rgba, rgba } from '../../toolkit/color/rgba'
import type { ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'

export const SelectionOutlineColor = rgba(46, 189, 255)
/** While the viewer doesn't have the focus. */
export const InactiveSelectionOutlineColor = rgba(159, 159, 159)

export function outlineColorFor(isFocused: boolean): Rgba {
  return isFocused ? SelectionOutlineColor : InactiveSelectionOutlineColor
}

/** How a line around an object looks, at zoom 1. */
export interface OutlineViewConfiguration {
  /** Between the object and the line. */
  readonly paddings: Insets
  readonly cornerRadius: number
  readonly lineWidth: number
  /** Outlines themselves take their color from the focus. */
  readonly lineColor: Rgba
  readonly fillColor: Rgba | null
}

export function defaultOutlineViewConfiguration(): OutlineViewConfiguration {
  return { paddings: insetsOf(1), cornerRadius: 2, lineWidth: 2, lineColor: SelectionOutlineColor, fillColor: null }
}

export function topicOutlineViewConfigurations(): OutlineViewConfiguration {
  return { ...defaultOutlineViewConfiguration(), cornerRadius: 4 }
}

/** Pictures and cards have no room around them. */
export function imageOutlineViewConfiguration(): OutlineViewConfiguration {
  return { ...defaultOutlineViewConfiguration(), paddings: zeroInsets }
}

const TINT: Rgba = { ...SelectionOutlineColor, a: SelectionOutlineColor.a * 0.3 }

/** A picture or card under the pointer is tinted, where other things get a paler line. */
export function imageSelectionFillConfiguration(): OutlineViewConfiguration {
  return { ...imageOutlineViewConfiguration(), fillColor: TINT }
}

/** For a button inside a topic, under the pointer. */
export function buttonOutlineViewConfiguration(): OutlineViewConfiguration {
  return { ...defaultOutlineViewConfiguration(), lineWidth: 1.5, cornerRadius: 4, fillColor: TINT }
}

export function scaledOutlineViewConfiguration(
  configuration: OutlineViewConfiguration,
  scale: number,
): OutlineViewConfiguration {
  return {
    ...configuration,
    paddings: scaleInsets(configuration.paddings, scale),
    cornerRadius: configuration.cornerRadius * scale,
    lineWidth: configuration.lineWidth * scale,
  }
}

/** The rect along which the middle of the line runs. Handles sit on it. */
export function outlineRectForBounds(
  bounds: Rect,
  { paddings, lineWidth }: Pick<OutlineViewConfiguration, 'paddings' | 'lineWidth'>,
): Rect {
  return inset(inset(rectOf(bounds), invertInsets(paddings)), insetsOf(-lineWidth / 2))
}

/** `cornerRadius` is that of the object itself, which the line then follows at its distance. */
export type OutlineViewFactory = (id: string, bounds: Rect, isFocused?: boolean, cornerRadius?: number) => ShapeView

export function makeOutlineViewFactory(configuration: OutlineViewConfiguration, scale = 1): OutlineViewFactory {
  const scaled = scaledOutlineViewConfiguration(configuration, scale)
  const { paddings, lineWidth, fillColor } = scaled
  const distance = Math.max(paddings.left, paddings.top, paddings.right, paddings.bottom) + lineWidth / 2
  const radiusAround = (objectRadius: number) => (objectRadius > 0 ? objectRadius + distance : 0)

  return (id, bounds, isFocused = true, cornerRadius) => {
    const outlineRect = outlineRectForBounds(bounds, scaled)
    const frame = inset(outlineRect, insetsOf(-lineWidth / 2))
    const rect = translate(outlineRect, -frame.x, -frame.y)
    const radius = cornerRadius === undefined ? scaled.cornerRadius : radiusAround(cornerRadius)
    return {
      id,
      type: 'shape',
      path: radius > 0 ? pathForRoundedRect(rect, radius) : pathForRect(rect),
      strokeColor: outlineColorFor(isFocused),
      lineWidth,
      lineCap: 'round',
      fillColor,
      ...frame,
    }
  }
}

/** For pictures and cards, at a zoom scale. */
export function makePictureOutlineFactory(isPreselected: boolean, zoomScale = 1): OutlineViewFactory {
  const configuration = isPreselected ? imageSelectionFillConfiguration() : imageOutlineViewConfiguration()
  return makeOutlineViewFactory(configuration, scaleFactorForReversedZooming(zoomScale))
}

/** For most things, at a zoom scale. */
export function makeDefaultOutlineFactory(zoomScale = 1): OutlineViewFactory {
  return makeOutlineViewFactory(defaultOutlineViewConfiguration(), scaleFactorForReversedZooming(zoomScale))
}

// An object is preselected while it lies under the pointer without being selected.

export interface PreselectionEffect {
  readonly opacityMultiplier: number
}

export function defaultPreselectionEffect(): PreselectionEffect {
  return { opacityMultiplier: 0.5 }
}

export const topicPreselectionEffect = defaultPreselectionEffect

export function makePreselectionEffectApplier({
  opacityMultiplier,
}: PreselectionEffect): <View extends ViewRecord>(view: View, isPreselected?: boolean) => View {
  return (view, isPreselected = true) =>
    isPreselected ? { ...view, opacity: (view.opacity ?? 1) * opacityMultiplier } : view
}

export const applyPreselectionEffect = makePreselectionEffectApplier(defaultPreselectionEffect())

export interface OutlinedObject {
  readonly id: string
  readonly isPreselected: boolean
}

/** The selected objects, then the one under the pointer unless it is among them. */
export function objectsToOutline(selectedIds: readonly string[], pointedId: string | null): readonly OutlinedObject[] {
  const objects = selectedIds.map(id => ({ id, isPreselected: false }))
  if (pointedId !== null && !selectedIds.includes(pointedId)) objects.push({ id: pointedId, isPreselected: true })
  return objects
}

/*
 * Draws a colleague's name above the top right corner of an object he works on. `showsTag` decides
 * whether the tag appears, and `nameTagOf` measures the name and lays the tag out in screen units.
 * The finished group is then scaled against the zoom, while its position is given in the sheet's
 * coordinates. Walking the colleagues and picking one for each object is left to
 * `composerOfTargets`.
 */
import { scalingOf } from '../../basics/geometry/affineTransform'
import { pathForOval, pathForRoundedRect } from '../../basics/geometry/path'
import { rightOf } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { rgba, white } from '../../toolkit/color/rgba'
import { FONT_FALLBACK_FAMILIES } from '../../toolkit/svg/fontFaces'
import type { GroupView, ShapeView, TextView } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import {
  CollaborativeViewsDropShadow,
  colorOf,
  composerOfTargets,
  type PresenceComposer,
  type ShownTarget,
} from './collaboratorOutlines'
import type { AwarenessTarget } from './collaborators'

//          ┌──────────────┐
//          │ Name   • • • │    the dots while he edits
//          └──────────────┘
//     ┌───────────────────┐
//     │    his object     │

// On the screen, whatever the zoom.
const MAXIMUM_WIDTH = 200
const HEIGHT = 26
const PADDING = 8
/**
 * From the left edge of the first dot to the right edge of the last.
 */
const DOTS_WIDTH = 22
const DOT_RADIUS = 2
const DOT_COUNT = 3

export function makeSupportingViewComposerForCollaboratorInformation(): PresenceComposer {
  // Without instruments the name can't be measured, and there are no tags. A colleague whose tag
  // is withheld leaves the object to the next one in the list.
  return composerOfTargets((target, { zoomScale = 1, layoutInstruments }) =>
    layoutInstruments && showsTag(target)
      ? [nameTagOf(target, scaleFactorForReversedZooming(zoomScale), layoutInstruments.measureText)]
      : [],
  )
}

/**
 * The order of the checks is the precedence: a forced tag beats both a forced hiding and
 * following. Otherwise he who edits is named at each of his objects, and the others only while
 * they have a single one.
 */
function showsTag({ type, id, collaborator }: ShownTarget): boolean {
  // Two targets without ids match by type, which is how a legend is found.
  const isListed = (targets: readonly AwarenessTarget[]) => targets.some(each => each.type === type && each.id === id)
  if (isListed(collaborator.topicsForceShowInformation)) return true
  if (isListed(collaborator.topicsForceHideInformation) || collaborator.isFollowing) return false
  return collaborator.action === 'edit' || collaborator.topics.length === 1
}

function nameTagOf(
  { key, bounds, collaborator }: ShownTarget,
  scale: number,
  measure: (view: TextView) => Size,
): GroupView {
  const isEditing = collaborator.action === 'edit'
  const name: TextView = {
    id: `collaborator-name-view:${key}`,
    type: 'text',
    content: [{ text: collaborator.name }],
    fontFamily: FONT_FALLBACK_FAMILIES,
    fontSize: 13,
    fontWeight: 500,
    textColor: white(),
  }
  const measured = measure(name)
  // 16 for the padding alone, 46 with the dots and the gap before them. A name thus gets at most
  // 184, or 154 while its owner edits; a longer one ends in an ellipsis.
  const fixedWidth = 2 * PADDING + (isEditing ? PADDING + DOTS_WIDTH : 0)
  const nameWidth = Math.min(measured.width, MAXIMUM_WIDTH - fixedWidth)
  const size = { width: nameWidth + fixedWidth, height: HEIGHT }
  const background: ShapeView = {
    id: `collaborator-information-background-view:${key}`,
    type: 'shape',
    path: pathForRoundedRect({ x: 0, y: 0, ...size }, 4),
    fillColor: colorOf(collaborator),
    lineCap: 'round',
  }
  const nameFrame = { x: PADDING, y: (HEIGHT - measured.height) / 2, width: nameWidth, height: measured.height }
  // The 8 are in the sheet's units and grow with the zoom; the 7 stay the same on the screen. At
  // zoom 2, where the scale is 0.5, the margin is 11.5.
  const bottomMargin = 8 + 7 * scale
  // `x` and `y` use the scaled size, but width and height stay unscaled because the transform
  // shrinks them. So the tag's right edge meets that of the object at each zoom.
  return {
    id: `collaborator-information-view:${key}`,
    type: 'group',
    x: rightOf(bounds) - size.width * scale,
    y: bounds.y - HEIGHT * scale - bottomMargin,
    ...size,
    transform: scalingOf(scale),
    shadow: CollaborativeViewsDropShadow,
    classes: ['collaborator-information-view', `collaborator-action-${collaborator.action}`],
    subviews: [
      background,
      { ...name, ...nameFrame, lineWrap: 'nowrap-ellipsis' },
      ...(isEditing ? typingDotsOf(key, size.width - PADDING - DOTS_WIDTH) : []),
    ],
  }
}

/** Each in a group that places it, so that a style sheet can move the dot itself. */
function typingDotsOf(key: string, left: number): readonly GroupView[] {
  const diameter = 2 * DOT_RADIUS
  // (22 - 4) / 2 = 9, so the dots start at 0, 9 and 18 from `left`, and the last one ends at 22.
  const step = (DOTS_WIDTH - diameter) / (DOT_COUNT - 1)
  return Array.from({ length: DOT_COUNT }, (_, index) => ({
    id: `collaborator-bubble-container-view:${key}:${index + 1}`,
    type: 'group',
    x: left + step * index,
    y: (HEIGHT - diameter) / 2,
    width: diameter,
    height: diameter,
    subviews: [
      {
        id: `collaborator-bubble-view:${key}:${index + 1}`,
        type: 'shape',
        path: pathForOval({ x: DOT_RADIUS, y: DOT_RADIUS }, DOT_RADIUS),
        fillColor: rgba(255, 255, 255, 0.4),
        classes: ['collaborator-bubble-view', `bubble-order-${index + 1}`],
      },
    ],
  }))
}

/*
 * Builds the figure of each zone on the sheet and stores it, together with the end at which
 * relationships can attach. The model attributes must be stored for a zone before its figure is
 * registered, and the figure before its end, since each step requires the one before. A folded
 * zone keeps its figure but gets empty content bounds and no relationship end.
 */
import { requireValue } from '../../basics/existence'
import { translationOf } from '../../basics/geometry/affineTransform'
import { transformPath } from '../../basics/geometry/path'
import { pointOf, translate } from '../../basics/geometry/point'
import { centerOf, rectOf, zeroRect } from '../../basics/geometry/rect'
import type { ZoneContext } from '../figures/elementContexts'
import type { RelationshipEndFigure } from '../figures/relationshipFigure'
import type { RunContext } from '../figures/runContext'
import type { ZoneFigure, ZoneModelAttributes } from '../figures/zoneFigure'
import { borderOuterBounds, sizedRectAtOrigin } from '../queries/figureBounds'
import { SHEET_KEY } from '../store/layoutRecords'
import type { ReusabilityHelper } from '../store/reusability'
import { computeZoneNodeContent } from './zoneNodeContent'
import {
  computeZoneComputedStyle,
  computeZoneStyleCascade,
  computeZoneViewAttributes,
  zoneModelAttributesFrom,
} from './zoneStyle'

export function registerZoneModelAttributes(context: RunContext, zoneId: string, store: ReusabilityHelper): void {
  store.set('zoneModelAttributes', zoneId, () => zoneModelAttributesFrom(context, zoneId))
}

/** Zones surround what lies on the sheet: to be called when their topics, and the relationships among them, are there. */
export function registerZoneFigures(context: RunContext, store: ReusabilityHelper): void {
  const zoneIds = store.set('sheetVisibleZones', SHEET_KEY, () => context.sheetFigure.modelAttributes.zones)
  for (const zoneId of zoneIds) {
    // Requires that `registerZoneModelAttributes` has run for this zone; a missing entry is not
    // replaced by a default.
    const modelAttributes = () => requireValue(store.get('zoneModelAttributes', zoneId))
    store.set('zoneFigure', zoneId, () => makeZoneFigure(context, zoneId, modelAttributes()))
    // Must agree with `appendUnfoldedZone`: an end listed there needs the figure that is stored
    // below.
    if (modelAttributes().folded === true) continue
    store.set('relationshipEndFigure', zoneId, () => zoneEndFigure(requireValue(store.get('zoneFigure', zoneId))))
  }
}

/** Appends the zone to the ends that relationships can have, unless it is folded. */
export function appendUnfoldedZone(
  store: Pick<ReusabilityHelper, 'getMember'>,
  zoneId: string,
  endIds: string[],
): void {
  // Only `true` keeps the zone out, so a zone whose folded state isn't set counts as unfolded.
  if (store.getMember('zoneModelAttributes', zoneId, 'folded') !== true) endIds.push(zoneId)
}

export function makeZoneFigure(context: RunContext, zoneId: string, modelAttributes: ZoneModelAttributes): ZoneFigure {
  // Each step sees the members that the steps before it have added.
  const figure = { zoneId, modelAttributes } as { -readonly [Member in keyof ZoneFigure]: ZoneFigure[Member] }
  // The context holds the growing figure itself, not a copy. The cast above hides missing members
  // from the compiler, so a step moved ahead of one it depends on would read `undefined` without a
  // type error.
  const zoneContext: ZoneContext = { ...context, zoneId, zoneFigure: figure }
  figure.styleCascade = computeZoneStyleCascade(zoneContext)
  figure.computedStyle = computeZoneComputedStyle(zoneContext)
  figure.viewAttributes = computeZoneViewAttributes(zoneContext)
  figure.nodeContent = computeZoneNodeContent(zoneContext)
  const { nodeView, contentMetrics } = figure.nodeContent
  const isFolded = modelAttributes.folded === true
  figure.bounds = rectOf(nodeView)
  // Measured from the zone's own origin; the place on the sheet is kept in `anchorPoint`. A zone
  // of 100 by 50 at (10, 20) has its content at (0, 0) and its anchor at (10, 20).
  figure.contentBounds = isFolded ? zeroRect : sizedRectAtOrigin(contentMetrics)
  // Widens the content bounds by the border, so these must be set first.
  figure.bodyBounds = isFolded ? zeroRect : borderOuterBounds(figure.contentBounds, figure)
  figure.anchorPoint = pointOf(contentMetrics)
  return figure
}

/** Relationships aim at the middle of the content. */
export function zoneEndFigure({
  zoneId,
  anchorPoint,
  contentBounds,
  nodeContent,
  viewAttributes,
}: ZoneFigure): RelationshipEndFigure {
  // For content of 100 by 50 the center is (50, 25). It is added to the zone's anchor, and the
  // body's path is moved back by the same amount, so the outline lies around the end's anchor as
  // its origin: from -50 to 50 across.
  const center = centerOf(contentBounds)
  return {
    endId: zoneId,
    anchorPoint: translate(center, anchorPoint),
    boundingPath: transformPath(nodeContent.bodyShape.path, translationOf(-center.x, -center.y)),
    isOutOfScope: viewAttributes.isOutOfScope,
  }
}

/*
 * Turns a sheet figure into a flat list of view records, together with the bounds of the content
 * and the background color. The options choose one of three routes: the whole sheet, one topic's
 * branch, or one zone with its topics. The routes share the same branch walk for topic views and
 * put relationships after them, so that lines lie above topics. The whole-sheet route also lays
 * texture and watermark beneath, the legend on top, and cuts long dashed lines down to the visible
 * area. A visible area is in sheet coordinates, even for a branch that is drawn around its own
 * anchor point.
 */
import { filterNonNullable } from '../../basics/existence'
import { inset, insetsOf } from '../../basics/geometry/insets'
import { doRectsIntersect, type Rect, zeroRect } from '../../basics/geometry/rect'
import { invertVector } from '../../basics/geometry/vector'
import { type Rgba, white } from '../../toolkit/color/rgba'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { SheetFigure } from '../figures/sheetFigure'
import {
  arrangeableViewsInRenderOrder,
  legendViewsWithin,
  relationshipViewsAmong,
  relationshipViewsOf,
  zoneViewsOf,
} from '../queries/drawingOrder'
import { absoluteBoundsOfFigure } from '../queries/figureBounds'
import { makeBackgroundTextureView } from './backgroundTexture'
import { contentBoundsOf, relationshipEndIdsOf, topicContentBoundsOf, zoneContentBoundsOf } from './contentBounds'
import { withNearbyDashes } from './nearbyDashes'
import { type StillPictureOptions, topicBranchViewsInRenderOrder } from './topicViews'
import { makeWatermarkView } from './watermark'

export interface CompositionOptions extends StillPictureOptions {
  /** Shows this topic's branch alone, around the topic's anchor point. */
  readonly scopeTopicId?: string | null
  /** Shows this zone with its topics alone. */
  readonly scopeZoneId?: string | null
  /** Leaves out most of what lies outside. */
  readonly visibleArea?: Rect | null
  readonly usesAccurateBounds?: boolean
}

/** A sheet ready to be drawn. Views that did not change since the last composition are the same records. */
export interface ContentComposition {
  /** From the bottom to the top of the drawing. */
  readonly views: readonly ViewRecord[]
  readonly bounds: Rect
  readonly backgroundColor: Rgba | null
}

/** How far texture and watermark reach beyond the content where no visible area is given. */
const VISIBLE_AREA_GROWTH = 130

/**
 * A zone scope wins when a topic scope is set as well. A topic scope that names the central topic
 * counts as none, so it yields the whole sheet with its decorations and legend. Without a sheet
 * the result is empty, on white.
 */
export function composeContentViews(
  sheetFigure: SheetFigure | null,
  options: CompositionOptions = {},
): ContentComposition {
  if (sheetFigure === null) return { views: [], bounds: zeroRect, backgroundColor: white() }
  const { scopeTopicId = null, scopeZoneId = null } = options
  if (scopeZoneId !== null) return composeZone(sheetFigure, scopeZoneId, options)
  if (scopeTopicId !== null && scopeTopicId !== sheetFigure.modelAttributes.centralTopicId) {
    return composeBranch(sheetFigure, scopeTopicId, options)
  }
  return composeSheet(sheetFigure, options)
}

function composeSheet(sheetFigure: SheetFigure, options: CompositionOptions): ContentComposition {
  const { viewAttributes, modelAttributes, legendFigure } = sheetFigure
  const { visibleArea } = options
  const bounds = contentBoundsOf(sheetFigure, options)
  // Negative insets grow a rect: bounds of 400 by 200 at the origin give an area of 660 by 460
  // that begins at -130, -130.
  const area = visibleArea ?? inset(bounds, insetsOf(-VISIBLE_AREA_GROWTH))
  const { mapBackgroundColor: backgroundColor, globalFontFamily: fontFamily } = viewAttributes
  const decoration = { backgroundColor, fontFamily }

  const views: ViewRecord[] = filterNonNullable([
    makeBackgroundTextureView(modelAttributes.backgroundTexture, area, decoration),
    makeWatermarkView(
      modelAttributes.watermark,
      area,
      decoration,
      viewAttributes.watermarkImageSource,
      viewAttributes.watermarkTextMetrics,
    ),
  ])
  const branchViewsOf = (topicId: string) => topicBranchViewsInRenderOrder(topicId, sheetFigure, options)
  // Views are pushed one by one, since spreading the views of a large map into the arguments of
  // one call can exceed the engine's limit.
  for (const view of arrangeableViewsInRenderOrder(sheetFigure, branchViewsOf, visibleArea)) views.push(view)
  for (const id of sheetFigure.visibleRelationships) {
    const figure = sheetFigure.relationshipFigureByRelationshipId.get(id)
    if (!figure || figure.viewAttributes.isOutOfScope) continue
    if (visibleArea && !doRectsIntersect(absoluteBoundsOfFigure(figure), visibleArea)) continue
    views.push(...relationshipViewsOf(figure))
  }
  if (legendFigure) views.push(...legendViewsWithin(legendFigure, visibleArea))
  // withNearbyDashes remembers its last result by the identity of the area. A caller that passes
  // an equal but new rect gets new records for views with long dashes.
  return {
    views: visibleArea ? views.map(view => withNearbyDashes(view, visibleArea)) : views,
    bounds,
    backgroundColor,
  }
}

function composeBranch(sheetFigure: SheetFigure, topicId: string, options: CompositionOptions): ContentComposition {
  const backgroundColor = sheetFigure.viewAttributes.mapBackgroundColor
  const origin = sheetFigure.topicFigureByTopicId.get(topicId)?.anchorPoint
  // An unknown topic gives an empty drawing that still has the sheet's background color.
  if (!origin) return { views: [], bounds: zeroRect, backgroundColor }
  const endIds = relationshipEndIdsOf(sheetFigure, topicId)
  // With the anchor point at 300, 120 the branch views move by -300, -120 through the origin
  // option, and relationships need the same move as an inverted vector. If one changed without the
  // other, the lines would come off their topics.
  return {
    views: [
      ...topicBranchViewsInRenderOrder(topicId, sheetFigure, { ...options, origin }),
      ...relationshipViewsAmong(sheetFigure, endIds, invertVector(origin), options.visibleArea),
    ],
    bounds: topicContentBoundsOf(sheetFigure, topicId, options),
    backgroundColor,
  }
}

function composeZone(sheetFigure: SheetFigure, zoneId: string, options: CompositionOptions): ContentComposition {
  const backgroundColor = sheetFigure.viewAttributes.mapBackgroundColor
  const zone = sheetFigure.zoneFigureByZoneId.get(zoneId)
  if (!zone) return { views: [], bounds: zeroRect, backgroundColor }
  const { visibleArea, usesAccurateBounds } = options
  const { associatedTopics } = zone.modelAttributes
  // Zone views stay in sheet coordinates, hence null as the move of the relationships. Views and
  // bounds are both asked to prefer a hidden title, so that they agree.
  return {
    views: [
      ...zoneViewsOf(zoneId, sheetFigure, { visibleArea, prefersHiddenTitle: true }),
      ...associatedTopics.flatMap(topicId => topicBranchViewsInRenderOrder(topicId, sheetFigure, options)),
      ...relationshipViewsAmong(sheetFigure, associatedTopics, null, visibleArea),
    ],
    bounds: zoneContentBoundsOf(sheetFigure, zoneId, { prefersHiddenTitle: true, usesAccurateBounds }),
    backgroundColor,
  }
}

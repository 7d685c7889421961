import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { Vector } from '../../basics/geometry/vector'
import type { JsonObject } from '../../document/repository/elements'
import type { Rgba } from '../../toolkit/color/rgba'
import type { TextureDensity } from '../../toolkit/vocabulary/sheetSettings'
import type { StyleCascade, ThemeStyles } from '../style/styleCascade'
import type { BoundaryFigure } from './boundaryFigure'
import type { LegendFigure } from './legendFigure'
import type { RelationshipEndFigure, RelationshipFigure } from './relationshipFigure'
import type { SummaryFigure } from './summaryFigure'
import type { TopicFigure } from './topicFigure'
import type { ZoneFigure } from './zoneFigure'

/** Figures by id. During a run the lookup answers only what is laid out, and the computation depends on it. */
export interface FigureLookup<Figure> {
  get(id: string): Figure | undefined
}

/** The records of the sheet as a whole. */
export interface SheetRecords {
  /** Null without a sheet. */
  readonly sheetId: string | null
  readonly modelAttributes: SheetModelAttributes
  readonly stats: SheetStats
  readonly styleCascade: SheetStyleCascade
  readonly computedStyle: SheetComputedStyle
  readonly viewAttributes: SheetViewAttributes
  /** Widths that the nodes of one level share, by the level as text. */
  readonly topicNodeJustifiedWidthByDepthLevel: ReadonlyMap<string, number>
  /** By how much everything is moved so that the scope topic sits at the origin. */
  readonly scopeOffset: Vector
  readonly offsetForRootTopicById: ReadonlyMap<string, Point>
  readonly visibleRelationships: readonly string[]
  readonly visibleZones: readonly string[]
  /** Null while the legend is hidden. */
  readonly legendFigure: LegendFigure | null
  readonly bounds: Rect
  /** Loads and measurements that were still open at the end of the run. */
  readonly pendingTasks: number
}

/** What computations and queries see of a sheet: a finished figure, or the one that a run is making. */
export interface SheetFigureView extends SheetRecords {
  readonly topicFigureByTopicId: FigureLookup<TopicFigure>
  readonly boundaryFigureByBoundaryId: FigureLookup<BoundaryFigure>
  readonly summaryFigureBySummaryTopicId: FigureLookup<SummaryFigure>
  readonly relationshipFigureByRelationshipId: FigureLookup<RelationshipFigure>
  readonly zoneFigureByZoneId: FigureLookup<ZoneFigure>
  readonly relationshipEndFigureByRelationshipEndId: FigureLookup<RelationshipEndFigure>
}

/**
 * A finished layout: plain data without any reference to the engine. Between two figures of one engine, whatever did
 * not change is the same object.
 */
export interface SheetFigure extends SheetFigureView {
  /** The root topics and all visible topics below them. */
  readonly topicFigureByTopicId: ReadonlyMap<string, TopicFigure>
  readonly boundaryFigureByBoundaryId: ReadonlyMap<string, BoundaryFigure>
  readonly summaryFigureBySummaryTopicId: ReadonlyMap<string, SummaryFigure>
  readonly relationshipFigureByRelationshipId: ReadonlyMap<string, RelationshipFigure>
  readonly zoneFigureByZoneId: ReadonlyMap<string, ZoneFigure>
  readonly relationshipEndFigureByRelationshipEndId: ReadonlyMap<string, RelationshipEndFigure>
}

export type SheetStyleKey = 'fillColor' | 'lineTapered' | 'multiLineColors' | 'colorList' | 'cjkFontFamily'

/** What the sheet stores, absent values replaced by null or an empty list. */
export interface SheetModelAttributes extends Readonly<Record<SheetStyleKey, string | null>> {
  readonly centralTopicId: string | null
  readonly floatingTopics: readonly string[]
  /** The central topic, then the floating topics. */
  readonly rootTopics: readonly string[]
  readonly relationships: readonly string[]
  readonly zones: readonly string[]
  readonly scopeTopicId: string | null
  readonly hiddenFloatingTopics: readonly string[]
  readonly primaryClass: 'map'
  readonly classes: readonly string[]
  readonly title: string | null
  readonly topicOverlapping: string | null
  readonly topicPositioning: string | null
  readonly topicNotesDisplay: string | null
  readonly topicTasksDisplay: string | null
  readonly nonWorkingDaysSkipping: string | null
  readonly topicTasksCreatorVisibility: string | null
  readonly floatingTopicFlexibility: string | null
  readonly floatingTopicAutoColor: string | null
  readonly relationshipAutoColor: string | null
  readonly compactLayoutLevel: string | null
  readonly labelSortOrder: string | null
  readonly legendVisibility: string | null
  readonly legendPosition: Point | null
  readonly skeletonThemeId: string | null
  readonly colorThemeId: string | null
  /** Structure class by topic class. */
  readonly skeletonStructures: ReadonlyMap<string, string>
  /** Settings of structures with cells, by topic class. */
  readonly extendedStyles: ReadonlyMap<string, JsonObject>
  readonly watermark: SheetWatermark | null
  readonly backgroundTexture: SheetBackgroundTexture | null
  readonly rootTopicZIndex: number
  readonly arrangeableLayerOrder: readonly string[]
  readonly themeStyles: ThemeStyles
  /** The levels among the classes of `themeStyles`, such as "level3". Most changes of the theme leave them as they are. */
  readonly themedLevelClasses: readonly string[]
  readonly customMarkerDescriptions: ReadonlyMap<string, CustomMarkerDescription>
  readonly legendMarkerNames: ReadonlyMap<string, string>
}

export interface CustomMarkerDescription {
  readonly id: string
  readonly name: string
  readonly resource: string
}

/** As stored; defaults and limits are applied when it is drawn. */
export interface SheetWatermark {
  readonly kind: 'text' | 'image'
  readonly text?: string
  readonly fontFamily?: string
  readonly color?: string
  readonly src?: string
  readonly fontSize?: number
  readonly fontWeight?: number
  readonly imageWidth?: number
  readonly imageHeight?: number
  readonly imageScale?: number
  readonly opacity?: number
  readonly rotationDegrees?: number
  readonly density?: TextureDensity
}

export interface SheetBackgroundTexture {
  readonly style: 'grid' | 'dots'
  readonly color?: string
  readonly opacity?: number
  readonly density?: TextureDensity
}

export interface SheetStats {
  readonly aggregatedCountOfTopics: number
  /** In marker order, without those whose picture is missing or still loading. */
  readonly allUsedMarkers: readonly UsedMarker[]
  readonly allUsedLabels: readonly string[]
}

export interface UsedMarker {
  readonly id: string
  readonly name: string | null
  readonly imageSource: string
}

export type SheetStyleCascade = StyleCascade<SheetStyleKey>

export interface SheetComputedStyle extends Readonly<Record<SheetStyleKey, string>> {
  /** The fill as it looks over the application's background. */
  readonly blendedFillColor: string
}

/** A zone, or a topic with its branch, in drawing order. */
export interface ArrangeableEntry {
  readonly type: 'zone' | 'topic'
  readonly id: string
}

export interface SheetViewAttributes {
  readonly globalFontFamily: string | null
  readonly globalLineWidth: number | null
  /** The styles that stand in where the sheet's own theme has none; empty without a built-in theme. */
  readonly fallbackTheme: ThemeStyles
  readonly mapBackgroundColor: Rgba | null
  readonly mapBlendedBackgroundColor: Rgba | null
  readonly watermarkImageSource: string | null
  readonly watermarkTextMetrics: Size | null
  /** Empty when branches aren't colored one by one. */
  readonly multiBranchColors: readonly Rgba[]
  readonly candidateBranchColors: readonly Rgba[]
  readonly candidateColors: readonly Rgba[]
  readonly isMainBranchLineTapered: boolean
  readonly allowsTopicOverlapping: boolean
  readonly allowsMainTopicFreePositioning: boolean
  readonly allowsFloatingTopicFreeDragging: boolean
  readonly isCompactLayoutEnabled: boolean
  readonly topicTasksDisplayInTopicEnabled: boolean
  readonly topicNotesDisplayInTopicEnabled: boolean
  readonly topicTasksCreatorDisplayInTopicEnabled: boolean
  readonly cjkFontFamily: string
  readonly floatingTopicAutoColorEnabled: boolean
  readonly relationshipAutoColorEnabled: boolean
  readonly isLegendVisible: boolean
  /** Whether the sheet's own background is a light or a dark one. */
  readonly originalSheetAppearance: 'light' | 'dark'
  readonly labelSortOrder: 'auto' | 'manual'
  readonly arrangeableRenderOrder: readonly ArrangeableEntry[]
}

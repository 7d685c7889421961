/*
 * Gives access to one sheet: its settings, its elements, its extensions and the commands on it.
 * Settings are read straight from the record, while the root topic, relationships and zones are
 * stored as ids and resolved through the owner document on each access. Values that depend on more
 * than the record, such as the layer order and the working-day settings, are worked out from the
 * repository. Lookups by a name from outside go through ownEntryOf, so that inherited property
 * names find nothing. Commands and queries are passed on with the id of the sheet.
 */
import type { Point } from '../../basics/geometry/point'
import { BoundaryBuilder } from '../commands/builders/boundaryBuilder'
import { RelationshipBuilder } from '../commands/builders/relationshipBuilder'
import { SummaryBuilder, TopicBuilder } from '../commands/builders/topicBuilder'
import { ZoneBuilder } from '../commands/builders/zoneBuilder'
import type { ClonedFragment } from '../commands/clone/clonedFragment'
import { cloneSelection } from '../commands/clone/cloneSelection'
import { SheetMover } from '../commands/movers'
import { SheetMutation } from '../commands/mutations/sheetMutation'
import { SheetRemover } from '../commands/removers'
import { ownEntryOf } from '../repository/access'
import type {
  CustomMarker,
  CustomMarkerGroup,
  ExtensionRecord,
  InsertPosition,
  LegendMarker,
  NameRecord,
  Selector,
  SheetElement,
} from '../repository/elements'
import { arrangeableLayerOrderOf } from '../repository/order/layerOrder'
import { readOnlyView } from '../repository/readOnlyView'
import { type WorkingDaySettings, workingDaySettingsOf } from '../schedule/workingDaySettings'
import { ElementView } from './elementView'
import type { ElementListQueryResult } from './queries/elementListQueryResult'
import type { ElementQueryResult } from './queries/elementQueryResult'
import { requireRelationships, requireTopic, requireZone } from './queries/viewsById'
import type { RelationshipView } from './relationshipView'
import { StyleView } from './styleView'
import type { TopicView } from './topicView'
import type { ZoneView } from './zoneView'

/** One sheet of the workbook. Getters answer null, or an empty list, for what is not set. */
export class SheetView extends ElementView<SheetElement> {
  /** Renewed by every change of the sheet: equal ids mean equal content. */
  get revisionId(): string {
    return this.internalElement.revisionId
  }

  /**
   * A sheet can't do without a root topic: a missing one fails here instead of giving null.
   */
  get rootTopic(): TopicView {
    return requireTopic(this.ownerDocument, this.internalElement.rootTopicId)
  }

  get relationships(): readonly RelationshipView[] {
    return requireRelationships(this.ownerDocument, this.internalElement.relationships)
  }

  get zones(): readonly ZoneView[] {
    // The default stands here because requireZone takes one id at a time; requireRelationships
    // above deals with a missing list itself.
    return (this.internalElement.zones ?? []).map(id => requireZone(this.ownerDocument, id))
  }

  /** Root topic, top-level zones and top-level floating topics, from back to front. */
  get arrangeableLayerOrder(): readonly string[] {
    // Topics inside a zone are not listed, as the zone stands for them. A root, a zone holding one
    // floating topic and a free topic give three ids: root, zone, free.
    return arrangeableLayerOrderOf(this.ownerDocument.internalRepository, this.id)
  }

  /**
   * Each of these names can be given to styleFor.
   */
  get styleClassNames(): readonly string[] {
    return Object.keys(this.internalElement.themeStyles ?? {})
  }

  get skeletonThemeId(): string | null {
    return this.internalElement.skeletonThemeId ?? null
  }

  get colorThemeId(): string | null {
    return this.internalElement.colorThemeId ?? null
  }

  get ref(): string | null {
    return this.internalElement.ref ?? null
  }

  get classes(): readonly string[] {
    return this.internalElement.classes ?? []
  }

  get title(): string | null {
    return this.internalElement.title ?? null
  }

  get topicOverlapping(): string | null {
    return this.internalElement.topicOverlapping ?? null
  }

  get floatingTopicAutoColor(): string | null {
    return this.internalElement.floatingTopicAutoColor ?? null
  }

  get relationshipAutoColor(): string | null {
    return this.internalElement.relationshipAutoColor ?? null
  }

  /**
   * Zero is an index like any other and is kept, since ?? replaces only null and undefined. Test
   * the answer against null, not for truth.
   */
  get rootTopicZIndex(): number | null {
    return this.internalElement.rootTopicZIndex ?? null
  }

  get topicPositioning(): string | null {
    return this.internalElement.topicPositioning ?? null
  }

  get topicNotesDisplay(): string | null {
    return this.internalElement.topicNotesDisplay ?? null
  }

  get topicTasksDisplay(): string | null {
    return this.internalElement.topicTasksDisplay ?? null
  }

  get topicTasksCreatorVisibility(): string | null {
    return this.internalElement.topicTasksCreatorVisibility ?? null
  }

  /** "skip" only takes effect on a sheet that has a working-day calendar. */
  get nonWorkingDaysSkipping(): 'include' | 'skip' | null {
    const stored = this.internalElement.nonWorkingDaysSkipping
    // Null says that the sheet has never stored a choice, which callers can tell from a stored
    // "include".
    if (stored === undefined) return null
    // Any stored value other than "include" asks for skipping. With "skip" stored and no calendar
    // the answer is "include"; once the sheet gets a calendar, the same record answers "skip".
    return stored !== 'include' && this.workingDaySettings !== null ? 'skip' : 'include'
  }

  get floatingTopicFlexibility(): string | null {
    return this.internalElement.floatingTopicFlexibility ?? null
  }

  get labelSortOrder(): string | null {
    return this.internalElement.labelSortOrder ?? null
  }

  get compactLayoutLevel(): string | null {
    return this.internalElement.compactLayoutLevel ?? null
  }

  get cjkFontFamily(): string | null {
    return this.internalElement.cjkFontFamily ?? null
  }

  get lineTapered(): string | null {
    return this.internalElement.lineTapered ?? null
  }

  get fillColor(): string | null {
    return this.internalElement.fillColor ?? null
  }

  get multiLineColors(): string | null {
    return this.internalElement.multiLineColors ?? null
  }

  get colorList(): string | null {
    return this.internalElement.colorList ?? null
  }

  get legendVisibility(): string | null {
    return this.internalElement.legendVisibility ?? null
  }

  get legendPosition(): Point | null {
    return this.internalElement.legendPosition ?? null
  }

  /**
   * The order matters to customMarkerDescriptionFor, which takes the first match.
   */
  get customMarkerGroups(): readonly CustomMarkerGroup[] {
    return this.internalElement.customMarkerGroups ?? []
  }

  /**
   * Look up single markers with legendMarkerNameFor: indexing this object directly would also find
   * inherited names such as "constructor".
   */
  get legendMarkers(): NameRecord<LegendMarker> {
    return this.internalElement.legendMarkers ?? {}
  }

  get extensionProviders(): readonly string[] {
    return Object.keys(this.internalElement.extensions ?? {})
  }

  /**
   * Null without a calendar, on which nonWorkingDaysSkipping relies.
   */
  get workingDaySettings(): WorkingDaySettings | null {
    return workingDaySettingsOf(this.ownerDocument.internalRepository, this.id)
  }

  extensionBy(provider: string): ExtensionRecord | null {
    const extension = ownEntryOf(this.internalElement.extensions, provider)
    // The record belongs to the repository, which all views of this document read, so it is handed
    // out in a form that can't be written to. An unknown provider gives null.
    return extension && readOnlyView(extension)
  }

  clone(): ClonedFragment {
    // Selects the sheet by its own id, even if it was first reached by ref.
    return cloneSelection(this.ownerDocument.internalRepository, [{ id: this.id }])
  }

  /** Finds an element of this sheet alone. */
  query(selector: Selector): ElementQueryResult | null {
    // This way bypasses the query cache, so asking twice gives two result objects. It also finds
    // the own records of summaries, which a query on the document does not.
    return this.ownerDocument.queryInSheet(this.id, selector)
  }

  /** Not limited to this sheet: selectors of other sheets keep their elements. */
  queryList(selectors: readonly Selector[]): ElementListQueryResult {
    return this.ownerDocument.queryList(selectors)
  }

  customMarkerGroupDescriptionFor(groupId: string): CustomMarkerGroup | null {
    // Should two groups share an id, the first one wins.
    return this.customMarkerGroups.find(group => group.id === groupId) ?? null
  }

  customMarkerDescriptionFor(markerId: string): CustomMarker | null {
    // Marker ids are looked for across all groups in their stored order, so an id used in two
    // groups gives the marker of the earlier one.
    for (const group of this.customMarkerGroups) {
      const marker = group.markers.find(each => each.id === markerId)
      if (marker) return marker
    }
    return null
  }

  legendMarkerNameFor(markerId: string): string | null {
    // Null both for a marker without an entry in the legend and for an entry without a name.
    return ownEntryOf(this.internalElement.legendMarkers, markerId)?.name ?? null
  }

  styleFor(className: string): StyleView | null {
    // A class name that the theme doesn't define gives null, not an empty style.
    const style = ownEntryOf(this.internalElement.themeStyles, className)
    return style ? new StyleView(style) : null
  }

  asMutable(): SheetMutation {
    return new SheetMutation(this.ownerDocument, this.id)
  }

  /**
   * Null is a possible answer here and in asRemovable, so check it before going on; asMutable
   * needs no such check.
   */
  asMovable(position: InsertPosition): SheetMover | null {
    return SheetMover.make(this.ownerDocument, this.id, position)
  }

  asRemovable(): SheetRemover | null {
    return SheetRemover.make(this.ownerDocument, this.id)
  }

  Topic(): TopicBuilder {
    // The builder is told nothing of this sheet or its document, and the same holds for the
    // builders below. Making one leaves the sheet as it is.
    return new TopicBuilder()
  }

  Relationship(): RelationshipBuilder {
    return new RelationshipBuilder()
  }

  Boundary(): BoundaryBuilder {
    return new BoundaryBuilder()
  }

  Summary(): SummaryBuilder {
    return new SummaryBuilder()
  }

  /**
   * A callout is an ordinary topic and gets the same builder as Topic; what makes it a callout is
   * where it is attached.
   */
  Callout(): TopicBuilder {
    return new TopicBuilder()
  }

  Zone(): ZoneBuilder {
    return new ZoneBuilder()
  }
}

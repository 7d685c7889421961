import { BuilderFactory } from '../commands/builders/builderFactory'
import { SheetBuilder } from '../commands/builders/sheetBuilder'
import { DocumentMutation } from '../commands/mutations/documentMutation'
import { lookupElement, ownerSheetIdOf, resolveSelector, resourcesOf } from '../repository/access'
import type { JsonObject, Repository, ResourceRecord, Selector } from '../repository/elements'
import type { SheetPatch } from '../repository/patches'
import { ancestorZoneOf, isTopicFoldedInZone } from '../repository/zoneLookup'
import { ElementListQueryResult } from './queries/elementListQueryResult'
import { ElementQueryResult } from './queries/elementQueryResult'
import { requireSheet } from './queries/viewsById'
import type { SheetView } from './sheetView'

/**
 * One version of a workbook. It never changes: its views hand out commands, each of which answers views of a new
 * document and leaves this one as it is.
 */
export class Document extends BuilderFactory {
  // What has been asked before. The repository never changes, so no answer ever goes stale.
  private queryCache = new Map<string, ElementQueryResult | null>()
  private ancestorZoneCache = new Map<string, string | null>()
  private isFoldedInZoneCache = new Map<string, boolean>()

  constructor(readonly internalRepository: Repository) {
    super()
  }

  /** The cache entry of the archive that the document came from. */
  get externalCache(): JsonObject | null {
    return this.internalRepository.externalCache
  }

  get sheets(): readonly SheetView[] {
    return this.internalRepository.sheets.map(id => requireSheet(this, id))
  }

  get metadataKeys(): readonly string[] {
    return Array.from(this.internalRepository.metadata.entries(), ([key]) => key)
  }

  get resources(): readonly ResourceRecord[] {
    return resourcesOf(this.internalRepository)
  }

  /** An empty text for a key that is not set. */
  metadataFor(key: string): string {
    return this.internalRepository.metadata.get(key) ?? ''
  }

  /** Null for what doesn't exist, and for a summary's own id: summaries are reached through their topics. */
  query(selector: Selector): ElementQueryResult | null {
    const id = resolveSelector(this.internalRepository, selector)
    if (id === null) return null
    const known = this.queryCache.get(id)
    if (known !== undefined) return known
    const element = lookupElement(this.internalRepository, id)
    const result = element && element.type !== 'summary' ? new ElementQueryResult(this, selector, element) : null
    this.queryCache.set(id, result)
    return result
  }

  /** Only what lies in the sheet, its summaries' own records included. */
  queryInSheet(sheetId: string, selector: Selector): ElementQueryResult | null {
    const repository = this.internalRepository
    const id = resolveSelector(repository, selector)
    const element = id !== null && ownerSheetIdOf(repository, id) === sheetId ? lookupElement(repository, id) : null
    return element && new ElementQueryResult(this, selector, element)
  }

  queryList(selectors: readonly Selector[]): ElementListQueryResult {
    return new ElementListQueryResult(this, selectors)
  }

  asMutable(): DocumentMutation {
    return new DocumentMutation(this)
  }

  Sheet(patch?: Partial<SheetPatch> | null): SheetBuilder {
    return new SheetBuilder(patch)
  }

  /** The id of the nearest zone that holds the topic or one of its ancestors. */
  ancestorZoneIdOf(topicId: string): string | null {
    return ancestorZoneOf(this.internalRepository, topicId, this.ancestorZoneCache)
  }

  isTopicFoldedInZone(topicId: string): boolean {
    return isTopicFoldedInZone(this.internalRepository, topicId, this.isFoldedInZoneCache)
  }

  /** The next version of this document, as a command has made it. */
  withRepository(repository: Repository): Document {
    // The old version usually lives on in the undo history alone, where its answers would only take up memory.
    this.queryCache = new Map()
    this.ancestorZoneCache = new Map()
    this.isFoldedInZoneCache = new Map()
    return new Document(repository)
  }
}

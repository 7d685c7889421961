/*
 * Changes which floating topics or zones lie in front of others, by moving their ids within an
 * ordered list. That list is the layer order of a sheet or, for topics in a zone, the items of
 * that zone. Both arrangers work in two steps: `make` checks the selection, sorts its ids and
 * gives null when there is nothing to do, then `arrange` edits the sheets in a draft and returns
 * the selection in the resulting document. The given document is only read.
 */
import { requireValue } from '../../basics/existence'
import {
  asZoneElement,
  lookupElement,
  ownerSheetIdOf,
  setElementField,
  sheetElementOf,
  topicElementOf,
} from '../repository/access'
import type { RepositoryDraft } from '../repository/draft'
import type { Repository } from '../repository/elements'
import { parentTopicIdOf, zoneIdOf } from '../repository/indexes'
import { type ArrangeOptions, arrangeableLayerOrderOf, arrangeList } from '../repository/order/layerOrder'
import type { Document } from '../views/document'
import type { TopicSelection, ZoneSelection } from './selections'
import { editSheetsOf } from './sheetTransaction'

/** What orders the arranged elements: the layers of a sheet, or the items of the zone that holds them. */
type ArrangeContext = { readonly kind: 'sheet'; readonly id: string } | { readonly kind: 'zone'; readonly id: string }

/** Moves floating topics forward or back. They must all lie directly on one sheet, or in one zone. */
export class TopicsArranger {
  private constructor(
    private readonly document: Document,
    private readonly topicIds: readonly string[],
    private readonly context: ArrangeContext,
    private readonly options: ArrangeOptions,
  ) {}

  /**
   * Ids of topics that aren't among the detached children of their parent are dropped without a
   * word. Null means that no floating topic is left, that they have no common context, or that
   * their order would stay the same.
   */
  static make(document: Document, topicIds: readonly string[], options: ArrangeOptions): TopicsArranger | null {
    const repo = document.internalRepository
    const floatingIds = topicIds.filter(id =>
      topicElementOf(repo, parentTopicIdOf(repo, id) ?? '')?.detachedChildren?.includes(id),
    )
    const context = commonContextOf(repo, floatingIds)
    if (context === null) return null
    const orderedIds = idsToArrange(orderIn(repo, context), floatingIds, options)
    return orderedIds && new TopicsArranger(document, orderedIds, context, options)
  }

  arrange(): TopicSelection {
    const next = editSheetsOf(this.document, this.topicIds, draft => {
      if (this.context.kind === 'sheet') this.arrangeInLayerOrder(draft)
      else this.arrangeInZoneItems(draft)
    })
    // Looked up in the new document by the same ids, in the order from `idsToArrange` and not in
    // that of the caller's selection.
    return requireValue(next.queryList(this.topicIds.map(id => ({ id }))).asTopics())
  }

  /**
   * Does nothing when the topics are arranged within a zone; `arrangeInZoneItems` is its
   * counterpart.
   */
  arrangeInLayerOrder(draft: RepositoryDraft): void {
    if (this.context.kind === 'sheet') arrangeLayers(draft, this.context.id, this.topicIds, this.options)
  }

  arrangeInZoneItems(draft: RepositoryDraft): void {
    // The zone is looked up in the draft and not in the document, so that the new list builds on
    // what the draft holds by now.
    const zone = this.context.kind === 'zone' ? asZoneElement(lookupElement(draft, this.context.id)) : null
    if (zone) setElementField(draft, zone, 'items', arrangeList(zone.items ?? [], this.topicIds, this.options))
  }
}

/** Moves zones forward or back among the layers of their sheet. */
export class ZonesArranger {
  private constructor(
    private readonly document: Document,
    private readonly sheetId: string,
    private readonly zoneIds: readonly string[],
    private readonly options: ArrangeOptions,
  ) {}

  static make(document: Document, zoneIds: readonly string[], options: ArrangeOptions): ZonesArranger | null {
    const repo = document.internalRepository
    // The first zone decides on the sheet. An empty selection has none and gives null.
    const sheetId = zoneIds[0] === undefined ? null : ownerSheetIdOf(repo, zoneIds[0])
    if (sheetId === null) return null
    const orderedIds = idsToArrange(arrangeableLayerOrderOf(repo, sheetId), zoneIds, options)
    return orderedIds && new ZonesArranger(document, sheetId, orderedIds, options)
  }

  arrange(): ZoneSelection {
    const next = editSheetsOf(this.document, this.zoneIds, draft => this.arrangeInLayerOrder(draft))
    return requireValue(next.queryList(this.zoneIds.map(id => ({ id }))).asZones())
  }

  arrangeInLayerOrder(draft: RepositoryDraft): void {
    arrangeLayers(draft, this.sheetId, this.zoneIds, this.options)
  }
}

/**
 * Null for an empty list, and also when a single topic has no context: an order can be changed
 * only within one list.
 */
function commonContextOf(repo: Repository, topicIds: readonly string[]): ArrangeContext | null {
  const [first, ...others] = topicIds.map(id => contextOf(repo, id))
  if (!first) return null
  return others.every(context => context?.kind === first.kind && context.id === first.id) ? first : null
}

/**
 * The zone is asked first, so a topic in a zone is ordered by the zone's items even if its parent
 * is the root topic. Outside of zones only children of the root topic have a context; one that
 * floats beside a deeper topic gets null.
 */
function contextOf(repo: Repository, topicId: string): ArrangeContext | null {
  const zoneId = zoneIdOf(repo, topicId)
  if (zoneId !== null) return { kind: 'zone', id: zoneId }
  const sheet = sheetElementOf(repo, ownerSheetIdOf(repo, topicId) ?? '')
  return sheet && parentTopicIdOf(repo, topicId) === sheet.rootTopicId ? { kind: 'sheet', id: sheet.id } : null
}

function orderIn(repo: Repository, { kind, id }: ArrangeContext): readonly string[] {
  return kind === 'sheet' ? arrangeableLayerOrderOf(repo, id) : (asZoneElement(lookupElement(repo, id))?.items ?? [])
}

/** The ids from the front to the back, or null when arranging them would change nothing. */
function idsToArrange(order: readonly string[], ids: readonly string[], options: ArrangeOptions): string[] | null {
  const indexById = new Map(order.map((id, index) => [id, index]))
  const indexOf = (id: string) => indexById.get(id) ?? -1
  // The end of the order is the front, hence the falling sort. With the order p, q, r and the ids
  // p, r, p this gives r, p: duplicates go, and ids that the order lacks count as -1 and come
  // last.
  const orderedIds = [...new Set(ids)].sort((a, b) => indexOf(b) - indexOf(a))
  const arranged = arrangeList(order, orderedIds, options)
  // The move is tried out on the current order, and a single place with another id is enough to
  // make it worth an edit.
  return arranged.some((id, index) => id !== order[index]) ? orderedIds : null
}

/**
 * Reads the order from the draft again, since `make` keeps only the sorted ids and not the list it
 * compared them with.
 */
function arrangeLayers(draft: RepositoryDraft, sheetId: string, ids: readonly string[], options: ArrangeOptions): void {
  const sheet = requireValue(sheetElementOf(draft, sheetId))
  setElementField(
    draft,
    sheet,
    'arrangeableLayerOrder',
    arrangeList(arrangeableLayerOrderOf(draft, sheetId), ids, options),
  )
}

/*
 * Edits one zone, above all the list of items in it, and commits the result. The zone element is
 * read once in the constructor and serves as the base for the item setters, which resolve
 * selectors to ids and write a complete new list into the patch. `commit` applies the patch and
 * returns the view of the zone.
 */
import { requireValue } from '../../../basics/existence'
import { asZoneElement, lookupElement, resolveSelectors } from '../../repository/access'
import type { Selector, ZoneElement } from '../../repository/elements'
import { topicTypeOf } from '../../repository/indexes'
import type { ZonePatch } from '../../repository/patches'
import { commitZonePatch } from '../../repository/patchTransactions'
import type { Document } from '../../views/document'
import { requireZone } from '../../views/queries/viewsById'
import type { ZoneView } from '../../views/zoneView'
import { TopicType } from '../../vocabulary/topicType'
import { PatchEditor } from '../patchEditor'

export class ZoneMutation extends PatchEditor<ZonePatch> {
  private readonly zone: ZoneElement

  constructor(
    private readonly document: Document,
    zoneId: string,
  ) {
    super({ id: zoneId })
    this.zone = requireValue(asZoneElement(lookupElement(document.internalRepository, zoneId)))
  }

  // Both item setters start from the items that the zone has in the document: the last call decides.

  addItems(selectors: readonly Selector[]): this {
    const added = this.filterNonDetachedTopics(resolveSelectors(this.document.internalRepository, selectors))
    // The set keeps the first place of each id: items a, b with b, c added become a, b, c. The
    // last filter keeps the zone from being an item of itself.
    return this.setItems([...new Set([...(this.zone.items ?? []), ...added])].filter(id => id !== this.zone.id))
  }

  removeItems(selectors: readonly Selector[]): this {
    const removed = new Set(resolveSelectors(this.document.internalRepository, selectors))
    // Needs no check of the topic type, because an id that is not among the items simply matches
    // nothing.
    return this.setItems((this.zone.items ?? []).filter(id => !removed.has(id)))
  }

  /** The ids that name floating topics: the only ones that a zone takes in. */
  filterNonDetachedTopics(ids: readonly string[]): string[] {
    return ids.filter(id => topicTypeOf(this.document.internalRepository, id) === TopicType.Detached)
  }

  commit(): ZoneView {
    const repository = commitZonePatch(this.document.internalRepository, this.patch)
    return requireZone(this.document.withRepository(repository), this.id)
  }

  private setItems(ids: readonly string[]): this {
    // Writes the whole list, so removing the last item leaves an empty array in the patch and not
    // an absent field.
    this.patch.items = ids.map(id => ({ id }))
    return this
  }
}

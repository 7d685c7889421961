import { isStructurallyEqual } from '../../basics/equality'
import type {
  ElementEntry,
  Repository,
  Selector,
  SheetElement,
  SheetTaskIndexes,
} from '../../document/repository/elements'
import { LayeredMap, type LayeredMapDraft } from '../../document/repository/layeredMap'
import { Document } from '../../document/views/document'
import { ElementQueryResult } from '../../document/views/queries/elementQueryResult'
import { SheetView } from '../../document/views/sheetView'
import type { ReusabilityHelper } from '../store/reusability'

type Store = Pick<ReusabilityHelper, 'track' | 'invalidate'>

/**
 * Every edit brings a new sheet, of which nearly all is as before. Through these views, whoever reads the sheet during
 * a computation depends on the elements that it reads, and not on the sheet.
 */
export interface SheetTracker {
  /** Takes the next version of the sheet and tells the readers of every element that is not the same any more. */
  readonly update: (sheet: SheetView | null) => void
  readonly current: () => SheetView | null
}

const ELEMENT = 'documentElement'
const SHEET_ID = 'documentSheetId'
const SHEET_FIELD = 'documentSheetField'

export function makeSheetTracker(store: Store): SheetTracker {
  let source: SheetView | null = null
  let tracked: SheetView | null = null

  return {
    update(sheet) {
      if (sheet === source) return
      const former = source
      // Equal ids of the revision mean equal content, as after undoing and redoing an edit.
      if (sheet && former && sheet.id === former.id && sheet.revisionId === former.revisionId) return
      source = sheet
      tracked = sheet && trackedSheetOf(sheet, store)
      if (sheet?.id !== former?.id) store.invalidate(SHEET_ID, '$')
      if (!former || !sheet) return
      for (const field of changedFields(former.internalElement, sheet.internalElement)) {
        store.invalidate(SHEET_FIELD, field)
      }
      const formerRepository = former.ownerDocument.internalRepository
      const repository = sheet.ownerDocument.internalRepository
      for (const id of repository.elements.keysChangedSince(formerRepository.elements)) store.invalidate(ELEMENT, id)
      const formerTasks = formerRepository.taskIndexes.get(former.id)
      for (const id of changedTaskTopics(formerTasks, repository.taskIndexes.get(sheet.id)))
        store.invalidate(ELEMENT, id)
    },
    current() {
      store.track(SHEET_ID, '$')
      return tracked
    },
  }
}

function trackedSheetOf(sheet: SheetView, store: Store): SheetView {
  const noteElement = (id: string): void => void store.track(ELEMENT, id)
  const source = sheet.ownerDocument.internalRepository
  const document = new TrackedDocument({
    ...source,
    elements: new TrackedElements(source.elements, noteElement),
    taskIndexes: trackedTaskIndexes(source, sheet.id, noteElement),
  })
  // The sheet's own record is another one after every edit. Who reads a field of it depends on that field alone.
  const element = new Proxy(sheet.internalElement, {
    get(target, field) {
      if (typeof field === 'string') store.track(SHEET_FIELD, field)
      return Reflect.get(target, field)
    },
  })
  return new SheetView(document, sheet.selector, element)
}

function* changedFields(former: SheetElement, next: SheetElement): Generator<string> {
  const formerFields = new Map(Object.entries(former))
  const nextFields = new Map(Object.entries(next))
  for (const field of new Set([...formerFields.keys(), ...nextFields.keys()])) {
    if (formerFields.get(field) !== nextFields.get(field)) yield field
  }
}

/** A document without caches: each reader has to be noted, not only the first one. */
class TrackedDocument extends Document {
  override query(selector: Selector): ElementQueryResult | null {
    const { elements, refs } = this.internalRepository
    const id = selector.id ?? refs.get(selector.ref)
    const element = id === undefined ? undefined : elements.get(id)?.record
    return element && element.type !== 'summary' ? new ElementQueryResult(this, selector, element) : null
  }

  override ancestorZoneIdOf(topicId: string): string | null {
    return new Document(this.internalRepository).ancestorZoneIdOf(topicId)
  }

  override isTopicFoldedInZone(topicId: string): boolean {
    return new Document(this.internalRepository).isTopicFoldedInZone(topicId)
  }
}

class TrackedElements extends LayeredMap<ElementEntry> {
  constructor(
    private readonly source: LayeredMap<ElementEntry>,
    private readonly note: (id: string) => void,
  ) {
    super(new Map(), new Map())
  }

  override get(id: string): ElementEntry | undefined {
    this.note(id)
    return this.source.get(id)
  }

  override *entries(): Generator<readonly [string, ElementEntry]> {
    for (const entry of this.source.entries()) {
      this.note(entry[0])
      yield entry
    }
  }

  override edit(): LayeredMapDraft<ElementEntry> {
    return this.source.edit()
  }
}

function trackedTaskIndexes(
  { taskIndexes }: Repository,
  sheetId: string,
  note: (topicId: string) => void,
): Repository['taskIndexes'] {
  const ofSheet = taskIndexes.get(sheetId) ?? { tasks: new Map(), dependencies: new Map() }
  const draft = taskIndexes.edit()
  draft.set(sheetId, {
    tasks: new TrackedMap(ofSheet.tasks, note),
    dependencies: new TrackedMap(ofSheet.dependencies, note),
  })
  return draft.finish()
}

/** Whoever looks an entry up depends on that entry, and not on the map. */
export class TrackedMap<Value> extends Map<string, Value> {
  constructor(
    entries: ReadonlyMap<string, Value>,
    private readonly note: (key: string) => void,
  ) {
    super(entries)
  }

  override get(key: string): Value | undefined {
    this.note(key)
    return super.get(key)
  }
}

function* changedTaskTopics(
  former: SheetTaskIndexes | undefined,
  next: SheetTaskIndexes | undefined,
): Generator<string> {
  if (former === next) return
  const topicIds = new Set([...(former?.tasks.keys() ?? []), ...(next?.tasks.keys() ?? [])])
  for (const id of topicIds) {
    const isUnchanged =
      isStructurallyEqual(former?.tasks.get(id), next?.tasks.get(id)) &&
      isStructurallyEqual(former?.dependencies.get(id), next?.dependencies.get(id))
    if (!isUnchanged) yield id
  }
}

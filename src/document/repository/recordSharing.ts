import { isStructurallyEqual } from '../../basics/equality'
import type { ElementEntry, Repository } from './elements'
import type { LayeredMap } from './layeredMap'

/**
 * Makes a workbook that was read anew a later version of a known one: it shares every record that is equal, and sheets
 * that hold the same keep their revision. So all that is remembered by record, as the layout is, stays valid.
 * Answers the known one itself when nothing differs.
 */
export function shareEqualRecords(read: Repository, known: Repository): Repository {
  const elements = known.elements.edit()
  const changedSheetIds = new Set<string>()
  for (const id of read.elements.keysChangedSince(known.elements)) {
    const former = known.elements.get(id)
    const entry = read.elements.get(id)
    if (former && former.sheetId !== entry?.sheetId) {
      elements.delete(id)
      changedSheetIds.add(former.sheetId)
    }
    if (!entry) continue
    const record = former && hasSameRecord(former, entry) ? former.record : entry.record
    if (record === former?.record && hasSameIndexes(former, entry)) continue
    elements.set(id, record === entry.record ? entry : { ...entry, record })
    changedSheetIds.add(entry.sheetId)
  }
  for (const id of changedSheetIds) {
    const renewed = read.elements.get(id)
    if (renewed) elements.set(id, renewed)
  }

  const shared: Repository = {
    metadata: shareEqualValues(read.metadata, known.metadata),
    sheets: isStructurallyEqual(read.sheets, known.sheets) ? known.sheets : read.sheets,
    resources: shareEqualValues(read.resources, known.resources),
    externalCache: known.externalCache,
    elements: elements.finish(),
    refs: read.refs,
    taskIndexes: shareEqualValues(read.taskIndexes, known.taskIndexes),
    taskTopics: shareEqualValues(read.taskTopics, known.taskTopics),
  }
  const isSame = changedSheetIds.size === 0 && shared.metadata === known.metadata && shared.sheets === known.sheets
  return isSame ? known : shared
}

function hasSameRecord({ record: former }: ElementEntry, { record }: ElementEntry): boolean {
  const isSheet = former.type === 'sheet' && record.type === 'sheet'
  return isStructurallyEqual(former, isSheet ? { ...record, revisionId: former.revisionId } : record)
}

function hasSameIndexes(former: ElementEntry, entry: ElementEntry): boolean {
  return isStructurallyEqual(former, { ...entry, record: former.record })
}

function shareEqualValues<Value extends NonNullable<unknown>>(
  read: LayeredMap<Value>,
  known: LayeredMap<Value>,
): LayeredMap<Value> {
  const shared = known.edit()
  for (const [key] of known.entries()) if (!read.has(key)) shared.delete(key)
  for (const [key, value] of read.entries()) if (!isStructurallyEqual(known.get(key), value)) shared.set(key, value)
  return shared.finish()
}

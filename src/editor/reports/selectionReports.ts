import {
  combineLatest,
  distinctUntilChanged,
  EMPTY,
  map,
  type Observable,
  type Subscription,
  switchMap,
  timer,
} from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import type { Selection } from '../../editing/context/editContext'
import { selectedTopicsFrom } from '../../editing/context/selections'
import { topicOf } from '../../editing/context/sheetChanges'
import { DOUBLE_TAP_DELAY } from '../../interaction/input/touch/tap'
import { changesOf } from '../../toolkit/streams/streams'
import type { HostEvents, SendEvent } from '../hostEvents'
import type { SheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'

// The host knows of one selection and one edit: those of the shown sheet. Each report begins anew when its sheet comes
// to show.

type Report = (state: SheetState, sheetManager: SheetManager, send: SendEvent) => Subscription

/**
 * In milliseconds. The tap that completes a relationship is reported like any other, once it can't become a double tap:
 * a host that heard of the end before it would open a menu there.
 */
const END_OF_CREATION_DELAY = DOUBLE_TAP_DELAY + 50

export const reportSelectedTopics: Report = (state, sheetManager, send) => {
  const $topics = combineLatest([state.$selection, state.$sheet]).pipe(
    map(([selection, sheet]) => {
      const ids = selectedTopicsFrom(selection)
      return { ids, titles: ids.map(id => topicOf(sheet, id)?.title ?? '') }
    }),
    changesOf(isStructurallyEqual),
  )
  // The sheet that is left clears its topics, unless the next one, which may hear of the switch first, has replaced them.
  const clearing = sheetManager.$activeSheetId.subscribe(() => {
    if (sheetManager.isActiveSheet(state.id) || lastReporters.get(sheetManager) !== state) return
    lastReporters.delete(sheetManager)
    send('UpdateSelectedTopics', { ids: [], titles: [] })
  })
  clearing.add(
    whileShown(state, sheetManager, $topics).subscribe(topics => {
      lastReporters.set(sheetManager, state)
      send('UpdateSelectedTopics', topics)
    }),
  )
  return clearing
}

const lastReporters = new WeakMap<SheetManager, SheetState>()

export const reportSelectionCount: Report = (state, sheetManager, send) => {
  const $count = state.$selection.pipe(map(getSelectionCount), changesOf(isStructurallyEqual))
  return whileShown(state, sheetManager, $count).subscribe(count => send('UpdateSelectionCount', count))
}

export const reportTitleEditing: Report = (state, sheetManager, send) =>
  whileShown(state, sheetManager, state.$editSession.pipe(distinctUntilChanged())).subscribe(session => {
    if (session?.kind === 'text-edit') send('StartEditingTitle', {})
    else if (session?.kind !== 'relationship-creation') send('FinishEditingTitle', {})
  })

export const reportRelationshipCreation: Report = (state, sheetManager, send) => {
  const $isCreating = state.$editSession.pipe(
    map(session => session?.kind === 'relationship-creation'),
    distinctUntilChanged(),
    switchMap(isCreating => timer(isCreating ? 0 : END_OF_CREATION_DELAY).pipe(map(() => isCreating))),
  )
  return whileShown(state, sheetManager, $isCreating).subscribe(isCreating =>
    send('UpdateRelationshipCreation', { isCreating }),
  )
}

export function getSelectionCount(selection: Selection | null): HostEvents['UpdateSelectionCount'] {
  return selection ? { kind: selection.kind, count: countedIdsOf(selection).length } : { kind: 'none', count: 0 }
}

function countedIdsOf(selection: Selection): readonly string[] {
  switch (selection.kind) {
    case 'topics':
    case 'images':
    case 'link-previews':
      return selection.topics
    case 'relationships':
      return selection.relationships
    case 'boundaries':
      return selection.boundaries
    case 'matrix-heads':
      return selection.secondaryHeads
    default:
      return []
  }
}

/** Begins anew whenever the sheet comes to show. */
export function whileShown<Value>(
  { id }: SheetState,
  { $activeSheetId }: SheetManager,
  $values: Observable<Value>,
): Observable<Value> {
  return $activeSheetId.pipe(
    map(activeId => activeId === id),
    distinctUntilChanged(),
    switchMap(isShown => (isShown ? $values : EMPTY)),
  )
}

/*
 * Carries properties of the selection both ways between the host's format panel and the sheet.
 * Commands look up a key in the properties registry and write through mutateProperty, which
 * computes the property anew at that moment; reports run the same registry over the sheet's
 * computing context. The shown flag that the toggle command sets gates both reports. They are made
 * per sheet state and last until the returned subscription is ended.
 */
import { combineLatest, distinctUntilChanged, EMPTY, filter, map, Subscription, switchMap } from 'rxjs'
import type { Selection } from '../../editing/context/editContext'
import { selectedTopicsFrom } from '../../editing/context/selections'
import { type PropertyValue, propertiesRegistration } from '../../editing/properties/propertiesRegistration'
import { publisher } from '../../toolkit/streams/streams'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import { $lockedObjects, requireEditor } from '../pageState'
import { whileShown } from '../reports/selectionReports'
import type { SheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'
import { mutateProperty } from './currentProperty'

/** What the host hears of a property that applies to the selection. */
export interface PropertyRecord {
  /** The first of the values. */
  readonly value: PropertyValue
  /** Those of all selected objects, each once. */
  readonly values: readonly PropertyValue[]
  readonly possibleValues?: readonly PropertyValue[]
  /**
   * False when the computer gives no mutate function; mutateProperty would refuse a write then.
   */
  readonly mutable: boolean
}

export const $isShowingFormatPanel = publisher(false)

type FormatPanelCommands = Pick<
  CommandHandlers,
  | 'ToggleFormatPanel'
  | 'ChangeStringProperty'
  | 'ChangeBooleanProperty'
  | 'ChangeNumberProperty'
  | 'ChangeFontAttributesOrFontFamilyProperty'
  | 'PrepareGotoPitch'
>

export const makeFormatPanelCommands = (send: SendEvent): FormatPanelCommands => ({
  ToggleFormatPanel: ({ isShowing }) => $isShowingFormatPanel.next(isShowing),
  ChangeStringProperty: changeProperty,
  ChangeBooleanProperty: changeProperty,
  ChangeNumberProperty: changeProperty,
  ChangeFontAttributesOrFontFamilyProperty(change) {
    // The value is an object here. A key registered as 'string' takes only its family, any other
    // key the whole object. A null change passes through and is dropped by changeProperty.
    const takesFamily = change && propertiesRegistration.get(change.key)?.type === 'string'
    changeProperty(takesFamily ? { key: change.key, value: change.value.family } : change)
  },
  PrepareGotoPitch() {
    const { sheet, selection } = requireEditor().getCurrentSheetStateValue()
    // Falls back to the central topic when the selection holds no topics, so the host always gets
    // an id.
    send('OnPreparedGotoPitch', { sheet: sheet.id, topic: selectedTopicsFrom(selection)[0] ?? sheet.rootTopic.id })
  },
})

function changeProperty(change: { readonly key: string; readonly value: PropertyValue } | null): void {
  if (!change) return
  const property = propertiesRegistration.get(change.key)
  // The message covers three cases: the key isn't registered, the property doesn't apply to the
  // selection, or it is read-only now.
  if (!property || !mutateProperty(property.compute, change.value)) console.error(`no such property '${change.key}'`)
}

/** While the panel and the sheet are shown, tells the host every property after every change, and the slides' topic. */
export function reportFormatPanel(state: SheetState, sheetManager: SheetManager, send: SendEvent): Subscription {
  const subscriptions = new Subscription()
  subscriptions.add(subscribeFormatPanelProperties(state, () => sheetManager.isActiveSheet(state.id), send))
  subscriptions.add(subscribePitchStates(state, sheetManager, send))
  return subscriptions
}

function subscribeFormatPanelProperties(state: SheetState, isActive: () => boolean, send: SendEvent): Subscription {
  // Opening the panel is itself one of the watched changes, so it brings the full set without
  // waiting for an edit.
  return combineLatest([$isShowingFormatPanel, state.$propertyComputingContext, $lockedObjects])
    .pipe(filter(([isShowing]) => isShowing && isActive()))
    .subscribe(([, { editContext, options }, lockedObjects]) => {
      // The locks are laid over the context's options, so a change of locks alone is enough for
      // new values of mutable.
      const optionsWithLocks = { ...options, lockedObjects }
      for (const [key, { type, compute }] of propertiesRegistration) {
        const computed = compute(editContext, optionsWithLocks)
        // Null when the property doesn't apply to the selection. The event is sent even so, which
        // is how the host learns that a property has gone.
        const property = computed && {
          value: computed.value,
          values: computed.values,
          possibleValues: computed.possibleValues,
          mutable: computed.mutate !== null,
        }
        send('OnPropertyChanged', { data: { key, type, property } })
      }
    })
}

function subscribePitchStates(state: SheetState, sheetManager: SheetManager, send: SendEvent): Subscription {
  // Three outcomes: without a selection the central topic, with selected topics the first of them,
  // and null for a selection that has no topics.
  const topicIdOf = (selection: Selection | null) =>
    selection ? (selectedTopicsFrom(selection)[0] ?? null) : state.$sheet.value.rootTopic.id
  // Only a change of the first topic counts: going from A to A and B sends nothing.
  const $topicId = whileShown(state, sheetManager, state.$selection.pipe(map(topicIdOf), distinctUntilChanged()))
  // Hiding the panel switches to an empty stream and so drops the subscription to the topic.
  // Showing it again subscribes afresh, with no memory of the topic sent before. A repeated toggle
  // to the same state changes nothing.
  return $isShowingFormatPanel
    .pipe(
      distinctUntilChanged(),
      switchMap(isShowing => (isShowing ? $topicId : EMPTY)),
    )
    .subscribe(topicId => send('UpdatePitchStates', { topicId }))
}

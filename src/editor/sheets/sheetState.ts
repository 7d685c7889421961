import type { Subject } from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import type { Point } from '../../basics/geometry/point'
import type { SheetView } from '../../document/views/sheetView'
import type { EditContext, EditSession, PointerTarget, Selection } from '../../editing/context/editContext'
import type { EditRequest } from '../../editing/context/editRequest'
import { validSelectionForSheet } from '../../editing/selection/settingSelection'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { type Publisher, publisher, pusher } from '../../toolkit/streams/streams'
import { emptyViewportMetrics, type ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'
import {
  initialPropertyComputingContext,
  type PropertyComputingContext,
  setupPropertyComputation,
} from './propertyComputingContext'

/** One sheet as it is edited: its content, its picture, and what the person does in it. */
export interface SheetState {
  readonly id: string
  readonly $sheet: Publisher<SheetView>
  /** The last layout that was published; null until there is one. */
  readonly $sheetFigure: Publisher<SheetFigure | null>
  readonly $viewportMetrics: Publisher<ViewportMetrics>
  readonly $selection: Publisher<Selection | null>
  readonly $pointerTarget: Publisher<PointerTarget | null>
  readonly $editSession: Publisher<EditSession | null>
  /** What the person's input asks for, in the order of the input. */
  readonly $editRequest: Subject<EditRequest>
  /** The content point that the viewport is asked to show in its middle. */
  readonly $centerOnRequest: Publisher<Point | null>
  /** Input events that the host makes up; the sheet takes them like the browser's own. */
  readonly $viewportEvent: Subject<Event>
  readonly $propertyComputingContext: Publisher<PropertyComputingContext>
  /** Asks that the host be told anew which actions are disabled. */
  readonly $disabledActionsSignal: Subject<void>
  /** Asks the text input to delete what is selected in the edited title. */
  readonly $textDeletionRequest: Subject<void>
  /** Ends the streams of events. What has a current value keeps it. */
  dispose(): void
}

/** What a command of the host reads of a sheet. It knows of no pointer. */
export type SheetStateValue = EditContext & {
  readonly sheetFigure: SheetFigure | null
  readonly propertyComputingContext: PropertyComputingContext
}

export function makeSheetState(sheet: SheetView, isActive = () => true): SheetState {
  const streams = {
    id: sheet.id,
    $sheet: publisher(sheet),
    $sheetFigure: publisher<SheetFigure | null>(null),
    $viewportMetrics: publisher(emptyViewportMetrics()),
    $selection: publisher<Selection | null>(null),
    $pointerTarget: publisher<PointerTarget | null>(null),
    $editSession: publisher<EditSession | null>(null),
    $editRequest: pusher<EditRequest>(),
    $centerOnRequest: publisher<Point | null>(null),
    $viewportEvent: pusher<Event>(),
    $propertyComputingContext: publisher(initialPropertyComputingContext(sheet)),
    $disabledActionsSignal: pusher(),
    $textDeletionRequest: pusher(),
  }
  const propertyComputation = setupPropertyComputation(streams, isActive)
  return {
    ...streams,
    dispose() {
      propertyComputation.unsubscribe()
      streams.$editRequest.complete()
      streams.$viewportEvent.complete()
      streams.$disabledActionsSignal.complete()
    },
  }
}

export function getSheetStateValue(state: SheetState): SheetStateValue {
  return {
    sheet: state.$sheet.value,
    selection: state.$selection.value,
    pointerTarget: null,
    editSession: state.$editSession.value,
    sheetFigure: state.$sheetFigure.value,
    propertyComputingContext: state.$propertyComputingContext.value,
  }
}

/**
 * Takes over what an edit answers. Only what differs is pushed, and a missing part counts as null.
 * The sheet goes first: whoever hears of it still finds the selection of before the edit, which undo brings back.
 */
export function updatePartialSheetState(
  state: SheetState,
  context: Pick<EditContext, 'sheet'> & Partial<EditContext>,
): void {
  if (context.sheet.id !== state.id) throw new Error(`Sheet "${context.sheet.id}" belongs to another state`)
  const hasChanged = !isSameSheet(state.$sheet.value, context.sheet)
  if (hasChanged) state.$sheet.next(context.sheet)
  // The edit may have taken away what was selected, and a tap may hit what only the last figure still has.
  if (hasChanged || context.selection !== state.$selection.value) {
    pushChange(state.$selection, context.selection && validSelectionForSheet(context.selection, context.sheet))
  }
  pushChange(state.$pointerTarget, context.pointerTarget)
  pushChange(state.$editSession, context.editSession)
}

/** Gives the state a sheet that was changed elsewhere. What is gone from it is selected no longer. */
export function replaceSheet({ $sheet, $selection }: SheetState, sheet: SheetView): void {
  const hasChanged = !isSameSheet($sheet.value, sheet)
  $sheet.next(sheet)
  // Every edit of another sheet hands this one on, too, and a selection may be long.
  if (!hasChanged || !$selection.value) return
  const selection = validSelectionForSheet($selection.value, sheet)
  // Without scrolling to what is left: nobody asked for that.
  if (!isStructurallyEqual($selection.value, selection)) $selection.next(selection && { ...selection, noReveal: true })
}

/** Equal revisions mean equal content. */
export function isSameSheet(a: SheetView, b: SheetView): boolean {
  return a.id === b.id && a.revisionId === b.revisionId
}

function pushChange<T>($stream: Publisher<T | null>, value: T | null | undefined): void {
  const next = value ?? null
  if (!isStructurallyEqual($stream.value, next)) $stream.next(next)
}

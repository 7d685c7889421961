import {
  asapScheduler,
  combineLatest,
  debounceTime,
  filter,
  fromEvent,
  merge,
  type Observable,
  Subscription,
  skip,
} from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import { isCommitted } from '../../editing/context/editContext'
import { styledSelectionOf } from '../../editing/styles/styledElements'
import { styledFigureOf } from '../../editing/styles/styledFigures'
import {
  type ComposerInput,
  mergeSupportingViews,
  type SupportingViewComposer,
  type SupportingViews,
} from '../../interaction/handling/supportingViews'
import type { EventInterpreter } from '../../interaction/input/eventInterpretation'
import { makeKeyboardInterpreter } from '../../interaction/input/keyboard/keyboard'
import { TextInputEventType, type TextInputManager } from '../../interaction/text/textInputManager'
import { makeTextInputSupportingViewComposer } from '../../interaction/titles/textInputComposer'
import { changesOf } from '../../toolkit/streams/streams'
import type { TextAttributes } from '../../toolkit/text/textSpan'
import type { SendEvent } from '../hostEvents'
import { $editable, $isSoftInputWanted, $shouldTranslateEnterAsInsertingLineBreak } from '../pageState'
import type { SheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'

export function makeKeyboardInterpreterOfPage(): EventInterpreter {
  return makeKeyboardInterpreter({
    preventAutoFocusInputElement: true,
    translatesCtrlEnterAsInsertingLineBreak: true,
    translatesCtrlZAsUndo: true,
    shouldTranslateEnterAsInsertingLineBreak: () => $shouldTranslateEnterAsInsertingLineBreak.value,
  })
}

/**
 * After a commit, of a title or of a drag, and before what is selected has its figure, keys have nowhere to go. The layout
 * must then not wait for any timer: without one it is done before the browser delivers the next key.
 */
export function doesTypingAwaitLayout({ $editSession, $selection, $sheetFigure }: SheetState): boolean {
  if (isCommitted($editSession.value)) return true
  const sheetFigure = $sheetFigure.value
  const selected = styledSelectionOf($selection.value)
  // Typing goes to the first thing that is selected.
  const id = selected?.ids[0]
  return (
    sheetFigure !== null && selected !== null && id !== undefined && !styledFigureOf(sheetFigure, selected.kind, id)
  )
}

/** Tells of it at the end of the turn, when the changed sheet is ready to be laid out. */
export function whenTypingAwaitsLayout(state: SheetState): Observable<unknown> {
  // A figure from before an undo may lack what that has brought back.
  return merge(state.$editSession, state.$selection, state.$sheetFigure).pipe(
    skip(3),
    filter(() => doesTypingAwaitLayout(state)),
    debounceTime(0, asapScheduler),
  )
}

/** Publishes what a composer shows together with the edited title. While that can't be placed yet, nothing changes. */
export function composingWithTextInput(
  publish: (supportingViews: SupportingViews) => void,
): (composing: readonly [SupportingViewComposer, ComposerInput]) => void {
  const composeTextInput = makeTextInputSupportingViewComposer()
  return ([compose, input]) => {
    const composeAll = (take: (supportingViews: SupportingViews) => void) =>
      composeTextInput(input)(title => take(mergeSupportingViews([compose(input), title])))
    let composed: SupportingViews | null = null
    const keep = (supportingViews: SupportingViews) => {
      composed = supportingViews
    }
    composeAll(keep)
    // With each key the title has a text that was never measured. It is drawn once, in its true size.
    if (input.layoutInstruments?.finishMeasuring()) composeAll(keep)
    if (composed) publish(composed)
  }
}

/** Puts the text input where the supporting views want it, and lets the host and its format panel know of it. */
export function connectTextInput(
  {
    textInputManager,
    $typingAttributes,
  }: { readonly textInputManager: TextInputManager; readonly $typingAttributes: Observable<TextAttributes> },
  $supportingViews: Observable<SupportingViews>,
  state: SheetState,
  { $activeSheetId }: SheetManager,
  send: SendEvent,
): Subscription {
  const subscriptions = new Subscription()
  const { $propertyComputingContext } = state
  const { container, applyTextAttributes } = textInputManager
  subscriptions.add(state.$textDeletionRequest.subscribe(textInputManager.deleteText))
  subscriptions.add($editable.subscribe(editable => textInputManager.setReadonly(!editable)))
  subscriptions.add(
    fromEvent(container, TextInputEventType.Activate).subscribe(() => {
      if (!$isSoftInputWanted.value) return
      $isSoftInputWanted.next(false)
      send('ShowSoftInput', {})
    }),
  )
  subscriptions.add(
    // The input of a sheet that doesn't show would take the focus from the one that does.
    combineLatest([$supportingViews, $activeSheetId]).subscribe(([{ textInputView }, activeId]) =>
      textInputManager.render(activeId === state.id ? textInputView : null),
    ),
  )
  subscriptions.add(
    $typingAttributes.pipe(changesOf(isStructurallyEqual)).subscribe(typingAttributes => {
      const context = $propertyComputingContext.value
      $propertyComputingContext.next({
        ...context,
        options: { ...context.options, typingAttributes, applyTextAttributes },
      })
    }),
  )
  return subscriptions
}

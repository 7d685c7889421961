import { combineLatest, filter, type Subscription } from 'rxjs'
import type { SheetView } from '../../document/views/sheetView'
import type { EditContext } from '../../editing/context/editContext'
import type { PropertyComputingOptions } from '../../editing/properties/kit/propertyComputer'
import { fernwingLang } from '../../themes/texts/languages'
import { getViewerTranslator } from '../providers/viewerTranslator'
import type { SheetState } from './sheetState'

/** What the host's panels are computed from. Whoever publishes a new one keeps the members that aren't his. */
export interface PropertyComputingContext {
  readonly editContext: EditContext
  readonly options: PropertyComputingOptions
}

export function initialPropertyComputingContext(sheet: SheetView): PropertyComputingContext {
  return {
    editContext: { sheet, selection: null, pointerTarget: null, editSession: null },
    options: { $T: getViewerTranslator(), language: fernwingLang },
  }
}

/** Keeps the context up while the sheet is shown. A new sheet alone waits for its figure, which always follows. */
export function setupPropertyComputation(state: Omit<SheetState, 'dispose'>, isActive: () => boolean): Subscription {
  const { $sheet, $selection, $pointerTarget, $editSession, $sheetFigure, $propertyComputingContext } = state
  return combineLatest([$selection, $sheetFigure, $editSession])
    .pipe(filter(isActive))
    .subscribe(([selection, sheetFigure, editSession]) => {
      const { editContext, options } = $propertyComputingContext.value
      $propertyComputingContext.next({
        editContext: {
          ...editContext,
          sheet: $sheet.value,
          selection,
          pointerTarget: $pointerTarget.value,
          editSession,
        },
        options: { ...options, sheetFigure },
      })
    })
}

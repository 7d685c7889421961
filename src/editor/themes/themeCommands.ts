import { combineLatest, distinctUntilChanged, map, Subscription, switchMap, take } from 'rxjs'
import type { SheetView } from '../../document/views/sheetView'
import { makeExecutorForChangingColorTheme, makeExecutorForChangingSkeletonTheme } from '../../editing/styles/themes'
import { getColorThemeDataById, getSkeletonThemeDataById } from '../../themes/builtinThemes'
import { NEW_FILE_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../themes/defaultThemes'
import { nonNullable } from '../../toolkit/streams/streams'
import { execWithPayload } from '../actions/runOperations'
import type { CommandHandlers } from '../commands/commandTable'
import type { EditorCore } from '../editorCore'
import type { SendEvent } from '../hostEvents'
import { requireEditor } from '../pageState'

/** An id that no theme has changes nothing, and neither does any before the sheet has been laid out. */
export const themeCommands: Pick<CommandHandlers, 'ChangeSkeleton' | 'ChangeColorTheme'> = {
  ChangeSkeleton({ id }) {
    const theme = getSkeletonThemeDataById(id)
    if (theme) execWithPayload(makeExecutorForChangingSkeletonTheme, { theme })
  },
  ChangeColorTheme({ id }) {
    const theme = getColorThemeDataById(id)
    if (theme) execWithPayload(makeExecutorForChangingColorTheme, { theme })
  },
}

/** The ids of a new document's themes; the empty text stands for the default one. */
export interface ThemesToFix {
  readonly skeleton?: string
  readonly color?: string
}

/**
 * Gives the document that has just been shown its themes as soon as it is laid out. There is nothing to undo of that.
 * `restore` gives the themed sheet back what the themes must not take from it.
 */
export function fixThemes(
  themes: ThemesToFix | null | undefined,
  restore?: (themed: SheetView, before: SheetView) => SheetView,
): void {
  if (!themes) return
  const { skeleton, color } = themes
  const { $currentSheetState, skipUndoStack, subscriptions } = requireEditor()
  const $figures = $currentSheetState.pipe(
    switchMap(({ $sheetFigure }) => $sheetFigure),
    nonNullable(),
  )
  const apply = () => {
    const { $sheet } = requireEditor().getCurrentSheetState()
    const before = $sheet.value
    if (typeof skeleton === 'string')
      themeCommands.ChangeSkeleton({ id: skeleton || NEW_FILE_DEFAULT_SKELETON_THEME_ID })
    if (typeof color === 'string') themeCommands.ChangeColorTheme({ id: color || NEW_FILE_DEFAULT_COLOR_THEME_ID })
    if (restore) $sheet.next(restore($sheet.value, before))
  }
  subscriptions.add($figures.pipe(take(1)).subscribe(() => skipUndoStack(apply)))
}

/** Tells the host which themes the shown sheet has. */
export function subscribeForTheme({ $doc, $currentSheetId }: EditorCore, send: SendEvent): Subscription {
  const idsOf = (key: 'skeletonThemeId' | 'colorThemeId') =>
    combineLatest([$doc, $currentSheetId]).pipe(
      // The latest of both: a change of the document may switch sheets before it is heard of here.
      map(() => $doc.value.query({ id: $currentSheetId.value })?.asSheet()?.[key] ?? ''),
      distinctUntilChanged(),
    )
  const subscriptions = new Subscription()
  subscriptions.add(idsOf('skeletonThemeId').subscribe(skeleton => send('UpdateSkeleton', { skeleton })))
  subscriptions.add(idsOf('colorThemeId').subscribe(colorTheme => send('UpdateColorTheme', { colorTheme })))
  return subscriptions
}

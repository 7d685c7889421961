import { isStructurallyEqual } from '../../basics/equality'
import { insetsOf, scaleInsets } from '../../basics/geometry/insets'
import { parseARGBColor } from '../../toolkit/color/argbText'
import {
  $appBackgroundColor,
  $isSearching,
  $shouldShowGuideline,
  $shouldTranslateEnterAsInsertingLineBreak,
  $viewportInsets,
  requireEditor,
} from '../pageState'
import type { CommandHandlers } from './commandTable'

/** The viewport, and what the host says about the surroundings of the page. */
export const viewCommands: Pick<
  CommandHandlers,
  | 'ZoomIn'
  | 'ZoomOut'
  | 'ZoomInit'
  | 'FocusCenter'
  | 'OnScaleScrollChanged'
  | 'OnTouch'
  | 'OnViewportInsetsChanged'
  | 'OnAppBackgroundChanged'
  | 'SetShouldShowGuideline'
  | 'SyncShouldTranslateEnterAsInsertingLineBreak'
  | 'ToggleSearch'
> = {
  // The viewer of the shown sheet listens to these events of the window.
  ZoomIn: () => void window.dispatchEvent(new Event('zoomIn')),
  ZoomOut: () => void window.dispatchEvent(new Event('zoomOut')),
  ZoomInit: () => void window.dispatchEvent(new Event('zoomInit')),
  FocusCenter: () => requireEditor().getCurrentSheetState().$centerOnRequest.next({ x: 0, y: 0 }),
  // For scripts that the host adds to the page; no sheet acts on it.
  OnScaleScrollChanged: ({ scale, x, y }) =>
    void window.dispatchEvent(new CustomEvent('scaleScrollChanged', { detail: { scale, scroll: { x, y } } })),
  OnTouch: ({ name, ...event }) =>
    requireEditor().getCurrentSheetState().$viewportEvent.next(new PointerEvent(name, event)),

  OnViewportInsetsChanged(insets) {
    const inPixelsOfThePage = scaleInsets(insetsOf(insets), 1 / window.devicePixelRatio)
    // The map would leave the screen for good.
    if (!Object.values(inPixelsOfThePage).every(Number.isFinite)) throw new Error('Insets need a number for each side')
    if (!isStructurallyEqual(inPixelsOfThePage, $viewportInsets.value)) $viewportInsets.next(inPixelsOfThePage)
  },
  OnAppBackgroundChanged: ({ argb }) => $appBackgroundColor.next(parseARGBColor(argb)),
  SetShouldShowGuideline: ({ show }) => $shouldShowGuideline.next(show),
  SyncShouldTranslateEnterAsInsertingLineBreak: ({ enabled }) =>
    $shouldTranslateEnterAsInsertingLineBreak.next(enabled),
  ToggleSearch: ({ isSearching }) => $isSearching.next(isSearching),
}

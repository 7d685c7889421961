import {
  asapScheduler,
  combineLatest,
  debounceTime,
  filter,
  map,
  Observable,
  race,
  Subscription,
  switchMap,
  throttle,
  timer,
} from 'rxjs'
import { makeLayoutEngine } from '../../../layout/engine/layoutEngine'
import type { LayoutInput } from '../../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../../layout/extensions/layoutExtensions'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { makeReusabilityHelper } from '../../../layout/store/reusability'
import { makeDefaultLayoutExtensions } from '../../../plugins/defaultLayoutExtensions'
import { fernwingLang } from '../../../themes/texts/languages'
import { runInSpareTime } from '../../../toolkit/async/runners'
import { publisher } from '../../../toolkit/streams/streams'
import type { SheetPreviews } from '../../linkPreviews/sheetPreviews'
import { $appBackgroundColor } from '../../pageState'
import { taskModule } from '../../providers/taskModule'
import type { SheetManager } from '../../sheets/sheetManager'
import type { SheetState } from '../../sheets/sheetState'
import { doesTypingAwaitLayout, whenTypingAwaitsLayout } from '../titleTyping'
import { completeFigureOf, exportSafeFigure, layoutOnceForExport } from './exportFigures'
import { makeInstrumentSources } from './instrumentSources'
import { type LayoutTools, makeLayoutTools } from './layoutTools'

/** The layout of one sheet in the page. */
export interface SheetLayouter {
  /** Tells of every change of what the sheet is laid out from, also while it doesn't show. */
  readonly $layoutInput: Observable<LayoutInput>
  readonly tools: LayoutTools
  /** Something that the tools were asked for has arrived. */
  readonly $loadEnded: Observable<void>
  /** From now on lays the sheet out whenever it changes while it shows. */
  followChanges(): Subscription
  /** Lays the sheet out even if it doesn't show. */
  runLayoutOnce(): Promise<void>
  /** A figure fit for files; after the time-out, in milliseconds, the best there is. */
  figureForExport(timeout?: number): Promise<SheetFigure | null>
}

/** Sheets that change are laid out at most this often, in milliseconds. */
const RENDER_SAMPLE = 8

/** Texts and images are measured as the element shows them. `onFigure` is told every figure, complete or not. */
export function makeSheetLayouter(
  state: SheetState,
  sheetManager: SheetManager,
  {
    element,
    previews,
    onFigure,
    onFailed,
  }: {
    readonly element: Element
    readonly previews: SheetPreviews
    onFigure(figure: SheetFigure): void
    onFailed(error: unknown): void
  },
): SheetLayouter {
  const { id, $sheet, $sheetFigure } = state
  const { $activeSheetId } = sheetManager
  const isActive = () => sheetManager.isActiveSheet(id)
  const sources = makeInstrumentSources(element, sheetManager)
  const extensions = layoutExtensionsOfPage()
  const documentInput = () => previews.documentLayoutInputOf($sheet.value, layoutInputOfPage())
  const layoutInput = () =>
    isActive() ? previews.displayLayoutInputOf($sheet.value, layoutInputOfPage()) : documentInput()
  const store = makeReusabilityHelper()
  /** Also before it is published, which may take a moment. */
  const $latestFigure = publisher<SheetFigure | null>(null)
  const takeFigure = (figure: SheetFigure): void => {
    onFigure(figure)
    $latestFigure.next(figure)
  }
  const engine = makeLayoutEngine(takeFigure, { ...sources, handleError: onFailed }, extensions, store)
  const $layoutInput = combineLatest([$sheet, taskModule.$taskMembers, $activeSheetId, previews.$revision]).pipe(
    map(layoutInput),
  )
  const { tools, $loadEnded } = makeLayoutTools(sources, element, extensions, store)
  let latestInput: LayoutInput | null = null
  const layOut = (input: LayoutInput): void => {
    latestInput = input
    engine.layout(input)
  }

  function followChanges(): Subscription {
    const subscriptions = new Subscription()
    subscriptions.add(
      $layoutInput
        .pipe(
          filter(isActive),
          // What changes in one turn is laid out once, and the first change after a while without waiting.
          debounceTime(0, asapScheduler),
          throttle(() => race(timer(RENDER_SAMPLE), whenTypingAwaitsLayout(state)), { leading: true, trailing: true }),
        )
        .subscribe(input => {
          layOut(input)
          if (doesTypingAwaitLayout(state)) engine.flush()
        }),
    )
    subscriptions.add($layoutInput.subscribe(tools.layoutInstruments.refresh))
    subscriptions.add(
      $latestFigure.pipe(switchMap(() => new Observable(() => runInSpareTime(store.settle)))).subscribe(),
    )
    return subscriptions
  }

  return {
    $layoutInput,
    tools,
    $loadEnded,
    followChanges,
    runLayoutOnce: async () => layOut(layoutInput()),
    async figureForExport(timeout = 5000) {
      // A change of this very moment belongs into the file, too.
      if (latestInput?.sheet !== $sheet.value) layOut(layoutInput())
      engine.flush()
      return exportSafeFigure(await completeFigureOf($latestFigure, timeout), () =>
        layoutOnceForExport(documentInput(), sources, extensions, timeout, $sheetFigure.value),
      )
    },
  }
}

/** What all sheets are laid out with. */
function layoutInputOfPage(): LayoutInput {
  return {
    language: fernwingLang,
    taskMembers: taskModule.getTaskMembers(),
    ...($appBackgroundColor.value && { appBackgroundColor: $appBackgroundColor.value }),
  }
}

let layoutExtensions: LayoutExtensions | null = null

/** One record for all sheets: what the layout has found out about it holds for the next one too. */
export function layoutExtensionsOfPage(): LayoutExtensions {
  layoutExtensions ??= makeDefaultLayoutExtensions()
  return layoutExtensions
}

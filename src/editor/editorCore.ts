import { combineLatest, distinctUntilChanged, filter, map, type Observable, Subscription, switchMap, timer } from 'rxjs'
import { type Point, pointOf, zeroPoint } from '../basics/geometry/point'
import { roundPoint } from '../basics/geometry/rounding'
import { clamp } from '../basics/numbers'
import type { Document } from '../document/views/document'
import type { SheetFigure } from '../layout/figures/sheetFigure'
import { type Publisher, publisher } from '../toolkit/streams/streams'
import { endEditSession } from './actions/selectTopic'
import { makeContentPush } from './history/contentPush'
import { type DocumentManager, makeDocManager } from './history/documentManager'
import { makeViewHistory } from './history/viewHistory'
import type { SendEvent } from './hostEvents'
import type { PagePreviews } from './linkPreviews/pagePreviews'
import { $contiguousEditSession, $isSearching, $sheetPositions } from './pageState'
import { searchModelOf } from './sheets/searchModel'
import { makeSheetManager, type SheetManager } from './sheets/sheetManager'
import { getSheetStateValue, isSameSheet, type SheetState, type SheetStateValue } from './sheets/sheetState'
import { type CreateViewer, makeSheetViewers } from './sheets/sheetViewers'

/** One shown document with all that edits and shows it. The next document gets an editor of its own. */
export type EditorCore = Omit<DocumentManager, '$undoEvent'> & {
  readonly crumbVersion: EditorPage['crumbVersion']
  /** Tells the host that shows the document. */
  readonly send: SendEvent
  readonly $currentSheetId: Publisher<string>
  readonly $currentSheetState: Observable<SheetState>
  /** Each sheet once, from its first drawing on. */
  readonly $drawnSheets: Observable<SheetState>
  readonly sheetManager: SheetManager
  /** What is added here ends with the editor. */
  readonly subscriptions: Subscription
  /** Where the blank map was tapped last, in content coordinates: new floating topics go there. */
  floatingPoint: Point
  isActiveSheet(id: string): boolean
  getCurrentSheetState(): SheetState
  getCurrentSheetStateValue(): SheetStateValue
  /** Shows another sheet. A title that is being typed is kept. */
  switchSheet(id: string): void
  /** A complete picture of the first sheet, for the host's list of files; null when none can be had. */
  getFirstSheetFigureAsync(): Promise<SheetFigure | null>
  getCurrentSheetFigureForExport(): Promise<SheetFigure | null>
  /** Sends the document to the host without waiting until it has come to rest. */
  pushContent(): void
  /** Sends what still waits to be sent to the host. */
  flushContent(): void
}

/** What an editor needs of the page. */
export interface EditorPage {
  readonly createViewer: CreateViewer
  readonly send: SendEvent
  /** The editor's version, as documents name their creator. */
  readonly crumbVersion: string
}

/** Fails for a document without sheets. */
export function createCrumb(
  document: Document,
  { createViewer, send, crumbVersion }: EditorPage,
  linkPreviews: PagePreviews,
): EditorCore {
  const [firstSheet] = document.sheets
  if (!firstSheet) throw new Error('The document has no sheet')
  const subscriptions = new Subscription()
  const defer = (work: () => void) => subscriptions.add(timer(0).subscribe(work))

  // Whoever subscribes first hears of a change first: undo notes the view of before it, then the sheets get it.
  const { $undoEvent, ...documentManager } = makeDocManager(document, $contiguousEditSession)
  const { $doc } = documentManager
  const contentPush = makeContentPush($doc, crumbVersion, send)
  const $currentSheetId = publisher(firstSheet.id)
  const sheetManager = makeSheetManager(document)
  sheetManager.setActiveSheet(firstSheet.id)
  const viewers = makeSheetViewers(state => createViewer(state, sheetManager, { send, linkPreviews }))
  const getCurrentSheetState = () => sheetManager.getOrCreateState($currentSheetId.value)

  /** The document may lack the sheet for a moment: undo comes here before it brings a sheet back. */
  function showSheet(id: string): void {
    // Fails before anything changes when nothing is known of the sheet.
    sheetManager.getOrCreateState(id)
    const left = getCurrentSheetState()
    const { zoomScale, viewportLocation } = left.$viewportMetrics.value
    const position = { id: left.id, scale: zoomScale, ...roundPoint(pointOf(viewportLocation)) }
    $sheetPositions.next([...$sheetPositions.value.filter(each => each.id !== left.id), position])
    send('UpdateSheetStates', $sheetPositions.value)
    $currentSheetId.next(id)
    // A sheet that is left takes no more input, so whatever was being done there would never end.
    if (left.id !== id && left.$editSession.value) left.$editSession.next(null)
  }

  function takeDocument(changed: Document): void {
    const formerIndex = sheetManager.getSheets().findIndex(({ id }) => id === $currentSheetId.value)
    sheetManager.updateSheets(changed)
    const { sheets } = changed
    if (sheets.some(({ id }) => id === $currentSheetId.value)) return
    const neighbour = sheets[clamp(formerIndex, 0, sheets.length - 1)]
    if (!neighbour) return
    // Who was typing, also in a note, goes on for a moment, and that would replace the title that was last selected here.
    if (getCurrentSheetState().$editSession.value || $contiguousEditSession.value) {
      sheetManager.getOrCreateState(neighbour.id).$selection.next(null)
    }
    showSheet(neighbour.id)
  }

  subscriptions.add($doc.subscribe(takeDocument))
  subscriptions.add($undoEvent.subscribe(makeViewHistory(sheetManager, { showSheet, defer })))

  const $currentSheetState = $currentSheetId.pipe(
    distinctUntilChanged(),
    map(id => sheetManager.getOrCreateState(id)),
  )
  subscriptions.add(
    $currentSheetState.subscribe(state => {
      sheetManager.setActiveSheet(state.id)
      viewers.switchActiveSheet(state)
      defer(() => send('UpdateSheetId', { id: state.id }))
    }),
  )

  // An edit of the shown sheet becomes a change of the document.
  subscriptions.add(
    $currentSheetState.pipe(switchMap(({ $sheet }) => $sheet)).subscribe(sheet => {
      const known = $doc.value.query({ id: sheet.id })?.asSheet()
      // A sheet that was deleted meanwhile would bring the old document back.
      if (known && !isSameSheet(known, sheet)) $doc.next(sheet.ownerDocument)
    }),
  )

  subscriptions.add(
    combineLatest([$isSearching, $doc])
      .pipe(filter(([isSearching]) => isSearching))
      .subscribe(([, searched]) => send('UpdateSearchModel', searchModelOf(searched))),
  )

  return {
    ...documentManager,
    crumbVersion,
    send,
    $currentSheetId,
    $currentSheetState,
    $drawnSheets: viewers.$drawnSheets,
    sheetManager,
    subscriptions,
    floatingPoint: zeroPoint,
    isActiveSheet: sheetManager.isActiveSheet,
    getCurrentSheetState,
    getCurrentSheetStateValue: () => getSheetStateValue(getCurrentSheetState()),
    switchSheet(id) {
      if (id !== $currentSheetId.value) endEditSession()
      showSheet(id)
    },
    getFirstSheetFigureAsync() {
      const [first] = sheetManager.getSheets()
      return first ? viewers.figureForExport(sheetManager.getOrCreateState(first.id)) : Promise.resolve(null)
    },
    getCurrentSheetFigureForExport: () => viewers.figureForExport(getCurrentSheetState()),
    pushContent: () => contentPush.updateContentJson($doc.value),
    flushContent: contentPush.flush,
    dispose() {
      // What the host was changing continuously was this document.
      $contiguousEditSession.next(null)
      contentPush.flush()
      contentPush.dispose()
      viewers.dispose()
      subscriptions.unsubscribe()
      documentManager.dispose()
      sheetManager.dispose()
    },
  }
}

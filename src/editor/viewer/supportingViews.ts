/*
 * Gathers what the composer of supporting views needs, and carries out what the composed views ask
 * for. The state of a sheet is joined into one input; in the other direction, a stream of
 * supporting views is taken apart again. Views, patches and cursor go to the page, while rects,
 * points and the dragging mode go to the viewport. A part that hasn't changed is held back before
 * it gets there, since new supporting views often repeat most of the former ones. Callers own the
 * returned subscriptions and end them.
 */
import {
  asapScheduler,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  fromEvent,
  map,
  type Observable,
  Subscription,
  scan,
  skip,
  startWith,
  withLatestFrom,
} from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import { isRect, type Rect, rectOf } from '../../basics/geometry/rect'
import type { ComposerInput, SupportingViews } from '../../interaction/handling/supportingViews'
import type { LayoutInput } from '../../layout/engine/layoutInput'
import { changesOf, nonNullable } from '../../toolkit/streams/streams'
import type { SVGLayer } from '../../toolkit/svg/svgLayer'
import { mayShowIn } from '../../toolkit/view/viewTree'
import { $collaborativeStatus, $renderCommentThreads } from '../collaboration/coEditingState'
import { $lockedObjects, $viewportInsets } from '../pageState'
import type { SheetState } from '../sheets/sheetState'
import type { LayoutTools } from './layout/layoutTools'
import type { Viewport } from './viewport/viewport'

/** All that decides what shows over a sheet, once for the changes of one turn, and again with every `$refresh`. */
export function composerInputsOf(
  state: SheetState,
  $layoutInput: Observable<LayoutInput>,
  tools: LayoutTools,
  $refresh: Observable<void>,
): Observable<ComposerInput> {
  // Nothing comes out until each of these streams has a value, so there is no input before the
  // sheet has its first figure. Of the viewport metrics only the zoom scale counts: moving the map
  // at the same scale composes nothing anew.
  const $changingParts = combineLatest({
    sheetFigure: state.$sheetFigure.pipe(nonNullable()),
    selection: state.$selection,
    pointerTarget: state.$pointerTarget,
    editSession: state.$editSession,
    layoutInput: $layoutInput,
    lockedObjects: $lockedObjects,
    collaborativeStatus: $collaborativeStatus,
    commentThreads: $renderCommentThreads,
    isDarkScheme: darkSchemeChanges(),
    zoomScale: state.$viewportMetrics.pipe(
      map(({ zoomScale }) => zoomScale),
      distinctUntilChanged(),
    ),
  })
  // The `startWith` stands in for a refresh until the first real one, as `combineLatest` would
  // wait for it. If the selection and the edit session change in one turn, the two combinations
  // shrink to the last, which has both new values.
  return combineLatest([$changingParts, $refresh.pipe(startWith(undefined))]).pipe(
    debounceTime(0, asapScheduler),
    map(([parts]) => ({ ...parts, ...tools, isFocused: true })),
  )
}

function darkSchemeChanges(): Observable<boolean> {
  const darkScheme = matchMedia('(prefers-color-scheme: dark)')
  // The media query list has a `matches` of its own, so it can pass for the first event. Without
  // it the combined input would wait until the person switches the color scheme.
  return fromEvent<Pick<MediaQueryList, 'matches'>>(darkScheme, 'change').pipe(
    startWith(darkScheme),
    map(({ matches }) => matches),
  )
}

export function drawSupportingViews(
  $supportingViews: Observable<SupportingViews>,
  page: {
    readonly sheetElement: HTMLElement
    /**
     * The render functions of both layers are handed on by themselves, so they must work without
     * the layer as their `this`.
     */
    readonly contentLayer: Pick<SVGLayer, 'renderPatches'>
    readonly supportingLayer: Pick<SVGLayer, 'render'>
    /** The part of the sheet that is in the page. */
    readonly $renderableArea: Observable<Rect>
  },
): Subscription {
  const subscriptions = new Subscription()
  // Filtering makes a new array with each move of the area. Comparing the members keeps the layer
  // from rendering again while the same views remain.
  subscriptions.add(
    combineLatest([partOf($supportingViews, 'views'), page.$renderableArea])
      .pipe(
        map(([views, area]) => views.filter(view => mayShowIn(area, view))),
        changesOf(haveSameMembers),
      )
      .subscribe(page.supportingLayer.render),
  )
  subscriptions.add(
    partOf($supportingViews, 'patches').pipe(changesOf(haveSameMembers)).subscribe(page.contentLayer.renderPatches),
  )
  subscriptions.add(
    changedPartOf($supportingViews, 'cursor').subscribe(cursor => {
      page.sheetElement.style.cursor = cursor ?? ''
    }),
  )
  return subscriptions
}

/**
 * Members are compared by identity and in order: a view that was rebuilt with equal values counts
 * as a change, and so does another order of the same views.
 */
function haveSameMembers<Member>(a: readonly Member[], b: readonly Member[]): boolean {
  return a.length === b.length && a.every((member, index) => member === b[index])
}

/** In milliseconds: the map doesn't move while the selection still changes, or the soft keyboard still slides. */
const REVEAL_DELAY = 200

/** Moves the viewport to what the supporting views ask to be seen. */
export function followSupportingViews(
  $supportingViews: Observable<SupportingViews>,
  viewport: Pick<Viewport, 'reveal' | 'centerOn' | 'setDraggingMode'>,
  isActive: () => boolean,
): Subscription {
  // An equal rect doesn't restart the delay, but another rect or null does. A rect asked for at 0
  // ms and withdrawn at 100 ms leaves a null at 300 ms, which is dropped, and the map stays.
  const subscriptions = new Subscription()
  subscriptions.add(
    $supportingViews
      .pipe(
        scan(rectStillToReveal, null),
        changesOf(isStructurallyEqual),
        debounceTime(REVEAL_DELAY),
        nonNullable(),
        map(rectOf),
      )
      .subscribe(viewport.reveal),
  )
  // The first insets are no change, so they are skipped. Both `isActive` and the latest views are
  // consulted after the delay, so what counts is the state once the insets have settled.
  subscriptions.add(
    $viewportInsets
      .pipe(
        skip(1),
        debounceTime(REVEAL_DELAY),
        filter(isActive),
        withLatestFrom($supportingViews, (_, views) => rectToKeepInView(views)),
        nonNullable(),
      )
      .subscribe(viewport.reveal),
  )
  // Repeats are dropped before nulls are. The same point twice in a row centers once, but after
  // views without a point it centers again.
  subscriptions.add(
    changedPartOf($supportingViews, 'pointToCenterOn')
      .pipe(nonNullable())
      .subscribe(({ x, y }) => viewport.centerOn({ x, y })),
  )
  // A missing mode is passed on too, as the viewport then goes back to its default.
  subscriptions.add(changedPartOf($supportingViews, 'draggingMode').subscribe(viewport.setDraggingMode))
  return subscriptions
}

/** A title that is being typed into asks only until the next key, which may come before the map moves. */
function rectStillToReveal(
  asked: SupportingViews['rectToReveal'],
  { rectToReveal, textInputView }: SupportingViews,
): SupportingViews['rectToReveal'] {
  // With 'title' asked for, views that ask for nothing keep that rect while the active text input
  // is 'title'. Another title, or an inactive one, gives null.
  return rectToReveal ?? (textInputView?.active && textInputView.id === asked?.id ? asked : null)
}

/**
 * An explicit request goes before the title being typed into. A text input that has no rect yet
 * gives null, and the caller then moves nothing.
 */
function rectToKeepInView({ rectToReveal, textInputView }: SupportingViews): Rect | null {
  if (rectToReveal) return rectOf(rectToReveal)
  return textInputView?.active && isRect(textInputView) ? rectOf(textInputView) : null
}

function partOf<Key extends keyof SupportingViews>(
  $supportingViews: Observable<SupportingViews>,
  key: Key,
): Observable<SupportingViews[Key]> {
  return $supportingViews.pipe(map(supportingViews => supportingViews[key]))
}

/**
 * Compares by content, so an equal point in a new object is no change.
 */
const changedPartOf: typeof partOf = ($supportingViews, key) =>
  partOf($supportingViews, key).pipe(distinctUntilChanged((a, b) => isStructurallyEqual(a, b)))

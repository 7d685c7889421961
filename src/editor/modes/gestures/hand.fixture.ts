import { requireValue } from '../../../basics/existence'
import { type Point, pointOf } from '../../../basics/geometry/point'
import { centerOf, isRect } from '../../../basics/geometry/rect'
import { makeDefaultNumberingTextTranslator } from '../../../document/vocabulary/numberingText'
import type { EditContext } from '../../../editing/context/editContext'
import type { EditRequest, PointerRequest, PointerType } from '../../../editing/context/editRequest'
import { topicOf } from '../../../editing/context/sheetChanges'
import { contextOf, sketchOf } from '../../../editing/context/sketch.fixture'
import type { RequestHandler, RequestHandlingOptions } from '../../../interaction/handling/requestHandler'
import { mergeSupportingViews } from '../../../interaction/handling/supportingViews'
import { type InstrumentSources, resolveLayoutInstruments } from '../../../layout/engine/instruments'
import { absoluteBoundsOfTopicNode } from '../../../layout/queries/figureBounds'
import { makeTestLayout, measureByLength } from '../../../layout/sheet/layoutOnce.fixture'
import { makeDefaultLayoutExtensions } from '../../../plugins/defaultLayoutExtensions'
import { makeViewerStringTranslator } from '../../../themes/texts/translators'
import { resolvedPromise } from '../../../toolkit/async/callbackPromise'
import { emptyModifierKeys, type ModifierKeys } from '../../../toolkit/vocabulary/modifierKeys'
import { editRequestHandlerOptions } from '../chainOptions'
import { makeEditableComposer } from '../composerChains'
import { makeCollaborativeEditorRequestHandler } from '../editingChain'

const layoutExtensions = makeDefaultLayoutExtensions()

/** Everything loads at once; pictures are 100 by 50 units. */
const sources: InstrumentSources = {
  measureText: measureByLength,
  loadTaskImage: () => resolvedPromise('task.svg'),
  loadImage: source => resolvedPromise(source),
  measureImage: () => resolvedPromise({ width: 100, height: 50 }),
  numberingTextTranslator: makeDefaultNumberingTextTranslator(),
}

const editing = makeCollaborativeEditorRequestHandler(editRequestHandlerOptions)

type Manner = Partial<ModifierKeys & { readonly pointerType: PointerType }>

/** A topic by its id, or a point. */
export type Place = string | Point

export type Hand = ReturnType<typeof handOn>

/** A person at a sheet: their input goes through the editor's chain, and the sheet is laid out after every change. */
export function handOn(
  start: string | EditContext,
  { handler = editing, ...options }: RequestHandlingOptions & { readonly handler?: RequestHandler } = {},
) {
  const { layOut, store } = makeTestLayout([layoutExtensions], sources)
  const layoutInstruments = resolveLayoutInstruments(sources, store, () => {})
  const compose = makeEditableComposer()
  let context = typeof start === 'string' ? contextOf(start) : start
  let laidOut = context.sheet
  const { scopeTopicId } = context
  let sheetFigure = layOut({ sheet: laidOut, scopeTopicId })
  const allOptions = () => ({
    sheetFigure,
    layoutInput: { sheet: context.sheet },
    layoutExtensions,
    layoutInstruments,
    visibleArea: { x: -2000, y: -2000, width: 4000, height: 4000 },
    $T: makeViewerStringTranslator('en-US'),
    ...options,
  })

  const composerInput = () => ({ ...context, ...allOptions() })
  const topic = (id: string) => requireValue(sheetFigure.topicFigureByTopicId.get(id))
  const boundsOf = (id: string) => absoluteBoundsOfTopicNode(topic(id))
  const pointAt = (place: Place) => (typeof place === 'string' ? centerOf(boundsOf(place)) : pointOf(place))

  function send(request: EditRequest): void {
    context = handler(request, context, allOptions())
  }

  function act(kinds: readonly PointerRequest['kind'][], place: Place, manner: Manner = {}): void {
    const point = pointAt(place)
    for (const kind of kinds) send({ kind, ...point, pointerType: 'mouse', ...emptyModifierKeys(), ...manner })
  }

  function settle(): void {
    if (context.sheet.revisionId === laidOut.revisionId) return
    laidOut = context.sheet
    sheetFigure = layOut({ sheet: laidOut, scopeTopicId })
    send({ kind: 'layout' })
  }

  /** Presses and moves without letting go. The keys are held only once the drag has begun. */
  function hold(from: Place, to: Place, manner: Manner = {}): void {
    act(['aim', 'reach', 'lift'], from, { pointerType: manner.pointerType ?? 'mouse' })
    act(['drag'], to, manner)
  }

  return {
    context: () => context,
    figure: () => sheetFigure,
    sketch: () => sketchOf(context),
    stored: (id: string) => requireValue(topicOf(context.sheet, id)),
    composerInput,
    supportingViews: () => mergeSupportingViews([compose(composerInput())]),
    topic,
    boundsOf,
    send,
    act,
    settle,
    hold,
    click(place: Place, manner?: Manner): void {
      act(['aim', 'reach', 'tap', 'singleTap'], place, manner)
      settle()
    },
    drag(from: Place, to: Place, manner?: Manner): void {
      hold(from, to, manner)
      act(['drop'], to, manner)
      settle()
    },
  }
}

/** The middle of one of the views that show over the map. */
export function centerOfView(hand: Hand, id: string): Point {
  const view = hand.supportingViews().views.find(each => each.id === id)
  if (!isRect(view)) throw new Error(`No view ${id} shows`)
  return centerOf(view)
}

export function viewIdsOf(hand: Hand): readonly string[] {
  return hand.supportingViews().views.map(({ id }) => id)
}

/** Where the map is empty. */
export const FAR: Point = { x: -900, y: -900 }

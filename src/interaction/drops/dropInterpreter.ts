import type { ClipboardItem } from '../../editing/context/clipboardItem'
import type { ItemsRequest, PointerType } from '../../editing/context/editRequest'
import { isImageItem } from '../clipboard/formats/clipboardItems'
import type { EventInterpreter, InterpreterContext } from '../input/eventInterpretation'
import { translatedModifierKeysOfEvent } from '../input/pointerRequest'
import { type ItemParser, parseItemsFrom, parsePendingItemsFrom } from './itemParsers'

export interface DropInterpreterOptions {
  readonly parsers?: readonly ItemParser[]
  /** Every sheet hears the drags of the whole window. */
  readonly isActiveSheet?: () => boolean
  /** Hears how far a drop has come on its way through the page. */
  readonly log?: (dataTransfer: DataTransfer | null, stage: string, detail?: string) => void
}

/** Drags from outside the page, wherever in the window they are. Dropped pictures lose their names. */
export function makeDropInterpreter(options: DropInterpreterOptions = {}): EventInterpreter {
  const withoutImageName = (item: ClipboardItem) =>
    item.kind === 'file' && isImageItem(item) ? { ...item, name: '' } : item
  return context =>
    interpretDrops(context, { ...options, target: context.window, pointerType: 'touch', adjustItem: withoutImageName })
}

/** The same for a viewport that is only a part of its page. */
export function makeExternalDragDropInterpreter({
  parsers,
}: Pick<DropInterpreterOptions, 'parsers'> = {}): EventInterpreter {
  return context =>
    interpretDrops(context, { parsers, target: context.viewport, pointerType: 'mouse', adjustItem: item => item })
}

type DropSetting = DropInterpreterOptions & {
  readonly target: EventTarget
  readonly pointerType: PointerType
  readonly adjustItem: (item: ClipboardItem) => ClipboardItem
}

const DRAG_EVENT_TYPES = ['dragenter', 'dragover', 'drop', 'dragleave', 'dragend'] as const

function interpretDrops(context: InterpreterContext, setting: DropSetting): () => void {
  const { observeEvents, onEditRequest, sessionState, textInputManager } = context
  const { parsers = [], isActiveSheet = () => true, log = () => {}, target, pointerType, adjustItem } = setting
  if (!onEditRequest || parsers.length === 0) return () => {}
  const emit = onEditRequest
  let isOwnDrag = false
  let enteredTarget: EventTarget | null = null
  /** Counts what takes the sheet's one session from a drop that is still loading. */
  let countOfTakeovers = 0
  /** The newest drop, while its items load. */
  let loadingDrop: Promise<void> | null = null

  const isDragging = () => isOwnDrag && sessionState.duringDragging

  function setDragging(flag: boolean): void {
    isOwnDrag = flag
    sessionState.duringDragging = flag
  }

  function requestOf(kind: ItemsRequest['kind'], event: DragEvent): ItemsRequest {
    const items = event.dataTransfer ? parsePendingItemsFrom(event.dataTransfer.items, parsers) : []
    return { kind, pointerType, ...context.locationOfEvent(event), ...translatedModifierKeysOfEvent(event), items }
  }

  function enter(event: DragEvent): void {
    const { dataTransfer } = event
    log(dataTransfer, 'interpreterEnter')
    event.preventDefault()
    setDragging(true)
    enteredTarget = event.target
    countOfTakeovers++
    if (!dataTransfer) return
    if (/copy|all/i.test(dataTransfer.effectAllowed)) dataTransfer.dropEffect = 'copy'
    else if (/link/i.test(dataTransfer.effectAllowed)) dataTransfer.dropEffect = 'link'
    emit(requestOf('drag', event))
  }

  function move(event: DragEvent): void {
    event.preventDefault()
    if (isDragging()) emit(requestOf('drag', event))
  }

  /** On the way from one element to the next, the leave comes after the new enter. WebKit names no related target. */
  function leave(event: DragEvent): void {
    const hasEnteredAnother =
      event.target instanceof Element && enteredTarget instanceof Element && event.target !== enteredTarget
    if (!isDragging() || event.relatedTarget || hasEnteredAnother) return
    setDragging(false)
    emit({ kind: 'dragOut' })
  }

  function drop(event: DragEvent): void {
    log(event.dataTransfer, 'interpreterDrop')
    event.preventDefault()
    if (!isDragging()) {
      log(
        event.dataTransfer,
        'interpreterSkipped',
        `duringDragging=${sessionState.duringDragging} external=${isOwnDrag}`,
      )
      return
    }
    setDragging(false)
    const loading = loadAndDrop(event).finally(() => {
      if (loadingDrop === loading) loadingDrop = null
    })
    loadingDrop = loading
  }

  /** Drags from other programs send no "dragend": a drop that comes to nothing has to end the session itself. */
  async function loadAndDrop(event: DragEvent): Promise<void> {
    const { dataTransfer } = event
    const request = requestOf('drop', event)
    const takeoversBefore = countOfTakeovers
    try {
      const loaded = dataTransfer && isActiveSheet() ? await parseItemsFrom(dataTransfer.items, parsers) : []
      if (!isActiveSheet()) {
        emit({ kind: 'dragEnd' })
        return
      }
      log(dataTransfer, 'itemsParsed', `count=${loaded.length}`)
      if (countOfTakeovers++ !== takeoversBefore) emit({ ...request, kind: 'drag' })
      emit({ ...request, items: loaded.map(adjustItem) })
      log(dataTransfer, 'editRequestSubmitted')
    } catch (error) {
      log(dataTransfer, 'interpreterFailed', `error=${nameOfError(error)}`)
      emit({ kind: 'dragEnd' })
      throw error
    }
  }

  function end(): void {
    if (isDragging()) setDragging(false)
    const endSession = () => emit({ kind: 'dragEnd' })
    if (loadingDrop) void loadingDrop.then(endSession)
    else endSession()
  }

  const stops = [
    observeEvents(target, ['dragenter'], enter),
    observeEvents(target, ['dragover'], move),
    observeEvents(target, ['dragleave'], leave),
    observeEvents(target, ['drop'], drop),
    observeEvents(target, ['dragend'], end),
  ]
  if (textInputManager) {
    const keepToTextInput = (event: DragEvent) => {
      log(event.dataTransfer, 'textInputBlocked')
      event.stopPropagation()
    }
    stops.push(observeEvents(textInputManager.container, DRAG_EVENT_TYPES, keepToTextInput))
  }
  return () => {
    for (const stop of stops) stop()
  }
}

export function nameOfError(error: unknown): string {
  return (error instanceof Error && error.name) || 'unknown'
}

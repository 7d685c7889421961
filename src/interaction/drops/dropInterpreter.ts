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
  /** Is told at once, while the drag's session still runs, and lands the items when they are there. */
  readonly onDrop?: (loading: Promise<readonly ClipboardItem[]>) => Promise<void>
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
  onDrop,
}: Pick<DropInterpreterOptions, 'parsers' | 'onDrop'> = {}): EventInterpreter {
  return context =>
    interpretDrops(context, {
      parsers,
      onDrop,
      target: context.viewport,
      pointerType: 'mouse',
      adjustItem: item => item,
    })
}

type DropSetting = DropInterpreterOptions & {
  readonly target: EventTarget
  readonly pointerType: PointerType
  readonly adjustItem: (item: ClipboardItem) => ClipboardItem
}

const DRAG_EVENT_TYPES = ['dragenter', 'dragover', 'drop', 'dragleave', 'dragend'] as const

function interpretDrops(context: InterpreterContext, setting: DropSetting): () => void {
  const { observeEvents, onEditRequest, sessionState, textInputManager } = context
  const { parsers = [], isActiveSheet = () => true, onDrop, log = () => {}, target, pointerType, adjustItem } = setting
  if (!onEditRequest || !onDrop || parsers.length === 0) return () => {}
  const emit = onEditRequest
  const startLanding = onDrop
  let isOwnDrag = false
  let enteredTarget: EventTarget | null = null

  const isDragging = () => isOwnDrag && sessionState.duringDragging

  function setDragging(flag: boolean): void {
    isOwnDrag = flag
    sessionState.duringDragging = flag
  }

  function requestOf(event: DragEvent): ItemsRequest {
    const items = event.dataTransfer ? parsePendingItemsFrom(event.dataTransfer.items, parsers) : []
    return {
      kind: 'drag',
      pointerType,
      ...context.locationOfEvent(event),
      ...translatedModifierKeysOfEvent(event),
      items,
    }
  }

  function enter(event: DragEvent): void {
    const { dataTransfer } = event
    log(dataTransfer, 'interpreterEnter')
    event.preventDefault()
    setDragging(true)
    enteredTarget = event.target
    if (!dataTransfer) return
    if (/copy|all/i.test(dataTransfer.effectAllowed)) dataTransfer.dropEffect = 'copy'
    else if (/link/i.test(dataTransfer.effectAllowed)) dataTransfer.dropEffect = 'link'
    emit(requestOf(event))
  }

  function move(event: DragEvent): void {
    event.preventDefault()
    if (isDragging()) emit(requestOf(event))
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
    if (isActiveSheet()) void land(event.dataTransfer)
  }

  /** The drag is over at once: the host may take seconds to store a file, and the person goes on meanwhile. */
  async function land(dataTransfer: DataTransfer | null): Promise<void> {
    try {
      const landing = startLanding(load(dataTransfer))
      emit({ kind: 'dragEnd' })
      await landing
      log(dataTransfer, 'editRequestSubmitted')
    } catch (error) {
      log(dataTransfer, 'interpreterFailed', `error=${nameOfError(error)}`)
      throw error
    }
  }

  async function load(dataTransfer: DataTransfer | null): Promise<readonly ClipboardItem[]> {
    const loaded = dataTransfer ? await parseItemsFrom(dataTransfer.items, parsers) : []
    log(dataTransfer, 'itemsParsed', `count=${loaded.length}`)
    return loaded.map(adjustItem)
  }

  function end(): void {
    if (isDragging()) setDragging(false)
    emit({ kind: 'dragEnd' })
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

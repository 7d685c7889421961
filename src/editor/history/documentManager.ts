import type { Observable } from 'rxjs'
import { appendEntry, firstEntry, type HistoryEntry } from '../../basics/historyEntry'
import type { SharedHistory } from '../../collaboration/editorPort'
import type { Document } from '../../document/views/document'
import { nextTick } from '../../toolkit/async/runners'
import { type Publisher, publisher, pusher } from '../../toolkit/streams/streams'

/** A step begins, a step is complete, a step was taken back, a step was repeated. */
export type UndoEvent = 'willChange' | 'didChange' | 'undo' | 'redo'

/** The shown document and the steps that led to it. */
export interface DocumentManager {
  /** Whoever pushes a document here changes what is shown; the change becomes an undo step. */
  readonly $doc: Publisher<Document>
  readonly $undoEvent: Observable<UndoEvent>
  /** The present entry of the history, whenever that is another or holds another document. */
  readonly $historyHead: Publisher<HistoryEntry<Document>>
  /** Null when there is nothing to take back. */
  makeUndoHandler(): (() => void) | null
  /** Null when there is nothing to repeat. */
  makeRedoHandler(): (() => void) | null
  /** Ends the step that still takes changes in, so that the next change begins a new one. */
  flushMultistepChange(): void
  /** The same for a typed title, which no contiguous session of the host takes in: that goes on as another step. */
  endTypedStep(): void
  /**
   * To be called before each thing that the person or the host does. The end of a step is a timer, and on a busy page
   * timers wait behind the keys: undo would take back several edits at once.
   */
  closeOverdueStep(): void
  /** Changes go into the last step until `enableUndoStack`. A switch, not a count. */
  disableUndoStack(): void
  enableUndoStack(): void
  /** Changes that `work` makes, or anything else in the same turn, go into the last step. */
  skipUndoStack(work: () => void): void
  /** While the map is co-edited, undo and redo are that history's, and no earlier documents are kept. Null ends that. */
  shareHistory(history: SharedHistory | null): void
  /** Shows what colleagues have made of the map, which is no step. */
  adoptDocument(document: Document): void
  dispose(): void
}

/** Changes that follow each other faster than this, in milliseconds, are one step. */
const coalescingWindow = 5

/**
 * `$contiguousEditSession` names what the host is changing continuously, such as a slider that is being dragged: all
 * changes until it turns null are one step.
 */
export function makeDocManager(document: Document, $contiguousEditSession: Observable<string | null>): DocumentManager {
  const $doc = publisher(document)
  const $undoEvent = pusher<UndoEvent>()
  const $historyHead = publisher(firstEntry(document))
  let shared: SharedHistory | null = null
  let openStep: ReturnType<typeof setTimeout> | null = null
  let timeOfLastChange = 0
  let isSquashing = false
  let isSquashedStepOpen = false
  let isDisabled = false
  let skips = 0

  function record(changed: Document): void {
    // Undo and redo bring back the document of an entry that is current already.
    if (changed === $historyHead.value.value) return
    if (isSquashing) {
      if (isSquashedStepOpen) return
      closeStep()
      isSquashedStepOpen = true
      $undoEvent.next('willChange')
      return
    }
    if (isDisabled || skips > 0) {
      replaceHead(changed)
      return
    }
    if (openStep === null) {
      appendStep(changed)
      $undoEvent.next('willChange')
    } else {
      clearTimeout(openStep)
      replaceHead(changed)
    }
    openStep = setTimeout(closeStep, coalescingWindow)
    timeOfLastChange = performance.now()
  }

  function appendStep(changed: Document): void {
    $historyHead.next(shared ? firstEntry(changed) : appendEntry($historyHead.value, changed))
  }

  function replaceHead(changed: Document): void {
    $historyHead.value.value = changed
    $historyHead.next($historyHead.value)
  }

  function closeStep(): void {
    if (openStep === null) return
    clearTimeout(openStep)
    openStep = null
    $undoEvent.next('didChange')
  }

  const hasSquashedChanges = () => isSquashing && $doc.value !== $historyHead.value.value

  function stopSquashing(): void {
    const hasChanges = hasSquashedChanges()
    isSquashing = isSquashedStepOpen = false
    if (!hasChanges) return
    appendStep($doc.value)
    $undoEvent.next('didChange')
  }

  function moveTo(neighbour: 'previous' | 'next', event: 'undo' | 'redo'): void {
    closeStep()
    stopSquashing()
    if (shared) {
      // Documents that lack what the step brings back would take it out of the selection again.
      shared.flush()
      $undoEvent.next(event)
      shared[event]()
      return
    }
    const target = $historyHead.value[neighbour]
    if (!target) return
    $historyHead.next(target)
    // The view of that step comes back first, and then finds its sheet in the document.
    $undoEvent.next(event)
    $doc.next(target.value)
  }

  function flushMultistepChange(): void {
    closeStep()
    shared?.flushLocalChanges()
  }

  const canUndo = () => shared?.canUndo() ?? ($historyHead.value.previous !== null || hasSquashedChanges())
  const canRedo = () => shared?.canRedo() ?? $historyHead.value.next !== null

  const recording = $doc.subscribe(record)
  const squashing = $contiguousEditSession.subscribe(session => {
    if (session === null) stopSquashing()
    else isSquashing = true
  })

  return {
    $doc,
    $undoEvent,
    $historyHead,
    makeUndoHandler: () => (canUndo() ? () => moveTo('previous', 'undo') : null),
    makeRedoHandler: () => (canRedo() ? () => moveTo('next', 'redo') : null),
    flushMultistepChange,
    endTypedStep() {
      const wasSquashing = isSquashing
      stopSquashing()
      isSquashing = wasSquashing
      flushMultistepChange()
    },
    closeOverdueStep() {
      if (performance.now() - timeOfLastChange >= coalescingWindow) closeStep()
    },
    disableUndoStack() {
      isDisabled = true
    },
    enableUndoStack() {
      isDisabled = false
    },
    skipUndoStack(work) {
      shared?.flushLocalChanges()
      skips++
      try {
        work()
      } finally {
        nextTick(() => {
          skips--
          shared?.flushWithoutStep()
        })
      }
    },
    shareHistory(history) {
      shared = history
      $historyHead.next(firstEntry($doc.value))
    },
    adoptDocument(adopted) {
      $historyHead.next(firstEntry(adopted))
      $doc.next(adopted)
    },
    dispose() {
      if (openStep !== null) clearTimeout(openStep)
      recording.unsubscribe()
      squashing.unsubscribe()
    },
  }
}

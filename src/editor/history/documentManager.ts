import type { Observable } from 'rxjs'
import type { Document } from '../../document/views/document'
import { nextTick } from '../../toolkit/async/runners'
import { type Publisher, publisher, pusher } from '../../toolkit/streams/streams'
import { appendEntry, firstEntry, type HistoryEntry } from './historyEntry'

/** A step begins, a step is complete, a step was taken back, a step was repeated. */
export type UndoEvent = 'willChange' | 'didChange' | 'undo' | 'redo'

/** The shown document and the steps that led to it. */
export type DocumentManager = {
  /** Whoever pushes a document here changes what is shown; the change becomes an undo step. */
  readonly $doc: Publisher<Document>
  readonly $undoEvent: Observable<UndoEvent>
  /** Null when there is nothing to take back. */
  makeUndoHandler(): (() => void) | null
  /** Null when there is nothing to repeat. */
  makeRedoHandler(): (() => void) | null
  /** Ends the step that still takes changes in, so that the next change begins a new one. */
  flushMultistepChange(): void
  /** Changes go into the last step until `enableUndoStack`. A switch, not a count. */
  disableUndoStack(): void
  enableUndoStack(): void
  /** Changes that `work` makes, or anything else in the same turn, go into the last step. */
  skipUndoStack(work: () => void): void
  dispose(): void
}

/** Changes that follow each other faster than this, in milliseconds, are one step. */
const coalescingWindow = 5

/**
 * `$contiguousEditSession` names what the host is changing continuously, such as a slider that is being dragged: all
 * changes until it turns null are one step.
 */
export function makeDocumentManager(
  document: Document,
  $contiguousEditSession: Observable<string | null>,
): DocumentManager {
  const $doc = publisher(document)
  const $undoEvent = pusher<UndoEvent>()
  let current = firstEntry(document)
  let openStep: ReturnType<typeof setTimeout> | null = null
  let isSquashing = false
  let isDisabled = false
  let skips = 0

  function record(changed: Document): void {
    // Undo and redo bring back the document of an entry that is current already.
    if (isSquashing || changed === current.value) return
    if (isDisabled || skips > 0) {
      current.value = changed
      return
    }
    if (openStep === null) {
      current = appendEntry(current, changed)
      $undoEvent.next('willChange')
    } else {
      clearTimeout(openStep)
      current.value = changed
    }
    openStep = setTimeout(closeStep, coalescingWindow)
  }

  function closeStep(): void {
    if (openStep === null) return
    clearTimeout(openStep)
    openStep = null
    $undoEvent.next('didChange')
  }

  const hasSquashedChanges = () => isSquashing && $doc.value !== current.value

  function stopSquashing(): void {
    const hasChanges = hasSquashedChanges()
    isSquashing = false
    if (!hasChanges) return
    closeStep()
    current = appendEntry(current, $doc.value)
    $undoEvent.next('didChange')
  }

  function moveTo(neighbour: 'previous' | 'next', event: 'undo' | 'redo'): void {
    closeStep()
    stopSquashing()
    const target: HistoryEntry<Document> | null = current[neighbour]
    if (!target) return
    current = target
    // The view of that step comes back first, and then finds its sheet in the document.
    $undoEvent.next(event)
    $doc.next(target.value)
  }

  const recording = $doc.subscribe(record)
  const squashing = $contiguousEditSession.subscribe(session => {
    if (session === null) stopSquashing()
    else isSquashing = true
  })

  return {
    $doc,
    $undoEvent,
    makeUndoHandler: () => (current.previous || hasSquashedChanges() ? () => moveTo('previous', 'undo') : null),
    makeRedoHandler: () => (current.next ? () => moveTo('next', 'redo') : null),
    flushMultistepChange: closeStep,
    disableUndoStack() {
      isDisabled = true
    },
    enableUndoStack() {
      isDisabled = false
    },
    skipUndoStack(work) {
      skips++
      try {
        work()
      } finally {
        nextTick(() => skips--)
      }
    },
    dispose() {
      if (openStep !== null) clearTimeout(openStep)
      recording.unsubscribe()
      squashing.unsubscribe()
    },
  }
}

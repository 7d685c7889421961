import type { TextRange } from '../../toolkit/text/textRange'
import type { TextOperation } from './textOperations'

/** One step of undo inside a title. */
export interface TextHistoryEntry {
  /** In the order in which they were applied. */
  readonly operations: readonly TextOperation[]
  readonly selectionBefore: TextRange | null
}

export interface TextHistory {
  /** With `isSameTurn` the operation joins the last step, whatever it is. */
  record(operation: TextOperation, selectionBefore: TextRange | null, isSameTurn: boolean): void
  /** The step to take back, which from then on can be redone; null when there is none. */
  undo(): TextHistoryEntry | null
  redo(): TextHistoryEntry | null
  clear(): void
}

const MOST_UNDO_STEPS = 100

export function makeTextHistory(): TextHistory {
  const undoStack: TextHistoryEntry[] = []
  const redoStack: TextHistoryEntry[] = []
  return {
    record(operation, selectionBefore, isSameTurn) {
      const last = undoStack.at(-1)
      if (last && (isSameTurn || shouldMergeIntoLastHistoryEntry(operation, last.operations.at(-1)))) {
        undoStack[undoStack.length - 1] = { ...last, operations: [...last.operations, operation] }
      } else undoStack.push({ operations: [operation], selectionBefore })
      if (undoStack.length > MOST_UNDO_STEPS) undoStack.shift()
      redoStack.length = 0
    },
    undo: () => moveLastEntry(undoStack, redoStack),
    redo: () => moveLastEntry(redoStack, undoStack),
    clear() {
      undoStack.length = 0
      redoStack.length = 0
    },
  }
}

/** Typing on, and deleting backwards, go on with the step that they began. */
function shouldMergeIntoLastHistoryEntry(operation: TextOperation, previous: TextOperation | undefined): boolean {
  if (operation.type === 'insert_text' && previous?.type === 'insert_text') {
    return operation.offset === previous.offset + previous.text.length
  }
  if (operation.type === 'remove_text' && previous?.type === 'remove_text') {
    return operation.offset + operation.text.length === previous.offset
  }
  return false
}

function moveLastEntry(from: TextHistoryEntry[], to: TextHistoryEntry[]): TextHistoryEntry | null {
  const entry = from.pop() ?? null
  if (entry) to.push(entry)
  return entry
}

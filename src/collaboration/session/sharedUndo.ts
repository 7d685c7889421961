import * as Y from 'yjs'
import { isStructurallyEqual } from '../../document/equality'
import { sharedContentOf } from '../binding/sharedJson'
import { ChatbotOrigin, DEFAULT_LOCAL_ORIGIN } from './origins'

/** Each transaction of the person or of his assistant is one step. What colleagues write is none. */
export function makeUndoManager(main: Y.Doc): Y.UndoManager {
  const manager = new Y.UndoManager(sharedContentOf(main), {
    captureTimeout: 0,
    ignoreRemoteMapChanges: true,
    trackedOrigins: new Set([DEFAULT_LOCAL_ORIGIN, ChatbotOrigin]),
  })
  manager.on('stack-item-added', ({ stackItem, origin }) => {
    if (origin instanceof ChatbotOrigin) stackItem.meta.set(ChatbotOrigin, origin.undoStackItemID)
  })
  return manager
}

/** For each step, the oldest first, its undo item id if it is the assistant's. One that was redone no longer is. */
export function assistantStepsOf(manager: Y.UndoManager): readonly (string | null)[] {
  return manager.undoStack.map(({ meta }) => meta.get(ChatbotOrigin) ?? null)
}

/** Answers what to call after anything that may have changed the steps. Changes among others' steps alone are silent. */
export function watchAssistantSteps(manager: Y.UndoManager, onChange: () => void): () => void {
  let known = assistantStepsOf(manager)
  return () => {
    const former = known
    known = assistantStepsOf(manager)
    if ([...former, ...known].some(id => id !== null) && !isStructurallyEqual(former, known)) onChange()
  }
}

/**
 * Where colleagues have left nothing of a step, the library goes on to the one before. Where it fails, in a branch that
 * they have moved or deleted, so does this: by then it has taken the step off its list.
 */
export function takeStep(manager: Y.UndoManager, direction: 'undo' | 'redo'): void {
  try {
    manager[direction]()
  } catch (error) {
    console.warn('A step could not be taken', error)
    takeStep(manager, direction)
  }
}

/** Doesn't go on to the step before. */
export function undoLastStepAlone(manager: Y.UndoManager): void {
  const earlier = manager.undoStack.splice(0, manager.undoStack.length - 1)
  try {
    takeStep(manager, 'undo')
  } finally {
    manager.undoStack = [...earlier, ...manager.undoStack]
  }
}

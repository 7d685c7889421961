import type { ChatbotDocumentState } from '../hostMessages'
import type { UncheckedPatch } from './patchPreflight'

/** The map that the assistant works on, be it co-edited or not. */
export interface ChatbotAdapter {
  currentContent(): readonly unknown[]
  currentState(): ChatbotDocumentState
  /**
   * Applies all of the patch, or fails and changes nothing. `guard` runs right before, and fails if it is too late.
   * Answers the id of the new undo step; null where the change has become none.
   */
  applyPatch(patch: UncheckedPatch, toolCallId: string, guard: () => void): Promise<string | null>
  /** Whether these are the last steps, in this order. False for none. */
  canUndo(ids: readonly string[]): boolean
  /** Takes the last step back. Answers whether it did. */
  undoLastStep(): boolean
}

import { appendEntry, firstEntry } from '../../basics/historyEntry'
import type { EditSession, Selection } from '../../editing/context/editContext'
import type { ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'
import type { SheetManager } from '../sheets/sheetManager'
import type { UndoEvent } from './documentManager'

/** What the person saw at one step. */
interface ViewStateSnapshot {
  readonly currentSheetId: string
  readonly selection: Selection | null
  readonly editSession: EditSession | null
  readonly viewportMetrics: ViewportMetrics
}

/**
 * Remembers for each undo step which sheet was shown, what was selected and where the viewport was. Answers what has to
 * hear of every event of the document's own history: the two keep one entry a step.
 */
export function makeViewHistory(
  sheetManager: SheetManager,
  page: {
    showSheet(id: string): void
    /** Runs the work after the current turn, unless the editor is gone by then. */
    defer(work: () => void): void
  },
): (event: UndoEvent) => void {
  let current = firstEntry(captureCurrentState())

  function captureCurrentState(): ViewStateSnapshot {
    const state = sheetManager.getActiveState()
    if (!state) throw new Error('No active sheet state')
    return {
      currentSheetId: state.id,
      selection: state.$selection.value,
      editSession: state.$editSession.value,
      viewportMetrics: state.$viewportMetrics.value,
    }
  }

  function restoreState(snapshot: ViewStateSnapshot): void {
    if (sheetManager.isActiveSheet(snapshot.currentSheetId)) {
      restoreSheetState(snapshot)
    } else {
      page.showSheet(snapshot.currentSheetId)
      page.defer(() => restoreSheetState(snapshot))
    }
  }

  function restoreSheetState({ currentSheetId, selection, editSession, viewportMetrics }: ViewStateSnapshot): void {
    const state = sheetManager.getOrCreateState(currentSheetId)
    state.$selection.next(selection)
    state.$editSession.next(resolveEditSession(state.$editSession.value, editSession))
    state.$viewportMetrics.next(viewportMetrics)
  }

  return event => {
    switch (event) {
      case 'willChange':
        current.value = captureCurrentState()
        break
      case 'didChange':
        current = appendEntry(current, captureCurrentState())
        break
      case 'undo':
      case 'redo': {
        const target = event === 'undo' ? current.previous : current.next
        if (!target) return
        current = target
        // The person's own undo has ended the title edit. The assistant's leaves him typing where he is.
        if (sheetManager.getActiveState()?.$editSession.value?.kind !== 'text-edit') restoreState(target.value)
      }
    }
  }
}

/** A running edit goes on only if it works on the topic that was edited at the step; none is ever started again. */
export function resolveEditSession(running: EditSession | null, saved: EditSession | null): EditSession | null {
  const topicId = getEditingTopicId(running)
  return topicId !== null && topicId === getEditingTopicId(saved) ? running : null
}

/** The topic that an edit session works on. */
export function getEditingTopicId(session: EditSession | null): string | null {
  if (session?.kind === 'text-edit') {
    if (session.source === 'topic-title') return session.topicId
    if (session.source === 'matrix-head' || session.source === 'matrix-leading-head') return session.matrixTopicId
  }
  if (session?.kind === 'drag-drop') {
    switch (session.source) {
      case 'topic':
        return session.primaryTopicId
      case 'topic-resize-handle':
      case 'image':
      case 'image-resize-handle':
      case 'summary-resize-handle':
        return session.sourceTopicId
    }
  }
  if (session?.kind === 'capture' && session.source === 'chips-magic-plus') return session.sourceTopicId
  return null
}

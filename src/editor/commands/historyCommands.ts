import { $contiguousEditSession, requireEditor } from '../pageState'
import type { CommandHandlers } from './commandTable'

export const historyCommands: Pick<
  CommandHandlers,
  'Undo' | 'Redo' | 'StartContiguousEditing' | 'FinishContiguousEditing'
> = {
  Undo: () => run('Undo', requireEditor().makeUndoHandler()),
  Redo: () => run('Redo', requireEditor().makeRedoHandler()),
  StartContiguousEditing: ({ type }) => $contiguousEditSession.next(type),
  FinishContiguousEditing({ type }) {
    if ($contiguousEditSession.value === type) $contiguousEditSession.next(null)
  },
}

function run(name: string, handler: (() => void) | null): void {
  if (handler) handler()
  else console.info(`No executor found for ${name}`)
}

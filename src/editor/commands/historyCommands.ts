import { commandsRunning } from '../actions/actionTable'
import { $contiguousEditSession } from '../pageState'
import type { CommandHandlers } from './commandTable'

export const historyCommands: Pick<
  CommandHandlers,
  'Undo' | 'Redo' | 'StartContiguousEditing' | 'FinishContiguousEditing'
> = {
  ...commandsRunning('Undo', 'Redo'),
  StartContiguousEditing: ({ type }) => $contiguousEditSession.next(type),
  FinishContiguousEditing({ type }) {
    if ($contiguousEditSession.value === type) $contiguousEditSession.next(null)
  },
}

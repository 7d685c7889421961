/*
 * Opens and closes the page's contiguous edit session at the host's word.
 */
import { $contiguousEditSession } from '../pageState'
import type { CommandHandlers } from './commandTable'

export const historyCommands: Pick<CommandHandlers, 'StartContiguousEditing' | 'FinishContiguousEditing'> = {
  StartContiguousEditing: ({ type }) => $contiguousEditSession.next(type),
  FinishContiguousEditing({ type }) {
    // A late finish must not end a session of another type.
    if ($contiguousEditSession.value === type) $contiguousEditSession.next(null)
  },
}

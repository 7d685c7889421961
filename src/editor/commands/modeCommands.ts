import type { SendEvent } from '../hostEvents'
import { setAiReadOnly, setNetworkReadOnly } from '../modes/editorMode'
import { $isMultiSelectMode, $isPreparingMultiSelectMode } from '../pageState'
import type { CommandHandlers } from './commandTable'

/** The host's reasons for which the map may only be read, and what a tap does to the selection. */
export const makeModeCommands = (
  send: SendEvent,
): Pick<
  CommandHandlers,
  'SetNetworkReadOnly' | 'SetAiReadOnly' | 'ToggleMultiSelect' | 'TogglePreparingMultiSelect'
> => ({
  SetNetworkReadOnly: ({ readOnly }) => setNetworkReadOnly(readOnly, send),
  SetAiReadOnly: ({ readOnly }) => setAiReadOnly(readOnly, send),
  ToggleMultiSelect: ({ enabled }) => $isMultiSelectMode.next(enabled),
  TogglePreparingMultiSelect: ({ enabled }) => $isPreparingMultiSelectMode.next(enabled),
})

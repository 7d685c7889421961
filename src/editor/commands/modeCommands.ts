import { setAiReadOnly, setNetworkReadOnly } from '../modes/editorMode'
import { $isMultiSelectMode, $isPreparingMultiSelectMode } from '../pageState'
import type { CommandHandlers } from './commandTable'

/** The host's reasons for which the map may only be read, and what a tap does to the selection. */
export const modeCommands: Pick<
  CommandHandlers,
  'SetNetworkReadOnly' | 'SetAiReadOnly' | 'ToggleMultiSelect' | 'TogglePreparingMultiSelect'
> = {
  SetNetworkReadOnly: ({ readOnly }) => setNetworkReadOnly(readOnly),
  SetAiReadOnly: ({ readOnly }) => setAiReadOnly(readOnly),
  ToggleMultiSelect: ({ enabled }) => $isMultiSelectMode.next(enabled),
  TogglePreparingMultiSelect: ({ enabled }) => $isPreparingMultiSelectMode.next(enabled),
}

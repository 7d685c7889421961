/*
 * Moves topic labels between the sheet and the host's label editor. Outgoing labels are joined
 * into one text; incoming text is split again and written together with a sort order. Editing
 * starts from the panel, for the selected topics, or from a tap, for the topic under the pointer.
 * Both send the topic ids along, and ChangeLabel accepts ids back, so a change can reach the
 * topics it was meant for after the selection has moved on.
 */
import { joinTopicLabels, LabelSortOrder, splitTopicLabels } from '../../../document/vocabulary/labels'
import { selectedTopicsFrom } from '../../../editing/context/selections'
import { computeTopicLabels } from '../../../editing/properties/computers/topicContents'
import { execActionFrom } from '../../actions/runOperations'
import type { CommandHandlers } from '../../commands/commandTable'
import type { SendEvent } from '../../hostEvents'
import { requireEditor } from '../../pageState'
import type { SheetStateValue } from '../../sheets/sheetState'
import { propertyIn } from '../currentProperty'

/** The labels of topics, as the host's editor shows them: one text, separated by commas. */
export interface HostLabels {
  readonly labels: string
  readonly shouldAutoSort: boolean
}

export const makeLabelCommands = (send: SendEvent): Pick<CommandHandlers, 'ToggleLabelEditor' | 'ChangeLabel'> => ({
  ToggleLabelEditor({ value: isShowing }) {
    const value = requireEditor().getCurrentSheetStateValue()
    const topicIds = selectedTopicsFrom(value.selection)
    // Spreading a null from labelsOf adds no members, so the message then carries the ids alone.
    if (isShowing && topicIds.length > 0) send('UpdateLabelState', { topicIds, ...labelsOf(value, topicIds) })
  },
  ChangeLabel({ topicIds, labels, shouldAutoSort }) {
    execActionFrom(value => {
      // Missing ids and an empty list both fall back to the selection.
      const ids = topicIds?.length ? topicIds : selectedTopicsFrom(value.selection)
      const mutate = propertyIn(value, computeTopicLabels, ids)?.mutate
      if (!mutate) return null
      const order = shouldAutoSort ? LabelSortOrder.Auto : LabelSortOrder.Manual
      // Empty text also clears the sort order: labelSortOrder becomes null, whatever
      // shouldAutoSort says.
      const written = { labels: splitTopicLabels(labels), labelSortOrder: labels ? order : null }
      // The ids may differ from the selected topics, so the selection from before is put back over
      // whatever the mutation returns.
      return () => ({ ...mutate(written), selection: value.selection })
    })
  },
})

export function isLabelAvailable(value: SheetStateValue): boolean {
  // A missing property and an empty joined text both count as no labels.
  return Boolean(labelsOf(value, selectedTopicsFrom(value.selection))?.labels)
}

/** The person has tapped a label. That of a locked topic has no value. */
export function onEditTopicLabel(): void {
  const editor = requireEditor()
  const target = editor.getCurrentSheetState().$pointerTarget.value
  if (target?.kind !== 'label') return
  const topicIds = [target.topicId]
  const labels = labelsOf(editor.getCurrentSheetStateValue(), topicIds)
  if (labels) editor.send('StartEditingLabel', { topicIds, ...labels })
}

function labelsOf(value: SheetStateValue, topicIds: readonly string[]): HostLabels | null {
  const property = propertyIn(value, computeTopicLabels, topicIds)
  return property && { labels: joinTopicLabels(property.value.labels), shouldAutoSort: false }
}

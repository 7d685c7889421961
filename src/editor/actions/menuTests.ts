/*
 * Decides from the state of the sheet whether each of the host's menu entries that run no action
 * can be used. `computeDisabledActions` calls every test and reports the names of those that fail,
 * or all the names while the map can't be edited. Most tests look at the selected topics, either
 * one by one or through a computed property.
 */
import type { TopicView } from '../../document/views/topicView'
import { audioNotesFromTopic } from '../../editing/content/attachments'
import { filterTopicsWithTask, isTodo } from '../../editing/content/todoTopics'
import { plainTopicsOf } from '../../editing/context/selections'
import { topicOf } from '../../editing/context/sheetChanges'
import {
  computeAttachmentFileForSelectedTopics,
  computeLinkedTopicIdForSelectedTopics,
} from '../../editing/properties/computers/topicContents'
import { computeWebLinkForSelectedTopics } from '../../editing/properties/computers/webLink'
import type { PropertyComputer } from '../../editing/properties/kit/propertyComputer'
import { $isMultiSelectMode } from '../pageState'
import { propertyIn } from '../panels/currentProperty'
import { hasQuickStyle } from '../panels/quickStylePanel'
import { hasEquation } from '../panels/topicContent/equationPanel'
import { isLabelAvailable } from '../panels/topicContent/labelPanel'
import { hasNotes } from '../panels/topicContent/notesPanel'
import type { SheetStateValue } from '../sheets/sheetState'

export type MenuTest = (value: SheetStateValue) => boolean

/** Whether the entries of the host's menus that are no actions are available. */
export const menuTests = {
  ShowAudioNoteContextMenu: forAnySelected(topic => audioNotesFromTopic(topic) !== null),
  ShowHyperlinkContextMenu: byProperty(computeWebLinkForSelectedTopics),
  ShowAttachmentContextMenu: byProperty(computeAttachmentFileForSelectedTopics),
  ShowTopicLinkContextMenu: byProperty(computeLinkedTopicIdForSelectedTopics),
  ShowLabel: isLabelAvailable,
  ShowNotesContextMenu: hasNotes,
  ShowTopicsTodoContextMenu: forAnySelected(isTodo),
  ShowTopicsTaskContextMenu: ({ sheet, selection }) =>
    filterTopicsWithTask(plainTopicsOf(selection) ?? [], sheet).length > 0,
  ShowQuickStyle: hasQuickStyle,
  // Reads page state, not the value it is given, so its answer can change while the sheet's state
  // stays the same.
  EnableMultiSelect: () => !$isMultiSelectMode.value,
  EditEquation: hasEquation,
  InsertFloatingTopic: () => true,
} satisfies Readonly<Record<string, MenuTest>>

/**
 * Only null and undefined count as missing; an empty string or 0 would still make the entry
 * available.
 */
function byProperty<Value>(computer: PropertyComputer<Value | null>): MenuTest {
  return value => (propertyIn(value, computer)?.value ?? null) !== null
}

/**
 * One matching topic is enough. Without selected topics the answer is false, and the test must
 * cope with null for an id that the sheet doesn't have.
 */
function forAnySelected(test: (topic: TopicView | null) => boolean): MenuTest {
  return ({ sheet, selection }) => !!plainTopicsOf(selection)?.some(id => test(topicOf(sheet, id)))
}

import { isRawObject } from '../../basics/rawJson'
import { lookupElement } from '../repository/access'
import type { ExtensionRecord, JsonObject, JsonValue } from '../repository/elements'
import { completeTaskScheduleWith } from '../schedule/taskSchedule'
import type { SheetView } from './sheetView'

/**
 * A stored task as readers see it: its schedule completed over the sheet's calendar, and without dependencies on
 * topics that no longer exist. Content that is no task record stays as it is.
 */
export function completeTaskExtension(extension: ExtensionRecord, sheet: SheetView): ExtensionRecord {
  if (!isRawObject(extension.content)) return extension
  const repository = sheet.ownerDocument.internalRepository
  const isPresent = (entry: JsonValue) =>
    isRawObject(entry) && typeof entry.id === 'string' && lookupElement(repository, entry.id) !== null
  const { dependencies } = extension.content
  const content: JsonObject = Array.isArray(dependencies)
    ? { ...extension.content, dependencies: dependencies.filter(isPresent) }
    : extension.content
  const completed = completeTaskScheduleWith(content, sheet.workingDaySettings, sheet.nonWorkingDaysSkipping === 'skip')
  return { content: completed as JsonObject, resources: extension.resources ?? [] }
}

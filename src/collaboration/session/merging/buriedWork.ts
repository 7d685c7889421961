import type { ContentEdit } from '../../binding/contentEdit'
import type { SharedElement } from '../../binding/elements'
import type { MainDocument } from '../../binding/mainDocument'
import { makeBuriedElements } from './buriedElements'
import { makeBuriedValues } from './buriedValues'

/**
 * A move deletes a shared map and inserts a copy; a first child sets a new list, and a first colour a new style. What
 * somebody else writes into the old one at that moment is buried with it, though nobody deleted it. So each page notes
 * its own work, and writes it again by one rule:
 *
 *     What is missing from the same shared map was removed on purpose; what is missing from a copy of it was buried.
 *
 * Nothing is ever deleted or moved here, so two pages cannot keep each other writing.
 */
export interface BuriedWork {
  /** Every write that the page means goes through here: what it takes away is not to come back. */
  aroundOwnWrite(write: () => void): void
  /** Inside an own write, right before the edit is written. */
  noteValues(edit: ContentEdit): void
  /** Inside an own write, with the elements that were moved as they stood before. */
  noteElements(edit: ContentEdit, moved: ReadonlyMap<string, SharedElement>): void
  /** After the page has removed these copies of elements that are still there. */
  noteDoubles(doubles: readonly SharedElement[]): void
  /** After each update from the server. */
  noteRemoteUpdate(): void
  /** Inside a transaction. */
  writeAgain(): void
  /** Brings the notes up to date for all that is present, wherever it stands now. */
  refresh(): void
  /** The server has all that the page has written. */
  confirm(): void
  /** For a page that has missed so much that it would take deletions for burials. */
  forgetConfirmed(): void
}

export function makeBuriedWork(main: MainDocument): BuriedWork {
  const elements = makeBuriedElements(main)
  const values = makeBuriedValues(main)

  function refresh(): void {
    elements.refresh()
    values.refresh()
  }

  return {
    refresh,
    noteValues: values.note,
    noteElements: elements.note,
    noteDoubles: elements.noteDoubles,
    noteRemoteUpdate: elements.noteRemoteUpdate,
    aroundOwnWrite(write) {
      // What a colleague has just removed is forgotten first: in a copy that this write makes it would seem buried.
      const watches = [elements.watch(), values.watch()]
      write()
      for (const forgetWhatIsGone of watches) forgetWhatIsGone()
      refresh()
    },
    writeAgain() {
      elements.writeAgain()
      values.writeAgain()
    },
    confirm() {
      elements.confirm()
      values.confirm()
    },
    forgetConfirmed() {
      elements.forgetConfirmed()
      values.forgetConfirmed()
    },
  }
}

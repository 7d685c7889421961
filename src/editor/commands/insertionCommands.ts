/*
 * Adds topics at the host's request and opens the new title for typing. For the outline the
 * insertion runs as an action, the topic is moved if it is to float, and its id goes to the host
 * after a short pause. For the map the insertion and the start of title editing are joined in one
 * executor, so they make one change. Both ways compare the states before and after, and go on to
 * the title only if exactly one new topic is selected.
 */
import { debounceTime } from 'rxjs'
import { type EditContext, isCommitted } from '../../editing/context/editContext'
import { plainTopicsOf } from '../../editing/context/selections'
import { topicOf } from '../../editing/context/sheetChanges'
import { makeExecutorForStartingInPlaceEditingForPrimarilySelectedObjectReveal as startEditingTitle } from '../../editing/titles/inPlaceEditing'
import { makeExecutorForInsertingFloatingTopicAtLocation } from '../../editing/topics/insertion'
import { makeExecutorForMovingTopic, type TopicMove } from '../../editing/topics/movingByCommand'
import { pusher } from '../../toolkit/streams/streams'
import { Actions, execAction } from '../actions/actionTable'
import { execActionFrom, execWithPayload } from '../actions/runOperations'
import type { SendEvent } from '../hostEvents'
import { $isSoftInputWanted, requireEditor } from '../pageState'
import type { CommandHandlers } from './commandTable'

type Insertion = 'AddSubTopic' | 'AddSummary' | 'AddTopicAfter' | 'AddTopicBefore'

export type InsertionRequest = Pick<TopicMove, 'dest' | 'after' | 'before'> & {
  /** The host's outline asks, and edits the new title itself. */
  readonly isOutline?: boolean
  /** In the outline: the new topic is then moved, and floats unless `dest` is given. */
  readonly isFloating?: boolean
}

/** Of topics inserted within so many milliseconds, the outline edits only the last. */
const OUTLINE_EDIT_DELAY = 10

/** The commands that add a topic and then let the person type its title. */
export function makeInsertionCommands(send: SendEvent): Pick<CommandHandlers, Insertion | 'InsertFloatingTopic'> {
  // One stream serves all the commands made here, so the pause counts across them: ids at 0, 4 and
  // 8 milliseconds lead to one event, for the third, at about 18.
  const $insertedInOutline = pusher<string>()
  $insertedInOutline.pipe(debounceTime(OUTLINE_EDIT_DELAY)).subscribe(id => send('StartEditingOutlineTitle', { id }))

  function insertInOutline(name: Insertion, { isFloating, dest, after, before }: InsertionRequest): void {
    const { getCurrentSheetStateValue } = requireEditor()
    // Must be read before the action runs, since a topic counts as new only if this state lacks
    // it.
    const former = getCurrentSheetStateValue()
    execAction(name)
    const id = singleNewTopicOf(getCurrentSheetStateValue(), former)
    if (id === null) return
    // No `src` is passed: the new topic is by now the only one selected.
    if (isFloating) execWithPayload(makeExecutorForMovingTopic, undefined, { dest, after, before, toFloating: true })
    $insertedInOutline.next(id)
  }

  const startEditingTitleAfter = (name: Insertion) => (request?: InsertionRequest | null) => {
    // The insertion is an undo step of its own.
    requireEditor().flushMultistepChange()
    if (request?.isOutline) insertInOutline(name, request)
    else insertInMap(name)
  }

  return {
    AddSubTopic: startEditingTitleAfter('AddSubTopic'),
    AddTopicAfter: startEditingTitleAfter('AddTopicAfter'),
    AddTopicBefore: startEditingTitleAfter('AddTopicBefore'),
    // Drops any payload, so a summary takes the way of the map even if the host sends `isOutline`.
    AddSummary: () => startEditingTitleAfter('AddSummary')(),
    InsertFloatingTopic() {
      const location = requireEditor().floatingPoint
      const isInserted = execActionFrom((value, options) => {
        const insert = makeExecutorForInsertingFloatingTopicAtLocation(value, options)
        // A missing executor is handed on as it is, not wrapped in a function that would call it.
        return insert && (() => insert({ location }))
      })
      if (isInserted) execAction('StartEditingTitle')
    },
  }
}

function insertInMap(name: Insertion): void {
  execActionFrom((value, options) => () => {
    const inserted = Actions[name](value, options)?.()
    // An insertion may leave an edit session that isn't committed yet; title editing must not
    // replace it.
    const isBusy = inserted?.editSession && !isCommitted(inserted.editSession)
    if (!inserted || isBusy || singleNewTopicOf(inserted, value) === null) return inserted
    // Starts from the inserted state, not from `value`, or the new topic would be lost. If editing
    // can't start, the insertion alone is the result.
    const editing = startEditingTitle({ ...inserted, editSession: null }, options)?.()
    if (editing) $isSoftInputWanted.next(true)
    return editing ?? inserted
  })
}

/** The one selected topic, if it wasn't there before. */
function singleNewTopicOf({ selection }: EditContext, former: EditContext): string | null {
  // A selection without plain topics gives an empty list, and so null.
  const [id, ...others] = plainTopicsOf(selection) ?? []
  return id === undefined || others.length > 0 || topicOf(former.sheet, id) ? null : id
}

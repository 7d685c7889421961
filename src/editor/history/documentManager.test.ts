/*
 * Drives the document manager with short scripts of edits and pauses, then reads the history back
 * by undoing and redoing everything. Fake timers decide when a step closes: changes less than 5 ms
 * apart join. The manager is made anew for each test, whereas the session publisher is shared and
 * must be reset.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { documentOf, sheet, topic } from '../../document/commands/testDocument.fixture'
import type { Document } from '../../document/views/document'
import { publisher } from '../../toolkit/streams/streams'
import { type DocumentManager, makeDocManager } from './documentManager'

const firstDocument = documentOf(sheet('sheet', topic('start')))
const titleOf = (document: Document) => document.sheets[0]?.rootTopic.title

const $contiguousEditSession = publisher<string | null>(null)
let manager: DocumentManager
let events: string[]

/** Every letter is a change of the title, and every digit a wait of so many milliseconds. */
function play(script: string): void {
  for (const step of script) {
    if (/\d/.test(step)) {
      vi.advanceTimersByTime(Number(step))
    } else {
      const rootTopic = manager.$doc.value.sheets[0]?.rootTopic
      // Committing yields another document, and pushing that is what the manager records.
      if (rootTopic) manager.$doc.next(rootTopic.asMutable().attrs({ title: step }).commit().ownerDocument)
    }
  }
}

/** The titles that one undo after another brings back, then those of the redos. */
function walkThroughHistory(): string {
  const titles: (string | null | undefined)[] = []
  // Handlers are asked for again after each move, since null marks the end. The document ends up
  // at the newest step.
  for (let undo = manager.makeUndoHandler(); undo; undo = manager.makeUndoHandler()) {
    undo()
    titles.push(titleOf(manager.$doc.value))
  }
  titles.push('|')
  for (let redo = manager.makeRedoHandler(); redo; redo = manager.makeRedoHandler()) {
    redo()
    titles.push(titleOf(manager.$doc.value))
  }
  return titles.join(' ')
}

beforeEach(() => {
  vi.useFakeTimers()
  // Comes before the manager is made, which would otherwise start inside a session left over from
  // the test before.
  $contiguousEditSession.next(null)
  manager = makeDocManager(firstDocument, $contiguousEditSession)
  events = []
  manager.$undoEvent.subscribe(event => events.push(event))
})
afterEach(() => {
  manager.dispose()
  vi.useRealTimers()
})

describe('steps of the history', () => {
  // Each change restarts the timer. In `a4b4c9d9` the letters a, b and c come at 0, 4 and 8 ms and
  // form one step, though it lasts longer than 5 ms; d comes 9 ms later and begins another.
  test.each([
    ['nothing', '', '|'],
    ['two quick changes', 'a3b9', 'start | b'],
    ['two slower changes', 'a6b9', 'a start | a b'],
    ['a run of quick changes, however long', 'a4b4c9d9', 'c start | c d'],
    ['a change that still takes others in', 'a9b', 'a start | a b'],
  ])('%s', (_, script, history) => {
    play(script)
    expect(walkThroughHistory()).toBe(history)
  })

  test('a step closes before its undo, and a new change drops what could be repeated', () => {
    play('a9b')
    manager.makeUndoHandler()?.()
    // The second `didChange` comes from the undo itself, which closes the step of b before it
    // moves.
    expect(events).toEqual(['willChange', 'didChange', 'willChange', 'didChange', 'undo'])
    expect(manager.makeRedoHandler()).not.toBeNull()
    play('c9')
    expect(manager.makeRedoHandler()).toBeNull()
    expect(walkThroughHistory()).toBe('a start | a c')
  })

  test('a step that is over ends before the next edit, even while its timer waits', () => {
    const edit = (title: string, duration: number) => {
      manager.closeOverdueStep()
      play(title)
      // Time passes, but no timer runs.
      clock += duration
    }
    // Only this clock moves, so the timer never closes a step. Before b, 30 ms have passed and the
    // step of a is closed; before c only 3 ms have, so c joins b.
    let clock = performance.now()
    vi.spyOn(performance, 'now').mockImplementation(() => clock)
    edit('a', 30)
    edit('b', 3)
    edit('c', 30)
    vi.mocked(performance.now).mockRestore()
    expect(walkThroughHistory()).toBe('a start | a c')
  })

  test('an open step can be closed at once', () => {
    play('a')
    manager.flushMultistepChange()
    play('b9')
    expect(walkThroughHistory()).toBe('a start | a b')
  })
})

describe('contiguous editing', () => {
  test('is one step, and none without a change', () => {
    play('a9')
    $contiguousEditSession.next('slider')
    play('b9c9d9')
    $contiguousEditSession.next(null)
    $contiguousEditSession.next('slider')
    $contiguousEditSession.next(null)
    // The session's first change sends `willChange` and its end sends `didChange`, however long
    // the pauses within. The second session changes nothing and sends neither.
    expect(events).toEqual(['willChange', 'didChange', 'willChange', 'didChange'])
    expect(walkThroughHistory()).toBe('a start | a d')
  })

  test('undo takes back what the running session has changed, also as the very first thing', () => {
    $contiguousEditSession.next('slider')
    expect(manager.makeUndoHandler()).toBeNull()
    play('a9b9')
    // The head of the history is still `start` during the session. Undo first appends b as a step
    // and then goes back, which is why b can be repeated.
    manager.makeUndoHandler()?.()
    expect(titleOf(manager.$doc.value)).toBe('start')
    expect(walkThroughHistory()).toBe('| b')
  })
})

describe('recording that is off', () => {
  test('changes go into the last step, and undo takes both back together', () => {
    play('a9')
    manager.disableUndoStack()
    // A second call adds nothing, so the single `enableUndoStack` below is enough.
    manager.disableUndoStack()
    play('b9')
    manager.enableUndoStack()
    expect(walkThroughHistory()).toBe('start | b')
  })

  test('the two reasons for it are independent, and a failing function ends its own', () => {
    manager.disableUndoStack()
    expect(() =>
      manager.skipUndoStack(() => {
        play('a')
        throw new Error('broken')
      }),
    ).toThrow('broken')
    manager.skipUndoStack(() => play('b'))
    // Skipping ends on the next tick, not when the function returns. Both skips run out here, the
    // one that threw included.
    vi.advanceTimersByTime(1)
    play('c9')
    // Recording is still disabled, so c has replaced the first document instead of following it.
    expect(manager.makeUndoHandler()).toBeNull()
    manager.enableUndoStack()
    play('d9')
    expect(walkThroughHistory()).toBe('c | d')
  })
})

test('a step that is ended while the map is co-edited takes in no later change there, either', () => {
  const sharedSteps: unknown[] = []
  const flushLocalChanges = () => void sharedSteps.push(titleOf(manager.$doc.value))
  const never = () => false
  const unused = () => {}
  const rest = { canUndo: never, canRedo: never, undo: unused, redo: unused, flush: unused, flushWithoutStep: unused }
  manager.shareHistory({ ...rest, flushLocalChanges })
  play('a')
  manager.flushMultistepChange()
  play('b')
  // Flushing hands over the title as it is at that moment; b, typed afterwards, stays out.
  expect(sharedSteps).toEqual(['a'])
})

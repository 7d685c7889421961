/*
 * Drives a whole editor from outside, through the commands a host sends and through the streams of
 * the document and its sheets, and checks what the document, the viewers and the host then hold.
 * The page fixture records viewers and outgoing events: takeEventNames answers and empties that
 * log, while payloadsOf reads it and leaves it as it is. Time is faked, so a test has to advance
 * the clock before deferred work, loading or the delayed push of the document happens. Some state
 * belongs to the page and not to one editor, such as searching, insets and sheet positions, so a
 * test that switches something on there also switches it off.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { EditSession } from '../editing/context/editContext'
import type { SheetFigure } from '../layout/figures/sheetFigure'
import { emptyModifierKeys } from '../toolkit/vocabulary/modifierKeys'
import { contentOf, currentMetadata, startTestPage } from './hostEntry.fixture'
import { $viewportInsets } from './pageState'
import { updatePartialSheetState } from './sheets/sheetState'
import { typesetInTurn } from './viewer/layout/formulaTurns'

// The clock must be fake before a page starts, because the editor sets timers as soon as it is
// created.
beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * Must match the ids that the fixture gives its sheets; root topics go by "root of" and the same
 * title.
 */
const idOf = (title: string) => `sheet of ${title}`

/** The page with a document on it, which has been pushed already. Sheets go by their first titles. */
async function openDocument(...titles: readonly string[]) {
  const page = startTestPage()
  const open = async (...titles: readonly string[]) => {
    page.command('Init', { sheets: contentOf(...titles), metadata: currentMetadata })
    // Settles the promises of loading without letting the document come to rest, so a test can
    // still look at what happens before the first push.
    await vi.advanceTimersByTimeAsync(0)
  }
  await open(...titles)
  // Longer than the 50 ms of rest after which a document is pushed. The first push happens here
  // and its events are dropped, so each test begins with an empty log.
  await vi.advanceTimersByTimeAsync(100)
  page.takeEventNames()
  return {
    ...page,
    open,
    // Asks for the editor at each call, because opening another document replaces it.
    titles: () => page.editor().$doc.value.sheets.map(({ title }) => title),
    /** The sheet on the screen, which must be the one that the editor works on. */
    shownSheet() {
      const shown = page.viewers
        .filter(({ isShown, isDisposed }) => isShown && !isDisposed)
        .map(({ sheetId }) => sheetId)
      // Proves two things at once: exactly one living viewer is shown, and it belongs to the
      // current sheet. Every call of shownSheet is therefore a check too.
      expect(shown).toEqual([page.editor().$currentSheetId.value])
      return shown[0]?.replace('sheet of ', '')
    },
    /** Renames the root topic as a command on the sheet would. */
    editRootOf(title: string, newTitle: string, selection: readonly string[] | null = null) {
      const state = page.editor().sheetManager.getOrCreateState(idOf(title))
      // Views are immutable. The commit answers a topic in a new sheet of a new document, and the
      // old ones stay as they were.
      const topic = state.$sheet.value.rootTopic.asMutable().attrs({ title: newTitle }).commit()
      // Changes the state of the sheet and not the document. The editor carries the edit over to
      // the document only while that sheet is the shown one.
      updatePartialSheetState(state, {
        sheet: topic.ownerSheet,
        selection: selection && { kind: 'topics', topics: selection },
      })
    },
    // Reads the document and not the sheet's state, so it tells whether an edit has really arrived
    // there.
    rootTitleOf: (title: string) =>
      page
        .editor()
        .$doc.value.query({ id: `root of ${title}` })
        ?.asTopic()?.title ?? null,
    wait: (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds),
  }
}

describe('sheets', () => {
  // The sheet that takes the place of a deleted one is found by the former index, clamped to what
  // remains. B stood at 1 of three, and 1 is now C. C stood at 2, which is clamped to 1, so B
  // follows. A deleted sheet that is not shown changes nothing on the screen.
  test.each([
    ['the shown one in the middle', 'B', 'B', 'A C', 'C'],
    ['the shown one at the end', 'C', 'C', 'A B', 'B'],
    ['one that is not shown', 'A', 'C', 'B C', 'C'],
  ])('deleting %s, taking that back and repeating it', async (_, deleted, shown, remaining, shownAfterwards) => {
    const page = await openDocument('A', 'B', 'C')
    page.command('SwitchSheet', { id: idOf(shown) })
    // Enough for work deferred with a zero timer, and too short for the push of the document.
    await page.wait(10)
    const expectDeleted = () => {
      expect(page.titles().join(' ')).toBe(remaining)
      expect(page.shownSheet()).toBe(shownAfterwards)
    }
    page.command('DeleteSheet', { id: idOf(deleted) })
    await page.wait(10)
    expectDeleted()
    page.command('Undo')
    await page.wait(10)
    expect(page.titles().join(' ')).toBe('A B C')
    expect(page.shownSheet()).toBe(shown)
    page.command('Redo')
    await page.wait(10)
    expectDeleted()
  })

  test('the only one stays', async () => {
    const page = await openDocument('A')
    page.command('DeleteSheet', { id: idOf('A') })
    // An editor cannot be created for a document without sheets, so the last one must survive the
    // command.
    expect(page.titles()).toEqual(['A'])
  })

  test('one that another person deletes is left, and edits of it are not written back', async () => {
    const page = await openDocument('A', 'B')
    page.command('SwitchSheet', { id: idOf('B') })
    const { $doc } = page.editor()
    // A document put straight into the stream stands for a change that comes from elsewhere,
    // without a command on this page.
    $doc.next(
      $doc.value
        .asMutable()
        .removeSheets([idOf('B')])
        .commit(),
    )
    expect(page.shownSheet()).toBe('A')
    // Where an undo is shared with others, it turns to the sheet well before the document that has it again arrives.
    page.editor().switchSheet(idOf('B'))
    // The state of B outlives its sheet, so it can still be shown and edited. Its sheet belongs to
    // a document that contains B, and passing that on would bring B back.
    page.editRootOf('B', 'edited')
    expect(page.titles()).toEqual(['A'])
  })

  test('whoever types in a sheet that another person deletes types into no title of the next one', async () => {
    const page = await openDocument('A', 'B')
    const { $doc, getCurrentSheetState } = page.editor()
    const deleteB = () =>
      $doc.next(
        $doc.value
          .asMutable()
          .removeSheets([idOf('B')])
          .commit(),
      )
    const selection = { kind: 'topics', topics: ['root of A'] } as const
    getCurrentSheetState().$selection.next(selection)
    // Kept to put the deleted sheet back for each round below, which works because documents never
    // change in place.
    const withB = $doc.value
    page.command('SwitchSheet', { id: idOf('B') })
    deleteB()
    // Nobody was typing in this first deletion, so A keeps what was selected there.
    expect(getCurrentSheetState().$selection.value).toEqual(selection)
    const text = { kind: 'text-edit', source: 'topic-title', topicId: 'root of B', text: 'typ', edited: true } as const
    const typeTitle = () => getCurrentSheetState().$editSession.next(text)
    const writeNote = () => page.command('StartContiguousEditing', { type: 'note' })
    // Typing is known from two places: a title from the edit session of the sheet, a note from the
    // contiguous editing that the host started. Either must clear the selection of the next sheet.
    for (const beginTyping of [typeTitle, writeNote]) {
      // The round before has left A without a selection, so it is set again; otherwise null at the
      // end would prove nothing.
      getCurrentSheetState().$selection.next(selection)
      $doc.next(withB)
      page.command('SwitchSheet', { id: idOf('B') })
      beginTyping()
      deleteB()
      expect([page.shownSheet(), getCurrentSheetState().$selection.value]).toEqual(['A', null])
    }
  })

  test('what another person deletes is selected no longer', async () => {
    const page = await openDocument('A')
    const { $doc, getCurrentSheetState } = page.editor()
    const { $sheet, $selection } = getCurrentSheetState()
    const sheet = $sheet.value
    const [kept, gone] = [sheet.Topic(), sheet.Topic()]
    $doc.next(sheet.rootTopic.asMutable().addChildren([kept, gone]).commit().ownerDocument)
    // Looks the topic up in the latest document each time. Removing it through an older view would
    // lead to a document that still has the topic deleted before.
    const deleteOne = (id: string) =>
      $doc.next($doc.value.query({ id })!.asTopic()!.asRemovable()!.remove().ownerDocument)
    $selection.next({ kind: 'topics', topics: [kept.id, gone.id] })
    deleteOne(gone.id)
    // Only the ids that still exist remain, in a selection that is marked noReveal.
    expect($selection.value).toEqual({ kind: 'topics', topics: [kept.id], noReveal: true })
    deleteOne(kept.id)
    // When nothing is left the selection becomes null, not a list without topics.
    expect($selection.value).toBeNull()
  })

  test('what an edit of the selected things takes away is selected no longer', async () => {
    const page = await openDocument('A')
    page.editRootOf('A', 'edited', ['root of A', 'gone'])
    const { $selection } = page.editor().getCurrentSheetState()
    // Unlike a deletion that comes with a new document, an edit made on the sheet itself leaves no
    // noReveal mark.
    expect($selection.value).toEqual({ kind: 'topics', topics: ['root of A'] })
    page.editRootOf('A', 'edited', ['gone'])
    expect($selection.value).toBeNull()
  })

  test('a new one is last, shown, and one step to take back', async () => {
    const page = await openDocument('A', 'B')
    page.command('CreateSheet', { title: 'Plan' })
    await page.wait(10)
    expect(page.titles()).toEqual(['A', 'B', 'Plan'])
    const sheet = page.editor().getCurrentSheetStateValue().sheet
    expect(sheet.title).toBe('Plan')
    expect(sheet.rootTopic.children.map(({ title }) => title)).toEqual([
      'Main Topic 1',
      'Main Topic 2',
      'Main Topic 3',
      'Main Topic 4',
    ])
    // A single undo takes away the sheet with its four topics. The neighbour rule alone would show
    // B, as index 2 is clamped to 1; A comes from the view that was noted with the step.
    page.command('Undo')
    expect(page.titles()).toEqual(['A', 'B'])
    expect(page.shownSheet()).toBe('A')
  })

  // For a move, "at" wins over "before", and 2 is the place in the finished order: A ends up
  // behind B and C. Without any target the order stays.
  test.each([
    ['DuplicateSheet', {}, 'A A Copy B C'],
    ['MoveSheet', { at: 2, before: idOf('A') }, 'B C A'],
    ['MoveSheet', { before: idOf('C') }, 'B A C'],
    ['MoveSheet', { after: idOf('C') }, 'B C A'],
    ['MoveSheet', {}, 'A B C'],
    ['RenameSheet', { title: 'Z' }, 'Z B C'],
  ])('%s %j', async (command, payload, titles) => {
    const page = await openDocument('A', 'B', 'C')
    page.command(command, { id: idOf('A'), ...payload })
    expect(page.titles().join(' ')).toBe(titles)
  })

  test('an unknown one is refused before anything changes', async () => {
    const page = await openDocument('A', 'B')
    const error = vi.spyOn(console, 'error').mockImplementation(() => {})
    page.command('SwitchSheet', { id: 'unknown' })
    page.command('RenameSheet', { id: 'unknown', title: 'Z' })
    expect(error.mock.calls).toEqual([['Sheet unknown not found'], ['Sheet unknown not found']])
    error.mockRestore()
    // Long enough for a push, so an empty log shows that neither sheet positions nor a document
    // went out.
    await page.wait(100)
    expect(page.takeEventNames()).toEqual([])
    page.command('SwitchSheet', { id: idOf('B') })
    expect(page.shownSheet()).toBe('B')
  })

  test('where a sheet stood is told when it is left, the last one at the end', async () => {
    const page = await openDocument('A', 'B')
    const { $viewportMetrics } = page.editor().getCurrentSheetState()
    $viewportMetrics.next({ ...$viewportMetrics.value, zoomScale: 2, viewportLocation: { x: 10.6, y: 20.2 } })
    // Leaving a sheet removes its old entry and appends a new one. The list grows from A to A B,
    // and leaving A again turns it into B A.
    for (const title of ['B', 'A', 'B']) page.command('SwitchSheet', { id: idOf(title) })
    const left = page.payloadsOf('UpdateSheetStates').at(-1) ?? []
    // Compares just the end of the list, because the positions are kept by the page and may
    // include sheets from earlier.
    expect(left.map(({ id }) => id).slice(-2)).toEqual([idOf('B'), idOf('A')])
    // Positions are sent in whole numbers: 10.6 becomes 11 and 20.2 becomes 20.
    expect(left.at(-1)).toEqual({ id: idOf('A'), scale: 2, x: 11, y: 20 })
  })
})

describe('edits', () => {
  test('of one sheet keep what was done to the others', async () => {
    const page = await openDocument('A', 'B')
    page.command('RenameSheet', { id: idOf('B'), title: 'renamed' })
    // An edit hands over the whole document that its sheet belongs to. The rename of B survives
    // only because the state of A has received the renamed document first.
    page.editRootOf('A', 'edited')
    expect([page.titles(), page.rootTitleOf('A')]).toEqual([['A', 'renamed'], 'edited'])
  })

  test('are taken back with the selection and the sheet that they were made on', async () => {
    const page = await openDocument('A', 'B')
    page.editRootOf('A', 'one', ['root of A'])
    await page.wait(10)
    // Clears the selection along with the edit, so the one found after the undo can only come from
    // the recorded step.
    page.editRootOf('A', 'two', null)
    await page.wait(10)
    page.command('SwitchSheet', { id: idOf('B') })
    page.command('Undo')
    await page.wait(10)
    expect([page.rootTitleOf('A'), page.shownSheet()]).toEqual(['one', 'A'])
    expect(page.editor().getCurrentSheetStateValue().selection).toEqual({ kind: 'topics', topics: ['root of A'] })
  })

  test('of a slider are taken back with the view that it was moved in', async () => {
    const page = await openDocument('A', 'B')
    page.command('SwitchSheet', { id: idOf('B') })
    const { $selection } = page.editor().getCurrentSheetState()
    $selection.next({ kind: 'topics', topics: ['root of B'] })
    page.command('StartContiguousEditing', { type: 'slider' })
    // Both edits fall within one contiguous change and make one step, so the undo below leads back
    // to the title B and not to "one".
    for (const title of ['one', 'two']) page.editRootOf('B', title, ['root of B'])
    page.command('FinishContiguousEditing', { type: 'slider' })
    $selection.next(null)
    page.command('Undo')
    await page.wait(10)
    expect([page.rootTitleOf('B'), page.shownSheet()]).toEqual(['B', 'B'])
    expect($selection.value).toEqual({ kind: 'topics', topics: ['root of B'] })
  })

  test('are steps in a new document, whatever was being changed in the one before', async () => {
    const page = await openDocument('A')
    // An open slider change and a disabled undo stack both belong to the old document. If either
    // lasted, the two edits below would not be separate steps and the undo would not stop at
    // "one".
    page.command('StartContiguousEditing', { type: 'slider' })
    page.editor().disableUndoStack()
    await page.open('B')
    for (const title of ['one', 'two']) {
      page.editRootOf('B', title)
      await page.wait(10)
    }
    page.command('Undo')
    expect(page.rootTitleOf('B')).toBe('one')
  })

  test.each([
    ['root of A', 'root of A'],
    ['another topic', null],
  ])('a gesture on %s goes on after an undo only if the step was recorded in it', async (topicId, expected) => {
    const page = await openDocument('A')
    const { $editSession } = page.editor().getCurrentSheetState()
    const on = (id: string): EditSession => ({ kind: 'capture', source: 'chips-magic-plus', sourceTopicId: id })
    $editSession.next(on('root of A'))
    // A change of metadata makes a step without touching a sheet, while the gesture on the root of
    // A is under way.
    page.editor().$doc.next(page.editor().$doc.value.asMutable().metadataFor('key', 'value').commit())
    await page.wait(10)
    // Sets a new object even for the same topic, so the gesture cannot be recognised by identity.
    $editSession.next(on(topicId))
    page.command('Undo')
    expect($editSession.value).toEqual(expected && on(expected))
  })
})

describe('the document on its way to the host', () => {
  test('goes when it has come to rest, content first', async () => {
    const page = await openDocument('A')
    page.editRootOf('A', 'one')
    await page.wait(40)
    page.editRootOf('A', 'two')
    // Every edit starts the 50 ms anew. The second one comes at 40, so nothing has gone by 80, and
    // the push follows at 90.
    await page.wait(40)
    expect(page.takeEventNames()).toEqual([])
    await page.wait(10)
    expect(page.payloadsOf('UpdateContentJson')).toMatchObject([
      { sheets: [{ id: idOf('A'), title: 'A' }], rootTitle: 'two', topicCount: 1 },
    ])
    expect(page.takeEventNames()).toEqual(['UpdateContentJson', 'UpdateMetadataJson'])
  })

  test('goes at once when the host is about to save, whoever goes on editing', async () => {
    const page = await openDocument('A')
    page.editRootOf('A', 'mine')
    await page.wait(10)
    // Only 10 ms have passed since the edit, so the push comes from this command and not from the
    // timer.
    page.command('FinishEditingTitle')
    expect(page.payloadsOf('UpdateContentJson')).toMatchObject([{ rootTitle: 'mine' }])
  })

  test('is whole, however deep it is', async () => {
    const page = await openDocument('A')
    const depth = 20_000
    let topic = '{"id":"deepest","class":"topic"}'
    // Wraps the topic from the inside out, without recursion. With the deepest one this makes
    // 20,000 topics, nested far enough to exhaust the call stack of code that calls itself for
    // each level.
    for (let level = 1; level < depth; level++) {
      topic = `{"id":"${level}","class":"topic","children":{"attached":[${topic}]}}`
    }
    page.command('Init', { sheets: `[{"id":"s","class":"sheet","rootTopic":${topic}}]`, metadata: currentMetadata })
    await page.wait(100)
    const pushed = page.payloadsOf('UpdateContentJson').at(-1)
    expect(pushed?.topicCount).toBe(depth)
    expect(pushed?.content).toContain('"deepest"')
  })

  test('the last edit arrives whole before the next document, and nothing of the old one after that', async () => {
    const page = await openDocument('A')
    // With searching on, every change of a document also sends a search model, which would betray
    // an old editor that still listens.
    page.command('ToggleSearch', { isSearching: true })
    page.takeEventNames()
    page.editRootOf('A', 'last edit')
    // Switching sheets must leave the waiting push alone. Had it gone out here, emptying the log
    // would have lost it and the check below would fail.
    page.command('SwitchSheet', { id: idOf('A') })
    page.takeEventNames()
    const old = page.editor()
    await page.open('B')
    const pushed = page.payloadsOf('UpdateContentJson').map(({ rootTitle }) => rootTitle)
    expect(pushed).toEqual(['last edit'])
    expect(page.takeEventNames().slice(0, 2)).toEqual(['UpdateContentJson', 'UpdateMetadataJson'])
    // The old editor is gone, so this change must cause neither a push nor a search model.
    old.$doc.next(old.$doc.value.asMutable().metadataFor('key', 'value').commit())
    await page.wait(100)
    expect(page.payloadsOf('UpdateContentJson').map(({ rootTitle }) => rootTitle)).toEqual(['B'])
    expect(page.takeEventNames()).toEqual(['UpdateContentJson', 'UpdateMetadataJson'])
    // The flag belongs to the page and would otherwise stay on for later tests.
    page.command('ToggleSearch', { isSearching: false })
  })
})

test('a double tap on nothing fits the shown map, and no other one', async () => {
  const page = await openDocument('A', 'B')
  const tap = { kind: 'doubleTap', x: 0, y: 0, pointerType: 'touch', ...emptyModifierKeys() } as const
  const { sheetManager } = page.editor()
  // Creating the state of B does not show it, so a tap there must leave the visible map alone.
  sheetManager.getOrCreateState(idOf('B')).$editRequest.next(tap)
  const { $editRequest, $pointerTarget } = page.editor().getCurrentSheetState()
  $pointerTarget.next({ kind: 'topic', id: 'root of A' })
  $editRequest.next(tap)
  // Covers both taps so far: the one on the hidden sheet and the one on a topic.
  expect(page.takeEventNames()).toEqual([])
  $pointerTarget.next(null)
  $editRequest.next(tap)
  expect(page.takeEventNames()).toEqual(['the map is fitted'])
})

test('the host can search all texts, those of notes too, as long as it wants to', async () => {
  const page = await openDocument('A')
  page.command('ToggleSearch', { isSearching: true })
  const root = page.editor().getCurrentSheetStateValue().sheet.rootTopic
  const withNotes = root
    .asMutable()
    .attrs({ notes: { text: 'a note' } })
    .commit()
  page.editor().$doc.next(withNotes.ownerDocument)
  // A note is a node of its own under the id of its topic, told apart by isNote only.
  expect(page.payloadsOf('UpdateSearchModel').at(-1)).toEqual([
    {
      sheet: { id: idOf('A'), title: 'A' },
      nodes: [
        { id: 'root of A', title: 'A', isNote: false },
        { id: 'root of A', title: 'a note', isNote: true },
      ],
    },
  ])
  page.command('ToggleSearch', { isSearching: false })
  page.takeEventNames()
  page.editRootOf('A', 'edited')
  // Checked at once, before the edit has rested long enough to be pushed, so any event here would
  // be a search model.
  expect(page.takeEventNames()).toEqual([])
})

test('a picture of a sheet that was never shown waits for its images, but not for ever', async () => {
  // Holds just the two fields needed here; the cast stands in for all the rest of a figure.
  const figureWith = (pendingTasks: number) =>
    ({ pendingTasks, topicFigureByTopicId: new Map() }) as unknown as SheetFigure
  const page = await openDocument('A', 'B')
  const { $sheetFigure } = page.editor().getCurrentSheetState()
  const complete = page.editor().getFirstSheetFigureAsync()
  await page.wait(10)
  $sheetFigure.next(figureWith(2))
  // One second with two tasks pending must not be enough to give the picture out.
  await page.wait(1000)
  $sheetFigure.next(figureWith(0))
  expect(await complete).toEqual(figureWith(0))

  page.command('SwitchSheet', { id: idOf('B') })
  const incomplete = page.editor().getCurrentSheetFigureForExport()
  await page.wait(10)
  page.editor().getCurrentSheetState().$sheetFigure.next(figureWith(1))
  // After about five seconds the figure is answered as it is, with one task still pending. Without
  // such a limit the next line would wait for ever.
  await page.wait(5000)
  expect(await incomplete).toEqual(figureWith(1))
})

test('a picture of a sheet waits for all of its formulas, however long they take', async () => {
  const page = await openDocument('A')
  const figure = { pendingTasks: 0, topicFigureByTopicId: new Map() } as unknown as SheetFigure
  const picture = page.editor().getFirstSheetFigureAsync()
  // The waits add up to 12 seconds, far more than the five that sufficed for an incomplete picture
  // above. Formulas typeset in between keep the request waiting.
  for (let formula = 0; formula < 3; formula++) {
    await page.wait(4000)
    typesetInTurn(() => {})
  }
  page.editor().getCurrentSheetState().$sheetFigure.next(figure)
  expect(await picture).toBe(figure)
})

test('insets that lack a side are refused, and the map stays on the screen', async () => {
  // The host measures in device pixels. With a ratio of 2, its 600 at the bottom become 300 in the
  // page.
  vi.stubGlobal('window', { devicePixelRatio: 2 })
  const complain = vi.spyOn(console, 'error').mockReturnValue()
  const { command } = await openDocument('one')
  command('OnViewportInsetsChanged', { left: 0, top: 0, right: 0, bottom: 600 })
  // Three sides are missing, so this is refused as a whole and the insets from before stay.
  command('OnViewportInsetsChanged', { bottom: 0 })
  expect($viewportInsets.value).toEqual({ left: 0, top: 0, right: 0, bottom: 300 })
  expect(complain).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
  complain.mockRestore()
})

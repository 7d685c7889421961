/*
 * Drives a whole test page with host commands and compares the outcome as sketches, short strings
 * that describe a sheet. In a sketch * marks a selected topic, + a folded one, ~ a floating one,
 * {0-0} the children a summary spans, and a>b a relationship. `openSketch` loads such a sheet
 * through the Init command and returns helpers to type, tap and settle. Tests then look at the
 * sketch, the edit session, the undo history and the events the host received. Time is faked, so
 * work that is delayed happens when a test settles or advances the clock.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { sheet, topic } from '../../document/commands/testDocument.fixture'
import { serializeDocument } from '../../document/content/documentTexts'
import type { EditSession, PointerTarget } from '../../editing/context/editContext'
import type { PointerRequest } from '../../editing/context/editRequest'
import type { LockedObject } from '../../editing/context/lockedObjects'
import { contextOf, figureOf, sketchOf } from '../../editing/context/sketch.fixture'
import { NEW_FILE_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../themes/defaultThemes'
import { emptyModifierKeys } from '../../toolkit/vocabulary/modifierKeys'
import { computeDisabledActions } from '../actions/disabledActions'
import { contentOf, currentMetadata, startTestPage } from '../hostEntry.fixture'
import { $editable, $isMultiSelectMode, $isSoftInputWanted, $lockedObjects, $pendingTopicTask } from '../pageState'
import { $isShowingFormatPanel } from '../panels/formatPanel'

beforeEach(() => {
  vi.useFakeTimers()
  // Silenced, but still recorded: the test with topics that are gone checks that console.error was
  // not called.
  for (const level of ['log', 'info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})
// These subjects belong to the modules and not to a page, so a value left here would reach the
// next test.
afterEach(() => {
  $editable.next(true)
  $isShowingFormatPanel.next(false)
  $isMultiSelectMode.next(false)
  $lockedObjects.next([])
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** The page with the sketched sheet, and a second one, "other(folded+(far))". It lays out when it settles. */
async function openSketch(sketch: string) {
  const page = startTestPage()
  const context = contextOf(sketch)
  const other = sheet('second', topic('other', topic('folded', topic('far')).attrs({ branchState: 'folded' })))
  // The second sheet is committed before serializing, so that Init receives both sheets as
  // content, the way a host sends a document.
  const { content } = await serializeDocument(context.sheet.ownerDocument.asMutable().addSheets([other]).commit())
  page.command('Init', { sheets: content, metadata: currentMetadata })
  // Init returns before the document is loaded; advancing by zero lets the pending promises
  // finish, and the sheet state can be read afterwards.
  await vi.advanceTimersByTimeAsync(0)
  // Looked up at each call, because commands such as SwitchSheet change which sheet is the current
  // one.
  const state = () => page.editor().getCurrentSheetState()
  // The figure is built from the sheet as it is now, so a topic that a command has just added gets
  // into the figure with the next settle. The 300 ms let delayed work and events come through.
  async function settle(): Promise<void> {
    state().$sheetFigure.next(figureOf({ sheet: state().$sheet.value }))
    await vi.advanceTimersByTimeAsync(300)
  }
  state().$selection.next(context.selection)
  await settle()
  // Drops the events caused by opening, so a test sees what its own commands send.
  page.takeEventNames()
  return {
    ...page,
    state,
    settle,
    sketch: () => sketchOf(page.editor().getCurrentSheetStateValue()),
    // Typing changes the session alone; the document keeps the old title until something writes
    // the session into it. Throwing when no title is open keeps a test from passing with text that
    // went nowhere.
    type(text: string) {
      const session = state().$editSession.value
      if (session?.kind !== 'text-edit') throw new Error('No title is open')
      state().$editSession.next({ ...session, text, attributedText: [{ text }], edited: true })
    },
    // The target is set before the request, so that it is in place when the request is handled.
    // The fraction in y shows where rounding happens: a floating topic is placed at 20.4, while
    // the host is told 20.
    point(kind: PointerRequest['kind'], target: PointerTarget | null, x = 10) {
      state().$pointerTarget.next(target)
      state().$editRequest.next({ kind, x, y: 20.4, pointerType: 'touch', ...emptyModifierKeys() })
    },
  }
}

type Page = Awaited<ReturnType<typeof openSketch>>

// Each row gives the sheet before and after one command. Some show a rule: rich texts win over the
// title, so "ri" and "ch" make "rich" and "no" is ignored; a and c are not neighbours, so they get
// two summaries, {0-0} and {2-2}; selecting x unfolds the topic that hides it; folding a moves the
// selection from x to a.
test.each<[command: string, payload: unknown, before: string, after: string]>([
  ['AddSubTopic', undefined, 'root(a*)', 'root(a(Subtopic_1*))'],
  ['AddTopicAfter', { isOutline: true, isFloating: true }, 'root(a*)', 'root(a ~Main_Topic_2*)'],
  ['InsertFloatingTopic', undefined, 'root', 'root(~Floating_Topic*)'],
  ['DeleteTopicNodeOnly', { nextTopicId: 'b' }, 'root(a*(x) b)', 'root(x b*)'],
  ['MoveTopic', { dest: 'b' }, 'root(a* b)', 'root(b(a*))'],
  ['CreateTopicsNumberingWithTitle', { id: 'a', pattern: 'numeral-arabic', title: 'b' }, 'root(a*)', 'root(b*)'],
  ['ChangeTitle', { kind: 'topics', id: 'b', title: 'plain' }, 'root(a* b)', 'root(a* plain)'],
  [
    'ChangeTitle',
    { kind: 'topics', id: 'a', title: 'no', richTexts: [{ text: 'ri' }, { text: 'ch' }] },
    'root(a*)',
    'root(rich*)',
  ],
  ['SelectTopic', { id: 'x' }, 'root*(a+(x))', 'root(a(x*))'],
  ['Delete', undefined, 'root(a b* c*(x) [1-2]) a>x', 'root(a*)'],
  ['Duplicate', undefined, 'root(a* b*)', 'root(a a* b b*)'],
  ['AddSummary', undefined, 'root(a* b c*)', 'root(a b c {0-0}Summary* {2-2}Summary*)'],
  ['AddRelationship', undefined, 'root(a* b*)', 'root(a b) a>b*'],
  ['Fold', undefined, 'root(a*(x*))', 'root(a+*(x))'],
  ['AddAudioNote', { title: 'Talk', resourcePath: 'resources/talk.m4a' }, 'root(a+*(x))', 'root(a(x Talk*))'],
])('%s %j is one undo step, which brings the selection back', async (command, payload, before, after) => {
  const page = await openSketch(before)
  page.command(command, payload)
  await page.settle()
  expect(page.sketch()).toBe(after)
  page.command('Undo')
  expect(page.sketch()).toBe(before)
  // Without this check a command that left two steps behind could pass, if the last one happened
  // to restore the sketch.
  expect(page.editor().makeUndoHandler()).toBeNull()
})

// These commands set something to a given state, so a repetition finds that state already there
// and must not add an empty step to the history.
test.each<[command: string, payload: unknown]>([
  ['ChangeTitle', { kind: 'topics', id: 'a', richTexts: [{ text: 'red', textColor: '#FFFF0000' }] }],
  ['ChangeQuickStyle', { styleClass: 'importantTopic' }],
  ['ChangeQuickStyle', { styleClass: 'expiredTopic' }],
  ['ChangeImage', { value: 'zuq:resources/a.png' }],
  ['AddMarker', { markerId: 'priority-1' }],
  ['CreateTopicsNumberingWithTitle', { id: 'a', pattern: 'numeral-arabic', title: 'one' }],
  ['MoveTopic', { dest: 'b' }],
  ['MoveTopic', { toFloating: true }],
  ['AddTopicsTask', undefined],
  ['ChangeSkeleton', { id: NEW_FILE_DEFAULT_SKELETON_THEME_ID }],
  ['ChangeColorTheme', { id: NEW_FILE_DEFAULT_COLOR_THEME_ID }],
])('%s %j makes no second undo step when it is sent again', async (command, payload) => {
  const page = await openSketch('root(a*(x) b)')
  for (const _ of ['first', 'again']) {
    page.command(command, payload)
    // Settling in between lets the first run finish entirely, so the second one meets its result.
    await page.settle()
  }
  // Proves that the first run did change something; otherwise the check after the undo would hold
  // for a command that does nothing.
  expect(page.editor().makeUndoHandler()).not.toBeNull()
  page.command('Undo')
  expect(page.editor().makeUndoHandler()).toBeNull()
})

// Targets that don't exist, missing payload fields and values that are already set. Moving a to x
// would put a topic under its own child. "constructor" is inherited by plain objects, so it must
// not pass for a direction. InsertFloatingTopic adds a topic to the bare "root" of the first
// table, where nothing is selected, but none here, where a is.
test.each<[command: string, payload?: unknown]>([
  ['SelectTopic', { id: 'gone' }],
  ['ChangeSkeleton', { id: 'unknown' }],
  ['ChangeColorTheme', {}],
  ['ChangeTitle', { kind: 'topics', id: 'gone', title: 'x' }],
  ['ChangeTitle', { kind: 'topics', id: 'a' }],
  ['ChangeTitle', { kind: 'topics', id: 'a', title: 'a' }],
  ['MoveTopic', { dest: 'x' }],
  ['MoveTopic'],
  ['AddMarker', {}],
  ['RemoveMarker', { markerId: 'absent' }],
  ['AddAudioNote', { title: 'Talk' }],
  ['ChangeAttachment', {}],
  ['ChangeImage', { value: null }],
  ['ChangeQuickStyle', {}],
  ['CreateTopicsNumberingWithTitle', { id: 'a' }],
  ['ClearTopicsNumbering'],
  ['Navigate', { direction: 'constructor' }],
  ['InsertFloatingTopic'],
])('%s %j changes nothing, and the next command works', async (command, payload) => {
  const page = await openSketch('root(a*(x))')
  page.command(command, payload)
  await page.settle()
  expect([page.sketch(), page.editor().makeUndoHandler(), page.state().$editSession.value]).toEqual([
    'root(a*(x))',
    null,
    null,
  ])
  // Fold needs a working page and an intact selection, so it shows that the command before it left
  // neither broken.
  page.command('Fold')
  expect(page.sketch()).toBe('root(a+*(x))')
})

test('no command changes anything for a selection of topics that are gone, though the figure still shows them', async () => {
  const page = await openSketch('root(a*(x))')
  page.command('Delete')
  // Points the selection back at the deleted topic. There is no settle after Delete, so the figure
  // is still the one that contains a.
  page.state().$selection.next({ kind: 'topics', topics: ['a'] })
  const document = page.editor().$doc.value
  const commands =
    'AddSubTopic AddTopicAfter AddSummary AddBoundary Delete DeleteTopicNodeOnly Duplicate StartEditingTitle'
  for (const command of `${commands} ResetStyle UpdateStyle AddTopicsTask Fold`.split(' ')) page.command(command)
  // Compares identity, so even a commit that produced an equal document would fail.
  expect(page.editor().$doc.value).toBe(document)
  // The dispatcher catches what a handler throws and reports it with console.error; without this
  // line a command that crashed would look like one that did nothing.
  expect(console.error).not.toHaveBeenCalled()
})

describe('inserting', () => {
  test('keeps what was typed, and opens the new topic', async () => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    page.type('typed')
    // Starting to edit may have set this already, so it is reset to show that AddTopicAfter asks
    // for the soft input itself.
    $isSoftInputWanted.next(false)
    page.command('AddTopicAfter')
    expect(page.sketch()).toBe('root(typed Main_Topic_2*)')
    expect(page.state().$editSession.value).toMatchObject({ text: '', edited: false, revealsTextInput: true })
    expect($isSoftInputWanted.value).toBe(true)
  })

  test('from the outline leaves the editing to the host', async () => {
    const page = await openSketch('root(a*)')
    page.command('AddSubTopic', { isOutline: true })
    await page.settle()
    // The first child of the root is a, and its first child is the topic just added; the host has
    // to be given that id.
    const id = page.state().$sheet.value.rootTopic.children[0]?.children[0]?.id
    expect([page.payloadsOf('StartEditingOutlineTitle'), page.state().$editSession.value]).toEqual([[{ id }], null])
  })

  test("where it doesn't apply neither moves nor opens the selected topic", async () => {
    const page = await openSketch('root(a*)')
    // Without a figure the command adds nothing. The steps that would follow, floating the topic
    // and opening it in the outline, must then not fall on a, which is still selected.
    page.state().$sheetFigure.next(null)
    page.command('AddTopicAfter', { isOutline: true, isFloating: true })
    await page.settle()
    expect([page.sketch(), page.payloadsOf('StartEditingOutlineTitle')]).toEqual(['root(a*)', []])
  })
})

describe('a title that is being typed is kept', () => {
  test.each<[command: string, payload: object]>([
    ['SelectTopic', { id: 'far' }],
    ['SwitchSheet', { id: 'second' }],
    ['CreateSheet', { title: 'New' }],
    ['DuplicateSheet', { id: 'sheet' }],
  ])('at %s', async (command, payload) => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    page.type('typed')
    page.command(command, payload)
    // Queried in the whole document, because after these commands the current sheet may be another
    // one than that of a.
    expect(page.editor().$doc.value.query({ id: 'a' })?.asTopic()?.title).toBe('typed')
  })

  test('in the copies too, while it stays open', async () => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    page.type('typed')
    page.command('Duplicate')
    // The copy has the typed text, while the original still reads a: its session is open and not
    // yet written. The later text "typed on" then reaches the original alone, and the sketch
    // writes its space as an underscore.
    expect(page.sketch()).toBe('root(a typed*)')
    page.type('typed on')
    page.command('FinishEditingTitle')
    expect(page.sketch()).toBe('root(typed_on typed*)')
  })

  test.each<[command: string, after: string]>([
    ['Delete', 'root(typed*)'],
    ['SelectAll', 'root*(typed* b*)'],
    ['Navigate', 'root(typed* b)'],
  ])('and is over for %s in the same turn', async (command, after) => {
    const page = await openSketch('root(a* b)')
    page.command('StartEditingTitle')
    page.type('typed')
    // No settle follows, so the next command runs in the same turn and must already find the title
    // written and b selected. Navigating up from b, for example, ends at a, which by then reads
    // "typed".
    page.command('SelectTopic', { id: 'b' })
    page.command(command, { direction: 'up' })
    expect(page.sketch()).toBe(after)
  })

  test.each(['SetNetworkReadOnly', 'SetAiReadOnly'])('at once when %s comes, and stays open', async command => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    page.type('typed')
    // The text is written the moment the page turns read-only, yet the session survives, so typing
    // goes on after the lock is lifted and replaces "typed" with "typed on".
    page.command(command, { readOnly: true })
    expect(page.sketch()).toBe('root(typed*)')
    page.command(command, { readOnly: false })
    page.type('typed on')
    page.command('FinishEditingTitle')
    expect(page.sketch()).toBe('root(typed_on*)')
  })

  test('only until the assistant writes another one', async () => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    page.type('typed')
    page.command('SetAiReadOnly', { readOnly: true })
    // The path 0.0 leads to a here. The open session still holds "typed", and finishing it must
    // not write that over the newer title.
    page.command('StreamAiNode', { path: '0.0', title: 'better' })
    page.command('SetAiReadOnly', { readOnly: false })
    page.command('FinishEditingTitle')
    expect(page.sketch()).toBe('root(better*)')
  })

  test('with the sheet that is deleted, and closed when undo brings that back', async () => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    page.type('typed')
    page.command('DeleteSheet', { id: 'sheet' })
    // Undo restores the sheet with the typed title, but the session that was open on it must not
    // come back with it.
    await page.settle()
    page.command('Undo')
    await page.settle()
    expect([page.sketch(), page.state().$editSession.value]).toEqual(['root(typed*)', null])
  })

  // The last column is the sheet after one undo. Switching sheets makes no step, so that undo
  // already takes back the typing and leaves a; the other commands make a step of their own, which
  // goes first and leaves "typed".
  test.each<[command: string, payload: object, undone: string]>([
    ['SwitchSheet', { id: 'second' }, 'root(a*)'],
    ['CreateSheet', { title: 'New' }, 'root(typed*)'],
    ['DuplicateSheet', { id: 'sheet' }, 'root(typed*)'],
    ['AddSubTopic', {}, 'root(typed*)'],
  ])('as a step apart from %s, which redo shows where it was typed', async (command, payload, undone) => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    page.type('typed')
    page.command(command, payload)
    await page.settle()
    page.command('Undo')
    await page.settle()
    expect(page.sketch()).toBe(undone)
    page.command('Undo')
    page.command('Redo')
    await page.settle()
    // The sketch is that of the current sheet, so this also proves that redo has turned back to
    // the sheet where the title was typed.
    expect(page.sketch()).toBe('root(typed*)')
  })

  test('as a step apart from what the host changes continuously', async () => {
    const page = await openSketch('root(a* b)')
    page.command('StartEditingTitle')
    page.type('typed')
    // Between start and finish the changes of the host count as one step. The title is still open
    // at this point and is written by the first SelectTopic inside that span, yet it has to stay a
    // step of its own.
    page.command('StartContiguousEditing', { type: 'chart' })
    for (const id of ['b', 'a']) {
      page.command('SelectTopic', { id })
      page.command('Delete')
    }
    page.command('FinishContiguousEditing', { type: 'chart' })
    const undone = ['Undo', 'Undo'].map(command => {
      page.command(command)
      return page.sketch()
    })
    // The first undo brings both deleted topics back at once, with b selected as it was before the
    // first deletion; the second takes back the typing.
    expect(undone).toEqual(['root(typed b*)', 'root(a* b)'])
  })

  test('as no step where nothing was typed: a command that changes more than once is one', async () => {
    const page = await openSketch('root(a*)')
    page.command('StartEditingTitle')
    // The session is open but unedited, so closing it adds no step, and one undo takes back all
    // that the command did.
    page.command('AddTopicAfter', { isOutline: true, isFloating: true })
    expect(page.sketch()).toBe('root(a ~Main_Topic_2*)')
    page.command('Undo')
    expect(page.sketch()).toBe('root(a*)')
  })

  test.each<[ending: string, end: (page: Page) => void]>([
    ['its command', page => page.command('FinishEditingTitle')],
    ['a press on another topic', page => page.command('SelectTopic', { id: 'b' })],
    ['the start of a relationship', page => page.command('AddRelationship')],
  ])('as a step apart from what follows %s at once in a co-edited map', async (_ending, end) => {
    const page = await openSketch('root(a* b)')
    const sharedSteps: string[] = []
    // Records how the map looks at each flush. A flush that came after Delete would show a sheet
    // without the typed topic, or add a second entry.
    const flushLocalChanges = () => void sharedSteps.push(page.sketch())
    const [never, unused] = [() => false, () => {}]
    // The rest of the shared history does nothing; this test is about the moment of the flush.
    const rest = { canUndo: never, canRedo: never, undo: unused, redo: unused, flush: unused, flushWithoutStep: unused }
    page.editor().shareHistory({ ...rest, flushLocalChanges })
    page.command('StartEditingTitle')
    page.type('typed')
    end(page)
    page.command('Delete')
    // The endings leave different topics selected, so the asterisk is removed before comparing.
    // Exactly one entry means that the typing was closed off as a step before Delete ran.
    expect(sharedSteps.map(step => step.replace('*', ''))).toEqual(['root(typed b)'])
  })

  test('by undo, which takes back just that, and by redo', async () => {
    const page = await openSketch('root(a*)')
    const run = (command: string) => {
      page.command(command)
      return [page.sketch(), page.state().$editSession.value]
    }
    const typeAnew = (text: string) => {
      page.command('StartEditingTitle')
      page.type(text)
    }
    typeAnew('typed')
    await page.settle()
    // Nothing has been written to the document yet, but typed text is already something to undo,
    // so the host must not show Undo as disabled.
    expect(page.payloadsOf('UpdateDisabledActions').at(-1)).not.toContain('Undo')
    expect(run('Undo')).toEqual(['root(a*)', null])
    expect(run('Redo')).toEqual(['root(typed*)', null])
    run('Undo')
    typeAnew('other')
    // The new typing replaces the step that had been undone, so redo writes "other" and finds
    // nothing to bring back.
    expect(run('Redo')).toEqual(['root(other*)', null])
  })
})

// The held object is not the topic being edited but something that would vanish with it: the
// summary {0-0} covers a alone, and the relationship a>b loses an end. Each edit runs twice, first
// with the lock and then without, so that the lock is shown to be what stopped it.
test.each<[edit: string, run: (page: Page) => void, before: string, held: LockedObject, after: string]>([
  ['deleted', page => page.command('Delete'), 'root(a* b {0-0}s)', { kind: 'topic', id: 's' }, 'root(b*)'],
  ['cut', page => page.command('Cut'), 'root(a* b) a>b', { kind: 'relationship', id: 'a>b' }, 'root(b*)'],
  [
    'replaced by its children',
    page => page.command('DeleteTopicNodeOnly'),
    'root(a*(x) b) a>b',
    { kind: 'relationship', id: 'a>b' },
    'root(x* b)',
  ],
  [
    'moved away, and the drag is over,',
    page => {
      const point = { x: 0, y: 0 }
      const dragged = { sourceTopics: ['a'], primaryTopicId: 'a' }
      const drag = { kind: 'drag-drop', source: 'topic', startPoint: point, currentPoint: point, ...dragged } as const
      // A drag session is open when the move is refused, and it has to end all the same, or the
      // page would stay in the drag.
      page.state().$editSession.next(drag)
      page.command('MoveTopic', { toFloating: true })
    },
    'root(a* b c {0-0}s)',
    { kind: 'topic', id: 's' },
    'root(b c ~a*)',
  ],
  [
    'deleted with its sheet',
    page => page.command('DeleteSheet', { id: 'sheet' }),
    'root(a* b)',
    { kind: 'topic', id: 'b' },
    'other(folded+(far))',
  ],
])('a topic is not %s while a colleague works on what would go with it', async (_, run, before, held, after) => {
  const page = await openSketch(before)
  $lockedObjects.next([held])
  run(page)
  await page.settle()
  expect([page.sketch(), page.state().$editSession.value]).toEqual([before, null])
  // A refused cut must not fill the clipboard either.
  expect(page.takeEventNames()).not.toContain('UpdateClipboard')
  $lockedObjects.next([])
  run(page)
  await page.settle()
  expect(page.sketch()).toBe(after)
})

test('undo takes back a paste that has not arrived yet, and leaves the step before it', async () => {
  const page = await openSketch('root(a* b)')
  page.command('Delete')
  await page.settle()
  page.command('SelectTopic', { id: 'b' })
  page.command('SyncClipboard', { plainText: 'pasted' })
  page.command('Paste')
  // Sent in the same turn as Paste, before the pasted topic exists. The undo has to cancel that
  // paste; if it took the last finished step instead, the deleted a would return and the paste
  // would still come in.
  page.command('Undo')
  await page.settle()
  expect(page.sketch()).toBe('root(b*)')
  page.command('Paste')
  await page.settle()
  expect(page.sketch()).toBe('root(b(pasted*))')
  // Once the paste has arrived it is an ordinary step: one undo removes it, and the next one
  // reaches the deletion.
  page.command('Undo')
  expect(page.sketch()).toBe('root(b*)')
  page.command('Undo')
  expect(page.sketch()).toBe('root(a* b)')
})

test('undo takes back what came after a paste that has not arrived yet, and that arrives', async () => {
  const page = await openSketch('root(a*)')
  page.command('SyncClipboard', { plainText: 'pasted' })
  page.command('Paste')
  // Unlike the paste, this is done at once, so it is the latest change when Undo comes. The undo
  // restores the second sheet and leaves the pending paste alone.
  page.command('DeleteSheet', { id: 'second' })
  page.command('Undo')
  await page.settle()
  expect(page.editor().$doc.value.sheets.map(({ id }) => id)).toEqual(['sheet', 'second'])
  expect(page.sketch()).toBe('root(a(pasted*))')
})

test('selecting a topic of another sheet turns to that sheet, and the host hears of each selection again', async () => {
  const page = await openSketch('root(a* b*)')
  // Kept, because `page.state()` will mean the second sheet after the selection. The first sheet
  // must hold on to its own selection of a and b, which is reported again on return.
  const first = page.state()
  page.command('ToggleFormatPanel', { isShowing: true })
  page.command('SelectTopic', { id: 'far' })
  // "folded" has lost its +, since its child far could not be shown as selected otherwise.
  expect([page.state().id, page.sketch()]).toEqual(['second', 'other(folded(far*))'])
  expect([first.$sheet.value.id, first.$selection.value]).toEqual(['sheet', { kind: 'topics', topics: ['a', 'b'] }])
  expect(page.payloadsOf('UpdateSelectedTopics').at(-1)).toEqual({ ids: ['far'], titles: ['far'] })
  expect(page.payloadsOf('UpdateSelectionCount').at(-1)).toEqual({ kind: 'topics', count: 1 })

  page.command('SwitchSheet', { id: 'sheet' })
  expect(page.payloadsOf('UpdateSelectedTopics').at(-1)).toEqual({ ids: ['a', 'b'], titles: ['a', 'b'] })
  expect(page.payloadsOf('UpdateSelectionCount').at(-1)).toEqual({ kind: 'topics', count: 2 })
  expect(page.payloadsOf('UpdatePitchStates').at(-1)).toEqual({ topicId: 'a' })
})

test('the host learns of relationship creation, and a new one outlasts the end of the one before', async () => {
  const page = await openSketch('root(a*)')
  // With one topic selected the command waits for a target; with two, as in the first table, it
  // connects them directly.
  const creation: EditSession = { kind: 'relationship-creation', sourceId: 'a', currentPoint: null }
  page.command('AddRelationship')
  expect(page.state().$editSession.value).toEqual(creation)
  page.command('CancelRelationshipCreation')
  // A new creation starts 100 ms after the cancellation. The host gets a single event in the end,
  // so such a short gap is not reported as an end followed by another start.
  await vi.advanceTimersByTimeAsync(100)
  page.command('AddRelationship')
  await page.settle()
  expect(page.payloadsOf('UpdateRelationshipCreation')).toEqual([{ isCreating: true }])
})

test('the list of disabled actions follows the selection, the history and the mode', async () => {
  const page = await openSketch('root(a(x))')
  // Reads the latest list that was sent and returns the disabled ones among the given names, in
  // the order they were asked for.
  const disabledAmong = (...names: string[]) =>
    names.filter(name => page.payloadsOf('UpdateDisabledActions').at(-1)?.includes(name))
  page.command('SelectTopic', { id: 'a' })
  await page.settle()
  expect(disabledAmong('Delete', 'Fold', 'Unfold', 'Undo', 'ShowTopicsTodoContextMenu')).toEqual([
    'Unfold',
    'Undo',
    'ShowTopicsTodoContextMenu',
  ])
  page.command('AddTopicsTask')
  await page.settle()
  expect(disabledAmong('AddTopicsTask', 'Undo', 'ShowTopicsTodoContextMenu')).toEqual(['AddTopicsTask'])
  $editable.next(false)
  const whileReading = computeDisabledActions(page.editor().getCurrentSheetStateValue())
  const inOrder = ['AddSubTopic', 'Copy', 'ToggleFold', 'Fold', 'Undo', 'ResetTopicWidth', 'AddTopicsTask', 'ShowLabel']
  // Filtering keeps the order of the computed list, so this checks the order of the names as well
  // as their presence.
  expect(whileReading.filter(name => inOrder.includes(name))).toEqual(inOrder)
})

test('a host hears of its own map alone', async () => {
  const copied = ['UpdatePortableStyle', 'SetEditorMode', 'UpdateClipboard']
  const first = await openSketch('root*')
  // Reassigned below; the helper reads the variable when it is called and so drains the events of
  // whichever page is second by then.
  let second = startTestPage()
  const heardAfterCopyingIn = async ({ command }: typeof second) => {
    for (const name of ['Copy', 'CopyStyle']) command(name)
    command('SetNetworkReadOnly', { readOnly: false })
    // UpdateClipboard comes last in the expected list although Copy is sent first, so the events
    // are collected after a wait.
    await vi.advanceTimersByTimeAsync(100)
    return [first.takeEventNames(), second.takeEventNames()]
  }
  expect(await heardAfterCopyingIn(first)).toEqual([copied, []])
  second = await openSketch('root*')
  expect(await heardAfterCopyingIn(second)).toEqual([[], copied])
})

describe('taps', () => {
  const onA = { kind: 'topic', id: 'a' } as const
  const small = { x: 5, y: 100, width: 50, height: 20 }

  async function openWithView(rect = small) {
    const page = await openSketch('root(a)')
    const { $viewportMetrics } = page.state()
    $viewportMetrics.next({ ...$viewportMetrics.value, viewportSize: { width: 400, height: 400 } })
    // The view of a is registered by hand, giving taps a rectangle to report.
    page.shownViews.set('topic-node:a', rect)
    return page
  }

  // The second rectangle runs from 59 to 341 in a viewport 400 high, which leaves 59 above and
  // below. The menu then opens at the tapped point, x 10 and y 20.4 rounded to 20, with no size.
  // The repeated tap has no reach before it and opens nothing more.
  test.each([
    [small, small],
    [
      { ...small, y: 59, height: 282 },
      { x: 10, y: 20, width: 0, height: 0 },
    ],
  ])('on a topic at %o open a menu at %o, once', async (shown, rect) => {
    const page = await openWithView(shown)
    page.point('singleTap', onA)
    page.point('singleTap', onA)
    expect(page.payloadsOf('OnTapView')).toEqual([{ rect }])
    expect(page.payloadsOf('UpdateDisabledActions')).toHaveLength(1)
  })

  test('at the very same place open a menu again', async () => {
    const page = await openWithView()
    // A reach marks the start of a new touch, so the second tap counts although its place and
    // target are the same.
    for (const kind of ['reach', 'singleTap', 'reach', 'singleTap'] as const) page.point(kind, onA)
    expect(page.payloadsOf('OnTapView')).toHaveLength(2)
  })

  test('on nothing say at once where floating topics go, and are told when no second one follows', async () => {
    const page = await openWithView()
    // A tap is known at once, whereas singleTap comes when no second tap has followed. The place
    // for a floating topic must be there after the first of them, since the command doesn't wait.
    for (const kind of ['reach', 'tap'] as const) page.point(kind, null)
    page.command('InsertFloatingTopic')
    expect(page.state().$sheet.value.rootTopic.detachedChildren[0]?.position).toEqual({ x: 10, y: 20.4 })
    expect(page.payloadsOf('OnTapBlankArea')).toEqual([])
    page.point('singleTap', null)
    expect(page.payloadsOf('OnTapBlankArea')).toEqual([{ x: 10, y: 20 }])
  })

  test('on something that then changes, such as a fold button, are none on the blank map', async () => {
    const page = await openWithView()
    // By the time the single tap is handled the button may be gone and the target is null. What
    // was reached at the start decides, so this is no tap on the blank map.
    page.point('reach', { kind: 'fold-button', topicId: 'a' })
    page.point('singleTap', null)
    expect(page.payloadsOf('OnTapBlankArea')).toEqual([])
  })

  test('open a menu again after a to-do was ticked', async () => {
    const page = await openWithView()
    $pendingTopicTask.next({ topicId: 'a', checked: true })
    // This tap ticks the to-do and opens no menu; the single payload expected below belongs to the
    // tap on the topic.
    page.point('singleTap', { kind: 'task-button', topicId: 'a', presentation: 'todo-checkbox' })
    page.point('reach', onA)
    page.point('singleTap', onA)
    expect(page.payloadsOf('OnTapView')).toEqual([{ rect: small }])
  })

  test('open none on what a collaborator holds, or while they add to the selection', async () => {
    const page = await openWithView()
    $lockedObjects.next([onA])
    page.point('singleTap', onA)
    $lockedObjects.next([])
    $isMultiSelectMode.next(true)
    page.point('singleTap', onA)
    // One list covers both taps: the one on the held topic has sent nothing, and the one in
    // multi-select mode has sent its own event in place of a menu.
    expect(page.takeEventNames()).toEqual(['OnTapInMultiSelectionMode'])
  })
})

describe('the themes of a new document', () => {
  // `isCreatingDefault` is what makes Init fix the themes once the document is shown.
  const creating = {
    sheets: contentOf('New'),
    metadata: currentMetadata,
    isCreatingDefault: true,
    themes: { skeleton: '', color: '' },
  }

  test('come with its first layout, and leave nothing to undo', async () => {
    const page = await openSketch('root')
    page.command('Init', creating)
    await vi.advanceTimersByTimeAsync(0)
    // The themes are put in when the first figure arrives. They belong to the creation of the
    // document, so the history must still be empty afterwards.
    await page.settle()
    expect(page.payloadsOf('UpdateSkeleton').at(-1)).toEqual({ skeleton: NEW_FILE_DEFAULT_SKELETON_THEME_ID })
    expect(page.payloadsOf('UpdateColorTheme').at(-1)).toEqual({ colorTheme: NEW_FILE_DEFAULT_COLOR_THEME_ID })
    expect(page.editor().makeUndoHandler()).toBeNull()
  })

  test.each([
    ['is replaced before its first layout', creating],
    ['cannot be read', { ...creating, sheets: 'nonsense' }],
  ])('never reach the next one when it %s', async (_, payload) => {
    const page = await openSketch('root')
    page.command('Init', payload)
    // Sent before any time passes, so the first document is never laid out. Its pending theme
    // change must be dropped with it, or "Old" would get themes that it doesn't have.
    page.command('Init', { sheets: contentOf('Old'), metadata: currentMetadata })
    await vi.advanceTimersByTimeAsync(0)
    await page.settle()
    expect(page.state().$sheet.value).toMatchObject({ title: 'Old', skeletonThemeId: null, colorThemeId: null })
  })
})

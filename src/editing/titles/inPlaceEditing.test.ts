/*
 * Runs the steps that start, change, finish and interrupt a title edit on contexts built from
 * short sketches, in which an asterisk marks what is selected. Each case feeds the context that
 * one step returns into the next, and then reads the sheet, the selection and the session. A
 * committed session stays in the context, so a case that opens a second title has to clear it
 * first.
 */
import { expect, test } from 'vitest'
import { makeTestLayout } from '../../layout/sheet/layoutOnce.fixture'
import { makeDefaultLayoutExtensions } from '../../plugins/defaultLayoutExtensions'
import { identifierOfMatrixSecondaryHead } from '../../structures/matrix/matrixMetadata'
import { MatrixStructureClass } from '../../toolkit/vocabulary/structureClasses'
import type { EditContext } from '../context/editContext'
import { topicOf } from '../context/sheetChanges'
import { contextOf, run } from '../context/sketch.fixture'
import type { TextEditSession } from '../context/textEditSession'
import { shownMatrixOf, topicsUnderHead } from '../matrix/shownMatrix'
import { changeElements, styledElementOf, styledSelectionOf } from '../styles/styledElements'
import {
  makeExecutorForFinishingInPlaceEditing as finish,
  makeExecutorForInterruptingEditSession as interrupt,
  makeExecutorForStartingInPlaceEditingOfSelection as start,
} from './inPlaceEditing'
import { topicTitleEditTarget } from './richTitleTargets'
import { makeExecutorForChangingEditedTitleText } from './titleSteps'

/**
 * Opens the selected title through the start step, then puts the text into the session directly
 * instead of going through a change step. Runs are replaced only where the session has them, so
 * matrix heads stay plain text. `edited` has to be set, because titles with runs are written only
 * when it is true.
 */
function typed(context: EditContext, text: string): EditContext {
  const opened = run(start, context)!
  const session = opened.editSession as TextEditSession
  return {
    ...opened,
    editSession: { ...session, text, attributedText: session.attributedText && [{ text }], edited: true },
  }
}

test.each(['root(a*)', 'root(a [0-0]*)', 'root(a b) a>b*', 'root(~f) <zone:f>*'])(
  'the title selected in %s opens without the runs of an older one, and is written only once it is edited',
  sketch => {
    const plain = contextOf(sketch)
    const { kind, ids } = styledSelectionOf(plain.selection)!
    // The runs spell "old" while the title says "new", so opening has to discard them and make a
    // single run out of the title.
    const stale = { title: 'new', attributedTitle: [{ text: 'old', fontWeight: '700' }] }
    const context = { ...plain, sheet: changeElements(plain.sheet, kind, ids, () => stale) }

    const opened = run(start, context)!
    expect(opened.editSession).toMatchObject({ text: 'new', attributedText: [{ text: 'new' }] })
    // Nothing was edited, so the sheet keeps its revision and only the session goes; the selection
    // made on opening remains.
    expect(run(finish, opened)).toEqual({ ...opened, editSession: null })

    const written = run(finish, typed(context, 'typed'))!
    // Several objects may be selected, but only the first one is opened and written.
    expect(styledElementOf(written.sheet, kind, ids[0]!)?.title).toBe('typed')
    expect(written.editSession).toMatchObject({ committed: true })
  },
)

test('a placeholder opens empty, and only the first title of the central topic names the sheet', () => {
  // The flag makes the title a placeholder, so the session starts with an empty text whatever
  // title is stored.
  const context = contextOf('root*', { root: { titleUnedited: true } })
  expect(run(start, context)?.editSession).toMatchObject({ text: '' })
  // The session is cleared by hand: after a commit that changed the sheet it stays, and no title
  // opens while there is a session.
  const named = { ...run(finish, typed(context, 'Plan'))!, editSession: null }
  const { sheet } = run(finish, typed(named, 'Another'))!
  // The first commit resets `titleUnedited`, so the second renames the topic and leaves the
  // sheet's title at "Plan".
  expect([sheet.title, sheet.rootTopic.title, sheet.rootTopic.titleUnedited]).toEqual(['Plan', 'Another', null])
})

test('of the style that is typed in, only what differs from the title is written', () => {
  const opened = run(start, contextOf('root(a*)', { a: { fontSize: '20pt' } }))!
  const change = makeExecutorForChangingEditedTitleText(topicTitleEditTarget)
  // The title is already drawn at 20pt, so that size is dropped from the typing style and only the
  // italic is left to write.
  const changed = run(change, opened, {
    text: 'b',
    attributedText: [{ text: 'b' }],
    defaultAttributes: { fontSize: '20pt', fontStyle: 'italic' },
  })!
  expect((changed.editSession as TextEditSession).defaultAttributes).toEqual({ fontStyle: 'italic' })
  expect(topicOf(run(finish, changed)!.sheet, 'a')).toMatchObject({ title: 'b', fontStyle: 'italic' })
})

test('a held title, and one during another session, does not open', () => {
  expect(run(start, 'root*', { lockedObjects: [{ kind: 'topic', id: 'root' }] })).toBeNull()
  // `typed` leaves its session open, which alone is enough for the start step to refuse.
  expect(run(start, typed(contextOf('root*'), 'a'))).toBeNull()
})

test('interrupting keeps what was typed, and drops any other session', () => {
  expect(run(interrupt, typed(contextOf('root*'), 'kept'))?.sheet.rootTopic.title).toBe('kept')
  const context = contextOf('root*')
  // No commit step accepts a session of this kind, so interrupting falls back to clearing both the
  // session and the pointer target.
  const editSession = { kind: 'relationship-creation', sourceId: 'root', currentPoint: null } as const
  expect(run(interrupt, { ...context, editSession, pointerTarget: { kind: 'topic', id: 'root' } })).toEqual(context)
  expect(run(interrupt, context)).toBeNull()
})

test('a committed title is not written again over a later one', () => {
  const committed = run(finish, typed(contextOf('root*'), 'typed'))!
  // Changes the title behind the session that is already marked as committed, as another edit
  // would.
  const { ownerSheet: sheet } = committed.sheet.rootTopic.asMutable().attrs({ title: 'later' }).commit()
  // The committed mark keeps the session's text "typed" from being written again; the session just
  // ends.
  const after = run(interrupt, { ...committed, sheet })!
  expect([after.sheet.rootTopic.title, after.editSession]).toEqual(['later', null])
})

test('the name of a legend item is written when its session is interrupted', () => {
  // Built by hand, since legend items can't be selected and the start step works from the
  // selection.
  const editSession = { kind: 'text-edit', source: 'legend-item', markerId: 'flag', text: 'Due' } as const
  expect(run(interrupt, { ...contextOf('root'), editSession })?.sheet.legendMarkerNameFor('flag')).toBe('Due')
})

test.each([
  ['en-US', '10，x, 2', ['2', '10', 'x']],
  ['sv-SE', 'ä, z', ['z', 'ä']],
  ['de-DE', 'z, ä', ['ä', 'z']],
])('in %s a matrix column that is renamed to "%s" keeps its topics', (language, text, labels) => {
  // The topics a and b sit under one row, and their different labels give the matrix two columns.
  const context: EditContext = {
    ...contextOf('root(row(a b))', {
      root: { structureClass: MatrixStructureClass.RowBased },
      a: { labels: ['old'] },
      b: { labels: ['other'] },
    }),
    selection: {
      kind: 'matrix-heads',
      matrixTopicId: 'root',
      secondaryHeads: [identifierOfMatrixSecondaryHead('root', ['old'])],
    },
  }
  // The commit and the layout below get the same language. With different ones the labels could be
  // sorted differently, and the head would not be found.
  const { sheet, selection } = run(finish, typed(context, text), { language })!
  // Built from the sorted labels: "10，x, 2" is split at both kinds of comma and becomes 2, 10, x,
  // with the numbers in numeric order.
  const head = identifierOfMatrixSecondaryHead('root', labels)
  expect(selection).toMatchObject({ secondaryHeads: [head] })
  const matrix = shownMatrixOf(
    sheet,
    makeTestLayout([makeDefaultLayoutExtensions()]).layOut({ sheet, language }),
    'root',
  )!
  // Still two columns: the renamed one has replaced the old one and was not added beside it.
  expect(matrix.secondaryHeads).toHaveLength(2)
  expect(topicsUnderHead(matrix, head)).toEqual(['a'])
})

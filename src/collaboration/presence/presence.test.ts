/*
 * Checks what colleagues' states become on the screen, and what the person's own doings become for
 * the others. The drawing tests send raw states through `collaboratorsOf` before composing, so its
 * sorting and its defaults are tested along with the views. They share one sketched sheet and a
 * measure of fixed letter width, which makes the expected numbers easy to work out. The last two
 * tests cover the choice of a color and the action that is announced over time.
 */
import { expect, test, vi } from 'vitest'
import type { EditSession, Selection } from '../../editing/context/editContext'
import type { EditRequest } from '../../editing/context/editRequest'
import { contextOf, figureOf } from '../../editing/context/sketch.fixture'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { absoluteBoundsOfBoundary, absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { publisher, pusher } from '../../toolkit/streams/streams'
import type { TextView } from '../../toolkit/view/viewRecord'
import {
  makeSupportingViewComposerForCollaborativeBoundary,
  makeSupportingViewComposerForCollaborativeLegend,
  makeSupportingViewComposerForCollaborativeRelationship,
  makeSupportingViewComposerForCollaborativeTopic,
} from './collaboratorOutlines'
import { awarenessUserOf, collaboratorsOf } from './collaborators'
import { makeSupportingViewComposerForCollaboratorInformation } from './nameTags'
import { activityOn } from './presenceSync'

const sheetFigure = figureOf(contextOf('r(a b [0-1]) a>b'))
const measureText = ({ content }: TextView) => ({ width: 10 * (content[0]?.text.length ?? 0), height: 16 })

/**
 * A person's place in the list becomes his client id and the last digit of his color, so the blue
 * channel tells who was drawn: 0 for the first, 1 for the second. Ids with ">" stand for
 * relationships, the others for topics.
 */
function inputWith(...people: readonly (readonly [name: string, action: string, ids: readonly string[]])[]) {
  const states = people.map(([name, action, ids], clientId) => ({
    clientId,
    user: { name, color: `#00000${clientId}` },
    editor: { action, topics: ids.map(id => ({ type: id.includes('>') ? 'relationship' : 'topic', id })) },
  }))
  // The name tags use nothing of the instruments but `measureText`.
  const layoutInstruments = { measureText } as LayoutInstruments
  const nothing = { selection: null, pointerTarget: null, editSession: null }
  return { ...nothing, sheetFigure, layoutInstruments, collaborativeStatus: collaboratorsOf(states) }
}

test('of two at one topic the one who edits is shown; who selects several has no name tag', () => {
  // "elsewhere" is not on the sheet and must yield no view.
  const input = inputWith(['Ann', 'select', ['a', 'b', 'elsewhere']], ['Bob', 'edit', ['a']])
  // Bob comes second in the input, but editing sorts him first, so topic a has his blue of 1 and
  // the veil. Ann is left with b, without a veil.
  expect(makeSupportingViewComposerForCollaborativeTopic()(input).views).toMatchObject([
    { id: 'topic-collaborative-decorator:a', strokeColor: { b: 1 }, fillColor: { a: 0.65 } },
    { id: 'topic-collaborative-decorator:b', strokeColor: { b: 0 }, fillColor: null },
  ])
  const tags = makeSupportingViewComposerForCollaboratorInformation()(input).views
  // Three letters make 30; padding and dots add 46.
  expect(tags).toMatchObject([{ id: 'collaborator-information-view:a', width: 30 + 46 }])
})

test('a name tag keeps its size on the screen, and cuts a long name', () => {
  const { x, y, width } = absoluteBoundsOfTopicNode(sheetFigure.topicFigureByTopicId.get('a')!)
  const input = { ...inputWith(['A'.repeat(50), 'edit', ['a']]), zoomScale: 2 }
  // At zoom 2 all sizes of the tag count half on the sheet: 200 becomes 100, the height of 26
  // becomes 13, and the margin is 8 + 3.5. The name would be 500 wide and is cut to 200 - 46 =
  // 154. The dots begin at 200 - 8 - 22 = 170 and follow at steps of 9.
  expect(makeSupportingViewComposerForCollaboratorInformation()(input).views).toMatchObject([
    {
      x: x + width - 100,
      y: y - 13 - 11.5,
      width: 200,
      subviews: [{}, { width: 154 }, { x: 170 }, { x: 179 }, { x: 188 }],
    },
  ])
})

test('a name of several lines is shown in one', () => {
  const { views } = makeSupportingViewComposerForCollaboratorInformation()(
    inputWith(['Ann\n\nof Avonlea', 'edit', ['a']]),
  )
  // The name is one subview among the background and the dots, hence the loose match.
  const name = expect.objectContaining({ content: [{ text: 'Ann of Avonlea' }] })
  expect(views).toMatchObject([{ subviews: expect.arrayContaining([name]) }])
})

// Selecting gives the line alone; holding adds the veil over the title.
test.each([
  ['select', 1],
  ['preedit', 2],
])('a relationship with the action %s has %i views', (action, count) => {
  const compose = makeSupportingViewComposerForCollaborativeRelationship()
  expect(compose(inputWith(['Ann', action, ['a>b']])).views).toHaveLength(count)
})

test('a boundary and the legend of the shown sheet get an outline, 7 wider on each side', () => {
  const legendFigure = { legendView: { x: 10, y: 20, width: 100, height: 50 } } as SheetFigure['legendFigure']
  function inputAt(target: object) {
    // An empty user is enough to count as a colleague, and a missing action is read as "select".
    const collaborativeStatus = collaboratorsOf([{ clientId: 1, user: {}, editor: { topics: [target] } }])
    return { ...inputWith(), sheetFigure: { ...sheetFigure, legendFigure }, collaborativeStatus }
  }
  // The 7 equal the padding of 4 plus the line width of 3, at zoom 1.
  const { x, width } = absoluteBoundsOfBoundary(sheetFigure.boundaryFigureByBoundaryId.get('r[0-1]')!)
  const boundary = makeSupportingViewComposerForCollaborativeBoundary()(inputAt({ type: 'boundary', id: 'r[0-1]' }))
  expect(boundary.views).toMatchObject([{ x: expect.closeTo(x - 7), width: expect.closeTo(width + 14) }])
  const legendOn = (sheetId: string) =>
    makeSupportingViewComposerForCollaborativeLegend()(inputAt({ type: 'legend', sheetId })).views
  // 10 - 7 = 3 and 50 + 14 = 64. The key is the type, as a legend has no id.
  expect(legendOn('sheet')).toMatchObject([{ id: 'topic-collaborative-decorator:legend', x: 3, height: 64 }])
  expect(legendOn('another')).toEqual([])
})

test('a newcomer gets a free color while there is one', () => {
  const states: { clientId: number; user: { color: string } }[] = []
  // `states` grows as the loop runs, so each newcomer sees the colors of those before him. With a
  // `random` of 0 he takes the first free one.
  for (let clientId = 0; clientId < 7; clientId++)
    states.push({ clientId, user: awarenessUserOf({}, clientId, states, () => 0) })
  expect(new Set(states.map(({ user }) => user.color)).size).toBe(6)
  // The seventh finds all six colors taken, and chooses from the whole palette again.
  expect(states[6]?.user).toMatchObject({ name: 'Anonymous', color: '#CA483C' })
})

test('the action follows what the person does, from his first request on', () => {
  // Must come before the subscription, or the typing tick would run on the real clock.
  vi.useFakeTimers()
  const $editSession = publisher<EditSession | null>(null)
  const $editRequest = pusher<EditRequest>()
  const $hasLock = publisher(false)
  const $selection = publisher<Selection | null>({ kind: 'topics', topics: ['a'] })
  let action = 'nothing'
  activityOn({ $editSession, $editRequest, $selection }, $hasLock).subscribe(activity => {
    action = activity.action
  })
  const type = (text: string) => $editSession.next({ kind: 'text-edit', source: 'topic-title', topicId: 'a', text })
  const request = (kind: string) => $editRequest.next({ kind } as EditRequest)
  // Each step starts from the state the one before it left, so their order matters. The first tick
  // has to pass before the typing: texts are compared from tick or change to the next, and the
  // first value has nothing to be compared with. Closing the session counts as a change of text
  // too, which is why "edit" comes once more before "select".
  const steps = [
    [() => vi.advanceTimersByTime(1500), 'nothing'],
    [() => request('tap'), 'select'],
    [() => type('typed'), 'edit'],
    [() => vi.advanceTimersByTime(1500), 'preedit'],
    [() => $editSession.next(null), 'edit'],
    [() => vi.advanceTimersByTime(1500), 'select'],
    [() => request('lift'), 'preedit'],
    [() => request('drag'), 'edit'],
    [() => $hasLock.next(true), 'preedit'],
  ] as const
  // The streams deliver at once, so the action can be read right after the step.
  const actions = steps.map(([step]) => {
    step()
    return action
  })
  // Restored before the check, so that a failure here doesn't leave the fake clock running.
  vi.useRealTimers()
  expect(actions).toEqual(steps.map(([, expected]) => expected))
})

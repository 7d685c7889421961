/*
 * Times the scripts behind mouse gestures and selecting in an editor page that holds 5,000 topics.
 * Each measurement opens its own page with `openMap`, brings the place of interest into view with
 * `lookAt`, and then sends synthetic pointer events whose scripts are timed one by one. Dragging
 * and the selection box check at the end that the gesture really took place, since moves without
 * it would be timed just the same.
 */
import { generateContent } from '../../samples/generated'
import { type Point, translate } from '../../src/basics/geometry/point'
import { centerOf } from '../../src/basics/geometry/rect'
import { selectedTopicsFrom } from '../../src/editing/context/selections'
import type { TopicFigure } from '../../src/layout/figures/topicFigure'
import { absoluteBoundsOfTopicNode } from '../../src/layout/queries/figureBounds'
import { transformToViewport } from '../../src/toolkit/viewport/viewportMetrics'
import { painted, pause } from '../frames'
import { median, type Row } from '../row'
import { editorOf, openEditorPage, timeOfOpening } from './editor'

const content = JSON.stringify(generateContent(5000))

/** The large map, with guidelines on, and a mouse whose points are in content coordinates. */
async function openMap() {
  const page = await openEditorPage()
  await timeOfOpening(page, content)
  page.toReedchime('SetShouldShowGuideline', { show: true })
  const state = editorOf(page).getCurrentSheetState()
  const sheet = page.document.querySelector('.sheet')

  /** How long scripts take over the action, the drawing that they leave to the end of the turn included. */
  async function scriptTimeOf(action: () => void): Promise<number> {
    const start = performance.now()
    action()
    // Ten turns of the microtask queue let chained promises run, while the browser can't paint or
    // fire a timer in between. Work put off to a later task or frame isn't counted.
    for (let turn = 0; turn < 10; turn++) await null
    const time = performance.now() - start
    // Outside the measured time. It gives each action a frame of its own, so that the next one
    // doesn't pay for what this one left behind.
    await painted(page)
    return time
  }

  const pointer = (type: string, point: Point, buttons: number) =>
    scriptTimeOf(() => {
      // Converted at the moment of the event, so a content point stays right after the map has
      // been scrolled.
      const { x, y } = transformToViewport(point, state.$viewportMetrics.value)
      sheet?.dispatchEvent(
        new PointerEvent(type, { pointerType: 'mouse', clientX: x, clientY: y, buttons, bubbles: true }),
      )
    })

  async function timesOfMoves(buttons: number, pointAt: (step: number) => Point): Promise<readonly number[]> {
    const times: number[] = []
    for (let step = 0; step < 220; step++) times.push(await pointer('pointermove', pointAt(step), buttons))
    // Drops the first 20 moves as warm-up, which leaves 200 times. The percentile row relies on
    // that number.
    return times.slice(20)
  }

  async function lookAt(point: Point): Promise<void> {
    // Only a request, so the pause gives the view time to arrive. Pointer events sent sooner would
    // be converted with metrics that are still changing.
    state.$centerOnRequest.next(point)
    await pause(300)
  }

  const figures = [...(state.$sheetFigure.value?.topicFigureByTopicId.values() ?? [])]
  return { page, state, figures, scriptTimeOf, pointer, timesOfMoves, lookAt }
}

const middleOf = (figure: TopicFigure) => centerOf(absoluteBoundsOfTopicNode(figure))
const isLeaf = ({ stats }: TopicFigure) => stats.aggregatedCountOfTopics === 1

/** Up and down across the point, without coming near an edge of the window. */
const around = (point: Point) => (step: number) => translate(point, 7 * (step % 5), 17 * (step % 30) - 250)

async function timesOfHovering(): Promise<readonly number[]> {
  const { figures, lookAt, timesOfMoves } = await openMap()
  const point = middleOf(figures.filter(isLeaf)[1000]!)
  await lookAt(point)
  return timesOfMoves(0, around(point))
}

async function timeOfDragging(choose: (figures: readonly TopicFigure[]) => readonly TopicFigure[]): Promise<number> {
  const { state, figures, lookAt, pointer, timesOfMoves } = await openMap()
  const dragged = choose(figures)
  // The press lands on the first of the chosen topics. All of them are selected beforehand, so the
  // others are part of the selection when the button goes down.
  const point = middleOf(dragged[0]!)
  state.$selection.next({ kind: 'topics', topics: dragged.map(({ topicId }) => topicId), noReveal: true })
  await lookAt(point)
  await pointer('pointerdown', point, 1)
  const times = await timesOfMoves(1, around(point))
  // Read while the button is still held, as the session is what proves a drag. Without one, the
  // times would be those of hovering.
  const session = state.$editSession.value
  if (session?.kind !== 'drag-drop' || session.source !== 'topic') throw new Error('No topic is dragged')
  return median(times)
}

function branchOfAbout(count: number, figures: readonly TopicFigure[]): readonly TopicFigure[] {
  const miss = ({ stats }: TopicFigure) => Math.abs(stats.aggregatedCountOfTopics - count)
  // Sorts a copy, because `sort` works in place and the figures are shared. For 1,000, branches of
  // 1,200 and 900 topics miss by 200 and 100, so the one of 900 is taken.
  return [...figures].sort((a, b) => miss(a) - miss(b)).slice(0, 1)
}

/** The box begins far above the window, as after the map has followed it for a while. */
async function timeOfBoxMove(): Promise<number> {
  const { state, figures, lookAt, pointer, timesOfMoves } = await openMap()
  const onRight = figures
    .map(middleOf)
    .filter(({ x }) => x > 0)
    .sort((a, b) => a.y - b.y)
  const start = { x: 1, y: onRight[0]!.y - 100 }
  // `start` lies above and to the left of all these middles, and `end` beyond the rightmost, level
  // with the middle at index 1020. The box between them spans 1,021 middles.
  const end = { x: Math.max(...onRight.map(({ x }) => x)) + 100, y: onRight[1020]!.y }
  await lookAt(start)
  await pointer('pointerdown', start, 1)
  // A first short move while the start is in view; the map is scrolled to the other corner only
  // then, with the button still down.
  await pointer('pointermove', translate(start, 10, 10), 1)
  await lookAt(end)
  const times = await timesOfMoves(1, around(end))
  const selection = state.$selection.value
  // The limit is below 1,021 because the moves go up and down around `end`: the last one, step
  // 219, stops 97 above it and so leaves out some topics.
  if (selectedTopicsFrom(selection).length < 950)
    throw new Error(`The box holds ${selectedTopicsFrom(selection).length} topics`)
  return median(times)
}

async function timeOfSelectingAll(): Promise<number> {
  const { page, scriptTimeOf } = await openMap()
  const times: number[] = []
  for (let run = 0; run < 5; run++) {
    times.push(await scriptTimeOf(() => page.toReedchime('SelectAll')))
    // Waits for its drawing like the other, but its time is dropped. It is needed so that each
    // `SelectAll` starts with nothing selected.
    await scriptTimeOf(() => page.toReedchime('DeselectAll'))
  }
  return median(times)
}

const rows: readonly Row[] = [
  { name: '5000 topics: script of a pointer move', goal: 1, measure: async () => median(await timesOfHovering()) },
  {
    name: '5000 topics: the same, at the 99th percentile',
    goal: 3,
    // Of 200 times in descending order, the third has two above it, which is one in a hundred.
    // With fewer than three times the result is `NaN`.
    measure: async () => [...(await timesOfHovering())].sort((a, b) => b - a)[2] ?? Number.NaN,
  },
  {
    name: '5000 topics: a move that drags one',
    goal: 2,
    measure: () => timeOfDragging(all => all.filter(isLeaf).slice(1000, 1001)),
  },
  {
    name: '5000 topics: a move that drags 200',
    goal: 6,
    measure: () => timeOfDragging(all => all.filter(isLeaf).slice(1000, 1200)),
  },
  {
    name: '5000 topics: a move that drags the branch nearest to 1000 topics',
    goal: 6,
    measure: () => timeOfDragging(all => branchOfAbout(1000, all)),
  },
  { name: '5000 topics: a move of a selection box around 1000', goal: 8, measure: timeOfBoxMove },
  { name: '5000 topics: from SelectAll to its outlines', goal: 100, measure: timeOfSelectingAll },
]
export default rows

/*
 * Edits a map at random with mouse, keys and commands, and turns what a page draws into lines that
 * can be compared with those of another page. `editAtRandom` takes its choices from the generator
 * it is given, and answers a log that tells a failed test what happened. It ends by closing
 * titles, dropping the selection and moving the pointer away, so that `drawingOf` finds the map
 * without traces of the editing. `drawingOf` then brings the map into view and evens out
 * differences in notation before it answers.
 */
import { type Point, translate } from '../../src/basics/geometry/point'
import { centerOf, type Rect } from '../../src/basics/geometry/rect'
import { mouseOf } from '../gestures/hands'
import type { OpenHost } from '../openHost'

interface Payload {
  readonly [key: string]: unknown
}

/**
 * A name alone is sent without a payload; otherwise one of the payloads after it is drawn.
 */
const commands: readonly (readonly [name: string, ...payloads: Payload[]])[] = [
  ['AddBoundary'],
  ['AddSummary'],
  ['AddRelationship'],
  ['Fold'],
  ['Unfold'],
  ['Duplicate'],
  ['Copy'],
  ['Paste'],
  ['ResetTopicWidth'],
  ['AddTopicsTask'],
  ['DeleteTopicNodeOnly'],
  ['AddMarker', { markerId: 'priority-1' }, { markerId: 'star-red' }],
  ['ChangeQuickStyle', { styleClass: 'importantTopic' }, { styleClass: 'minorTopic' }, { styleClass: 'Default' }],
  [
    'ChangeNumberProperty',
    { key: 'topicWidth', value: 90 },
    { key: 'topicWidth', value: 260 },
    { key: 'topicFontSize', value: 24 },
    { key: 'topicBorderLineWidth', value: 4 },
  ],
  [
    'ChangeStringProperty',
    { key: 'majorStructureClass', value: 'org.korva.ui.logic.right' },
    { key: 'majorStructureClass', value: 'org.korva.ui.tree.right' },
    { key: 'majorStructureClass', value: 'org.korva.ui.org-chart.down' },
    { key: 'majorStructureClass', value: 'org.korva.ui.brace.right' },
    { key: 'topicShapeClass', value: 'org.korva.topicShape.ellipserect' },
  ],
]

const keys = ['Delete', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Shift+ArrowDown', 'Control+z', 'Control+y']
const words = ['river', 'over two lines', 'mill', 'Wörter', 'of old']

/** Edits the shown map with the mouse, with keys and with commands; answers what was done. */
export async function editAtRandom(host: OpenHost, random: () => number, count: number): Promise<readonly string[]> {
  const { keyboard } = host.page
  const mouse = mouseOf(host)
  // Draws once even from an empty list, and then answers undefined. With five words and a draw of
  // 0.5 it takes the third.
  const anyOf = <Item>(items: readonly Item[]): Item | undefined => items[Math.floor(random() * items.length)]
  // The editor measures from the corner of its own frame, the mouse from that of the host's
  // window; this offset is added to go from one to the other.
  const frame = (await host.page.locator('#page').boundingBox()) ?? { x: 0, y: 0 }

  /** The topics that are well inside the window, in the host's coordinates. */
  const topicsInSight = (): Promise<(Rect & { readonly id: string })[]> =>
    host.editor().evaluate(({ x, y }) => {
      const nodes = [...document.querySelectorAll('.sheet.active [data-view-id^="topic-node:"]')]
      const rects = nodes.map(node => {
        const { left, top, width, height } = node.getBoundingClientRect()
        return { id: node.getAttribute('data-view-id') ?? '', x: left + x, y: top + y, width, height }
      })
      // A topic must fit in whole: one that starts at 1000 and is 150 wide ends at 1150 and is
      // left out.
      return rects.filter(
        rect => rect.x > 60 && rect.y > 80 && rect.x + rect.width < 1140 && rect.y + rect.height < 720,
      )
    }, frame)

  const selectAny = async () => {
    // Unlike the mouse, a command also reaches topics out of sight, so none are left out here. The
    // prefix is cut off because the command takes the bare id.
    const ids = await host.editor().evaluate(() => {
      const nodes = [...document.querySelectorAll('.sheet.active [data-view-id^="topic-node:"]')]
      return nodes.map(node => node.getAttribute('data-view-id')?.slice('topic-node:'.length) ?? '')
    })
    const id = anyOf(ids) ?? ''
    await host.send('SelectTopic', { id })
    return `select ${id}`
  }
  const write = async (key: string) => {
    const text = anyOf(words) ?? ''
    await keyboard.press(key)
    await keyboard.type(text)
    await keyboard.press('Enter')
    return `${key} "${text}"`
  }
  const drag = async () => {
    const topics = await topicsInSight()
    const central = topics.find(({ id }) => id === 'topic-node:root')
    // Half of them become main topics, which have another style.
    const [from, to] = [anyOf(topics), random() < 0.5 ? central : anyOf(topics)]
    if (!from || !to) return 'no drag'
    // The drop lands up to 20 beside the middle and anywhere over the height: a draw of 0.9 on a
    // height of 30 is 12 below the middle.
    const target: Point = translate(centerOf(to), 40 * random() - 20, to.height * (random() - 0.5))
    await mouse.press(centerOf(from))
    // A short move first lets the drag begin at its source, instead of one jump straight to the
    // target.
    await mouse.move(translate(centerOf(from), 10, 10))
    await mouse.move(target)
    await mouse.release()
    return `drag ${from.id} to ${to.id}`
  }
  const widen = async () => {
    const topic = anyOf(await topicsInSight())
    if (!topic) return 'no width'
    const edge = { x: topic.x + topic.width, y: topic.y + topic.height / 2 }
    const by = 120 * random() - 60
    // The topic is tapped before its right edge is pressed, so the drag at the edge starts with
    // the topic selected.
    await mouse.tap(centerOf(topic))
    await mouse.press(edge)
    await mouse.move(translate(edge, by, 0))
    await mouse.release()
    return `widen ${topic.id} by ${by}`
  }
  const command = async () => {
    const [name, ...payloads] = anyOf(commands) ?? ['Undo']
    const payload = anyOf(payloads)
    await host.send(name, payload)
    return `${name} ${JSON.stringify(payload ?? {})}`
  }
  const press = async () => {
    const key = anyOf(keys) ?? ''
    await keyboard.press(key)
    return key
  }
  // Repeated entries are weights: of nine, three write, two drag, two send commands, one widens
  // and one presses a key.
  const edits = [
    () => write('Tab'),
    () => write('Tab'),
    () => write('Enter'),
    drag,
    drag,
    widen,
    command,
    command,
    press,
  ]

  const done: string[] = []
  for (let each = 0; each < count; each++) {
    // In about three of ten rounds the edit meets whatever the last one left selected, or an open
    // title.
    if (random() < 0.7) done.push(await selectAny())
    done.push((await anyOf(edits)?.()) ?? '')
  }
  await host.send('FinishEditingTitle')
  await host.send('DeselectAll')
  await mouse.move({ x: 5, y: 5 })
  return done
}

/** Each thing that is drawn of the whole map, on a line of its own. */
export function drawingOf(host: OpenHost): Promise<readonly string[]> {
  return host.editor().evaluate(async () => {
    // What is out of sight isn't drawn.
    window.dispatchEvent(new Event('fitMapToViewport'))
    // The first callback still runs before the page is painted; the second comes a frame later,
    // when the answer to the event has had its turn.
    await new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
    const lines: string[] = []
    for (const view of document.querySelectorAll('.sheet.active svg [data-view-id]')) {
      const attributes = view.getAttributeNames().map(name => `${name}=${view.getAttribute(name)}`)
      // Only texts add their markup; that of other views would repeat the views nested in them,
      // which have lines of their own.
      const text = view.getAttribute('data-view-type') === 'text' ? view.innerHTML : ''
      // What two pages may write differently for the same picture is evened out here: `#vk12-3-a`
      // becomes `#a`, and 10.004 becomes 10. The views keep their order, which is compared as
      // well.
      lines.push(
        `${attributes.sort().join(' ')} ${text}`
          // Styles stand in the order in which they were set, and an attribute that has been changed back stays.
          .replace(/style="[^"]*"/g, styles => styles.slice(7, -1).split(/; ?/).sort().join(';'))
          .replace(' opacity=1 ', ' ')
          .replace(/#vk\d+-\d+-/g, '#')
          .replace(/-?\d+\.\d+(e-?\d+)?/g, number => `${Math.round(100 * Number(number)) / 100 + 0}`),
      )
    }
    return lines
  })
}

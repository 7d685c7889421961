import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterEach(() => expect(host.errors).toEqual([]))
afterAll(() => host.close())

const DAY = 86_400_000
const TASK = 'org.korva.ui.task'
const march = (day: number) => new Date(2027, 2, day).getTime()

type Topic = { id: string; extensions?: { content: { start?: number } }[]; children?: { attached?: Topic[] } }

/** The stored start of each task, by id, in the content that the page sent last. */
async function storedStarts(): Promise<Record<string, number | undefined>> {
  const sheets: { rootTopic: Topic }[] = JSON.parse(String((await host.event('UpdateContentJson')).content))
  const topics = sheets.map(({ rootTopic }) => rootTopic)
  for (const topic of topics) topics.push(...(topic.children?.attached ?? []))
  return Object.fromEntries(topics.map(({ id, extensions }) => [id, extensions?.[0]?.content.start]))
}

/** In one turn of the page, so that no timer runs between them. */
const sendAtOnce = (...commands: readonly (readonly [string, object])[]) =>
  host.editor().evaluate(all => {
    for (const [name, payload] of all) window.toReedchime(name, payload)
  }, commands)

const cards = () => host.editor().evaluate(() => document.querySelector('.active svg')?.textContent)
const taskInfo = () => host.event('UpdateTaskInfo')
const poll = <Value>(read: () => Promise<Value>) => expect.poll(read, { timeout: 15_000 })

test('the first task moves by a week and all follow; one undo takes it back, and saving keeps it', async () => {
  await host.open('samples/plan')
  const before = await storedStarts()
  await host.send('ToggleTaskInfo', { isShowing: true })
  await host.send('SelectTopic', { id: 'plan-lease' })
  expect(await taskInfo()).toMatchObject({
    id: 'plan-lease',
    durationDays: 2,
    progress: 1,
    rollup: false,
    assignees: [{ displayName: 'Ada Lindqvist' }],
    successorDependencies: [{ type: 'FS', fromTask: { progress: 100 }, toTask: { id: 'plan-survey', childIds: [] } }],
  })
  const cardsBefore = await cards()

  await host.send('UpdateTaskStart', { start: march(8) })
  await poll(storedStarts).toMatchObject({
    'plan-lease': march(8),
    'plan-survey': march(10),
    'plan-opening': march(59),
  })
  const after = await storedStarts()
  await poll(cards).not.toBe(cardsBefore)
  await host.send('SelectTopic', { id: 'plan-build' })
  await poll(taskInfo).toMatchObject({ id: 'plan-build', rollup: true, start: march(25) })

  await host.send('Undo')
  await poll(storedStarts).toEqual(before)
  await host.send('Redo')
  await poll(storedStarts).toEqual(after)
  await host.save('Café')
  await host.open('maps/Café')
  expect(await storedStarts()).toEqual(after)
})

test('in a tangled plan an edit is stored at once and in its own sheet, whose settings alone are told', async () => {
  const planned = (id: string, ...awaited: readonly string[]) => {
    const content = { progress: 0, start: march(1), duration: DAY, dependencies: awaited.map(other => ({ id: other })) }
    return { id, title: id, extensions: [{ provider: TASK, content }] }
  }
  const knot = Array.from({ length: 12 }, (_, index) => `knot-${index}`)
  const attached = [planned('a'), planned('b', 'a'), ...knot.map(id => planned(id, ...knot))]
  const sheets = [
    { id: 'plan', topicTasksDisplay: 'block', rootTopic: { id: 'root', title: 'Plan', children: { attached } } },
    { id: 'other', topicTasksDisplay: 'none', rootTopic: { id: 'other-root', title: 'Other' } },
  ]
  await host.open('samples/plain')
  await host.send('ToggleTaskInfo', { isShowing: true })
  await host.forgetEvents()
  await host.send('Init', { sheets, metadata: { dataStructureVersion: '3', layoutEngineVersion: '5' } })
  await host.shown()
  await host.send('SelectTopic', { id: 'knot-3' })
  await poll(taskInfo).toMatchObject({ id: 'knot-3', hasConflict: true })

  // The graph has had it on the second day all along.
  await host.send('SelectTopic', { id: 'b' })
  await poll(taskInfo).toMatchObject({ id: 'b', start: march(1), minStartTime: march(2), hasConflict: false })
  await host.send('UpdateTaskStart', { start: march(2) })
  await poll(storedStarts).toMatchObject({ a: march(1), b: march(2) })

  await sendAtOnce(
    ['SelectTopic', { id: 'a' }],
    ['UpdateTaskStart', { start: march(10) }],
    ['SwitchSheet', { id: 'other' }],
  )
  await poll(storedStarts).toMatchObject({ a: march(10), b: march(11) })

  const settings = () => host.event('UpdateTaskGlobalSettings')
  await poll(settings).toMatchObject({ topicTasksDisplay: 'none' })
  await host.send('SwitchSheet', { id: 'plan' })
  await poll(settings).toMatchObject({ topicTasksDisplay: 'block' })
  await host.send('RenameSheet', { id: 'plan', title: 'Renamed' })
  expect(await settings()).toMatchObject({ topicTasksDisplay: 'block' })
})

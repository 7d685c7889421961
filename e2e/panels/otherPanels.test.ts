/*
 * Sends commands for the outline, quick styles, labels, equations, markers and topic links, and
 * checks the events with which the editor answers. Most go through one helper that drops older
 * events, sends a command and waits for the event named. The host is shared and the tests run in
 * order; the first ones work on the same map, so edits made there are still present in the next
 * test, while later ones open a sample of their own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { HostEvents } from '../../src/editor/hostEvents'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
/**
 * Collects the errors in the console for as long as the page lives; each case that reads it
 * empties it first.
 */
const logged: string[] = []
beforeAll(async () => {
  host = await openHost()
  await host.open('samples/elements')
  host.page.on('console', message => message.type() === 'error' && logged.push(message.text()))
})
afterAll(() => host.close())

/**
 * Events are forgotten before the command is sent, so the one returned can't be an older one of
 * the same name. Whoever needs an earlier event has to read it before calling this.
 */
async function answerTo<Name extends keyof HostEvents>(command: string, payload: object, name: Name) {
  await host.forgetEvents()
  await host.send(command, payload)
  return (await host.event(name)) as HostEvents[Name]
}

/**
 * The rows come as a list of lists, which is flattened for the search. A topic without a row gives
 * undefined.
 */
const rowOf = ({ nodes }: HostEvents['UpdateOutlineModel'], id: string) => nodes.flat().find(node => node.id === id)

// These come first: nothing has been done yet that could be undone.
test.each<[command: string, payload: object, log: string]>([
  ['ChangeStringProperty', { key: 'constructor', value: 'x' }, "no such property 'constructor'"],
  ['ChangeStringProperty', { key: 'topicFillColor', value: 'FF0000' }, 'Invalid color value: FF0000'],
  ['SubmitEquation', { text: 'x' }, 'error occurs in toReedchime SubmitEquation'],
])('%s with %j is logged and changes nothing', async (command, payload, log) => {
  await host.send('SelectTopic', { id: 'all-4' })
  // Emptied after the selection, so that only what the command itself logs can match.
  logged.length = 0
  await host.send(command, payload)
  await expect.poll(() => logged.join()).toContain(log)
  expect(await answerTo('TapTopicInOutline', { id: 'all-4' }, 'ShowContextMenuInOutline')).toContain('Undo')
})

test('the outline lists what is unfolded, and its rich texts come back as they were sent', async () => {
  const outline = await answerTo('ToggleOutline', { isShowing: true }, 'UpdateOutlineModel')
  expect(rowOf(outline, 'all-folded')).toMatchObject({ level: 1, isFolded: true, hasChildren: true, parent: 'all-map' })
  // A folded topic keeps its own row, but a topic that is hidden has none.
  expect(rowOf(outline, 'all-26')).toBeUndefined()
  expect(outline.nodes[1].slice(0, 2)).toMatchObject([{ id: 'all-floating', level: 0 }, { level: 1 }])
  expect(rowOf(outline, 'all-6')?.topicInfos).toEqual(['note'])

  // The texts of one topic are given to another and have to come back unchanged. There must be
  // more than one, or the test couldn't tell whether differently styled parts are kept apart.
  const richTexts = rowOf(outline, 'all-7')!.richTexts
  expect(richTexts.length).toBeGreaterThan(1)
  await host.send('SelectTopic', { id: 'all-8' })
  const next = await answerTo(
    'ChangeTitle',
    { kind: 'topics', id: 'all-8', title: '', richTexts },
    'UpdateOutlineModel',
  )
  expect(rowOf(next, 'all-8')?.richTexts).toEqual(richTexts)
})

test('quick styles are plain SVG with their names, sent again only when they change', async () => {
  await host.send('SelectTopic', { id: 'all-pictures' })
  const candidates = await answerTo('ToggleQuickStyle', { isShowing: true }, 'UpdateQuickStyleCandidates')
  // Takes the name from the first text element of each picture. It is not the name of the class:
  // `minorTopic` reads 'Important', and `importantTopic` reads 'Very Important'.
  expect(candidates.map(({ styleClass, svg }) => [styleClass, /<text[^>]*>([^<]*)/.exec(svg)?.[1]])).toEqual([
    ['importantTopic', 'Very Important'],
    ['minorTopic', 'Important'],
    ['expiredTopic', 'Cross Out'],
    ['Default', 'Default'],
  ])
  expect(JSON.stringify(candidates)).not.toContain('foreignObject')
  // The candidates sent above have been forgotten by now, so finding none below means that the
  // second command brought none.
  await answerTo('ToggleQuickStyle', { isShowing: true }, 'UpdateQuickStyleEffective')
  expect(await host.eventNames()).not.toContain('UpdateQuickStyleCandidates')
})

test('labels are those of the topics that are named', async () => {
  await host.send('SelectTopic', { id: 'all-5' })
  // Another topic is selected than the one named. Both the plain and the full-width comma separate
  // labels, the blank one is dropped, the second b is not repeated and the rest is sorted, which
  // gives 'a, b'.
  await host.send('ChangeLabel', { topicIds: ['all-4'], labels: 'b, ,a，b', shouldAutoSort: true })
  expect((await host.event('UpdateSelectedTopics')).ids).toEqual(['all-5'])
  await host.send('SelectTopic', { id: 'all-4' })
  await expect
    .poll(() => answerTo('ToggleLabelEditor', { value: true }, 'UpdateLabelState'))
    .toEqual({
      topicIds: ['all-4'],
      labels: 'a, b',
      shouldAutoSort: false,
    })
})

test('changes that are sent in one turn all hold', async () => {
  await host.send('SelectTopic', { id: 'all-4' })
  // One script makes all four calls, so nothing else can run in the page between them. Each edit
  // has to build on the one before, or the last would wipe out the note and the link.
  await host.editor().evaluate(() => {
    window.toReedchime?.('ChangeNotes', { plain: { content: 'First' } })
    window.toReedchime?.('ChangeHyperlink', { href: 'https://example.test/' })
    window.toReedchime?.('ChangeBooleanProperty', { key: 'topicFontItalic', value: true })
    window.toReedchime?.('ChangeLabel', { labels: 'last', shouldAutoSort: false })
  })
  const outline = await answerTo('ToggleOutline', { isShowing: true }, 'UpdateOutlineModel')
  expect(rowOf(outline, 'all-4')?.topicInfos).toEqual(['note', 'web-link'])
})

test('the first equation of a page is typeset, and bad TeX gives another picture', async () => {
  await host.open('samples/plain')
  await host.send('SelectAll')
  const pictureOf = async (text: string) =>
    (await answerTo('FetchEquationFallback', { text }, 'UpdateEquationFallback')).fallbackPNG
  // The pictures are fetched one after another, as each call forgets the events of the one before.
  const [sound, bad, otherBad] = [await pictureOf('x^2'), await pictureOf('\\frac{'), await pictureOf('\\sqrt{')]
  // The second to fourth bytes of a PNG file spell its name.
  expect(Buffer.from(sound, 'base64').subarray(1, 4).toString()).toBe('PNG')
  // Two different mistakes give the same picture, so it doesn't depend on the text.
  expect(bad).toBe(otherBad)
  expect(sound).not.toBe(bad)
})

test('who only looks at the labels of several topics changes none', async () => {
  // Finds only topics with a single label of one word, which is all this test sets.
  const labels = async () => [...(await host.content()).matchAll(/"labels":\["(\w+)"\]/g)].map(([, label]) => label)
  await host.open('samples/plain')
  for (const [id, label] of Object.entries({ 'plain-4': 'second', 'plain-3': 'first' })) {
    await host.send('ChangeLabel', { topicIds: [id], labels: label, shouldAutoSort: false })
  }
  await host.send('SelectTopic', { id: 'plain-3' })
  await host.send('MultiSelectingTopicsByDirection', { direction: 'down' })
  await host.menu('Insert', 'Labels…')
  // The field shows the label of `plain-3` alone. Pressing Enter on it unchanged must not give
  // that label to `plain-4` as well.
  expect(await host.page.locator('dialog input').inputValue()).toBe('first')
  await host.page.keyboard.press('Enter')
  await host.page.locator('dialog').waitFor({ state: 'detached' })
  await host.send('SelectTopic', { id: 'plain-9' })
  // A dialog that changes nothing leaves nothing to wait for. The marker is a later edit: once it
  // is in the content, a change of the labels would be there too.
  await host.send('AddMarker', { markerId: 'flag-red' })
  await expect.poll(host.content).toContain('flag-red')
  expect(await labels()).toEqual(['first', 'second'])
})

test('a link leads to a topic of another sheet, whose markers the panel then follows, until that topic is gone', async () => {
  await host.open('samples/travel')
  const { contents } = await answerTo('ToggleTopicLinkPanel', { isShowing: true }, 'UpdateTopicLink')
  // The first branch of the first sheet and that of the second.
  const [source = '', target = ''] = contents.map(sheet => sheet.children[0]?.children[0]?.id)
  await host.send('ToggleMarkerPanel', { isShowing: true })
  await host.send('SelectTopic', { id: source })
  await host.send('ChangeTopicLink', { topicId: target })
  await expect
    .poll(async () => (await answerTo('ToggleTopicLinkPanel', { isShowing: true }, 'UpdateTopicLink')).linkedTopicId)
    .toBe(target)
  // Following the link also selects its target, so the marker and the deletion below apply to that
  // topic and not to the source.
  expect(await answerTo('GotoTopicLink', {}, 'OutlineSelectTopic')).toEqual({ topicId: target })
  expect((await answerTo('AddMarker', { markerId: 'flag-red' }, 'UpdateMarkers')).markers).toContain('flag-red')
  await host.send('Delete')
  await host.send('SelectTopic', { id: source })
  // The source still has its link, but the answer is now that the topic is gone.
  await answerTo('GotoTopicLink', {}, 'OnTopicLinkDeleted')
})

test('the rows of the outline are those of the map after each edit', async () => {
  await host.open('samples/plain')
  await host.menu('View', 'Outline')
  // Puts the focus on a row, so that the last check of each round can tell whether it survives
  // when the rows change.
  await host.page.locator('#panel').getByRole('button').nth(3).focus()
  // Each edit works on what the one before has left. The undo at the end takes back the new title.
  const edits: readonly (readonly [id: string, command: string, payload?: object])[] = [
    ['plain-2', 'MoveTopic', { dest: 'plain-5' }],
    ['plain-3', 'Duplicate'],
    ['plain-3', 'Delete'],
    ['plain-9', 'Fold'],
    ['plain-9', 'Unfold'],
    ['plain-5', 'ChangeTitle', { kind: 'topics', id: 'plain-5', title: 'Renamed' }],
    ['plain-5', 'Undo'],
  ]
  for (const [id, command, payload = {}] of edits) {
    await host.send('SelectTopic', { id })
    const { nodes } = await answerTo(command, payload, 'UpdateOutlineModel')
    const rows = () => host.page.locator('#panel bdi').allTextContents()
    // Compares the rows on the page with the titles in the event of the same edit, so the expected
    // list needs no upkeep here.
    await expect.poll(rows, { message: command }).toEqual(nodes.flat().map(({ title }) => title))
    expect(await host.page.locator('#panel .list :focus').count(), 'who is in the list stays there').toBe(1)
  }
})

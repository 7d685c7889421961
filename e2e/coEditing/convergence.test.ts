/*
 * Checks that pages editing one shared document end up with the same content, even when some of
 * them work offline for a while. The edits are random but seeded, and are made by host commands
 * inside each page. Titles that were really written are collected on the way, and the agreed
 * document is then checked against them. Agreement is judged by content and state vectors
 * together, with a page that joins late as the yardstick.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { seededRandom } from '../../samples/generated'
import { computeJsonDiff } from '../../src/collaboration/binding/jsonDelta'
import { makeRandomEditing, type RandomEdit } from '../../src/collaboration/session/randomEditing.fixture'
import { documentOf } from '../../src/collaboration/session/team.fixture'
import { deserializeDocumentContent } from '../../src/document/content/reading/contentReader'
import type { Document } from '../../src/document/views/document'
import type { HostEvents } from '../../src/editor/hostEvents'
import { type OpenHost, openHost } from '../openHost'
import { openTab, share, soon, type Tab, untilJoined } from './tabs'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

const read = (content: unknown) => deserializeDocumentContent(content, {})

test('three pages agree after random edits over cut lines', async () => {
  const address = `${host.url}?join=${await share(host, documentOf('r(a(a1 a2) b(b1) c d)'))}`
  const tabs = await Promise.all([1, 2, 3].map(() => openTab(host, address)))
  for (const tab of tabs) {
    await untilJoined(tab)
    await soon(tab.content).toHaveLength(1)
    // `make` reads the ids of the topics from the search model, which the page sends to its host
    // while the search is on.
    await tab.send(['ToggleSearch', { isSearching: true }])
  }

  const editing = makeRandomEditing(seededRandom(1))
  const written = await editOverCutLines(tabs, editing)
  // Guards against an empty success: edits whose topic has gone are skipped, and too many of those
  // would prove nothing.
  expect(written.size).toBeGreaterThan(20)
  expect(editing.faultsIn(await agreedBy(tabs, address), title => written.has(title))).toEqual([])
})

/** Answers the titles that were given. */
async function editOverCutLines(tabs: readonly Tab[], editing: ReturnType<typeof makeRandomEditing>) {
  const written = new Set<string>()
  // Each line is cut for two rounds.
  const switchesByRound = [[0], [1], [0, 2], [1], [2]]
  // Each entry switches tabs between offline and online. Tab 0 is cut in rounds 1 and 2, tab 1 in
  // 2 and 3, tab 2 in 3 and 4. In the last round all are connected again.
  for (const switches of switchesByRound) {
    for (const index of switches) await tabs[index]?.menu('File', 'Work offline')
    // Twelve edits a round, four for each tab in turn, so 60 over the five rounds.
    for (const [index, tab] of [...tabs, ...tabs, ...tabs, ...tabs].entries()) {
      // The edit is chosen from what this tab holds now, which differs from the others while lines
      // are cut.
      const edit = editing.next(index % tabs.length, read(await tab.content()))
      if ((await make(tab, edit)) && 'title' in edit) written.add(edit.title)
      // The pace of the edits, so that passes run between them.
      await tab.page.waitForTimeout(50)
    }
  }
  return written
}

/** Waits until the pages and one that joins now hold the same, and nobody has written for longer than a pass waits. */
async function agreedBy(tabs: readonly Tab[], address: string): Promise<Document> {
  // It took no part in the edits, so it can only show what has reached the shared document.
  const newcomer = await openTab(host, address)
  await untilJoined(newcomer)
  let formerState: string | undefined
  async function look() {
    const states = await Promise.all([...tabs, newcomer].map(stateVectorOf))
    // Every state must equal the first tab's state from the look before. This asks two things at
    // once: that the pages agree, and that nothing has changed in between. The first look is never
    // quiet, as there is no former state yet.
    const isQuiet = states.every(state => state === formerState)
    formerState = states[0]
    const content = await newcomer.content()
    const differences = await Promise.all(tabs.map(async tab => computeJsonDiff(content, await tab.content())))
    return { isQuiet, differences: differences.filter(Boolean) }
  }
  await expect.poll(look, { timeout: 40_000, interval: 700 }).toEqual({ isQuiet: true, differences: [] })
  return read(await newcomer.content())
}

/** By the host's commands, in one turn. False where the topic has just gone. */
function make(tab: Tab, edit: RandomEdit): Promise<boolean> {
  // The function runs inside the page and sees nothing of this module, so the edit is passed in as
  // an argument.
  return tab.editor().evaluate(edit => {
    const send = window.toReedchime
    function shownIds(): readonly string[] {
      const model = window.parent.receivedEvents.filter(({ name }) => name === 'UpdateSearchModel').at(-1)?.payload
      return (model as unknown as HostEvents['UpdateSearchModel']).flatMap(({ nodes }) => nodes.map(({ id }) => id))
    }
    const before = shownIds()
    // The edit was chosen before this call, and a change from another tab may have removed the
    // topic since.
    if (!before.includes(edit.id)) return false
    send('SelectTopic', { id: edit.id })
    if (edit.kind === 'delete') send('Delete', {})
    else if (edit.kind === 'move') send('MoveTopic', { dest: edit.parentId })
    else {
      if (edit.kind === 'add') for (const name of ['AddSubTopic', 'FinishEditingTitle']) send(name, {})
      // After an addition, the new topic is the one whose id was not there before. Nothing from
      // other tabs can slip in, as the code does not wait anywhere. A plain change of title adds
      // no id and falls back to the topic itself.
      const id = shownIds().find(each => !before.includes(each)) ?? edit.id
      send('ChangeTitle', { kind: 'topics', id, title: edit.title, richTexts: [] })
    }
    send('DeselectAll', {})
    return true
  }, edit)
}

async function stateVectorOf(tab: Tab): Promise<string> {
  // The number of answers so far serves as the request's id, and one more answer means that this
  // request is done. Two calls for the same tab must therefore not overlap.
  const count = (await tab.payloadsOf('ChatbotContextResult')).length
  await tab.send(['GetChatbotContext', { requestId: count }])
  await soon(() => tab.payloadsOf('ChatbotContextResult')).toHaveLength(count + 1)
  return String((await tab.payloadsOf('ChatbotContextResult')).at(-1)?.stateVector)
}

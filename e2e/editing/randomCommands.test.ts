/*
 * Plays long random runs of commands in a live editor page and checks that each content the page
 * pushes is a sound map, and that undoing as often as steps were sent leads back to the first
 * content. A seed fixes the steps; `send` plays them inside the page and wraps its outgoing
 * bridge, so that pushes and disabled actions can be read back later. Topic ids are filled in at
 * the moment of sending, from the newest push. Both cases share one host and one list of
 * complaints, so a complaint from the first fails the second too.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { seededRandom } from '../../samples/generated'
import { deserializeDocumentContent } from '../../src/document/content/reading/contentReader'
import { getSkeletonThemeGroups, getSmartColorThemeOrderList } from '../../src/themes/builtinThemes'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
const complaints: string[] = []
beforeAll(async () => {
  host = await openHost()
  host.page.on('console', message => {
    // The browser logs "Failed to load resource" by itself when a request fails, so that line
    // doesn't count as a complaint of a command.
    const isFromCommand = message.type() === 'error' && !message.text().startsWith('Failed to load resource')
    if (isFromCommand) complaints.push(message.text())
  })
})
afterAll(() => host.close())

/** In a payload it stands for a topic of the content that the host was sent last, which may be gone by now. */
const ANY_TOPIC = '$topic'
const dot = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///ywAAAAAAQABAAACAUwAOw=='
const skeletons = getSkeletonThemeGroups().flatMap(({ items }) => items.map(({ id }) => id))
const colorThemes = getSmartColorThemeOrderList().flatMap(({ idList }) => idList)
const directions = ['up', 'down', 'left', 'right'].map(direction => ({ direction }))
const insertions = [{}, { isOutline: true }, { isOutline: true, isFloating: true }]

const withoutPayload = `AddBoundary AddRelationship CancelRelationshipCreation AddSummary Delete Duplicate Fold Unfold
  InsertFloatingTopic ResetImageSize ResetTopicWidth ResetRelationship UpdateStyle ResetStyle UpdateStyleToSameLevel
  ClearTopicsNumbering ApplyNumberingAttributesToSiblings StartEditingTitle FinishEditingTitle SelectAll DeselectAll
  RemoveAttachment RemoveAudioNote AddTopicsTask RemoveTopicsTask CheckTopicsTask UncheckTopicsTask CancelTopicsTask`

/**
 * No list may be empty: the payload would be undefined, which `JSON.stringify` doesn't turn into
 * text, and `send` would then fail at `replace`. `SelectTopic` and
 * `MultiSelectingTopicsByDirection` must stay here, as `randomSteps` inserts them by name.
 */
const payloadsByCommand: Readonly<Record<string, readonly object[]>> = {
  ...Object.fromEntries(withoutPayload.split(/\s+/).map(name => [name, [{}]])),
  AddSubTopic: insertions,
  AddTopicAfter: insertions,
  AddTopicBefore: insertions,
  DeleteTopicNodeOnly: [{}, { nextTopicId: ANY_TOPIC }],
  MoveTopic: [{ dest: ANY_TOPIC }, { src: ANY_TOPIC }, { toFloating: true }],
  ChangeImage: [{ value: dot }, { value: null }],
  ChangeQuickStyle: ['importantTopic', 'minorTopic', 'expiredTopic', 'Default'].map(styleClass => ({ styleClass })),
  CreateTopicsNumberingWithTitle: [{ id: ANY_TOPIC, pattern: 'numeral-roman', title: 'Counted' }],
  ChangeTitle: [
    { kind: 'topics', id: ANY_TOPIC, richTexts: [{ text: 'Red', textColor: '#FFFF0000' }, { text: ' one' }] },
  ],
  SelectTopic: [{ id: ANY_TOPIC }],
  Navigate: directions,
  MultiSelectingTopicsByDirection: directions,
  ChangeColorTheme: colorThemes.map(id => ({ id })),
  ChangeSkeleton: skeletons.map(id => ({ id })),
  AddMarker: [{ markerId: 'priority-1' }, { markerId: 'priority-2' }],
  RemoveMarker: [{ markerId: 'priority-1' }],
  ChangeAttachment: [{ files: [{ fileName: 'Notes.txt', resourcePath: 'resources/notes.txt' }] }],
  AddAudioNote: [{ title: 'Talk', resourcePath: 'resources/talk.m4a' }],
}

interface Step {
  /**
   * The payload is JSON text in which the placeholder may still stand; `pick` is the fraction that
   * chooses a topic for it once the current ids are known.
   */
  readonly name: string
  readonly payload: string
  readonly pick: number
}

/** Every command in each round, in a new order; most find one or two topics selected. */
function randomSteps(seed: number, rounds: number): readonly Step[] {
  // Shuffling, inserted selections, payloads and picks all draw from this one generator, so one
  // draw more or less changes everything that follows for the same seed.
  const random = seededRandom(seed)
  const stepOf = (name: string): Step => {
    const payloads = payloadsByCommand[name] ?? []
    return { name, payload: JSON.stringify(payloads[Math.floor(random() * payloads.length)]), pick: random() }
  }
  // The places are drawn before sorting, since a comparison that drew anew each time would
  // contradict itself.
  const shuffled = () =>
    Object.keys(payloadsByCommand)
      .map(name => ({ name, place: random() }))
      .sort((a, b) => a.place - b.place)
  // Payloads are drawn last, so that inserted selections get theirs as well. The test on "Delete"
  // also covers `DeleteTopicNodeOnly`.
  return Array.from({ length: rounds }, shuffled)
    .flat()
    .flatMap(({ name }) => [
      // Or little would be left of the map after the first "Delete" that follows "SelectAll".
      ...(name.startsWith('Delete') || random() < 0.6 ? ['SelectTopic'] : []),
      ...(random() < 0.3 ? ['MultiSelectingTopicsByDirection'] : []),
      name,
    ])
    .map(stepOf)
}

interface EditorWindow {
  toReedchime(name: string, payload?: unknown): void
  Native: { toNative(envelope: string): void }
  pushes: string[]
  disabled: readonly string[]
}

/** With `pausesEvery` 1 each command finds the layout of the one before; with more, most find an older one. */
function send(steps: readonly Step[], pausesEvery: number, first: string): Promise<void> {
  // The function runs in the page and can't reach this module's constants, so the placeholder is
  // handed over with the other arguments.
  return host.editor().evaluate(
    async ([given, every, content, placeholder]) => {
      const page = window as unknown as EditorWindow
      const { Native } = page
      // Starting with the opened content gives the first step topics to pick from before anything
      // has been pushed.
      page.pushes = [content]
      page.Native = {
        toNative(envelope) {
          const { name, param } = JSON.parse(envelope)
          // `param` is JSON text within the JSON of the envelope, hence the second parsing.
          if (name === 'UpdateContentJson') page.pushes.push(JSON.parse(param).content)
          if (name === 'UpdateDisabledActions') page.disabled = JSON.parse(param)
          // This `Native` is the bridge taken out before the replacement; `page.Native` would call
          // itself without end.
          Native.toNative(envelope)
        },
      }
      for (const [index, { name, payload, pick }] of given.entries()) {
        const ids: string[] = []
        // The reviver meets objects at any depth, so topics of all sheets and all kinds of
        // children are collected. With 4 ids and a pick of 0.6 the index is 2.
        JSON.parse(page.pushes.at(-1) ?? '', (_, value) => {
          if (value?.class === 'topic') ids.push(value.id)
          return value
        })
        page.toReedchime(name, JSON.parse(payload.replace(placeholder, ids[Math.floor(pick * ids.length)] ?? '')))
        // Now and then long enough for the host to be sent the content.
        if (index % every === 0) await new Promise(resolve => setTimeout(resolve, index % 10 === 0 ? 70 : 10))
      }
    },
    [steps, pausesEvery, first, ANY_TOPIC] as const,
  )
}

interface Ranged {
  readonly id: string
  readonly range: string
}
interface Topic {
  readonly id: string
  readonly children?: Readonly<Record<string, readonly Topic[]>>
  readonly boundaries?: readonly Ranged[]
  readonly summaries?: readonly Ranged[]
}
interface Sheet {
  readonly rootTopic: Topic
  readonly zones?: readonly { readonly id: string }[]
  readonly relationships?: readonly { readonly id: string; readonly end1Id: string; readonly end2Id: string }[]
}

/**
 * Takes all kinds of children, not just the attached ones, and lists a topic before its
 * descendants.
 */
const topicsIn = (topic: Topic): readonly Topic[] => [
  topic,
  ...Object.values(topic.children ?? {})
    .flat()
    .flatMap(topicsIn),
]

function expectSound(content: string): void {
  const sheets: readonly Sheet[] = JSON.parse(content)
  const allIds: string[] = []
  for (const { rootTopic, zones = [], relationships = [] } of sheets) {
    const topics = topicsIn(rootTopic)
    const rangesOf = ({ boundaries = [], summaries = [] }: Topic) => [...boundaries, ...summaries]
    const ids = [...topics, ...topics.flatMap(rangesOf), ...zones, ...relationships].map(({ id }) => id)
    allIds.push(...ids)
    // Both ends must be in the same sheet as the relationship. They may be topics, but also
    // boundaries, summaries or zones, as `ids` holds those too.
    expect(relationships.filter(({ end1Id, end2Id }) => !ids.includes(end1Id) || !ids.includes(end2Id))).toEqual([])
    const outside = topics.flatMap(topic =>
      rangesOf(topic).filter(({ range }) => {
        // "(1,2)" gives 1 and 2, which needs at least three attached topics. A range without
        // numbers leaves NaN, fails the comparisons and so counts as outside.
        const [start = Number.NaN, end = Number.NaN] = range.match(/-?\d+/g)?.map(Number) ?? []
        return range !== 'master' && !(start >= 0 && start <= end && end < (topic.children?.attached?.length ?? 0))
      }),
    )
    expect(outside).toEqual([])
  }
  // Ids must differ across the sheets of a map, not just within one.
  expect(new Set(allIds).size).toBe(allIds.length)
  const warnings: unknown[] = []
  deserializeDocumentContent(sheets, {}, undefined, { onWarning: warning => warnings.push(warning) })
  expect(warnings).toEqual([])
}

/** The ids of revisions and of styles are made anew at every writing. */
const withoutNewIds = (content: string): unknown =>
  JSON.parse(content, function (this: object, key, value) {
    // `JSON.parse` passes the object that holds the key as `this`, which an arrow function would
    // not receive. Answering undefined drops the key, while other ids are still compared.
    const isOfStyle = key === 'id' && ('properties' in this || 'centralTopic' in this)
    return key === 'revisionId' || isOfStyle ? undefined : value
  })

test.each([
  ['with pauses', 1, 1],
  ['with hardly any', 2, 10],
])('random commands %s keep the map sound, and undo takes them all back', async (_, seed, pausesEvery) => {
  await host.open('samples/elements')
  const first = await host.content()
  const steps = randomSteps(seed, 3)
  await send(steps, pausesEvery, first)

  const editor = host.editor()
  const pushes = () => editor.evaluate(() => (window as unknown as EditorWindow).pushes)
  // One undo for each step suffices as long as no command leaves more than one change to undo. The
  // list is emptied first, so that an older one can't end the wait below.
  await editor.evaluate(count => {
    const page = window as unknown as EditorWindow
    page.disabled = []
    for (let each = 0; each < count; each++) page.toReedchime('Undo')
  }, steps.length)
  // The list follows a change later than the content does.
  await editor.waitForFunction(() => (window as unknown as EditorWindow).disabled.includes('Undo'))

  const contents = await pushes()
  // The first entry is the opened content itself; a few more prove that pushes were really
  // recorded.
  expect(contents.length).toBeGreaterThan(3)
  for (const content of contents) expectSound(content)
  expect(withoutNewIds(contents.at(-1) ?? '')).toEqual(withoutNewIds(first))
  expect([...complaints, ...host.errors]).toEqual([])
})

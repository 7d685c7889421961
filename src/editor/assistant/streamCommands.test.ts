/*
 * Plays the assistant's commands to a test page and reads the document that comes out of them.
 * Most tests send them through page.command, as a host would, on a page opened for that test. The
 * label check is called directly, and the skeleton test builds a stream of its own to see the
 * calls of its callback.
 */
import { expect, test, vi } from 'vitest'
import { sketchesOf } from '../../collaboration/session/team.fixture'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { figureOf } from '../../editing/context/sketch.fixture'
import { contentOf, currentMetadata, startTestPage } from '../hostEntry.fixture'
import { hasValidAigc } from './contentLabel'
import { makeAssistantStream } from './streamCommands'

const labelFields = {
  Label: '1',
  ContentProducer: 'maker',
  ProduceID: 'id',
  ReservedCode1: '',
  ContentPropagator: '',
  PropagateID: '',
  ReservedCode2: '',
}
const labelWith = (fields: object = {}) => JSON.stringify({ ...labelFields, ...fields })

async function openPage() {
  const page = startTestPage()
  async function load(): Promise<void> {
    page.takeEventNames()
    page.command('Init', { sheets: contentOf('r'), metadata: currentMetadata })
    await vi.waitUntil(() => page.payloadsOf('InitSheets').length > 0, { interval: 1, timeout: 40_000 })
  }
  await load()
  // A function, as is root: a change puts a new document in place, and a view kept from before
  // would still show the old one.
  const current = () => page.editor().$doc.value
  return { ...page, load, current, root: () => current().sheets[0]!.rootTopic }
}

// An empty step counts as 0, because Number('') is 0, so '0..1' is the second child of the root's
// first child. The last group leaves the map alone: a root other than 0, steps that aren't whole
// numbers from 0 up, or too many new topics. '0.600.600' would make 601 twice, which passes the
// limit of 1000 only when added up.
test.each([
  ['0', 'new'],
  ['0.2', 'r(? ? new)'],
  ['0..1', 'r(?(? new))'],
  ...['1.0', '0.a', '0.-1', '0.1e9', '0.Infinity', '0.600.600'].map(path => [path, 'r']),
])('a node at the path %s', async (path, outcome) => {
  const { command, current } = await openPage()
  command('StreamAiNode', { path, title: 'new' })
  // Matches an untitled topic as a 36-character id or as nothing between two separators.
  const untitled = /[0-9a-f-]{36}|(?<=[( ])(?=[( ])/g
  expect(sketchesOf(current()).replace(untitled, '?')).toBe(outcome)
})

test('a stream is no undo step, and its first change labels the map', async () => {
  const { command, current, editor, root } = await openPage()
  command('StreamAiBegin', { aigc: labelWith() })
  command('SetAiHyperlink', { path: '0.0', href: 'https://example.org' })
  command('SetAiAttachment', { path: '0', resourcePath: 'resources/a.pdf' })
  // Decorating neither makes topics nor uses up the label: the link for the missing 0.0 is
  // dropped, the root gets its attachment, and the metadata is still empty.
  expect([root().children, root().href, current().metadataFor('AIGC')]).toEqual([[], 'zuq:resources/a.pdf', ''])
  command('StreamAiNode', { path: '0.0', title: 'one', isTodo: true })
  command('StreamAiEnd')
  expect(root().children[0]?.extensionBy(ExtensionProviders.Task)?.content).toMatchObject({ status: 'todo' })
  expect(editor().makeUndoHandler()).toBeNull()

  // This label is valid too, but a document that already carries a valid one keeps it.
  command('StreamAiBegin', { aigc: labelWith({ ProduceID: 'later' }) })
  command('StreamAiNode', { path: '0.1', title: 'two' })
  expect(current().metadataFor('AIGC')).toBe(labelWith())
})

test('another link or picture takes the place of the card or the equation that was there', async () => {
  const { command, root, editor } = await openPage()
  const { $sheet } = editor().getCurrentSheetState()
  const decorated = root()
    .asMutable()
    .attrs({ href: 'https://old.org', imageSource: 'zuq:old.svg', imageIsMathJaxImage: true })
  decorated.extensionBy(ExtensionProviders.LinkPreview, { content: { mode: 'preview', title: 'Old' } })
  decorated.extensionBy(ExtensionProviders.Equation, { content: { content: 'x' } })
  $sheet.next(decorated.commit().ownerSheet)
  // The link that is there already, so its card must stay. Only the attachment below is another
  // one.
  command('SetAiHyperlink', { path: '0', href: 'https://old.org' })
  expect(root().extensionBy(ExtensionProviders.LinkPreview)).not.toBeNull()
  command('SetAiAttachment', { path: '0', resourcePath: 'a.pdf' })
  command('SetAiCentralImage', { path: '0', imageSource: 'zuq:new.png' })
  expect(root()).toMatchObject({ href: 'zuq:a.pdf', imageSource: 'zuq:new.png', imageIsMathJaxImage: null })
  expect(root().internalElement.extensions ?? {}).toEqual({})
})

test('a label is not carried into the next map', async () => {
  const { command, current, load } = await openPage()
  command('StreamAiBegin', { aigc: labelWith() })
  // No StreamAiEnd came before this, so a label still pending would go into the next map with its
  // first node.
  await load()
  command('StreamAiNode', { path: '0', title: 'new' })
  expect(current().metadataFor('AIGC')).toBe('')
})

test('what is no label', () => {
  const wrongFields = [
    { Label: '4' },
    { ProduceID: '' },
    { PropagateID: 'a b' },
    { PropagateID: '\\' },
    { More: '' },
    { Label: 1 },
  ]
  expect(['', '[]', 'null', ...wrongFields.map(labelWith)].filter(hasValidAigc)).toEqual([])
})

test('a plan links its nodes, and gives those a task that say anything of one', async () => {
  const { command, root } = await openPage()
  // 0.0 depends on a node further down the list, so ids have to be known before dependencies are
  // made. A null due date doesn't count as given, and 0.9 isn't in the plan, which leaves 0.2
  // without a task.
  const nodes = [
    { path: '0.0', title: 'second', predecessors: [{ path: '0.1', type: 'FS' }] },
    { path: '0.1', title: 'first', priority: 2, due: null },
    { path: '0.2', title: 'plain', predecessors: [{ path: '0.9', type: 'FS' }] },
  ]
  command('StreamAiProjectPlan', { nodes })
  expect(root().children.map(topic => topic.internalElement.extensions?.[ExtensionProviders.Task]?.content)).toEqual([
    { progress: 0, dependencies: [{ id: root().children[1]?.id, type: 'FS' }] },
    { progress: 0, priority: 2 },
    undefined,
  ])
})

test('of the skeletons asked for before the first layout, the last is applied after it', async () => {
  const state = (await openPage()).editor().getCurrentSheetState()
  const changeSkeleton = vi.fn()
  const { commands } = makeAssistantStream(changeSkeleton)
  for (const skeleton of ['first', 'second']) commands.SetAiSkeleton({ skeleton })
  // The second layout must not apply the skeleton again.
  for (let layouts = 0; layouts < 2; layouts++) state.$sheetFigure.next(figureOf({ sheet: state.$sheet.value }))
  expect(changeSkeleton.mock.calls).toEqual([['second']])
})

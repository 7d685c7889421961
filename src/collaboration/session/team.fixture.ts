import * as Y from 'yjs'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { deserializeDocumentContent } from '../../document/content/reading/contentReader'
import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import type { Document } from '../../document/views/document'
import type { TopicView } from '../../document/views/topicView'
import { UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor } from '../../document/views/unbalancedMap'
import type { TopicAttributes } from '../../editing/context/sheetChanges'
import { contextOf, sketchOf } from '../../editing/context/sketch.fixture'
import { publisher } from '../../toolkit/streams/streams'
import { applyDeltaToSharedArray, computeJsonDiff } from '../binding/jsonDelta'
import { makeMainDocument } from '../binding/mainDocument'
import { fillMainDocument, readMainDocument, sharedContentOf } from '../binding/sharedJson'
import type { SharedHistory } from '../editorPort'
import { readAtConnection } from './documentReading'
import { syncSharedDocument } from './documentSync'

// Pages around a server, with no network between them: a test says when each message travels.

export type Edit = (document: Document) => Document

export const documentOf = (sketch: string): Document => contextOf(sketch).sheet.ownerDocument

/** One sketch for each sheet. */
export function sketchesOf({ sheets }: Document): string {
  return sheets.map(sheet => sketchOf({ sheet, selection: null, pointerTarget: null, editSession: null })).join(' | ')
}

export function serverWith(start: Document | string): Y.Doc {
  const server = new Y.Doc()
  fillMainDocument(server, serializeDocumentContent(typeof start === 'string' ? documentOf(start) : start))
  return server
}

export function documentOn(server: Y.Doc): Document {
  const { content, metadata } = readMainDocument(server)
  return deserializeDocumentContent(content, metadata)
}

/** An edit of a client that keeps no notes, and writes plain deltas. */
export function editByDelta(server: Y.Doc, edit: Edit): void {
  const edited = serializeDocumentContent(edit(documentOn(server))).content
  const delta = computeJsonDiff(readMainDocument(server).content, edited)
  server.transact(() => applyDeltaToSharedArray(sharedContentOf(server), delta))
}

/** Three pages around a server. Ann and Bob do what the tests are about. */
export function teamOn(start: Document | string) {
  const server = serverWith(start)
  const pages = [join(server, 1), join(server, 2), join(server, 3)] as const
  /** What all have when they have talked. Fails if one shows something else. */
  function agreed(): string {
    settle(server, pages)
    const sketch = sketchesOf(documentOn(server))
    const shown = pages.map(page => page.sketch()).find(each => each !== sketch)
    if (shown !== undefined) throw new Error(`The server has ${sketch}, and a page shows ${shown}`)
    return sketch
  }
  return { server, ann: pages[0], bob: pages[1], pages, agreed }
}

/** What two of them do at once, or one after the other, and what comes of it. */
export type Case = readonly [name: string, start: string, ann: readonly Edit[], bob: readonly Edit[], outcome: string]

export type TestPage = ReturnType<typeof join>

/** Of two writes to one key, that of the higher `clientId` stays. */
export function join(server: Y.Doc, clientId: number, { canWrite = true, whileBuilding = () => {} } = {}) {
  const shared = new Y.Doc()
  shared.clientID = clientId
  const receive = () => Y.applyUpdate(shared, Y.encodeStateAsUpdate(server, Y.encodeStateVector(shared)), 'server')
  receive()
  const main = makeMainDocument(shared)
  const start = readAtConnection(main, canWrite)
  const $doc = publisher(start.document)
  whileBuilding()
  receive()

  let history: SharedHistory | null = null
  const reports: string[] = []
  const idsInWork = new Set<string>()
  const sync = syncSharedDocument(
    main,
    {
      $doc,
      shareHistory(given) {
        history = given
      },
      adoptDocument: adopted => $doc.next(adopted),
    },
    start,
    {
      canWrite: () => canWrite,
      isInWork: id => idsInWork.has(id),
      onAssistantStepsChange: () => reports.push('steps'),
      onNewerFile: version => reports.push(`version ${version}`),
    },
  )
  return {
    shared,
    $doc,
    sync,
    reports,
    /** What colleagues are working on. */
    idsInWork,
    history: () => history!,
    sketch: () => sketchesOf($doc.value),
    /** The edit waits for the local pass. */
    edit: (edit: Edit) => $doc.next(edit($doc.value)),
    /** Each edit is written as a step, and not yet sent. */
    write(...edits: readonly Edit[]) {
      for (const edit of edits) {
        $doc.next(edit($doc.value))
        history?.flushLocalChanges()
      }
    },
    /** What arrives waits for the remote pass. */
    receive,
    /** As at a new connection: the server's news come before its confirmation. */
    exchange() {
      receive()
      Y.applyUpdate(server, Y.encodeStateAsUpdate(shared, Y.encodeStateVector(server)))
      sync.confirmWrites()
    },
  }
}

/** Lets all talk until nobody writes any more. Fails if that doesn't end. */
export function settle(server: Y.Doc, pages: readonly TestPage[]): void {
  let isQuiet = false
  const noteWrite = () => {
    isQuiet = false
  }
  for (const document of [server, ...pages.map(({ shared }) => shared)]) document.on('update', noteWrite)
  for (let round = 0; !isQuiet; round++) {
    if (round > 20) throw new Error('The pages keep each other writing')
    isQuiet = true
    for (const page of [...pages, ...pages]) page.exchange()
    for (const page of pages) page.sync.flush()
  }
}

export function topicIn(document: Document, id: string): TopicView {
  const topic = document.query({ id })?.asTopic()
  if (!topic) throw new Error(`There is no topic ${id}`)
  return topic
}

export const change =
  (id: string, attributes: TopicAttributes): Edit =>
  document =>
    topicIn(document, id).asMutable().attrs(attributes).commit().ownerDocument

export const rename = (id: string, title: string): Edit => change(id, { title })

export const add =
  (id: string, parent: string, at?: number): Edit =>
  document =>
    topicIn(document, parent)
      .asMutable()
      .addChildren([new TopicBuilder({ id, title: id })], at === undefined ? null : { at })
      .commit().ownerDocument

export const remove =
  (id: string): Edit =>
  document =>
    topicIn(document, id).asRemovable()?.remove().ownerDocument ?? document

export const move =
  (id: string, parent: string, at?: number): Edit =>
  document =>
    topicIn(document, id)
      .asMovable({ parent: { id: parent }, at })
      ?.move().ownerDocument ?? document

/** How many main topics of a map stand on the right. */
export const onTheRight =
  (count: number): Edit =>
  document =>
    topicIn(document, 'r').asMutable().extensionBy(UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor(count)).commit()
      .ownerDocument

/** Makes the first boundary of the root cover other topics. */
export const stretch =
  (first: number, last: number): Edit =>
  document => {
    const [boundary] = topicIn(document, 'r').boundaries
    return boundary!.asMutable().attrs({ rangeStart: first, rangeEnd: last }).commit().ownerDocument
  }

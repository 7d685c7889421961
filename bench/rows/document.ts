/*
 * Times the document code without an editor page: reading, writing and single commands on maps of
 * 1,000 to 50,000 topics, the memory of undo steps, and the numbering of many siblings. Single
 * commands go through timeOfCommand, which hands the same map to every call and drops the answers,
 * so a command must leave its map as it was.
 */
import { generateContent } from '../../samples/generated'
import { serializeDocument } from '../../src/document/content/documentTexts'
import { commitTopicPatch, commitTopicPatches } from '../../src/document/repository/patchTransactions'
import type { Document } from '../../src/document/views/document'
import { generatedDocument, readContent, withTitle } from '../maps'
import { medianTime, type Row } from '../row'

interface PageWithMemory {
  readonly gc: () => void
  readonly performance: { readonly memory: { usedJSHeapSize: number } }
}

async function usedMegabytes(): Promise<number> {
  // The browser is started with both of them.
  const page = globalThis as unknown as PageWithMemory
  // Garbage left by earlier work would otherwise be counted as memory in use.
  page.gc()
  // The number is renewed now and then.
  await new Promise(resolve => setTimeout(resolve, 200))
  return page.performance.memory.usedJSHeapSize / 1e6
}

/** A single history is too small to be told from what else comes and goes. */
const HISTORIES = 20

/**
 * Each history holds the map and 100 further documents, each made from the one before. The titles
 * go to topic-7, topic-14 and so on up to topic-700, which the smallest map of 1,000 still has.
 * The map itself exists before the first look at the memory, so only what the steps add is
 * counted.
 */
async function memoryOfUndoSteps(count: number): Promise<number> {
  const map = await generatedDocument(count)
  const before = await usedMegabytes()
  const histories = Array.from({ length: HISTORIES }, (_, history) => {
    const steps = [map]
    for (let step = 1; step <= 100; step++) {
      steps.push(withTitle(steps[step - 1]!, `topic-${step * 7}`, `step ${step} of ${history}`))
    }
    return steps
  })
  const after = await usedMegabytes()
  // Without this last use they would be gone before the second look.
  if (histories.some(steps => steps.length !== 101)) throw new Error('A step is missing')
  return (after - before) / HISTORIES
}

/** The browser's clock is too coarse for a single command. */
const COMMANDS_AT_A_TIME = 100

/** A command that answers a new document, run again and again on the map as it was. */
async function timeOfCommand(count: number, command: (map: Document, run: number) => unknown): Promise<number> {
  const map = await generatedDocument(count)
  const time = await medianTime(
    run => run,
    run => {
      // Gives each call a number of its own, so no title or id comes twice: run 3 passes 300 to
      // 399.
      for (let each = 0; each < COMMANDS_AT_A_TIME; each++) command(map, run * COMMANDS_AT_A_TIME + each)
    },
  )
  return time / COMMANDS_AT_A_TIME
}

function addTopic(map: Document, run: number): unknown {
  const added = { id: `added-${run}`, title: 'Added' }
  return commitTopicPatch(map.internalRepository, { id: 'topic-500', additionalChildren: [{ topics: [added] }] })
}

/**
 * The answer is dropped, so the branch starts from its old place in every call.
 */
function moveBranch(map: Document): unknown {
  return map
    .query({ id: 'topic-20' })
    ?.asTopic()
    ?.asMovable({ parent: { id: 'topic-9' } })
    ?.move()
}

/**
 * All topics hang directly from the root. Their ids run from topic-0 to topic-4999 for 5,000
 * siblings, and numberSiblings relies on just these.
 */
async function mapOfSiblings(count: number): Promise<Document> {
  const attached = Array.from({ length: count }, (_, index) => ({ id: `topic-${index}`, class: 'topic' }))
  const rootTopic = { id: 'root', class: 'topic', children: { attached } }
  return readContent(JSON.stringify([{ id: 'sheet-1', class: 'sheet', rootTopic }]))
}

/**
 * All patches go into one commit, so the row times a single large change and not 5,000 small ones.
 */
function numberSiblings(map: Document): unknown {
  const ids = Array.from({ length: SIBLINGS }, (_, index) => `topic-${index}`)
  return commitTopicPatches(
    map.internalRepository,
    new Map(ids.map(id => [id, { numberingPattern: 'numeral-arabic' }])),
  )
}

const SIBLINGS = 5000

const rows: readonly Row[] = [1000, 10_000, 50_000].flatMap((count): readonly Row[] => [
  {
    name: `${count} topics: read`,
    goal: count === 10_000 ? 150 : undefined,
    // The text is made once, before the runs, so generating it is not part of the time.
    measure: () => {
      const content = JSON.stringify(generateContent(count))
      return medianTime(
        () => content,
        text => readContent(text),
      )
    },
  },
  {
    name: `${count} topics: write`,
    // Each run writes a newly read document, so nothing kept from an earlier write can shorten it.
    measure: () =>
      medianTime(
        () => generatedDocument(count),
        async map => JSON.stringify((await serializeDocument(map)).content),
      ),
  },
  {
    name: `${count} topics: rename one`,
    goal: count === 10_000 ? 1 : undefined,
    measure: () => timeOfCommand(count, (map, run) => withTitle(map, 'topic-700', `renamed ${run}`)),
  },
  {
    name: `${count} topics: add one`,
    measure: () => timeOfCommand(count, addTopic),
  },
  {
    name: `${count} topics: move a branch`,
    measure: () => timeOfCommand(count, moveBranch),
  },
  { name: `${count} topics: memory of 100 undo steps`, unit: 'MB', measure: () => memoryOfUndoSteps(count) },
])
export default [
  ...rows,
  {
    name: `${SIBLINGS} siblings: number them all`,
    goal: 100,
    measure: () => medianTime(() => mapOfSiblings(SIBLINGS), numberSiblings),
  },
] satisfies readonly Row[]

import { isStructurallyEqual } from '../../basics/equality'
import type { RawObject } from '../../basics/rawJson'
import { type ContentEdit, editBetween, indexContent } from '../binding/contentEdit'
import type { JsonElement, SharedElement } from '../binding/elements'
import type { MainDocument } from '../binding/mainDocument'
import { ownValueChanges, readValue, type ValueChange } from '../binding/ownValues'
import { coveredTopicsOf, rangesAfterUndo } from './merging/coveredTopics'
import { countsAfterUndo } from './merging/mapSides'

/**
 * The steps of the person and of his assistant. Each is taken back by an edit like any other, told by ids: the
 * library's own undo knows only shared maps, and would bring back a deleted copy of what somebody has moved since.
 */
export interface SharedUndo {
  /** Runs what writes a step. One of the assistant has an undo item id. */
  record(write: () => void, assistantId?: string): void
  canUndo(): boolean
  canRedo(): boolean
  /** Where colleagues have left nothing of a step, this goes on to the one before. */
  undo(): void
  redo(): void
  undoLastStepAlone(): void
  clear(): void
  /** For each step, the oldest first, its undo item id if it is the assistant's. One that was redone no longer is. */
  assistantSteps(): readonly (string | null)[]
}

export interface UndoSurroundings {
  apply(edit: ContentEdit): void
  /** Whether a colleague is working on the element, as when he is typing its title. */
  isInWork(id: string): boolean
}

interface Step {
  /** The whole content around the step, which shares all that has not changed. */
  readonly before: readonly unknown[]
  readonly after: readonly unknown[]
  readonly assistantId: string | null
}

export function makeSharedUndo(main: MainDocument, surroundings: UndoSurroundings): SharedUndo {
  const done: Step[] = []
  const undone: Step[] = []

  /** False where colleagues have left nothing of the step. */
  function take(from: Step[], to: Step[]): boolean {
    const step = from.pop()
    if (!step) return true
    const before = main.json().content
    takeBack(step, main, surroundings)
    const after = main.json().content
    if (isStructurallyEqual(after, before)) return false
    to.push({ before, after, assistantId: null })
    return true
  }

  return {
    record(write, assistantId) {
      const before = main.json().content
      write()
      const after = main.json().content
      if (after === before) return
      done.push({ before, after, assistantId: assistantId ?? null })
      undone.length = 0
    },
    canUndo: () => done.length > 0,
    canRedo: () => undone.length > 0,
    undo() {
      while (!take(done, undone));
    },
    redo() {
      while (!take(undone, done));
    },
    undoLastStepAlone: () => void take(done, undone),
    clear() {
      done.length = undone.length = 0
    },
    assistantSteps: () => done.map(({ assistantId }) => assistantId),
  }
}

/** Takes a step back, but for what colleagues have replaced, moved on or built upon since. */
function takeBack({ before, after }: Step, main: MainDocument, { apply, isInWork }: UndoSurroundings): void {
  const left = indexContent(after)
  const wanted = indexContent(before)
  const present = indexContent(main.json().content)
  const covered = coveredTopicsOf(main)
  const edit = editBetween(left, wanted)
  const { values, placements, removals } = edit
  function isWhereItWasLeft(id: string): boolean {
    const element = main.index().get(id)
    const former = left.get(id)
    return !!element && element.slot === former?.slot && element.parent?.id === former.parent?.id
  }
  /** Whoever puts a topic in front of a boundary's others changes its range without touching it. */
  function isAsItWasLeft(id: string, former: RawObject): boolean {
    const element = main.index().get(id)
    return !!element && ownValueChanges(former, main.jsonOf(element.node)).every(({ path: [key] }) => key === 'range')
  }

  apply({
    values: values.filter(change => {
      const element = main.index().get(change.id)
      const former = left.get(change.id)
      return element && former && holdsWhatWasLeft(element, former, change)
    }),
    placements: placements.filter(({ kind, element: { id } }) =>
      kind === 'added' ? !main.index().has(id) : isWhereItWasLeft(id),
    ),
    removals: [],
  })

  // What could not be moved out of a new branch by now keeps it.
  const own = new Set(
    removals
      .filter(({ id, node }) => isWhereItWasLeft(id) && isAsItWasLeft(id, node) && !isInWork(id))
      .map(({ id }) => id),
  )
  const builtUpon = builtUponAmong(own, covered, main)
  const staying = new Set<unknown>()
  for (const { id, parent } of removals) {
    if (staying.has(parent?.id) || builtUpon.has(id) || !own.has(id)) staying.add(id)
  }
  apply({ values: [], placements: [], removals: removals.filter(({ id }) => !staying.has(id)) })

  const content = indexContent(main.json().content)
  const step = { before: wanted, after: left, present }
  const places = [...countsAfterUndo(content, step), ...rangesAfterUndo(content, edit, step)]
  apply({ values: places, placements: [], removals: [] })
}

/** Those of a step's own new elements without which something would go that isn't the step's. */
function builtUponAmong(
  own: ReadonlySet<string>,
  covered: ReturnType<typeof coveredTopicsOf>,
  main: MainDocument,
): ReadonlySet<string> {
  const elements = main.elements()
  const summariesByTopic = new Map(
    elements.flatMap(({ id, slot, node }) => (slot === 'summaries' ? [[node.get('topicId'), id]] : [])),
  )
  /** What an element would go with: its parent, either end of a relationship, and all topics under a range. */
  function neededBy({ id, node, parent, slot }: SharedElement): readonly unknown[] {
    const topics = covered.get(id) ?? []
    return [
      parent?.id,
      ...(slot === 'relationships' ? [node.get('end1Id'), node.get('end2Id')] : []),
      ...(slot === 'summary' ? [summariesByTopic.get(id)] : []),
      ...(topics.every(topic => own.has(String(topic))) ? topics : []),
    ]
  }
  const builtUpon = new Set<string>()
  const kept = elements.filter(({ id }) => !own.has(id))
  // The list grows while it is read.
  for (const element of kept) {
    for (const needed of neededBy(element).map(id => main.index().get(String(id)))) {
      if (!needed || !own.has(needed.id) || builtUpon.has(needed.id)) continue
      builtUpon.add(needed.id)
      kept.push(needed)
    }
  }
  return builtUpon
}

/** Keys whose values say something only together: a title with another's formats would be neither one's. */
const joinedKeys = [['title', 'attributedTitle', 'titleUnedited'], ['notes'], ['image'], ['position']] as const

function holdsWhatWasLeft(present: SharedElement, former: JsonElement, { path, before }: ValueChange): boolean {
  const joined = joinedKeys.find(keys => keys.some(key => key === path[0]))
  if (!joined) return isStructurallyEqual(readValue(present.node, path), before)
  return joined.every(key => isStructurallyEqual(readValue(present.node, [key]), former.node[key]))
}

/** Answers what to call after anything that may have changed the steps. Changes among others' steps alone are silent. */
export function watchAssistantSteps({ assistantSteps }: SharedUndo, onChange: () => void): () => void {
  let known = assistantSteps()
  return () => {
    const former = known
    known = assistantSteps()
    if ([...former, ...known].some(id => id !== null) && !isStructurallyEqual(former, known)) onChange()
  }
}

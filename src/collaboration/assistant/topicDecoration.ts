import { doesExist } from '../../basics/existence'
import { isRawObject } from '../../basics/rawJson'
import type { PatchWithElements } from '../binding/documentPatch'
import { indexOf, jsonElementsOf, NON_OWN_KEYS } from '../binding/elements'

/** Gives topics a sticker or an illustration. */
export interface TopicDecorationAction {
  readonly topicIds: readonly string[]
  /** Where the topics are looked for; null: in all sheets. */
  readonly sheetId: string | null
  /** On which side of the title the picture stands. */
  readonly position: string | null
}

/** Null for what is none. */
export function parseTopicDecorationAction(payload: unknown): TopicDecorationAction | null {
  if (!isRawObject(payload) || (payload.kind !== 'sticker' && payload.kind !== 'illustration')) return null
  const { topicIds, sheetId = null, position = null } = payload
  if (!Array.isArray(topicIds) || topicIds.length === 0 || !topicIds.every(id => typeof id === 'string')) return null
  return isTextOrNull(sheetId) && isTextOrNull(position) ? { topicIds, sheetId, position } : null
}

/** Fails unless all the topics are there. */
export function makeTopicDecorationPatch(
  content: readonly unknown[],
  { topicIds, sheetId, position }: TopicDecorationAction,
  imageSource: string,
): PatchWithElements {
  const sheets = content.filter(sheet => !sheetId || (isRawObject(sheet) && sheet.id === sheetId))
  if (sheets.length === 0) throw new Error(`Sheet ${sheetId} is not in the document`)
  // Among the elements alone: a task that waits for a topic names it by an `id` too.
  const elements = indexOf(jsonElementsOf(sheets))
  const image = { src: imageSource, ...(doesExist(position) && { align: position }) }
  const shallow = topicIds.map(id => {
    const topic = elements.get(id)
    if (!topic?.parent) throw new Error(`Topic ${id} is not in the target sheet`)
    const ownValues = Object.entries(topic.node).filter(([key]) => !NON_OWN_KEYS.has(key))
    return [id, { ...Object.fromEntries(ownValues), image }] as const
  })
  return {
    documentPatch: { updatedElements: Object.fromEntries(topicIds.map(id => [id, { set: { imageSource } }])) },
    patchElements: { full: {}, shallow: Object.fromEntries(shallow) },
  }
}

const isTextOrNull = (value: unknown) => value === null || typeof value === 'string'

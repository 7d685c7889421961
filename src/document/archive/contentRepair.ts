import { type DeepWalk, runDeepWalk } from '../../basics/deepWalk'
import { doesExist } from '../../basics/existence'
import { isRawObject, listOf, type RawObject } from '../../basics/rawJson'

/** The ids that elements have now, by those that they had in the damaged content; of several the first. */
type MendedIds = Map<string, string>

/**
 * Mends parsed content so that it can be read: every id once, summaries and relationships pointing at elements that
 * exist. What cannot be mended is dropped. Fails when no sheet with a root topic is left.
 */
export function repairContent(content: unknown, newId: () => string): readonly RawObject[] {
  const repair = new ContentRepair(newId)
  const sheets = mendedOf(listOf(content), sheet => repair.sheet(sheet))
  if (sheets.length === 0) throw new Error('data exception.')
  return sheets
}

class ContentRepair {
  private readonly ids: MendedIds = new Map()
  private readonly doubledIds = new Set<string>()
  /** Where relationships of the present sheet may end: at its topics, boundaries and zones. */
  private ends: MendedIds = new Map()
  private readonly takenSummaryTopics = new Set<string>()
  private readonly newId: () => string

  constructor(newId: () => string) {
    this.newId = newId
  }

  sheet(value: unknown): RawObject | null {
    const sheet = this.claim(value)
    this.ends = new Map()
    const mended: Record<string, unknown> = { ...sheet }
    if (doesExist(sheet.rootTopic)) mended.rootTopic = this.topic(sheet.rootTopic)
    // Zones come before the relationships, which may end at them.
    if (doesExist(sheet.zones)) mended.zones = listOf(sheet.zones).map(zone => this.claim(zone, this.ends))
    if (doesExist(sheet.relationships)) {
      mended.relationships = mendedOf(listOf(sheet.relationships), member => this.relationship(member))
    }
    const { legend } = sheet
    if (isRawObject(legend) && Array.isArray(legend.markers) && legend.markers.length === 0) {
      mended.legend = { ...legend, markers: {} }
    }
    return doesExist(sheet.rootTopic) ? mended : null
  }

  /** The first element with an id keeps it, every later one gets a fresh id. The listings learn of it as well. */
  private claim(value: unknown, ...listings: readonly MendedIds[]): RawObject & { readonly id: string } {
    const copy = { ...(isRawObject(value) ? value : {}) }
    const oldId = typeof copy.id === 'string' ? copy.id : this.newId()
    const isDoubled = this.ids.has(oldId)
    if (isDoubled) this.doubledIds.add(oldId)
    const id = isDoubled || oldId === '' ? this.newId() : oldId
    for (const ids of [this.ids, ...listings]) if (!ids.has(oldId)) ids.set(oldId, id)
    return { ...copy, id }
  }

  private topic(value: unknown): RawObject {
    const topic = this.claim(value, this.ends)
    runDeepWalk(this.branch(topic))
    return topic
  }

  /** Mends what hangs on a topic, in its place. */
  private *branch(topic: Record<string, unknown>): DeepWalk {
    const summaryTopics: MendedIds = new Map()
    if (doesExist(topic.children)) {
      const children: Record<string, unknown> = isRawObject(topic.children) ? { ...topic.children } : {}
      for (const kind of ['attached', 'detached', 'callout', 'summary']) {
        if (!doesExist(children[kind])) continue
        const listings = kind === 'summary' ? [this.ends, summaryTopics] : [this.ends]
        const topics: RawObject[] = []
        for (const child of listOf(children[kind])) {
          const mended = this.claim(child, ...listings)
          topics.push(mended)
          yield this.branch(mended)
        }
        children[kind] = topics
      }
      topic.children = children
    }
    if (doesExist(topic.boundaries)) {
      topic.boundaries = listOf(topic.boundaries).map(boundary => this.claim(boundary, this.ends))
    }
    if (doesExist(topic.summaries)) {
      topic.summaries = mendedOf(listOf(topic.summaries), summary => this.summary(summary, summaryTopics))
    }
  }

  private summary(value: unknown, summaryTopics: MendedIds): RawObject | null {
    const summary = this.claim(value)
    // An id that several elements had means the topic that this summary stands beside.
    const topicId = mendedReference(
      summary.topicId,
      this.doubledIds.has(String(summary.topicId)) ? summaryTopics : this.ids,
    )
    if (topicId === null || this.takenSummaryTopics.has(topicId)) return null
    this.takenSummaryTopics.add(topicId)
    return { ...summary, topicId }
  }

  private relationship(value: unknown): RawObject | null {
    const relationship = this.claim(value)
    const end1Id = mendedReference(relationship.end1Id, this.ends)
    const end2Id = mendedReference(relationship.end2Id, this.ends)
    return end1Id !== null && end2Id !== null ? { ...relationship, end1Id, end2Id } : null
  }
}

/** The present id of the element that a reference names, which may be a number; null when there is none. */
const mendedReference = (id: unknown, ids: MendedIds): string | null =>
  typeof id === 'string' || typeof id === 'number' ? (ids.get(String(id)) ?? null) : null

/** What is left of the elements: those that cannot be mended yield null. */
const mendedOf = (elements: readonly unknown[], mend: (element: unknown) => RawObject | null): readonly RawObject[] =>
  elements.map(mend).filter(element => element !== null)

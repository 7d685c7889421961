import { type DeepWalk, runDeepWalk } from '../deepWalk'
import { isPresent, isRawObject, listOf, type RawObject } from '../rawJson'

type ElementKind = 'sheet' | 'topic' | 'boundary' | 'summary' | 'relationship' | 'zone'

/** One element that used an id of the damaged content, with the id that it has now. */
type Claim = { readonly kind: ElementKind; readonly sheetId: string; readonly newId: string }

const relationshipEndKinds: ReadonlySet<ElementKind> = new Set(['topic', 'boundary', 'zone'])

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
  private readonly claims = new Map<string, Claim[]>()
  private readonly takenSummaryTopics = new Set<string>()
  private readonly newId: () => string

  constructor(newId: () => string) {
    this.newId = newId
  }

  sheet(value: unknown): RawObject | null {
    const sheet = this.claim(value, 'sheet', null)
    const sheetId = sheet.id
    const mended: Record<string, unknown> = { ...sheet }
    if (isPresent(sheet.rootTopic)) mended.rootTopic = this.topic(sheet.rootTopic, sheetId)
    // Zones come before the relationships, which may end at them.
    if (isPresent(sheet.zones)) mended.zones = listOf(sheet.zones).map(zone => this.claim(zone, 'zone', sheetId))
    if (isPresent(sheet.relationships)) {
      mended.relationships = mendedOf(listOf(sheet.relationships), member => this.relationship(member, sheetId))
    }
    const { legend } = sheet
    if (isRawObject(legend) && Array.isArray(legend.markers) && legend.markers.length === 0) {
      mended.legend = { ...legend, markers: {} }
    }
    return isPresent(sheet.rootTopic) ? mended : null
  }

  /** The first element with an id keeps it, every later one gets a fresh id. */
  private claim(value: unknown, kind: ElementKind, sheetId: string | null): RawObject & { readonly id: string } {
    const copy = { ...(isRawObject(value) ? value : {}) }
    const oldId = typeof copy.id === 'string' ? copy.id : this.newId()
    const earlier = this.claims.get(oldId)
    const id = earlier || oldId === '' ? this.newId() : oldId
    const claim = { kind, sheetId: sheetId ?? id, newId: id }
    if (earlier) earlier.push(claim)
    else this.claims.set(oldId, [claim])
    return { ...copy, id }
  }

  private topic(value: unknown, sheetId: string): RawObject {
    const topic = this.claim(value, 'topic', sheetId)
    runDeepWalk(this.branch(topic, sheetId))
    return topic
  }

  /** Mends what hangs on a topic, in its place. */
  private *branch(topic: Record<string, unknown>, sheetId: string): DeepWalk {
    let summaryTopicIds: readonly string[] = []
    if (isPresent(topic.children)) {
      const children: Record<string, unknown> = isRawObject(topic.children) ? { ...topic.children } : {}
      for (const kind of ['attached', 'detached', 'callout', 'summary']) {
        if (!isPresent(children[kind])) continue
        const topics: { readonly id: string }[] = []
        for (const child of listOf(children[kind])) {
          const mended = this.claim(child, 'topic', sheetId)
          topics.push(mended)
          yield this.branch(mended, sheetId)
        }
        children[kind] = topics
        if (kind === 'summary') summaryTopicIds = topics.map(({ id }) => id)
      }
      topic.children = children
    }
    if (isPresent(topic.boundaries)) {
      topic.boundaries = listOf(topic.boundaries).map(boundary => this.claim(boundary, 'boundary', sheetId))
    }
    if (isPresent(topic.summaries)) {
      topic.summaries = mendedOf(listOf(topic.summaries), summary => this.summary(summary, sheetId, summaryTopicIds))
    }
  }

  private summary(value: unknown, sheetId: string, summaryTopicIds: readonly string[]): RawObject | null {
    const summary = this.claim(value, 'summary', sheetId)
    const claims = this.claimsOf(summary.topicId)
    const claim =
      claims.length > 1
        ? claims.find(({ sheetId: owner, newId }) => owner === sheetId && summaryTopicIds.includes(newId))
        : claims[0]
    if (!claim || this.takenSummaryTopics.has(claim.newId)) return null
    this.takenSummaryTopics.add(claim.newId)
    return { ...summary, topicId: claim.newId }
  }

  private relationship(value: unknown, sheetId: string): RawObject | null {
    const relationship = this.claim(value, 'relationship', sheetId)
    const end1Id = this.relationshipEnd(relationship.end1Id, sheetId)
    const end2Id = this.relationshipEnd(relationship.end2Id, sheetId)
    return end1Id !== null && end2Id !== null ? { ...relationship, end1Id, end2Id } : null
  }

  private relationshipEnd(end: unknown, sheetId: string): string | null {
    const claim = this.claimsOf(end).find(
      ({ kind, sheetId: owner }) => owner === sheetId && relationshipEndKinds.has(kind),
    )
    return claim?.newId ?? null
  }

  private claimsOf(id: unknown): readonly Claim[] {
    if (typeof id !== 'string' && typeof id !== 'number') return []
    return this.claims.get(String(id)) ?? []
  }
}

/** What is left of the elements: those that cannot be mended yield null. */
const mendedOf = (elements: readonly unknown[], mend: (element: unknown) => RawObject | null): readonly RawObject[] =>
  elements.map(mend).filter(element => element !== null)

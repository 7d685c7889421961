import { requireArgumentKind, requireValue } from '../../../basics/existence'
import { newElementId } from '../../../basics/randomId'
import type { SummaryPatch, TopicPatch } from '../../repository/patches'
import { ExtensiblePatchEditor, PatchEditor } from '../patchEditor'
import { BoundaryBuilder } from './boundaryBuilder'
import { RelationshipBuilder } from './relationshipBuilder'

/** A page needs some twenty seconds to show so many new topics. A text that would make more of them becomes a single one. */
export const MOST_NEW_TOPICS = 100_000

/** New topics, alone or with what spans them; ranges count in `topics`. A cloned fragment is one of these. */
export type NewTopics = readonly TopicBuilder[] | NewTopicsWithAssociations

export interface NewTopicsWithAssociations {
  readonly topics?: readonly TopicBuilder[]
  readonly boundaries?: readonly BoundaryBuilder[]
  readonly summaries?: readonly SummaryBuilder[]
  readonly relationships?: readonly RelationshipBuilder[]
}

export class TopicBuilder extends ExtensiblePatchEditor<TopicPatch> {
  private readonly summaryPatch: SummaryPatch | null

  /** A summary patch as seed gives a builder for the summary's topic. */
  constructor(seed?: Partial<TopicPatch> | SummaryPatch | null) {
    if (seed && 'topic' in seed) {
      super(requireValue(seed.topic))
      this.summaryPatch = seed as SummaryPatch
    } else {
      super({ ...seed, id: seed?.id ?? newElementId() })
      this.summaryPatch = null
    }
  }

  children(children: NewTopics): this {
    const { topics, ...associations } = topicPatchesOf(children)
    this.patch.children = topics
    this.patch.childrenAssociations = associations
    return this
  }

  detachedChildren(children: NewTopics): this {
    const { topics, ...associations } = topicPatchesOf(children)
    this.patch.detachedChildren = topics
    this.patch.detachedChildrenAssociations = associations
    return this
  }

  callout(topic: TopicBuilder): this {
    this.patch.callout = requireArgumentKind(topic, TopicBuilder).patch
    return this
  }

  boundaries(boundaries: readonly BoundaryBuilder[]): this {
    this.patch.boundaries = patchesOf(boundaries, BoundaryBuilder)
    return this
  }

  summaries(summaries: readonly SummaryBuilder[]): this {
    this.patch.summaries = patchesOf(summaries, SummaryBuilder)
    return this
  }

  /** The summary whose topic this is. Both builders share the topic: changes through either show in the other. */
  asSummary(): SummaryBuilder {
    return new SummaryBuilder(this.summaryPatch ?? { topic: this.patch })
  }
}

export class SummaryBuilder extends PatchEditor<SummaryPatch> {
  constructor(seed?: Partial<SummaryPatch> | null) {
    super({ ...seed, id: seed?.id ?? newElementId(), topic: seed?.topic ?? new TopicBuilder().patch })
  }

  topic(topic: TopicBuilder): this {
    this.patch.topic = requireArgumentKind(topic, TopicBuilder).patch
    return this
  }

  rangeStart(index: number): this {
    this.patch.rangeStart = index
    return this
  }

  rangeEnd(index: number): this {
    this.patch.rangeEnd = index
    return this
  }

  asTopic(): TopicBuilder {
    return new TopicBuilder(this.patch)
  }
}

/** The patches of new topics and of what spans them. */
export function topicPatchesOf(children: NewTopics) {
  const { topics, boundaries, summaries, relationships }: NewTopicsWithAssociations = isList(children)
    ? { topics: children }
    : children
  return {
    topics: patchesOf(topics, TopicBuilder),
    boundaries: patchesOf(boundaries, BoundaryBuilder),
    summaries: patchesOf(summaries, SummaryBuilder),
    relationships: patchesOf(relationships, RelationshipBuilder),
  }
}

/** The patches of builders, which must all be of the given class. */
export function patchesOf<Builder extends { readonly patch: object }>(
  builders: readonly Builder[] | null | undefined,
  kind: new () => Builder,
): Builder['patch'][] {
  return (builders ?? []).map(builder => requireArgumentKind(builder, kind).patch)
}

function isList(children: NewTopics): children is readonly TopicBuilder[] {
  return Array.isArray(children)
}

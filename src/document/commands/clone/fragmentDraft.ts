/*
 * Collects the patches of a copy in progress, together with the new ids, the resource paths and
 * the references that can't be translated yet. Cloning code registers each new id and pushes the
 * patches into the public lists. Links and task dependencies may point at topics that are copied
 * later, so they are kept aside until `finish`, which rewrites them with the full id map and then
 * wraps the patches in builders.
 */
import { referencesInNote, resourcePathOf } from '../../archive/entryPaths'
import { makeNameRecord, ownEntryOf } from '../../repository/access'
import type { ExtensionRecord, JsonObject, NameRecord, TopicElement } from '../../repository/elements'
import type {
  BoundaryPatch,
  RelationshipPatch,
  SheetPatch,
  SummaryPatch,
  TopicPatch,
  ZonePatch,
} from '../../repository/patches'
import { normalizeTaskAttributes, type TaskDependency } from '../../schedule/taskAttributes'
import { ExtensionProviders } from '../../vocabulary/extensionIds'
import { BoundaryBuilder } from '../builders/boundaryBuilder'
import { RelationshipBuilder } from '../builders/relationshipBuilder'
import { SheetBuilder } from '../builders/sheetBuilder'
import { SummaryBuilder, TopicBuilder } from '../builders/topicBuilder'
import { ZoneBuilder } from '../builders/zoneBuilder'
import type { ClonedFragment, ZoneRelativePositions } from './clonedFragment'

const TOPIC_LINK_PREFIX = 'korva:#'

/** What cloning writes into until every element has its new id. */
export class FragmentDraft {
  readonly sheets: SheetPatch[] = []
  readonly topics: TopicPatch[] = []
  readonly boundaries: BoundaryPatch[] = []
  readonly summaries: SummaryPatch[] = []
  readonly relationships: RelationshipPatch[] = []
  readonly zones: ZonePatch[] = []
  /**
   * Registering an old id again replaces its new id, so references lead to the latest copy.
   */
  readonly idMap = new Map<string, string>()
  /** Old id to index, for each member of `topics`. */
  readonly indexInTopics = new Map<string, number>()
  zoneRelativePositions: ZoneRelativePositions | null = null

  /** Old ids of what has been copied since the last call of `noteNewCopies`. */
  private noted = new Set<string>()
  private readonly resources = new Set<string>()
  /**
   * Holds the copies and not their sources, since `finish` changes `href` on these very objects.
   */
  private readonly topicLinks: TopicPatch[] = []
  private readonly taskDependencies: {
    readonly topic: TopicPatch
    readonly dependencies: readonly TaskDependency[]
  }[] = []

  register(oldId: string, newId: string): void {
    this.idMap.set(oldId, newId)
    this.noted.add(oldId)
  }

  /** Answers a set that from now on takes in the old id of everything that is copied. */
  noteNewCopies(): ReadonlySet<string> {
    // A new set rather than a cleared one: a set handed out earlier keeps its contents and merely
    // stops growing.
    this.noted = new Set()
    return this.noted
  }

  collectResource(reference: string | null | undefined): void {
    // An absent or empty reference, or one for which `resourcePathOf` finds no path, adds nothing.
    // Callers can therefore pass any reference without checking it first.
    const path = reference ? resourcePathOf(reference) : null
    if (path !== null) this.resources.add(path)
  }

  collectExtensionResources(extensions: NameRecord<ExtensionRecord> | undefined): void {
    for (const { resources } of Object.values(extensions ?? {})) {
      for (const resource of resources ?? []) this.collectResource(resource)
    }
  }

  /** Notes what a copied topic refers to; `finish` turns it to the copies. */
  collectReferences(source: TopicElement, copy: TopicPatch): void {
    this.collectResource(source.imageSource)
    // An `href` may name a resource or a topic, so it is looked at here and again below for the
    // topic prefix.
    this.collectResource(source.href)
    for (const reference of referencesInNote(source.notes?.html)) this.collectResource(reference)
    this.collectExtensionResources(source.extensions)
    if (source.href?.startsWith(TOPIC_LINK_PREFIX)) this.topicLinks.push(copy)
    const task = normalizeTaskAttributes(ownEntryOf(source.extensions, ExtensionProviders.Task))
    // The dependencies are kept as normalised from the source, still with old ids, because the
    // topics they name may not have been copied yet.
    if (Array.isArray(task?.dependencies) && task.dependencies.length > 0) {
      this.taskDependencies.push({ topic: copy, dependencies: task.dependencies })
    }
  }

  finish(): ClonedFragment {
    // Both loops must run after the last `register`; a topic copied later would be taken for one
    // that was left out.
    for (const topic of this.topicLinks) this.remapTopicLink(topic)
    for (const { topic, dependencies } of this.taskDependencies) this.remapTaskDependencies(topic, dependencies)
    return {
      sheets: this.sheets.map(patch => new SheetBuilder(patch)),
      topics: this.topics.map(patch => new TopicBuilder(patch)),
      boundaries: this.boundaries.map(patch => new BoundaryBuilder(patch)),
      summaries: this.summaries.map(patch => new SummaryBuilder(patch)),
      relationships: this.relationships.map(patch => new RelationshipBuilder(patch)),
      zones: this.zones.map(patch => new ZoneBuilder(patch)),
      idMap: this.idMap,
      resources: [...this.resources],
      zoneRelativePositions: this.zoneRelativePositions,
    }
  }

  /** A link to a topic that was not copied keeps naming the original. */
  private remapTopicLink(topic: TopicPatch): void {
    // What follows the prefix is the old topic id. If a was copied as n7, a link ending in a now
    // ends in n7.
    const newId = this.idMap.get(topic.href?.slice(TOPIC_LINK_PREFIX.length) ?? '')
    if (newId !== undefined) topic.href = TOPIC_LINK_PREFIX + newId
  }

  /** A dependency on a topic that was not copied is dropped. */
  private remapTaskDependencies(topic: TopicPatch, dependencies: readonly TaskDependency[]): void {
    const extension: ExtensionRecord | null = ownEntryOf(topic.extensions, ExtensionProviders.Task)
    if (extension === null) return
    // When none of the topics depended on was copied, the result is an empty list, which still
    // replaces the old one.
    const remapped = dependencies.flatMap(dependency => {
      const id = this.idMap.get(dependency.id)
      return id === undefined ? [] : [{ ...dependency, id } as JsonObject]
    })
    // `cloneTopic` spreads the stored fields without copying deeper, so the patch shares its
    // extension objects with the repository. Content and extension are therefore built anew;
    // writing into them would change the original topic.
    const content: JsonObject = { ...(extension.content as JsonObject), dependencies: remapped }
    topic.extensions = makeNameRecord(topic.extensions)
    topic.extensions[ExtensionProviders.Task] = { ...extension, content }
  }
}

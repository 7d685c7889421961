import type { Link } from 'mdast'
import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import type { KorvaSheet } from '../archive/nodes/sheet'
import { KorvaTopic } from '../archive/nodes/topic'
import { PendingContent } from './pendingContent'

/** A picture, formula, quote or task waits in a topic of its own, the holder, until it is clear that the owner can take it. */
export interface TopicPair {
  readonly owner: KorvaTopic
  readonly holder: KorvaTopic
}

/** A zone whose end is still to come. */
export interface ZoneInfo {
  /** The ids of its topics and inner zones. */
  readonly items: Set<string>
  frame?: { readonly position: Point; readonly size: Size }
}

/**
 * The working state of one import. What is read stays pending, and goes to the innermost open topic at fixed moments:
 * so one title can be put together from many runs and paragraphs.
 */
export class Context {
  /** The open topics, the innermost last. */
  readonly topicStack: KorvaTopic[] = []
  /** 1 for "#", of the topics that were headings. */
  readonly headingDepths = new Map<KorvaTopic, number>()
  readonly listTypeStack: ('ordered' | 'unordered')[] = []
  readonly zoneInfoStack: ZoneInfo[] = []
  pending = new PendingContent()
  /** To whom the next picture, formula, quote or task belongs: as a rule the topic that was opened last. */
  owner: KorvaTopic

  // What is tidied up after the walk
  readonly parentTopicsOfSublists = new Set<KorvaTopic>()
  readonly parentTopicsOfTables = new Set<KorvaTopic>()
  readonly topicPairsOfImages: TopicPair[] = []
  readonly topicPairsOfMaths: TopicPair[] = []
  readonly topicPairsOfBlockquotes: TopicPair[] = []
  readonly topicPairsOfTaskInfos: TopicPair[] = []
  readonly links: Link[] = []

  /** Whether it is too late for a paragraph to become the root's title. */
  leadingParagraphParsed = false
  /** A heading that was a numbered item: the items after it go below it, until the next list begins. */
  currentHeadingInListTopic: KorvaTopic | null = null
  /** From the first zone on, headings at the top are floating topics. */
  handlingDetachedTopics = false

  constructor(
    readonly sheet: KorvaSheet,
    /** The text that the nodes' positions refer to. */
    readonly source: string,
  ) {
    this.owner = sheet.rootTopic
  }

  pushTopic(topic: KorvaTopic): KorvaTopic {
    this.topicStack.push(topic)
    this.owner = topic
    return topic
  }

  popTopic(): KorvaTopic | undefined {
    return this.topicStack.pop()
  }

  currentTopic(): KorvaTopic {
    return this.topicStack.at(-1) ?? this.sheet.rootTopic
  }

  parentOfCurrentTopic(): KorvaTopic {
    return this.currentTopic().parent ?? this.sheet.rootTopic
  }

  /** Opens the root unless a topic is open. Answers the outermost open topic. */
  ensureRootTopic(): KorvaTopic {
    return this.topicStack[0] ?? this.pushTopic(this.sheet.rootTopic)
  }

  /** Commits what is pending, and opens a new child of the current topic. */
  openChildTopic(): KorvaTopic {
    this.commitDanglingTopicAndReset()
    return this.pushTopic(this.currentTopic().addAttachedTopic(new KorvaTopic()))
  }

  /** Commits what is pending to the current topic, which is then no longer open. */
  closeTopic(): void {
    this.commitDanglingTopicAndReset()
    this.popTopic()
  }

  /** Commits what is pending, and makes a holder below the current topic. A holder is never open. */
  addHolder(pairs: TopicPair[]): KorvaTopic {
    this.commitDanglingTopicAndReset()
    const current = this.currentTopic()
    // The head of a table's column is open without being in the tree; its table is the owner.
    const parent = current.parent || current.isCentralTopic ? current : this.owner
    const holder = parent.addAttachedTopic(new KorvaTopic())
    pairs.push({ owner: this.owner, holder })
    return holder
  }

  /** Floating topics hang on the root, or on its only child, which will become the root. */
  isValidAsParentTopicForDetachedTopics(topic: KorvaTopic): boolean {
    const [bottom, second] = this.topicStack
    return topic === bottom || (topic === second && bottom?.attachedTopics.length === 1 && !bottom.detachedTopics[0])
  }

  isInAnyList(): boolean {
    return this.listTypeStack.length > 0
  }

  isInNestedList(): boolean {
    return this.listTypeStack.length > 1
  }

  isInOrderedList(): boolean {
    return this.listTypeStack.at(-1) === 'ordered'
  }

  currentZoneInfo(): ZoneInfo | undefined {
    return this.zoneInfoStack.at(-1)
  }

  pushAssociatedIdForCurrentZoneInfo(id: string): void {
    this.currentZoneInfo()?.items.add(id)
  }

  /** Text for which no topic is open becomes a child of the root; whatever else is pending then is dropped. */
  commitDanglingTopicAndReset(): void {
    const { pending } = this
    this.pending = new PendingContent()
    if (this.topicStack.length > 0) pending.commitTopic(this.currentTopic())
    else if (pending.hasText()) {
      this.owner = this.sheet.rootTopic.addAttachedTopic(new KorvaTopic())
      pending.commitTopic(this.owner)
    }
  }
}

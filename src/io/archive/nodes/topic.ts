/*
 * Holds a topic tree with its notes and pictures, and writes it as nested JSON. Importers fill a
 * topic through its add and set methods; afterwards two walks go down the same four lists of child
 * topics. `prepareToBuild` hands over attached files, and `toJSON` writes the content with links
 * to them. A resource has its name from its construction on, so both walks agree on it whichever
 * runs first.
 */
import type { Point } from '../../../basics/geometry/point'
import {
  type GetContent,
  jsonListOf,
  KorvaNode,
  KorvaResource,
  type RegisterFile,
  type Serializable,
  unlessEmpty,
} from './node'
import { KorvaStyleNode } from './style'

/** A run of a title, with its own styles by `KorvaStyleKey`. */
export interface KorvaTitleSpan {
  readonly text: string
  readonly [styleKey: string]: string
}

export interface KorvaTopicExtension {
  readonly provider: string
  readonly content: unknown
}

/**
 * Besides its own JSON a summary must give its topic, which is written among the children of the
 * topic that owns the summary.
 */
type KorvaSummary = Serializable & { readonly rootTopic: KorvaTopic }

export class KorvaTopic extends KorvaStyleNode {
  title = ''
  attributedTitle: readonly KorvaTitleSpan[] = []
  titleUnedited = true
  class?: string
  structureClass?: string
  attachedTopics: KorvaTopic[] = []
  detachedTopics: KorvaTopic[] = []
  calloutTopics: KorvaTopic[] = []
  summaries: KorvaSummary[] = []
  markers: Serializable[] = []
  boundaries: Serializable[] = []
  labels: string[] = []
  extensions: KorvaTopicExtension[] = []
  notes?: KorvaNotes
  notesDisplay?: string
  /** An address, or an attached file. */
  href?: string | KorvaResource
  image?: KorvaImage
  /**
   * A link back up the tree. It must stay out of `toJSON`, since parent and child would otherwise
   * contain each other.
   */
  parent?: KorvaTopic
  position?: Point
  customWidth?: number
  /**
   * Known only to the objects in memory; `toJSON` does not write it.
   */
  isCentralTopic = false

  addAttachedTopic(topic: KorvaTopic): KorvaTopic {
    return this.adopt(topic, this.attachedTopics)
  }

  addDetachedTopic(topic: KorvaTopic): KorvaTopic {
    return this.adopt(topic, this.detachedTopics)
  }

  /**
   * Keeps the given point itself, where `setPosition` makes a copy; a later change to that point
   * moves the callout. Without a position the topic keeps the one it has.
   */
  addCalloutTopic(topic: KorvaTopic, position?: Point): KorvaTopic {
    if (position) topic.position = position
    return this.adopt(topic, this.calloutTopics)
  }

  /**
   * Sets both directions of the link together. It does not take the topic out of a list that it
   * was in before, so a topic handed to two parents is written under both, with `parent` naming
   * the last.
   */
  private adopt(topic: KorvaTopic, siblings: KorvaTopic[]): KorvaTopic {
    siblings.push(topic)
    topic.setParent(this)
    return topic
  }

  /**
   * Sets the upward link alone; the topic appears in the content only once it is in one of the
   * parent's lists.
   */
  setParent(topic: KorvaTopic): void {
    this.parent = topic
  }

  setLink(href: string | KorvaResource): void {
    this.href = href
  }

  setImage(image: KorvaImage): void {
    this.image = image
  }

  setNotes(notes: KorvaNotes): void {
    this.notes = notes
  }

  setPosition(point: Point): void {
    this.position = { ...point }
  }

  addBoundary(boundary: Serializable): void {
    this.boundaries.push(boundary)
  }

  addSummary(summary: KorvaSummary): void {
    this.summaries.push(summary)
  }

  addMarker(marker: Serializable): void {
    this.markers.push(marker)
  }

  addLabel(label: string): void {
    this.labels.push(label)
  }

  /** Adds to the labels that the topic has. */
  setLabels(labels: readonly string[]): void {
    this.labels.push(...labels)
  }

  addExtension(extension: KorvaTopicExtension): void {
    this.extensions.push(extension)
  }

  /**
   * Derived on each read, so summaries added later are included.
   */
  private get summaryTopics(): KorvaTopic[] {
    return this.summaries.map(summary => summary.rootTopic)
  }

  override prepareToBuild(register: RegisterFile): void {
    if (this.href instanceof KorvaResource) this.href.prepareToBuild(register)
    this.image?.prepareToBuild(register)
    // These must be the same lists that `toJSON` writes as children. If one were left out, the
    // content would link to files of its topics that never got into the archive.
    for (const topics of [this.attachedTopics, this.detachedTopics, this.summaryTopics, this.calloutTopics]) {
      for (const topic of topics) topic.prepareToBuild(register)
    }
  }

  /**
   * Recurses through the child lists, so the result covers the whole branch. `children` is written
   * even for a leaf, as an object whose lists are all undefined.
   */
  toJSON(): object {
    return {
      id: this.id,
      attributedTitle: this.attributedTitle,
      title: this.title,
      titleUnedited: this.titleUnedited,
      class: this.class,
      structureClass: this.structureClass,
      children: {
        attached: jsonListOf(this.attachedTopics),
        detached: jsonListOf(this.detachedTopics),
        summary: jsonListOf(this.summaryTopics),
        callout: jsonListOf(this.calloutTopics),
      },
      boundaries: jsonListOf(this.boundaries),
      summaries: jsonListOf(this.summaries),
      markers: jsonListOf(this.markers),
      labels: unlessEmpty(this.labels),
      extensions: unlessEmpty(this.extensions),
      href: this.href instanceof KorvaResource ? this.href.toZuqString() : this.href,
      notes: this.notes?.toJSON(),
      notesDisplay: this.notesDisplay || undefined,
      image: this.image?.toJSON(),
      style: this.getStyleJSON(),
      position: this.position,
      customWidth: this.customWidth,
    }
  }
}

export class KorvaNotes extends KorvaNode {
  realHTMLText: string

  /** Without HTML of its own the plain text is stored as HTML too, unescaped: pass both for text from outside. */
  constructor(
    public plainText: string,
    realHTMLText?: string,
  ) {
    super()
    // An empty HTML text counts as none too. With only 'abc' given, both forms hold 'abc'.
    this.realHTMLText = realHTMLText || plainText
  }

  /** Leaves the HTML as it is. */
  setPlainText(text: string): void {
    this.plainText = text
  }

  toJSON() {
    return { realHTML: { content: this.realHTMLText }, plain: { content: this.plainText } }
  }
}

export class KorvaImage extends KorvaNode {
  /**
   * The constructor sets either this or `src`, depending on whether there is content to pack.
   */
  file?: KorvaResource
  src?: string
  width?: number
  height?: number
  isMathJaxImage?: boolean

  /** With `getContent` the picture travels inside the archive and `source` is its file name; without, its address. */
  constructor(
    source: string,
    readonly getContent?: GetContent,
  ) {
    super()
    if (getContent) this.file = new KorvaResource(source, getContent, 'binary')
    else this.src = source
  }

  /**
   * A picture given by address has no file and registers nothing.
   */
  override prepareToBuild(register: RegisterFile): void {
    this.file?.prepareToBuild(register)
  }

  toJSON() {
    const { width, height, isMathJaxImage } = this
    // The file's link goes before the address. A packed 'a.png' is thus referred to by its new
    // name in the resources folder, which ends in '.png', and not by 'a.png'.
    return { src: this.file?.toZuqString() ?? this.src, width, height, isMathJaxImage }
  }
}

/*
 * Models one sheet as mutable objects that turn themselves into plain JSON data. Topics live in
 * the tree under the root topic, while relationships and zones lie beside it and refer to their
 * members by id alone. Nothing here checks those ids, so an id must stay as it is once something
 * refers to it. Files take a separate path, from the topic tree to the callback given to
 * `prepareToBuild`.
 */
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import { randomId } from '../../../basics/randomId'
import { jsonListOf, type RegisterFile, unlessEmpty } from './node'
import { KorvaStyleNode, KorvaTheme } from './style'
import { KorvaTopic } from './topic'

export class KorvaSheet extends KorvaStyleNode {
  class = 'sheet'
  title = 'Map'
  topicOverlapping: string | null = null
  rootTopic: KorvaTopic = Object.assign(new KorvaTopic(), { isCentralTopic: true })
  extensions = new KorvaExtensions()
  theme = new KorvaTheme()
  customMarkerGroups: object[] = []
  relationships: KorvaRelationship[] = []
  zones: KorvaZone[] = []

  /**
   * A floating topic is stored as a detached child of the root topic, so it is written and
   * prepared for the build along with the root's tree.
   */
  addFloatingTopic(topic: KorvaTopic): KorvaTopic {
    return this.rootTopic.addDetachedTopic(topic)
  }

  addRelationship(relationship: KorvaRelationship): KorvaRelationship {
    this.relationships.push(relationship)
    return relationship
  }

  addZone(zone: KorvaZone): KorvaZone {
    this.zones.push(zone)
    return zone
  }

  /**
   * Asking the root topic is enough, because relationships, zones and extensions hold no files
   * here.
   */
  override prepareToBuild(register: RegisterFile): void {
    this.rootTopic.prepareToBuild(register)
  }

  /**
   * Empty lists become `undefined` and vanish from the text, whereas a `topicOverlapping` of null
   * is written as null.
   */
  toJSON() {
    return {
      id: this.id,
      class: this.class,
      title: this.title,
      topicOverlapping: this.topicOverlapping,
      rootTopic: this.rootTopic.toJSON(),
      customMarkerGroups: unlessEmpty(this.customMarkerGroups),
      extensions: this.extensions.toJSON(),
      theme: this.theme.toJSON(),
      relationships: jsonListOf(this.relationships),
      zones: jsonListOf(this.zones),
      style: this.getStyleJSON(),
    }
  }
}

export class KorvaRelationship extends KorvaStyleNode {
  lineEndPoints?: object
  controlPoints?: object
  flexibleControlPoints?: object

  constructor(
    public end1Id: string,
    public end2Id: string,
    public title = '',
  ) {
    super()
  }

  toJSON() {
    return {
      id: this.id,
      end1Id: this.end1Id,
      end2Id: this.end2Id,
      titleUnedited: true,
      style: this.getStyleJSON(),
      title: this.title,
      lineEndPoints: this.lineEndPoints,
      controlPoints: this.controlPoints,
      flexibleControlPoints: this.flexibleControlPoints,
    }
  }
}

export class KorvaZone extends KorvaStyleNode {
  /** The ids of the topics and zones that it holds. */
  items: string[] = []
  position?: Point
  size?: Size

  constructor(public title = '') {
    super()
  }

  setPosition(point: Point): void {
    // A copy, so that the caller may go on changing its own point.
    this.position = { ...point }
  }

  setSize(size: Size): void {
    this.size = { ...size }
  }

  /**
   * Ids keep the order in which they are added, and a repeated id is listed twice.
   */
  addAssociatedId(id: string): string {
    this.items.push(id)
    return id
  }

  toJSON() {
    const { id, title, items, position, size } = this
    return { id, style: this.getStyleJSON(), title, items, position, size }
  }
}

export class KorvaExtension {
  constructor(
    readonly id: string,
    readonly provider: string,
    readonly content?: object,
  ) {}
}

/** The extensions of a sheet, by ids that are never written. */
export class KorvaExtensions {
  /**
   * A Map keeps the order of adding, which is the order in the written list. Two extensions of the
   * same provider can stand side by side, since the key is a random id.
   */
  readonly extensions = new Map<string, KorvaExtension>()

  addExtension(provider: string, content?: object): KorvaExtension {
    const extension = new KorvaExtension(randomId(), provider, content)
    this.extensions.set(extension.id, extension)
    return extension
  }

  removeExtension(extension: KorvaExtension): void {
    this.extensions.delete(extension.id)
  }

  toJSON() {
    // An extension without content is written with an empty object, because spreading `undefined`
    // gives no members.
    return Array.from(this.extensions.values(), ({ provider, content }) => ({ provider, content: { ...content } }))
  }
}

import { type Point, translate } from '../../basics/geometry/point'
import type { Vector } from '../../basics/geometry/vector'
import type { RelationshipEndFigure } from '../figures/relationshipFigure'
import type { TopicFigure } from '../figures/topicFigure'
import type { ReusabilityHelper } from '../store/reusability'
import { placeFigure, type UnplacedTopicFigure } from './placedFigure'

/** One topic on the sheet, with what was made of it for the latest figure of the sheet. */
interface Place {
  anchorPoint: Point
  subtopics: readonly PlacedSubtopic[]
  unplacedFigure: UnplacedTopicFigure | null
  figure: TopicFigure | null
}

interface PlacedSubtopic {
  readonly id: string
  /** From the anchor point of the parent to that of the topic. */
  readonly offset: Vector
}

/**
 * Where all visible topics stand. A topic that is added moves half of the map: its branches are moved here by plain
 * additions, as records of the store they would take longer than all the rest of the run.
 */
export class TopicPlaces {
  private readonly places = new Map<string, Place>()
  /** Whether any topic has moved since the latest figures were placed. */
  private hasMoved = false
  private unplacedFigures: ReadonlyMap<string, UnplacedTopicFigure> | null = null
  private placedFigures: ReadonlyMap<string, TopicFigure> = new Map()

  constructor(private readonly store: Pick<ReusabilityHelper, 'track' | 'invalidate'>) {}

  /** Makes the running computation depend on the place. */
  anchorPointOf(topicId: string): Point {
    this.store.track('topicPlace', topicId, { whileRead: true })
    return this.placeOf(topicId).anchorPoint
  }

  /** Answers whether the topic stood elsewhere, or nowhere, before. */
  move(topicId: string, anchorPoint: Point): boolean {
    const place = this.places.get(topicId)
    if (!place) {
      this.places.set(topicId, { anchorPoint, subtopics: [], unplacedFigure: null, figure: null })
    } else {
      const { x, y } = place.anchorPoint
      if (Object.is(x, anchorPoint.x) && Object.is(y, anchorPoint.y)) return false
      place.anchorPoint = anchorPoint
    }
    this.hasMoved = true
    this.store.invalidate('topicPlace', topicId)
    return true
  }

  setSubtopics(topicId: string, subtopics: readonly PlacedSubtopic[]): void {
    this.placeOf(topicId).subtopics = subtopics
  }

  /** Has the branch of a topic that was moved follow it; nothing else in it may have changed. */
  moveSubtopics(topicId: string): void {
    const { anchorPoint, subtopics } = this.placeOf(topicId)
    for (const { id, offset } of subtopics) if (this.move(id, translate(anchorPoint, offset))) this.moveSubtopics(id)
  }

  /** Puts the figures of all visible topics in their places. What is as it was is the same object. */
  place(figures: ReadonlyMap<string, UnplacedTopicFigure>): ReadonlyMap<string, TopicFigure> {
    if (figures === this.unplacedFigures && !this.hasMoved) return this.placedFigures
    this.unplacedFigures = figures
    this.hasMoved = false
    const placed = new Map<string, TopicFigure>()
    for (const [id, unplacedFigure] of figures) {
      const place = this.placeOf(id)
      const { anchorPoint } = place
      if (!place.figure || place.unplacedFigure !== unplacedFigure || place.figure.anchorPoint !== anchorPoint) {
        place.unplacedFigure = unplacedFigure
        place.figure = placeFigure(unplacedFigure, anchorPoint)
      }
      placed.set(id, place.figure)
    }
    if (this.places.size > placed.size) for (const id of this.places.keys()) if (!placed.has(id)) this.places.delete(id)
    this.placedFigures = placed
    return placed
  }

  private placeOf(topicId: string): Place {
    const place = this.places.get(topicId)
    if (!place) throw new Error(`Topic ${topicId} has no place yet`)
    return place
  }
}

/** Relationships aim at the middle of the node. */
export function topicEndFigure({
  topicId,
  anchorPoint,
  node,
  viewAttributes,
}: Pick<TopicFigure, 'topicId' | 'anchorPoint' | 'node' | 'viewAttributes'>): RelationshipEndFigure {
  return {
    endId: topicId,
    anchorPoint: translate(node.nodeConnectiveAnchorPoint, anchorPoint),
    boundingPath: node.nodeConnectiveBoundingPath,
    isOutOfScope: viewAttributes.isOutOfScope,
  }
}

import { BoundaryBuilder } from './boundaryBuilder'
import { RelationshipBuilder } from './relationshipBuilder'
import { SummaryBuilder, TopicBuilder } from './topicBuilder'
import { ZoneBuilder } from './zoneBuilder'

/** Hands out builders of new elements, so that a caller who has a document or a mutation needs no import. */
export abstract class BuilderFactory {
  Topic(): TopicBuilder {
    return new TopicBuilder()
  }

  Relationship(): RelationshipBuilder {
    return new RelationshipBuilder()
  }

  Boundary(): BoundaryBuilder {
    return new BoundaryBuilder()
  }

  Summary(): SummaryBuilder {
    return new SummaryBuilder()
  }

  Callout(): TopicBuilder {
    return new TopicBuilder()
  }

  Zone(): ZoneBuilder {
    return new ZoneBuilder()
  }
}

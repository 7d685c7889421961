import type { Point } from '../../basics/geometry/point'
import type { LazyTopicFigure, TopicFigure } from '../figures/topicFigure'
import { reuseUnlessMembersChanged } from '../store/unchangedParts'

type Members = Omit<TopicFigure, 'anchorPoint' | 'supplementaries'>

/** All of a topic's figure but where it stands. What surrounds the topic may still have to be computed. */
export interface UnplacedTopicFigure extends Pick<LazyTopicFigure, 'lateSupplementaries'> {
  readonly members: Members
}

const LATE_SUPPLEMENTARIES = Symbol('late supplementaries')

interface WithLateSupplementaries {
  readonly [LATE_SUPPLEMENTARIES]: LazyTopicFigure['lateSupplementaries']
}

/** One for all figures: engines keep objects with accessors of their own as tables, which are slow to read. */
const SUPPLEMENTARIES: PropertyDescriptor & ThisType<WithLateSupplementaries> = {
  enumerable: true,
  get() {
    return this[LATE_SUPPLEMENTARIES].value
  },
}

export function placeFigure({ members, lateSupplementaries }: UnplacedTopicFigure, anchorPoint: Point): TopicFigure {
  const figure: Members & Partial<TopicFigure> = { ...members, anchorPoint }
  Object.defineProperty(figure, LATE_SUPPLEMENTARIES, { value: lateSupplementaries })
  return Object.defineProperty(figure, 'supplementaries', SUPPLEMENTARIES) as TopicFigure
}

/** Answers the former figure if nothing in it has changed. Has the surroundings computed only when all else is equal. */
export function reuseUnplacedFigure<Value>(former: unknown, next: Value): Value {
  if (!isUnplaced(former) || !isUnplaced(next)) return next
  if (reuseUnlessMembersChanged(former.members, next.members) !== former.members) return next
  // It is of the kind of `next`.
  return former.lateSupplementaries.value === next.lateSupplementaries.value ? (former as Value) : next
}

const isUnplaced = (value: unknown): value is UnplacedTopicFigure =>
  typeof value === 'object' && value !== null && 'lateSupplementaries' in value

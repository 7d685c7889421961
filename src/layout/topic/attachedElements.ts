import type { InsetsByTopicId } from '../figures/branch'
import type { TopicContext } from '../figures/topicContext'
import type { ReusabilityHelper } from '../store/reusability'
import type { TopicStageContext } from './storedTopicFigure'

type Registration = (context: TopicStageContext, elementId: string, store: ReusabilityHelper) => void

/** What the stages of a run do for one kind of element that hangs on a topic. */
export interface AttachedElementStages {
  readonly registerModelAttributes: Registration
  readonly registerStyleComputations: Registration
  readonly registerEstimatedLayout: Registration
  readonly registerCoordinatedLayout: Registration
  readonly registerValidatedLayout: Registration
  readonly registerSupplementaries: Registration
}

/** The boundaries and summaries of topics, which are laid out together with them; a kind that is absent is left out. */
export interface AttachedElements {
  readonly boundaries?: AttachedElementStages & {
    /** Before the covered topics have a place: only the size of the title counts. */
    readonly registerInitializedLayout: Registration
  }
  /** By the ids of their summary topics. */
  readonly summaries?: AttachedElementStages & {
    readonly computeMargins: (context: TopicContext) => InsetsByTopicId
  }
}

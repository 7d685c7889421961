/*
 * Deletes the selected zones, their topics or both, as the options ask. The request is refused
 * during an edit session, or when a selected zone or a branch of the topics is locked.
 */
import { unique } from '../../basics/lists'
import type { ExecutorFactory } from '../context/executor'
import { hasBranchesLocked } from '../context/lockedBranches'
import {
  collectAllOrNone,
  makeRequestMutationFactory,
  notInEditSession,
  selectedUnlockedZones,
} from '../context/requestContext'
import { elementsOf } from '../context/sheetChanges'
import { removeTopics } from '../topics/deletion'

export interface ZoneDeletionOptions {
  /** Only what is in the zones goes. */
  readonly retainZones?: boolean
  /** Only the zones themselves go. */
  readonly retainContent?: boolean
}

/** Deletes the selected zones with their topics. */
export const makeExecutorForDeletingSelectedZones: ExecutorFactory<void, ZoneDeletionOptions> =
  makeRequestMutationFactory(
    collectAllOrNone(notInEditSession, selectedUnlockedZones),
    ({ input, options }, [, zones]) => {
      const { retainZones, retainContent }: ZoneDeletionOptions = options
      const contentOf = (id: string) => input.sheet.query({ id })?.asZone()?.associatedTopics ?? []
      // A topic that two of the zones share is listed once.
      const topics = retainContent ? [] : unique(zones.flatMap(contentOf))
      // With both options set there are no topics and no zones to remove, so the command is
      // refused.
      if ((retainZones && topics.length === 0) || hasBranchesLocked(topics, options)) return null
      return () => {
        const emptied = removeTopics(input.sheet, topics)
        // The topics are gone by now, and the zones are taken from the sheet that is left.
        const sheet = retainZones ? emptied : (elementsOf(emptied, zones).asZones()?.remove() ?? emptied)
        return { ...input, sheet, selection: null, pointerTarget: null }
      }
    },
  )

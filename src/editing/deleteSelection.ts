import { makeExecutorForRemovingSelectedImages } from './content/images'
import { makeExecutorForRemovingEmbeds, makeExecutorForRemovingLinkPreviews } from './content/links'
import { firstExecutableMutationFactoryFrom } from './context/executor'
import { makeExecutorForDeletingSelectedBoundaries } from './elements/boundaries'
import { makeExecutorForDeletingSelectedMatrixHeads } from './elements/matrixHeads'
import { makeExecutorForDeletingSelectedRelationships } from './elements/relationships'
import { makeExecutorForDeletingSelectedZones } from './elements/zones'
import { makeExecutorForDeletingSelectedTopics } from './topics/deletion'

/** Deletes what is selected, of whatever kind. */
export const makeExecutorForDeletingSelectedObjects = firstExecutableMutationFactoryFrom([
  makeExecutorForDeletingSelectedMatrixHeads,
  makeExecutorForDeletingSelectedRelationships,
  makeExecutorForDeletingSelectedBoundaries,
  makeExecutorForRemovingSelectedImages,
  makeExecutorForRemovingEmbeds,
  makeExecutorForRemovingLinkPreviews,
  makeExecutorForDeletingSelectedTopics,
  makeExecutorForDeletingSelectedZones,
])

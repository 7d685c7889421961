import { makeExecutorForRemovingSelectedImages } from './content/images'
import { makeExecutorForRemovingEmbeds, makeExecutorForRemovingLinkPreviews } from './content/links'
import { firstExecutableMutationFactoryFrom } from './context/executor'
import { makeExecutorForDeletingSelectedBoundaries } from './elements/boundaries'
import { makeExecutorForDeletingSelectedRelationships } from './elements/relationships'
import { makeExecutorForDeletingSelectedZones } from './elements/zones'
import { makeExecutorForDeletingSelectedMatrixHeads } from './matrix/matrixHeads'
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

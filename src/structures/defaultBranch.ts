import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import { computeConnectionGroup } from './connections/connectionGroups'
import { makeFoldButtonGroup, makeUnfoldButtonGroup } from './connections/foldButtons'
import { computeChildOffsetsAlongSecondary } from './placement/standardBranch'

/** Stands behind all structures: what their topics get where no structure has an answer of its own. */
export function makeDefaultBranchExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      branch: context => computeChildOffsetsAlongSecondary(context),
      supplementaries: {
        foldButtonGroup: makeFoldButtonGroup,
        unfoldButtonGroup: makeUnfoldButtonGroup,
        connectionGroup: computeConnectionGroup,
      },
    },
  }
}

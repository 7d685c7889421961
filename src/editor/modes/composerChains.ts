/*
 * Puts together the composers of supporting views, in one chain for an editable map and a shorter
 * one for reading. Both show the collaborators, through the same list; only the editable one adds
 * comments, their dragging and snap targets. The order within a chain is the order of drawing.
 */
import {
  makeSupportingViewComposerForCommentDragPreviews,
  makeSupportingViewComposerForCommentDroppingTopics,
  makeSupportingViewComposerForComments,
} from '../../collaboration/comments/badges'
import {
  makeSupportingViewComposerForCollaborativeBoundary,
  makeSupportingViewComposerForCollaborativeLegend,
  makeSupportingViewComposerForCollaborativeRelationship,
  makeSupportingViewComposerForCollaborativeTopic,
} from '../../collaboration/presence/collaboratorOutlines'
import { makeSupportingViewComposerForCollaboratorInformation } from '../../collaboration/presence/nameTags'
import {
  makeDefaultSupportingViewComposerForMobileClient,
  makeReadonlySupportingViewComposer,
} from '../../interaction/compositions/defaultComposers'
import { chainSupportingViewComposers, type SupportingViewComposer } from '../../interaction/handling/supportingViews'
import { makeSupportingViewComposerForTopicSnapTargets } from '../../interaction/topics/dragging/snapGuidelines'
import { matrixPlusButtonConfig } from './chainOptions'

// Later views are drawn on top. Of cursors and of what is to be revealed, the first counts.

export function makeEditableComposer(): SupportingViewComposer {
  // Collaborator outlines lie above the default views, comments above those, and the snap targets
  // of a dragged topic above everything else.
  return chainSupportingViewComposers([
    makeDefaultSupportingViewComposerForMobileClient({ matrixPlusButton: matrixPlusButtonConfig }),
    ...makeCollaboratorComposers(),
    makeSupportingViewComposerForComments(),
    makeSupportingViewComposerForCommentDragPreviews(),
    makeSupportingViewComposerForCommentDroppingTopics(),
    makeSupportingViewComposerForTopicSnapTargets(),
  ])
}

export function makeReadOnlyComposer(): SupportingViewComposer {
  // The readonly composer comes first, so that collaborators are drawn over it.
  return chainSupportingViewComposers([makeReadonlySupportingViewComposer(), ...makeCollaboratorComposers()])
}

function makeCollaboratorComposers(): readonly SupportingViewComposer[] {
  // Name tags come last of these, so an outline can't cover them. The spread in both chains keeps
  // this order.
  return [
    makeSupportingViewComposerForCollaborativeTopic(),
    makeSupportingViewComposerForCollaborativeRelationship(),
    makeSupportingViewComposerForCollaborativeBoundary(),
    makeSupportingViewComposerForCollaborativeLegend(),
    makeSupportingViewComposerForCollaboratorInformation(),
  ]
}

/*
 * Joins the composers of the views that lie over a map, such as outlines, handles and buttons,
 * into a single composer. There is a large set for editing and a small one for reading. The
 * options are used once, while the list is built: they leave composers out or hand them zoom
 * limits and sizes. What depends on the current state is worked out later, whenever the joined
 * composer is called. A change of options therefore needs a new composer.
 */
import { filterNonNullable } from '../../basics/existence'
import { type Size, sizeOf } from '../../basics/geometry/size'
import {
  DefaultMobileSupportingRoundButtonConfiguration,
  type SupportingRoundButtonConfiguration,
} from '../../toolkit/vocabulary/supportingButtons'
import { makeSupportingViewComposerForInfoButtonOutline } from '../contents/infoButtons'
import { makeSupportingViewComposerForLabelHighlight } from '../contents/labels'
import { makeSupportingViewComposerForMovingLegend } from '../contents/legend'
import {
  makeSupportingViewComposerForLinkPreviewOutlines,
  makeSupportingViewComposerForMapLinkPreviewOpenButtonOutline,
} from '../contents/linkCards'
import { makeSupportingViewComposerForMarkerPreview } from '../contents/markers'
import { makeSupportingViewComposerForTaskButtonPreview } from '../contents/taskParts'
import { makeSupportingViewComposerForInboundDrop } from '../drops/inboundDrop'
import { chainSupportingViewComposers, type SupportingViewComposer } from '../handling/supportingViews'
import {
  makeSupportingViewComposerForImageDropIndicator,
  makeSupportingViewComposerForMovingTopicImage,
} from '../images/imageMoving'
import {
  makeSupportingViewComposerForImageResizeHandles,
  makeSupportingViewComposerForImageResizePreview,
} from '../images/imageResizing'
import { makeSupportingViewComposerForSelectedImages } from '../images/imageSelection'
import { makeSupportingViewComposerForSelectedGridCell } from '../matrix/gridCells'
import { makeSupportingViewComposerForMatrixCellPreselection } from '../matrix/matrixCells'
import {
  makeSupportingViewComposerForMovingMatrixHeads,
  makeSupportingViewComposerForSelectedMatrixHeads,
} from '../matrix/matrixHeads'
import { makeSupportingViewComposerForMatrixPlusButtons } from '../matrix/plusButtons'
import {
  makeSupportingViewComposerForBoundaryResizeHandles,
  makeSupportingViewComposerForSelectedBoundaries,
} from '../ranges/boundaries'
import {
  type BoundaryTitleButtonConfiguration,
  makeSupportingViewComposerForAddingBoundaryTitleButton,
} from '../ranges/boundaryTitleButton'
import {
  makeSupportingViewComposerForSelectedSummaries,
  makeSupportingViewComposerForSummaryResizeHandles,
} from '../ranges/summaries'
import { makeSupportingViewComposerForRelationshipControlPoints } from '../relationships/controlPointHandles'
import { makeSupportingViewComposerForSelectedRelationships } from '../relationships/relationshipSelection'
import { makeSupportingViewComposerForCenteringOnSelection } from '../selection/centering'
import { makeSupportingViewComposerForSelectionBox } from '../selection/selectionBox'
import {
  makeSupportingViewComposerForRevealingSelectedTopic,
  makeSupportingViewComposerForSelectedTopics,
} from '../selection/topicOutlines'
import { makeSupportingViewComposerForViewOpacity } from '../supportingViews/viewOpacity'
import {
  makeSupportingViewComposerForAddTopicButtons,
  makeSupportingViewComposerForCompactFoldButton,
} from '../topics/addTopicButtons'
import { makeSupportingViewComposerForDraggedTopics } from '../topics/dragging/draggedTopics'
import { makeSupportingViewComposerForTopicDragPreview } from '../topics/dragging/dropPreview'
import { makeSupportingViewComposerForTopicFoldButtons } from '../topics/foldButtons'
import { makeSupportingViewComposerForTopicResizeCursor } from '../topics/topicResizing'

/** Buttons whose option is absent aren't drawn. */
export interface DefaultComposerOptions {
  /**
   * Used for editing and for reading alike. The request handlers take a limit of the same name,
   * and the two should be given the same value, so that the buttons drawn are those that can be
   * tapped.
   */
  readonly minZoomScaleForEnablingBranchFoldingButton?: number
  /**
   * One limit for three things: the title button of boundaries, the plus buttons of a matrix and
   * the buttons that add topics.
   */
  readonly minZoomScaleForEnablingControlButton?: number
  /**
   * Takes away the drawing of the box, not the gesture. The handler for multiple selection has its
   * own option for that, so a client that wants no box sets both.
   */
  readonly preventBoxedSelection?: boolean
  /** The sizes of the two round buttons, whatever their own configurations say. */
  readonly supportingRoundButton?: { readonly buttonSize?: Size; readonly hitTestSize?: Size }
  /**
   * Its presence also brings in the compact fold button, which has no option of its own.
   */
  readonly addTopicButton?: SupportingRoundButtonConfiguration
  readonly matrixPlusButton?: SupportingRoundButtonConfiguration
  /**
   * Passed on untouched: the sizes in supportingRoundButton don't apply to this one.
   */
  readonly boundaryAddingTitleButton?: BoundaryTitleButtonConfiguration
  /**
   * Shared by the resize handles of images, boundaries and summaries and by the control points of
   * relationships. If it is absent, undefined is passed on and the size is left to those
   * composers.
   */
  readonly preferredHandleViewSize?: Size
}

/** Later views are drawn on top. Of cursors and of what is to be revealed, the first counts. */
export function makeDefaultSupportingViewComposerForMobileClient(
  options: DefaultComposerOptions = {},
): SupportingViewComposer {
  const { minZoomScaleForEnablingControlButton: minZoomScale, preferredHandleViewSize: handleSize } = options
  const { boundaryAddingTitleButton } = options
  // The sizes are settled before the list is built. A button without a configuration stays
  // undefined here, and that is what drops its composer below.
  const matrixPlusButton = roundButtonOf(options.matrixPlusButton, options)
  const addTopicButton = roundButtonOf(options.addTopicButton, options)
  // The place in this list settles what covers what, so a new composer can't simply be added at
  // the end. Outlines of selected topics and images come first and lie under the handles and
  // buttons. What moves with the pointer, such as dragged topics, a picture or the legend, comes
  // last and passes over everything else.
  const composers = [
    makeSupportingViewComposerForSelectedTopics(),
    makeSupportingViewComposerForSelectedImages(),
    makeSupportingViewComposerForLinkPreviewOutlines(),
    makeSupportingViewComposerForSelectedBoundaries(),
    makeSupportingViewComposerForSelectedRelationships(),
    makeSupportingViewComposerForSelectedSummaries(),
    makeSupportingViewComposerForViewOpacity(),
    makeSupportingViewComposerForCenteringOnSelection(),
    makeSupportingViewComposerForSelectedMatrixHeads(),
    makeSupportingViewComposerForMatrixCellPreselection(),
    makeSupportingViewComposerForTopicDragPreview(),
    makeSupportingViewComposerForImageDropIndicator(),
    makeSupportingViewComposerForInboundDrop(),
    makeSupportingViewComposerForImageResizePreview(),
    makeSupportingViewComposerForMovingMatrixHeads(),
    makeSupportingViewComposerForInfoButtonOutline(),
    makeSupportingViewComposerForMapLinkPreviewOpenButtonOutline(),
    makeSupportingViewComposerForMarkerPreview(),
    makeSupportingViewComposerForLabelHighlight(),
    makeSupportingViewComposerForTaskButtonPreview(),
    makeSupportingViewComposerForTopicFoldButtons(options.minZoomScaleForEnablingBranchFoldingButton),
    makeSupportingViewComposerForTopicResizeCursor(),
    makeSupportingViewComposerForImageResizeHandles(handleSize),
    boundaryAddingTitleButton &&
      makeSupportingViewComposerForAddingBoundaryTitleButton(boundaryAddingTitleButton, minZoomScale),
    makeSupportingViewComposerForBoundaryResizeHandles(handleSize),
    makeSupportingViewComposerForSummaryResizeHandles(handleSize),
    makeSupportingViewComposerForRelationshipControlPoints(handleSize),
    matrixPlusButton && makeSupportingViewComposerForMatrixPlusButtons(matrixPlusButton, minZoomScale),
    makeSupportingViewComposerForSelectedGridCell(),
    addTopicButton && makeSupportingViewComposerForAddTopicButtons(addTopicButton, minZoomScale),
    addTopicButton && makeSupportingViewComposerForCompactFoldButton(),
    options.preventBoxedSelection ? null : makeSupportingViewComposerForSelectionBox(),
    makeSupportingViewComposerForDraggedTopics(),
    makeSupportingViewComposerForMovingTopicImage(),
    makeSupportingViewComposerForMovingLegend(),
  ]
  // An absent button leaves undefined in the list and a prevented box leaves null, and both are
  // taken out here. A new condition has to yield one of these two as well, because false is
  // neither and would stay in the list.
  return chainSupportingViewComposers(filterNonNullable(composers))
}

/**
 * Gives a button its final sizes and returns undefined for an absent one. The sizes come after the
 * spread of the button, so its own are replaced even if supportingRoundButton is missing: the
 * defaults then apply.
 */
function roundButtonOf(
  button: SupportingRoundButtonConfiguration | undefined,
  { supportingRoundButton: sizes = {} }: DefaultComposerOptions,
): SupportingRoundButtonConfiguration | undefined {
  // Separates the area that reacts to touch from the drawn size, because each falls back to its
  // default on its own. With a buttonSize of 30 by 30 and no hitTestSize, the button is drawn at
  // 30 by 30 and keeps the default touch area.
  const { hitTestSize, ...size } = DefaultMobileSupportingRoundButtonConfiguration
  return button && { ...button, ...sizeOf(sizes.buttonSize ?? size), hitTestSize: sizes.hitTestSize ?? hitTestSize }
}

/** No outlines and no handles. */
export function makeReadonlySupportingViewComposer({
  minZoomScaleForEnablingBranchFoldingButton,
}: Pick<DefaultComposerOptions, 'minZoomScaleForEnablingBranchFoldingButton'> = {}): SupportingViewComposer {
  // Both composers are unconditional, so there is nothing to filter. The selected topic is still
  // brought into view, though no outline marks it.
  return chainSupportingViewComposers([
    makeSupportingViewComposerForRevealingSelectedTopic(),
    makeSupportingViewComposerForTopicFoldButtons(minZoomScaleForEnablingBranchFoldingButton),
  ])
}

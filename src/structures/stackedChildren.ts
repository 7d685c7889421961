import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import type { DropIndicatorContext } from '../layout/figures/topicContext'
import type { GroupView } from '../toolkit/view/viewRecord'
import { dropIndicatorForBranch } from './dropping/dropIndicators'
import { computeDropTargetsForBranch, primaryDirectionOf } from './dropping/dropTargets'
import { navigationThroughChildren, type SecondaryDirectionRule } from './navigation'
import { computeChildOffsetsAlongSecondary, type StandardBranchOptions } from './placement/standardBranch'
import { type answeringFor, unexpectedPrimaryDirection } from './structureFamily'

type StackingChoices = Pick<
  StandardBranchOptions,
  'contentAlign' | 'ignoresBaselineSnapping' | 'computeCustomAnchorPoint'
>

/**
 * For structures whose children stand in one column beside their topic, or in one row below or above it: places them,
 * and lets topics be dropped among them and the arrow keys lead through them. In which direction a topic grows, the
 * structure decides in its layout factors.
 */
export function stackedChildrenExtensions(
  inFamily: ReturnType<typeof answeringFor>,
  secondaryDirectionFor: SecondaryDirectionRule,
  choices: StackingChoices = {},
): LayoutExtensions {
  const { computeCustomAnchorPoint } = choices
  return {
    topicExtensions: {
      branch: inFamily(context =>
        computeChildOffsetsAlongSecondary(context, {
          ...choices,
          secondaryGrowthDirection: secondaryDirectionFor(primaryDirectionOf(context)),
        }),
      ),
      supplementaries: {
        dropTargets: inFamily(context =>
          computeDropTargetsForBranch(context, {
            secondaryGrowthDirection: secondaryDirectionFor(primaryDirectionOf(context)),
            computeCustomAnchorPoint,
          }),
        ),
        ...navigationThroughChildren(inFamily, secondaryDirectionFor),
      },
      dropIndicatorView: inFamily(context => dropIndicatorForStackedChildren(context, secondaryDirectionFor, choices)),
    },
  }
}

/** The indicator for one of the drop targets among children that are placed like this. */
export function dropIndicatorForStackedChildren(
  context: DropIndicatorContext,
  secondaryDirectionFor: SecondaryDirectionRule,
  { computeCustomAnchorPoint }: StackingChoices = {},
): GroupView {
  const { layoutFactors, viewAttributes } = context.topicFigure
  const { primaryGrowthDirection: primary } = layoutFactors
  if (primary === 'radial') throw unexpectedPrimaryDirection(primary, context.topicFigure)
  const secondary = secondaryDirectionFor(primary)
  const children = viewAttributes.visibleChildrenTopics
  return dropIndicatorForBranch(context, children, primary, secondary, primary, { computeCustomAnchorPoint })
}

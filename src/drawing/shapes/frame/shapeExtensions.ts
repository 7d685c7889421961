/*
 * Turns a table of shapes into layout extensions that answer for topics whose shape has an entry
 * and call `next()` for the rest. The lookup maps are built once per table and shared by all
 * topics. Most answers depend on the final `nodeShapeClass`, but whether content stands outside is
 * found from the theme. For the node itself, `nodeContentPreferredWidth` works before the content
 * has a size, and `nodeShape` then draws around the measured content; both describe the topic
 * through `settingOf`.
 */
import type { Insets } from '../../../basics/geometry/insets'
import { type Size, zeroSize } from '../../../basics/geometry/size'
import { TopicType } from '../../../document/vocabulary/topicType'
import type { LayoutExtensions } from '../../../layout/extensions/layoutExtensions'
import type { TopicContext } from '../../../layout/figures/topicContext'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import { FillPattern } from '../../../toolkit/vocabulary/patterns'
import { TopicShapeClass } from '../../../toolkit/vocabulary/shapeIds'
import { contentWidthBetweenPaddings } from './contentWidth'
import type { RecommendedStyles } from './recommendedStyles'
import { sharedOutlinesOf } from './sharedOutlines'
import { nodeShapeClassFromTheme } from './themedShapeClass'
import type { ShapeSetting, TopicNodeShape, TopicNodeShapeTable } from './topicNodeShape'

/**
 * Draws the topics whose shape is in the table, and offers its shapes in the order of `TopicShapeClass`. Topics of any
 * other shape are left to the functions that come after.
 */
export function defineTopicNodeShapes(table: TopicNodeShapeTable): LayoutExtensions {
  // Ids without an entry are dropped here, which is what makes the `!` in the next statement hold.
  const shapeClasses = Object.values(TopicShapeClass).filter(shapeClass => table[shapeClass] !== undefined)
  const shapes: ReadonlyMap<string, TopicNodeShape> = new Map(
    shapeClasses.map(shapeClass => [shapeClass, table[shapeClass]!]),
  )
  // A shape without recommendations still gets an entry, an empty one.
  const recommendedStyles: ReadonlyMap<string, RecommendedStyles> = new Map(
    Array.from(shapes, ([shapeClass, shape]) => [shapeClass, shape.recommendedStyles ?? {}]),
  )
  // Undefined for a shape outside the table; the `?.` and `??` of the callers turn that into a
  // call of `next()`.
  const shapeOf = ({ viewAttributes }: { readonly viewAttributes: Pick<TopicViewAttributes, 'nodeShapeClass'> }) =>
    shapes.get(viewAttributes.nodeShapeClass)

  return {
    registeredTopicNodeShapeClasses: shapeClasses,
    topicExtensions: {
      extendedAttributes: {
        // Can't use `shapeOf`, since this is asked before the topic has its view attributes. A
        // shape forced by a structure is therefore not seen here.
        isNodeContentOutsideNodeShape: (context, next) =>
          shapes.get(nodeShapeClassFromTheme(context))?.isNodeContentOutside ?? next(),
      },

      viewAttributes: {
        // Removes from the list of `next()` what doesn't fit the topic. Shapes that this table
        // doesn't know pass through, so that several tables can each judge their own. Under a
        // structure that fixes the shape, all shapes of this table go; for a callout, those with
        // `suitsCallouts` stay.
        availableNodeShapeClasses({ topicFigure: { modelAttributes, styleCascade } }, next) {
          const isFixedByStructure = styleCascade.shapeClass.preUserValue !== null
          if (!isFixedByStructure && modelAttributes.topicType !== TopicType.Callout) return next()
          return next().filter(shapeClass => {
            const shape = shapes.get(shapeClass)
            return shape === undefined || (!isFixedByStructure && shape.suitsCallouts)
          })
        },
        recommendedStylesForChangingNodeShapeClass: (_context, next) => {
          // In the merged map the entries of this table come last, so they win where others
          // recommend styles for the same shape.
          const ofOthers = next()
          // One map for all topics.
          return ofOthers.size === 0 ? recommendedStyles : new Map([...ofOthers, ...recommendedStyles])
        },
        availableNodeBorderLinePatterns: (context, next) => shapeOf(context)?.allowedLinePatterns ?? next(),
        // The fill color wins over a border color from the theme, but not over one from the user:
        // just `userValue` is checked.
        nodeBorderLineColor: (context, next) => {
          const followsFill =
            shapeOf(context)?.hasBorderInFillColor &&
            context.viewAttributes.nodeFillPattern !== FillPattern.None &&
            context.topicFigure.styleCascade.borderLineColor.userValue === null
          return followsFill ? context.viewAttributes.nodeFillColor : next()
        },
        // An image that isn't shown can't be reported as failed. Here and below a condition
        // decides instead of `??`, because a null source passed through `??` would bring back the
        // answer of `next()`.
        hasImageLoadingFailed: (context, next) => (shapeOf(context)?.hidesTopicImageView ? false : next()),
        imageViewSource: (context, next) => (shapeOf(context)?.hidesTopicImageView ? null : next()),
        preferredBranchConnectionTarget: (context, next) => shapeOf(context)?.preferredBranchConnectionTarget ?? next(),
        extrudesConnectionLineStart: (context, next) => shapeOf(context)?.extrudesConnectionLineStart ?? next(),
        isNodeShapeProportional: (context, next) => shapeOf(context)?.isNodeShapeProportional ?? next(),
      },

      nodeContentPreferredWidth(context, next) {
        const shape = shapeOf(context.topicFigure)
        if (!shape) return next()
        const { nodePreferredWidth, nodePreferredWidthSource, measureNodeContent } = context
        // Without a wish for the node's width there is none for its content either.
        if (!nodePreferredWidth) return null
        const computeWidth = shape.contentWidth ?? contentWidthBetweenPaddings
        // The content has no size yet, so the rule sees a `contentSize` of zero. A shape whose
        // paddings grow with its content needs a `contentWidth` of its own, as the horizontal
        // hexagon has.
        const width = computeWidth(
          {
            ...settingOf(context, context.topicFigure.viewAttributes.nodeBasePaddings),
            targetNodeWidth: nodePreferredWidth,
            preferredWidthSource: nodePreferredWidthSource,
            measureNodeContent,
          },
          shape,
        )
        // Paddings can be wider than the node: a result of -2 becomes 1, while null stays null.
        return width === null ? null : Math.max(1, width)
      },

      nodeShape(context, next) {
        const shape = shapeOf(context.topicFigure)
        if (!shape) return next()
        const setting = settingOf(context, context.nodeBasePaddings, context.nodeContentSize)
        // Topics with equal settings get the same description object, so it must not be changed
        // afterwards.
        return sharedOutlinesOf(context)(shape, setting)
      },
    },
  }
}

/**
 * Gathers all that an outline may depend on. A member added here must also be compared in
 * `isSameSetting`, or topics that differ in it would share one outline.
 */
function settingOf({ topicFigure }: TopicContext, basePaddings: Insets, contentSize: Size = zeroSize): ShapeSetting {
  const { modelAttributes, viewAttributes, layoutFactors } = topicFigure
  return {
    contentSize,
    primaryClass: modelAttributes.primaryClass,
    hasCustomWidth: modelAttributes.customWidth !== null,
    basePaddings,
    lineWidth: viewAttributes.nodeBorderLineWidth,
    isBorderHandDrawn: viewAttributes.isNodeBorderLineHandDrawn,
    nodeMinWidth: layoutFactors.nodeMinWidth,
    nodeMinHeight: layoutFactors.nodeMinHeight,
    nodeFillPattern: viewAttributes.nodeFillPattern,
    nodeBorderLinePattern: viewAttributes.nodeBorderLinePattern,
    borderOpacity: viewAttributes.nodeBorderLineColor.a,
  }
}

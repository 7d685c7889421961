import { type Insets, insetsOf } from '../../../basics/geometry/insets'
import { type Size, zeroSize } from '../../../basics/geometry/size'
import { searchContentWidth } from './contentWidthSearch'
import type { ShapeSetting, TopicNodeShape } from './topicNodeShape'

/** A node of a given width, whose content is still to be laid out. */
export interface ContentWidthRequest extends Omit<ShapeSetting, 'contentSize'> {
  readonly targetNodeWidth: number
  readonly preferredWidthSource: 'layout' | 'custom'
  /** Null as long as the texts in it are still being measured. */
  readonly measureNodeContent: (contentPreferredWidth: number) => Size | null
}

/** How wide the content may grow; null leaves it free. */
export type ContentWidthRule = (request: ContentWidthRequest, shape: TopicNodeShape) => number | null

/** For shapes whose paddings at the sides don't depend on their content. */
export const contentWidthBetweenPaddings: ContentWidthRule = (request, shape) => {
  const { left, right } = shape.paddings({ ...request, contentSize: zeroSize })
  return request.targetNodeWidth - left - right
}

export interface ContentScale {
  /** The width of the outline over that of the padded content. */
  readonly contentScaleFactor: number
  /** Room that a border of a given width takes inside the outline, and around it; half its width by default. */
  readonly paddingByLineWidth?: (lineWidth: number) => Insets
  readonly marginByLineWidth?: (lineWidth: number) => Insets
}

export const halfLineWidth = (lineWidth: number): Insets => insetsOf(lineWidth / 2)

/** For shapes that are wider than their content by a factor. */
export function contentWidthByScale({
  contentScaleFactor,
  paddingByLineWidth = halfLineWidth,
  marginByLineWidth = halfLineWidth,
}: ContentScale): ContentWidthRule {
  return ({ targetNodeWidth, basePaddings, lineWidth }) => {
    const padding = paddingByLineWidth(lineWidth)
    const margin = marginByLineWidth(lineWidth)
    const outlineWidth = targetNodeWidth - padding.left - padding.right - margin.left - margin.right
    return outlineWidth / contentScaleFactor - basePaddings.left - basePaddings.right
  }
}

/**
 * As if the outline ran right around the padded content. For shapes that need more room than that: their nodes come out
 * wider than asked, while the content has the width that belongs to the one that the user has set.
 */
export const contentWidthInsideBorder = contentWidthByScale({ contentScaleFactor: 1 })

/**
 * For shapes whose width depends on how the content wraps. Takes several measurements: only for a width that the user
 * has set, never for one that the layout suggests.
 */
export const contentWidthBySearch: ContentWidthRule = (request, shape) =>
  request.preferredWidthSource === 'custom'
    ? searchContentWidth({
        targetNodeWidth: request.targetNodeWidth,
        measureContent: request.measureNodeContent,
        nodeWidthAround: contentSize => {
          const { left, right } = shape.paddings({ ...request, contentSize })
          return left + contentSize.width + right
        },
      })
    : null

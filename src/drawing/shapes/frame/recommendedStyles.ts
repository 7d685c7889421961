import type { RecommendedStyle } from '../../../layout/figures/topicViewAttributes'
import { FillPattern, LinePattern } from '../../../toolkit/vocabulary/patterns'
import type { TopicStyleKey } from '../../../toolkit/vocabulary/styleKeys'
import { TopicClass } from '../../../toolkit/vocabulary/topicClass'

/** The style attributes that are written along with a new shape. */
export type RecommendedStyles = { readonly [Key in TopicStyleKey]?: RecommendedStyle }

const recommendBorderWidth: RecommendedStyle = ({ viewAttributes, modelAttributes: { primaryClass } }) => {
  if (viewAttributes.nodeBorderLineWidth !== 0) return null
  return primaryClass === TopicClass.CentralTopic || primaryClass === TopicClass.MainTopic ? '2' : '1'
}

const recommendSolidBorderPattern: RecommendedStyle = ({ viewAttributes }) =>
  viewAttributes.nodeBorderLinePattern === LinePattern.None ? LinePattern.Solid : null

/** A dark border where the present one would vanish in the fill. */
const recommendBorderColorAgainstFill: RecommendedStyle = ({ computedStyle }) =>
  computedStyle.borderLineColor === computedStyle.fillColor && computedStyle.fillPattern !== FillPattern.None
    ? '#000229'
    : null

/** For shapes that live by their border. */
export const visibleBorder: RecommendedStyles = {
  borderLineWidth: recommendBorderWidth,
  borderLinePattern: recommendSolidBorderPattern,
}

/** For shapes that draw parts of themselves in the color of the border. */
export const distinctBorder: RecommendedStyles = {
  ...visibleBorder,
  borderLineColor: recommendBorderColorAgainstFill,
}

/** For lines that don't surround their content. */
export const borderWithoutFill: RecommendedStyles = {
  fillPattern: () => FillPattern.None,
  ...visibleBorder,
}

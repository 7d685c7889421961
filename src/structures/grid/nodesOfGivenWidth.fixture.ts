import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'

const PADDING = 10
const LINE_HEIGHT = 20

/** Makes plain nodes as wide as the layout asks; a title that is wider takes several lines. */
export const nodesOfGivenWidth: LayoutExtensions = {
  topicExtensions: {
    nodeContent: ({ topicFigure: { layoutFactors, viewAttributes } }, next) => {
      const content = next()
      const nodeWidth = layoutFactors.nodeMinWidth ?? viewAttributes.nodeCustomWidth
      if (nodeWidth === null) return content
      const { width, height } = content.nodeContentView
      const givenWidth = nodeWidth - 2 * PADDING
      const countOfFurtherLines = Math.max(0, Math.ceil(width / givenWidth) - 1)
      const nodeContentView = {
        ...content.nodeContentView,
        width: givenWidth,
        height: height + countOfFurtherLines * LINE_HEIGHT,
      }
      return { ...content, nodeContentView }
    },
  },
}

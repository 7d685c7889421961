import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { computeTopicNodeContent } from './nodeContent'
import { expectedTitleTextView } from './title'
import { computeTopicNode } from './topicNode'

/** Draws every topic that no structure draws in its own way: belongs at the end of the list. */
export const topicNodeExtensions: LayoutExtensions = {
  topicExtensions: {
    expectedText: context => expectedTitleTextView(context),
    nodeContent: context => computeTopicNodeContent(context),
    node: context => computeTopicNode(context),
  },
}

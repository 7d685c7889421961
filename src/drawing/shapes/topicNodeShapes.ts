import { cards } from './cards'
import { defineTopicNodeShapes } from './frame/shapeExtensions'
import type { TopicNodeShapeTable } from './frame/topicNodeShape'
import { hexagons } from './hexagons'
import { marks } from './marks'
import { ovals } from './ovals'
import { rectangles } from './rectangles'
import { slantedShapes } from './slantedShapes'

/** To add a shape, copy the entry of a similar one in its file. `TopicShapeClass` gives its place in the panel. */
export const TOPIC_NODE_SHAPES: TopicNodeShapeTable = {
  ...rectangles,
  ...ovals,
  ...slantedShapes,
  ...hexagons,
  ...cards,
  ...marks,
}

/** The outlines that a topic's node can have. */
export const topicNodeShapeExtensions = defineTopicNodeShapes(TOPIC_NODE_SHAPES)

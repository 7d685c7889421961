import { cards } from './cards'
import { documents } from './documents'
import { fittedFigures } from './fittedFigures'
import { defineTopicNodeShapes } from './frame/shapeExtensions'
import type { TopicNodeShapeTable } from './frame/topicNodeShape'
import { hexagons } from './hexagons'
import { marks } from './marks'
import { ovals } from './ovals'
import { pointedBoxes } from './pointedBoxes'
import { processes } from './processes'
import { rectangles } from './rectangles'
import { references } from './references'
import { slantedShapes } from './slantedShapes'

/** To add a shape, copy the entry of a similar one in its file. `TopicShapeClass` gives its place in the panel. */
export const TOPIC_NODE_SHAPES: TopicNodeShapeTable = {
  ...rectangles,
  ...ovals,
  ...slantedShapes,
  ...hexagons,
  ...cards,
  ...marks,
  ...pointedBoxes,
  ...fittedFigures,
  ...processes,
  ...documents,
  ...references,
}

/** The outlines that a topic's node can have. */
export const topicNodeShapeExtensions = defineTopicNodeShapes(TOPIC_NODE_SHAPES)

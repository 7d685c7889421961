/*
 * Checks which hand-drawn options a topic ends up with once the rules of this folder are
 * registered as layout extensions. Each test styles a single root topic through stylingWith and
 * reads the resulting view attributes. Covered are the border options by shape, the joints where
 * the pen is lifted, the roughness of branch lines by family and class, and plain lines.
 */
import { expect, it } from 'vitest'
import { zeroInsets } from '../../basics/geometry/insets'
import { walkPath } from '../../basics/geometry/pathWalk'
import type { Point } from '../../basics/geometry/point'
import { expandSize } from '../../basics/geometry/size'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { documentOf, sheet, sheetOf } from '../../document/commands/testDocument.fixture'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { styledTopicsOf } from '../../layout/topic/styledTopics.fixture'
import { BranchConnectionClass, TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { describeTopicNodeShape, type ShapeSetting } from '../shapes/frame/topicNodeShape'
import { TOPIC_NODE_SHAPES } from '../shapes/topicNodeShapes'
import { makeHandDrawnRoughnessForBraceMap, makeHandDrawnRoughnessForMap } from './branchLineRoughness'
import { handDrawnBaseOptions } from './handDrawnOptions'
import { makeHandDrawnConfigRules, makeHandDrawnSealPointRules } from './handDrawnRules'

function stylingWith(style: Partial<TopicBuilder['patch']>, structureFamily: string) {
  const root = new TopicBuilder({ id: 'root', title: 'root', ...style })
  // Stands in for a real structure: it answers the family without calling next(), so the roughness
  // rules see exactly the name that the test passes in.
  const family: LayoutExtensions = {
    registeredLinePatterns: ['solid', 'handdrawn-solid'],
    topicExtensions: { extendedAttributes: { structureFamily: () => structureFamily } },
  }
  // Only the map and the brace map have roughness rules here, so topics of other families fall
  // through to the value beneath the extensions.
  const extensions = [
    family,
    makeHandDrawnSealPointRules(),
    makeHandDrawnRoughnessForMap(),
    makeHandDrawnRoughnessForBraceMap(),
    makeHandDrawnConfigRules(),
  ]
  return styledTopicsOf(sheetOf(documentOf(sheet('sheet', root))), { extensions }).topic('root').viewAttributes
}

it.each<[keyof typeof TopicShapeClass, object]>([
  ['RoundedRect', { disableMultiStroke: false, skipedSealPoints: [6], smoothLinkPoint: true }],
  ['DoubleQuote', { disableMultiStroke: true, skipedSealPoints: [], smoothLinkPoint: false }],
  ['Star', { disableMultiStroke: false, skipedSealPoints: [8, 11, 14], smoothLinkPoint: false }],
])('the border of the shape %s is drawn in its own way', (shape, ownOptions) => {
  const style = { shapeClass: TopicShapeClass[shape], borderLinePattern: 'handdrawn-solid' }
  // The whole object is compared, so the base options must come through unchanged wherever the
  // shape has no option of its own. RoundedRect, for one, turns the base's disableMultiStroke from
  // true to false.
  expect(stylingWith(style, 'map').nodeBorderHandDrawnConfig).toEqual({ ...handDrawnBaseOptions(), ...ownOptions })
})

it.each<[shape: keyof typeof TopicShapeClass, corners: readonly string[]]>([
  ['Star', ['0.50,0.84', '0.24,0.64', '0.33,0.31']],
  ['Cloud', ['0.20,1.00', '0.21,0.36', '0.81,0.44', '0.83,1.00']],
  ['Heart', ['0.50,0.15', '0.51,0.99']],
  ['Shield', ['0.50,0.00', '0.00,0.15', '0.50,1.00', '1.00,0.15']],
])('the pen is lifted at corners of the shape %s', (shape, corners) => {
  const shapeClass = TopicShapeClass[shape]
  // With no base paddings and no line width, the outline depends on the shape and the content size
  // alone. The cast is needed because only these three settings are given.
  const { path, paddings } = describeTopicNodeShape(TOPIC_NODE_SHAPES[shapeClass]!, {
    contentSize: { width: 100, height: 40 },
    basePaddings: zeroInsets,
    lineWidth: 0,
  } as ShapeSetting)
  const { width, height } = expandSize({ width: 100, height: 40 }, paddings)
  // Positions are fractions of the node's size, so the expected corners read as places in the
  // shape: 0.50,0.00 is the middle of the top edge.
  const startOf = ({ x, y }: Point) => `${(x / width).toFixed(2)},${(y / height).toFixed(2)}`
  // Each segment yields its start point, which makes the position in this list the index of the
  // stroke. Inserting or removing a segment in a shape shifts the indexes behind it, and its open
  // joints must follow.
  const strokes = walkPath(path, { line: startOf, cubic: startOf })
  // No line pattern is set: the open joints depend on the shape alone, not on whether the border
  // is hand-drawn.
  const { nodeBorderLineHandDrawnBrokenLine } = stylingWith({ shapeClass }, 'map')
  expect(nodeBorderLineHandDrawnBrokenLine.map(index => strokes[index])).toEqual(corners)
})

// An unknown class takes 1 in the map, by the fallback of its table, but 0.5 in the brace map,
// which has one number for all classes. The timeline has no rule here, so even RoundedFold gets 1
// and not the map's 0.8.
it.each<[family: string, lineClass: string, roughness: number]>([
  ['map', BranchConnectionClass.RoundedFold, 0.8],
  ['map', 'unknown', 1],
  ['brace-map', 'unknown', 0.5],
  ['timeline', BranchConnectionClass.RoundedFold, 1],
])('the lines of the family %s and the class %s have the roughness %d', (family, lineClass, roughness) => {
  const { connectionLineHandDrawnConfig } = stylingWith({ lineClass, linePattern: 'handdrawn-solid' }, family)
  expect(connectionLineHandDrawnConfig).toMatchObject({ roughness, disableMultiStroke: false, preserveVertices: true })
})

it('lines that are not hand-drawn need no options', () => {
  // Without a hand-drawn pattern the rules call next(), and the empty objects come from there.
  const { nodeBorderHandDrawnConfig, connectionLineHandDrawnConfig } = stylingWith({}, 'map')
  expect([nodeBorderHandDrawnConfig, connectionLineHandDrawnConfig]).toEqual([{}, {}])
})

/*
 * Checks how rects nested in a topic's node reach sheet coordinates, which parts of a topic count
 * as opaque, how rects grow for borders and tiles, and where a line crosses an outline. The topic
 * is made by hand with small offsets at each level, so the expected numbers can be added up.
 */
import { describe, expect, it } from 'vitest'
import { pathForRect } from '../../basics/geometry/path'
import type { TopicFigure } from '../figures/topicFigure'
import {
  absoluteBoundsOfNodeSubview,
  absoluteBoundsOfTopicImage,
  absoluteBoundsOfTopicInfoButton,
  absoluteBoundsOfTopicLabel,
  borderOuterBounds,
  computeContentRenderableArea,
  connectionPointOnBoundingPath,
  opaqueBoundsOfTopic,
} from './figureBounds'

const image = { id: 'image', type: 'image', src: '', x: 2, y: 3, width: 8, height: 6 }
/**
 * Each view's place is relative to its parent, so the image lies at 10 + 2, 5 + 3 within the node.
 */
const content = { id: 'content', type: 'group', x: 10, y: 5, subviews: [image] }

/**
 * The cast hides that only some fields of a topic are filled in: a function under test that starts
 * to read another one needs it added here.
 */
function topicWith(fields: { fillPattern?: string; nodeContent?: object; isOutOfScope?: boolean } = {}): TopicFigure {
  return {
    anchorPoint: { x: 100, y: 200 },
    node: {
      nodeView: { id: 'node', type: 'group', x: -50, y: -20, width: 100, height: 40, subviews: [content] },
      labelGroup: {
        labelViews: new Map([['urgent', { id: 'l', type: 'group', x: -50, y: 25, width: 30, height: 10 }]]),
        ellipsisView: null,
      },
    },
    nodeContent: {
      measuredImageView: image,
      linkPreviewView: null,
      embedView: null,
      infoButtonView: null,
      ...fields.nodeContent,
    },
    viewAttributes: { isOutOfScope: fields.isOutOfScope ?? false },
    computedStyle: { fillPattern: fields.fillPattern ?? 'none' },
  } as unknown as TopicFigure
}

describe('rects in sheet coordinates', () => {
  it('follow a view through its node', () => {
    // Anchor, node, content and image add up: 100 - 50 + 10 + 2 = 62 and 200 - 20 + 5 + 3 = 188.
    const place = { x: 62, y: 188, width: 8, height: 6 }
    expect(absoluteBoundsOfTopicImage(topicWith())).toEqual(place)
    expect(absoluteBoundsOfNodeSubview(topicWith(), 'image')).toEqual(place)
    expect(absoluteBoundsOfNodeSubview(topicWith(), 'unknown')).toEqual({ x: 50, y: 180, width: 0, height: 0 })
    // A missing button gives the zero rect at the sheet's origin, unlike the unknown id above,
    // which gives the node's origin.
    expect(absoluteBoundsOfTopicInfoButton(topicWith())).toEqual({ x: 0, y: 0, width: 0, height: 0 })
  })

  it('find labels outside of the node', () => {
    // Labels are relative to the anchor point and not to the node: 100 - 50 = 50 and 200 + 25 =
    // 225.
    expect(absoluteBoundsOfTopicLabel(topicWith(), 'urgent')).toEqual({ x: 50, y: 225, width: 30, height: 10 })
    expect(absoluteBoundsOfTopicLabel(topicWith())).toBeNull()
  })

  it('tell what of a topic hides the ground', () => {
    const node = { x: 50, y: 180, width: 100, height: 40 }
    // Both have to be null, since the placeholder is used when there is no image.
    const bare = { measuredImageView: null, imageFallbackPlaceholderView: null }
    // The topic has no fill, but its image is enough to make the whole node count as well.
    expect(opaqueBoundsOfTopic(topicWith())).toEqual([node, { x: 62, y: 188, width: 8, height: 6 }])
    expect(opaqueBoundsOfTopic(topicWith({ nodeContent: bare }))).toEqual([])
    expect(opaqueBoundsOfTopic(topicWith({ nodeContent: bare, fillPattern: 'solid' }))).toEqual([node])
    expect(opaqueBoundsOfTopic(topicWith({ isOutOfScope: true }))).toEqual([])
  })

  it('grow to the outer edge of a border', () => {
    const figure = { viewAttributes: { nodeBorderLineWidth: 4 } }
    // Half of the border's 4 lies outside on each side, so 10 becomes 2 + 10 + 2 = 14.
    expect(borderOuterBounds({ x: 0, y: 0, width: 10, height: 10 }, figure)).toEqual({
      x: -2,
      y: -2,
      width: 14,
      height: 14,
    })
  })

  it.each([
    [
      { x: 0, y: 0, width: 100, height: 50 },
      { x: 0, y: 0, width: 150, height: 100 },
    ],
    [
      { x: -10, y: 5, width: 20, height: 20 },
      { x: -50, y: 0, width: 100, height: 50 },
    ],
  ])('grow to whole tiles', (rect, expected) => {
    // An edge right on a tile's border takes in the next tile: 100 / 50 + 1 = 3 tiles, or 150. In
    // the second case x runs from -50 to 50, a width of 100.
    expect(computeContentRenderableArea(rect, 50)).toEqual(expected)
  })
})

it('finds where a line leaves an outline', () => {
  // The outline is relative to the anchor point, so its right edge lies at 100 - 50 + 100 = 150 on
  // the sheet.
  const end = { anchorPoint: { x: 100, y: 100 }, boundingPath: pathForRect({ x: -50, y: -20, width: 100, height: 40 }) }
  const crossing = connectionPointOnBoundingPath(end, { x: 300, y: 100 })
  expect(crossing?.x).toBeCloseTo(150)
  expect(crossing?.y).toBeCloseTo(100)
  // The point is 20 from the anchor and the edge 50, so the line ends before it crosses.
  expect(connectionPointOnBoundingPath(end, { x: 120, y: 100 })).toBeNull()
})

/*
 * Checks the wedge that joins a callout to its topic: its corners, the view around it, and the
 * cases of an unusual border, a callout right on its topic and missing input. Coordinates are
 * those of the callout, whose middle is the origin.
 */
import { describe, expect, it } from 'vitest'
import { pathForRect } from '../../../basics/geometry/path'
import { rectCenteredAt } from '../../../basics/geometry/rect'
import type { TopicFigure } from '../../figures/topicFigure'
import { computeCalloutConnectionGroup } from './calloutConnection'

const color = { r: 1, g: 2, b: 3, a: 1 }

/**
 * Builds a node of 100 by 40 around the origin, so its outline runs from -20 to 20 vertically. The
 * path of the node shape starts at its own top left corner instead. `nodeShape` adds to or
 * replaces members of that shape.
 */
function contextOf(calloutOffset: object | null, nodeShape: object = {}) {
  const rect = rectCenteredAt({ x: 0, y: 0 }, { width: 100, height: 40 })
  const outline = pathForRect(rect)
  const node = {
    nodeView: { id: 'topic-node', type: 'group', subviews: [], ...rect },
    nodeConnectiveAnchorPoint: { x: 0, y: 0 },
    nodeConnectiveBoundingPath: outline,
    nodeShape: { path: pathForRect({ x: 0, y: 0, width: 100, height: 40 }), ...nodeShape },
  }
  const figure = {
    node,
    nodeContent: { nodeContentView: { id: 'content' } },
    branch: { calloutOffset },
    modelAttributes: { topicType: 'callout' },
    viewAttributes: { calloutConnectionShapeFillColor: color, usesNodeContentAsCalloutTargetBounds: false },
  } as unknown as TopicFigure
  // The same figure serves as callout and as parent, so both have the same size.
  return { topicId: 'c', topicFigure: figure, parentTopicFigure: () => figure }
}

describe('the wedge of a callout', () => {
  it('points from the callout to the outline of its topic', () => {
    const group = computeCalloutConnectionGroup(contextOf({ x: 0, y: -100 }))
    const [tip, left, right, close] = group?.calloutConnectionShape.path ?? []
    // The callout lies 100 above its topic, so seen from the callout the topic's middle is at 100
    // and its upper edge at 100 - 20 = 80.
    expect(tip).toEqual({ moveTo: { x: 0, y: 80 } })
    expect(close).toBe('close')
    const corners = [left, right].map(command => (command as { lineTo: { x: number; y: number } }).lineTo)
    for (const corner of corners) {
      expect(corner.y).toBeCloseTo(20)
      // It spreads to 8 on each side of the callout's middle; the edge lies at three quarters of the way there.
      expect(Math.abs(corner.x)).toBeCloseTo(6)
    }
    expect(group?.calloutConnectionView).toMatchObject({
      id: 'callout-connection-line:c',
      lineWidth: 0,
      fillColor: color,
    })
    // The view spans from the callout's lower edge at 20 to the tip at 80.
    expect(group?.calloutConnectionView.y).toBeCloseTo(20)
    expect(group?.calloutConnectionView.height).toBeCloseTo(60)
  })

  it('aims at the whole outline where only a line is drawn as border', () => {
    // The border is just the lower edge of the node. Aiming at it would put the tip at 120 instead
    // of 80.
    const underline = { borderPath: [{ moveTo: { x: 0, y: 40 } }, { lineTo: { x: 100, y: 40 } }] }
    const group = computeCalloutConnectionGroup(contextOf({ x: 0, y: -100 }, underline))
    expect(group?.calloutConnectionShape.path[0]).toEqual({ moveTo: { x: 0, y: 80 } })
  })

  it('stays drawable when the callout lies on its topic', () => {
    const group = computeCalloutConnectionGroup(contextOf({ x: 0, y: 0 }))
    // With no distance between the two there is no direction to divide by. `JSON.stringify` writes
    // NaN and infinite numbers as null, so this finds them anywhere in the group, and a null group
    // as well.
    expect(JSON.stringify(group)).not.toContain('null')
  })

  it('fails without a parent, and without a place for the callout', () => {
    const context = contextOf(null)
    expect(() => computeCalloutConnectionGroup(context)).toThrow(
      'No computed offset found when computing the connection group for a callout',
    )
    // The offset is still missing here, so this also shows that the parent is asked for first.
    expect(() => computeCalloutConnectionGroup({ ...context, parentTopicFigure: () => null })).toThrow(
      'No parent topic figure found when computing the connection group for a callout',
    )
  })
})

/*
 * Lays out small sheets with a single zone and checks the resulting figures: size, fitting,
 * folding, title and button places, title color and scope. The tests go through `layOut`, which
 * builds a repository, runs the test layout on it and returns both the whole figure and the
 * zone's. Rectangles are compared as exact numbers, so a change of margins or least sizes shows up
 * here.
 */
import { expect, it } from 'vitest'
import { requireValue } from '../../basics/existence'
import { bottomOf, rectOf, zeroRect } from '../../basics/geometry/rect'
import type { RelationshipPatch, ZonePatch } from '../../document/repository/patches'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import type { LayoutInput } from '../engine/layoutInput'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import { absoluteBranchBoundsOf } from '../queries/figureBounds'
import { makeTestLayout, sheetOf } from '../sheet/layoutOnce.fixture'
import { makeAutomaticColorExtensions } from '../style/colors/automaticColors'

type ZoneFields = Omit<ZonePatch, 'id'>

function layOut(
  zone: ZoneFields,
  relationships: readonly RelationshipPatch[] = [],
  input?: LayoutInput,
  extensions: readonly LayoutExtensions[] = [],
) {
  const floatingTopics = [
    { id: 'a', title: 'a', position: { x: 300, y: 0 } },
    { id: 'b', title: 'b', position: { x: 400, y: 200 } },
  ]
  // The id is set after the spread, so that the lookup by `zone` below works for all patches.
  const repository = createRepositoryFromPatch({
    sheets: [
      {
        id: 'sheet',
        rootTopic: { id: 'root', title: 'root', detachedChildren: floatingTopics },
        zones: [{ ...zone, id: 'zone' }],
        relationships,
      },
    ],
  })
  // The sheet comes after the spread input and so replaces a sheet that the input might bring
  // along.
  const figure = makeTestLayout([...extensions, makeAutomaticColorExtensions()]).layOut({
    ...input,
    sheet: sheetOf(repository),
  })
  // Fails here with a clear message, and lets the tests use the zone without checking for
  // undefined.
  const found = figure.zoneFigureByZoneId.get('zone')
  if (!found) throw new Error('The zone has no figure')
  return { figure, zone: found }
}

// Each side has its own minimum of 20: a width of 10 is raised to 20 while the height of 300
// stays. A zone that fits its content but has no items takes the least size at its stored
// position.
it.each<[string, ZoneFields, object]>([
  ['without a place', {}, { x: 0, y: 0, width: 20, height: 20 }],
  [
    'too narrow',
    { position: { x: 5, y: 6 }, size: { width: 10, height: 300 } },
    { x: 5, y: 6, width: 20, height: 300 },
  ],
  ['fitting nothing', { position: { x: 5, y: 6 }, autoFitContent: true }, { x: 5, y: 6, width: 20, height: 20 }],
])('has a least size: %s', (_name, patch, rect) => {
  expect(layOut(patch).zone.nodeContent.contentMetrics).toEqual(rect)
})

it('fits around its topics and the relationships among them', () => {
  // Sends the two lines far out in opposite directions, to x 900 and x -900, so that each leaves a
  // clear trace in the zone's width if it is counted. The rest of the route is kept from `next()`.
  const detours: LayoutExtensions = {
    relationshipExtensions: {
      route: ({ relationshipId }, next) => ({
        ...next(),
        path: [{ moveTo: { x: 300, y: 0 } }, { lineTo: { x: relationshipId === 'inside' ? 900 : -900, y: 0 } }],
      }),
    },
  }
  // Only `inside` has both ends among the zone's items; `leaving` ends at the root, which isn't
  // one of them.
  const relationships = [
    { id: 'inside', source: { id: 'a' }, target: { id: 'b' } },
    { id: 'leaving', source: { id: 'a' }, target: { id: 'root' } },
  ]
  const { figure, zone } = layOut({ autoFitContent: true, items: [{ id: 'a' }, { id: 'b' }] }, relationships, {}, [
    detours,
  ])
  const [a, b] = ['a', 'b'].map(id => absoluteBranchBoundsOf(requireValue(figure.topicFigureByTopicId.get(id))))
  const { x, y, width, height } = zone.nodeContent.contentMetrics
  // The margin is 20 on each side. The left edge still follows topic `a`, which shows that the
  // line to -900 wasn't counted.
  expect([x, y, y + height]).toEqual([requireValue(a).x - 20, requireValue(a).y - 20, bottomOf(requireValue(b)) + 20])
  // The line itself reaches half its width further.
  expect(x + width).toBe(900.5 + 20)
})

it('shows nothing but its title while it is folded', () => {
  // The size is given so that the empty bounds below can only come from folding.
  const { figure, zone } = layOut({ folded: true, size: { width: 100, height: 50 } })
  const { nodeView, titleView, bodyView } = zone.nodeContent
  expect(nodeView.subviews).toEqual([titleView])
  // The body view is still built, but with an opacity of 0.
  expect([titleView.opacity, bodyView.opacity]).toEqual([1, 0])
  expect([zone.contentBounds, zone.bodyBounds]).toEqual([zeroRect, zeroRect])
  expect(figure.relationshipEndFigureByRelationshipEndId.has('zone')).toBe(false)
})

it('has its title and its button outside of the border', () => {
  const { figure, zone } = layOut({
    title: 'zone',
    borderLineWidth: '2',
    position: { x: 10, y: 20 },
    size: { width: 100, height: 50 },
  })
  const { titleView, measuredTitleTextView, foldButtonView } = zone.nodeContent
  expect(measuredTitleTextView.maxWidth).toBe(78)
  // The 20 of the title's height and a distance of 9 make -29; half of the border width of 2
  // accounts for 1 of that distance. The button is placed in the same way on both axes.
  expect(rectOf(titleView)).toEqual({ x: 1, y: -29, width: 44, height: 20 })
  expect(rectOf(foldButtonView)).toEqual({ x: -29, y: -29, width: 20, height: 20 })
  // The border is centered on the edge, so it adds 1 on each side: 100 by 50 becomes 102 by 52,
  // starting at -1.
  expect(zone.bodyBounds).toEqual({ x: -1, y: -1, width: 102, height: 52 })
  // The position plus half of the size: 10 + 50 and 20 + 25.
  expect(figure.relationshipEndFigureByRelationshipEndId.get('zone')?.anchorPoint).toEqual({ x: 60, y: 45 })
})

it('takes a readable color for its title when the stored one makes no sense', () => {
  // An unreadable color is not treated like a missing one: here the title turns black, below it is
  // white. Opacity isn't compared.
  expect(layOut({ textColor: 'red' }).zone.viewAttributes.titleTextColor).toMatchObject({ r: 0, g: 0, b: 0 })
  // The tab is black, as the border is.
  expect(layOut({}).zone.viewAttributes.titleTextColor).toMatchObject({ r: 255, g: 255, b: 255 })
})

it('is out of scope as soon as the view is limited to a topic', () => {
  expect(layOut({}).zone.viewAttributes.isOutOfScope).toBe(false)
  // The zone has no items here, so the scope alone puts it out.
  expect(layOut({}, [], { scopeTopicId: 'a' }).zone.viewAttributes.isOutOfScope).toBe(true)
})

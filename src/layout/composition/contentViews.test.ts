/*
 * Checks what is composed from a finished layout: the order, reuse and selection of views, the
 * measures of an exported picture, the fonts it brings along, and the parts of a topic that others
 * leave uncovered. Each test builds a small sheet from a patch, lays it out and compares ids,
 * positions or areas. A tree of six topics with one boundary and two relationships serves most
 * tests of composed sheets.
 */
import { describe, expect, it } from 'vitest'
import type { SheetPatch } from '../../document/repository/patches'
import { commitTopicPatch } from '../../document/repository/patchTransactions'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { SheetFigure } from '../figures/sheetFigure'
import { absoluteBoundsOfTopicNode, absoluteBranchBoundsOf } from '../queries/figureBounds'
import { makeTestLayout, sheetOf } from '../sheet/layoutOnce.fixture'
import { composeContentViews } from './contentViews'
import { exportContentViews } from './exportContent'
import { computeTopicOverlayOcclusion } from './overlayOcclusion'
import { fontFacesOfSheetFigure } from './usedFontFaces'

const repositoryOf = (sheet: Omit<SheetPatch, 'id'>) =>
  createRepositoryFromPatch({ sheets: [{ id: 'sheet', ...sheet }] })

/**
 * Makes a new layout for every call, so two results share no views through it. A test about reuse
 * has to keep one layout itself.
 */
const layOutOnce = (sheet: Omit<SheetPatch, 'id'>) => makeTestLayout().layOut({ sheet: sheetOf(repositoryOf(sheet)) })

const idsOf = (views: readonly ViewRecord[]) => views.map(({ id }) => id)
const topicOf = (figure: SheetFigure, id: string) => figure.topicFigureByTopicId.get(id)!

/**
 * The box covers the children from 0 to 0, which is just "a", but it belongs to "root". That
 * difference decides what a branch includes when "a" is the scope.
 */
const rootTopic = {
  id: 'root',
  children: [
    { id: 'a', title: 'one', children: [{ id: 'a1' }, { id: 'a2' }] },
    { id: 'b', title: 'two', children: [{ id: 'b1' }] },
  ],
  boundaries: [{ id: 'box', rangeStart: 0, rangeEnd: 0 }],
}
/**
 * The first joins two topics within the branch of "a"; the second leaves that branch.
 */
const relationships = [
  { id: 'inner', source: { id: 'a1' }, target: { id: 'a2' } },
  { id: 'outer', source: { id: 'a' }, target: { id: 'b' } },
]
const ofInner = ['relationship-connection:inner']
const ofOuter = ['relationship-connection:outer']

describe('a composed sheet', () => {
  it('is drawn from the bottom to the top', () => {
    const { views, bounds } = composeContentViews(layOutOnce({ rootTopic, relationships }))
    // The exact order is compared: the boundary lies beneath the topics and the relationships
    // above them, with each topic ahead of its children.
    expect(idsOf(views)).toEqual([
      'boundary-body:box',
      'boundary-title:box',
      ...['root', 'a', 'a1', 'a2', 'b', 'b1'].map(id => `topic-node:${id}`),
      ...ofInner,
      ...ofOuter,
    ])
    expect(bounds.width).toBeGreaterThan(0)
  })

  it('keeps the views of what an edit did not touch', () => {
    const repository = repositoryOf({ rootTopic, relationships })
    const { layOut } = makeTestLayout()
    // The set compares views by identity, so a view that was built anew with equal contents would
    // count as changed.
    const former = new Set(composeContentViews(layOut({ sheet: sheetOf(repository) })).views)
    const edited = layOut({ sheet: sheetOf(commitTopicPatch(repository, { id: 'b1', title: 'new' })) })
    const changed = composeContentViews(edited).views.filter(view => !former.has(view))
    expect(idsOf(changed)).toEqual(['topic-node:b1'])
  })

  it('leaves out what is below a topic outside of the visible area', () => {
    const figure = layOutOnce({ rootTopic, relationships })
    // The area is just the branch of "b". Topic "a" lies outside of it but stays, while its
    // children and the relationship between them are dropped.
    const visibleArea = absoluteBranchBoundsOf(topicOf(figure, 'b'))
    const ids = idsOf(composeContentViews(figure, { visibleArea }).views)
    expect(ids).toContain('topic-node:a')
    expect(ids).toContain('topic-node:b1')
    expect(ids).not.toContain('topic-node:a1')
    expect(ids).not.toContain(ofInner[0])
  })

  it('has its central topic, however far away the visible area is', () => {
    const visibleArea = { x: 10_000, y: 10_000, width: 100, height: 100 }
    const { views } = composeContentViews(layOutOnce({ rootTopic, relationships }), { visibleArea })
    expect(idsOf(views)).toContain('topic-node:root')
  })

  it('can be one branch around its topic', () => {
    const figure = layOutOnce({ rootTopic, relationships })
    const { views, bounds } = composeContentViews(figure, { scopeTopicId: 'a' })
    // Neither the box, which belongs to "root", nor the relationship to "b", which has only one
    // end in the branch, is included.
    expect(idsOf(views)).toEqual(['topic-node:a', 'topic-node:a1', 'topic-node:a2', ...ofInner])
    // Views and bounds keep the coordinates relative to the scope topic, as its own figure holds
    // them.
    expect(views[0]).toMatchObject({ x: topicOf(figure, 'a').node.nodeView.x })
    expect(bounds).toMatchObject({ x: topicOf(figure, 'a').branch.bounds.x })
    expect(composeContentViews(figure, { scopeTopicId: 'gone' }).views).toEqual([])
  })

  it('can be one zone with its topics', () => {
    const figure = layOutOnce({
      rootTopic: { id: 'root', detachedChildren: [{ id: 'in' }, { id: 'out', position: { x: 900, y: 0 } }] },
      zones: [{ id: 'zone', title: 'Zone', items: [{ id: 'in' }] }],
    })
    const { views } = composeContentViews(figure, { scopeZoneId: 'zone' })
    // The topic "out" and the root are missing because the zone doesn't list them.
    expect(idsOf(views)).toEqual(['zone-body:zone', 'topic-node:in'])
  })
})

describe('an exported picture', () => {
  it('has the asked proportions, on whole pixels, with the background first', async () => {
    // A height of 100 at 21:13 asks for a width of 161.54. The content then runs from -30.27 to
    // 131.27, and both edges are rounded outwards to -31 and 132, which gives the offset of 31 and
    // the width of 163.
    const figure = { ...layOutOnce({ rootTopic }), bounds: { x: 0.5, y: 0, width: 100, height: 100 } }
    const picture = await exportContentViews(figure, { aspectRatio: 21 / 13 })
    // 30.77 more at the left and at the right.
    expect(picture).toMatchObject({ id: 'preview', x: 31, y: 0, width: 163, height: 100 })
    expect(picture.subviews[0]?.id).toBe('preview-background')
    const transparent = await exportContentViews(figure, { transparentBackground: true })
    expect(idsOf(transparent.subviews)).not.toContain('preview-background')
  })

  it('has room for a mark below the map', async () => {
    const figure = { ...layOutOnce({ rootTopic }), bounds: { x: 0, y: 0, width: 1200, height: 1000 } }
    const asked: string[] = []
    const picture = await exportContentViews(figure, {
      loadWatermark: async (theme, size) => {
        asked.push(theme, size)
        return { src: 'mark.svg', width: 200, height: 18 }
      },
    })
    // Comparing the whole list also shows that the mark is loaded only once.
    expect(asked).toEqual(['dark', 'medium'])
    expect(picture.height).toBe(1054)
    // The mark is centered, as (1200 - 200) / 2 is 500, and starts 16 below the map. Its height of
    // 18 takes it to 1034, which leaves 20 of the 1054 beneath it. Being last, it is drawn on top.
    expect(picture.subviews.at(-1)).toMatchObject({ src: 'mark.svg', x: 500, y: 1016 })
  })
})

it('an export brings the fonts of single words in every title', () => {
  // Only the first letter has the font, so looking at the style of the title as a whole would miss
  // it.
  const word = (fontFamily: string) => ({ title: 'ab', attributedTitle: [{ text: 'a', fontFamily }, { text: 'b' }] })
  const figure = layOutOnce({
    rootTopic: {
      id: 'root',
      ...word('Topic'),
      children: [{ id: 'a' }],
      boundaries: [{ id: 'box', rangeStart: 0, rangeEnd: 0, ...word('Boundary') }],
    },
    relationships: [{ id: 'line', source: { id: 'a' }, target: { id: 'root' }, ...word('Relationship') }],
    zones: [{ id: 'zone', ...word('Zone') }],
  })
  const families = fontFacesOfSheetFigure(figure).map(({ family }) => family)
  // Further fonts, such as those of topics without a font of their own, are allowed.
  expect(families).toEqual(expect.arrayContaining(['Topic', 'Boundary', 'Relationship', 'Zone']))
})

it('an overlay shows where no topic of a higher layer covers it', () => {
  // The root's longer title makes it the larger topic, so the floating one lies fully within it.
  // The subtraction of whole areas below depends on that.
  const floating = { title: 'above', position: { x: 0, y: 0 }, fillPattern: 'solid' }
  const figure = layOutOnce({
    rootTopic: { id: 'root', title: 'a topic below', detachedChildren: [{ id: 'top', ...floating }] },
    topicOverlapping: 'overlap',
    rootTopicZIndex: 0,
  })
  const below = absoluteBoundsOfTopicNode(topicOf(figure, 'root'))
  const above = absoluteBoundsOfTopicNode(topicOf(figure, 'top'))
  // Adding up areas works only if the visible rectangles don't overlap each other.
  const areaOf = (id: string, rect: typeof below) =>
    computeTopicOverlayOcclusion(figure, id, rect).visibleRects.reduce((sum, r) => sum + r.width * r.height, 0)
  expect(areaOf('top', above)).toBe(above.width * above.height)
  expect(areaOf('root', below)).toBe(below.width * below.height - above.width * above.height)
  // A fully covered overlay still has a layer but no visible part, whereas an empty rectangle has
  // no layer at all.
  expect(computeTopicOverlayOcclusion(figure, 'root', above)).toEqual({ layerIndex: 0, visibleRects: [] })
  expect(computeTopicOverlayOcclusion(figure, 'root', { ...above, width: 0 }).layerIndex).toBeNull()
})

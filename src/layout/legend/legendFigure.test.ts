/*
 * Lays out whole sheets made from a patch and checks the legend that comes out: whether it is
 * there, where it stands and how the sizes of its parts add up. `legendOf` builds the sheet,
 * answers the requests for markers and images itself, and returns the legend figure.
 */
import { expect, it } from 'vitest'
import type { SheetPatch } from '../../document/repository/patches'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { LegendFigure } from '../figures/legendFigure'
import { makeTestLayout, sheetOf } from '../sheet/layoutOnce.fixture'

/**
 * Passing undefined as the patch selects the default, a visible legend, which lets a test set only
 * the later arguments.
 */
function legendOf(
  markers: readonly string[],
  patch: Omit<SheetPatch, 'id'> = { legendVisibility: 'visible' },
  extensions: readonly LayoutExtensions[] = [],
  hasImages = true,
): LegendFigure | null {
  const repository = createRepositoryFromPatch({
    sheets: [{ ...patch, id: 'sheet', rootTopic: { id: 'root', title: 'root', markers } }],
  })
  // Both loaders call back at once, so the tests need not wait for anything.
  const { layOut } = makeTestLayout(extensions, {
    loadMarkerAsset: id => callback => callback({ name: id, imageSource: `${id}.svg` }),
    loadImage: source => callback => callback(hasImages ? source : null),
  })
  return layOut({ sheet: sheetOf(repository) }).legendFigure
}

it('is there only while the sheet shows it, where the user put it', () => {
  // The empty patch replaces the default one, so nothing turns the legend on.
  expect(legendOf(['star'], {})).toBeNull()
  const shown = legendOf(['star'], { legendVisibility: 'visible', legendPosition: { x: 7, y: 8 } })
  expect(shown?.legendView).toMatchObject({ x: 7, y: 8 })
})

it('lists the markers under a title that spans them', () => {
  const spaced: LayoutExtensions = { legendExtensions: { viewAttributes: { spacingBetweenItems: () => 4 } } }
  // The names measure 4 × 7 = 28 and 40 × 7 = 280, one below the least width and one above the
  // greatest.
  const legend = legendOf(['star', 'x'.repeat(40)], undefined, [spaced])
  // Texts of 14 are 7 wide a letter and 14 high; the icon of 18 makes the lines.
  expect([...(legend?.content.textViews.values() ?? [])].map(({ width }) => width)).toEqual([100, 200])
  expect(legend?.content.contentView).toMatchObject({ width: 18 + 10 + 200, height: 28 + 4 + 28 })
  expect(legend?.title.measuredTitleTextView.width).toBe(228)
  // The width is 10 + 228 + 10. The heights are top padding, title, separator, content and bottom
  // padding, and their running sums give the y values below: 10, 24 and 45.
  expect(legend?.legendView).toMatchObject({ width: 248, height: 10 + 14 + 21 + 60 + 10 })
  expect(legend?.legendView.subviews.map(({ id, y }) => [id, y ?? 0])).toEqual([
    ['legend-background', 0],
    ['legend-title', 10],
    ['legend-separator', 24],
    ['legend-content', 45],
  ])
})

it.each([
  [true, ['legend-empty-content-image', 'legend-empty-content-description-text'], 5 + 50 + 10 + 14 + 5],
  [false, ['legend-empty-content-description-text'], 5 + 14 + 5],
])('tells how to fill it while there are no markers; with a picture: %s', (hasImages, ids, height) => {
  const contentView = legendOf([], undefined, [], hasImages)?.content.contentView
  expect(contentView?.subviews.map(({ id }) => id)).toEqual(ids)
  expect(contentView?.height).toBe(height)
})

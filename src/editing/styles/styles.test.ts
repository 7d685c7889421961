/*
 * Runs the style commands on small maps written as sketches and compares the sheet before and
 * after. A star in a sketch marks what is selected, and a second argument gives attributes to
 * topics by id. The helpers at the top put the same own style on one element of each kind, so that
 * a test can tell which keys a command takes, leaves or moves to a class. Where the effect lies in
 * how styles combine, the tests lay the sheet out again and look at the figures.
 */
import { describe, expect, test } from 'vitest'
import type { JsonObject } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import {
  readUnbalancedRightCount,
  UNBALANCED_MAP_EXTENSION,
  unbalancedMapExtensionFor,
} from '../../document/views/unbalancedMap'
import { EXTENDED_STYLE_PROVIDER, ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { defaultMultiLineColorSets } from '../../themes/branchColorSets'
import { getColorThemeDataById, getSkeletonThemeDataById } from '../../themes/builtinThemes'
import { NEW_FILE_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../themes/defaultThemes'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import {
  MapStructureClass,
  MatrixStructureClass,
  OrgChartStructureClass,
} from '../../toolkit/vocabulary/structureClasses'
import type { EditContext } from '../context/editContext'
import { topicOf } from '../context/sheetChanges'
import { contextOf, figureOf, run } from '../context/sketch.fixture'
import { applyMultiBranchColors, multiBranchColorCandidates } from './branchColors'
import { classStyleOf, mergeSheetClassStyles, setGlobalStyleValue } from './classStyles'
import { makeExecutorForCopyingStyle, makeExecutorForPastingStyle } from './copyingStyles'
import { makeExecutorForApplyingTopicStyleClass } from './quickStyles'
import { makeExecutorForResettingStyle } from './resettingStyle'
import { changeElements, ownStyleOf, type StyledKind, styledElementOf } from './styledElements'
import { makeExecutorForChangingColorTheme, makeExecutorForChangingSkeletonTheme } from './themes'
import { extendedStyleOf } from './topicExtendedStyle'
import { makeExecutorForUpdatingStyle, makeExecutorForUpdatingStyleToSameLevel } from './updatingStyle'

const skeleton = getSkeletonThemeDataById(NEW_FILE_DEFAULT_SKELETON_THEME_ID)!
const colors = getColorThemeDataById(NEW_FILE_DEFAULT_COLOR_THEME_ID)!
/**
 * A resulting context is taken for granted here. Elsewhere the tests expect null from run where a
 * command doesn't apply.
 */
const withSkeleton = (context: EditContext, theme = skeleton) =>
  run(makeExecutorForChangingSkeletonTheme, context, { payload: { theme } })!
const withColors = (context: EditContext, theme = colors) =>
  run(makeExecutorForChangingColorTheme, context, { payload: { theme } })!
/**
 * Changes the sheet directly, without a command; the selection and the rest of the context stay.
 */
const changed = (context: EditContext, change: (sheet: SheetView) => SheetView) => ({
  ...context,
  sheet: change(context.sheet),
})

const red = '#FF0000FF'
/**
 * One key that a skeleton governs and one that a color theme governs, so each theme must take
 * exactly one of them and leave the other.
 */
const own = { lineWidth: '7pt', lineColor: red }
/**
 * The runs differ only in their font size. Without it they are alike and can join; without the
 * color they still differ.
 */
const runs = [
  { text: 'x', fontSize: '9pt', textColor: red },
  { text: 'y', textColor: red },
]
/**
 * A summary goes by the id of its topic, a boundary by its parent and range, a relationship by its
 * two ends.
 */
const elements: readonly (readonly [StyledKind, string])[] = [
  ['topic', 'a'],
  ['summary', 'sum'],
  ['boundary', 'root[0-0]'],
  ['relationship', 'a>b'],
]
/**
 * A sketch needn't contain all four elements: changeElements passes over an id that it can't find,
 * so in "root(a*)" only the topic gets the style.
 */
const styled = (sketch: string) =>
  changed(contextOf(sketch), before =>
    elements.reduce((sheet, [kind, id]) => changeElements(sheet, kind, [id], () => own), before),
  )

describe('a theme', () => {
  const everything = 'root(a b [0-0] {1-1}sum) a>b'

  test('takes from all kinds of elements what it governs, and nothing else', () => {
    for (const [kind, id] of elements) {
      expect(ownStyleOf(withSkeleton(styled(everything)).sheet, kind, id)).toEqual({ lineColor: red })
      expect(ownStyleOf(withColors(styled(everything)).sheet, kind, id)).toEqual({ lineWidth: '7pt' })
    }
  })

  test('does the same in the runs of titles, which join where they come out alike', () => {
    const context = contextOf('root(a b)', { a: { title: 'xy', attributedTitle: runs } })
    const runsOf = ({ sheet }: EditContext, id: string) => styledElementOf(sheet, 'topic', id)?.attributedTitle
    // The skeleton takes the 9pt from "x", which leaves red as the only attribute of both runs,
    // and they become one run "xy". The color theme takes the red, and "x" with 9pt stays apart
    // from the bare "y".
    expect(runsOf(withSkeleton(context), 'a')).toEqual([{ text: 'xy', textColor: red }])
    expect(runsOf(withColors(context), 'a')).toEqual([{ text: 'x', fontSize: '9pt' }, { text: 'y' }])
    // A topic without runs must not be given any.
    expect(runsOf(withColors(context), 'b')).toBeUndefined()
  })

  test('sets the structures, and leaves topics in folded branches alone', () => {
    const chart = { structureClass: OrgChartStructureClass.Down }
    // The theme is made to name a structure for main topics, since only then does it take away the
    // one that "a" has of its own.
    const structureStyle = { ...skeleton.structureStyle, mainTopic: OrgChartStructureClass.Up }
    const { sheet } = withSkeleton(contextOf('root(a+(x))', { a: chart, x: own }), { ...skeleton, structureStyle })
    expect(sheet.rootTopic.structureClass).toBe(skeleton.structureStyle.centralTopic)
    expect(topicOf(sheet, 'a')?.structureClass).toBeNull()
    // The topic "x" has no place in the figure while its branch is folded, and the members to
    // reset are found through the figure.
    expect(ownStyleOf(sheet, 'topic', 'x')).toEqual(own)
  })

  test('leaves the main topics of a map that has balanced itself on their sides', () => {
    // The stored count is 1, the expected one 3, half of the six main topics. Leaving the stored
    // number as it was would fail the test.
    const extensions = { [UNBALANCED_MAP_EXTENSION]: { content: unbalancedMapExtensionFor(1).content, resources: [] } }
    const balanced = { root: { structureClass: MapStructureClass.MapClockWise, extensions } }
    const { sheet } = withSkeleton(contextOf('root(a b c d e f)', balanced))
    expect(readUnbalancedRightCount(sheet.rootTopic)).toBe(3)
  })

  test('that the sheet has already changes nothing', () => {
    // The own style comes after the first run, so a second run that did anything would take the
    // line color away. The check is for the very same sheet, not for an equal one.
    const context = changed(withColors(contextOf('root(a)')), sheet => changeElements(sheet, 'topic', ['a'], () => own))
    expect(withColors(context).sheet).toBe(context.sheet)
  })

  test('keeps "no fill" when it is one of colors', () => {
    // "No fill" is written here as a color, once on a topic and once on a class. A color theme
    // must clear the color but keep the look, so it turns into a fill pattern of "none". A
    // skeleton drops it altogether.
    const context = changed(contextOf('root(a)', { a: { fillColor: 'none' } }), sheet =>
      mergeSheetClassStyles(sheet, { boundary: { fillColor: 'none' } }),
    )
    const { sheet } = withColors(context)
    expect(ownStyleOf(sheet, 'topic', 'a')).toEqual({ fillPattern: 'none' })
    expect(classStyleOf(sheet, 'boundary').fillPattern).toBe('none')
    expect(ownStyleOf(withSkeleton(context).sheet, 'topic', 'a')).toEqual({})
  })

  test("touches only its own keys in the sheet's extended style", () => {
    const columns = { 'grid-number-of-columns': '5' }
    const fill = { 'grid-cell-fill-color': red }
    const both = { ...columns, ...fill }
    const content: JsonObject = { mainTopic: both, subTopic: both, level3: both, floatingTopic: columns }
    const context = changed(contextOf('root'), sheet =>
      sheet.asMutable().extensionBy(EXTENDED_STYLE_PROVIDER, { content }).commit(),
    )
    // The theme names both keys for main topics, though each kind of theme may write only one. The
    // skeleton sets the columns from 5 to 3 and leaves the fill red; the color theme sets the fill
    // and leaves the 5. Classes that the theme doesn't name lose the governed key, and
    // "floatingTopic", which has only columns, drops out under the skeleton.
    const given = { mainTopic: { 'grid-number-of-columns': '3', 'grid-cell-fill-color': '#000000' } }
    expect(extendedStyleOf(withSkeleton(context, { ...skeleton, extendedStyle: given }).sheet)).toEqual({
      mainTopic: { ...fill, 'grid-number-of-columns': '3' },
      subTopic: fill,
      level3: fill,
    })
    expect(extendedStyleOf(withColors(context, { ...colors, extendedStyle: given }).sheet)).toEqual({
      mainTopic: { ...columns, 'grid-cell-fill-color': '#000000' },
      subTopic: columns,
      level3: columns,
      floatingTopic: columns,
    })
    // A theme with no extended styles at all says nothing about the other classes, so only the
    // level class loses its governed key.
    expect(extendedStyleOf(withColors(context, { ...colors, extendedStyle: undefined }).sheet)).toEqual({
      ...content,
      level3: columns,
    })
  })
})

describe('resetting', () => {
  test.each<[string, StyledKind, string]>([
    ['root(a* b)', 'topic', 'a'],
    ['root(a b {1-1}sum*)', 'summary', 'sum'],
    ['root(a [0-0]*)', 'boundary', 'root[0-0]'],
    ['root(a b) a>b*', 'relationship', 'a>b'],
  ])('%s applies until nothing is left', (sketch, kind, id) => {
    // The second run is on the result of the first. With nothing left to reset the command must
    // give null, not an unchanged sheet.
    const after = run(makeExecutorForResettingStyle, styled(sketch))!
    expect(ownStyleOf(after.sheet, kind, id)).toEqual({})
    expect(run(makeExecutorForResettingStyle, after)).toBeNull()
  })

  test.each([
    ['root', { lineTapered: null, fillColor: null }],
    ['root*', { lineTapered: null, fillColor: red }],
  ])("%s takes the sheet's own style", (sketch, expected) => {
    // The tapered line goes in both cases. The fill of the sheet goes only when nothing is
    // selected; with the central topic selected it stays red.
    const context = changed(contextOf(sketch), sheet =>
      sheet.asMutable().attrs({ lineTapered: 'tapered', fillColor: red }).commit(),
    )
    expect(run(makeExecutorForResettingStyle, context)?.sheet).toMatchObject(expected)
  })
})

describe('an own style becomes that of its class', () => {
  test.each<[string, StyledKind, string, string]>([
    ['root(a* b)', 'topic', 'a', 'mainTopic'],
    ['root(a b {1-1}sum*)', 'summary', 'sum', 'summary'],
    ['root(a [0-0]*)', 'boundary', 'root[0-0]', 'boundary'],
    ['root(a b) a>b*', 'relationship', 'a>b', 'relationship'],
  ])('for %s', (sketch, kind, id, className) => {
    // The class ends up with exactly the own style. No switch joins it, because these sheets have
    // no values in the global class.
    const { sheet } = run(makeExecutorForUpdatingStyle, styled(sketch))!
    expect(classStyleOf(sheet, className)).toEqual(own)
    expect(ownStyleOf(sheet, kind, id)).toEqual({})
  })

  test('of a zone, whose own font stays although the sheet has another', () => {
    const context = changed(contextOf('root(~f) <z:f>*'), sheet =>
      changeElements(mergeSheetClassStyles(sheet, { global: { fontFamily: 'Global' } }), 'zone', ['z'], () => ({
        fontFamily: 'Own',
      })),
    )
    // The same font before and after proves the switch: once the zone's own font has moved to its
    // class, "Global" would win if the class still followed the whole sheet.
    const fontIn = (each: EditContext) => figureOf(each).zoneFigureByZoneId.get('z')?.computedStyle.fontFamily
    expect([context, run(makeExecutorForUpdatingStyle, context)!].map(fontIn)).toEqual(['Own', 'Own'])
  })

  // Here "a" and "b" are on the third level and "deep" is on the fourth. Both levels have class
  // styles, and the line width of 1pt for the whole sheet competes with the 7pt that "a" has of
  // its own.
  const subtopics = () =>
    changed(
      contextOf('root(m(a*(deep) b))', {
        a: { lineWidth: '7pt', structureClass: OrgChartStructureClass.Down },
        b: { fillColor: red },
        deep: { fillColor: red },
      }),
      sheet => mergeSheetClassStyles(sheet, { global: { lineWidth: '1pt' }, level3: { fontSize: '9pt' }, level4: own }),
    )
  // The font size comes from the class of level 3, the line width from "a", and the flag from the
  // clash with the global 1pt.
  const expected = { fontSize: '9pt', lineWidth: '7pt', globalLineWidthDisabled: true }
  const fillsIn = (sheet: SheetView) => ['b', 'deep'].map(id => topicOf(sheet, id)?.fillColor)
  const structuresIn = (sheet: SheetView) => sheet.extensionBy(ExtensionProviders.SkeletonStructures)?.content

  test('for all subtopics, over the styles of levels and of the whole sheet', () => {
    const { sheet } = run(makeExecutorForUpdatingStyle, subtopics())!
    expect(classStyleOf(sheet, 'subTopic')).toEqual(expected)
    // Both level classes are gone. The one of level 3 has been taken into the subtopic class,
    // while that of level 4 is dropped with its 7pt and red.
    expect([...sheet.styleClassNames].sort()).toEqual(['global', 'subTopic'])
    expect(fillsIn(sheet)).toEqual([null, null])
    expect(structuresIn(sheet)).toEqual({ subTopic: OrgChartStructureClass.Down })
  })

  test('for one level', () => {
    const { sheet } = run(makeExecutorForUpdatingStyleToSameLevel, subtopics())!
    expect(classStyleOf(sheet, 'level3')).toEqual(expected)
    // Only "b" shares the level of the selected topic. The fill of "deep" stays, where the update
    // for all subtopics clears it.
    expect(fillsIn(sheet)).toEqual([null, red])
    expect(structuresIn(sheet)).toEqual({ level3: OrgChartStructureClass.Down })
    // The topic has an own style and no quick style, so what makes the command give null is that a
    // main topic has no level class.
    expect(run(makeExecutorForUpdatingStyleToSameLevel, styled('root(a*)'))).toBeNull()
  })

  test('and a value for the whole sheet takes over again', () => {
    // Two things stand in the way of the global value: the switch on level 3, left by the update,
    // and the 7pt of "m" itself. Every topic must still come out at 3.
    const context = run(makeExecutorForUpdatingStyleToSameLevel, subtopics())!
    const before = changeElements(context.sheet, 'topic', ['m'], () => own)
    const sheet = setGlobalStyleValue(before, figureOf({ sheet: before }), 'lineWidth', '3pt')
    const widths = [...figureOf({ sheet }).topicFigureByTopicId.values()].map(
      each => each.viewAttributes.connectionLineWidth,
    )
    expect(new Set(widths)).toEqual(new Set([3]))
  })
})

describe('a copied style', () => {
  // Undefined when the command gives null, as it does for several selected things.
  const copied = (context: EditContext) => run(makeExecutorForCopyingStyle, context)?.portableStyle

  test('brings the look along, onto things of its kind only', () => {
    const portableStyle = copied(styled('root(a b {1-1}sum*)'))
    const { sheet } = run(makeExecutorForPastingStyle, { ...contextOf('root(x {0-0}other*)'), portableStyle })!
    // The width arrives as "7", not as the "7pt" that was set. The font size, which was set
    // nowhere, arrives as well: what is copied is the computed look, not just the own style.
    expect(ownStyleOf(sheet, 'summary', 'other').lineWidth).toBe('7')
    expect(ownStyleOf(sheet, 'topic', 'other').fontSize).toBeDefined()
    expect(run(makeExecutorForPastingStyle, { ...contextOf('root(x [0-0]*)'), portableStyle })).toBeNull()
    expect(copied(styled('root(a* b*)'))).toBeUndefined()
  })

  test('writes nothing but style, whatever the host has handed back', () => {
    // The title is no style key, and the font size is a number where styles hold strings. Only the
    // font style gets through.
    const portableStyle = JSON.parse('{"kind":"topic","topicStyle":{"title":"x","fontSize":9,"fontStyle":"italic"}}')
    const { sheet } = run(makeExecutorForPastingStyle, { ...contextOf('root*'), portableStyle })!
    expect(sheet.rootTopic).toMatchObject({ title: 'root', fontSize: null, fontStyle: 'italic' })
  })

  test('leaves a topic its shape where the copied one does not fit', () => {
    const portableStyle = { kind: 'topic', topicStyle: { shapeClass: TopicShapeClass.Ellipse } } as const
    const context = contextOf('root*(~f*)', { root: { structureClass: MatrixStructureClass.RowBased } })
    const { sheet } = run(makeExecutorForPastingStyle, { ...context, portableStyle })!
    expect(topicOf(sheet, 'f')?.shapeClass).toBe(TopicShapeClass.Ellipse)
    // The central topic is given the shape that it was already shown with, while the floating one
    // takes the ellipse in the same paste.
    expect(sheet.rootTopic.shapeClass).toBe(
      figureOf(context).topicFigureByTopicId.get('root')?.viewAttributes.nodeShapeClass,
    )
  })
})

test('a quick style replaces the own style, of any topic but the central one', () => {
  // The central topic is selected along with "a", so the command has to pass over one and still do
  // the other. The runs lose color and font size, come out alike and join.
  const context = contextOf('root*(a*)', { a: { ...own, title: 'xy', attributedTitle: runs } })
  const { sheet } = run(makeExecutorForApplyingTopicStyleClass, context, { styleClass: 'minorTopic' })!
  expect(styledElementOf(sheet, 'topic', 'a')).toMatchObject({
    classes: ['minorTopic'],
    attributedTitle: [{ text: 'xy' }],
  })
  expect([ownStyleOf(sheet, 'topic', 'a'), sheet.rootTopic.classes]).toEqual([{}, []])
  expect(run(makeExecutorForApplyingTopicStyleClass, 'root*', { styleClass: 'minorTopic' })).toBeNull()
})

test("the theme's branch colors are offered first, and each set colors the branches", () => {
  const context = withColors(contextOf('root(a b)'))
  const figure = figureOf(context)
  expect(multiBranchColorCandidates(figure)).toEqual([
    colors.theme.map?.multiLineColors?.toUpperCase(),
    ...defaultMultiLineColorSets,
  ])
  const sheet = applyMultiBranchColors(context.sheet, figure, defaultMultiLineColorSets[0]!)
  // The sheet is laid out again, as the colors of the branches are read from the figure.
  expect(figureOf({ sheet }).viewAttributes.multiBranchColors[0]).toMatchObject({ r: 0xf9, g: 0x42, b: 0x3a })
})

test.each([
  ['a built-in theme', colors.id, false],
  ['a theme that came with the file', 'foreign', true],
])('under %s (%s) the colors of the topics follow the branch colors: %s', (_, colorThemeId, follows) => {
  // Only the id is swapped after the theme has been applied. Both rows therefore have the same
  // colors, and what differs is whether the id is that of a built-in theme.
  const themed = withColors(contextOf('root(a)')).sheet.asMutable().attrs({ colorThemeId }).commit()
  const classified = mergeSheetClassStyles(themed, { mainTopic: { fillColor: '#123456' } })
  const before = changeElements(classified, 'topic', ['a'], () => ({ fillColor: '#654321' }))
  const figure = figureOf({ sheet: before })

  const on = applyMultiBranchColors(before, figure, defaultMultiLineColorSets[0]!)
  // Following means that the class fill is "inherited" and the topic's own fill is gone. Otherwise
  // both stay as they were.
  expect([classStyleOf(on, 'mainTopic').fillColor, topicOf(on, 'a')?.fillColor]).toEqual(
    follows ? ['inherited', null] : ['#123456', '#654321'],
  )
  const off = applyMultiBranchColors(before, figure, 'none')
  expect(off.multiLineColors).toBe('none')
  // Switching off starts from the sheet before, not from the one with colors on. A following class
  // gets a real color that isn't the former #123456.
  expect(classStyleOf(off, 'mainTopic').fillColor).toMatch(follows ? /^#(?!123456)/ : '#123456')
})

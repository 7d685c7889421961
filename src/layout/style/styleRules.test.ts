/*
 * Lays out small documents with one shared list of style extensions and compares the styles they
 * yield with expected texts and numbers. Most tests build a tree of topics, pass it to `styled`
 * and look topics up by id, reading `computedStyle` for the texts of the cascade and
 * `viewAttributes` for the typed values used in drawing. Settings stored in the document go in as
 * a sheet patch, while the appearance goes in as layout input. Tests that need one more extension
 * call `styledTopicsOf` themselves, and the last one calls the color functions directly.
 */
import { expect, test } from 'vitest'
import { SheetBuilder } from '../../document/commands/builders/sheetBuilder'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { documentOf, sheetOf, topic } from '../../document/commands/testDocument.fixture'
import type { SheetPatch, TopicPatch } from '../../document/repository/patches'
import type { LayoutInput } from '../engine/layoutInput'
import type { RelationshipContext } from '../figures/elementContexts'
import { type StyledTopics, styledTopicsOf } from '../topic/styledTopics.fixture'
import { makeAutomaticColorExtensions } from './colors/automaticColors'
import { makeBranchColorExtensions, makeFloatingAutoColorExtensions } from './colors/branchColors'
import {
  contrastSourceForTopicText,
  makeReadableTitleColorExtensions,
  readableColorsForTextBackgrounds,
} from './colors/readableTitleColors'
import { makeSheetAppearanceExtensions } from './colors/sheetAppearance'
import { adaptColorToSheetFill, adaptMultiLineColors, grayscaleOf } from './colors/sheetAppearanceColors'
import { makeGlobalStyleSwitchExtensions } from './globalStyleSwitches'
import { makeInheritedDefaultsExtensions, makeInheritedLineStyleExtensions } from './inheritedStyles'
import { makeTaskAndFillPatternExtensions } from './taskBorders'
import { makeThemeStyleExtensions } from './themeStyles'

/**
 * The lowest source of styles besides the built-in ones. It has an entry for `subTopic` alone, so
 * a main topic shows what happens where the theme is silent.
 */
const FALLBACK_THEME = new Map([['subTopic', { shapeClass: 'underline', lineWidth: '3' }]])

/**
 * Shared by all tests that lay out a sheet. A change to this list or its order can therefore alter
 * results in tests that seem to have nothing to do with the rule.
 */
const RULES = [
  makeSheetAppearanceExtensions(),
  makeAutomaticColorExtensions(),
  makeReadableTitleColorExtensions(),
  makeBranchColorExtensions(),
  makeInheritedLineStyleExtensions(),
  makeInheritedDefaultsExtensions(),
  makeThemeStyleExtensions(FALLBACK_THEME),
  makeGlobalStyleSwitchExtensions(),
  makeTaskAndFillPatternExtensions(),
  makeFloatingAutoColorExtensions(),
]

/**
 * The tree is set after the patch is spread, so a patch can't replace it. `patch` is stored in the
 * sheet, whereas `input` only accompanies this one layout.
 */
function styled(rootTopic: TopicBuilder, patch: Partial<SheetPatch> = {}, input: LayoutInput = {}): StyledTopics {
  const sheet = new SheetBuilder({ id: 'sheet', ...patch, rootTopic: rootTopic.patch })
  return styledTopicsOf(sheetOf(documentOf(sheet)), { input, extensions: RULES })
}

/**
 * The patch is spread last, so it may replace the title, which is otherwise the id. Styles and
 * model fields such as `classes` go in side by side.
 */
function withPatch(id: string, patch: Partial<TopicPatch>, ...children: TopicBuilder[]): TopicBuilder {
  return new TopicBuilder({ id, title: id, ...patch }).children(children)
}

// "-5" and "1e9" can be parsed as numbers, so they have to be turned down for their range; "wide"
// holds no number at all.
test.each(['-5', '1e9', 'wide'])('a size of %s, which nothing can be drawn in, gives way to the default', size => {
  const sizes = { fontSize: size, lineWidth: size, borderLineWidth: size }
  // The expected sizes are taken from the same tree without attributes, so this test holds
  // whatever the defaults are.
  const { fontSize, lineWidth, borderLineWidth } = styled(topic('root', topic('main'))).topic('main').computedStyle
  expect(styled(topic('root', topic('main').attrs(sizes))).topic('main').computedStyle).toMatchObject({
    fontSize,
    lineWidth,
    borderLineWidth,
  })
})

test('a theme lies under the classes of the sheet and over the built-in styles', () => {
  const map = topic('root', topic('main', topic('sub')))
  const { topic: themed } = styled(map)
  // "underline" comes from `FALLBACK_THEME`. The main topic has no entry there and falls through
  // to the built-in rounded rectangle.
  expect(themed('sub').computedStyle.shapeClass).toBe('underline')
  expect(themed('main').computedStyle.shapeClass).toBe('org.korva.topicShape.roundedRect')
  const { topic: styledByClass } = styled(map, { themeStyles: { subTopic: { shapeClass: 'star' } } })
  expect(styledByClass('sub').computedStyle.shapeClass).toBe('star')
})

// The switch concerns the font family alone: the important topic falls back to the built-in family
// but still takes the line width 9 from `global`.
test('a class can ignore what is set for the whole sheet', () => {
  const themeStyles = {
    global: { fontFamily: 'Global', lineWidth: '9' },
    importantTopic: { globalFontFamilyDisabled: true },
  }
  const map = topic('root', topic('main'), withPatch('important', { classes: ['importantTopic'] }))
  const { topic: topicBy } = styled(map, { themeStyles })
  expect(topicBy('main').viewAttributes.titleTextFontFamily[0]).toBe('Global')
  expect(topicBy('important').viewAttributes.titleTextFontFamily[0]).toBe('Lumenhand')
  expect(topicBy('important').viewAttributes.connectionLineWidth).toBe(9)
})

/**
 * Three branch colors and a line color for the central topic. A test that spreads this and then
 * gives its own `themeStyles` replaces that whole object, so the three branch colors are gone
 * there unless it lists colors again.
 */
const THEMED = {
  colorThemeId: 'some theme',
  themeStyles: { map: { multiLineColors: '#FF0000 #00FF00 #0000FF' }, centralTopic: { lineColor: '#111111' } },
}

test('branches take the colors of the sheet in turn, and what is below follows them', () => {
  // Four branches for three colors: "d" has index 3, and 3 modulo 3 is 0, so it starts again with
  // red. Each branch is three topics deep, to show that the color reaches past the first child.
  const mains = ['a', 'b', 'c', 'd'].map(id => topic(id, topic(`${id}1`, topic(`${id}2`))))
  const { topic: topicBy } = styled(topic('root', ...mains), THEMED)
  expect(['a', 'b', 'd', 'd1', 'd2'].map(id => topicBy(id).computedStyle.lineColor)).toEqual([
    '#FF0000FF',
    '#00FF00FF',
    '#FF0000FF',
    '#FF0000FF',
    '#FF0000FF',
  ])
  // The central topic is no branch and keeps the color of its class.
  expect(topicBy('root').computedStyle.lineColor).toBe('#111111')
  // The main topic is filled with the full color. For "d1" below it, alpha 33 is 51 of 255, a
  // fifth; over white, green and blue become 0.8 × 255 = 204, which is cc.
  expect(topicBy('d').computedStyle).toMatchObject({ fillColor: '#FF0000FF', borderLineColor: '#FF0000FF' })
  // A fifth of the branch color, and a dark shade of it for the text.
  expect(topicBy('d1').computedStyle).toMatchObject({
    fillColor: '#ff000033',
    blendedFillColor: '#ffccccff',
    textColor: '#660000ff',
  })
})

test('without branch colors the fill of a branch is that of its line', () => {
  // These theme styles have no `multiLineColors`, so the line color set on "main" is what passes
  // down.
  const { topic: topicBy } = styled(topic('root', withPatch('main', { lineColor: '#00AA00' }, topic('sub'))), {
    colorThemeId: 'some theme',
    themeStyles: { subTopic: { fillColor: 'inherited' } },
  })
  // "inherited" is resolved to the line color in the very spelling of the parent, without the
  // alpha digits that branch colors get.
  expect(topicBy('sub').computedStyle).toMatchObject({ lineColor: '#00AA00', fillColor: '#00AA00' })
})

test.each([
  ['#0000AA', '#0000AA'],
  // It can't be read on the sheet.
  ['#FFEE99', '#000000FF'],
])('a central topic without fill, whose theme fills it with %s, has its title in %s', (fillColor, expected) => {
  // The user's "none" lies over the fill of the class, yet the class value can still be found in
  // the cascade, and the title takes its color from there if it is readable.
  const { topic: topicBy } = styled(withPatch('root', { fillColor: 'none' }), {
    ...THEMED,
    themeStyles: { centralTopic: { fillColor } },
  })
  // The pattern is "none" because the winning fill color is "none", whatever the theme says below
  // it.
  expect(topicBy('root').computedStyle).toMatchObject({ fillPattern: 'none', textColor: expected })
})

// The three spans stand for the three cases: no background, a background without a text color, and
// a background with a text color of its own.
test('words with a background of their own get a text color only while the title has none', () => {
  const attributedTitle = [
    { text: 'a' },
    { text: 'b', textBackgroundColor: '#222222' },
    { text: 'c', textBackgroundColor: '#222222', textColor: '#333333' },
  ]
  const title = { title: 'abc', attributedTitle }
  const topics = styled(
    topic('root', withPatch('automatic', title), withPatch('chosen', { ...title, textColor: '#000000' })),
    THEMED,
  )
  // The red channel is enough to tell the colors apart: 255 is the white that was added, 51 is the
  // 33 of "#333333", and undefined means that the span has no color.
  const colorsOf = (id: string) =>
    topics.topic(id).viewAttributes.attributedTitleText.map(span => span.titleTextColor?.r)
  expect(colorsOf('automatic')).toEqual([undefined, 255, 51])
  expect(colorsOf('chosen')).toEqual([undefined, undefined, 51])
  const { attributedTitleText } = topics.topic('chosen').viewAttributes
  // The contrast source is computed from the topic without a text color, but the spans are those
  // of the topic with one. Two spans have the background "#222222" (34 in each channel), yet the
  // result has a single entry.
  const source = contrastSourceForTopicText(topics.topic('automatic'), topics.context.sheetFigure.viewAttributes)
  expect(readableColorsForTextBackgrounds(attributedTitleText, source)).toEqual([
    { textBackgroundColor: { r: 34, g: 34, b: 34, a: 1 }, textColor: { r: 255, g: 255, b: 255, a: 1 } },
  ])
})

// The class takes the border away from all three topics. "chosen" stores the same two values
// itself, so it differs from "task" only in where the values come from.
test('planned tasks get a border unless someone chose to have none', () => {
  const extensions = { 'org.korva.ui.task': { content: { progress: 0.5 }, resources: [] } }
  const themeStyles = { mainTopic: { borderLinePattern: 'none', borderLineWidth: '0pt' } }
  const map = topic(
    'root',
    topic('plain'),
    withPatch('task', { extensions }),
    withPatch('chosen', { extensions, borderLinePattern: 'none', borderLineWidth: '0pt' }),
  )
  // These patterns are passed as an additional extension, which `styled` has no parameter for;
  // hence the direct call below.
  const patterns = { registeredLinePatterns: ['none', 'solid'] }
  const sheet = sheetOf(documentOf(new SheetBuilder({ id: 'sheet', themeStyles, rootTopic: map.patch })))
  const { topic: topicBy } = styledTopicsOf(sheet, { extensions: [...RULES, patterns] })
  const borderOf = (id: string) => {
    const { nodeBorderLinePattern, nodeBorderLineWidth, nodeBorderLineColor } = topicBy(id).viewAttributes
    return [nodeBorderLinePattern, nodeBorderLineWidth, nodeBorderLineColor.a]
  }
  expect(borderOf('plain')).toEqual(['none', 0, 1])
  // Both the pattern and the width were unchosen, so both are replaced, and the alpha drops from 1
  // to 0.2.
  expect(borderOf('task')).toEqual(['solid', 1, 0.2])
  expect(borderOf('chosen')).toEqual(['none', 0, 1])
})

// With two colors the third topic gets the first one again. "own" stores a fill itself and keeps
// it as written.
test('floating topics are colored in turn, but for those whose class has a color', () => {
  const floating = [topic('a'), topic('b'), topic('c'), withPatch('own', { fillColor: '#ABCDEF' })]
  const { topic: topicBy } = styled(topic('root').detachedChildren(floating), {
    ...THEMED,
    themeStyles: { map: { multiLineColors: '#FF0000 #00FF00' } },
    floatingTopicAutoColor: 'follow-color-theme',
  })
  expect(['a', 'b', 'c', 'own'].map(id => topicBy(id).computedStyle.fillColor)).toEqual([
    '#FF0000FF',
    '#00FF00FF',
    '#FF0000FF',
    '#ABCDEF',
  ])
})

// The rows go down the order of preference: the border's color, then the fill where the border has
// no width, then the text color where there is neither a border nor a fill.
test.each([
  [{ borderLineColor: '#FF0000' }, '#FF0000FF'],
  [{ borderLineWidth: '0', fillColor: '#00FF00' }, '#00FF00FF'],
  [{ borderLinePattern: 'none', fillColor: 'none', textColor: '#0000FF' }, '#0000FFFF'],
])('a relationship to a topic with %j is %s', (style, expected) => {
  const sheet = new SheetBuilder({
    id: 'sheet',
    relationshipAutoColor: 'follow-target-topic',
    rootTopic: topic('root', withPatch('target', style)).patch,
  })
  const patterns = { registeredLinePatterns: ['none', 'solid'] }
  const { context } = styledTopicsOf(sheetOf(documentOf(sheet)), { extensions: [...RULES, patterns] })
  // The rule is taken from a fresh set of extensions and called by hand, because no relationship
  // is laid out here.
  const { relationshipExtensions } = makeFloatingAutoColorExtensions()
  // The rule reads no more of a relationship than where it leads.
  const relationshipFigure = { modelAttributes: { targetId: 'target' } } as RelationshipContext['relationshipFigure']
  const colorOfLine = relationshipExtensions?.styleCascade?.lineColor?.preDefaultClassValue
  const relationshipContext = { ...context, relationshipFigure } as RelationshipContext
  // The next rule answers null, so a color can only come from the rule under test. If the rule
  // were not registered, the result would be undefined and the test would fail.
  expect(colorOfLine?.(relationshipContext, () => null)).toBe(expected)
})

// In the rows with a named appearance, a fill that already suits it returns as it was written,
// while a replaced one has eight digits. An appearance can also be an object of class styles,
// which touches the sheet only through the fill of `map`.
test.each([
  ['light', '#202020', '#f2f2f2ff'],
  ['light', '#999999', '#999999'],
  ['light', '#0D0D0D', '#f2f2f2ff'],
  ['dark', '#F2F2F2', '#0d0d0dff'],
  ['dark', '#999999', '#0c0c0cff'],
  ['dark', '#333333', '#333333'],
  ['ultra-dark', '#FFFFFF', '#000000FF'],
  ['gray-scale', '#123456', '#FFFFFFFF'],
  [{ map: { fillColor: '#ABCDEF' } }, '#FFFFFF', '#ABCDEF'],
  [{ relationship: { lineColor: '#ABCDEF' } }, '#FFFFFF', '#FFFFFF'],
] as const)('in the appearance %j a sheet of %s is %s', (sheetAppearance, fillColor, expected) => {
  const { context } = styled(topic('root'), { fillColor }, { sheetAppearance })
  expect(context.sheetFigure.computedStyle.fillColor).toBe(expected)
})

// Near-black is lost on a dark sheet and is replaced; the red stands out and stays. "below" stores
// no color, so its result shows what a child inherits.
test('an appearance changes only those colors of topics that would be lost', () => {
  const map = topic(
    'root',
    withPatch('lost', { lineColor: '#101010' }, topic('below')),
    withPatch('clear', { lineColor: '#CC3333' }),
  )
  const { topic: topicBy } = styled(map, {}, { sheetAppearance: 'dark' })
  expect(topicBy('lost').computedStyle.lineColor).toBe('#eeeeeeff')
  // It follows its parent, whose color has been adapted already.
  expect(topicBy('below').computedStyle.lineColor).toBe('#eeeeeeff')
  expect(topicBy('clear').computedStyle.lineColor).toBe('#CC3333')
})

// Fills and texts are listed in the order of `ids`: plain, important, minor, expired. In the last
// row the object styles `importantTopic` alone, so the other three keep their stored white and
// black.
test.each([
  ['ultra-dark', ['#262626', '#FFFFFFFF', '#B3B3B3', '#262626'], ['#ffffff', '#000000FF', '#000000FF', '#404040']],
  ['ultra-light', ['#E6E6E6', '#000000FF', '#666666', '#E6E6E6'], ['#000000FF', '#ffffff', '#ffffff', '#CDCDCD']],
  [
    { importantTopic: { fillColor: '#AA0000', textColor: '#00AA00' } },
    ['#ffffff', '#AA0000', '#ffffff', '#ffffff'],
    ['#000000', '#00AA00', '#000000', '#000000'],
  ],
] as const)('the appearance %j tells the quick styles apart', (sheetAppearance, fills, texts) => {
  const classes = ['importantTopic', 'minorTopic', 'expiredTopic']
  const map = topic(
    'root',
    topic('plain'),
    ...classes.map(name => withPatch(name, { classes: [name], textColor: '#000000' })),
  )
  // Gives all children the same stored colors, "plain" included, so that any difference in the
  // results is due to the appearance. The patches are changed in place and must be so before
  // `styled` reads them.
  for (const child of map.patch.children ?? []) Object.assign(child, { textColor: '#000000', fillColor: '#ffffff' })
  const { topic: topicBy } = styled(map, {}, { sheetAppearance })
  const ids = ['plain', ...classes]
  expect(ids.map(id => topicBy(id).computedStyle.fillColor)).toEqual(fills)
  expect(ids.map(id => topicBy(id).computedStyle.textColor)).toEqual(texts)
})

test('an appearance leaves transparent what is transparent, and branches uncolored where they were', () => {
  // White becomes black while the alpha 80 is kept. In a list of branch colors "none" has to keep
  // its place, since dropping it would shift the colors of the branches after it.
  expect(adaptColorToSheetFill(null, '#FFFFFF80', '#ffffff')).toBe('#00000080')
  expect(grayscaleOf('#00000000')).toBe('#00000000')
  expect(adaptMultiLineColors('#FFFFFF none', '#ffffff')).toBe('#000000ff none')
})

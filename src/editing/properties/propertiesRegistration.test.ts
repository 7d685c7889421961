/*
 * Checks the panel properties by key: what they show for a selection, and what their `mutate`
 * leaves in the sheet. Contexts are made from short sketches of a topic tree, in which a star
 * marks a selected topic. Helpers read a property, write a value through it and fetch the stored
 * element to compare. A write returns a context, so one result can be the start of the next write,
 * and a write that changes nothing is recognised by identity.
 */
import { describe, expect, test, vi } from 'vitest'
import { readUnbalancedRightCount, UNBALANCED_MAP_EXTENSION } from '../../document/views/unbalancedMap'
import type { TextAttributes } from '../../toolkit/text/textSpan'
import type { EditContext } from '../context/editContext'
import { type TopicAttributes, topicOf } from '../context/sheetChanges'
import { contextOf, optionsFor } from '../context/sketch.fixture'
import { computeEquationForSelectedTopics, computeLinkedTopicIdForSelectedTopics } from './computers/topicContents'
import { fontFamilyPropertyComputerOf, percentagePropertyComputerOf } from './kit/adaptors'
import type { PropertyComputer, PropertyComputingOptions } from './kit/propertyComputer'
import { type PropertyValue, propertiesRegistration } from './propertiesRegistration'

/**
 * The options of a test are spread last and win over those made for the context, so a case can put
 * in an older figure or a locked topic.
 */
const propertyOf = (key: string, context: EditContext, options: PropertyComputingOptions = {}) =>
  propertiesRegistration.get(key)!.compute(context, { ...optionsFor(context), ...options })

/**
 * Needs a property that applies and isn't read-only, else the call throws. The cast lets values of
 * a wrong type through to the check under test.
 */
const written = (key: string, value: unknown, context: EditContext, options?: PropertyComputingOptions) =>
  propertyOf(key, context, options)!.mutate!(value as PropertyValue)

const storedOf = ({ sheet }: EditContext, id: string) => topicOf(sheet, id)!.internalElement

// Red occurs at a and c but is listed once, at its first place. Stored colours have their alpha
// last, shown ones have it first: '#0000FF80' comes out as '#800000FF', and '#FF0000' as the
// opaque '#FFFF0000'.
test('several topics show their distinct values, and nothing while one is locked', () => {
  const [red, blue] = [{ fillColor: '#FF0000' }, { fillColor: '#0000FF80' }]
  const context = contextOf('root(a* b* c*)', { a: red, b: blue, c: red })
  expect(propertyOf('topicFillColor', context)).toMatchObject({
    value: '#FFFF0000',
    values: ['#FFFF0000', '#800000FF'],
  })
  expect(propertyOf('topicFillColor', context, { lockedObjects: [{ kind: 'topic', id: 'b' }] })).toBeNull()
  expect(propertyOf('boundaryFillColor', context)).toBeNull()
})

// Only the names in `after` are compared, and undefined there means that the attribute has to be
// gone. A fill or border that was 'none' turns solid along with its new colour. In the text colour
// row, run a loses its own red, so both runs look alike and merge into 'ab'. In the underline row,
// a keeps its line-through and gains the underline, while b has nothing of its own and follows the
// element.
test.each<[key: string, before: TopicAttributes, value: unknown, after: object]>([
  ['topicFillColor', { fillPattern: 'none' }, '#80112233', { fillColor: '#11223380', fillPattern: 'solid' }],
  [
    'topicBorderLineColor',
    { borderLinePattern: 'none', borderLineWidth: '0' },
    '#F00',
    { borderLineColor: '#FF0000FF', borderLinePattern: 'solid', borderLineWidth: '3pt' },
  ],
  ['topicShapeClass', { customWidth: 300 }, 'org.korva.topicShape.rect', { customWidth: undefined }],
  [
    'topicNumberPattern',
    { numberingPattern: 'numeral-roman', numberingTiered: true },
    'none',
    { numberingTiered: undefined },
  ],
  [
    'topicTextColor',
    { title: 'ab', attributedTitle: [{ text: 'a', textColor: '#FF0000' }, { text: 'b' }] },
    '#FF00FF00',
    { textColor: '#00FF00FF', attributedTitle: [{ text: 'ab' }] },
  ],
  [
    'topicTextDecorationUnderline',
    { title: 'ab', attributedTitle: [{ text: 'a', textDecoration: 'line-through' }, { text: 'b' }] },
    true,
    {
      textDecoration: 'underline',
      attributedTitle: [{ text: 'a', textDecoration: 'line-through underline' }, { text: 'b' }],
    },
  ],
])('%s writes what belongs to the value', (key, before, value, after) => {
  const stored = storedOf(written(key, value, contextOf('root(a*)', { a: before })), 'a')
  expect(Object.fromEntries(Object.keys(after).map(name => [name, Reflect.get(stored, name)]))).toEqual(after)
})

// The texts and NaN are stopped by the type check of the registration. Finite numbers such as a
// width of 0 or 100,001 pass that check and have to be refused by the computer behind it.
test.each<[key: string, value: unknown]>([
  ['topicWidth', 0],
  ['topicWidth', 100_001],
  ['topicWidth', '200'],
  ['topicX', -1_000_001],
  ['topicFontSize', -1],
  ['topicFontSize', Number.NaN],
  ['topicLineWidth', -1],
  ['topicFontBold', 'yes'],
  ['topicFontAttributes', 'Arvo'],
])('%s takes no %s', (key, value) => {
  const context = contextOf('root(~a*)')
  expect(written(key, value, context).sheet).toBe(context.sheet)
})

test.each(['$DEFAULT$', null])('%s takes a text that may be unset away', value => {
  const context = contextOf('root(a*)', { a: { classes: ['importantTopic'] } })
  expect(propertyOf('topicQuickStyle', context)?.value).toBe('importantTopic')
  expect(propertyOf('topicQuickStyle', written('topicQuickStyle', value, context))?.value).toBe('$DEFAULT$')
})

// Each step gets the figure made before the title changed, so only the sheet carries one write to
// the next. A writer that started from the figure would bring back 'old', and the line-through
// would replace the underline instead of joining it.
test('a write keeps the edit before it, which the figure does not show yet', () => {
  const context = contextOf('root(~a*)', { a: { title: 'old' } })
  const { sheetFigure } = optionsFor(context)
  const sheet = topicOf(context.sheet, 'a')!.asMutable().attrs({ title: 'new' }).commit().ownerSheet
  const steps = [
    ['topicX', 40],
    ['topicY', 50],
    ['topicFontSize', 30],
    ['topicTextDecorationUnderline', true],
    ['topicTextDecorationLineThrough', true],
  ] as const
  const after = steps.reduce((each, [key, value]) => written(key, value, each, { sheetFigure }), { ...context, sheet })
  expect(storedOf(after, 'a')).toMatchObject({
    position: { x: 40, y: 50 },
    textDecoration: 'line-through underline',
    attributedTitle: [{ text: 'new' }],
  })
})

describe('while a title is edited', () => {
  const at = (offset: number) => ({ index: 0, offset })
  const context: EditContext = {
    ...contextOf('root(abc*)'),
    editSession: {
      kind: 'text-edit',
      source: 'topic-title',
      topicId: 'abc',
      text: 'abc',
      selection: { anchor: at(1), focus: at(2) },
    },
  }

  // The change goes to the callback, and the very same context comes back. What the callback
  // receives is a function: called for a run without attributes, it yields just the font size.
  test('the text at the caret is shown and changed, and the document stays', () => {
    const applyTextAttributes = vi.fn<(change: (current: TextAttributes) => TextAttributes) => void>()
    const options = { typingAttributes: { fontSize: 33 }, applyTextAttributes }
    expect(propertyOf('topicFontSize', context, options)?.value).toBe(33)
    expect(written('topicFontSize', 20, context, options)).toBe(context)
    expect(applyTextAttributes.mock.calls[0]?.[0]({})).toEqual({ fontSize: 20 })
    expect(propertyOf('topicTextAlign', context)?.mutate).toBeNull()
  })

  // No callback is passed, so the write goes to the sheet: the title is split at offsets 1 and 2,
  // the ends of the selection, and the edit session ends.
  test('a text that is only viewed gets the change in its selected part', () => {
    const after = written('topicFontItalic', true, context, { isViewingTextSession: true })
    expect(storedOf(after, 'abc').attributedTitle).toEqual([
      { text: 'a' },
      { text: 'b', fontStyle: 'italic' },
      { text: 'c' },
    ])
    expect(after.editSession).toBeNull()
  })
})

test.each([
  ['root*(a)', 'topicMultiBranchColoringEnabled', true],
  ['root*(a*)', 'topicMultiBranchColoringEnabled', false],
  ['root(a*)', 'topicTaperedLineEnabled', false],
  ['root(a*)', 'topicX', false],
  ['root(~a*)', 'topicX', true],
  ['root(a*)', 'topicHeight', false],
])('in %s, %s is mutable: %s', (sketch, key, isMutable) => {
  expect(propertyOf(key, contextOf(sketch))?.mutate !== null).toBe(isMutable)
})

test.each([
  ['autoBalancedMapEnabled', false],
  ['minorStructureClass', 'org.korva.ui.map.unbalanced'],
])('a map that %s keeps from balancing itself stays as it is, whatever it has stored', (key, value) => {
  // The stored count of 1 has no effect while the map balances itself. Its six branches then stand
  // three to a side, so 3 must be read afterwards; taking up the stored 1 would move two branches
  // across.
  const extensions = {
    [UNBALANCED_MAP_EXTENSION]: { content: [{ name: 'right-number', content: '1' }], resources: [] },
  }
  const balanced = { root: { structureClass: 'org.korva.ui.map.clockwise', extensions } }
  const { sheet } = written(key, value, contextOf('root*(a b c d e f)', balanced))
  expect(readUnbalancedRightCount(sheet.rootTopic)).toBe(3)
})

test('slide settings follow each other, and "auto" takes a choice back', () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const lyric = written('listSlideLayoutId', 'lyric-list', contextOf('root(a(b*(c d)))'))
  // Delivery all at once rules out the lyric layout: it is no longer offered, and 'bullet-list' is
  // shown although 'lyric-list' was written before.
  const atOnce = written('listSlideDeliveryId', 'all-at-once', lyric)
  const layout = propertyOf('listSlideLayoutId', atOnce)
  expect(layout?.value).toBe('bullet-list')
  expect(layout?.possibleValues).toContain('bullet-list')
  expect(layout?.possibleValues).not.toContain('lyric-list')
  const skipped = written('topicSlideVisibility', 'skip', atOnce)
  expect(storedOf(written('topicSlideVisibility', 'auto', skipped), 'b').extensions).toEqual(
    storedOf(atOnce, 'b').extensions,
  )
  expect(propertyOf('listSlideLayoutId', contextOf('root(a*(b))'))).toBeNull()
})

// Null removes only a picture that came from an equation, so the photo's sheet comes back as it
// was. ' x ' and 'x' count as the same equation, which is why 1.png stays and 2.png isn't taken
// up.
test('clearing an equation leaves an ordinary picture alone; blanks around one make no new picture', () => {
  // From before there was a picture: without loaders, every picture stays loading.
  const options = optionsFor(contextOf('root(a*)'))
  const mutate = (context: EditContext) => computeEquationForSelectedTopics(context, options)!.mutate!
  const photo = contextOf('root(a*)', { a: { imageSource: 'zuq:resources/photo.png' } })
  expect(mutate(photo)(null).sheet).toBe(photo.sheet)
  const first = mutate(photo)({ text: 'x', fallbackImageResourcePath: 'resources/1.png' })
  const second = mutate(first)({ text: ' x ', fallbackImageResourcePath: 'resources/2.png' })
  expect(storedOf(second, 'a').imageSource).toBe('zuq:resources/1.png')
  expect(storedOf(mutate(second)(null), 'a').imageSource).toBeUndefined()
})

test('a link to a topic takes the card of the web page with it', () => {
  const card = { content: { title: 'Site', mode: 'preview' }, resources: [] }
  const context = contextOf('root(a* b)', {
    a: { href: 'https://a.test', extensions: { 'org.korva.ui.linkPreview': card } },
  })
  const linked = computeLinkedTopicIdForSelectedTopics(context, optionsFor(context))!.mutate!('b')
  expect(topicOf(linked.sheet, 'a')).toMatchObject({ href: 'korva:#b', extensionProviders: [] })
})

// In floating point 0.29 * 100 is 28.999999999999996, so plain truncation would show 28, while
// plain rounding would turn 0.999 into 100 instead of 99. The families come as B A, B C and C D;
// keeping the last place of each gives A B C D.
test('percentages are not a hair too small; families are offered once, at their last place', () => {
  const context = contextOf('root')
  const constant =
    <Value>(values: Value[], possibleValues?: Value[]): PropertyComputer<Value> =>
    () => ({
      value: values[0]!,
      values,
      possibleValues,
      mutate: null,
    })
  expect(percentagePropertyComputerOf(constant([0.29, 0.57, 0.58, 0.999]))(context)?.values).toEqual([29, 57, 58, 99])
  const faces = (...families: string[]) => families.map(family => ({ family, weight: 400, italic: false }))
  const families = fontFamilyPropertyComputerOf(constant(faces('B', 'A'), faces('B', 'C')))
  expect(families(context, { fontFamilies: ['C', 'D'] })?.possibleValues).toEqual(['A', 'B', 'C', 'D'])
})

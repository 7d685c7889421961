/*
 * Lays out a small sheet with shapes from a table of its own and checks what a topic's attributes
 * become. `figureOf` is the way into each test: it builds a new document, changes one topic,
 * styles the sheet with the extension under test and returns the figure of that topic. The tests
 * share just the constant `shapes`, so they can run in any order. They read attributes and
 * recommendations, while outlines and content widths play no part.
 */
import { describe, expect, it } from 'vitest'
import { zeroInsets } from '../../../basics/geometry/insets'
import { documentOf, sheet, sheetOf, topic } from '../../../document/commands/testDocument.fixture'
import type { TopicPatch } from '../../../document/repository/patches'
import type { LayoutExtensions } from '../../../layout/extensions/layoutExtensions'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { styledTopicsOf } from '../../../layout/topic/styledTopics.fixture'
import { colorFromHexText } from '../../../toolkit/color/rgba'
import { TopicShapeClass } from '../../../toolkit/vocabulary/shapeIds'
import { borderWithoutFill } from './recommendedStyles'
import { defineTopicNodeShapes } from './shapeExtensions'

/**
 * Empty paddings and an empty path satisfy the type; the tests look at the optional traits that
 * are spread in beside them.
 */
const plain = { paddings: () => zeroInsets, outline: () => ({ path: [] }) }
/**
 * `Rect` gets no entry below, so it shows what happens to a shape that the table leaves to others.
 */
const { Star, Document, Card, OnPageReference, Rect } = TopicShapeClass
/**
 * The entries stand in another order than the first test expects, so that test fails if the order
 * of the table leaks into the panel.
 */
const shapes = defineTopicNodeShapes({
  [Star]: { ...plain, isNodeShapeProportional: true, recommendedStyles: borderWithoutFill },
  [OnPageReference]: { ...plain, isNodeContentOutside: true, hidesTopicImageView: true },
  [Document]: { ...plain, suitsCallouts: true, hasBorderInFillColor: true },
  [Card]: { ...plain, suitsCallouts: true, allowedLinePatterns: ['none', 'solid'] },
})

/**
 * The id has to be one of `root`, `main`, `sub` or `callout`; any other ends in the error below
 * instead of a figure without the wanted attributes.
 */
function figureOf(id: string, attributes: Partial<TopicPatch> = {}, ...extensions: LayoutExtensions[]) {
  const root = topic('root', topic('main', topic('sub'))).callout(topic('callout'))
  const document = documentOf(sheet('sheet', root))
  const changed = document.query({ id })?.asTopic()?.asMutable().attrs(attributes).commit().ownerDocument
  if (!changed) throw new Error(`No topic ${id}`)
  // The extensions of a test are listed ahead of `shapes`.
  return styledTopicsOf(sheetOf(changed), { extensions: [...extensions, shapes] }).topic(id)
}

describe('the shapes on offer', () => {
  it('come in the order of the panel, and fewer for callouts', () => {
    expect(figureOf('main').viewAttributes.availableNodeShapeClasses).toEqual([Card, Star, Document, OnPageReference])
    // Star and OnPageReference drop out because their entries don't set `suitsCallouts`.
    expect(figureOf('callout').viewAttributes.availableNodeShapeClasses).toEqual([Card, Document])
  })

  it('are none where the structure sets the shape', () => {
    // Any value but null before the user's own counts as a shape set by the structure, even
    // `cell`, which the table doesn't have.
    const structure = { topicExtensions: { styleCascade: { shapeClass: { preUserValue: () => 'cell' } } } }
    expect(figureOf('main', {}, structure).viewAttributes.availableNodeShapeClasses).toEqual([])
  })
})

describe('a shape decides', () => {
  it('which border patterns and widths its topics have', () => {
    // `dash` is not among the two patterns that Card allows, so the topic must end up with `solid`
    // although the attribute is stored.
    const { viewAttributes } = figureOf('main', { shapeClass: Card, borderLinePattern: 'dash' })
    expect(viewAttributes.availableNodeBorderLinePatterns).toEqual(['none', 'solid'])
    expect(viewAttributes.nodeBorderLinePattern).toBe('solid')
    // Card says nothing about proportions, so this `false` comes from the functions after the
    // table.
    expect(viewAttributes.isNodeShapeProportional).toBe(false)
    expect(figureOf('main', { shapeClass: Star }).viewAttributes.isNodeShapeProportional).toBe(true)
  })

  it('on a border in the color of the fill, as long as the user chooses none', () => {
    const borderColorWith = (attributes: Partial<TopicPatch>) =>
      figureOf('main', { fillColor: '#112233', ...attributes }).viewAttributes.nodeBorderLineColor
    // Two different colors, so that each expectation can tell the fill from the user's choice.
    const [fill, own] = [colorFromHexText('#112233'), colorFromHexText('#445566')]
    expect(borderColorWith({ shapeClass: Document })).toEqual(fill)
    expect(borderColorWith({ shapeClass: Document, borderLineColor: '#445566' })).toEqual(own)
    // Without a fill pattern there is no visible fill to follow, although `fillColor` is still
    // set.
    expect(borderColorWith({ shapeClass: Document, fillPattern: 'none' })).not.toEqual(fill)
    expect(borderColorWith({ shapeClass: Rect })).not.toEqual(fill)
  })

  it('whether the content stands outside, before the topic has its styles', () => {
    // Reads `extendedAttributes`, which find the shape through the topic and its theme rather than
    // through `viewAttributes.nodeShapeClass`.
    const isOutside = (id: string, shapeClass?: string) =>
      figureOf(id, { shapeClass }).extendedAttributes.isNodeContentOutsideNodeShape
    expect(isOutside('main', OnPageReference)).toBe(true)
    expect(isOutside('main')).toBe(false)
    const image = { imageSource: 'zuq:resources/a.png' }
    // The same image has a source under the default shape, so the null below is the work of
    // OnPageReference alone.
    expect(figureOf('main', image).viewAttributes.imageViewSource).not.toBeNull()
    expect(figureOf('main', { ...image, shapeClass: OnPageReference }).viewAttributes.imageViewSource).toBeNull()
  })

  it('what changes together with it', () => {
    const border = { borderLineWidth: '0', borderLinePattern: 'none' }
    // Calls each function that Star recommends with the figure of the topic as it is before the
    // change; the topic itself doesn't have the shape Star here.
    const recommendedFor = (id: string, attributes: Partial<TopicPatch>) => {
      const figure = figureOf(id, attributes, { registeredLinePatterns: ['none', 'solid'] })
      const styles = figure.viewAttributes.recommendedStylesForChangingNodeShapeClass.get(Star) ?? {}
      return Object.fromEntries(
        Object.entries(styles).map(([key, recommend]) => [key, recommend(figure as TopicFigure)]),
      )
    }
    // A border of width 0 and pattern `none` would leave Star invisible, so both are replaced; a
    // main topic gets width 2.
    expect(recommendedFor('main', border)).toEqual({
      fillPattern: 'none',
      borderLineWidth: '2',
      borderLinePattern: 'solid',
    })
    expect(recommendedFor('sub', border).borderLineWidth).toBe('1')
    // A border that can be seen already is left alone: both functions answer null, while the fill
    // is removed in any case.
    expect(recommendedFor('sub', { borderLineWidth: '3', borderLinePattern: 'solid' })).toEqual({
      fillPattern: 'none',
      borderLineWidth: null,
      borderLinePattern: null,
    })
  })
})

/*
 * Checks how theme rules are matched and merged, and holds the themes to limits that their types
 * can't express. The first tests pass small rule tables, a language or a fixed chance through the
 * matching functions. The block at the end runs the same four checks for each appearance id. It
 * gathers backgrounds and shapes straight from the rules, so a value counts even where another
 * rule would override it.
 */
import { existsSync } from 'node:fs'
import { describe, expect, it } from 'vitest'
import { blendColors, contrastRatioBetween } from '../../toolkit/color/colorMath'
import { blackColor, white } from '../../toolkit/color/rgba'
import { slideAppearanceIds } from '../../toolkit/vocabulary/topicContent/slideSettings'
import { SLIDE_LAYOUT_VARIANTS } from '../layouts/slideLayouts'
import { themes } from '../layouts/slides.fixture'
import { SLIDE_SIZES } from '../records/slideGeometry'
import { svgIntrinsicSize } from '../text/svgMarkup'
import { slideFontFacesOf } from './slideFonts'
import { matchBoxStyles, matchSlideStyles } from './slideStyles'
import { type BoxRules, resolveMetrics } from './slideTheme'
import { makeSlideThemes, slideThemeFor } from './slideThemes'

const subtopicText = { contentType: 'text', roles: ['subtopic'] } as const

// The traits below give the slide the classes "list" and "layout-brace-list" and the box "text"
// and "subtopic". A bare "box" matches too and wins by coming last. "slide:active" fails because
// the number of states must agree, here one against none.
it.each<[string, BoxRules, string | undefined]>([
  ['the later rule wins', { 'box.text': { fontWeight: 'a' }, 'slide.list box.subtopic': { fontWeight: 'b' } }, 'b'],
  ['however general it is', { 'slide.list  box.subtopic': { fontWeight: 'b' }, box: { fontWeight: 'a' } }, 'a'],
  [
    'all classes must match',
    { 'slide.list.layout-only-child box': { fontWeight: 'a' }, 'box.text.title': { fontWeight: 'b' } },
    undefined,
  ],
  ['a state matches nothing', { 'slide:active box': { fontWeight: 'a' } }, undefined],
  ['nor does a rule without a box', { 'slide.list': { fontWeight: 'a' } }, undefined],
])('among box rules %s', (_name, boxStyles, weight) => {
  // The spread makes a new theme object for each case. Matched values are remembered per theme
  // object, and the traits are the same each time, so a shared object would return the first
  // case's result.
  const values = matchBoxStyles({ ...themes.default, boxStyles }, subtopicText, { type: 'list', layout: 'brace-list' })
  expect(values.fontWeight).toBe(weight)
})

it('sets the rules of a language over a theme without changing the theme', () => {
  const fontIn = (language: string) =>
    matchBoxStyles(slideThemeFor(themes, 'midnight-rose', language), subtopicText, {}).fontFamily?.[0]
  // "constructor" stands for names that plain objects inherit: the overrides are looked up in a
  // Map, which finds nothing for it and leaves the theme as it is.
  expect(['zh', 'en', 'constructor'].map(fontIn)).toEqual([
    'PingFang SC',
    'Lumenhand Serif Title',
    'Lumenhand Serif Title',
  ])
})

it('lets chance pair sets of shapes with main branches', () => {
  const firstShapeBy = (random: number) => {
    // Each call makes a new set of themes, since a set keeps a theme once it is drawn. Empty
    // traits match only rules whose slide selector has no classes or states.
    const { backgroundShapeTemplates } = matchSlideStyles(makeSlideThemes(() => random).innocence, {})
    return backgroundShapeTemplates?.find(({ styles }) => styles['16:9']?.groupIndex === 0)?.id
  }
  expect(new Set([0, 0.25, 0.45, 0.65, 0.99].map(firstShapeBy)).size).toBe(5)
})

describe.each(slideAppearanceIds)('%s', appearanceId => {
  const theme = themes[appearanceId]
  const rules = Object.values(theme.slideStyles)
  const shapes = rules.flatMap(rule => [
    ...(rule.backgroundShapeTemplates ?? []),
    ...(rule.fitInPageTopicAddedBackgroundShapeTemplates ?? []),
  ])

  it('sets titles and subtopics with a contrast of 4.5 against every background, brick, filled shape and photo', () => {
    const behindText = { type: 'topic', layout: 'image-topic-slide', imagePlacement: 'full' } as const
    const { opacity } = matchBoxStyles(theme, { contentType: 'image', roles: ['primaryImage'] }, behindText)
    const { backgroundColor } = theme.slideStyles.slide
    // Black and white are the extremes a photo can reach, blended at the picture's opacity over
    // the default background.
    const grounds = [
      ...[blackColor(), white()].map(photo => blendColors({ ...photo, a: opacity ?? 1 }, backgroundColor)),
      ...rules.map(rule => rule.backgroundColor),
      ...rules
        .flatMap(rule => rule.backgroundColorBricks ?? [])
        .flatMap(({ styles }) => Object.values(styles).map(style => style.color)),
      ...shapes.flatMap(({ styles }) => Object.values(styles).map(style => style.fillColor)),
    ]
    const inks = Object.values(SLIDE_LAYOUT_VARIANTS).flatMap(({ id }) =>
      (['title', 'subtopic'] as const).map(
        role => matchBoxStyles(theme, { contentType: 'text', roles: [role] }, { layout: id }).textColor,
      ),
    )
    const pairs = [...new Set(inks)].flatMap(ink => grounds.flatMap(ground => (ground ? [{ ink, ground }] : [])))
    // The negated comparison also reports a ratio that is NaN, which "< 4.5" would let pass.
    expect(pairs.filter(({ ink, ground }) => !(contrastRatioBetween(ink, ground) >= 4.5))).toEqual([])
  })

  it('has whole font sizes in ranges that run downwards, which is all that a search can end on', () => {
    for (const size of Object.values(SLIDE_SIZES)) {
      const metrics = new Map(Object.entries(resolveMetrics(theme, size)))
      // A "Max" key is compared with its "Min" partner. Other keys meet their own value and can
      // fail only by not being whole.
      const faulty = [...metrics].filter(
        ([key, value]) =>
          key.includes('FontSize') &&
          (!Number.isInteger(value) || value < (metrics.get(key.replace('Max', 'Min')) ?? 0)),
      )
      expect(faulty).toEqual([])
    }
  })

  it('lets only shapes bounce that stay about their size', () => {
    const bouncing = shapes.flatMap(({ styles }) =>
      Object.values(styles).filter(({ privilegedAnimation }) => privilegedAnimation === 'bouncing'),
    )
    // A bounce adds 25 to the length of the scaled drawing, which is then scaled once more.
    const growths = bouncing.map(({ content, scale = 1 }) => 25 / svgIntrinsicSize(content).width / scale ** 2)
    // A drawing 100 wide grows by 0.25 at scale 1, but by 25 / 100 / 0.25 = 1 at scale 0.5, which
    // fails.
    expect(Math.max(0, ...growths)).toBeLessThan(0.6)
  })

  it('draws a shape with the same commands wherever it may morph, and has the files of its fonts', () => {
    const commands = new Map<string, string>()
    for (const { id, styles } of theme.slideStyles.slide.backgroundShapeLaunchEffect ? [] : shapes) {
      for (const { content } of Object.values(styles)) {
        // Only the first path counts: "M0 0L10 5Z" becomes "MLZ".
        const letters = / d="([^"]*)"/.exec(content)?.[1]?.replace(/[^a-z]/gi, '') ?? ''
        expect(letters, id).toBe(commands.get(id) ?? letters)
        commands.set(id, letters)
      }
    }
    const files = slideFontFacesOf(theme).map(({ source }) => `resources${source.split('"')[1]}`)
    // Without this an empty list would pass the next check.
    expect(files.length).toBeGreaterThan(0)
    expect(files.filter(file => !existsSync(file))).toEqual([])
  })
})

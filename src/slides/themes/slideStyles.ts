import { filterNonNullable } from '../../basics/existence'
import type { ImagePlacement } from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { TopicLevel } from '../content/topicRelations'
import type { Box, BoxContentType, BoxRole } from '../records/box'
import type { SlideLayoutVariantId } from '../records/layoutIds'
import { presentFields } from '../records/presentFields'
import type { SlideType } from '../records/requests'
import type { Slide, SlideStyleValues } from '../records/slide'
import type { SlideDraft } from '../records/slideDraft'
import type { BoxStyleValues, ResolvedMetrics, SlideTheme } from './slideTheme'

// A selector names a slide, a box, or a box on a slide: "slide.list.level-mainTopic box.title". Rules are merged in the
// order of their table, however many classes they name, and what a layout has set itself wins over all of them.

/** What a layout knows of a slide beyond its record. */
export interface LayoutTraits {
  readonly layout?: SlideLayoutVariantId
  /** What a topic slide is mainly about. */
  readonly contentPrincipal?: 'note' | 'title'
  readonly states?: Readonly<Record<string, boolean>>
}

export interface SlideTraits extends LayoutTraits {
  readonly type?: SlideType
  readonly topicLevel?: TopicLevel
  readonly imagePlacement?: ImagePlacement
}

export interface BoxTraits {
  readonly contentType: BoxContentType
  readonly roles: readonly BoxRole[]
}

export function applySlideStyles(
  slide: SlideDraft,
  { hitRegionHPadding, hitRegionVPadding, hitRegionLineWidth, hitRegionCornerRadius }: Partial<ResolvedMetrics>,
  theme: SlideTheme,
  traits: LayoutTraits,
): void {
  const ofMetrics = presentFields({ hitRegionHPadding, hitRegionVPadding, hitRegionLineWidth, hitRegionCornerRadius })
  Object.assign(slide, { ...matchSlideStyles(theme, traitsOf(slide, traits)), ...ofMetrics, ...presentFields(slide) })
}

/** The box with the theme's values for all that it doesn't set. Fields without a value are dropped. */
export function applyBoxStyles<Styled extends Box>(
  box: Styled,
  slide: Slide,
  theme: SlideTheme,
  traits: LayoutTraits = {},
): Styled {
  return presentFields(box, matchBoxStyles(theme, box, traitsOf(slide, traits)))
}

function traitsOf({ type, topicLevel, imagePlacement }: Slide, traits: LayoutTraits): SlideTraits {
  return { type, topicLevel, imagePlacement, ...traits }
}

export function matchSlideStyles(theme: SlideTheme, traits: SlideTraits): SlideStyleValues {
  const slide = slideElementOf(traits)
  return mergeRules(theme.slideStyles, selector => !!selector.slide && matchesSlide(selector.slide, slide))
}

// A long list asks for the same few kinds of boxes thousands of times.
const matchedBoxStyles = new WeakMap<SlideTheme, Map<string, BoxStyleValues>>()

export function matchBoxStyles(theme: SlideTheme, box: BoxTraits, traits: SlideTraits): BoxStyleValues {
  const slide = slideElementOf(traits)
  const classes: readonly string[] = [box.contentType, ...box.roles]
  const key = `${slide.classes}:${slide.states} ${classes}`
  const known = matchedBoxStyles.get(theme) ?? new Map<string, BoxStyleValues>()
  const values =
    known.get(key) ??
    mergeRules(
      theme.boxStyles,
      selector =>
        !!selector.box?.classes.every(name => classes.includes(name)) &&
        matchesSlide(selector.slide ?? { classes: [], states: [] }, slide),
    )
  matchedBoxStyles.set(theme, known.set(key, values))
  return values
}

function mergeRules<Values>(
  rules: Readonly<Record<string, Values>>,
  matches: (selector: StyleSelector) => boolean,
): Values {
  const matching = Object.entries(rules).filter(([selector]) => matches(parseStyleSelector(selector)))
  return Object.assign({}, ...matching.map(([, values]) => values))
}

function matchesSlide({ classes, states }: SelectorElement, slide: SelectorElement): boolean {
  return (
    classes.every(name => slide.classes.includes(name)) &&
    states.length === slide.states.length &&
    states.every(name => slide.states.includes(name))
  )
}

function slideElementOf({ type, topicLevel, layout, imagePlacement, contentPrincipal, states }: SlideTraits) {
  return {
    classes: filterNonNullable([
      type,
      topicLevel && `level-${topicLevel}`,
      layout && `layout-${layout}`,
      imagePlacement && `image-placement-${imagePlacement}`,
      contentPrincipal && `content-principal-${contentPrincipal}`,
    ]),
    states: states ? Object.keys(states).filter(name => states[name]) : [],
  }
}

export interface StyleSelector {
  readonly slide?: SelectorElement
  readonly box?: SelectorElement
}

interface SelectorElement {
  readonly classes: readonly string[]
  readonly states: readonly string[]
}

/** Of an element that is named twice the later one counts; other elements are ignored. */
export function parseStyleSelector(text: string): StyleSelector {
  const selector: { slide?: SelectorElement; box?: SelectorElement } = {}
  for (const [, name, classes = '', states = ''] of text.matchAll(/([\w-]+)((?:\.[\w-]+)*)((?::[\w-]+)*)/g)) {
    if (name === 'slide' || name === 'box') {
      selector[name] = { classes: classes.split('.').slice(1), states: states.split(':').slice(1) }
    }
  }
  return selector
}

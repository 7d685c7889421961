import type { Box } from '../records/box'
import type { SlideLayoutVariantId } from '../records/layoutIds'
import type { SlideDraft } from '../records/slideDraft'
import { rememberingMeasurer, type TextMeasurer } from '../text/textMeasurer'
import { applyBoxStyles, applySlideStyles, type LayoutTraits } from '../themes/slideStyles'
import { type ResolvedMetrics, resolveMetrics, type SlideTheme } from '../themes/slideTheme'

/** What a variant is handed to lay a template slide out with. */
export interface TemplateOptions {
  readonly theme: SlideTheme
  readonly measurer: TextMeasurer
  /** Some lists give the subtopics after this index the role "pending" already in their template; 0 by default. */
  readonly numberOfVisibleTopics?: number
}

/** One template slide in the making. */
export interface LayoutContext extends Required<TemplateOptions> {
  readonly slide: SlideDraft
  readonly variantId: SlideLayoutVariantId
  readonly metrics: ResolvedMetrics
  /** The slide between its left and right paddings. */
  readonly contentWidth: number
  /** The slide between its top and bottom paddings. */
  readonly contentHeight: number
  /** The box with the theme's values for this slide and variant. */
  styled<Styled extends Box>(box: Styled, traits?: LayoutTraits): Styled
}

/** Gives the slide the theme's values; every variant starts with it. */
export function beginLayout(
  slide: SlideDraft,
  variantId: SlideLayoutVariantId,
  { theme, measurer, numberOfVisibleTopics = 0 }: TemplateOptions,
  contentPrincipal?: LayoutTraits['contentPrincipal'],
): LayoutContext {
  const metrics = resolveMetrics(theme, slide)
  applySlideStyles(slide, metrics, theme, { layout: variantId, contentPrincipal })
  return {
    slide,
    variantId,
    theme,
    metrics,
    measurer: rememberingMeasurer(measurer),
    numberOfVisibleTopics,
    contentWidth: slide.width - 2 * metrics.hSlidePadding,
    contentHeight: slide.height - 2 * metrics.vSlidePadding,
    styled: (box, traits) => applyBoxStyles(box, slide, theme, { layout: variantId, ...traits }),
  }
}

/** A font size that no theme can change: a percentage of the slide's smaller side. */
export function fixedFontSize({ slide }: LayoutContext, percent: number): number {
  return Math.round((percent * Math.min(slide.width, slide.height)) / 100)
}

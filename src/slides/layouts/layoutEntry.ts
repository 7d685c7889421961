import type { TemplateOptions } from '../boxes/layoutContext'
import type { SlideContent } from '../content/slideContent'
import type { SlideLayoutId, SlideLayoutVariantId } from '../records/layoutIds'
import type { SlideType } from '../records/requests'
import type { Slide } from '../records/slide'
import type { LayoutOptions } from '../records/slideAlias'
import type { SlideDraft } from '../records/slideDraft'

/** A layout decides which variant arranges a slide. */
export interface SlideLayoutEntry<Id extends SlideLayoutId = SlideLayoutId> {
  readonly id: Id
  /** Whether a person's choice of this layout is accepted. */
  isEligibleFor(type: SlideType, content: SlideContent): boolean
  computeLayoutVariant(slide: Slide, content: SlideContent): SlideLayoutVariantId
}

/** A variant arranges a slide in two stages, each of which fills the draft that it is given. */
export interface SlideLayoutVariant<Id extends SlideLayoutVariantId = SlideLayoutVariantId> {
  /** Also the style class "layout-<id>" of its slides. */
  readonly id: Id
  /** Once for a slide type and topic: measures and places the boxes. */
  layoutTemplateSlide(slide: SlideDraft, content: SlideContent, options: TemplateOptions): void
  /** Once for each place in the deck, and without measuring: adds states, animations and decoration. */
  readonly generatePresentationalSlide: PresentationalStep
}

/** `disablesAnimations` only stills the decoration; whether entrances play is for the slideshow to decide. */
export type PresentationalStep = (
  slide: SlideDraft,
  content: SlideContent,
  disablesAnimations: boolean,
  options?: LayoutOptions,
) => void

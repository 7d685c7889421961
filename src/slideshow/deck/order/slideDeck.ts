/*
 * Makes the slides of a map on demand. A lookup by alias finds the topic whose outline has that
 * slide, stores a maker for each slide of the outline under all its aliases, and runs only the
 * maker asked for. The maker takes the template for its slide type and topic, laid out from the
 * topic's content, and adds the slide's place in the deck. Content, templates and makers are
 * cached separately, and whatever drops content drops the slides built from it too.
 */
import type { Size } from '../../../basics/geometry/size'
import { buildSlideContent, type SlideContent } from '../../../slides/content/slideContent'
import type { TopicContentProvider } from '../../../slides/content/topicContentProvider'
import { layOutTemplateSlide, presentationalSlideOf } from '../../../slides/layouts/slideComposer'
import type { SlideType } from '../../../slides/records/requests'
import type { DeckPlace, Slide } from '../../../slides/records/slide'
import { type LayoutOptions, type SlideAlias, slideAliasKey } from '../../../slides/records/slideAlias'
import type { TextMeasurer } from '../../../slides/text/textMeasurer'
import type { SlideTheme } from '../../../slides/themes/slideTheme'
import { type SlideThemes, slideThemeFor } from '../../../slides/themes/slideThemes'
import type { ListSlideDelivery, SlideAppearanceId } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import { aliasOf, deckPlaceOf, generateSlideSpecsForTopic, generatingTopicOfAlias } from './outline'

/** What slides are made with. */
export interface ComposingTools {
  readonly themes: SlideThemes
  readonly measurer: TextMeasurer
}

/** What all slides of a deck depend on. */
export interface DeckSettings {
  readonly slideSize: Size
  readonly appearanceId: SlideAppearanceId
  readonly disablesWatermark: boolean
  readonly preferredLanguage: string
  readonly listSlideDelivery: ListSlideDelivery
}

/** What the rules of visibility and navigation ask of a deck. */
export interface SlideLookups {
  getSlideContent(topicId: string): SlideContent | null
  getSlideByAlias(alias: SlideAlias): Slide | null
  /** The topic slide of the topic, or else of the one at which the deck starts. */
  getStartingSlide(topicId?: string | null): Slide | null
}

/** The slides of a map. Each is made when it is first looked up, and is one object under all its aliases. */
export class SlideDeck implements SlideLookups {
  /** Read when a slide is made; those made earlier stay as they are. */
  disablesAnimations = false
  private readonly contents = new Map<string, SlideContent | null>()
  private readonly templates = new Map<string, Slide>()
  /**
   * Topics whose makers are in the store. Without this, a lookup of an alias that an outline lacks
   * would store that outline again, and its slides would come back as new objects.
   */
  private readonly outlinedTopics = new Set<string>()
  private readonly store = new Map<string, () => Slide>()

  constructor(
    readonly contentProvider: TopicContentProvider,
    private currentSettings: DeckSettings,
    private readonly tools: ComposingTools,
  ) {}

  get settings(): DeckSettings {
    return this.currentSettings
  }

  get theme(): SlideTheme {
    return slideThemeFor(this.tools.themes, this.settings.appearanceId, this.settings.preferredLanguage)
  }

  changeSettings(change: Partial<DeckSettings>): void {
    // The settings are replaced, not altered, so an object read from `settings` earlier keeps its
    // old values. Slides have size, theme and watermark laid into them and must be made anew.
    this.currentSettings = { ...this.currentSettings, ...change }
    this.forgetSlides()
  }

  forgetSlides(): void {
    // These three must go together: with the store emptied but a topic still marked as outlined,
    // `storeOutlineOf` would return early and the topic's slides could no longer be found.
    for (const cache of [this.templates, this.outlinedTopics, this.store]) cache.clear()
  }

  /** Of one topic, or of all. */
  forgetContent(topicId?: string): void {
    if (topicId === undefined) this.contents.clear()
    else this.contents.delete(topicId)
    // All slides go, even when one topic is named; the cached content of the other topics stays.
    this.forgetSlides()
  }

  getSlideContent(topicId: string): SlideContent | null {
    // Asks `has` rather than testing the value, because null is cached as well: a topic without
    // content isn't built again until its content is forgotten.
    if (!this.contents.has(topicId)) {
      this.contents.set(topicId, buildSlideContent(topicId, this.contentProvider, this.settings.listSlideDelivery))
    }
    return this.contents.get(topicId) ?? null
  }

  getTemplateSlide(type: SlideType, topicId: string): Slide | null {
    // The closing slide needs no content from the map, so it can't come out as null here. It is
    // laid out at each call; the maker in `storeOutlineOf` is what keeps it one object.
    if (type === 'epilogue') return this.generateTemplateSlide(type, makeEpilogueContent(topicId))
    const content = this.getSlideContent(topicId)
    if (!content) return null
    // All list slides of a topic share the template `list:<topicId>`; their layout options are
    // applied later, in `assemblePresentationalSlide`.
    const key = `${type}:${topicId}`
    if (!this.templates.has(key)) this.templates.set(key, this.generateTemplateSlide(type, content))
    return this.templates.get(key) ?? null
  }

  getSlideByAlias(alias: SlideAlias): Slide | null {
    const key = slideAliasKey(alias)
    // The alias may belong to another topic's outline: `outroOfTopic` of a subtopic is a list
    // slide of its parent. If that outline doesn't have the alias either, the second look at the
    // store gives null.
    if (!this.store.has(key)) this.storeOutlineOf(generatingTopicOfAlias(alias, this.contentProvider))
    return this.store.get(key)?.() ?? null
  }

  getStartingSlide(topicId?: string | null): Slide | null {
    const startId = topicId ?? this.contentProvider.getStartingTopicId()
    return startId === null ? null : this.getSlideByAlias(aliasOf('startOfTopic', startId))
  }

  /** What a slide from before a change has become. */
  findAgain({ aliases }: Slide): Slide | null {
    // The first alias is the entry's own, as `deckPlaceOf` puts it before those lent by
    // neighbours. For a list slide it holds topic and index, so the slide found is the one that
    // now has that index.
    return aliases?.[0] ? this.getSlideByAlias(aliases[0]) : null
  }

  private generateTemplateSlide(type: SlideType, content: SlideContent): Slide {
    const { slideSize: size, disablesWatermark } = this.settings
    return layOutTemplateSlide(type, content, {
      size,
      theme: this.theme,
      measurer: this.tools.measurer,
      disablesWatermark,
    })
  }

  private storeOutlineOf(topicId: string | null): void {
    const content = topicId === null || this.outlinedTopics.has(topicId) ? null : this.getSlideContent(topicId)
    if (!content) return
    this.outlinedTopics.add(content.topic.id)
    generateSlideSpecsForTopic(content).forEach((spec, index, specs) => {
      const { type, layoutOptions } = spec
      // An entry without a type is a link to a slide of another outline. It gets no maker, but has
      // its part in the places of the entries beside it.
      if (!type) return
      const place = deckPlaceOf(spec, specs[index - 1], specs[index + 1])
      let slide: Slide | undefined
      // One variable per entry, shared by all its aliases, so slides can be compared with `===`,
      // as `isShownByFeatures` does.
      const lookUp = () => (slide ??= this.assemblePresentationalSlide(type, place, content, layoutOptions))
      for (const alias of place.aliases ?? []) this.store.set(slideAliasKey(alias), lookUp)
    })
  }

  private assemblePresentationalSlide(
    type: SlideType,
    place: DeckPlace,
    content: SlideContent,
    options?: LayoutOptions,
  ) {
    const topicId = content.topic.id
    const template = this.getTemplateSlide(type, topicId)
    if (!template) throw new Error(`Unable to obtain template slide for type "${type}" and topicId "${topicId}"`)
    return presentationalSlideOf(template, place, content, this.disablesAnimations, options)
  }
}

/** What the closing slide shows. */
function makeEpilogueContent(topicId: string): SlideContent {
  // Title and relations are fixed, so nothing of the topic but its id reaches the layout.
  return {
    topic: { id: topicId, title: 'Thank you' },
    topicLevel: 'centralTopic',
    parentTopic: null,
    siblingTopics: [],
    subtopics: [],
    headerTopic: null,
    calloutTopic: null,
    summarySubtopics: [],
    computedListSlideDelivery: 'one-by-one-drill-in',
  }
}

/*
 * Supplies the parts from which a theme's tables are put together: box rules, slide rules and
 * metrics. commonBoxRules turns a theme's lettering into a table, withRules lays differences over
 * it, and dimensionOf lays a theme's own metrics over the base ones. The order of keys carries
 * meaning, since matching merges rules from first to last and a later one wins field by field. A
 * selector must also be spelled exactly as in the table to be merged with its rule instead of
 * being added behind the others.
 */
import type { BoxRole } from '../records/box'
import type { SlideLayoutVariantId } from '../records/layoutIds'
import type { SlideStyleValues } from '../records/slide'
import { vmin, vw } from '../records/slideGeometry'
import { LANDSCAPE_BASE_METRICS, PORTRAIT_BASE_METRICS, type SlideThemeMetrics } from './baseMetrics'
import type { BoxRules, BoxStyleValues, SlideTheme } from './slideTheme'

// What all themes are made of; a theme is its differences.

export const COMMON_SLIDE_VALUES = {
  opacity: 1,
  backgroundOpacity: 1,
  hitRegionFillColor: 'rgba(196, 196, 196, 0.12)',
  hitRegionActiveFillColor: 'rgba(196, 196, 196, 0.3)',
  hitRegionBoxShadow: '0px 1px 21px -7px rgba(0, 0, 0, 0.15)',
  hitRegionStrokeColor: 'rgba(185, 185, 185, 0.1)',
  hitRegionLineWidth: 1,
  hitRegionCornerRadius: 18,
  hitRegionHighlightTextColor: '#0A84FF',
  opacityForPendingSubtopicsUnderPresenterPerspectiveMode: 0.2,
}

/** The same rules for the slides of main topics, and then for those of floating topics. */
export function forBranchTopics(rules: Readonly<Record<string, SlideStyleValues>>): Record<string, SlideStyleValues> {
  // "slide.list" becomes "slide.list.level-mainTopic" and later "slide.list.level-floatingTopic".
  // The class is appended to the end of the text, so the selectors given must name a slide and no
  // box after it.
  const entries = ['mainTopic', 'floatingTopic'].flatMap(level =>
    Object.entries(rules).map(([selector, values]) => [`${selector}.level-${level}`, values]),
  )
  return Object.fromEntries(entries)
}

export interface Lettering {
  readonly ink: string
  /**
   * Becomes the font family of all text boxes, and through the finished rules also decides which
   * font files slideFontFacesOf picks.
   */
  readonly fonts: readonly string[]
  /**
   * Titles of fishbones and timelines are bold whatever this says.
   */
  readonly weight: string
  /** Of lines, bullets and arrows; the ink by default. */
  readonly accent?: string
}

/** The selector of a role on the slides of a variant. */
export function on(variantId: SlideLayoutVariantId, role: BoxRole): string {
  // For "brace-list" and "title" this gives "slide.layout-brace-list box.title". It names no
  // content type, so "slide.layout-brace-list box.text.title" would be a separate rule with its
  // own place in the order.
  return `slide.layout-${variantId} box.${role}`
}

/**
 * General rules come first and those of single layouts after them, so that a layout's 60px title
 * beats the 24px of "box.text". Moving a general rule to the end would undo the layouts' values
 * for the fields it sets.
 */
export function commonBoxRules({ ink, fonts, weight, accent = ink }: Lettering): BoxRules {
  const set = { fontWeight: weight }
  const centered: BoxStyleValues = { ...set, textAlignment: 'center' }
  const boldCentered: BoxStyleValues = { fontWeight: 'bold', textAlignment: 'center' }
  const breaking: BoxStyleValues = { overflowWrap: 'break-word' }
  const entry = { ...set, ...breaking }
  // Sets no width, so a shape with this rule alone keeps the 1 of "box.shape".
  const separator = { strokeColor: accent, lineCap: 'round' }
  const line = (lineWidth: number) => ({ ...separator, lineWidth })
  const joinedLine = (lineWidth: number) => ({ ...line(lineWidth), lineJoin: 'round' })
  // Bullets, arrows and time points are filled areas, so the accent goes into the fill and not the
  // stroke.
  const solid = { fillColor: accent }
  return {
    box: { opacity: 1, transform: 'none' },
    'box.text': {
      fontFamily: fonts,
      fontSize: '24px',
      lineHeight: '1em',
      ...set,
      fontStyle: 'normal',
      textColor: ink,
      textAlignment: 'leading',
    },
    'box.shape': { lineWidth: 1, lineCap: 'round' },
    'box.headerLine': separator,
    'box.labelBorder': { strokeColor: accent, lineWidth: 2 },
    'box.note': { ...set, opacity: 0.8 },
    ...(weight !== 'normal' && { 'box.htmlNote': { fontWeight: 'normal', opacity: 0.8 } }),
    'box.callout': { ...set, fontStyle: 'italic', opacity: 0.6 },
    'box.svg-template.hyperlink': { borderWidth: 2, borderRadius: 4 },
    [on('topic-slide', 'title')]: { ...centered, ...breaking },
    [on('image-topic-slide', 'title')]: { ...entry, textAlignment: 'leading' },
    [TEXT_OVER_PICTURE]: { textShadow: '0 0 8px rgba(0, 0, 0, 0.3)' },
    [on('brace-list', 'title')]: centered,
    [on('brace-list', 'subtopic')]: entry,
    [on('brace-list', 'curlyBrace')]: line(6),
    [on('lyric-list', 'title')]: { fontSize: '60px', ...set },
    [on('lyric-list', 'subtopic')]: entry,
    [on('lyric-list', 'arrow')]: solid,
    [on('bullet-list', 'title')]: { fontSize: '60px', ...set },
    [on('bullet-list', 'subtopic')]: entry,
    [on('bullet-list', 'bulletDot')]: solid,
    [on('tree-chart', 'title')]: { ...set, textAlignment: 'leading' },
    [on('tree-chart', 'treeBranch')]: joinedLine(8),
    [on('tree-chart', 'subtopic')]: entry,
    [on('summary', 'curlyBrace')]: joinedLine(4),
    [on('summary', 'title')]: centered,
    [on('summary', 'subtopic')]: set,
    [on('scrollable-summary', 'curlyBrace')]: joinedLine(4),
    [on('scrollable-summary', 'title')]: centered,
    [on('scrollable-summary', 'subtopic')]: set,
    [on('only-child', 'title')]: { fontSize: '82px', ...set },
    [on('only-child', 'subtopic')]: entry,
    [on('only-child', 'separatorLine')]: separator,
    [on('fishbone', 'title')]: boldCentered,
    [on('fishbone', 'subtopic')]: breaking,
    [on('fishbone', 'fishboneHead')]: line(4),
    [on('fishbone', 'fishbone')]: joinedLine(6),
    [on('fishbone-head', 'title')]: boldCentered,
    [on('fishbone-head', 'fishbone')]: joinedLine(6),
    [on('fishbone-head', 'fishboneHead')]: joinedLine(4),
    [on('fishbone-head', 'fishboneHeadSubtopicLeadingLine')]: joinedLine(4),
    [on('timeline', 'title')]: boldCentered,
    [on('timeline', 'subtopic')]: breaking,
    [on('timeline', 'timelineMain')]: line(6),
    [on('timeline', 'timelineVertical')]: joinedLine(4),
    [on('timeline', 'timelineTimePoint')]: solid,
    [on('timeline-head', 'title')]: boldCentered,
    [on('timeline-head', 'timelineMain')]: joinedLine(6),
    [on('timeline-head', 'timelineVertical')]: joinedLine(4),
    [on('timeline-head', 'timelineTimePoint')]: solid,
    [on('timeline-head', 'timelineSubtopicLeadingLine')]: joinedLine(4),
    [on('imageable-parent-slide', 'subtopic')]: breaking,
    [on('imageable-children-slide', 'title')]: { fontWeight: 'bold' },
    [on('imageable-list-slide', 'title')]: { opacity: 0.5, filter: 'blur(50px)' },
    [on('only-child-imageable-parent', 'separatorLine')]: separator,
    [on('only-imageable-child', 'title')]: { fontWeight: 'bold' },
    [on('only-imageable-child', 'separatorLine')]: separator,
  }
}

/**
 * Shared so that CALM_RULES replaces the shadow in the very rule that commonBoxRules sets. It has
 * to stand above CALM_RULES, which reads it while the module loads.
 */
const TEXT_OVER_PICTURE = 'slide.layout-image-topic-slide.image-placement-full box.text'

/** Adds values to the rules. A selector that is there keeps its place in the order; a new one comes last. */
export function withRules(rules: BoxRules, ...differences: readonly BoxRules[]): BoxRules {
  // The copy, and the new object for each changed selector below, keep the given rules unchanged,
  // so constants such as CALM_RULES can serve several themes.
  const merged = { ...rules }
  for (const [selector, values] of differences.flatMap(Object.entries)) {
    // Merges field by field: a difference of only an opacity for "box.note" leaves its weight
    // alone. Spreading the undefined values of a new selector adds nothing.
    merged[selector] = { ...merged[selector], ...values }
  }
  // With a bold lettering and CALM_RULES, a summary's subtopic gets bold from "box.text" and again
  // from its layout, then normal from "box.text.subtopic", which is new and so comes last. In a
  // lyric list the still later rule makes it bold again.
  return merged
}

/** A picture that fills the slide steps back behind its text. */
export function dimmedPicture(opacity: number): BoxRules {
  // At 0.35 the picture contributes 35 percent and the background behind it 65. Pictures in other
  // placements keep the opacity of 1 from "box".
  return { 'slide.image-placement-full box.primaryImage': { opacity } }
}

/** Subtopics a step lighter than their parent, no word that runs off, and pictures that step back behind text. */
export const CALM_RULES: BoxRules = {
  [TEXT_OVER_PICTURE]: { textShadow: 'none' },
  ...dimmedPicture(0.35),
  'box.text.title': { overflowWrap: 'break-word' },
  'box.text.subtopic': { overflowWrap: 'break-word', fontWeight: 'normal' },
  'box.text.header': { fontWeight: 'normal', opacity: 0.7 },
  'box.text.label': { fontWeight: 'normal' },
  'box.text.callout': { fontWeight: 'normal', opacity: 0.7 },
  // The current entry of a lyric list stands out by its weight alone.
  'slide.layout-lyric-list box.text.subtopic': { fontWeight: 'bold' },
}

/** Slide rules, to come last: decoration would show through a picture that fills the slide and is translucent. */
export const NOTHING_BEHIND_DIMMED_PICTURE: Readonly<Record<string, SlideStyleValues>> = {
  'slide.image-placement-full': { backgroundShapeTemplates: [] },
}
/**
 * An empty list replaces the shapes of earlier rules as a whole, while their other fields, such as
 * the background color, remain.
 */
export const NOTHING_BEHIND_PICTURES: Readonly<Record<string, SlideStyleValues>> = {
  ...NOTHING_BEHIND_DIMMED_PICTURE,
  'slide.layout-imageable-list-slide': { backgroundShapeTemplates: [] },
}

/** All lines of lists in one width. */
export function lineWidthRules(lineWidth: number): BoxRules {
  // These selectors name no layout and differ from those of commonBoxRules. Added by withRules
  // they come last and win: with a width of 3, the brace of a brace list goes from 6 to 3.
  // Separator and header lines aren't among the roles and keep their width.
  const roles = ['curlyBrace', 'treeBranch', 'fishbone', 'fishboneHead', 'fishboneHeadSubtopicLeadingLine']
  const ofTimelines = ['timelineMain', 'timelineVertical', 'timelineSubtopicLeadingLine']
  return Object.fromEntries([...roles, ...ofTimelines].map(role => [`box.shape.${role}`, { lineWidth }]))
}

export type OwnMetrics = Partial<SlideThemeMetrics>

/** The two portrait ratios share a table, and "4:3" is "16:9" with less room for fishbones and timelines. */
export function dimensionOf(
  landscape: OwnMetrics,
  portrait: OwnMetrics,
  narrow: OwnMetrics = {},
): SlideTheme['dimension'] {
  const wide = { ...LANDSCAPE_BASE_METRICS, ...landscape }
  const tall = { ...PORTRAIT_BASE_METRICS, ...portrait }
  // NARROW_AXES lies over the landscape values, so what a theme sets there for the same keys
  // reaches "16:9" only. To change them for "4:3" it must pass them in narrow as well.
  return { '16:9': wide, '4:3': { ...wide, ...NARROW_AXES, ...narrow }, '9:16': tall, '3:4': tall }
}

/**
 * Each largest size is at or above its smallest. A theme that overrides just one of a pair must
 * keep it so: a largest of 4 over the smallest of 5 would turn the range around.
 */
const NARROW_AXES: OwnMetrics = {
  fishboneSlideParentTopicMaxFontSize: vmin(6),
  fishboneSlideParentTopicMinFontSize: vmin(5),
  fishboneSlideSubtopicMaxFontSize: vmin(5),
  fishboneSlideSubtopicMinFontSize: vmin(4),
  fishboneSlideFishboneHeadInterval: vmin(47),
  fishboneSlideFishboneHeadSpacing: vmin(9),
  fishboneSlideParentTopicTitleMaxWidth: vw(30),
  fishboneSlideSubtopicTitleMaxWidth: vmin(38),
  timelineSlideParentTopicMaxFontSize: vmin(6),
  timelineSlideParentTopicMinFontSize: vmin(5),
  timelineSlideSubtopicMaxFontSize: vmin(5),
  timelineSlideSubtopicMinFontSize: vmin(4),
  timelineSlideSubtopicTitleMaxWidth: vmin(38),
  timelineSlideVerticalLineSpacing: vmin(3.1),
  timelineSlideVerticalLineInterval: vmin(16),
}

/** Largest and smallest type of the parent of a fishbone and of a timeline, in vmin, over subtopics of one size. */
export function axisFontSizes(fishbone: readonly [number, number], timeline: readonly [number, number]): OwnMetrics {
  // The first number of each pair is the largest size, the second the smallest. All eight keys are
  // also in NARROW_AXES, so given as landscape values they leave "4:3" unchanged.
  return {
    fishboneSlideParentTopicMaxFontSize: vmin(fishbone[0]),
    fishboneSlideParentTopicMinFontSize: vmin(fishbone[1]),
    fishboneSlideSubtopicMaxFontSize: vmin(5.5),
    fishboneSlideSubtopicMinFontSize: vmin(4.4),
    timelineSlideParentTopicMaxFontSize: vmin(timeline[0]),
    timelineSlideParentTopicMinFontSize: vmin(timeline[1]),
    timelineSlideSubtopicMaxFontSize: vmin(5.5),
    timelineSlideSubtopicMinFontSize: vmin(4.4),
  }
}

/** Large headings over airy lists, for portrait slides. */
export const AIRY_PORTRAIT_METRICS: OwnMetrics = {
  bulletListSlideBulletDotRightMargin: vmin(3),
  bulletListSlideCentralTopicParentTopicBottomMargin: vmin(16),
  bulletListSlideCentralTopicSubtopicSpacing: vmin(11),
  bulletListSlideParentTopicBottomMargin: vmin(16),
  bulletListSlideParentTopicMaxFontSize: vmin(13),
  bulletListSlideParentTopicMinFontSize: vmin(13),
  bulletListSlideSubtopicMaxFontSize: vmin(7),
  bulletListSlideSubtopicMinFontSize: vmin(6),
  bulletListSlideSubtopicSpacing: vmin(11),
  lyricListSlideCurrentSubtopicOffsetRatio: 0.405,
  lyricListSlideParentTopicMaxFontSize: vmin(13),
  lyricListSlideParentTopicMinFontSize: vmin(13),
  lyricListSlideSubtopicMaxFontSize: vmin(7),
  lyricListSlideSubtopicMinFontSize: vmin(6),
  lyricListSlideSubtopicScrollableFontSize: vmin(7),
  topicSlideTitleFontSizeLarge: vmin(13),
  topicSlideTitleFontSizeMedium: vmin(10),
  topicSlideTitleFontSizeScrollable: vmin(10),
  treeChartSlideParentTopicMaxFontSize: vmin(13),
  treeChartSlideParentTopicMinFontSize: vmin(10),
  treeChartSlideSubtopicMaxFontSize: vmin(7),
  treeChartSlideSubtopicMinFontSize: vmin(6),
}

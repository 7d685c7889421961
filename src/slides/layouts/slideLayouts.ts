/*
 * Two lookup tables lead from a slide to the code that lays it out. `variantOf` in the composer
 * finds the entry under `slide.layout`, asks its `computeLayoutVariant` for a variant id, and
 * takes the variant under that id. It does so twice: for the template while `boxes` is still
 * empty, and again for each presentational slide, when the template's boxes are there.
 */
import type { SlideLayoutId, SlideLayoutVariantId } from '../records/layoutIds'
import { fishboneLayout, fishboneVariant } from './axes/fishbone'
import { fishboneHeadLayout, fishboneHeadVariant } from './axes/fishboneHead'
import { timelineLayout, timelineVariant } from './axes/timeline'
import { timelineHeadLayout, timelineHeadVariant } from './axes/timelineHead'
import type { SlideLayoutEntry, SlideLayoutVariant } from './layoutEntry'
import { braceListLayout, braceListVariant } from './lists/braceList'
import { bulletListLayout, bulletListVariant } from './lists/bulletList'
import { lyricListLayout, lyricListVariant } from './lists/lyricList'
import { onlyChildVariant } from './lists/onlyChild'
import { treeChartVariant } from './lists/treeChart'
import { imageableParentVariant } from './pictures/imageableParent'
import { imageableChildrenVariant, imageableListVariant } from './pictures/imageGrids'
import { onlyChildImageableParentVariant, onlyImageableChildVariant } from './pictures/onlyChildImages'
import { scrollableSummaryVariant } from './summaries/scrollableSummary'
import { summaryLayout, summaryVariant } from './summaries/summary'
import { imageTopicSlideLayout, imageTopicSlideVariant } from './topics/imageTopicSlide'
import { topicSlideLayout, topicSlideVariant } from './topics/topicSlide'

/**
 * The mapped type demands an entry for every `SlideLayoutId`, so a new id doesn't compile until
 * its layout is added here.
 */
export const SLIDE_LAYOUTS: { readonly [Id in SlideLayoutId]: SlideLayoutEntry<Id> } = {
  'topic-slide': topicSlideLayout,
  'image-topic-slide': imageTopicSlideLayout,
  'brace-list': braceListLayout,
  'bullet-list': bulletListLayout,
  'lyric-list': lyricListLayout,
  fishbone: fishboneLayout,
  'fishbone-head': fishboneHeadLayout,
  timeline: timelineLayout,
  'timeline-head': timelineHeadLayout,
  summary: summaryLayout,
}

/**
 * The first ten ids are also layout ids. The last eight, such as 'tree-chart', are not: a slide
 * gets one of them only when its layout's `computeLayoutVariant` returns it, and `slide.layout`
 * keeps the layout's own id.
 */
export const SLIDE_LAYOUT_VARIANTS: { readonly [Id in SlideLayoutVariantId]: SlideLayoutVariant<Id> } = {
  'topic-slide': topicSlideVariant,
  'image-topic-slide': imageTopicSlideVariant,
  'brace-list': braceListVariant,
  'bullet-list': bulletListVariant,
  'lyric-list': lyricListVariant,
  fishbone: fishboneVariant,
  'fishbone-head': fishboneHeadVariant,
  timeline: timelineVariant,
  'timeline-head': timelineHeadVariant,
  summary: summaryVariant,
  'only-child': onlyChildVariant,
  'tree-chart': treeChartVariant,
  'scrollable-summary': scrollableSummaryVariant,
  'imageable-parent-slide': imageableParentVariant,
  'imageable-children-slide': imageableChildrenVariant,
  'imageable-list-slide': imageableListVariant,
  'only-child-imageable-parent': onlyChildImageableParentVariant,
  'only-imageable-child': onlyImageableChildVariant,
}

/** What a person or the default rule chooses for a slide. */
export type SlideLayoutId =
  | 'topic-slide'
  | 'image-topic-slide'
  | 'brace-list'
  | 'bullet-list'
  | 'lyric-list'
  | 'fishbone'
  | 'fishbone-head'
  | 'timeline'
  | 'timeline-head'
  | 'summary'

/** What really arranges a slide: a layout's own variant, or one that it hands over to for some content or size. */
export type SlideLayoutVariantId =
  | SlideLayoutId
  | 'only-child'
  | 'tree-chart'
  | 'scrollable-summary'
  | 'imageable-parent-slide'
  | 'imageable-children-slide'
  | 'imageable-list-slide'
  | 'only-child-imageable-parent'
  | 'only-imageable-child'

import { describe, expect, it } from 'vitest'
import { rightOf } from '../../basics/geometry/rect'
import type { TopicPatch } from '../../document/repository/patches'
import type { LiveLinkPreview } from '../../layout/engine/layoutInput'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import { figuresWith, mainTopicWith, outlineOf, type TopicSample } from './drawnTopics.fixture'

const contentOf = (attributes: Partial<TopicPatch>) => mainTopicWith(attributes).nodeContent
/**
 * Describes the nesting as text, for tests in which the choice of views matters more than their
 * sizes.
 */
const outlineOfCenter = (attributes: Partial<TopicPatch>) => outlineOf(contentOf(attributes).centralGroupView!)

describe('an image', () => {
  const imageSource = 'picture 800x400'

  // The picture is twice as wide as high. Left alone it shrinks to 200 by 100, but a size set by
  // the user may exceed that: a height of 300 gives a width of 600. A border of 3 adds 6 to each
  // dimension, as it runs along both sides.
  it.each<[name: string, Partial<TopicPatch>, width: number, height: number]>([
    ['is scaled down to the limits', {}, 200, 100],
    ['keeps its ratio at the width that the user sets', { imageWidth: 300 }, 300, 150],
    ['keeps its ratio at the height that the user sets', { imageHeight: 300 }, 600, 300],
    ['is stretched when the user sets both', { imageWidth: 300, imageHeight: 50 }, 300, 50],
    ['is never blown up', { imageSource: 'picture 20x10' }, 20, 10],
    ['counts its border', { imageBorderLineWidth: 3 }, 206, 106],
  ])('%s', (_name, attributes, width, height) => {
    expect(contentOf({ title: 'river', imageSource, ...attributes }).imageGroupView).toMatchObject({ width, height })
  })

  it('that is missing leaves a box of a sound size, whatever the file says', () => {
    // The width of 70 is usable and stays, while the height of -900 gives way to 24. Attributes
    // come from a file, so a value out of range must not reach the layout.
    const { centralGroupView } = contentOf({ title: '', imageSource: 'lost', imageWidth: 70, imageHeight: -900 })
    expect(relativeRectOfSubview('topic-image-error-fallback-placeholder:main', centralGroupView!)).toMatchObject({
      width: 70,
      height: 24,
    })
  })

  // The picture is 200 by 100 and the title 50 by 20. Above or below there is a gap of 12, so the
  // row is 100 + 12 + 20 = 132 high; beside it the gap is 10 and the title is centred at (100 −
  // 20) / 2 = 40.
  it.each<[placement: string, title: object, image: object, rowHeight: number]>([
    ['top', { x: 0, y: 112 }, { x: 0, y: 0 }, 132],
    ['bottom', { x: 0, y: 0 }, { x: 0, y: 32 }, 132],
    ['left', { x: 210, y: 40 }, { x: 0, y: 0 }, 100],
    ['right', { x: 0, y: 40 }, { x: 60, y: 0 }, 100],
  ])('stands at the %s of the title, with the sides level with the title', (imagePlacement, title, image, height) => {
    const attributes = { title: 'river', imageSource, imagePlacement, markers: ['star'] }
    const { centralGroupView, mainGroupView, prefixGroupView } = contentOf(attributes)
    expect(relativeRectOfSubview('topic-title:main', centralGroupView!)).toMatchObject(title)
    expect(relativeRectOfSubview('topic-image:main', centralGroupView!)).toMatchObject(image)
    expect(mainGroupView!.height).toBe(height)
    // Both middles are taken within the main group, since the marker is not part of the central
    // group. With the picture on top, the title's middle is at 112 + 10 = 122, far from the middle
    // of the row at 66, so a marker centred on the row would fail.
    const middleOf = (id: string) => {
      const rect = relativeRectOfSubview(id, mainGroupView!)
      return rect.y + rect.height / 2
    }
    expect(middleOf(prefixGroupView!.id)).toBeCloseTo(middleOf('topic-title:main'))
  })

  // The loaders decide the case: one that never calls back leaves the picture loading, and one
  // that answers null has lost it. Those for lost pictures still answer other sources with 30 by
  // 30, because the picture that reports the loss has to be loaded as well.
  it.each<[name: string, Partial<TopicPatch>, TopicSample['sources'], outline: string]>([
    [
      'an empty box while it loads, as large as it will be',
      { imageSource: 'picture', imageWidth: 70 },
      { loadImage: () => () => {} },
      'image-loading-fallback-placeholder()',
    ],
    ['an empty box when nothing can be had', { imageSource: 'lost' }, {}, 'image-error-fallback-placeholder()'],
    [
      'a picture that says so when it is lost',
      { imageSource: 'lost' },
      { loadImage: source => callback => callback(source === 'lost' ? null : 'picture 30x30') },
      'image-error-placeholder',
    ],
    [
      'the same picture when it has no size',
      { imageSource: 'broken' },
      { loadImage: source => callback => callback(source === 'broken' ? 'picture 0x0' : 'picture 30x30') },
      'image-error-placeholder',
    ],
    [
      'a red sign for a wrong formula',
      {
        imageSource: 'formula',
        imageIsMathJaxImage: true,
        extensions: { 'org.korva.ui.mathJax': { content: { content: '\\frac' }, resources: [] } },
      },
      { loadMathJaxImage: () => callback => callback(null) },
      'equation-error-placeholder(background-of:topic-equation-error-placeholder text-of:topic-equation-error-placeholder)',
    ],
  ])('is replaced by %s', (_name, attributes, sources, outline) => {
    const { nodeContent } = figuresWith({ attributes: { title: '', ...attributes }, sources }).get('main')!
    expect(outlineOf(nodeContent.imageGroupView!)).toBe(`image-group(${outline})`)
    expect(nodeContent.imageGroupView!.width).toBe(nodeContent.imageFallbackPlaceholderView!.width)
    expect(nodeContent.shouldHideTextView).toBe(true)
    // While loading, the ratio is still unknown: the width comes from the user and the height is
    // the same 24 as for the missing image above.
    if (attributes.imageWidth) expect(nodeContent.imageGroupView).toMatchObject({ width: 70, height: 24 })
  })

  // The sides fit a quarter of the height, kept between 16 and 64: 120 / 4 = 30, while 300 / 4 =
  // 75 is cut to 64 and 40 / 4 = 10 is raised to 16.
  it.each<[width: number, height: number, side: number]>([
    [200, 120, 30],
    [400, 300, 64],
    [40, 40, 16],
  ])('of %d by %d has a play button of %d when it is that of a video', (imageWidth, imageHeight, side) => {
    const attributes: Partial<TopicPatch> = {
      title: 'river',
      href: 'https://example.org/video',
      imageSource,
      imageWidth,
      imageHeight,
      extensions: {
        'org.korva.ui.webVideo': {
          content: { url: 'https://example.org/video', thumbnail: imageSource, embedUrl: 'https://example.org/embed' },
          resources: [],
        },
      },
    }
    const sources: TopicSample['sources'] = {
      // The thumbnail reports its own size and any other source 100 by 100, so a button that took
      // its size from a loaded picture would show up as 100.
      loadImage: source => callback => callback(source === imageSource ? source : 'picture 100x100'),
    }
    const { centralGroupView } = figuresWith({ attributes, sources }).get('main')!.nodeContent
    // Centred on the image: for 200 by 120 with a side of 30, the button stands at (85, 45).
    expect(relativeRectOfSubview('topic-web-video-play-button:main', centralGroupView!)).toEqual({
      x: (imageWidth - side) / 2,
      y: (imageHeight - side) / 2,
      width: side,
      height: side,
    })
  })
})

describe('a link', () => {
  const href = 'https://example.org/garden'
  // The attributes come after the title and the address and can replace them, but the extensions
  // come last, so the preview is kept whatever is passed.
  const withPreview = (content: Record<string, string | number>, attributes: Partial<TopicPatch> = {}) => ({
    title: 'river',
    href,
    ...attributes,
    extensions: { 'org.korva.ui.linkPreview': { content, resources: [] } },
  })

  it('shows its card in place of the image, with the texts that it has', () => {
    // The content has no title, so the host of the address takes its place. The topic also has an
    // image source, yet no image group appears beside the card.
    expect(outlineOfCenter(withPreview({ description: 'Beds and seeds' }, { imageSource: 'picture 10x10' }))).toBe(
      'main-node-central-group-view(' +
        'sub-content-cell-group:link-preview-group(sub-content-cell-bg:link-preview-group link-preview-group(' +
        'link-preview-text-group(link-preview-text-group:content(' +
        'sub-content-text-content:link-preview-title:example.org ' +
        'sub-content-text-content:link-preview-description:Beds and seeds)))) title)',
    )
  })

  it('is as wide as the topic', () => {
    // With a width set by the user, the card follows the preferred width of the content and gives
    // up its own minimum; without one it is 324 wide.
    const { linkPreviewView, nodeContentPreferredWidth } = contentOf(
      withPreview({ title: 'Plan' }, { customWidth: 250 }),
    )
    expect(linkPreviewView).toMatchObject({ width: nodeContentPreferredWidth, minimumWidth: 0 })
    expect(contentOf(withPreview({ title: 'Plan' })).linkPreviewView!.width).toBe(324)
  })

  it('stays around its texts in a topic that is too narrow for them', () => {
    const { linkPreviewView, mainGroupView } = contentOf(
      withPreview({ title: 'Plan' }, { customWidth: 30, markers: ['star'] }),
    )
    // A custom width of 30 is less than the card needs. The text must still have some width and
    // end before the card does, and the row must grow to the card's right edge, even with a marker
    // in the same topic.
    const text = relativeRectOfSubview('topic-sub-content-text-content:main:link-preview-title:Plan', linkPreviewView!)
    expect(text.width).toBeGreaterThan(0)
    expect(rightOf(text)).toBeLessThan(linkPreviewView!.width)
    expect(rightOf(relativeRectOfSubview(linkPreviewView!.id, mainGroupView!))).toBe(mainGroupView!.width)
  })

  it('has the sign for maps at the end of its title, where both have room', () => {
    // The same title is tried with and without a narrow width: at 60 the sign is dropped, so the
    // title keeps the room.
    const signIn = (title: string, customWidth: number | null = null) =>
      contentOf(withPreview({ kind: 'map', title }, { customWidth })).mapLinkPreviewOpenButtonView
    expect(signIn('Plan')).toMatchObject({ width: 16, content: [{ text: 'm' }] })
    expect(signIn('Plan', 60)).toBeNull()
  })

  it('keeps the title clear of the button that stands in its line', () => {
    const notes = { text: 'Text', html: null }
    // Both extremes matter: an empty title still keeps its line, because the button stands in it,
    // and a long one must be held back so that it neither widens the 324 of the card nor runs
    // under the button.
    for (const title of ['', 'a title that is much longer than the card above it is wide']) {
      const { mainGroupView, shouldHideTextView } = contentOf({ ...withPreview({ title: 'Plan' }), title, notes })
      const titleRect = relativeRectOfSubview('topic-title:main', mainGroupView!)
      const button = relativeRectOfSubview('topic-info-button:main', mainGroupView!)
      expect(mainGroupView!.width).toBe(324)
      expect(button.x + button.width).toBe(324)
      expect(titleRect.x + titleRect.width).toBeLessThan(button.x)
      expect(button.y + button.height / 2).toBeCloseTo(titleRect.y + titleRect.height / 2)
      expect(shouldHideTextView).toBe(false)
    }
  })

  it.each<[placement: string, titleTop: number, cardTop: number]>([
    ['top', 72, 0],
    ['bottom', 0, 20],
  ])(
    'at the %s has the title at the start of its line when a button ends that',
    (imagePlacement, titleTop, cardTop) => {
      // A title 50 wide centred over 324 would begin at (324 − 50) / 2 = 137. It starts at 0 here
      // despite the centred alignment, because the notes put a button at the end of its line.
      const { linkPreviewView, mainGroupView } = contentOf({
        ...withPreview({ title: 'Plan' }),
        imagePlacement,
        textAlign: 'center',
        notes: { text: 'Text', html: null },
      })
      expect(relativeRectOfSubview('topic-title:main', mainGroupView!)).toMatchObject({ x: 0, y: titleTop })
      expect(relativeRectOfSubview(linkPreviewView!.id, mainGroupView!)).toMatchObject({ x: 0, y: cardTop })
    },
  )

  it('shows an empty card while its page is being read', () => {
    // The state comes in as live input under the id of the topic, not from its attributes, which
    // hold no preview yet. Its url is the same as the href.
    const status = { url: href, mode: 'preview', status: 'loading' } as LiveLinkPreview
    const input = { linkPreviews: new Map([['main', status]]) }
    const { linkPreviewView } = figuresWith({ attributes: { title: 'river', href }, input }).get('main')!.nodeContent
    expect(linkPreviewView).toMatchObject({ id: 'link-preview-state-loading:main', width: 324, height: 277 })
  })

  it('is drawn as a named box in pictures when its page is embedded', () => {
    // The embedded page has two views: embedView, and embedExportView for pictures, which draws a
    // box with the host's name instead. The image source is ignored in this mode, as it is beside
    // a card.
    const { embedView, embedExportView, imageGroupView } = contentOf(
      withPreview({ mode: 'embed', embedWidth: 200, embedHeight: 100 }, { imageSource: 'picture 10x10' }),
    )
    expect([embedView!.width, embedView!.height, imageGroupView]).toEqual([200, 100, null])
    expect(outlineOf(embedView!)).toBe('embed(embed-layout)')
    expect(outlineOf(embedExportView!)).toBe(
      'embed(embed-placeholder(embed-placeholder-background ' +
        'embed-placeholder-label(sub-content-text-content:link-preview-title:example.org)))',
    )
    // The label is 110 by 20 and sits in the middle of the 200 by 100 box: (200 − 110) / 2 = 45
    // and (100 − 20) / 2 = 40.
    expect(relativeRectOfSubview('topic-embed-placeholder-label:main', embedExportView!)).toEqual({
      x: 45,
      y: 40,
      width: 110,
      height: 20,
    })
  })
})

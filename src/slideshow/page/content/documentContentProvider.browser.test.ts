/*
 * Loads small documents through the real loading code, with fetch and Image replaced, and checks
 * what slides get from their topics: pictures, notes, equations, settings and the order of a talk.
 * The stubs must be in place before loading, which already fetches the entries and creates the
 * images. A picture ends up with a size, with null when it must not be drawn, or with no entry
 * when it failed or is late, and the tests tell these apart.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { DefaultMetadata } from '../../../document/content/documentTexts'
import { ExtensionProviders } from '../../../document/vocabulary/extensionIds'
import { isTypesetterReady } from '../../../toolkit/equation/typesetter'
import { PLUM_JELLY_MUFFIN_PROVIDER } from '../../../toolkit/vocabulary/topicContent/slideSettings'
import { nameOf, slideshowOf, topic } from '../../deck/talk.fixture'
import { boxOf, slideOf } from '../../views/slide.fixture'
import { requireDrawable } from '../drawableSlides'
import { makeDocumentContentProvider } from './documentContentProvider'
import { loadPresentationDocument } from './documentLoading'
import { makeSheetSlideState } from './sheetSlideState'

afterEach(() => vi.unstubAllGlobals())

/**
 * Replaced when a picture named "late" is asked for; calling it then starts the load, so the test
 * decides when the picture comes.
 */
let sendLatePicture = () => {}

/** A host that serves a map of one topic, and a picture of 30 by 10 under every name but "missing" and "late". */
async function open(topic: object) {
  const entries: Readonly<Record<string, string>> = {
    'manifest.json': '{"file-entries":{}}',
    'metadata.json': DefaultMetadata,
    'content.json': JSON.stringify([{ id: 'sheet', class: 'sheet', rootTopic: { id: 'root', ...topic } }]),
  }
  // Kept for data URLs. On a second call within one test this is the earlier stub, which hands
  // them on in turn.
  const { fetch } = window
  vi.stubGlobal('fetch', async (path: string) =>
    path.includes('data:') ? fetch(path) : new Response(entries[path.replace('/document_cache/', '')]),
  )
  const picture = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="30" height="10"/>'
  class ServedImage extends Image {
    override set src(url: string) {
      // Sets the attribute, since assigning src would call this setter again. The empty text of
      // "data:," is no image, so a missing picture ends in onerror.
      const send = () => this.setAttribute('src', url.includes('missing') ? 'data:,' : picture)
      if (url.includes('late')) sendLatePicture = send
      else send()
    }
  }
  vi.stubGlobal('Image', ServedImage)
  const loaded = await loadPresentationDocument()
  return {
    loaded,
    attributes: makeDocumentContentProvider(loaded, 'root').getTopicAttributes('root'),
    sheetState: makeSheetSlideState(loaded.document, 'no such sheet'),
  }
}

const pictureNamed = (name: string) => ({ image: { src: `zuq:resources/${name}` } })
const equation = (content: string) => ({
  extensions: [{ provider: ExtensionProviders.Equation, content: { content } }],
})

// A failed load leaves no entry in imageSizes, so the topic keeps its picture at the fallback size
// of 20 by 20.
it.each([
  ['photo.jpeg', { width: 30, height: 10 }],
  ['missing.png', { width: 20, height: 20 }],
])('learns the size of the picture %s, and needs no typesetter for it', async (name, size) => {
  const { attributes } = await open(pictureNamed(name))
  expect(attributes?.image).toEqual({ source: `/document_cache/resources/${name}`, size })
  expect(isTypesetterReady()).toBe(false)
})

// From 30 by 10, a given height of 20 makes the width 20 * 30 / 10 = 60.
it.each([
  ['', 'width="30" height="10"'],
  ['height="20" ', 'height="20" width="60"'],
])('gives the pictures of a note a size, with %j in its markup', async (given, size) => {
  const realHTML = { content: `<p><img src="zuq:resources/a&amp;b.png" ${given}>b</p>` }
  const { attributes } = await open({ notes: { realHTML } })
  expect(attributes?.note?.html).toBe(`<p><img src="/document_cache/resources/a&amp;b.png" ${size}>b</p>`)
})

// Unlike a topic's picture, one in a note has no fallback size: it is left out even when its
// markup gives a width.
it.each(['', 'https://other.site/'])(
  "learns the size of a note's picture at %j, and leaves out one that is missing",
  async site => {
    const served = site || 'zuq:resources/'
    const realHTML = { content: `<p>a<img src="${served}icon.png"><img src="${served}missing.png" width="9">b</p>` }
    const { attributes } = await open({ notes: { realHTML } })
    expect(attributes?.note?.html).toBe(
      `<p>a<img src="${site || '/document_cache/resources/'}icon.png" width="30" height="10">b</p>`,
    )
  },
)

it.each(['img', 'IMG', 'image'])('shows no picture that would freeze the page, as <%s>', async tag => {
  // Each level uses the one below ten times, so level 6 alone draws the path 10^6 times.
  const copies = [1, 2, 3, 4, 5, 6].map(level => `<g id="l${level}">${`<use href="#l${level - 1}"/>`.repeat(10)}</g>`)
  const svg = `<svg xmlns="http://www.w3.org/2000/svg"><path id="l0"/>${copies.join('')}</svg>`
  const src = ` data:image/svg+xml,${encodeURIComponent(svg)}`
  const realHTML = { content: `<p><${tag} src="${src}">b</p>` }
  const { attributes } = await open({ image: { src }, notes: { realHTML } })
  // The size is null here, not absent, so the topic gets no picture instead of one of 20 by 20.
  expect([attributes?.image, attributes?.note?.html]).toEqual([null, '<p>b</p>'])
  // A guest gets what another person's page makes of its map.
  const [image, note] = [{ imageSource: src }, { html: realHTML.content }]
  for (const box of [boxOf('image', 'image', [0, 0, 9, 9], image), boxOf('text', 'note', [0, 0, 9, 9], note)]) {
    await expect(requireDrawable(slideOf([box]))).rejects.toThrow('freeze')
  }
})

it.each(['zuq:../../secret.png', 'zuq/../../x.svg'])('shows no picture from outside the archive: %s', async src => {
  expect((await open({ image: { src } })).attributes?.image).toBeNull()
})

it.each([
  ['{"list-slide-layout":"lyric-list","list-slide-delivery":"never"}', 'lyric-list', null],
  ['{not JSON', null, 'show'],
])('reads the settings %s', async (content, layout, summarySlide) => {
  // Settings are spread over the defaults: "never" turns summarySlide from "show" to null, while
  // unreadable JSON leaves "show" in place.
  const { attributes, sheetState } = await open({ extensions: [{ provider: PLUM_JELLY_MUFFIN_PROVIDER, content }] })
  expect([attributes?.listSlideLayout ?? null, sheetState.getListSlideLayout()]).toEqual([layout, layout])
  expect([attributes?.listSlideDelivery ?? null, attributes?.summarySlide]).toEqual([null, summarySlide])
})

it('shows an equation in place of the picture and in its own proportions, unless it is broken', async () => {
  for (const tex of ['t', 'a+b+c+d=e']) {
    const image = (await open({ ...pictureNamed('stored.png'), ...equation(tex) })).attributes?.image
    const [, width, height] = /^<svg[^>]* viewBox="\S+ \S+ (\S+) (\S+)"/.exec(image!.source)!
    expect(image!.size.width / image!.size.height).toBeCloseTo(Number(width) / Number(height), 1)
    expect(image!.source).not.toContain('currentColor')
  }
  const broken = (await open({ ...pictureNamed('stored.png'), ...equation('\\frac{') })).attributes?.image
  expect(broken?.source).toBe('/document_cache/resources/stored.png')
})

it.each([
  ['floating', 'floating floating1 below floating2 end'],
  ['below', 'below floating2 end'],
  ['callout', 'callout end'],
])('plays a talk from the topic %s, to which no other slide leads, to its closing slide', async (startId, slides) => {
  // From "below" the talk climbs to its parent, hence floating2, and ends there because a floating
  // topic reports no parent. A callout reports none either, so its talk goes straight to the end.
  const floating = { id: 'floating', children: { attached: [{ id: 'below' }], callout: [{ id: 'callout' }] } }
  const { loaded } = await open({ children: { attached: [{ id: 'attached' }], detached: [floating] } })
  const talk = slideshowOf(topic(startId), makeDocumentContentProvider(loaded, startId))
  const played: string[] = []
  for (await talk.present(); talk.currentSlide; await talk.forward()) played.push(nameOf(talk.currentSlide))
  expect(played.join(' ')).toBe(slides)
})

it('begins the talk without a picture that takes long, and shows it in a note from when it comes', async () => {
  // Comes before loading, so that the wait for pictures runs on the fake clock and its 10 000 ms
  // pass at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const realHTML = { content: '<img src="zuq:resources/late.png">' }
  const opening = open({ ...pictureNamed('late.png'), notes: { realHTML } })
  // The topic and the note name the same URL, which is loaded once, so a single timer is pending.
  await vi.waitFor(() => expect(vi.getTimerCount()).toBe(1))
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  const { attributes } = await opening
  expect([attributes?.image?.size, attributes?.note?.html]).toEqual([{ width: 20, height: 20 }, ''])
  sendLatePicture()
  // The note's html is a getter that reads imageSizes anew, so the same attributes object now has
  // the picture; the topic's image was worked out once and keeps its fallback size.
  await vi.waitFor(() => expect(attributes?.note?.html).toContain('width="30" height="10"'))
})

/*
 * Checks the rules by which link previews and other topic extensions are read from a document,
 * cleaned and written back. Most preview cases send raw content through the reader and then the
 * writer, and compare the result with the form that should be stored. The rest call the helpers
 * directly: telling links apart, merging a live preview with the stored one, limiting sizes and
 * pictures, and reading or building video, audio and matrix extensions. The tests share only
 * constants and pure helpers, so they can run in any order.
 */
import { expect, test } from 'vitest'
import type { JsonValue } from '../../../document/repository/elements'
import {
  audioNotesAttributesFromExtension,
  matrixColumnsExtensionFor,
  webVideoFromExtension,
} from './extensionContents'
import {
  clampEmbedSize,
  effectiveLinkPreviewInfoFrom,
  hasLinkPreviewCardContent,
  hasPendingLinkPreview,
  type LinkPreviewInfo,
  linkPreviewInfoForKind,
  validImageSourceOf,
} from './linkPreview'
import { linkPreviewExtensionFromInfo, linkPreviewInfoFromExtension } from './linkPreviewExtension'
import { isNormalLink, resourcePathOfAttachmentLink, topicIdOfTopicLink } from './links'

/**
 * Serves both as the topic's href and as the url of the previews read below; the merge test relies
 * on the two being equal.
 */
const url = 'https://example.org/'
/**
 * The extension is passed without resources, so the reader has to manage with the content alone.
 */
const infoFrom = (content: JsonValue) => linkPreviewInfoFromExtension({ content }, url)
/**
 * Reads and writes again, so a wrong result can come from either half.
 */
const storedForm = (content: JsonValue) => linkPreviewExtensionFromInfo(infoFrom(content))

test('kinds of links', () => {
  expect(['', 'zuq:resources/a.png', 'file:///a', 'korva:#abc', null, url].map(isNormalLink)).toEqual([
    false,
    false,
    false,
    false,
    false,
    true,
  ])
  expect(resourcePathOfAttachmentLink('zuq:resources/a.png')).toBe('resources/a.png')
  expect(topicIdOfTopicLink('korva:#abc')).toBe('abc')
  expect(topicIdOfTopicLink(url)).toBeNull()
})

// A row holds its name, the raw content, the content expected after the round trip and the
// expected resources. The rows also cover the size limits: a width of 5000 becomes 1920, 50
// becomes 100, and a height of 0 is dropped. In the fourth row no media kind is given, yet 'video'
// is stored, because direct interaction implies it, and the interaction mode is then left out.
test.each<[string, JsonValue, JsonValue, string[]]>([
  [
    'a card keeps its own pictures and drops those from elsewhere',
    {
      title: 'T',
      description: '',
      siteName: '',
      imageUrl: 'zuq:a.png',
      faviconUrl: 'https://example.org/i.png',
      kind: 'map',
      fileId: 'f',
    },
    { title: 'T', description: '', mode: 'preview', imageUrl: 'zuq:a.png', kind: 'map', fileId: 'f' },
    ['zuq:a.png'],
  ],
  [
    'one picture twice is one resource',
    { imageUrl: 'zuq:a.png', faviconUrl: 'zuq:a.png' },
    { title: '', description: '', mode: 'preview', imageUrl: 'zuq:a.png', faviconUrl: 'zuq:a.png' },
    ['zuq:a.png'],
  ],
  [
    'a private embed withholds texts and pictures',
    { mode: 'embed', private: true, title: 'T', imageUrl: 'zuq:a.png', embedWidth: 5000, embedHeight: 0, spaceId: 's' },
    { mode: 'embed', private: true, spaceId: 's', embedWidth: 1920 },
    [],
  ],
  [
    'an embed that plays at once has a video poster',
    {
      mode: 'embed',
      embedInteractionMode: 'direct',
      imageUrl: 'zuq:a.png',
      title: 'T',
      embedWidth: 50,
      embedHeight: 300,
    },
    { mode: 'embed', embedWidth: 100, embedHeight: 300, embedMediaKind: 'video', imageUrl: 'zuq:a.png' },
    ['zuq:a.png'],
  ],
  [
    'a page that is no video has none',
    { mode: 'embed', embedMediaKind: 'non-video', embedInteractionMode: 'direct', imageUrl: 'zuq:a.png' },
    { mode: 'embed', embedMediaKind: 'non-video', embedInteractionMode: 'direct' },
    [],
  ],
])('%s', (_name, content, stored, resources) => {
  expect(storedForm(content)).toEqual({ content: stored, resources })
  // toEqual ignores the order of keys and properties that are undefined; comparing the JSON text
  // pins down both the order and the absence of such keys.
  expect(JSON.stringify(storedForm(content)?.content)).toBe(JSON.stringify(stored))
  // Stored content must survive another round trip unchanged, or a document would change each time
  // it is read and written.
  expect(storedForm(stored)?.content).toEqual(stored)
})

test('malformed previews are none', () => {
  for (const content of [null, [], 'text', 1]) expect(infoFrom(content)).toBeNull()
  expect(linkPreviewInfoFromExtension(null, url)).toBeNull()
  // A record with bad fields is still a preview: each bad field falls back by itself, the number
  // to an empty title, the empty kind to null and the unknown mode to 'preview'.
  expect(infoFrom({ title: 5, kind: '', mode: 'other' })).toMatchObject({ title: '', kind: null, mode: 'preview' })
})

test('a card that only knows what it leads to is pending', () => {
  const card = linkPreviewInfoForKind({ url, kind: 'map', fileId: 'f' })
  expect(card).toMatchObject({ url, kind: 'map', fileId: 'f', spaceId: null })
  expect(hasPendingLinkPreview(card)).toBe(true)
  // A failed status counts as content, since the card then has the failure to show; the same card
  // without a status is pending.
  expect(hasLinkPreviewCardContent({ ...card!, status: 'failed' })).toBe(true)
  expect(linkPreviewInfoForKind({ url })).toBeNull()
})

test('the live preview holds over the stored one, but for what the document decides', () => {
  const stored = infoFrom({
    mode: 'embed',
    embedMediaKind: 'video',
    imageUrl: 'zuq:a.png',
    embedWidth: 300,
    kind: 'k',
  })!
  // Spreading the stored preview gives this one the same url and no status, so it counts as ready
  // and is merged, not dropped.
  const live: LinkPreviewInfo = {
    ...stored,
    title: 'new',
    imageUrl: null,
    embedMediaKind: 'non-video',
    embedWidth: 900,
    kind: 'x',
  }
  // The new title and media kind come from the live preview. The stored width 300 holds over 900
  // and 'k' over 'x', and the stored picture fills in because the live one is null.
  expect(effectiveLinkPreviewInfoFrom(live, stored, url)).toEqual({
    ...live,
    imageUrl: 'zuq:a.png',
    embedWidth: 300,
    kind: 'k',
  })
  // While loading, the live media kind is not used yet, so 'video' stays.
  expect(effectiveLinkPreviewInfoFrom({ ...live, status: 'loading' }, stored, url)?.embedMediaKind).toBe('video')
  // A ready preview whose url is not the href belongs to another link, and the stored object
  // itself is returned.
  expect(effectiveLinkPreviewInfoFrom(live, stored, 'https://other.org')).toBe(stored)
  // The href is only compared for ready previews, so a loading one for another url passes that
  // check. Its url then differs from the stored one, and it is returned without a merge.
  const loading: LinkPreviewInfo = { ...live, url: 'https://other.org', status: 'loading' }
  expect(effectiveLinkPreviewInfoFrom(loading, stored, url)).toBe(loading)
  expect(effectiveLinkPreviewInfoFrom(null, null, url)).toBeNull()
})

test('sizes and pictures that a document may hold', () => {
  expect([0, '200', Number.NaN, 50, 480, 5000].map(size => clampEmbedSize(size))).toEqual([
    null,
    null,
    null,
    100,
    480,
    1920,
  ])
  // The exact limit: 500 KiB are 512000 bytes, a third of that rounded up is 170667, times 4 gives
  // 682668 characters. The capitals in PNG check that the type is matched regardless of case.
  const largest = `data:image/PNG;base64,${'A'.repeat(682_668)}`
  expect(validImageSourceOf(largest)).toBe(largest)
  // In turn: one character over the limit, no payload, an image type that is not accepted, a
  // picture from the web, and no source.
  for (const source of [
    `${largest}A`,
    'data:image/png;base64,',
    'data:image/svg+xml;base64,AAAA',
    'https://example.org/a.png',
    '',
  ]) {
    expect(validImageSourceOf(source)).toBeNull()
  }
})

test('other extensions', () => {
  expect(webVideoFromExtension({ content: { url, thumbnail: 't', embedUrl: 'e' } })).toEqual({
    url,
    thumbnail: 't',
    embedUrl: 'e',
  })
  // All three texts are required; without embedUrl there is no video at all.
  expect(webVideoFromExtension({ content: { url, thumbnail: 't' } })).toBeNull()
  expect(audioNotesAttributesFromExtension({ content: {}, resources: ['zuq:r/a.mp3'] })).toEqual({
    resourcePath: 'r/a.mp3',
  })
  // The expected content shows that labels are trimmed and repeated ones dropped, that a column
  // without labels is kept with empty text, and that the leading column goes last.
  const matrix = { secondaryColumns: [{ labels: ['b', ' a', 'b'] }, { labels: [] }], leadingColumn: { labels: ['x'] } }
  expect(matrixColumnsExtensionFor(matrix)?.content).toEqual([
    {
      name: 'columns',
      content: [
        { name: 'column', content: 'b, a' },
        { name: 'column', content: '' },
        { name: 'leading-column', content: 'x' },
      ],
    },
  ])
})

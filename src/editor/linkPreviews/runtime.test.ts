/*
 * Checks how the runtime turns a sheet's links into questions for the host and its answers into
 * previews, with a hand-set clock and no real host. `start` builds a fresh runtime whose callbacks
 * record each list sent and count the changes. The tests feed links through `observe`, reply
 * through `answer` and read back with `shown`, so a link must be observed before it can be
 * answered.
 */
import { expect, test } from 'vitest'
import { requireValue } from '../../basics/existence'
import type { LinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import { HREF, infoWith } from './links.fixture'
import { createLinkPreviewRuntime, IDLE_RECORD_TTL_MS, type LinkPreviewResult, type WantedLinkPreview } from './runtime'
import type { TopicLinkEntry } from './topicLinks'

function start() {
  const sent: (readonly WantedLinkPreview[])[] = []
  const page = { time: 0, changes: 0 }
  const runtime = createLinkPreviewRuntime({
    pageSession: 'session',
    lang: 'de',
    embedParent: 'app',
    now: () => page.time,
    sendWanted: wanted => sent.push(wanted),
    onChange: () => page.changes++,
  })
  const wanted = () => requireValue(sent.at(-1))
  return {
    runtime,
    page,
    sent,
    wanted,
    shown: (entry: TopicLinkEntry) => runtime.linkPreviewsFor([entry]).get(entry.topicId),
    // Replies to the question sent last, even if an empty list has followed it. `fields` replaces
    // parts of an otherwise valid answer, so a test can spoil just one of them.
    answer(fields: Partial<LinkPreviewResult> = {}) {
      const { key, attempt } = requireValue(sent.flat().at(-1))
      runtime.applyResults([
        { pageSession: 'session', key, attempt, outcome: 'ok', info: { title: 'Page' }, ...fields },
      ])
    },
  }
}

const link = (fields: Partial<LinkPreviewInfo> = {}, topicId = 'a'): TopicLinkEntry => ({
  topicId,
  href: fields.url ?? HREF,
  info: infoWith(fields),
})

test.each<[string, TopicLinkEntry, boolean]>([
  ['an empty card', link(), true],
  ['a scheme in capitals', link({ url: 'HTTP://example.org' }), true],
  ['an embed with a title', link({ title: 'Known', mode: 'embed' }), true],
  ['a card with a title', link({ title: 'Known' }), false],
  ['a private card', link({ private: true }), false],
  ['a link without a card', { ...link(), info: null }, false],
  ['a link that is not to the web', link({ url: 'ftp://example.org' }), false],
  ['a link of an unknown kind', link({ kind: 'folder' }), false],
])('asking for %s', (_, entry, isAsked) => {
  const { runtime, wanted, shown } = start()
  runtime.observe([entry])
  // The first `observe` sends its list even when that is empty, so `wanted()` has a value in the
  // rows that ask nothing.
  expect(wanted().length).toBe(isAsked ? 1 : 0)
  expect(shown(entry)?.status).toBe(isAsked ? 'loading' : undefined)
})

test('topics with one link share one question, which is sent once', () => {
  const { runtime, sent, shown, answer } = start()
  runtime.observe([link()])
  // The second topic only joins the record of the first: the unanswered list stays the same, so
  // nothing more is sent.
  runtime.observe([link(), link({}, 'b')])
  const key = `["web","preview","${HREF}","de"]`
  expect(sent).toEqual([
    [{ key, attempt: 0, resolver: 'web', href: HREF, mode: 'preview', lang: 'de', embedParent: 'app' }],
  ])
  answer()
  expect(shown(link({}, 'b'))).toEqual(infoWith({ title: 'Page' }))
  expect(sent.at(-1)).toEqual([])
})

test.each([{ pageSession: 'former' }, { key: 'other' }, { attempt: 0 }, { outcome: 'skip' }])(
  'after a retry, an answer with %o is dropped',
  fields => {
    const { runtime, page, wanted, shown, answer } = start()
    runtime.observe([link()])
    answer({ info: { status: 'failed' } })
    // Comes too late: the failure has already settled attempt 0, so the title is dropped.
    answer()
    expect(shown(link())?.status).toBe('failed')
    runtime.retry(link())
    // Counted after the retry, which reports a change itself.
    const { changes } = page
    answer(fields)
    expect([shown(link())?.status, wanted()[0]?.attempt, page.changes]).toEqual(['loading', 1, changes])
  },
)

// The link falls idle at time 0. At 300000 ms the limit is 0 and the record stays, as 0 isn't
// below it; one millisecond later it is dropped, and the link is pending again with an empty
// title.
test.each([
  [IDLE_RECORD_TTL_MS, 'Page'],
  [IDLE_RECORD_TTL_MS + 1, ''],
])('a link that comes back after %i ms has the title "%s"', (time, title) => {
  const { runtime, page, shown, answer } = start()
  runtime.observe([link()])
  answer()
  runtime.observe([])
  page.time = time
  runtime.observe([link()])
  expect(shown(link())?.title).toBe(title)
})

test('a link to a map is asked for once it is known who asks, and anew for the next person', () => {
  const { runtime, wanted, shown, answer } = start()
  const map = link({ kind: 'map', fileId: 'file', title: 'Stored' })
  const marker = infoWith({ kind: 'map', fileId: 'file' })
  runtime.observe([map])
  runtime.setContext({ mapResolutionState: 'signing-in', identityGeneration: 2 })
  // The stored title stays hidden while nobody is known to ask: only the kind and the ids are
  // shown.
  expect([wanted(), shown(map)]).toEqual([[], marker])

  runtime.setContext({ mapResolutionState: 'ready', identityGeneration: 2 })
  expect(wanted()).toMatchObject([{ resolver: 'map', fileId: 'file', spaceId: null, identityGeneration: 2 }])
  answer()
  // Generation 1 is older than 2, so this context is ignored and the answer stays.
  runtime.setContext({ mapResolutionState: 'ready', identityGeneration: 1 })
  expect(shown(map)?.title).toBe('Page')

  // The generation is part of the key, so the answer for generation 2 no longer fits and a new
  // question goes out.
  runtime.setContext({ mapResolutionState: 'signed-out', identityGeneration: 3 })
  expect([wanted().length, shown(map)]).toEqual([1, marker])
  answer({ outcome: 'skip' })
  // A skipped link can't be retried, so nothing is wanted afterwards.
  runtime.retry(map)
  expect([wanted(), shown(map)]).toEqual([[], marker])
})

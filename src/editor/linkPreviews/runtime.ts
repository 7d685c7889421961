import {
  emptyLinkPreviewInfo,
  isMapLinkPreviewInfo,
  type LinkPreviewInfo,
  linkPreviewInfoForKind,
} from '../../toolkit/vocabulary/topicContent/linkPreview'
import { keyOf, type LinkPreviewContext, type LinkPreviewKey } from './previewKey'
import type { TopicLinkEntry } from './topicLinks'

/** Knows which links the host has to resolve, and what it has answered. */
export interface LinkPreviewRuntime {
  /** Takes all links of the shown sheet, and asks for those that need it. */
  observe(entries: readonly TopicLinkEntry[]): void
  /** What to show in place of the stored previews, by topic id. */
  linkPreviewsFor(entries: readonly TopicLinkEntry[]): ReadonlyMap<string, LinkPreviewInfo>
  /** Late, repeated and foreign answers are dropped. */
  applyResults(results: readonly LinkPreviewResult[]): void
  /** The only way to ask for a link again. */
  retry(entry: TopicLinkEntry): void
  setContext(context: LinkPreviewContext): void
}

export type WantedLinkPreview = LinkPreviewKey & {
  readonly attempt: number
  readonly lang: string
  /** The host name of the page: some sites want to know where they are framed. */
  readonly embedParent: string
}

export interface LinkPreviewResult {
  readonly pageSession: string
  readonly key: string
  readonly attempt: number
  /** "skip" leaves a link to a map without a card; with any other text `info` counts, which may tell of a failure. */
  readonly outcome: string
  readonly info?: Partial<Omit<LinkPreviewInfo, 'url' | 'mode'>>
}

export interface LinkPreviewRuntimeOptions {
  /** Tells this page's answers from those that were meant for an earlier one. */
  readonly pageSession: string
  readonly lang: string
  readonly embedParent: string
  /** In milliseconds. */
  now(): number
  /** Gets all that is unanswered, whenever that is something else than the last time. */
  sendWanted(wanted: readonly WantedLinkPreview[]): void
  /** `linkPreviewsFor` may answer differently now. */
  onChange(): void
}

/** An answer outlives its last topic by so long: after an undo or a look at another sheet it is still there. */
export const IDLE_RECORD_TTL_MS = 300_000

interface LinkPreviewRecord {
  readonly id: LinkPreviewKey
  attempt: number
  state: { readonly kind: 'pending' | 'skipped' } | { readonly kind: 'resolved'; readonly info: LinkPreviewInfo }
  /** The topics that want it. */
  readonly subscribers: Set<string>
  idleSince: number | null
}

export function createLinkPreviewRuntime(options: LinkPreviewRuntimeOptions): LinkPreviewRuntime {
  const { pageSession, lang, embedParent, now, sendWanted, onChange } = options
  const records = new Map<string, LinkPreviewRecord>()
  const recordByTopicId = new Map<string, LinkPreviewRecord>()
  let lastEntries: readonly TopicLinkEntry[] | null = null
  let context: LinkPreviewContext | null = null
  let lastWantedText = ''

  function observe(entries: readonly TopicLinkEntry[]): void {
    dropIdleRecords()
    if (entries === lastEntries) return
    lastEntries = entries
    const keys = new Map(entries.map(entry => [entry.topicId, keyOf(entry, lang, context)]))
    let hasChanged = false
    for (const topicId of new Set([...keys.keys(), ...recordByTopicId.keys()])) {
      const id = keys.get(topicId)
      if (id?.key === recordByTopicId.get(topicId)?.id.key) continue
      unsubscribe(topicId)
      if (id) subscribe(topicId, id)
      hasChanged = true
    }
    sendWantedIfChanged()
    if (hasChanged) onChange()
  }

  function dropIdleRecords(): void {
    const limit = now() - IDLE_RECORD_TTL_MS
    for (const [key, { idleSince }] of records) if (idleSince !== null && idleSince < limit) records.delete(key)
  }

  function subscribe(topicId: string, id: LinkPreviewKey): void {
    const record = records.get(id.key) ?? pendingRecordFor(id)
    record.subscribers.add(topicId)
    record.idleSince = null
    records.set(id.key, record)
    recordByTopicId.set(topicId, record)
  }

  function unsubscribe(topicId: string): void {
    const record = recordByTopicId.get(topicId)
    if (!record) return
    recordByTopicId.delete(topicId)
    record.subscribers.delete(topicId)
    if (record.subscribers.size === 0) record.idleSince = now()
  }

  function sendWantedIfChanged(): void {
    const wanted = [...records.values()]
      .filter(({ state, subscribers }) => state.kind === 'pending' && subscribers.size > 0)
      .map(({ id, attempt }) => ({ ...id, attempt, lang, embedParent }))
    const text = JSON.stringify(wanted)
    if (text === lastWantedText) return
    lastWantedText = text
    sendWanted(wanted)
  }

  function recordOf(entry: TopicLinkEntry): LinkPreviewRecord | undefined {
    const id = keyOf(entry, lang, context)
    return id ? records.get(id.key) : undefined
  }

  /** Answers whether the result has changed its record. */
  function applyResult(result: LinkPreviewResult): boolean {
    const record = result.pageSession === pageSession ? records.get(result.key) : undefined
    if (record?.state.kind !== 'pending' || record.attempt !== result.attempt) return false
    if (result.outcome !== 'skip') record.state = { kind: 'resolved', info: infoOfResult(result, record.id) }
    else if (record.id.resolver === 'map') record.state = { kind: 'skipped' }
    return record.state.kind !== 'pending'
  }

  return {
    observe,
    linkPreviewsFor(entries) {
      const previews = new Map<string, LinkPreviewInfo>()
      for (const entry of entries) {
        const info = shownInfoOf(entry, recordOf(entry))
        if (info) previews.set(entry.topicId, info)
      }
      return previews
    },
    applyResults(results) {
      if (!results.map(applyResult).includes(true)) return
      sendWantedIfChanged()
      onChange()
    },
    retry(entry) {
      const record = recordOf(entry)
      if (!record || record.state.kind === 'skipped') return
      record.attempt += 1
      record.state = { kind: 'pending' }
      sendWantedIfChanged()
      onChange()
    },
    setContext(next) {
      if (context && !isNewerContext(next, context)) return
      context = next
      observe([...(lastEntries ?? [])])
      onChange()
    },
  }
}

function pendingRecordFor(id: LinkPreviewKey): LinkPreviewRecord {
  return { id, attempt: 0, state: { kind: 'pending' }, subscribers: new Set(), idleSince: null }
}

function isNewerContext(next: LinkPreviewContext, current: LinkPreviewContext): boolean {
  if (next.identityGeneration !== current.identityGeneration) {
    return next.identityGeneration > current.identityGeneration
  }
  return next.mapResolutionState !== current.mapResolutionState
}

/** Hosts leave out what they don't know, or write null. */
function infoOfResult({ info }: LinkPreviewResult, { href, mode }: LinkPreviewKey): LinkPreviewInfo {
  const known = Object.entries(info ?? {}).filter(([, value]) => value !== null && value !== undefined)
  return { ...emptyLinkPreviewInfo(href), ...Object.fromEntries(known), url: href, mode }
}

function shownInfoOf({ href, info }: TopicLinkEntry, record: LinkPreviewRecord | undefined): LinkPreviewInfo | null {
  if (!info) return null
  if (record?.state.kind === 'resolved') return record.state.info
  // What is stored of another map may be more than this person is allowed to see.
  if (isMapLinkPreviewInfo(info)) return linkPreviewInfoForKind({ ...info, url: href })
  return record ? loadingPlaceholderOf(info, record.id) : null
}

function loadingPlaceholderOf(stored: LinkPreviewInfo, { href, mode }: LinkPreviewKey): LinkPreviewInfo {
  const { imageUrl, faviconUrl, embedMediaKind, embedInteractionMode } = stored
  return {
    ...emptyLinkPreviewInfo(href),
    mode,
    status: 'loading',
    imageUrl: mode === 'embed' ? imageUrl : null,
    faviconUrl,
    embedMediaKind,
    embedInteractionMode,
  }
}

import { openSearchableText, type SearchableText, searchableTextOf } from './searchableText'

/** In UTF-16 code units of the searchable text. */
export interface FoundRange {
  readonly start: number
  readonly length: number
}

export interface FindResult {
  readonly ranges: readonly FoundRange[]
  readonly text: string
}

/** Its ranges and its text are those before the replacement. */
export interface ReplaceResult extends FindResult {
  readonly html: string
  readonly replacedText: string
}

export interface FindOptions {
  readonly isCaseInsensitive?: boolean
}

/** Where the text occurs, also across markup. */
export function findHTML(htmlOrNode: string | Node, text: string, options: FindOptions = {}): FindResult {
  return findAll(openSearchableText(htmlOrNode), patternFor(text, options))
}

export function replaceHTML(
  htmlOrNode: string | Node,
  text: string,
  replacement: string,
  options: FindOptions = {},
): ReplaceResult {
  return replaceAll(openSearchableText(htmlOrNode), patternFor(text, options), replacement)
}

/** Each range counts in the text as the replacements before it have left it. Empty ranges and those outside are skipped. */
export function replaceHTMLByRanges(
  htmlOrNode: string | Node,
  ranges: readonly FoundRange[],
  replacement: string,
): ReplaceResult {
  const searchable = openSearchableText(htmlOrNode)
  const before = { ranges: ranges.map(range => ({ ...range })), text: searchable.text() }
  for (const { start, length } of ranges) if (start >= 0 && length > 0) searchable.replace(start, length, replacement)
  return finish(searchable, before)
}

export interface Search {
  readonly regexp: RegExp
  readonly mode?: 'find' | 'replace'
  /** Without it, the search only finds. */
  readonly replace?: string
}

/** Finds or replaces by any pattern. Matches of no length don't count. */
export function execute(html: string | Node, { regexp, mode = 'find', replace }: Search): FindResult | ReplaceResult {
  const searchable = openSearchableText(html)
  const pattern = new RegExp(regexp.source, `${regexp.flags.replace(/[gy]/g, '')}g`)
  const isReplacing = mode === 'replace' && replace !== undefined
  return isReplacing ? replaceAll(searchable, pattern, replace) : findAll(searchable, pattern)
}

function patternFor(text: string, { isCaseInsensitive = false }: FindOptions): RegExp {
  return new RegExp(text.replace(/[.*+\-?^${}()|[\]\\]/g, '\\$&'), isCaseInsensitive ? 'gi' : 'g')
}

function findAll(searchable: SearchableText, pattern: RegExp): FindResult {
  const text = searchable.text()
  return { ranges: [...matchesIn(text, pattern, 0)], text }
}

function replaceAll(searchable: SearchableText, pattern: RegExp, replacement: string): ReplaceResult {
  const before = findAll(searchable, pattern)
  let [match] = before.ranges
  while (match) {
    searchable.replace(match.start, match.length, replacement)
    ;[match] = matchesIn(searchable.text(), pattern, match.start + replacement.length)
  }
  return finish(searchable, before)
}

function* matchesIn(text: string, pattern: RegExp, from: number): Generator<FoundRange> {
  pattern.lastIndex = from
  for (const { index, 0: found } of text.matchAll(pattern)) if (found) yield { start: index, length: found.length }
}

function finish(searchable: SearchableText, before: FindResult): ReplaceResult {
  const html = searchable.finishHTML()
  return { html, ...before, replacedText: searchableTextOf(html) }
}

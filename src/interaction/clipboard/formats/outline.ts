import { type DeepWalk, runDeepWalk } from '../../../basics/deepWalk'
import { MOST_NEW_TOPICS, TopicBuilder } from '../../../document/commands/builders/topicBuilder'
import type { TitleSpan } from '../../../document/repository/elements'
import type { TextStyle } from '../../../layout/style/text/textStyles'
import { normalizeLineBreaks } from '../../../toolkit/text/textSpan'
import { CRLF } from './clipboardItems'
import { htmlParagraphsFromTexts } from './htmlFragments'

/** A topic as texts from elsewhere describe it. */
export interface OutlineNode {
  readonly title: string
  readonly attributedTitle?: readonly TitleSpan[]
  /** The style that all runs of the title share. */
  readonly defaultAttributes?: TextStyle
  readonly numberingPattern?: string
  readonly children: readonly OutlineNode[]
}

export interface OutlineEntry {
  readonly node: Omit<OutlineNode, 'children'>
  readonly depth: number
  /** Hangs only on other headings. */
  readonly isHeading?: boolean
}

/** Each node becomes a child of the nearest one before it that is less deep, however many levels lie between them. */
export function outlineFromDepthList(entries: readonly OutlineEntry[]): readonly OutlineNode[] {
  const roots: OutlineNode[] = []
  const path: { readonly depth: number; readonly isHeading: boolean; readonly children: OutlineNode[] }[] = []
  for (const { node, depth, isHeading = false } of entries) {
    let parent = path.at(-1)
    while (parent && (parent.depth >= depth || (isHeading && !parent.isHeading))) {
      path.pop()
      parent = path.at(-1)
    }
    const children: OutlineNode[] = []
    const siblings = parent?.children ?? roots
    siblings.push({ ...node, children })
    path.push({ depth, isHeading, children })
  }
  return roots
}

/** An outline that would hold up the page becomes a single topic, with all its lines. */
export function topicBuildersFromOutline(outline: readonly OutlineNode[]): TopicBuilder[] {
  const isTooLarge = countLines(outline) > MOST_NEW_TOPICS
  const nodes = isTooLarge ? [{ title: normalizeLineBreaks(outlineAsPlainText(outline)), children: [] }] : outline
  function* fill(topic: TopicBuilder, { children, defaultAttributes, ...attributes }: OutlineNode): DeepWalk {
    topic.attrs({ ...defaultAttributes, ...attributes })
    if (children.length > 0) topic.children(yield* build(children))
  }
  function* build(siblings: readonly OutlineNode[]): DeepWalk<TopicBuilder[]> {
    const topics: TopicBuilder[] = []
    for (const node of siblings) {
      const topic = new TopicBuilder()
      topics.push(topic)
      yield fill(topic, node)
    }
    return topics
  }
  return runDeepWalk(build(nodes))
}

/** What is written of copied topics. */
interface TitledTree {
  readonly title?: string | null
  readonly children?: readonly TitledTree[] | null
}

/** Of the titles of these topics and of all below them; each has one at least. */
export function countLines(topics: readonly TitledTree[]): number {
  const all = [...topics]
  let count = 0
  for (const { title, children } of all) {
    count += title?.split('\n').length ?? 1
    for (const child of children ?? []) all.push(child)
  }
  return count
}

/** A line a topic, with a tab for each level. */
export function outlineAsPlainText(topics: readonly TitledTree[]): string {
  const lines: string[] = []
  function* write(siblings: readonly TitledTree[], depth: number): DeepWalk {
    for (const { title, children } of siblings) {
      lines.push('\t'.repeat(depth) + (title ?? ''))
      if (children) yield write(children, depth + 1)
    }
  }
  runDeepWalk(write(topics, 0))
  return lines.join(CRLF)
}

export function htmlListFromOutline(topics: readonly TitledTree[]): string {
  let html = ''
  function* write(siblings: readonly TitledTree[]): DeepWalk {
    if (siblings.length === 0) return
    html += '<ul>'
    for (const { title, children } of siblings) {
      html += `<li>${htmlParagraphsFromTexts([title ?? ''])}`
      if (children) yield write(children)
      html += '</li>'
    }
    html += '</ul>'
  }
  runDeepWalk(write(topics))
  return html
}

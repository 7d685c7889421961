// Writes a sheet as Markdown: the top three levels as headings, and all that headings cannot say as lists.

import type { SheetView } from '../../document/views/sheetView'
import { TopicView } from '../../document/views/topicView'
import type { ZoneView } from '../../document/views/zoneView'
import { attachmentLinkFor } from '../../toolkit/vocabulary/topicContent/links'
import { nameOfZone, unseenItemsOf } from '../archive/floatingTopics'
import { texOf } from '../archive/formulas'
import { RESOURCES_FOLDER } from '../archive/vocabulary/entryNames'
import { CommentStart, commentOf, TASK_INFO_LANGUAGE } from './dialect'
import { traverseTopicTitle } from './styledTitle'
import { asTextOfHeading, asTextOfItem, isFence } from './titleText'

/**
 * A missing sheet makes this throw rather than answer an empty text. References to files within
 * the map are left out here, as they are written only for a bundle.
 */
export function exportMarkdown(sheet: SheetView | null | undefined): string {
  return new MarkdownExportConverter(sheet, false).convert()
}

/** The same for a bundle, whose folder "assets" is to hold the named files of the map. */
export function exportTextBundle(
  sheet: SheetView | null | undefined,
  { infoJson }: { readonly infoJson?: object } = {},
): { readonly mdText: string; readonly assets: readonly string[]; readonly infoJson: string } {
  const converter = new MarkdownExportConverter(sheet, true)
  // The array of assets is filled while convert runs. The caller's infoJson is spread last, so a
  // version or type of its own replaces the default.
  return {
    mdText: converter.convert(),
    assets: converter.textBundleAssets,
    infoJson: JSON.stringify({ version: 2, type: 'net.daringfireball.markdown', ...infoJson }),
  }
}

const DEEPEST_HEADING = 3
/**
 * Four blanks reach past the marker of a parent "- " or "1. " by two or one, which nests the
 * child. Four blanks beyond that marker would make it code instead.
 */
const LIST_INDENT = '    '
const RESOURCE_PREFIX = attachmentLinkFor(RESOURCES_FOLDER)

class MarkdownExportConverter {
  /**
   * Grows with each file that bodyOf refers to, so one converter serves for one export. A file
   * that two topics use is listed twice.
   */
  readonly textBundleAssets: string[] = []

  constructor(
    private readonly target: SheetView | null | undefined,
    private readonly exportTextBundle: boolean,
  ) {}

  convert(): string {
    if (!this.target) throw new Error('fail to load Sheet or TargetBranch')
    return this.traverseSheet(this.target)
  }

  /**
   * Zones come before the other floating topics, which begin at depth 2 like the children of the
   * root. The set of written ids passes from zone to zone and is checked before anything is
   * written at this level. Without floating topics the text ends after the root's branch, and no
   * zone is written.
   */
  private traverseSheet({ rootTopic, zones }: SheetView): string {
    let text = this.traverseTopic(rootTopic, 1)
    if (rootTopic.detachedChildren.length === 0) return text
    text += '\n\n'
    const written = new Set<string>()
    for (const zone of zones) if (!written.has(zone.id)) text += this.traverseZone(zone, written)
    for (const topic of rootTopic.detachedChildren) if (!written.has(topic.id)) text += this.traverseTopic(topic, 2)
    return text
  }

  private traverseZone(zone: ZoneView, written: Set<string>): string {
    const { position, size } = zone
    const name = nameOfZone(zone)
    const geometry = roundedJSON({ x: position?.x, y: position?.y, w: size?.width, h: size?.height })
    let text = `${commentOf(CommentStart.Zone, name)}\n${commentOf(CommentStart.ZoneGeometry, geometry)}\n\n`
    for (const item of unseenItemsOf(zone, written)) {
      // A nested zone stands between the start and end comments of its outer one, like inner
      // brackets. Topics begin at depth 2 however deep their zone lies.
      text += item instanceof TopicView ? this.traverseTopic(item, 2) : this.traverseZone(item, written)
    }
    return `${text}${commentOf(CommentStart.ZoneEnd, name)}\n\n`
  }

  /** The root has depth 1. Siblings are all headings or all items: an item after a heading would be read as its child. */
  private traverseTopic(topic: TopicView, depth: number, isAmongItems = false, listLevel = 0): string {
    const isItem = isAmongItems || depth > DEEPEST_HEADING || needsListForm(topic)
    // A third numbered item at listLevel 2 gets eight blanks and "3. ", so its further lines get
    // eleven blanks and stay within the item. The tick is not counted, since it belongs to the
    // item's text.
    const bullet = LIST_INDENT.repeat(listLevel) + (numberPrefixOf(topic) || '- ')
    let text = isItem
      ? withPrefixes(this.bodyOf(topic, asTextOfItem), bullet + todoPrefixOf(topic), ' '.repeat(bullet.length))
      : withPrefixes(this.bodyOf(topic, asTextOfHeading), `${'#'.repeat(depth)} `, '')
    const { children } = topic
    const areChildrenItems = isItem || children.some(needsListForm)
    for (const child of children) {
      // Items below a heading start at level 0, while those below an item go one level deeper.
      text += this.traverseTopic(child, depth + 1, areChildrenItems, isItem ? listLevel + 1 : 0)
    }
    return text
  }

  /** Whole lines. */
  private bodyOf(topic: TopicView, asText: (title: string) => string): string {
    const { href, imageSource, position, notes } = topic
    const title = traverseTopicTitle(topic).replace(/^[ \t\n]+/, '') || '(empty)'
    const link = href && (isWebAddress(href) || isFileURL(href) ? href : this.addAsset(href))
    let body = title
    const isCode = isFence(title)
    if (!isCode || link || todoPrefixOf(topic)) {
      // Neither a link nor a tick can hold a fence.
      if (isCode) body = title.replaceAll('`', '\\`')
      if (link) body = linkedTo(link, body)
      // Two blanks before a line end make a hard break in Markdown; a bundle keeps the bare line
      // end.
      if (!this.exportTextBundle) body = body.replaceAll('\n', '  \n')
      body = asText(body)
    }
    const image = imageSource && (isWebAddress(imageSource) ? imageSource : this.addAsset(imageSource))
    if (image) body += `\n\n![image](${destinationOf(image)})`
    if (position && topic.topicType === 'detached') {
      body += `\n${commentOf(CommentStart.Position, roundedJSON({ x: position.x, y: position.y }))}`
    }
    body += '\n\n'
    const tex = texOf(topic)
    if (tex) body += `$$\n${tex}\n$$\n`
    if (topic.taskPresentation === 'planned-task') body += `\`\`\`${TASK_INFO_LANGUAGE}\n${taskInfoOf(topic)}\n\`\`\`\n`
    for (const line of notes?.text ? notes.text.split('\n') : []) body += `> ${line}  \n`
    return body
  }

  /** Where a file of the map lies in the bundle; null for other references, and outside bundles. */
  private addAsset(reference: string): string | null {
    if (!this.exportTextBundle || !reference.startsWith(RESOURCE_PREFIX)) return null
    const name = reference.slice(RESOURCE_PREFIX.length)
    this.textBundleAssets.push(name)
    return `assets/${name}`
  }
}

function needsListForm(topic: TopicView): boolean {
  return Boolean(topic.title?.includes('\n') || numberPrefixOf(topic) || todoPrefixOf(topic))
}

function numberPrefixOf(topic: TopicView): string {
  // The index counts from 0 and is compared with null, so that index 0 still gives "1. ".
  const index = topic.numberingPattern && topic.numberingPattern !== 'none' ? topic.numberingIndex : null
  return index === null ? '' : `${index + 1}. `
}

function todoPrefixOf({ taskPresentation, todoStatus }: TopicView): string {
  if (!taskPresentation || !todoStatus) return ''
  return todoStatus === 'done' ? '[x] ' : '[ ] '
}

function withPrefixes(lines: string, firstPrefix: string, continuationPrefix: string): string {
  // The text must end with a line end, which is set aside so that no prefix follows it: "a\nb\n"
  // with "- " and two blanks becomes "- a\n  b\n".
  return `${firstPrefix}${lines.slice(0, -1).replaceAll('\n', `\n${continuationPrefix}`)}\n`
}

/** A link ends with its paragraph, and a backslash before the bracket would keep it open. */
function linkedTo(address: string, title: string): string {
  const linked = (text: string) =>
    `[${withPairs(text, '[]').replace(/(^|[^\\])(\\+)$/, '$1$2$2')}](${destinationOf(address)})`
  // The group in the pattern keeps the separators in the result, so "a\n\nb" gives two links with
  // the blank line still between them.
  const paragraphs = title.split(/(\n[ \t]*\n\s*)/)
  return paragraphs.map(text => (text.trim() ? linked(text) : text)).join('')
}

/** To Markdown, an address with a blank is no link but text. */
function destinationOf(address: string): string {
  const escaped = address
    .trim()
    .replace(/\s/g, blank => encodeURIComponent(blank))
    // A backslash stays one only where nothing follows that it could escape.
    .replace(/\\(?=[!-/:-@[-`{-~]|$)/g, '\\\\')
  // Comes last, as the step before would double the backslashes that this one adds.
  return withPairs(escaped, '()')
}

/** An unpaired one would end the text, or never: then they are all escaped. */
function withPairs(text: string, [open, close]: '()' | '[]'): string {
  // "a(b)" ends at 0 and stays as it is. ")(" falls to -1 and "(a" ends at 1, so both get
  // backslashes.
  let openCount = 0
  for (const sign of text) {
    if (sign === open) openCount++
    else if (sign === close) openCount--
    if (openCount < 0) break
  }
  return openCount === 0 ? text : text.replace(open === '(' ? /[()]/g : /[[\]]/g, '\\$&')
}

const isWebAddress = (address: string) => address.startsWith('http')

const isFileURL = (address: string) => /^\s*file:/i.test(address)

/** Halves go away from zero. */
function roundedJSON(numbers: Readonly<Record<string, number | undefined>>): string {
  // A missing number counts as 0. Math.round alone would take -2.5 to -2; rounding the absolute
  // value gives -3.
  const rounded = Object.entries(numbers).map(([key, value = 0]) => [
    key,
    Math.sign(value) * Math.round(Math.abs(value)),
  ])
  return JSON.stringify(Object.fromEntries(rounded))
}

function taskInfoOf(topic: TopicView): string {
  const dateOf = (time: number | null) => (time ? new Date(time) : null)
  // readTaskInfo looks for these same keys. Dates become ISO strings in JSON; a time of null or 0
  // becomes null, which the reader skips because it takes only strings there.
  return JSON.stringify({
    progress: topic.taskProgress,
    start: dateOf(topic.taskStartDate),
    due: dateOf(topic.taskDueDate),
    priority: topic.taskPriority,
    creator: topic.taskCreator,
    assignees: topic.taskAssignees,
  })
}

import type { Point } from '../../basics/geometry/point'
import { KorvaStyle } from '../archive/nodes/style'
import type { KorvaTitleSpan, KorvaTopic } from '../archive/nodes/topic'
import { KorvaStyleKey } from '../archive/vocabulary/styleKeys'

export type Mark = 'bold' | 'italic' | 'strikethrough' | 'underline'

/** What has been read and not yet given to a topic. */
export class PendingContent {
  /** The run that is being read. */
  currentText = ''
  href = ''
  position: Point | null = null
  /** By provider. */
  readonly topicExtensionContents = new Map<string, unknown>()
  /** The runs before the current one. */
  private readonly attributedTitle: KorvaTitleSpan[] = []
  private readonly marks = new Set<Mark>()

  hasText(): boolean {
    return this.currentText !== '' || this.attributedTitle.length > 0
  }

  /** Begins a new run with or without the mark. */
  setMark(mark: Mark, isSet: boolean): void {
    this.commitTextSpan()
    if (isSet) this.marks.add(mark)
    else this.marks.delete(mark)
  }

  /** Leaves a blank line after the text so far, if there is any. */
  beginBlock(): void {
    if (this.hasText()) this.currentText += '\n\n'
  }

  /** Ends the current run. */
  commitTextSpan(): void {
    if (this.currentText === '') return
    const { marks } = this
    const decoration = [marks.has('strikethrough') && 'line-through', marks.has('underline') && 'underline']
      .filter(Boolean)
      .join(' ')
    this.attributedTitle.push({
      text: this.currentText,
      ...(marks.has('bold') && { [KorvaStyleKey.FONT_WEIGHT]: '700' }),
      ...(marks.has('italic') && { [KorvaStyleKey.FONT_STYLE]: 'italic' }),
      ...(decoration && { [KorvaStyleKey.TEXT_DECORATION]: decoration }),
    })
    this.currentText = ''
  }

  /** Adds it all to what the topic has. */
  commitTopic(topic: KorvaTopic): void {
    this.commitTextSpan()
    addToTitle(topic, withoutOuterLineBreaks(this.attributedTitle))
    if (this.href) topic.setLink(this.href)
    if (this.position) topic.setPosition(this.position)
    for (const [provider, content] of this.topicExtensionContents) topic.addExtension({ provider, content })
  }
}

/** A picture before the text leaves one there. */
function withoutOuterLineBreaks([first, ...others]: readonly KorvaTitleSpan[]): readonly KorvaTitleSpan[] {
  if (!first) return []
  const text = first.text.replace(/^\n+/, '')
  return withoutTrailingLineBreaks(text === '' ? others : [{ ...first, text }, ...others])
}

function withoutTrailingLineBreaks(spans: readonly KorvaTitleSpan[]): readonly KorvaTitleSpan[] {
  const last = spans.at(-1)
  if (!last?.text.endsWith('\n')) return spans
  let end = last.text.length
  while (last.text[end - 1] === '\n') end--
  return end > 0 ? [...spans.slice(0, -1), { ...last, text: last.text.slice(0, end) }] : spans.slice(0, -1)
}

/** A title that is one run carries its marks as the topic's style. */
function addToTitle(topic: KorvaTopic, spans: readonly KorvaTitleSpan[]): void {
  const [first] = spans
  if (!first) return
  const lastSoFar = topic.attributedTitle.at(-1)
  if (lastSoFar) topic.attributedTitle = [...topic.attributedTitle, { ...lastSoFar, text: '\n\n' }, ...spans]
  else if (spans.length > 1) topic.attributedTitle = spans
  else {
    const { text, ...styles } = first
    topic.attributedTitle = [{ text }]
    topic.style = new KorvaStyle(styles)
  }
  topic.title = titleFromAttributedTitle(topic.attributedTitle)
  topic.titleUnedited = false
}

const titleFromAttributedTitle = (spans: readonly KorvaTitleSpan[]) => spans.map(span => span.text).join('')

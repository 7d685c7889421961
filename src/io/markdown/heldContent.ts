// Pictures, formulas, quotes and fences: what is no part of a title, and waits in a topic of its own.

import type { Blockquote, Code, Image } from 'mdast'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { plainTextToHTML } from '../../toolkit/notes/plainText'
import { FORMULA_PLACEHOLDER_SOURCE } from '../archive/formulas'
import { KorvaImage, KorvaNotes } from '../archive/nodes/topic'
import type { Context } from './context'
import { TASK_INFO_LANGUAGE } from './dialect'
import { allNodesWithin } from './parsing/syntaxTree'
import { parseEmbeddedJSON } from './rawHTML'

export function readImage({ url }: Image, context: Context): void {
  context.addHolder(context.topicPairsOfImages).setImage(new KorvaImage(url))
}

export function readFormula({ value }: { readonly value: string }, context: Context): void {
  context.leadingParagraphParsed = true
  const holder = context.addHolder(context.topicPairsOfMaths)
  const tex = value.replace(/^\$\$/, '').replace(/\$\$$/, '').trim()
  holder.setImage(Object.assign(new KorvaImage(FORMULA_PLACEHOLDER_SOURCE), { isMathJaxImage: true }))
  holder.addExtension({ provider: ExtensionProviders.Equation, content: { content: tex } })
}

export function readBlockquote(quote: Blockquote, context: Context): void {
  context.leadingParagraphParsed = true
  context.addHolder(context.topicPairsOfBlockquotes).setNotes(notesOf(textOfQuote(quote, context.source)))
}

/** Notes that show the text as it is, whatever looks like HTML in it. */
export const notesOf = (text: string): KorvaNotes => new KorvaNotes(text, plainTextToHTML(text))

/** The lines as they were typed, without the marks of the quote and of hard breaks. */
function textOfQuote(quote: Blockquote, source: string): string {
  if (!quote.position) return ''
  const { start, end } = quote.position
  const linesWithBreak = new Set(
    allNodesWithin(quote).flatMap(({ type, position }) =>
      type === 'break' && source[position?.start.offset ?? -1] === '\\' ? [position?.start.line] : [],
    ),
  )
  return source
    .slice(start.offset, end.offset)
    .split('\n')
    .map(line => line.replace(/^[ \t]*(> ?)?/, '').trimEnd())
    .map((line, index) => (linesWithBreak.has(start.line + index) ? line.slice(0, -1) : line))
    .join('\n')
    .trim()
}

/**
 * A fence is a topic whose title shows it, or the title of the item that it begins, unless it holds a task. In chats, its
 * first line is code too.
 */
export function readCode({ lang, meta, value }: Code, context: Context): void {
  context.leadingParagraphParsed = true
  if (lang === TASK_INFO_LANGUAGE) {
    readTaskInfo(value, context)
    return
  }
  const { title, attachedTopics } = context.currentTopic()
  const beginsItem = context.isInAnyList() && !context.pending.hasText() && !title && !attachedTopics[0]
  if (!beginsItem) context.openChildTopic()
  context.pending.currentText = `\`\`\`${lang ?? ''}${meta ? ` ${meta}` : ''}\n${value}\n\`\`\``
  if (beginsItem) context.commitDanglingTopicAndReset()
  else context.closeTopic()
}

function readTaskInfo(json: string, context: Context): void {
  const holder = context.addHolder(context.topicPairsOfTaskInfos)
  const info = parseEmbeddedJSON(json, 'task info JSON')
  if (!info) return
  const { progress, start, due, priority, creator, assignees } = info
  const content = {
    ...(typeof progress === 'number' && { progress: Math.min(Math.max(progress, 0), 1) }),
    ...(typeof start === 'string' && { start: Date.parse(start) }),
    ...(typeof due === 'string' && { due: Date.parse(due) }),
    ...(typeof priority === 'number' && { priority }),
    ...(typeof creator === 'string' && { creator }),
    ...(Array.isArray(assignees) && { assignees }),
  }
  holder.addExtension({ provider: ExtensionProviders.Task, content })
}

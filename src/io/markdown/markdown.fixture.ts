/*
 * Runs a Markdown text through the importer and flattens the resulting topics into one line, so
 * that a test can compare a whole map with a string. The importer hands over its report before its
 * promise resolves, which lets both be returned together.
 */
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { texOf } from '../archive/formulas'
import { type MarkdownImportReport, makeMarkdownV3TextAsDocumentImporter } from './importMarkdown'

export async function imported(markdown: string): Promise<{ sheet: SheetView; report?: MarkdownImportReport }> {
  let report: MarkdownImportReport | undefined
  const document = await makeMarkdownV3TextAsDocumentImporter(new TextEncoder())(markdown, reported => {
    report = reported
  })
  const [sheet] = document.sheets
  if (!sheet) throw new Error('The import has no sheet')
  return { sheet, report }
}

/** A branch in one line: `title[what it holds](child, child, ~floating child)`. */
export function sketchOf(topic: TopicView): string {
  const tex = texOf(topic)
  // The order here is the order within the brackets, and falsy entries drop out. Progress is
  // compared with null because 0 must show as "task 0". A formula comes with a placeholder
  // picture, so its image is not listed.
  const held = [
    topic.numberingPattern && `${(topic.numberingIndex ?? 0) + 1}.`,
    topic.todoStatus,
    topic.taskProgress !== null && `task ${topic.taskProgress}`,
    topic.href && `link ${topic.href}`,
    tex ? `tex ${tex}` : topic.imageSource && `image ${topic.imageSource}`,
    topic.notes && `notes ${topic.notes.text}`,
    topic.matrix &&
      `matrix ${[topic.matrix.leadingColumn, ...topic.matrix.secondaryColumns].map(({ labels }) => labels)}`,
    topic.position && `at ${topic.position.x},${topic.position.y}`,
    ...topic.labels.map(label => `#${label}`),
  ].filter(Boolean)
  const below = [...topic.children.map(sketchOf), ...topic.detachedChildren.map(child => `~${sketchOf(child)}`)]
  return `${topic.title ?? ''}${held.length > 0 ? `[${held.join('; ')}]` : ''}${below.length > 0 ? `(${below.join(', ')})` : ''}`
}

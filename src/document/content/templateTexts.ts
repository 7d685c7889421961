import { jsonTextOf } from '../../basics/jsonText'
import { isRawObject, listOf } from '../../basics/rawJson'
import { parseStoredJson } from '../archive/textLimits'
import { ExtensionProviders } from '../vocabulary/extensionIds'

type Translate = (text: string) => string
type WritableObject = Record<string, unknown>

/** Translates what a template says in the content text of a new document. */
export function translateTemplateTexts(content: string, translate: Translate): string {
  const sheets = parseStoredJson(content)
  translateContents(sheets, translate)
  return jsonTextOf(sheets)
}

/** The same in place, for sheets that are shared and have to stay the objects that they are. */
export function translateContents(sheets: unknown, translate: Translate): void {
  for (const sheet of objectsOf(sheets)) {
    translateTitle(sheet, translate)
    for (const relationship of objectsOf(sheet.relationships)) translateTitle(relationship, translate)
    // The list grows while it is walked: trees may be deeper than the call stack.
    const topics = isRawObject(sheet.rootTopic) ? [sheet.rootTopic] : []
    for (const topic of topics) {
      translateTopic(topic, translate)
      for (const child of childrenOf(topic)) topics.push(child)
    }
  }
}

function translateTopic(topic: WritableObject, translate: Translate): void {
  translateTitle(topic, translate)
  topic.labels = listOf(topic.labels).map(label => (typeof label === 'string' ? translate(label) : label))
  topic.extensions = listOf(topic.extensions)
  for (const extension of objectsOf(topic.extensions)) {
    if (extension.provider === ExtensionProviders.Matrix) translateMatrix(extension.content, translate)
  }
  for (const boundary of objectsOf(topic.boundaries)) translateTitle(boundary, translate)
}

function childrenOf({ children }: WritableObject): readonly WritableObject[] {
  if (!isRawObject(children)) return []
  return [children.attached, children.detached, children.summary, children.callout].flatMap(objectsOf)
}

/** The first member of a matrix holds its columns. */
function translateMatrix(content: unknown, translate: Translate): void {
  const [columns] = listOf(content)
  if (!isRawObject(columns)) return
  for (const column of objectsOf(columns.content)) {
    if (typeof column.content === 'string') column.content = translate(column.content)
  }
}

function translateTitle(element: WritableObject, translate: Translate): void {
  if (typeof element.title === 'string' && element.title !== '') element.title = translate(element.title)
}

const objectsOf = (value: unknown): readonly WritableObject[] => listOf(value).filter(isRawObject)

/*
 * Builds topic content for tests and reads it back as a sheet, with `sheetOf` passing the root
 * topic through `deserializeKorva`.
 */
import { randomId } from '../basics/randomId'
import { deserializeKorva } from '../document/content/documentTexts'
import type { SheetView } from '../document/views/sheetView'
import { ExtensionProviders } from '../document/vocabulary/extensionIds'

/** A topic as the content holds it, with its attached children. */
export const topic = (title: string, members: object = {}, ...attached: readonly object[]): object => ({
  id: randomId(),
  title,
  children: { attached },
  ...members,
})

/**
 * Given `content` is spread last, so a `pattern` in it replaces 'numeral-arabic'.
 */
export const numbered = (content: object = {}) => ({
  extensions: [{ provider: ExtensionProviders.Numbering, content: { pattern: 'numeral-arabic', ...content } }],
})

export async function sheetOf(rootTopic: object, members: object = {}): Promise<SheetView> {
  // `members` can replace even the id and the root topic.
  const sheet = (await deserializeKorva([{ id: 'sheet', rootTopic, ...members }], {}))?.sheets[0]
  if (!sheet) throw new Error('The sheet cannot be read')
  return sheet
}

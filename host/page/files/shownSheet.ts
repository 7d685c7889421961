/*
 * Parses a map's texts and picks the sheet that the editor last named, or undefined if none
 * matches.
 */
import { deserializeKorva } from '../../../src/document/content/documentTexts'
import type { SheetView } from '../../../src/document/views/sheetView'
import type { EditorConnection } from '../connection'
import type { OpenedMap } from './servedFiles'

/** The sheet of the map that shows once that is read. */
export async function readShownSheet(
  editor: EditorConnection,
  { content, metadata }: Pick<OpenedMap, 'content' | 'metadata'>,
): Promise<SheetView | undefined> {
  const map = await deserializeKorva(content, metadata)
  // Asked for only after the parsing, so a switch of sheets meanwhile counts.
  return map?.sheets.find(({ id }) => id === editor.last('UpdateSheetId')?.id)
}

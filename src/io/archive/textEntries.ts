// The texts that every archive of the current layout holds.

import { jsonTextOf } from '../../basics/jsonText'
import { legacyContent } from '../../document/archive/legacyContent'
import { type ArchiveFileRecord, KorvaFile, type RegisterFile } from './nodes/node'
import { KorvaSheet } from './nodes/sheet'
import {
  DOVIX_PATH_CONTENT,
  DOVIX_PATH_MANIFEST,
  DOVIX_PATH_METADATA,
  KORVA_PATH_CONTENT,
  M_FILE_ENTRIES,
} from './vocabulary/entryNames'

/** Its text is made when the archive asks for it, not when the entry is registered. */
abstract class TextEntry extends KorvaFile {
  abstract readonly filepath: string

  toFile(): ArchiveFileRecord {
    return { filepath: this.filepath, encoding: 'utf8', getContent: () => this.toZuqString() }
  }
}

abstract class JsonEntry extends TextEntry {
  abstract toJSON(): unknown

  toZuqString(): string {
    return jsonTextOf(this.toJSON())
  }
}

/** The sheets of the workbook, one of which is the active one. */
export class KorvaContent extends JsonEntry {
  readonly filepath = DOVIX_PATH_CONTENT
  readonly sheets: KorvaSheet[] = []
  activeSheetIndex = 0

  get activeSheet(): KorvaSheet | null {
    return this.sheets[this.activeSheetIndex] ?? null
  }

  get activeSheetId(): string {
    return this.activeSheet?.id ?? ''
  }

  createSheet(): KorvaSheet {
    const sheet = new KorvaSheet()
    this.addSheet(sheet)
    if (this.sheets.length === 1) this.selectSheetByIndex(0)
    return sheet
  }

  addSheet(sheet: KorvaSheet): void {
    this.sheets.push(sheet)
  }

  /** The active index keeps its number, unless it was this sheet's. */
  removeSheet(sheet: KorvaSheet): void {
    const index = this.sheets.indexOf(sheet)
    if (index < 0) return
    if (index === this.activeSheetIndex) this.selectSheetByIndex(0)
    this.sheets.splice(index, 1)
  }

  selectSheet(sheet: KorvaSheet): void {
    if (this.sheets.includes(sheet)) this.selectSheetByIndex(this.sheets.indexOf(sheet))
  }

  selectSheetById(id: string): void {
    const sheet = this.sheets.find(candidate => candidate.id === id)
    if (sheet) this.selectSheet(sheet)
  }

  /** An index outside the list leaves no sheet active. */
  selectSheetByIndex(index: number): void {
    this.activeSheetIndex = index
  }

  override prepareToBuild(register: RegisterFile): void {
    for (const sheet of this.sheets) sheet.prepareToBuild(register)
    register(this)
  }

  toJSON(): unknown {
    return this.sheets.map(sheet => sheet.toJSON())
  }
}

/** The warning that programs show which read only the legacy layout. */
export class KorvaContentFallback extends TextEntry {
  readonly filepath = KORVA_PATH_CONTENT

  toZuqString(): string {
    return legacyContent
  }
}

/** Lists the entries; none of them is encrypted. */
export class KorvaManifest extends JsonEntry {
  readonly filepath = DOVIX_PATH_MANIFEST
  readonly fileEntries = new Set<string>()

  addFile(path: string): void {
    this.fileEntries.add(path)
  }

  removeFile(path: string): void {
    this.fileEntries.delete(path)
  }

  toJSON(): unknown {
    return { [M_FILE_ENTRIES]: Object.fromEntries(Array.from(this.fileEntries, path => [path, {}])) }
  }
}

export class KorvaMeta extends JsonEntry {
  readonly filepath = DOVIX_PATH_METADATA

  constructor(
    public creatorName: string,
    public creatorVersion: string,
    public activeSheetId: string,
  ) {
    super()
  }

  toJSON(): unknown {
    return { creator: { name: this.creatorName, version: this.creatorVersion }, activeSheetId: this.activeSheetId }
  }
}

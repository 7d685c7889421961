/*
 * Gathers metadata and sheet patches into one workbook patch, from which `build` creates a
 * repository and wraps it in a `Document`. The metadata starts out with the data structure
 * version, and no repository exists until `build` runs.
 */
import { DocumentDataStructureVersion } from '../archive/versions'
import { makeNameRecord } from '../repository/access'
import type { WorkbookPatch } from '../repository/patches'
import { createRepositoryFromPatch } from '../repository/transaction'
import { Document } from '../views/document'
import { BuilderFactory } from './builders/builderFactory'
import { type NewSheets, SheetBuilder, sheetPatchesOf } from './builders/sheetBuilder'

/** Makes a whole new document. */
export class DocumentBuilder extends BuilderFactory {
  private readonly metadata = makeNameRecord<string | null>({ dataStructureVersion: DocumentDataStructureVersion })
  /**
   * Holds the metadata record by reference, so what `metadataFor` writes later reaches the patch
   * without a further assignment.
   */
  private readonly patch: WorkbookPatch = { metadata: this.metadata }

  /** An empty value removes the key. */
  metadataFor(key: string, value: string | null): this {
    this.metadata[key] = value
    return this
  }

  /** Replaces the sheets given before. */
  sheets(sheets: NewSheets): this {
    this.patch.sheets = sheetPatchesOf(sheets)
    return this
  }

  Sheet(): SheetBuilder {
    return new SheetBuilder()
  }

  build(): Document {
    return new Document(createRepositoryFromPatch(this.patch))
  }
}

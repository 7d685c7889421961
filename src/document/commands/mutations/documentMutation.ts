import { makeNameRecord } from '../../repository/access'
import type { InsertPosition } from '../../repository/elements'
import type { SheetPatch, WorkbookOperation, WorkbookPatch } from '../../repository/patches'
import { commitWorkbookPatch } from '../../repository/patchTransactions'
import type { Document } from '../../views/document'
import { BuilderFactory } from '../builders/builderFactory'
import { type NewSheets, SheetBuilder, sheetPatchesOf } from '../builders/sheetBuilder'

/** Changes metadata and the list of sheets. The sheet operations run in the order in which they were called. */
export class DocumentMutation extends BuilderFactory {
  private readonly metadata = makeNameRecord<string | null>()
  private readonly operations: WorkbookOperation[] = []

  constructor(private readonly document: Document) {
    super()
  }

  /** An empty value removes the key. */
  metadataFor(key: string, value: string | null): this {
    this.metadata[key] = value
    return this
  }

  /** Without a position the sheets join at the end. */
  addSheets(sheets: NewSheets, position?: InsertPosition | null): this {
    return this.addOperation({ type: 'addSheets', patch: { sheets: sheetPatchesOf(sheets), options: position } })
  }

  removeSheets(ids: readonly string[]): this {
    return this.addOperation({ type: 'removeSheets', patch: ids })
  }

  /** Replaces each sheet that has the id of a given one. */
  updateSheets(sheets: NewSheets): this {
    return this.addOperation({ type: 'updatedSheets', patch: sheetPatchesOf(sheets) })
  }

  /** The position counts without the sheet itself. */
  moveSheet(sheetId: string, position: number | InsertPosition): this {
    return this.addOperation({ type: 'moveSheet', patch: { sheet: sheetId, options: position } })
  }

  Sheet(patch?: Partial<SheetPatch> | null): SheetBuilder {
    return new SheetBuilder(patch)
  }

  commit(): Document {
    const patch: WorkbookPatch = { metadata: this.metadata, operations: this.operations }
    return this.document.withRepository(commitWorkbookPatch(this.document.internalRepository, patch))
  }

  private addOperation(operation: WorkbookOperation): this {
    this.operations.push(operation)
    return this
  }
}

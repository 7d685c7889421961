import { doesExist } from '../../basics/existence'
import { jsonTextOf } from '../../basics/jsonText'
import { isRawObject } from '../../basics/rawJson'
import type { Document } from '../../document/views/document'
import type { ArchiveFileRecord, EntryContent, KorvaContext, KorvaFile } from './nodes/node'
import { KorvaContent, KorvaContentFallback, KorvaManifest, KorvaMeta } from './textEntries'
import { DOVIX_PATH_CACHE } from './vocabulary/entryNames'
import { packZip, unarchiveKorvaFileWithoutResources } from './zip'

/** A workbook that is in the form of the archive's JSON already. */
export interface StaticArchiveData {
  /** A list of sheet records, unless the file that it came from is damaged. */
  readonly sheets: unknown
  readonly metadata?: unknown
  readonly cache?: unknown
  readonly manifest: { readonly resources: ReadonlyMap<string, EntryContent> }
}

/** Writes one unencrypted archive of the current layout: fill `content`, then call `build` once. */
export class KorvaBuilder {
  readonly metadata = new KorvaMeta('Default Name', 'Default Version', 'Default Sheet Id')
  readonly manifest = new KorvaManifest()
  readonly content = new KorvaContent()
  readonly contentFallback = new KorvaContentFallback()
  readonly files: ArchiveFileRecord[] = []

  static buildFromStaticData({ sheets, metadata, cache, manifest }: StaticArchiveData): KorvaBuilder {
    const builder = new KorvaBuilder()
    builder.content.toJSON = () => (Array.isArray(sheets) ? sheets.map(withoutStockTitle) : sheets)
    if (doesExist(metadata)) builder.metadata.toJSON = () => metadata
    if (doesExist(cache)) {
      builder.files.push({ filepath: DOVIX_PATH_CACHE, encoding: 'utf-8', getContent: () => jsonTextOf(cache) })
    }
    for (const [filepath, content] of manifest.resources) {
      const encoding = typeof content === 'string' ? 'utf-8' : 'binary'
      builder.files.push({ filepath, encoding, getContent: () => content })
    }
    return builder
  }

  /** The bytes of the zip. Fails when the content of any entry cannot be had. */
  async build(): Promise<Uint8Array> {
    return packZip(await this.buildEntries())
  }

  /** In place of `build`, for a workbook that is opened at once and needs no zip. Its files stay where they are. */
  async buildDocument(): Promise<Document> {
    return unarchiveKorvaFileWithoutResources(new Map(await this.buildEntries()))
  }

  private buildEntries(): Promise<(readonly [path: string, content: EntryContent])[]> {
    this.prepareToBuild([this.metadata, this.contentFallback, this.content])
    this.updateMeta()
    this.updateManifest(this.files)
    this.buildFile(this.manifest)
    return Promise.all(this.files.map(async ({ filepath, getContent }) => [filepath, await getContent()] as const))
  }

  buildFile(file: KorvaFile): void {
    this.files.push(file.toFile())
  }

  prepareToBuild(objects: readonly KorvaContext[]): void {
    for (const object of objects) object.prepareToBuild(file => this.buildFile(file))
  }

  updateMeta(): void {
    this.metadata.activeSheetId = this.content.activeSheetId
    this.metadata.creatorName = 'Wessik'
    this.metadata.creatorVersion = '12.0.2.202204260729'
  }

  updateManifest(records: readonly ArchiveFileRecord[]): void {
    for (const { filepath } of [...records, this.manifest]) this.manifest.addFile(filepath)
  }
}

const withoutStockTitle = (sheet: unknown) =>
  isRawObject(sheet) && sheet.title === 'sheet' ? { ...sheet, title: 'Map' } : sheet

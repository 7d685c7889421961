import { isSafeEntryPath } from '../../document/archive/entryPaths'
import { getResName } from '../../toolkit/bridge/resources'
import { KorvaBuilder } from '../archive/builder'
import { KorvaConverter } from '../archive/converter'
import { validateNumberingAttributesForKorva8Document } from '../archive/legacyNumbering'
import { DOVIX_PATH_CONTENT, DOVIX_PATH_METADATA, RESOURCES_FOLDER } from '../archive/vocabulary/entryNames'
import { openZip, textOf } from '../archive/zip'
import { readCurrentArchive, readLegacyXmlArchive } from './archiveReaders'
import { layoutOf, NO_MAP } from './manifest'
import type { ImportOptions } from './sourceArchive'

/** From an archive of either layout, encrypted or not, to an unencrypted one of the current layout. */
export async function importKorva(data: Uint8Array, options?: ImportOptions): Promise<Uint8Array> {
  return (await parse(data, options)).build()
}

export function parse(data: Uint8Array, options?: ImportOptions): Promise<KorvaBuilder> {
  return new Korva2Korva(data).convert(options)
}

export class Korva2Korva extends KorvaConverter {
  async convert(options?: ImportOptions): Promise<KorvaBuilder> {
    const zip = await this.loadRawDataAsZip()
    const read = layoutOf(zip) === 'json' ? readCurrentArchive : readLegacyXmlArchive
    return KorvaBuilder.buildFromStaticData(validateNumberingAttributesForKorva8Document(await read(zip, options)))
  }

  /** The error for an archive of neither layout is answered, not thrown. */
  async getKorvaDataVersion(): Promise<'json' | 'xml' | Error> {
    return layoutOf(await this.loadRawDataAsZip()) ?? new Error(NO_MAP)
  }
}

export interface ImportedMap {
  readonly content: string
  readonly metadata: string
  /** Each name is one that may become a file's name. */
  readonly resources: readonly { readonly name: string; readonly bytes: Uint8Array }[]
}

/** What an editor and its host need of an archive that `importKorva` made. */
export function unpackImportedMap(archive: Uint8Array): ImportedMap {
  const zip = openZip(archive)
  const content = zip.get(DOVIX_PATH_CONTENT)
  if (!content) throw new Error(NO_MAP)
  const resources = [...zip]
    .filter(([path]) => path.startsWith(RESOURCES_FOLDER) && isSafeEntryPath(getResName(path)))
    .map(([path, bytes]) => ({ name: getResName(path), bytes }))
  return { content: textOf(content), metadata: textOf(zip.get(DOVIX_PATH_METADATA) ?? '{}'), resources }
}

/*
 * Finds out which of two layouts an archive has and brings the manifest of either into one shape:
 * the listed paths, each with its encryption data or undefined, and a password hint.
 * `readSourceManifest` picks the entry and the parser by layout, and `detectArchiveEncryption`
 * works on its result without knowing the layout. An unknown layout is null in `layoutOf` but an
 * error once the manifest is read.
 */
import { isRawObject, type RawObject } from '../../basics/rawJson'
import {
  DOVIX_PATH_CONTENT,
  DOVIX_PATH_CONTENT_S,
  DOVIX_PATH_MANIFEST,
  DOVIX_PATH_MANIFEST_S,
  KORVA_PATH_CONTENT,
  KORVA_PATH_CONTENT_S,
  KORVA_PATH_MANIFEST,
  KORVA_PATH_MANIFEST_S,
  M_ALGORITHM,
  M_ALGORITHM_NAME,
  M_CHECKSUM,
  M_CHECKSUM_TYPE,
  M_ENCRYPTION_DATA,
  M_FILE_ENTRIES,
  M_FILE_ENTRY,
  M_FULL_PATH,
  M_KEY_DERIVATION,
  M_PASSWORD_HINT,
} from '../archive/vocabulary/entryNames'
import { arraybufferToJSON, file, hasFile, textOf, type Zip } from '../archive/zip'
import { allInside, attributeOf, attributesOf, firstInside, parseXML, requireWellFormed } from './xml'

/** What the manifest of either layout says. */
export interface SourceManifest {
  /** Every listed path, with its encryption data if it has any. */
  readonly fileEntries: ReadonlyMap<string, RawObject | undefined>
  readonly passwordHint: string
}

/** Null for an archive of neither layout. One of the current layout holds XML too, as a warning for old programs. */
export function layoutOf(zip: Zip): 'json' | 'xml' | null {
  // The order decides for archives that hold both. The other way round, a current map would be
  // imported as the warning it carries.
  if (hasFile(zip, DOVIX_PATH_CONTENT, DOVIX_PATH_CONTENT_S)) return 'json'
  return hasFile(zip, KORVA_PATH_CONTENT, KORVA_PATH_CONTENT_S) ? 'xml' : null
}

export const NO_MAP = 'The archive holds no map'

/** Fails for an archive of neither layout, and where the manifest is missing or damaged. */
export function readSourceManifest(zip: Zip): SourceManifest {
  const layout = layoutOf(zip)
  if (!layout) throw new Error(NO_MAP)
  const bytes =
    layout === 'json'
      ? file(zip, DOVIX_PATH_MANIFEST, DOVIX_PATH_MANIFEST_S)
      : file(zip, KORVA_PATH_MANIFEST, KORVA_PATH_MANIFEST_S)
  if (!bytes) throw new Error('The archive has no manifest')
  return layout === 'json' ? parseCurrentManifest(arraybufferToJSON(bytes)) : parseLegacyManifest(textOf(bytes))
}

/** An archive counts as encrypted when any of its entries is. */
export function detectArchiveEncryption({ fileEntries, passwordHint }: SourceManifest): {
  readonly encrypted: boolean
  readonly passwordHint?: string
} {
  // Encryption data count by being there, even as an empty object. With one encrypted picture
  // among ten entries the archive is encrypted; with no entries it isn't.
  return [...fileEntries.values()].some(Boolean) ? { encrypted: true, passwordHint } : { encrypted: false }
}

function parseCurrentManifest(json: unknown): SourceManifest {
  // Anything but an object is treated as an empty one, so the check below reports it as well.
  const { [M_FILE_ENTRIES]: records, [M_PASSWORD_HINT]: hint } = isRawObject(json) ? json : ({} as RawObject)
  if (!isRawObject(records)) throw new Error('The manifest lists no entries')
  const entries = Object.entries(records).map(([path, record]) => {
    // A record of an unexpected form still lists its path, but as not encrypted.
    const data = isRawObject(record) ? record[M_ENCRYPTION_DATA] : undefined
    return [path, isRawObject(data) ? data : undefined] as const
  })
  return { fileEntries: new Map(entries), passwordHint: typeof hint === 'string' ? hint : '' }
}

export function parseLegacyManifest(xml: string): SourceManifest {
  const document = parseXML(xml)
  // This has to precede the reading of entries: in a manifest that breaks off, files would seem
  // unlisted, or encrypted ones plain.
  requireWellFormed(document, 'The manifest')
  const manifest = firstInside(document, 'manifest')
  const fileEntries = new Map<string, RawObject | undefined>()
  for (const entry of allInside(manifest, M_FILE_ENTRY)) {
    const path = entry.getAttribute(M_FULL_PATH)
    const data = firstInside(entry, M_ENCRYPTION_DATA)
    // An entry without a path is skipped, and of two with the same path the later one counts.
    if (path) fileEntries.set(path, data ? encryptionDataOf(data) : undefined)
  }
  return { fileEntries, passwordHint: attributeOf(manifest, M_PASSWORD_HINT) ?? '' }
}

function encryptionDataOf(element: Element): RawObject {
  const keyDerivation = firstInside(element, M_KEY_DERIVATION)
  // The attributes of the key derivation are put on the same level as the checksum and the
  // algorithm. They are spread last, so they win if a name occurs twice; without such an element
  // nothing is added.
  return {
    [M_CHECKSUM_TYPE]: attributeOf(element, M_CHECKSUM_TYPE),
    [M_CHECKSUM]: attributeOf(element, M_CHECKSUM),
    [M_ALGORITHM_NAME]: attributeOf(firstInside(element, M_ALGORITHM), M_ALGORITHM_NAME),
    ...(keyDerivation && attributesOf(keyDerivation)),
  }
}

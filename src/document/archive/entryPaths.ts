/** The fixed entry names of an archive. */
export const KnownFileEntryPath = {
  ContentJSON: 'content.json',
  MetadataJSON: 'metadata.json',
  CacheJSON: 'cache.json',
  ManifestJSON: 'manifest.json',
  ThumbnailPNG: 'Thumbnails/thumbnail.png',
  ContentXML: 'content.xml',
} as const

/** Metadata keys that the system reads and writes itself; a key is a flat path of names joined by "/". */
export const KnownMetaKey = {
  CreatorName: 'creator/name',
  CreatorVersion: 'creator/version',
  DataStructureVersion: 'dataStructureVersion',
  LayoutEngineVersion: 'layoutEngineVersion',
  ActiveSheetId: 'activeSheetId',
} as const

const textEntryPaths: ReadonlySet<string> = new Set([
  KnownFileEntryPath.ContentJSON,
  KnownFileEntryPath.MetadataJSON,
  KnownFileEntryPath.CacheJSON,
  KnownFileEntryPath.ManifestJSON,
  KnownFileEntryPath.ContentXML,
])

/**
 * Whether a path that a file names may reach the file operations behind the archive: a relative path that stays inside
 * it, however the host decodes it.
 */
export function isSafeEntryPath(path: string): boolean {
  const decoded = path.replace(/%2e/gi, '.').replace(/%2f/gi, '/').replace(/%5c/gi, '\\')
  if (decoded.includes('\\') || decoded.includes('\0') || /^[a-z]:/i.test(decoded)) return false
  return decoded.split('/').every(segment => segment !== '' && segment !== '.' && segment !== '..')
}

/** Whether content may refer to the entry as a resource: saving would overwrite the archive's own text entries. */
export function isSafeResourcePath(path: string): boolean {
  return isSafeEntryPath(path) && !textEntryPaths.has(path.toLowerCase())
}

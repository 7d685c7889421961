/** The fixed entry names of an archive. */
export const KnownFileEntryPath = {
  ContentJSON: 'content.json',
  MetadataJSON: 'metadata.json',
  CacheJSON: 'cache.json',
  ManifestJSON: 'manifest.json',
  ThumbnailPNG: 'Thumbnails/thumbnail.png',
  ContentXML: 'content.xml',
} as const

/** The archive's own texts; all other entries are files that came with the document. */
export const textEntryPaths: ReadonlySet<string> = new Set([
  KnownFileEntryPath.ContentJSON,
  KnownFileEntryPath.MetadataJSON,
  KnownFileEntryPath.CacheJSON,
  KnownFileEntryPath.ManifestJSON,
  KnownFileEntryPath.ContentXML,
])

/** Hosts may take a path for a part of a URL. */
export const decodedPathOf = (path: string) =>
  path.replace(/%([0-9a-f]{2})/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))

/**
 * Whether a path that a file names may reach the file operations behind the archive: a relative path that stays inside
 * it, however the host reads it.
 */
export function isSafeEntryPath(path: string): boolean {
  const decoded = decodedPathOf(path)
  if (decoded.includes('\\') || decoded.includes('\0') || /^[a-z]:/i.test(decoded)) return false
  return decoded.split('/').every(segment => segment !== '' && segment !== '.' && segment !== '..')
}

/** What content puts before the path of a stored file that it refers to, as in "zuq:resources/a.png". */
const RESOURCE_SCHEME = 'zuq:'

/** The path of the stored file that a reference in the content names; null for other references and unsafe paths. */
export function resourcePathOf(reference: string): string | null {
  if (!reference.startsWith(RESOURCE_SCHEME)) return null
  const path = reference.slice(RESOURCE_SCHEME.length)
  return isSafeResourcePath(path) ? path : null
}

/** What the HTML of a note names as its pictures and as the targets of its links. */
export const referencesInNote = (noteHTML: string | null | undefined): readonly string[] =>
  Array.from((noteHTML ?? '').matchAll(/ (?:src|href)="([^"]*)"/g), ([, value = '']) =>
    value.replace(/&#?\w+;/g, code => signsByCode.get(code) ?? code),
  )

/** How HTML writes the signs that names of files may hold. */
const signsByCode: ReadonlyMap<string, string> = new Map([
  ['&amp;', '&'],
  ['&quot;', '"'],
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&nbsp;', '\u00a0'],
  ['&apos;', "'"],
  ['&#39;', "'"],
])

/** Whether loading the picture would ask the host for a path that its archive can't have. Hosts serve it as "zuq/". */
export function leadsOutOfArchive(imageSource: string): boolean {
  return /^zuq[:/]/.test(imageSource) && !isSafeResourcePath(imageSource.slice(RESOURCE_SCHEME.length))
}

/**
 * The path as a part of an address, where some signs that names may hold mean something else. What looks like a code, as
 * "%20", stays: hosts may know the file by the sign that it stands for.
 */
export const addressOfPath = (path: string): string => path.replace(/%(?![0-9a-f]{2})|[?#]/gi, encodeURIComponent)

/** What to load for a picture: one of the archive has its path as its source, all others have an address. */
export const addressOfPicture = (source: string): string => (source.startsWith('zuq/') ? addressOfPath(source) : source)

/** Whether content may refer to the entry as a resource: saving would overwrite the archive's own text entries. */
export function isSafeResourcePath(path: string): boolean {
  return isSafeEntryPath(path) && !textEntryPaths.has(decodedPathOf(path).toLowerCase())
}

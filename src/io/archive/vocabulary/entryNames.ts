// The names of an archive's entries and of what its manifest says, in both layouts. A name that ends in `_S` is the
// other spelling under which an entry is looked for.

import { KnownFileEntryPath } from '../../../document/archive/entryPaths'

// The current layout
export const DOVIX_PATH_CONTENT = KnownFileEntryPath.ContentJSON
export const DOVIX_PATH_METADATA = KnownFileEntryPath.MetadataJSON
export const DOVIX_PATH_MANIFEST = KnownFileEntryPath.ManifestJSON
export const DOVIX_PATH_CACHE = KnownFileEntryPath.CacheJSON
export const DOVIX_PATH_CONTENT_S = `/${DOVIX_PATH_CONTENT}`
export const DOVIX_PATH_METADATA_S = `/${DOVIX_PATH_METADATA}`
export const DOVIX_PATH_MANIFEST_S = `/${DOVIX_PATH_MANIFEST}`
export const DOVIX_PATH_CACHE_S = `/${DOVIX_PATH_CACHE}`

/** Where the files of a map lie. */
export const RESOURCES_FOLDER = 'resources/'

// The manifests of both layouts
export const M_FILE_ENTRIES = 'file-entries'
export const M_ENCRYPTION_DATA = 'encryption-data'
export const M_PASSWORD_HINT = 'password-hint'
export const M_RESOURCES = 'resources'
export const M_ALGORITHM_NAME = 'algorithm-name'
export const M_KEY_DERIVATION_NAME = 'key-derivation-name'
export const M_ITERATION_COUNT = 'iteration-count'
export const M_KEY_SIZE = 'size'
export const M_SALT = 'salt'
export const M_IV = 'iv'

export const KORVA_PATH_CONTENT = KnownFileEntryPath.ContentXML
export const KORVA_PATH_CONTENT_S = `/${KORVA_PATH_CONTENT}`

// The legacy layout. These names are our own choice, and XML archives open only with them: whoever has files with
// other names sets those here.
export const KORVA_PATH_MANIFEST = 'legacy/manifest.xml'
export const KORVA_PATH_STYLES = 'legacy/styles.xml'
export const KORVA_PATH_MARKERS = 'legacy/markers.xml'
export const KORVA_PATH_COMMNETS = 'legacy/comments.xml'
export const KORVA_PATH_META = 'legacy/meta.xml'
export const KORVA_PATH_THUMBNAIL = KnownFileEntryPath.ThumbnailPNG
export const KORVA_PATH_MANIFEST_S = `/${KORVA_PATH_MANIFEST}`
export const KORVA_PATH_STYLES_S = `/${KORVA_PATH_STYLES}`
export const KORVA_PATH_MARKERS_S = `/${KORVA_PATH_MARKERS}`
export const KORVA_PATH_COMMNETS_S = `/${KORVA_PATH_COMMNETS}`
export const KORVA_PATH_THUMBNAIL_S = `/${KORVA_PATH_THUMBNAIL}`
export const M_FILE_ENTRY = 'entry'
export const M_FULL_PATH = 'path'
export const M_ALGORITHM = 'cipher'
export const M_KEY_DERIVATION = 'key'
export const M_CHECKSUM = 'digest'
export const M_CHECKSUM_TYPE = 'digest-kind'
export const M_THUMBNAIL = 'Thumbnails/'

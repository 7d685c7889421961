// Reads an archive of either layout into what the builder makes a new one of.

import { attachmentLinkFor } from '../../toolkit/vocabulary/topicContent/links'
import type { StaticArchiveData } from '../archive/builder'
import { fixZuqResourceUrls } from '../archive/contentJson'
import * as names from '../archive/vocabulary/entryNames'
import { arraybufferToJSON, textOf, type Zip } from '../archive/zip'
import { makeLegacyConversionContext } from './conversionContext'
import { convertLegacySheet } from './sheets'
import { type ImportOptions, openSourceArchive, type SourceArchive } from './sourceArchive'
import { allInside, parseXML, requireWellFormed, sanitizeXMLString } from './xml'

/** Damage to the content fails; the styles, markers and comments count as far as they can be read. */
export async function readLegacyXmlArchive(zip: Zip, options?: ImportOptions): Promise<StaticArchiveData> {
  // Reading and decryption go through this one object, with the caller's options, so nothing below
  // looks into the zip itself.
  const archive = openSourceArchive(zip, options)
  console.log('fromXML encrypted:', archive.encrypted)
  // A companion that isn't there gives no document instead of an error. Its XML isn't checked for
  // being well formed, so a damaged one still gives what the parser could keep.
  const readCompanion = async (path: string, alternate: string) => {
    const bytes = await archive.readListed(path, alternate)
    return bytes && parseXML(textOf(bytes))
  }
  // Only the content is read as required, so a missing companion or thumbnail doesn't stop the
  // import.
  const [contentBytes, stylesDOM, markersDOM, commentsDOM, thumbnail] = await Promise.all([
    readRequired(archive, names.KORVA_PATH_CONTENT, names.KORVA_PATH_CONTENT_S),
    readCompanion(names.KORVA_PATH_STYLES, names.KORVA_PATH_STYLES_S),
    readCompanion(names.KORVA_PATH_MARKERS, names.KORVA_PATH_MARKERS_S),
    readCompanion(names.KORVA_PATH_COMMNETS, names.KORVA_PATH_COMMNETS_S),
    archive.readListed(names.KORVA_PATH_THUMBNAIL, names.KORVA_PATH_THUMBNAIL_S),
  ])
  // The text is cleaned before parsing, because a single character that XML forbids would make the
  // whole content count as damaged.
  const content = parseXML(sanitizeXMLString(textOf(contentBytes)))
  const sheetElements = allInside(content, 'sheet')
  // This has to come before the check for well-formed XML. Bytes decrypted with a wrong password
  // hold no sheet and end here, while content that breaks off after its first sheet began is
  // reported as damaged.
  if (sheetElements.length === 0) return Promise.reject('password wrong.')
  requireWellFormed(content, 'The content')

  const context = makeLegacyConversionContext(archive, { stylesDOM, markersDOM, commentsDOM })
  // The sheets are converted side by side but keep the order of the document.
  const sheets = await Promise.all(sheetElements.map(sheet => convertLegacySheet(sheet, context)))
  // Converting the sheets fills this map, so it is complete only from here on. The thumbnail keeps
  // its path, unlike the files named by digest.
  const { resources } = context
  if (thumbnail) resources.set(names.KORVA_PATH_THUMBNAIL, thumbnail)
  // It is given links to all resources, so it must run after the last one was added.
  fixZuqResourceUrls(sheets, Array.from(resources.keys(), attachmentLinkFor))
  return { sheets, manifest: { resources } }
}

/** Of the other entries the listed resources and thumbnails come along, under their own paths. */
export async function readCurrentArchive(zip: Zip, options?: ImportOptions): Promise<StaticArchiveData> {
  const archive = openSourceArchive(zip, options)
  // The names are looked for anywhere in the path, not just at its start.
  const carriedPaths = archive.listedPaths.filter(
    path => path.includes(names.M_THUMBNAIL) || path.includes(names.RESOURCES_FOLDER),
  )
  const [metadata, content, cache, carried] = await Promise.all([
    readRequired(archive, names.DOVIX_PATH_METADATA, names.DOVIX_PATH_METADATA_S),
    readRequired(archive, names.DOVIX_PATH_CONTENT, names.DOVIX_PATH_CONTENT_S),
    archive.read(names.DOVIX_PATH_CACHE, names.DOVIX_PATH_CACHE_S),
    Promise.all(carriedPaths.map(async path => [path, await archive.read(path)] as const)),
  ])
  // A listed file without bytes is dropped and doesn't fail the import; missing metadata or
  // content does.
  return {
    metadata: arraybufferToJSON(metadata),
    sheets: arraybufferToJSON(content),
    cache: cache ? arraybufferToJSON(cache) : undefined,
    manifest: { resources: new Map(carried.flatMap(([path, bytes]) => (bytes ? [[path, bytes] as const] : []))) },
  }
}

async function readRequired(archive: SourceArchive, path: string, alternate: string): Promise<Uint8Array> {
  const bytes = await archive.read(path, alternate)
  // The message names the first path, even though the alternate one was tried too.
  if (!bytes) throw new Error(`The archive has no ${path}`)
  return bytes
}

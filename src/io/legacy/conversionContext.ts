import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { attachmentLinkFor } from '../../toolkit/vocabulary/topicContent/links'
import { extensionOf } from '../archive/nodes/node'
import { RESOURCES_FOLDER } from '../archive/vocabulary/entryNames'
import type { SourceArchive } from './sourceArchive'
import { type LegacyStyles, makeLegacyStyles } from './styles'
import { allInside, groupedBy } from './xml'

/** What all sheets and topics of one legacy archive share. */
export interface LegacyConversionContext {
  readonly styles: LegacyStyles
  readonly markersDOM: XMLDocument | null
  /** By the id of the topic. */
  readonly comments: ReadonlyMap<string | null, readonly Element[]>
  /** The files of the new archive so far, by their paths. */
  readonly resources: Map<string, Uint8Array>
  /**
   * Takes a file of the archive over, named by its digest, and answers the new reference to it; undefined for a path
   * that the archive doesn't hold or its manifest doesn't list.
   */
  importLegacyResource(path: string): Promise<string | undefined>
}

type Companions = Readonly<Record<'stylesDOM' | 'markersDOM' | 'commentsDOM', XMLDocument | null>>

export function makeLegacyConversionContext(
  archive: SourceArchive,
  { stylesDOM, markersDOM, commentsDOM }: Companions,
): LegacyConversionContext {
  const resources = new Map<string, Uint8Array>()
  const referencesByPath = new Map<string, Promise<string | undefined>>()

  async function takeOver(path: string): Promise<string | undefined> {
    const bytes = await archive.readListed(path)
    if (!bytes) return undefined
    const name = RESOURCES_FOLDER + bytesToHex(sha256(bytes)) + extensionOf(path)
    resources.set(name, bytes)
    return attachmentLinkFor(name)
  }

  return {
    styles: makeLegacyStyles(stylesDOM),
    markersDOM,
    comments: groupedBy(allInside(commentsDOM, 'comment'), 'object-id'),
    resources,
    importLegacyResource(path) {
      const reference = referencesByPath.get(path) ?? takeOver(path)
      referencesByPath.set(path, reference)
      return reference
    },
  }
}

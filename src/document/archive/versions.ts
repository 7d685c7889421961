import type { Document } from '../views/document'
import { KnownMetaKey } from './metadataKeys'

/** The version of the data structure that this system reads and writes. */
export const DocumentDataStructureVersion = '3'

export class UnsupportedDataStructureError extends Error {
  readonly dataStructureVersion: string
  constructor(dataStructureVersion: string) {
    super(`Unsupported data structure version: ${dataStructureVersion}`)
    this.name = 'UnsupportedDataStructureError'
    this.dataStructureVersion = dataStructureVersion
  }
}

export const ArchivingIncompatibility = {
  OverridingLowerVersionDataStructure: 'override-lower-version',
} as const
export type ArchivingIncompatibility = (typeof ArchivingIncompatibility)[keyof typeof ArchivingIncompatibility]

/** The version text in the parsed metadata entry, empty when there is none. */
export function readDataStructureVersion(metadata: unknown): string {
  if (typeof metadata !== 'object' || metadata === null || !Object.hasOwn(metadata, 'dataStructureVersion')) return ''
  const version = (metadata as { readonly dataStructureVersion: unknown }).dataStructureVersion
  return typeof version === 'string' ? version : ''
}

/** Versions without a number, and the number 0, say nothing and are read like the current one. */
export function isUnsupportedDataStructureVersion(version: string): boolean {
  return (Number.parseInt(version, 10) || 0) > Number.parseInt(DocumentDataStructureVersion, 10)
}

/** Tells that writing the document back would replace an older file's data structure. */
export function checkArchivingIncompatibility(document: Document): ArchivingIncompatibility | null {
  const version = Number.parseInt(document.metadataFor(KnownMetaKey.DataStructureVersion), 10) || 0
  return version < Number.parseInt(DocumentDataStructureVersion, 10)
    ? ArchivingIncompatibility.OverridingLowerVersionDataStructure
    : null
}

/** Stamps a document with who writes it and in which data structure. Further members are metadata keys of their own. */
export function withArchiveMetadata(
  document: Document,
  options: {
    readonly creatorName: string | undefined
    readonly creatorVersion: string | undefined
    readonly debugDataStructureVersion?: string
    readonly [metadataKey: string]: string | undefined
  },
): Document {
  const { creatorName, creatorVersion, debugDataStructureVersion, ...further } = options
  const mutation = document.asMutable()
  const entries = [
    [KnownMetaKey.CreatorName, creatorName],
    [KnownMetaKey.CreatorVersion, creatorVersion],
    [KnownMetaKey.DataStructureVersion, debugDataStructureVersion ?? DocumentDataStructureVersion],
    ...Object.entries(further),
  ] as const
  for (const [key, value] of entries) mutation.metadataFor(key, value ?? '')
  return mutation.commit()
}

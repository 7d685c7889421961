// The archive model: mutable objects from which an importer assembles a workbook. Each writes its own piece of the
// content through `toJSON`, afresh on every call; members that are `undefined` are left out of the text.

import { randomId } from '../../../basics/randomId'
import { getResName } from '../../../toolkit/bridge/resources'
import { attachmentLinkFor } from '../../../toolkit/vocabulary/topicContent/links'
import { RESOURCES_FOLDER } from '../vocabulary/entryNames'

export type EntryContent = string | Uint8Array
export type GetContent = () => EntryContent | Promise<EntryContent>

/** One entry that is to be written into an archive. */
export interface ArchiveFileRecord {
  readonly filepath: string
  readonly encoding: 'binary' | 'utf8' | 'utf-8'
  readonly getContent: GetContent
}

export type RegisterFile = (file: KorvaFile) => void

export class KorvaContext {
  /** Hands over the files that this object and all below it bring into the archive. */
  prepareToBuild(_register: RegisterFile): void {}
}

export class KorvaNode extends KorvaContext {
  id = randomId()
}

/** An entry of the archive. */
export abstract class KorvaFile extends KorvaContext {
  override prepareToBuild(register: RegisterFile): void {
    register(this)
  }

  abstract toFile(): ArchiveFileRecord
  abstract toZuqString(): string
}

/** A file that travels with the map, under a new name with its old extension. */
export class KorvaResource extends KorvaFile {
  readonly id = randomId()
  readonly ext: string
  readonly resourceFileName: string

  constructor(
    readonly filename: string,
    readonly getContent: GetContent,
    readonly encoding: ArchiveFileRecord['encoding'],
  ) {
    super()
    this.ext = extensionOf(filename)
    this.resourceFileName = this.id + this.ext
  }

  toFile(): ArchiveFileRecord {
    return { filepath: RESOURCES_FOLDER + this.resourceFileName, encoding: this.encoding, getContent: this.getContent }
  }

  /** How the content refers to the file. */
  toZuqString(): string {
    return attachmentLinkFor(RESOURCES_FOLDER + this.resourceFileName)
  }
}

/** Of the path's last segment, with the dot. A name such as ".png" has none. */
export function extensionOf(path: string): string {
  const name = getResName(path)
  const dot = name.lastIndexOf('.')
  return dot > 0 ? name.slice(dot) : ''
}

/** For the lists that the content holds only when there is something in them. */
export const unlessEmpty = <Item>(items: readonly Item[]): Item[] | undefined =>
  items.length > 0 ? [...items] : undefined

export interface Serializable {
  toJSON(): object
}

export const jsonListOf = (nodes: readonly Serializable[]): object[] | undefined =>
  nodes.length > 0 ? nodes.map(node => node.toJSON()) : undefined

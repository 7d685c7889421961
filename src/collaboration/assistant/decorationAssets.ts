/*
 * Finds a picture by flattening the catalogue into ids and paths and trying the surest match
 * first: the id, then the whole path, then the file name. A match by name must lie in the folder
 * asked for or be the only one, otherwise the answer is null.
 */
import { getBuiltinIllustrations } from '../../themes/pictures/illustrations'
import { getStickerGroups } from '../../themes/pictures/stickers'
import { getResName } from '../../toolkit/bridge/resources'
import type { DecorationAssetQuery } from '../hostMessages'

/** A group or a picture of a catalogue. */
export interface CatalogueNode {
  readonly id?: string
  readonly resource?: string
  /**
   * Used where there is no `resource`.
   */
  readonly original?: string
  /** False for what isn't shipped with the app. */
  readonly packaged?: boolean
  readonly items?: readonly CatalogueNode[]
}

interface Asset {
  readonly id: string | undefined
  readonly path: string
}

const DECORATION_ASSET_FOLDERS = new Map([
  ['sticker', 'stickers/'],
  ['illustration', 'illustrations/'],
])

/** The picture of the app that the assistant means. It may know it by another catalogue's id, or by its file alone. */
export function resolveDecorationAssetPath(
  { kind, id, relativeResource }: DecorationAssetQuery,
  catalogue: readonly CatalogueNode[] = kind === 'sticker' ? getStickerGroups() : getBuiltinIllustrations(),
): string | null {
  const folder = DECORATION_ASSET_FOLDERS.get(kind)
  if (!folder) return null
  const assets = assetsOf(catalogue).filter(({ path }) => path.startsWith(folder))
  // The id wins over the path, even if the path belongs to another picture. An empty or missing id
  // matches nothing.
  const exact = assets.find(asset => id && asset.id === id) ?? assets.find(({ path }) => path === relativeResource)
  if (exact) return exact.path

  const paths = assets.map(({ path }) => path)
  // Cuts the last extension only, so "owl.png" is known as "owl".
  const namedById = paths.filter(path => id && getResName(path).replace(/\.[^.]*$/, '') === id)
  if (!relativeResource) return onlyOf(namedById)
  // The id "cat" fits two files, and "stickers/wild/cat.png" then picks "stickers/wild/cat.svg" by
  // its folder, though the extension differs.
  return (
    namedById.find(path => folderOf(path) === folderOf(relativeResource)) ??
    onlyOf(namedById) ??
    onlyOf(paths.filter(path => getResName(path) === getResName(relativeResource)))
  )
}

function assetsOf(nodes: readonly CatalogueNode[]): readonly Asset[] {
  return nodes.flatMap(({ id, resource, original, packaged, items = [] }) => {
    const path = resource ?? original
    // A group that isn't packaged loses its own picture only, as its items are judged one by one.
    return [...(path && packaged !== false ? [{ id, path }] : []), ...assetsOf(items)]
  })
}

/**
 * Keeps the slash at the end, and is empty for a path without one.
 */
const folderOf = (path: string) => path.slice(0, path.lastIndexOf('/') + 1)
const onlyOf = (paths: readonly string[]) => (paths.length === 1 ? (paths[0] ?? null) : null)

import { fernwingLang } from '../texts/languages'
import { illustrationGroupNames } from '../texts/resourceGroupNames'
import { textsIn } from '../texts/textTable'
import { makeStringTranslator } from '../texts/translators'
import { builtinIllustrationContent } from './illustrationGroups'

/** A group or a picture. Groups hold pictures, or further groups that do. */
export interface IllustrationNode {
  readonly id: string
  readonly name: string
  readonly type: 'group' | 'image'
  readonly tags?: readonly string[]
  readonly items?: readonly IllustrationNode[]
  readonly illustrationsCount?: number
  readonly host?: 'local' | 'server'
  readonly original?: string
  readonly thumbnail?: string
  readonly thumbnail2x?: string
  readonly thumbnail3x?: string
  readonly hash?: string
}

export interface IllustrationItem {
  readonly name: string
  readonly host: 'local' | 'server'
  readonly id: string
  readonly original: string
  readonly thumbnail: string
  readonly thumbnail2x: string
  readonly thumbnail3x: string
  readonly hash: string
  readonly tags: readonly string[] | undefined
}

export interface IllustrationGroup {
  readonly id: string
  readonly name: string
  readonly illustrationsCount: number
  readonly items: readonly IllustrationItem[]
}

/** What the latest load brought, its groups named in the page's language. */
let loadedContent: readonly IllustrationNode[] = []

export function getBuiltinIllustrations(): readonly IllustrationNode[] {
  return builtinIllustrationContent
}

/** Loads what the host offers, else what comes with the page. Answers each group with a few pictures as a foretaste. */
export async function getPrimaryIllustrationGroups(): Promise<readonly IllustrationGroup[]> {
  const { content, dictionary } = await loadFromHost().catch(error => {
    console.error('Failed to fetch illustrations content: ', error)
    return {
      content: getBuiltinIllustrations(),
      dictionary: { [fernwingLang]: textsIn(illustrationGroupNames, fernwingLang) },
    }
  })
  const translate = makeStringTranslator(dictionary, fernwingLang)
  const groups = content.map(node => withTranslatedGroupNames(node, translate))
  loadedContent = groups
  return groups.map(group => {
    const images = (holdsGroups(group) ? group.items?.[0]?.items : group.items) ?? []
    return illustrationGroupOf(group, images.filter(({ host }) => host === 'local').slice(0, foretasteSize))
  })
}

const foretasteSize = 4

async function loadFromHost(): Promise<{ content: readonly IllustrationNode[]; dictionary: unknown }> {
  const content = await fetchJson('/illustrations/illustrations.json')
  if (!Array.isArray(content)) throw new Error('The list of illustrations is not a list')
  return { content, dictionary: await fetchJson('/illustrations/i18n.json') }
}

async function fetchJson(address: string): Promise<unknown> {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`${address} answers ${response.status}`)
  return response.json()
}

function withTranslatedGroupNames(node: IllustrationNode, translate: (name: string) => string): IllustrationNode {
  if (node.type !== 'group') return node
  const { name, items } = node
  return { ...node, name: translate(name), items: items?.map(item => withTranslatedGroupNames(item, translate)) ?? [] }
}

const holdsGroups = ({ items }: IllustrationNode) => items?.[0]?.type === 'group'

const illustrationGroupOf = (group: IllustrationNode, images: readonly IllustrationNode[]): IllustrationGroup => ({
  id: group.id,
  name: group.name,
  illustrationsCount: group.illustrationsCount ?? 0,
  items: images.map(normalizedItem),
})

function normalizedItem(image: IllustrationNode): IllustrationItem {
  const { name, host = 'server', id, original = '', thumbnail = '', hash = '', tags } = image
  const isLocal = host === 'local'
  return {
    name,
    host,
    id,
    original,
    thumbnail,
    thumbnail2x: isLocal ? thumbnail : (image.thumbnail2x ?? ''),
    thumbnail3x: isLocal ? thumbnail : (image.thumbnail3x ?? ''),
    hash,
    tags,
  }
}

/** All pictures of a loaded group, by the groups that it is divided into. Null for an id that no group has. */
export function getSecondaryIllustrationGroups(id: string): readonly IllustrationGroup[] | null {
  const group = loadedContent.find(candidate => candidate.id === id)
  if (!group) return null
  const holders = holdsGroups(group) ? (group.items ?? []) : [group]
  return holders.map(holder => illustrationGroupOf(holder, holder.items ?? []))
}

/**
 * The loaded pictures that match the pattern by their names or tags, the best matches first, followed by those that
 * only belong to a matching group.
 */
export function searchIllustrationGroups(
  pattern: string,
): readonly (IllustrationGroup & { readonly tags: readonly string[] | undefined })[] {
  return loadedContent.flatMap(group => {
    const images = matchingImagesOf(group, pattern.toLowerCase())
    if (images.length === 0) return []
    return [{ ...illustrationGroupOf(group, images), illustrationsCount: images.length, tags: group.tags }]
  })
}

function matchingImagesOf(group: IllustrationNode, pattern: string): readonly IllustrationNode[] {
  const matching: { readonly node: IllustrationNode; readonly score: number }[] = []
  const inherited: IllustrationNode[] = []

  const visit = (node: IllustrationNode, isParentTaken: boolean) => {
    const score = isParentTaken ? null : matchScoreOf(node, pattern)
    if (isParentTaken) inherited.push(node)
    else if (score !== null) matching.push({ node, score })
    for (const item of node.items ?? []) visit(item, isParentTaken || score !== null)
  }
  visit(group, false)

  const byScore = [...matching].sort((a, b) => b.score - a.score).map(({ node }) => node)
  return [...byScore, ...inherited].filter(({ type }) => type === 'image')
}

/** The more of a name or tag the pattern covers, the higher. Null when it is in none of them. */
function matchScoreOf({ name, tags = [] }: IllustrationNode, pattern: string): number | null {
  const lengths = [name, ...tags]
    .filter(text => text !== '' && text.toLowerCase().includes(pattern))
    .map(text => text.length)
  return lengths.length === 0 ? null : pattern.length / Math.min(...lengths)
}

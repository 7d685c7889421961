import type { RootContent } from 'mdast'

/** A block, or an item of a list at the margin of the text or of the item around it, with what stands below it. */
export interface Entry {
  readonly node: RootContent
  /** A head is a line in bold. */
  readonly kind: 'head' | 'text' | 'step' | 'point' | 'other'
  /** Where it begins in its line. */
  readonly column: number
  /** Whether its list goes on counting, after text that stands between two items. */
  readonly goesOn: boolean
  readonly below: Entry[]
}

export const entriesOf = (blocks: readonly RootContent[]) =>
  blocks.flatMap(block => {
    const [nodes, start] = block.type === 'list' ? [block.children, block.start ?? 1] : [[block], 1]
    return nodes.map((node): Entry => {
      return { node, kind: kindOf(block), column: node.position?.start.column ?? 1, goesOn: start > 1, below: [] }
    })
  })

function kindOf(block: RootContent): Entry['kind'] {
  if (block.type === 'list') return block.ordered ? 'step' : 'point'
  if (block.type !== 'paragraph' || block.children.every(({ type }) => type === 'image')) return 'other'
  return block.children.every(({ type }) => type === 'strong') ? 'head' : 'text'
}

export const isText = (kind: Entry['kind']) => kind === 'text' || kind === 'head'

export const isItem = (kind: Entry['kind']) => kind === 'step' || kind === 'point'

export const isDivider = ({ node }: Entry) => node.type === 'heading' || node.type === 'thematicBreak'

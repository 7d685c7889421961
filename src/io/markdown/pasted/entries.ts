import type { RootContent } from 'mdast'

/** A block, or an item of a list at the margin of the text or of the item around it, with what stands below it. */
export interface Entry {
  readonly node: RootContent
  /** A head is a line in bold. Tables and formulas count as code. */
  readonly kind: 'head' | 'text' | 'step' | 'point' | 'code' | 'other'
  /** Where it begins in its line. What explains an item counts as a little further in. */
  column: number
  readonly below: Entry[]
}

export const entriesOf = (blocks: readonly RootContent[]) =>
  blocks.flatMap(block => {
    const nodes = block.type === 'list' ? block.children : [block]
    return nodes.map(
      (node): Entry => ({ node, kind: kindOf(block), column: node.position?.start.column ?? 1, below: [] }),
    )
  })

function kindOf(block: RootContent): Entry['kind'] {
  if (block.type === 'list') return block.ordered ? 'step' : 'point'
  if (block.type === 'paragraph') {
    if (block.children.every(({ type }) => type === 'image')) return 'other'
    return block.children.every(({ type }) => type === 'strong') ? 'head' : 'text'
  }
  return /^(code|table|math)$/.test(block.type) ? 'code' : 'other'
}

export const isText = (kind: Entry['kind']) => kind === 'text' || kind === 'head'

export const isItem = (kind: Entry['kind']) => kind === 'step' || kind === 'point'

export const isDivider = ({ node }: Entry) => node.type === 'heading' || node.type === 'thematicBreak'

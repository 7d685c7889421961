import type { Nodes, Root } from 'mdast'
import { fromMarkdown, type Options } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { mathFromMarkdown } from 'mdast-util-math'
import { gfm } from 'micromark-extension-gfm'
import { editInPlace } from './eventEdits'
import { strictFormulas } from './strictSigns'
import { unspacedMarks } from './unspacedMarks'
import { limitWork, TooMuchWorkError } from './workLimit'

export type Extension = NonNullable<Options['extensions']>[number]

/**
 * CommonMark with tables, task lists, footnotes and formulas. Indented lines are text: outlines are full of them. A text
 * that would take too long is read as plain lines.
 */
export function parseMarkdown(text: string, ...furtherExtensions: readonly Extension[]): Root {
  try {
    return treeOf(text, furtherExtensions)
  } catch (error) {
    if (!(error instanceof TooMuchWorkError)) throw error
    const lines = text.split('\n').filter(line => line.trim() !== '')
    return { type: 'root', children: [{ type: 'paragraph', children: [{ type: 'text', value: lines.join('\n') }] }] }
  }
}

function treeOf(text: string, furtherExtensions: readonly Extension[]): Root {
  editInPlace()
  const tree = fromMarkdown(text, {
    extensions: [
      gfm({ singleTilde: false }),
      { disable: { null: ['codeIndented'] } },
      strictFormulas(text),
      unspacedMarks,
      limitWork(text),
      ...furtherExtensions,
    ],
    // The transforms need lookbehind, which older Safaris lack. Bare addresses are found without them.
    mdastExtensions: [gfmFromMarkdown().map(extension => ({ ...extension, transforms: [] })), mathFromMarkdown()],
  })
  resolveReferences(tree, text)
  return tree
}

/**
 * Links and pictures may name their addresses at another place in the text: `[docs][1]`. They become ordinary ones. What
 * nobody names is text, as "[Ann]: hello" is, unless it is a comment: `[//]: # (hidden)`.
 */
function resolveReferences(tree: Root, text: string): void {
  const nodes = allNodesWithin(tree)
  const addresses = new Map<string, string>()
  for (const node of nodes) {
    if (node.type === 'definition' && !addresses.has(node.identifier)) addresses.set(node.identifier, node.url)
  }
  if (addresses.size === 0) return
  const named = new Set<string>()
  for (const node of nodes) {
    if (node.type !== 'linkReference' && node.type !== 'imageReference') continue
    if (node.referenceType === 'shortcut' && /^\d+$/.test(node.identifier)) {
      Object.assign(node, { type: 'text', value: writtenTextOf(node, text) })
      continue
    }
    named.add(node.identifier)
    const type = node.type === 'linkReference' ? 'link' : 'image'
    Object.assign(node, { type, url: addresses.get(node.identifier) ?? '' })
  }
  for (const node of nodes) {
    if (node.type !== 'definition' || named.has(node.identifier) || ['', '#'].includes(node.url)) continue
    const value = text.slice(node.position?.start.offset, node.position?.end.offset)
    Object.assign(node, { type: 'paragraph', children: [{ type: 'text', value }] })
  }
}

/** The node and all within it, level by level. */
export function allNodesWithin(node: Nodes): readonly Nodes[] {
  const nodes = [node]
  for (const parent of nodes) if ('children' in parent) for (const child of parent.children) nodes.push(child)
  return nodes
}

/** As the source has it, without the indentation of further lines. */
export function writtenTextOf({ position }: Nodes, source: string): string {
  return source.slice(position?.start.offset, position?.end.offset).replace(/\n[ \t]+/g, '\n')
}

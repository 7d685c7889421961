import type { Node } from 'prosemirror-model'
import { isListStyle, type ListStyle, nodeTypes } from './schema'

// A note seen as its writer sees it: line after line. Lists are easier to read and to change in this form than as a tree.

export interface Line {
  readonly node: Node
  /** Those that it is in, the outermost first. Neighbours are in one list when they share the very record. */
  readonly lists: readonly List[]
}

export interface List {
  readonly style: ListStyle
  /** The first number. */
  readonly start: number
}

export interface PlacedLine extends Line {
  /** Where its content begins in the tree. */
  readonly position: number
  /** Where it begins in the document text. */
  readonly offset: number
}

const linesByDocument = new WeakMap<Node, readonly PlacedLine[]>()

/** At least one. */
export function linesOf(doc: Node): readonly PlacedLine[] {
  const known = linesByDocument.get(doc)
  if (known) return known
  const lines: PlacedLine[] = []
  let offset = 0
  const collect = (parent: Node, start: number, lists: readonly List[]) =>
    parent.forEach((node, distance) => {
      const position = start + distance + 1
      const style = node.type.name
      if (node.isTextblock) {
        lines.push({ node, lists, position, offset })
        offset += node.content.size + 1
      } else collect(node, position, isListStyle(style) ? [...lists, { style, start: node.attrs.start ?? 1 }] : lists)
    })
  collect(doc, 0, [])
  linesByDocument.set(doc, lines)
  return lines
}

/** The tree of the lines; an empty note for none. */
export function documentOf(lines: readonly Line[]): Node {
  return nodeTypes.doc.create(null, lines.length > 0 ? blocksOf(lines, 0) : nodeTypes.line.create())
}

function blocksOf(lines: readonly Line[], depth: number): Node[] {
  return groupsOf(lines, (line, first) => line.lists[depth] === first.lists[depth]).flatMap(group => {
    const list = group[0].lists[depth]
    if (!list) return group.map(line => line.node)
    // Deeper lines go under the item before them. Where there is none, they are items themselves.
    const isDeeper = (line: Line) => line.lists.length > depth + 1
    const items = groupsOf(group, (line, first) => isDeeper(line) && !isDeeper(first)).map(([first, ...deeper]) =>
      nodeTypes.item.create(null, [first.node, ...blocksOf(deeper, depth + 1)]),
    )
    return nodeTypes[list.style].create({ start: list.start }, items)
  })
}

function groupsOf(lines: readonly Line[], belongs: (line: Line, first: Line) => boolean): [Line, ...Line[]][] {
  const groups: [Line, ...Line[]][] = []
  for (const line of lines) {
    const group = groups.at(-1)
    if (group && belongs(line, group[0])) group.push(line)
    else groups.push([line])
  }
  return groups
}

export function isEmptyNote(doc: Node): boolean {
  return doc.childCount === 1 && doc.child(0).content.size === 0
}

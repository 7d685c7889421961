import type { JsonValue } from '../repository/elements'
import { splitTopicLabels } from '../vocabulary/labels'

export interface MatrixColumn {
  readonly labels: readonly string[]
}

/** The columns of a matrix, each named by the labels of the topics that it shows. */
export interface MatrixColumns {
  readonly secondaryColumns: readonly MatrixColumn[]
  readonly leadingColumn: MatrixColumn
}

interface ContentNode {
  readonly name: string
  readonly content: JsonValue
}

/**
 * Reads the content of a matrix topic's extension: a list of nodes {name, content}, of which "columns" holds a
 * "column" for each secondary column and a "leading-column". Null for anything else.
 */
export function matrixColumnsFrom(content: JsonValue | undefined): MatrixColumns | null {
  const columns = contentNodesOf(content).find(node => node.name === 'columns')?.content
  if (!Array.isArray(columns)) return null
  const nodes = contentNodesOf(columns)
  return {
    secondaryColumns: nodes
      .filter(node => node.name === 'column' && typeof node.content === 'string')
      .map(node => columnOf(node.content)),
    leadingColumn: columnOf(nodes.find(node => node.name === 'leading-column')?.content),
  }
}

function columnOf(content: JsonValue | undefined): MatrixColumn {
  return { labels: typeof content === 'string' ? splitTopicLabels(content) : [] }
}

function contentNodesOf(content: JsonValue | undefined): ContentNode[] {
  if (!Array.isArray(content)) return []
  return content.flatMap((entry: JsonValue) => {
    if (typeof entry !== 'object' || entry === null || Array.isArray(entry)) return []
    const { name, content: inner } = entry as Record<string, JsonValue | undefined>
    const hasContent = typeof inner === 'string' || typeof inner === 'number' || Array.isArray(inner)
    return typeof name === 'string' && hasContent ? [{ name, content: inner as JsonValue }] : []
  })
}

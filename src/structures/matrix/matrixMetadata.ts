import { requireValue } from '../../basics/existence'
import { LabelSortOrder, sortTopicLabels, splitTopicLabels } from '../../document/vocabulary/labels'

// A matrix shows the children of a topic as its primary heads, by default one row each. The labels of the topics below
// them are the secondary heads: a topic stands where its own row meets the column of its labels.
//
//     ┌────────────────────────────┐
//     │            title           │
//     ├──────────────┬──────┬──────┤
//     │ leading head │ cost │ time │   secondary heads
//     ├──────────────┼──────┼──────┤
//     │ by train     │      │      │
//     ├──────────────┼──────┼──────┤
//     │ by car       │      │      │   content cells
//     └──────────────┴──────┴──────┘
//      primary heads

export interface MatrixTitleCell {
  readonly id: string
}

export interface MatrixLeadingHead {
  readonly id: string
  readonly labels: readonly string[]
}

export interface MatrixPrimaryHead {
  readonly id: string
  readonly topicId: string
}

export interface MatrixSecondaryHead {
  readonly matrixTopicId: string
  readonly id: string
  readonly labels: readonly string[]
}

export interface MatrixContentCell {
  readonly id: string
  readonly primaryHeadId: string
  readonly secondaryHeadId: string
  /** In the order of the head's children. */
  readonly topics: readonly string[]
}

export type MatrixCell =
  MatrixTitleCell | MatrixLeadingHead | MatrixPrimaryHead | MatrixSecondaryHead | MatrixContentCell

export function isMatrixPrimaryHead(cell: MatrixCell): cell is MatrixPrimaryHead {
  return 'topicId' in cell
}

export function isMatrixContentCell(cell: MatrixCell): cell is MatrixContentCell {
  return 'secondaryHeadId' in cell
}

/** Of the leading head and of secondary heads; no other cell has any. */
export function labelsOfMatrixCell(cell: MatrixCell): readonly string[] {
  return isLabeledHead(cell) ? cell.labels : []
}

function isLabeledHead(cell: MatrixCell): cell is MatrixLeadingHead | MatrixSecondaryHead {
  return 'labels' in cell
}

/** What a matrix consists of, before anything has a size. */
export interface MatrixMetadata {
  readonly titleCellId: string
  readonly leadingHeadId: string
  /** Both in the order in which they are shown. */
  readonly primaryHeads: readonly string[]
  readonly secondaryHeads: readonly string[]
  readonly cellById: ReadonlyMap<string, MatrixCell>
  /** Only of cells that hold any. */
  readonly contentTopicsForSecondaryHeadByIdForPrimaryHeadById: ReadonlyMap<
    string,
    ReadonlyMap<string, readonly string[]>
  >
  /** For every head, in the order of the heads that cross it. */
  readonly contentCellsForHeadById: ReadonlyMap<string, readonly string[]>
  readonly ownerCellIdForTopicById: ReadonlyMap<string, string>
}

export interface MatrixSource {
  readonly matrixTopicId: string
  /** The visible children of the matrix topic, each with its own. */
  readonly heads: readonly {
    readonly topicId: string
    readonly contentTopics: readonly { readonly topicId: string; readonly labels: readonly string[] }[]
  }[]
  readonly storedColumns: readonly { readonly labels: readonly string[] }[]
  readonly leadingLabels: readonly string[]
  readonly language?: string | null
}

/** Every stored column becomes a head, and so does every further set of labels that a content topic has. */
export function buildMatrixMetadata(source: MatrixSource): MatrixMetadata {
  const { matrixTopicId, heads, language } = source
  const headByLabelSet = new Map<string, MatrixSecondaryHead>()
  const headForLabels = (labels: readonly string[]): MatrixSecondaryHead => {
    const labelSet = labelSetOf(labels)
    let head = headByLabelSet.get(labelSet)
    if (!head) {
      head = { matrixTopicId, id: identifierOfMatrixSecondaryHead(matrixTopicId, labels), labels }
      headByLabelSet.set(labelSet, head)
    }
    return head
  }
  for (const { labels } of source.storedColumns) headForLabels(labels)
  const storedHeads = [...headByLabelSet.values()]

  const titleCellId = `matrix-title-cell:${matrixTopicId}`
  const leadingHeadId = `matrix-leading-head:${matrixTopicId}`
  const primaryHeads = heads.map(({ topicId }) => identifierOfMatrixPrimaryHead(topicId))
  const ownerCellIdForTopicById = new Map<string, string>()
  const contentTopics = new Map<string, ReadonlyMap<string, readonly string[]>>()
  for (const head of heads) {
    const primaryHeadId = identifierOfMatrixPrimaryHead(head.topicId)
    ownerCellIdForTopicById.set(head.topicId, primaryHeadId)
    const topicsBySecondaryHead = new Map<string, string[]>()
    for (const { topicId, labels } of head.contentTopics) {
      const { id } = headForLabels(sortTopicLabels(labels, { locales: language, sortOrder: LabelSortOrder.Auto }))
      const topics = topicsBySecondaryHead.get(id)
      if (topics) topics.push(topicId)
      else topicsBySecondaryHead.set(id, [topicId])
      ownerCellIdForTopicById.set(topicId, identifierOfMatrixContentCell(primaryHeadId, id))
    }
    if (topicsBySecondaryHead.size > 0) contentTopics.set(primaryHeadId, topicsBySecondaryHead)
  }
  const secondaryHeads = [...headByLabelSet.values()].sort((a, b) => compareMatrixSecondaryHeads(a, b, storedHeads))

  const cellById = new Map<string, MatrixCell>([
    [titleCellId, { id: titleCellId }],
    [leadingHeadId, { id: leadingHeadId, labels: source.leadingLabels }],
  ])
  const contentCellsForHeadById = new Map<string, string[]>()
  for (const head of secondaryHeads) {
    cellById.set(head.id, head)
    contentCellsForHeadById.set(head.id, [])
  }
  for (const { topicId } of heads) {
    const primaryHeadId = identifierOfMatrixPrimaryHead(topicId)
    cellById.set(primaryHeadId, { id: primaryHeadId, topicId })
    const cellsOfHead: string[] = []
    contentCellsForHeadById.set(primaryHeadId, cellsOfHead)
    for (const { id: secondaryHeadId } of secondaryHeads) {
      const id = identifierOfMatrixContentCell(primaryHeadId, secondaryHeadId)
      const topics = contentTopics.get(primaryHeadId)?.get(secondaryHeadId) ?? []
      cellById.set(id, { id, primaryHeadId, secondaryHeadId, topics })
      cellsOfHead.push(id)
      requireValue(contentCellsForHeadById.get(secondaryHeadId)).push(id)
    }
  }
  return {
    titleCellId,
    leadingHeadId,
    primaryHeads,
    secondaryHeads: secondaryHeads.map(({ id }) => id),
    cellById,
    contentTopicsForSecondaryHeadByIdForPrimaryHeadById: contentTopics,
    contentCellsForHeadById,
    ownerCellIdForTopicById,
  }
}

/**
 * The same text for the same labels, whatever their order: they are sorted for the language of the page, and so may be
 * stored in another order than they have now. A label with a comma counts as two, as it does once it is stored.
 */
function labelSetOf(labels: readonly string[]): string {
  return splitTopicLabels(labels.join(',')).sort().join(',')
}

export function identifierOfMatrixPrimaryHead(topicId: string): string {
  return `matrix-primary-head:${topicId}`
}

/** Names the column by its labels in the order in which they are stored. */
export function identifierOfMatrixSecondaryHead(matrixTopicId: string, labels: readonly string[]): string {
  // By code units, so that a half of a pair is escaped too.
  const escapedLabels = labels.join(',').replace(/[^-]/g, unit => `_${unit.charCodeAt(0).toString(16)}`)
  return `matrix-secondary-head:${matrixTopicId}:${escapedLabels}`
}

function identifierOfMatrixContentCell(primaryHeadId: string, secondaryHeadId: string): string {
  return `matrix-content-cell:${primaryHeadId}:${secondaryHeadId}`
}

type LabeledHead = Pick<MatrixSecondaryHead, 'id' | 'labels'>

/**
 * Orders the secondary heads: the stored ones as they are stored, then the others, those with few and short labels
 * first. Topics without labels come last.
 */
export function compareMatrixSecondaryHeads(a: LabeledHead, b: LabeledHead, stored: readonly LabeledHead[]): number {
  const placeOfA = stored.findIndex(({ id }) => id === a.id)
  const placeOfB = stored.findIndex(({ id }) => id === b.id)
  if (placeOfA >= 0 && placeOfB >= 0) return placeOfA - placeOfB
  if (placeOfA >= 0) return -1
  if (placeOfB >= 0) return 1
  if (a.labels.length === 0 || b.labels.length === 0) return b.labels.length - a.labels.length
  if (a.labels.length !== b.labels.length) return a.labels.length - b.labels.length
  for (const [index, label] of a.labels.entries()) {
    const other = requireValue(b.labels[index])
    if (label.length !== other.length) return label.length - other.length
    if (label !== other) return label < other ? -1 : 1
  }
  return 0
}

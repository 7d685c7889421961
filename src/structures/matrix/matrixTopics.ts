import { requireValue } from '../../basics/existence'
import { type Insets, insetsOf } from '../../basics/geometry/insets'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'

type FamilyOfTopic = Pick<TopicFigure, 'extendedAttributes'>

export function isMatrix({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.structureFamily === StructureFamily.Matrix
}

/** Whether the topic is a child of a matrix, and so has a row or column of its own. */
export function isMatrixHead({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.structureFamily === StructureFamily.MatrixHead
}

/** Whether the topic stands in a cell where a row and a column of a matrix meet. */
export function isMatrixContent({ extendedAttributes }: FamilyOfTopic): boolean {
  return extendedAttributes.parentStructureFamily === StructureFamily.MatrixHead
}

export const MatrixCellMerging = {
  /** The topics of a cell share one box. */
  Merged: 'merged',
  /** Every topic has a box of its own. */
  Unmerged: 'unmerged',
} as const

export function isUnmergedMatrix({ extendedStyle }: Pick<TopicFigure, 'extendedStyle'>): boolean {
  return extendedStyle['matrix-cell-merging'] === MatrixCellMerging.Unmerged
}

/** Whether the topic has a box of its own in a content cell. */
export function isBoxedMatrixTopic({
  topicFigure,
  sheetFigure,
  parentTopicFigure,
}: Pick<TopicContext, 'topicFigure' | 'sheetFigure' | 'parentTopicFigure'>): boolean {
  if (!isMatrixContent(topicFigure)) return false
  const matrixTopicId = requireValue(parentTopicFigure()).modelAttributes.parentTopicId
  return isUnmergedMatrix(requireValue(sheetFigure.topicFigureByTopicId.get(requireValue(matrixTopicId))))
}

export interface MatrixPaddings {
  readonly titlePaddings: Insets
  readonly headPaddings: Insets
  readonly contentCellPaddings: Insets
}

export function matrixPaddingsFor(topicClass: TopicClass): MatrixPaddings {
  switch (topicClass) {
    case TopicClass.CentralTopic:
      return PADDINGS_OF_CENTRAL_MATRIX
    case TopicClass.MainTopic:
    case TopicClass.FloatingTopic:
      return PADDINGS_OF_MAIN_MATRIX
    default:
      return PADDINGS_OF_SMALL_MATRIX
  }
}

const PADDINGS_OF_CENTRAL_MATRIX: MatrixPaddings = {
  titlePaddings: insetsOf(35, 20),
  headPaddings: insetsOf(24, 16),
  contentCellPaddings: insetsOf(8),
}
const PADDINGS_OF_MAIN_MATRIX: MatrixPaddings = {
  titlePaddings: insetsOf(24, 16),
  headPaddings: insetsOf(8),
  contentCellPaddings: insetsOf(8),
}
const PADDINGS_OF_SMALL_MATRIX: MatrixPaddings = {
  titlePaddings: insetsOf(16),
  headPaddings: insetsOf(8),
  contentCellPaddings: insetsOf(8),
}

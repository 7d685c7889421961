import { KnownMetaKey } from '../document/archive/metadataKeys'
import { DocumentLayoutEngineVersion } from '../document/content/documentTexts'
import { ownEntryOf } from '../document/repository/access'
import type { TopicElement } from '../document/repository/elements'
import type { Document } from '../document/views/document'
import { ExtensionProviders } from '../document/vocabulary/extensionIds'
import { MatrixStructureClass } from '../toolkit/vocabulary/structureClasses'
import { recordContentOf, textIn } from '../toolkit/vocabulary/topicContent/extensionContents'
import { mergeTopicsExtendedStyle } from './styles/topicExtendedStyle'

/** How the layout engine that a document was made with differs from this one. */
export const LayoutEngineIncompatibility = {
  /** It is newer. */
  UnsupportedFeatures: 'unsupported-features',
  /** It is older. */
  ObsoleteFeatures: 'obsolete-features',
  /** Its version is no number. */
  Undetermined: 'undetermined',
} as const
export type LayoutEngineIncompatibility = (typeof LayoutEngineIncompatibility)[keyof typeof LayoutEngineIncompatibility]

/**
 * Repairs what older layout engines left in the document. The version that it names stays: whoever takes the repaired
 * document over writes the new one.
 */
export function validateDocumentForLayoutEngine(document: Document): {
  readonly document: Document
  readonly incompatibility: LayoutEngineIncompatibility | null
} {
  const version = document.metadataFor(KnownMetaKey.LayoutEngineVersion)
  const incompatibility = incompatibilityOf(version)
  if (incompatibility === null || incompatibility === LayoutEngineIncompatibility.UnsupportedFeatures) {
    return { document, incompatibility }
  }
  const measuredAnew = forgetEquationSizes(document)
  return { document: parseInt(version, 10) === 2 ? keepMatrixCellsApart(measuredAnew) : measuredAnew, incompatibility }
}

function incompatibilityOf(version: string): LayoutEngineIncompatibility | null {
  if (version === '') return null
  const difference = parseInt(version, 10) - parseInt(DocumentLayoutEngineVersion, 10)
  if (Number.isNaN(difference)) return LayoutEngineIncompatibility.Undetermined
  if (difference === 0) return null
  return difference > 0 ? LayoutEngineIncompatibility.UnsupportedFeatures : LayoutEngineIncompatibility.ObsoleteFeatures
}

/** Equations without a stored size are measured when they are shown. */
function forgetEquationSizes(document: Document): Document {
  const ids = topicIdsWhere(document, ({ extensions }) => {
    const equation = recordContentOf(ownEntryOf(extensions, ExtensionProviders.Equation))
    return equation !== null && textIn(equation, 'content') !== null
  })
  const equationTopics = document.queryList(ids.map(id => ({ id }))).asTopics()
  if (!equationTopics) return document
  return equationTopics.asMutable().attrs({ imageWidth: null, imageHeight: null }).commit().ownerDocument
}

/** The second version drew every cell of a matrix on its own; later ones merge equal neighbours by default. */
function keepMatrixCellsApart(document: Document): Document {
  const ids = topicIdsWhere(
    document,
    ({ structureClass }) =>
      structureClass === MatrixStructureClass.RowBased || structureClass === MatrixStructureClass.ColumnBased,
  )
  return document.sheets.reduce((repaired, { id }) => {
    const sheet = repaired.query({ id })?.asSheet()
    return sheet ? mergeTopicsExtendedStyle(ids, { 'matrix-cell-merging': 'unmerged' }, sheet).ownerDocument : repaired
  }, document)
}

function topicIdsWhere(document: Document, matches: (topic: TopicElement) => boolean): string[] {
  const ids: string[] = []
  for (const [id, { record }] of document.internalRepository.elements.entries()) {
    if (record.type === 'topic' && matches(record)) ids.push(id)
  }
  return ids
}

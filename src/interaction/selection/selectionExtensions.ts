import { compactMap } from '../../basics/existence'
import type { EditContext, PointerTarget, Selection } from '../../editing/context/editContext'
import { type ExecutorFactory, firstExecutableMutationFactoryFrom } from '../../editing/context/executor'
import {
  boundaryIdOfPointerTarget,
  imageTopicIdOfPointerTarget,
  relationshipIdOfPointerTarget,
} from '../../editing/context/pointerTargets'
import {
  makeSingleTopicSubSelectionFactory,
  makeToggleTopicSubSelectionFactory,
} from '../../editing/context/selections'

/** How one kind of object is selected. Each operation answers null unless such an object is under the pointer. */
export interface SelectionRequestHandlingExtension {
  /** A plain press. */
  readonly selectOnReach?: ExecutorFactory
  /** A plain press that was released without a drag. */
  readonly selectOnTap?: ExecutorFactory
  /** Adds the object to the selection, or takes it out. */
  readonly handleMultiSelection?: ExecutorFactory
  /** Adds all that lies between the selection and the object. */
  readonly handleSequentialSelection?: ExecutorFactory
}

/** Of each operation, the first that applies counts. */
export function mergeSelectionRequestHandlingExtensions(
  extensions: readonly SelectionRequestHandlingExtension[],
): SelectionRequestHandlingExtension {
  if (extensions.length < 2) return extensions[0] ?? {}
  const merged = (name: keyof SelectionRequestHandlingExtension) =>
    firstExecutableMutationFactoryFrom(compactMap(extensions, extension => extension[name]))
  return {
    selectOnReach: merged('selectOnReach'),
    selectOnTap: merged('selectOnTap'),
    handleMultiSelection: merged('handleMultiSelection'),
    handleSequentialSelection: merged('handleSequentialSelection'),
  }
}

/** The object under the pointer, among the others of its kind. */
export interface PointedObject {
  readonly id: string
  /** Null while things of another kind are selected. */
  readonly selectedIds: readonly string[] | null
  selectionOf(ids: readonly string[]): Selection
}

/**
 * A press selects the object alone unless it is selected already, so that a whole selection can be dragged by any of its
 * members. Only the tap that follows narrows the selection to it.
 */
export function makeSelectionExtension(
  pointedObjectOf: (context: EditContext) => PointedObject | null,
): Required<Omit<SelectionRequestHandlingExtension, 'handleSequentialSelection'>> {
  const selectAlone =
    (ifSelected: boolean): ExecutorFactory =>
    context => {
      const object = pointedObjectOf(context)
      if (!object) return null
      const isSelected = object.selectedIds?.includes(object.id) ?? false
      return () => (isSelected === ifSelected ? { ...context, selection: object.selectionOf([object.id]) } : context)
    }
  return {
    selectOnReach: selectAlone(false),
    selectOnTap: selectAlone(true),
    handleMultiSelection(context) {
      const object = pointedObjectOf(context)
      if (!object?.selectedIds) return null
      const ids = toggleMembers(object.selectedIds, [object.id])
      return () => ({ ...context, selection: ids.length > 0 ? object.selectionOf(ids) : null })
    },
  }
}

/** The ids with each of the others taken out if it is among them, and appended if not. */
export function toggleMembers(ids: readonly string[], others: Iterable<string>): readonly string[] {
  const members = new Set(ids)
  for (const id of others) if (!members.delete(id)) members.add(id)
  return [...members]
}

/** For the kinds of selection that are lists of topics. */
export function pointedPartOfTopic(
  kind: 'topics' | 'images' | 'grid-cells',
  idOf: (target: PointerTarget | null) => string | null,
): (context: EditContext) => PointedObject | null {
  return ({ pointerTarget, selection }) =>
    pointed(idOf(pointerTarget), selection, selection?.kind === kind && selection.topics, topics => ({ kind, topics }))
}

/** `idsOfKind` is false unless the selection is of the object's kind. */
function pointed(
  id: string | null,
  selection: Selection | null,
  idsOfKind: readonly string[] | false,
  selectionOf: PointedObject['selectionOf'],
): PointedObject | null {
  return id === null ? null : { id, selectedIds: selection ? idsOfKind || null : [], selectionOf }
}

export function makeSelectionRequestHandlingExtensionForBoundaries(): SelectionRequestHandlingExtension {
  return makeSelectionExtension(({ pointerTarget, selection }) =>
    pointed(
      boundaryIdOfPointerTarget(pointerTarget),
      selection,
      selection?.kind === 'boundaries' && selection.boundaries,
      boundaries => ({ kind: 'boundaries', boundaries }),
    ),
  )
}

export function makeSelectionRequestHandlingExtensionForRelationships(): SelectionRequestHandlingExtension {
  return makeSelectionExtension(({ pointerTarget, selection }) =>
    pointed(
      relationshipIdOfPointerTarget(pointerTarget),
      selection,
      selection?.kind === 'relationships' && selection.relationships,
      relationships => ({ kind: 'relationships', relationships }),
    ),
  )
}

export function makeSelectionRequestHandlingExtensionForImages(): SelectionRequestHandlingExtension {
  return makeSelectionExtension(pointedPartOfTopic('images', imageTopicIdOfPointerTarget))
}

/** A tap on one of several selected cells keeps them all. */
export function makeSelectionRequestHandlingExtensionForGridCell(): SelectionRequestHandlingExtension {
  const extension = makeSelectionExtension(
    pointedPartOfTopic('grid-cells', target => (target?.kind === 'grid-cell' ? target.topicId : null)),
  )
  return { ...extension, selectOnTap: extension.selectOnReach }
}

/** Heads of another matrix start a selection anew. */
export function makeSelectionRequestHandlingExtensionForMatrixHeads(): SelectionRequestHandlingExtension {
  return makeSelectionExtension(({ pointerTarget, selection }) => {
    if (pointerTarget?.kind !== 'matrix-head') return null
    const { matrixTopicId, secondaryHeadId } = pointerTarget
    return pointed(
      secondaryHeadId,
      selection,
      selection?.kind === 'matrix-heads' && (selection.matrixTopicId === matrixTopicId ? selection.secondaryHeads : []),
      secondaryHeads => ({ kind: 'matrix-heads', matrixTopicId, secondaryHeads }),
    )
  })
}

/** The buttons show only for the present selection, which a press on them must therefore leave alone. */
export function makeSelectionRequestHandlingExtensionForMatrixPlusButtons(): SelectionRequestHandlingExtension {
  return { selectOnReach: context => (context.pointerTarget?.kind === 'matrix-plus-button' ? () => context : null) }
}

export function makeSelectionRequestHandlingExtensionForLinkPreviews(): SelectionRequestHandlingExtension {
  const selectCard = makeSingleTopicSubSelectionFactory('link-previews', linkPreviewTopicIdOfPointerTarget)
  return {
    selectOnReach: selectCard,
    selectOnTap: selectCard,
    handleMultiSelection: makeToggleTopicSubSelectionFactory('link-previews', linkPreviewTopicIdOfPointerTarget),
  }
}

export function linkPreviewTopicIdOfPointerTarget(target: PointerTarget | null): string | null {
  return target?.kind === 'link-preview' ? target.topicId : null
}

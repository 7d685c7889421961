import type { SheetView } from '../document/views/sheetView'
import { compactMap } from '../toolkit/basics/existence'
import type { PointerTarget, Selection } from './editContext'

type MaybeSelection = Selection | null | undefined

/** The topics of a selection of topics or of their images and cards. Grid cells don't count. */
export function selectedTopicsFrom(selection: MaybeSelection): readonly string[] {
  return selection && 'topics' in selection && selection.kind !== 'grid-cells' ? selection.topics : []
}

export function isTopicsOrGridCellsSelection(selection: MaybeSelection): boolean {
  return selection?.kind === 'topics' || selection?.kind === 'grid-cells'
}

/** The topics that a selection touches; one that it touches twice comes twice. */
export function topicIdsRelatedToSelection(selection: MaybeSelection, sheet: SheetView): readonly string[] {
  switch (selection?.kind) {
    case 'boundaries':
      return compactMap(selection.boundaries, id => sheet.query({ id })?.asBoundary()?.parentTopic.id)
    case 'relationships': {
      const relationships = compactMap(selection.relationships, id => sheet.query({ id })?.asRelationship())
      const ends = relationships.flatMap(({ source, target }) => [source, target])
      return [
        ...compactMap(ends, end => end.asTopic()?.id),
        ...compactMap(ends, end => end.asBoundary()?.parentTopic.id),
      ]
    }
    case 'matrix-heads':
      return [selection.matrixTopicId]
    default:
      return selectedTopicsFrom(selection)
  }
}

// Cards of topics: a topic's embed or link preview is selected in place of the topic itself.

type CardSelectionKind = 'embeds' | 'link-previews'

export function makeTopicSubSelection(kind: CardSelectionKind, topics: readonly string[]): Selection {
  return { kind, topics }
}

/** The selection when it is one of cards of that very kind. */
export function topicSubSelectionOfKind(selection: MaybeSelection, kind: CardSelectionKind): Selection | null {
  return selection?.kind === kind ? selection : null
}

/** Whether cards of that kind are selected, or the topic itself is. */
export function isSelectionKindOf(selection: MaybeSelection, kind: CardSelectionKind, topicId: string): boolean {
  return selection?.kind === kind || (selection?.kind === 'topics' && selection.topics.includes(topicId))
}

/** Selects the topics themselves once the cards of any of the given ones are gone. */
export function withEmbedSelectionDowngraded<Given extends MaybeSelection>(
  selection: Given,
  topicIds: readonly string[],
): Given | Selection {
  if (selection?.kind !== 'embeds' && selection?.kind !== 'link-previews') return selection
  return selection.topics.some(id => topicIds.includes(id)) ? { ...selection, kind: 'topics' } : selection
}

/** The topics whose cards of that kind are outlined: the selected ones and the one under the pointer. */
export function makePreselectedTopicsCollector(
  kind: CardSelectionKind,
  idOfPointerTarget: (target: PointerTarget | null) => string | null,
): (
  selection: Selection | null,
  target: PointerTarget | null,
) => readonly { readonly topicId: string; readonly isPreselected: boolean }[] {
  return (selection, target) => {
    const selected = selection?.kind === kind ? selection.topics : []
    const pointed = idOfPointerTarget(target)
    const outlined = selected.map(topicId => ({ topicId, isPreselected: false }))
    return pointed === null || selected.includes(pointed)
      ? outlined
      : [...outlined, { topicId: pointed, isPreselected: true }]
  }
}

import { compactMap } from '../../basics/existence'
import type { SheetView } from '../../document/views/sheetView'
import type { PointerTarget, Selection } from './editContext'
import type { ExecutorFactory, ExecutorOptions } from './executor'
import { hasTopicsLocked } from './lockedObjects'

type MaybeSelection = Selection | null | undefined
type TopicsSelection = Extract<Selection, { readonly topics: readonly string[] }>

/** The ids of a selection of topics themselves; null for another kind and for an empty one. */
export function plainTopicsOf(selection: MaybeSelection): readonly string[] | null {
  return selection?.kind === 'topics' && selection.topics.length > 0 ? selection.topics : null
}

/** The same, and null too when a collaborator holds any of them. */
export function unlockedTopicsOf(
  selection: MaybeSelection,
  { lockedObjects }: ExecutorOptions,
): readonly string[] | null {
  const topics = plainTopicsOf(selection)
  return topics && !hasTopicsLocked(topics, lockedObjects) ? topics : null
}

/** The ids of selected topics or grid cells; none for another kind. */
export function topicsOrGridCellsOf(selection: MaybeSelection): readonly string[] {
  return selection?.kind === 'topics' || selection?.kind === 'grid-cells' ? selection.topics : []
}

// The ids of selected things of one kind; none for a selection of another.

export function selectedBoundariesOf(selection: MaybeSelection): readonly string[] {
  return selection?.kind === 'boundaries' ? selection.boundaries : []
}

export function selectedRelationshipsOf(selection: MaybeSelection): readonly string[] {
  return selection?.kind === 'relationships' ? selection.relationships : []
}

/** By the topics that they belong to. */
export function selectedImagesOf(selection: MaybeSelection): readonly string[] {
  return selection?.kind === 'images' ? selection.topics : []
}

/** No selection for no topics. */
export function selectionOfTopics(topics: readonly string[]): Selection | null {
  return topics.length > 0 ? { kind: 'topics', topics } : null
}

/** Selects the topics and asks that the last of them be brought into view. */
export function revealingSelectionOf(topics: readonly string[]): Selection {
  return { kind: 'topics', topics, revealRequestId: makeRevealRequestId() }
}

function makeRevealRequestId(): string {
  return `${Date.now()}-${Math.round(Math.random() * 100000)}`
}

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
export function topicSubSelectionOfKind(selection: MaybeSelection, kind: CardSelectionKind): TopicsSelection | null {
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

type IdOfPointerTarget = (target: PointerTarget | null) => string | null

/** Selects the card under the pointer alone, once its topic or any such card is selected. */
export function makeSingleTopicSubSelectionFactory(kind: CardSelectionKind, idOf: IdOfPointerTarget): ExecutorFactory {
  return context => {
    const id = idOf(context.pointerTarget)
    if (id === null || !isSelectionKindOf(context.selection, kind, id)) return null
    return () =>
      topicSubSelectionOfKind(context.selection, kind)?.topics.includes(id)
        ? context
        : { ...context, selection: makeTopicSubSelection(kind, [id]) }
  }
}

/** Adds the card under the pointer to the selected ones, or takes it out. */
export function makeToggleTopicSubSelectionFactory(kind: CardSelectionKind, idOf: IdOfPointerTarget): ExecutorFactory {
  return context => {
    const id = idOf(context.pointerTarget)
    const selected = topicSubSelectionOfKind(context.selection, kind)?.topics
    if (id === null || !selected) return null
    return () => {
      const topics = selected.includes(id) ? selected.filter(each => each !== id) : [...selected, id]
      return { ...context, selection: topics.length > 0 ? makeTopicSubSelection(kind, topics) : null }
    }
  }
}

/** The topics whose cards of that kind are outlined: the selected ones and the one under the pointer. */
export function makePreselectedTopicsCollector(
  kind: CardSelectionKind,
  idOfPointerTarget: IdOfPointerTarget,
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

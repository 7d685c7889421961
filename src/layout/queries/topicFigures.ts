import { TopicType } from '../../document/vocabulary/topicType'
import type { FigureLookup, SheetFigureView } from '../figures/sheetFigure'
import type { TopicFigure } from '../figures/topicFigure'

/** What walks over a sheet's topics read of them. */
type WalkedFigure = Pick<TopicFigure, 'topicId' | 'modelAttributes' | 'viewAttributes' | 'extendedAttributes'>

export interface WalkedSheet<Figure extends WalkedFigure = TopicFigure> {
  readonly modelAttributes: Pick<
    SheetFigureView['modelAttributes'],
    'centralTopicId' | 'floatingTopics' | 'rootTopicZIndex'
  >
  readonly topicFigureByTopicId: FigureLookup<Figure>
}

export interface RootOptions {
  /** Walks these topics and what is below them, in place of the whole sheet. */
  readonly scopeTopics?: readonly string[]
  /** Takes the roots from the bottom to the top of the drawing. */
  readonly sortByZIndex?: boolean
}

export interface TopicWalkOptions<Figure> extends RootOptions {
  /** Answers the exact reverse of the forward order. */
  readonly backward?: boolean
  /** Leaves out what is below a figure, though not the figure itself. */
  readonly prune?: (figure: Figure) => boolean
  /** Walks the visible subtopics, topics that the document doesn't hold yet among them. */
  readonly all?: boolean
  readonly includesPlaceholderTopics?: boolean
}

export function topicRootIdsOf(
  { modelAttributes }: Pick<WalkedSheet<WalkedFigure>, 'modelAttributes'>,
  { scopeTopics, sortByZIndex = false }: RootOptions = {},
): readonly string[] {
  if (scopeTopics) return scopeTopics
  const { centralTopicId, floatingTopics, rootTopicZIndex } = modelAttributes
  if (centralTopicId === null) return sortByZIndex ? [] : floatingTopics
  if (!sortByZIndex) return [centralTopicId, ...floatingTopics]
  return [...floatingTopics.slice(0, rootTopicZIndex), centralTopicId, ...floatingTopics.slice(rootTopicZIndex)]
}

/** The topic figures of a sheet, depth first. */
export function* topicFiguresIn<Figure extends WalkedFigure>(
  sheetFigure: WalkedSheet<Figure>,
  options: TopicWalkOptions<Figure> = {},
): Generator<Figure, void, undefined> {
  const { backward = false, prune, all = false, includesPlaceholderTopics = false } = options
  const figures = sheetFigure.topicFigureByTopicId
  const figuresOf = (ids: readonly string[]): readonly Figure[] => {
    const present: Figure[] = []
    for (const id of ids) {
      const figure = figures.get(id)
      if (figure !== undefined) present.push(figure)
    }
    return backward ? present.reverse() : present
  }
  const childrenOf = (figure: Figure): readonly Figure[] => {
    if (prune?.(figure)) return []
    return figuresOf(all ? figure.viewAttributes.allVisibleSubtopics : figure.modelAttributes.allSubtopics)
  }
  for (const root of figuresOf(topicRootIdsOf(sheetFigure, options))) {
    for (const figure of walkTreeDepthFirst(root, childrenOf, backward)) {
      if (all || includesPlaceholderTopics || !figure.extendedAttributes.isPlaceholderTopic) yield figure
    }
  }
}

/** The same over the visible subtopics, placeholder topics included. */
export function allTopicFiguresIn<Figure extends WalkedFigure>(
  sheetFigure: WalkedSheet<Figure>,
  options: Omit<TopicWalkOptions<Figure>, 'all'> = {},
): Generator<Figure, void, undefined> {
  return topicFiguresIn(sheetFigure, { ...options, all: true })
}

/** Every node once, each before its children, or after them with `postOrder`. Deep trees don't exhaust the stack. */
export function* walkTreeDepthFirst<Node>(
  root: Node,
  childrenOf: (node: Node) => Iterable<Node>,
  postOrder = false,
): Generator<Node, void, undefined> {
  if (!postOrder) yield root
  const path = [{ node: root, children: childrenOf(root)[Symbol.iterator]() }]
  for (let current = path.at(-1); current !== undefined; current = path.at(-1)) {
    const next = current.children.next()
    if (next.done) {
      path.pop()
      if (postOrder) yield current.node
    } else {
      if (!postOrder) yield next.value
      path.push({ node: next.value, children: childrenOf(next.value)[Symbol.iterator]() })
    }
  }
}

type ChildFigure = Pick<TopicFigure, 'modelAttributes'>

export function parentTopicFigureOf<Figure extends ChildFigure>(
  topicId: string,
  figures: FigureLookup<Figure>,
): Figure | null {
  const parentTopicId = figures.get(topicId)?.modelAttributes.parentTopicId ?? null
  return parentTopicId === null ? null : (figures.get(parentTopicId) ?? null)
}

/** The parent, its parent and so on, up to the central topic. */
export function* ancestorTopicFiguresOf<Figure extends ChildFigure>(
  topicId: string,
  figures: FigureLookup<Figure>,
): Generator<Figure, void, undefined> {
  let parentTopicId = figures.get(topicId)?.modelAttributes.parentTopicId ?? null
  while (parentTopicId !== null) {
    const figure = figures.get(parentTopicId)
    if (figure === undefined) return
    yield figure
    parentTopicId = figure.modelAttributes.parentTopicId
  }
}

/** The topic itself and its ancestors up to the root of its own tree, which is a floating or the central topic. */
export function* topicFigureAndAncestorsWithinTree<Figure extends ChildFigure>(
  topicId: string,
  figures: FigureLookup<Figure>,
): Generator<Figure, void, undefined> {
  for (let id: string | null = topicId; id !== null; ) {
    const figure: Figure | undefined = figures.get(id)
    if (figure === undefined) return
    yield figure
    const { topicType, parentTopicId }: TopicFigure['modelAttributes'] = figure.modelAttributes
    if (topicType === TopicType.Detached || topicType === TopicType.Root) return
    id = parentTopicId
  }
}

/** Leaves out every topic that has an ancestor among the others. */
export function topmostTopicIds(
  topicIds: readonly string[],
  figures: FigureLookup<ChildFigure & Pick<TopicFigure, 'topicId'>>,
): readonly string[] {
  const given = new Set(topicIds)
  return topicIds.filter(topicId => {
    for (const ancestor of ancestorTopicFiguresOf(topicId, figures)) {
      if (given.has(ancestor.topicId)) return false
    }
    return true
  })
}

/*
 * Builds a random map from a seed and offers a function that makes one random edit of a repository
 * per call. The map and the edits draw from the same random sequence and the same id counter,
 * which live as long as the returned pair. A run is therefore repeated only by the same seed, the
 * same options and the same edits in the same order. An edit that finds nothing to work on returns
 * the repository it was given.
 */
import { seededRandom } from '../../../samples/generated'
import type { ElementEntry, ElementRecord, Repository } from '../../document/repository/elements'
import { applyTopicMove, planTopicMove } from '../../document/repository/moves/topicMove'
import type { TopicPatch } from '../../document/repository/patches'
import {
  commitBoundaryPatch,
  commitSheetPatch,
  commitTopicPatch,
  commitZonePatch,
} from '../../document/repository/patchTransactions'
import { removeTopicFromParent } from '../../document/repository/removal'
import { createRepositoryFromPatch, runDocumentTransaction } from '../../document/repository/transaction'

export interface RandomSheets {
  readonly first: Repository
  /**
   * Meant for `first` and what came of it, since some edits name the sheet and the root topic by
   * the ids they got there.
   */
  readonly editAtRandom: (repository: Repository) => Repository
}

export interface RandomSheetOptions {
  /**
   * The levels below each child of the root. With 3, attached topics go down to at most four
   * levels under the root.
   */
  readonly depth?: number
  /** Whether there are boundaries, summaries, callouts, zones and relationships beside the topics. */
  readonly hasEveryElement?: boolean
}

/** A map and edits of it, the same ones for the same seed. */
export function makeRandomSheets(
  seed: number,
  { depth = 3, hasEveryElement = true }: RandomSheetOptions = {},
): RandomSheets {
  const random = seededRandom(seed)
  const indexBelow = (count: number) => Math.floor(random() * count)
  // Without the extra elements no number is drawn, so the same seed gives other topics than it
  // does with them. With them, chance(1) still uses up a number.
  const chance = (probability: number) => hasEveryElement && random() < probability
  const titles = ['a', 'river', 'paper bridge', 'a rather long title of some words', '']
  const oneOf = <Item>(items: readonly Item[]): Item | undefined => items[indexBelow(items.length)]
  let countOfIds = 0
  // One counter serves all kinds, so a number is not used twice, even for topics added by later
  // edits.
  const newId = (kind: string) => `${kind}-${++countOfIds}`

  const makeTopic = (levels: number): TopicPatch => {
    // Makes up to three children, each with one level less, and none at level 0, which ends the
    // recursion. Children take their ids before their parent does.
    const children = Array.from({ length: levels === 0 ? 0 : indexBelow(4) }, () => makeTopic(levels - 1))
    // One draw decides on the boundary and the summary together. A topic without children gets
    // neither, because a range needs at least one child.
    const hasRange = children.length > 0 && chance(0.4)
    // Runs from a random child to the last one: of three children, a start of 1 covers the indexes
    // 1 and 2. Each call draws again, so the boundary and the summary can cover different
    // children.
    const range = () => ({ rangeStart: indexBelow(children.length), rangeEnd: children.length - 1 })
    return {
      id: newId('topic'),
      title: oneOf(titles),
      children,
      boundaries: hasRange ? [{ id: newId('boundary'), title: oneOf(titles), ...range() }] : [],
      summaries: hasRange ? [{ id: newId('summary'), ...range(), topic: makeTopic(0) }] : [],
      callout: chance(0.1) ? makeTopic(0) : undefined,
    }
  }

  const floatingTopics = Array.from({ length: 3 }, () => ({
    ...makeTopic(1),
    position: { x: indexBelow(300), y: indexBelow(300) },
  }))
  // The random children of this topic are replaced, so the root has exactly two, where makeTopic
  // could have given it none.
  const rootTopic: TopicPatch = {
    ...makeTopic(depth),
    children: [makeTopic(depth), makeTopic(depth)],
    detachedChildren: floatingTopics,
  }
  // The zone holds the first two floating topics and the third stays outside. Each of the three
  // has a relationship to the root.
  const first = createRepositoryFromPatch({
    sheets: [
      {
        id: 'sheet',
        rootTopic,
        zones: chance(1)
          ? [{ id: newId('zone'), autoFitContent: true, items: floatingTopics.slice(0, 2).map(({ id }) => ({ id })) }]
          : [],
        relationships: chance(1)
          ? floatingTopics.map(({ id }) => ({
              id: newId('relationship'),
              source: { id },
              target: { id: rootTopic.id },
            }))
          : [],
      },
    ],
  })

  const editAtRandom = (repository: Repository): Repository => {
    const entries = Array.from(repository.elements.entries(), ([, entry]) => entry)
    // Looks among the elements of the repository passed in, not of the first one, and gives
    // undefined when none of the type is left.
    const pick = (type: ElementRecord['type']): ElementEntry | undefined =>
      oneOf(entries.filter(({ record }) => record.type === type))
    const topicId = pick('topic')?.record.id ?? ''
    const parentTopicId = repository.elements.get(topicId)?.parentTopicId
    // Takes no account of how many children the topic has: a range of 2 to 3 can go to a topic
    // with a single child.
    const range = () => {
      const rangeStart = indexBelow(3)
      return { rangeStart, rangeEnd: rangeStart + indexBelow(2) }
    }
    // The edits are functions so that only the chosen one runs. Building them all at once would
    // commit each of them and use up random numbers and ids.
    const edits: (() => Repository)[] = [
      () => commitTopicPatch(repository, { id: topicId, title: oneOf(titles) }),
      () => commitTopicPatch(repository, { id: topicId, title: 'typed' }),
      () =>
        commitTopicPatch(repository, { id: topicId, fontSize: oneOf(['10pt', '20pt']), classes: ['importantTopic'] }),
      () => commitTopicPatch(repository, { id: topicId, branchState: oneOf(['folded', null]) }),
      () => commitTopicPatch(repository, { id: topicId, position: { x: indexBelow(300), y: -indexBelow(300) } }),
      () =>
        commitTopicPatch(repository, {
          id: topicId,
          additionalChildren: [{ topics: [makeTopic(1)], options: { at: indexBelow(2) } }],
        }),
      () =>
        commitTopicPatch(repository, { id: rootTopic.id, additionalDetachedChildren: [{ topics: [makeTopic(1)] }] }),
      () =>
        parentTopicId
          ? runDocumentTransaction(repository, (draft, context) => {
              context.registerRelatedSheet('sheet')
              removeTopicFromParent(draft, topicId, parentTopicId)
            })
          : repository,
      () => {
        // The new parent is picked independently, so it can be the moved topic itself or one
        // beneath it. Without a plan the repository stays as it is.
        const parent = { id: pick('topic')?.record.id ?? '' }
        const plan = planTopicMove(repository, [topicId], { parent, as: 'attached', at: indexBelow(3) })
        return plan
          ? runDocumentTransaction(repository, (draft, context) => {
              context.registerRelatedSheet('sheet')
              applyTopicMove(draft, plan)
            })
          : repository
      },
      () =>
        commitSheetPatch(repository, {
          id: 'sheet',
          topicOverlapping: oneOf(['overlap', null]),
          themeStyles: { subTopic: { fontSize: oneOf(['9', '15']) } },
        }),
    ]
    // Raises the choice from 10 edits to 15. The relationship added by the last one leads to a
    // zone if there is one, otherwise to a boundary, otherwise to a topic.
    if (hasEveryElement) {
      edits.push(
        () =>
          commitTopicPatch(repository, { id: topicId, additionalBoundaries: [{ id: newId('boundary'), ...range() }] }),
        () =>
          commitTopicPatch(repository, {
            id: topicId,
            additionalSummaries: [{ id: newId('summary'), ...range(), topic: makeTopic(0) }],
          }),
        () => {
          const boundary = pick('boundary')
          return boundary
            ? commitBoundaryPatch(repository, { id: boundary.record.id, title: oneOf(titles) })
            : repository
        },
        () => {
          const zone = pick('zone')
          return zone ? commitZonePatch(repository, { id: zone.record.id, folded: oneOf([true, false]) }) : repository
        },
        () =>
          commitSheetPatch(repository, {
            id: 'sheet',
            legendVisibility: oneOf(['visible', 'hidden']),
            additionalRelationships: [
              {
                relationships: [
                  {
                    id: newId('relationship'),
                    source: { id: topicId },
                    target: { id: (pick('zone') ?? pick('boundary') ?? pick('topic'))?.record.id ?? topicId },
                  },
                ],
              },
            ],
          }),
      )
    }
    return oneOf(edits)?.() ?? repository
  }

  return { first, editAtRandom }
}

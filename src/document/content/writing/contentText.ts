import { jsonTextOf } from '../../../basics/jsonText'
import { newElementId } from '../../../basics/randomId'
import type { JsonValue, Repository } from '../../repository/elements'
import { parentTopicIdOf } from '../../repository/indexes'
import type { Document } from '../../views/document'
import { allTopicsWithin } from '../../views/queries/traversal'
import type { TopicView } from '../../views/topicView'
import { serializeSheetContent } from './sheetWriter'
import { type StandIn, serializeTopicContent } from './topicWriter'

/** The JSON text of a document's content, or of one branch. */
export interface ContentText {
  /** Joined, they are the text. Those of an unchanged branch are the same as the last time. */
  readonly pieces: readonly string[]
  readonly topicCount: number
}

interface BranchText extends ContentText {
  readonly markerIds: ReadonlySet<string>
}

/** A branch that begins so far below the central topic is one piece. Smaller pieces would slow the first writing. */
const WHOLE_BRANCH_LEVEL = 3

/** Writes one version of a document after another, and of each only the branches that differ from the last one. */
export function makeContentTextWriter(): (document: Document) => ContentText {
  const branchTexts = new Map<string, BranchText>()
  /** Stands in the JSON of a parent where the text of a branch belongs. No title is like it. */
  const gap = newElementId()
  let written: Repository | null = null

  function forgetChanged(repository: Repository, former: Repository): void {
    const outdated = new Set(repository.elements.keysChangedSince(former.elements))
    // A task is written with what the sheet's calendar and other topics make of it.
    for (const [id] of repository.taskTopics.entries()) outdated.add(id)
    for (const id of outdated) {
      branchTexts.delete(id)
      const parentId = parentTopicIdOf(repository, id)
      if (parentId !== null) outdated.add(parentId)
    }
  }

  function textOfBranch(topic: TopicView, level: number): BranchText {
    const text = branchTexts.get(topic.id) ?? writeBranch(topic, level)
    branchTexts.set(topic.id, text)
    return text
  }

  function writeBranch(topic: TopicView, level: number): BranchText {
    const markerIds = new Set<string>()
    const registerMarkers = (ids: Iterable<string>) => {
      for (const id of ids) markerIds.add(id)
    }
    if (level === WHOLE_BRANCH_LEVEL) {
      const pieces = [jsonTextOf(serializeTopicContent(topic, { registerMarkers }))]
      return { pieces, topicCount: [...allTopicsWithin([topic])].length, markerIds }
    }
    const below: BranchText[] = []
    const json = serializeTopicContent(topic, { registerMarkers, standIn: leaveGap(below, level + 1) })
    const { pieces, topicCount } = fillGaps(json, below)
    return { pieces, topicCount: topicCount + (topic.callout ? 2 : 1), markerIds }
  }

  const leaveGap =
    (branches: BranchText[], level: number): StandIn =>
    (topic, { registerMarkers }) => {
      const branch = textOfBranch(topic, level)
      branches.push(branch)
      registerMarkers?.([...branch.markerIds])
      return gap
    }

  function fillGaps(json: JsonValue, branches: readonly BranchText[]): ContentText {
    const around = jsonTextOf(json).split(JSON.stringify(gap))
    return {
      pieces: around.flatMap((piece, index) => [piece, ...(branches[index]?.pieces ?? [])]),
      topicCount: branches.reduce((sum, branch) => sum + branch.topicCount, 0),
    }
  }

  return document => {
    if (written) forgetChanged(document.internalRepository, written)
    written = document.internalRepository
    const roots: BranchText[] = []
    const standIn = leaveGap(roots, 0)
    return fillGaps(
      document.sheets.map(sheet => serializeSheetContent(sheet, { standIn })),
      roots,
    )
  }
}

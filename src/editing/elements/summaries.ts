/*
 * Adds summaries over the selected runs of siblings. The factory takes the runs from
 * siblingRangesOfTopics, leaves out those already summed up, and refuses the command if none
 * remain or a parent may not have summaries. The returned executor then adds one titled topic per
 * run and hands the new ids to withInsertedTopics.
 */
import type { SheetView } from '../../document/views/sheetView'
import { TopicType } from '../../document/vocabulary/topicType'
import { identityStringTranslator } from '../../toolkit/async/translator'
import type { ExecutorFactory } from '../context/executor'
import { unlockedTopicsOf } from '../context/selections'
import { topicOf } from '../context/sheetChanges'
import { interrupted } from '../titles/inPlaceEditing'
import { type Insertion, insertForEach, withInsertedTopics } from '../topics/insertion'
import { type SiblingRange, siblingRangesOfTopics } from './siblingRanges'

/** Sums up each run of selected siblings that has no summary of its own yet, and selects the new topics. */
export const makeExecutorForInsertingSummaries: ExecutorFactory = (context, options) => {
  const { sheetFigure, $T = identityStringTranslator } = options
  const selected = unlockedTopicsOf(context.selection, options)
  // A single floating or summary topic in the selection refuses the whole command.
  if (!selected || selected.some(id => standsAlone(id, context.sheet))) return null
  const ranges = siblingRangesOfTopics(selected, context.sheet).filter(range => !isSummedUp(range, context.sheet))
  const canHaveOne = ({ parentTopicId }: SiblingRange) =>
    sheetFigure?.topicFigureByTopicId.get(parentTopicId)?.viewAttributes.canHaveSummaries
  if (ranges.length === 0 || !ranges.every(canHaveOne)) return null
  return () => {
    const before = interrupted(context, options)
    // Each summary is added to the latest sheet, so the parent is looked up anew for every run.
    const { sheet, topicIds } = insertForEach(before.sheet, ranges, (latest, range) =>
      addSummary(latest, range, $T('Summary')),
    )
    return withInsertedTopics(before, sheet, topicIds, options)
  }
}

function standsAlone(id: string, sheet: SheetView): boolean {
  const type = topicOf(sheet, id)?.topicType
  return type === TopicType.Detached || type === TopicType.Summary
}

export function isSummedUp({ parentTopicId, rangeStart, rangeEnd }: SiblingRange, sheet: SheetView): boolean {
  const summaries = topicOf(sheet, parentTopicId)?.summaries ?? []
  // Both ends must match: a summary over 0 to 2 does not count for the run 0 to 1.
  return summaries.some(summary => summary.rangeStart === rangeStart && summary.rangeEnd === rangeEnd)
}

function addSummary(sheet: SheetView, range: SiblingRange, title: string): Insertion | null {
  const topic = sheet.Topic().attrs({ title, titleUnedited: true })
  const summary = topic.asSummary().rangeStart(range.rangeStart).rangeEnd(range.rangeEnd)
  const parent = topicOf(sheet, range.parentTopicId)?.asMutable().addSummaries([summary]).commit()
  // Null when the parent is no longer on the sheet.
  return parent ? { sheet: parent.ownerSheet, newTopicId: topic.id } : null
}

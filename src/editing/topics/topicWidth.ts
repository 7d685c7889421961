import { compactMap } from '../../basics/existence'
import type { SheetView } from '../../document/views/sheetView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { topicsWithDepthUpTo } from '../../toolkit/vocabulary/topicTraversal'
import type { ExecutorFactory } from '../context/executor'
import { plainTopicsOf } from '../context/selections'
import { topicOf, updateTopics } from '../context/sheetChanges'
import { changingSheet } from '../titles/inPlaceEditing'

/** Lets the selected topics be as wide as their content again. */
export const makeExecutorForSettingTopicWidthFitToContent: ExecutorFactory = (context, options) => {
  const topics = plainTopicsOf(context.selection)
  if (context.editSession || !topics?.some(id => topicOf(context.sheet, id)?.customWidth)) return null
  return changingSheet(context, options, sheet => updateTopics(sheet, topics, { customWidth: null }))
}

/** Gives the width to those topics of one level of the central tree that have a width of their own. */
export function justifyCustomWidthAtDepthLevel(
  sheet: SheetView,
  sheetFigure: SheetFigure,
  depthLevel: number,
  customWidth: number,
): SheetView {
  const centralId = sheetFigure.modelAttributes.centralTopicId ?? ''
  const central = topicOf(sheet, centralId)
  const centralLevel = sheetFigure.topicFigureByTopicId.get(centralId)?.modelAttributes.depthLevel
  if (!central || centralLevel === undefined) return sheet
  const ids = compactMap(topicsWithDepthUpTo(central.children, depthLevel, centralLevel), each =>
    each.depthLevel === depthLevel && (each.topic.customWidth ?? 0) > 0 ? each.topic.id : null,
  )
  return updateTopics(sheet, ids, { customWidth })
}

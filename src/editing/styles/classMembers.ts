import type { SheetView } from '../../document/views/sheetView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { topicRootIdsOf } from '../../layout/queries/topicFigures'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import { type StyledKind, styledElementOf } from './styledElements'

/**
 * The elements of a kind that belong to any of the style classes. Topics, with their boundaries and summaries, are found
 * in the figure: those in folded branches don't count.
 */
export function memberIdsOf(
  sheet: SheetView,
  sheetFigure: SheetFigure,
  kind: StyledKind,
  classNames: readonly string[],
): readonly string[] {
  const wanted = new Set(classNames)
  if (kind === 'topic') return topicIdsOfClasses(sheetFigure, wanted)
  // Every element is of the class that is named like its kind.
  const ids = allIdsOf(sheet, sheetFigure, kind)
  return wanted.has(kind)
    ? ids
    : ids.filter(id => styledElementOf(sheet, kind, id)?.classes?.some(name => wanted.has(name)))
}

/** All elements of a kind, but those in folded branches. */
export function allIdsOf(sheet: SheetView, sheetFigure: SheetFigure, kind: StyledKind): readonly string[] {
  if (kind === 'relationship') return sheet.internalElement.relationships ?? []
  if (kind === 'zone') return sheet.internalElement.zones ?? []
  const figures = [...sheetFigure.topicFigureByTopicId.values()]
  if (kind === 'topic') return figures.map(({ topicId }) => topicId)
  return figures.flatMap(({ modelAttributes }) => modelAttributes[kind === 'boundary' ? 'boundaries' : 'summaryTopics'])
}

/** Below a topic of one of these, as below one of a level class, nothing counts as being of that class again. */
const classesOfOneLevel: readonly string[] = [TopicClass.CentralTopic, TopicClass.MainTopic, TopicClass.FloatingTopic]

function topicIdsOfClasses(sheetFigure: SheetFigure, wanted: ReadonlySet<string>): readonly string[] {
  const members: string[] = []
  const pending = [{ ids: topicRootIdsOf(sheetFigure), open: wanted }]
  for (const { ids, open } of pending) {
    for (const id of ids) {
      const attributes = sheetFigure.topicFigureByTopicId.get(id)?.modelAttributes
      if (!attributes) continue
      const { primaryClass, levelClass, classes, allSubtopics } = attributes
      const isOfLevel = levelClass !== null && open.has(levelClass)
      if (isOfLevel || open.has(primaryClass) || classes.some(name => open.has(name))) members.push(id)
      if (allSubtopics.length === 0) continue
      const closed = isOfLevel ? levelClass : classesOfOneLevel.includes(primaryClass) ? primaryClass : null
      pending.push({ ids: allSubtopics, open: closed ? new Set([...open].filter(name => name !== closed)) : open })
    }
  }
  return members
}

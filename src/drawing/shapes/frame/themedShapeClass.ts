import type { SheetFigureView } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { TopicShapeClass } from '../../../toolkit/vocabulary/shapeIds'
import { GlobalStyleClass } from '../../../toolkit/vocabulary/topicClass'

/**
 * The shape that a topic or its theme asks for. For what must be known before the topic is styled: structures, which
 * may force a shape of their own, have no say in it.
 */
export function nodeShapeClassFromTheme({
  topicFigure,
  sheetFigure,
}: {
  readonly topicFigure: Pick<TopicFigure, 'modelAttributes'>
  readonly sheetFigure: Pick<SheetFigureView, 'modelAttributes' | 'viewAttributes'>
}): string {
  const { shapeClass, classes, levelClass, primaryClass } = topicFigure.modelAttributes
  const { themeStyles } = sheetFigure.modelAttributes
  const { fallbackTheme } = sheetFigure.viewAttributes
  if (shapeClass !== null) return shapeClass
  for (const styleClass of [GlobalStyleClass, ...classes, levelClass, primaryClass]) {
    const themed = styleClass === null ? null : themeStyles.get(styleClass)?.shapeClass
    if (themed) return themed
  }
  for (const styleClass of [...classes, primaryClass]) {
    const themed = fallbackTheme.get(styleClass)?.shapeClass
    if (themed) return themed
  }
  return TopicShapeClass.RoundedRect
}

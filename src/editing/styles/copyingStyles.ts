/*
 * Copies the look of one selected element into the context as a plain record, and writes such a
 * record onto other elements of the same kind. Both factories answer null where the action doesn't
 * apply, and otherwise a function that makes the new context. Copying reads the figures, so it
 * takes what is shown and not just what the element itself stores. Either way the values pass
 * through the same filter by key and type.
 */
import { doesExist } from '../../basics/existence'
import type { StyleFields } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { TopicType } from '../../document/vocabulary/topicType'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { STYLE_CASCADE_SOURCES, type StyleKey } from '../../layout/style/styleCascade'
import type { ExecutorFactory } from '../context/executor'
import type { PortableStyle } from './portableStyle'
import { changeElements, type StyledKind, styledSelectionOf, styleKeysOf } from './styledElements'
import { type StyledFigure, singleStyledOf, styledFigureOf } from './styledFigures'

/** Notes the whole look of the one selected thing in the context's `portableStyle`. */
export const makeExecutorForCopyingStyle: ExecutorFactory = (context, { sheetFigure }) => {
  const selected = sheetFigure && singleStyledOf(context, sheetFigure)
  if (!sheetFigure || !selected) return null
  const { kind, id, figure } = selected
  // A summary topic has two figures under one id, its own and that of the summary. Both styles are
  // copied, and if the second figure can't be found, nothing is.
  const isSummary = isSummaryTopic(sheetFigure, id)
  const summary = isSummary ? styledFigureOf(sheetFigure, 'summary', id) : null
  if (isSummary && !summary) return null
  return () => {
    // The style is read for the selected kind alone. Of the four records built from it, only the
    // one under that kind is used.
    const style = styleForCopying(figure, kind)
    const portableStyles: Readonly<Record<typeof kind, PortableStyle>> = {
      topic: {
        kind: 'topic',
        topicStyle: style,
        ...(summary && { summaryStyle: styleForCopying(summary, 'summary') }),
      },
      boundary: { kind: 'boundary', boundaryStyle: style },
      relationship: { kind: 'relationship', relationshipStyle: style },
      zone: { kind: 'zone', zoneStyle: style },
    }
    return { ...context, portableStyle: portableStyles[kind] }
  }
}

/** Writes the context's `portableStyle` onto the selected things, if it is of their kind. */
export const makeExecutorForPastingStyle: ExecutorFactory = (context, { sheetFigure }) => {
  const { portableStyle } = context
  const selected = styledSelectionOf(context.selection)
  // With no style copied yet, the kind is undefined and matches no selection, so this check covers
  // that case too.
  if (!sheetFigure || !selected?.ids.length || portableStyle?.kind !== selected.kind) return null
  return () => ({
    ...context,
    sheet: pasteStyle(context.sheet, sheetFigure, selected.ids, portableStyle),
    pointerTarget: null,
  })
}

/** What the element shows, but for a value that its place forces on it: then what it would show elsewhere. */
export function styleValueForCopying({ styleCascade, computedStyle }: StyledFigure, key: StyleKey): string | null {
  const levels = styleCascade[key]
  if (!levels?.preUserValue) return computedStyle[key] ?? null
  // The sources keep their order, so the first one left that holds a value wins. A forced value is
  // thus not carried to a place that wouldn't force it.
  const unforced = STYLE_CASCADE_SOURCES.filter(source => source !== 'preUserValue')
  return unforced.map(source => levels[source]).find(doesExist) ?? null
}

function styleForCopying(figure: StyledFigure, kind: StyledKind): StyleFields {
  return styleFrom(kind, key => styleValueForCopying(figure, key))
}

function pasteStyle(
  sheet: SheetView,
  sheetFigure: SheetFigure,
  ids: readonly string[],
  style: PortableStyle,
): SheetView {
  switch (style.kind) {
    case 'boundary':
      return writeStyle(sheet, 'boundary', ids, style.boundaryStyle)
    case 'relationship':
      return writeStyle(sheet, 'relationship', ids, style.relationshipStyle)
    case 'zone':
      return writeStyle(sheet, 'zone', ids, style.zoneStyle)
    case 'topic':
      // The summary style is written only if all the ids are summary topics. One ordinary topic
      // among them sends the whole selection through the shape check, with the topic style alone.
      if (!ids.every(id => isSummaryTopic(sheetFigure, id)))
        return writeFittingStyle(sheet, sheetFigure, ids, style.topicStyle)
      return writeStyle(writeStyle(sheet, 'topic', ids, style.topicStyle), 'summary', ids, style.summaryStyle)
  }
}

function writeStyle(sheet: SheetView, kind: StyledKind, ids: readonly string[], given?: StyleFields): SheetView {
  const style = styleFrom(kind, key => given?.[key])
  return changeElements(sheet, kind, ids, () => style)
}

/** A topic that can't take the shape keeps the one that it shows. */
function writeFittingStyle(sheet: SheetView, sheetFigure: SheetFigure, ids: readonly string[], given?: StyleFields) {
  // A style without a shape class fits every topic. A topic without a figure gets an empty change,
  // as its available shapes aren't known.
  const style = styleFrom('topic', key => given?.[key])
  return changeElements(sheet, 'topic', ids, ({ id }) => {
    const shown = sheetFigure.topicFigureByTopicId.get(id)?.viewAttributes
    if (!shown) return {}
    const fits = !style.shapeClass || shown.availableNodeShapeClasses.includes(style.shapeClass)
    return fits ? style : { ...style, shapeClass: shown.nodeShapeClass }
  })
}

/** Only texts under the kind's own keys: a style that the host hands back may hold anything. */
function styleFrom(kind: StyledKind, valueFor: (key: StyleKey) => unknown): StyleFields {
  const entries = styleKeysOf(kind).map(key => [key, valueFor(key)] as const)
  // A key without a usable value is left out and not set to null, so the style holds only texts to
  // write.
  return Object.fromEntries(entries.filter(([, value]) => typeof value === 'string' && value !== ''))
}

function isSummaryTopic(sheetFigure: SheetFigure, id: string): boolean {
  return sheetFigure.topicFigureByTopicId.get(id)?.modelAttributes.topicType === TopicType.Summary
}

/*
 * Turns the selected part of a title under editing into clipboard items for rich text. The factory
 * does all the checks and builds the spans, and the executor that it returns only hands the items
 * over and answers the context unchanged. Spans are made for the whole title first and then cut
 * down to the selection.
 */
import type { TextEditSession } from '../../../editing/context/textEditSession'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import {
  textAttributesFromStyle,
  textAttributesFromTitleView,
  titleTextAttributesFromStyle,
  userTextAttributesOf,
} from '../../../layout/style/text/textStyles'
import { textSpansInRange } from '../../../toolkit/text/textRange'
import type { TextSpan } from '../../../toolkit/text/textSpan'
import { clipboardItemsForRichText } from '../formats/richTextFragments'
import type { CopyExecutorFactory } from './copyPayload'

/** What is selected in the edited title, in the styles that the person has given it. Those of the theme stay behind. */
export const makeExecutorForCopyingTitleText: CopyExecutorFactory = (context, { sheetFigure }) => {
  const session = context.editSession
  if (session?.kind !== 'text-edit' || !session.selection || !sheetFigure) return null
  const selected = textSpansInRange(styledRunsOf(session, sheetFigure), session.selection)
  // Null rather than an empty copy: cutting relies on it to leave the title's text alone.
  if (!selected) return null
  return ({ setItems }) => {
    setItems(clipboardItemsForRichText(selected))
    return context
  }
}

/** None for a title that can't be copied from. */
function styledRunsOf(session: TextEditSession, sheetFigure: SheetFigure): readonly TextSpan[] {
  // `figureOfTitle` has no case for this source, so the text goes as one span without styles.
  if (session.source === 'matrix-head') return [{ text: session.text }]
  const figure = figureOfTitle(session, sheetFigure)
  if (!figure || !session.attributedText) return []
  // Where keys clash, the later spread wins: the session's defaults over the figure's styles, and
  // a span's own attributes, spread last below, over both.
  const base = {
    ...textAttributesFromStyle(userTextAttributesOf(figure.styleCascade)),
    ...textAttributesFromStyle(session.defaultAttributes ?? {}),
  }
  const topic = session.source === 'topic-title' ? sheetFigure.topicFigureByTopicId.get(session.topicId) : undefined
  // Until the first edit, the text comes from the view and not from the session's spans, and the
  // selection is applied to that text.
  if (topic?.modelAttributes.titleUnedited && !session.edited)
    return [{ ...base, text: topic.viewAttributes.titleText }]
  return session.attributedText.map(span => ({
    ...base,
    ...textAttributesFromTitleView({ text: span.text, ...titleTextAttributesFromStyle(span) }),
  }))
}

function figureOfTitle(session: TextEditSession, sheetFigure: SheetFigure) {
  switch (session.source) {
    case 'topic-title':
      return sheetFigure.topicFigureByTopicId.get(session.topicId)
    case 'boundary-title':
      return sheetFigure.boundaryFigureByBoundaryId.get(session.boundaryId)
    case 'relationship-title':
      return sheetFigure.relationshipFigureByRelationshipId.get(session.relationshipId)
    case 'zone-title':
      return sheetFigure.zoneFigureByZoneId.get(session.zoneId)
    default:
      return undefined
  }
}

/*
 * Describes a topic's number as unmeasured text in the font and colour of its title, so that the
 * two look alike on one line; the caller has to measure it before it can be stacked.
 */
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import { TextAlignment, TextDecoration, TextLineWrapRule } from '../../../toolkit/text/textEnums'
import type { TextView } from '../../../toolkit/view/viewRecord'
import { DEFAULT_TITLE_WIDTH } from '../title'

/** Null for a topic without a number. */
export function topicNumberingTextView(
  topicId: string,
  numberingText: string,
  attributes: Pick<
    TopicViewAttributes,
    'titleTextFontFamily' | 'titleTextFontSize' | 'titleTextFontWeight' | 'titleTextFontItalic' | 'titleTextColor'
  >,
): TextView | null {
  if (numberingText === '') return null
  // Decoration is fixed to none instead of being taken from the title. The text is told not to
  // wrap, so a long number stays on one line.
  return {
    id: `topic-numbering:${topicId}`,
    type: 'text',
    content: [{ text: numberingText }],
    fontFamily: attributes.titleTextFontFamily,
    fontSize: attributes.titleTextFontSize,
    fontWeight: attributes.titleTextFontWeight,
    fontItalic: attributes.titleTextFontItalic,
    textColor: attributes.titleTextColor,
    textDecoration: TextDecoration.None,
    textAlignment: TextAlignment.Center,
    lineWrap: TextLineWrapRule.Nowrap,
    maxWidth: DEFAULT_TITLE_WIDTH,
  }
}

import type { TopicView } from '../../document/views/topicView'

type Marks = readonly [before: string, after: string]

const marksByStyleValue = new Map<string | null, Marks>([
  ['italic', ['*', '*']],
  ...['bold', '600', '700', '800', '900'].map((weight): [string, Marks] => [weight, ['**', '**']]),
  ['line-through', ['~~', '~~']],
  ['underline', ['<u>', '</u>']],
  ['line-through underline', ['<u>~~', '~~</u>']],
])

/** The title with Markdown's marks for its styles, bold outermost. What looks like Markdown in it is not escaped. */
export function traverseTopicTitle(topic: TopicView): string {
  const { attributedTitle } = topic
  const plainSpan = { text: topic.title ?? '', textDecoration: null, fontStyle: null, fontWeight: null }
  // Neighbours with the same marks become one run: "**a****b**" would be read with its asterisks.
  const runs: { text: string; readonly marks: Marks }[] = []
  for (const span of attributedTitle.length > 0 ? attributedTitle : [plainSpan]) {
    const marks = marksFor([
      span.textDecoration ?? topic.textDecoration,
      span.fontStyle ?? topic.fontStyle,
      span.fontWeight ?? topic.fontWeight,
    ])
    const last = runs.at(-1)
    if (last?.marks[0] === marks[0]) last.text += span.text
    else runs.push({ text: span.text, marks })
  }
  return runs.map(({ text, marks }) => wrapMarkdownTextStyle(text, marks)).join('')
}

/** The first value is the innermost. */
function marksFor(styleValues: readonly (string | null)[]): Marks {
  return styleValues.reduce<Marks>(
    (inner, value) => {
      const outer = marksByStyleValue.get(value)
      return outer ? [outer[0] + inner[0], inner[1] + outer[1]] : inner
    },
    ['', ''],
  )
}

/** Marks count only where they touch the text, and not across a blank line. */
function wrapMarkdownTextStyle(text: string, [before, after]: Marks): string {
  if (!before) return text
  return text
    .split(/(\n\s*\n)/)
    .map(paragraph => paragraph.replace(/\S(.*\S)?/s, words => before + words + after))
    .join('')
}

import type { TopicView } from '../../document/views/topicView'
import { plainTextOf } from '../../toolkit/text/textSpan'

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
  const { title, attributedTitle } = topic
  const plainSpan = { text: title ?? '', textDecoration: null, fontStyle: null, fontWeight: null }
  // Runs that spell another title are left over from before.
  const spans = title && title !== plainTextOf(attributedTitle) ? [plainSpan] : attributedTitle
  const styled = mergedRuns(
    spans.map(({ text, textDecoration, fontStyle, fontWeight }) => ({
      text,
      marks: marksFor([
        textDecoration ?? topic.textDecoration,
        fontStyle ?? topic.fontStyle,
        fontWeight ?? topic.fontWeight,
      ]),
    })),
  )
  const runs = mergedRuns(
    styled.map(({ text, marks }, index) => {
      const neighbours = [lastOf(styled[index - 1]?.text), firstOf(styled[index + 1]?.text)]
      return { text, marks: neighbours.every(isBlank) ? marks : marksBesideText(marks) }
    }),
  )
  return runs.map((run, index) => wrapMarkdownTextStyle(run, runs[index - 1], runs[index + 1])).join('')
}

interface Run {
  readonly text: string
  readonly marks: Marks
}

/** Neighbours with the same marks become one run: "**a****b**" would be read with its asterisks. */
function mergedRuns(runs: readonly Run[]): readonly Run[] {
  const merged: { text: string; readonly marks: Marks }[] = []
  for (const { text, marks } of runs) {
    const last = merged.at(-1)
    if (last?.marks[0] === marks[0]) last.text += text
    else if (text !== '') merged.push({ text, marks })
  }
  return merged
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

/**
 * In "**<u>a</u>**b" and "**~~a~~**b" the asterisks would be read as such. They can stand inside of an underline, but not
 * inside of what is struck.
 */
function marksBesideText([before, after]: Marks): Marks {
  const [asterisks = ''] = /^\*+/.exec(before) ?? []
  const inner: Marks = [before.slice(asterisks.length), after.slice(0, after.length - asterisks.length)]
  if (inner[0].startsWith('<')) return [inner[0] + asterisks, asterisks + inner[1]]
  return inner[0] ? inner : [before, after]
}

const isBlank = (character = ' ') => /^\s/.test(character)
const isLetter = (character = ' ') => !/^[\s\p{P}]/u.test(character)
const firstOf = (text = '') => [...text.slice(0, 2)][0]
const lastOf = (text = '') => [...text.slice(-2)].at(-1)

/** Marks count only where they touch the text, not between punctuation and a letter, and not across a blank line. */
function wrapMarkdownTextStyle(run: Run, previous?: Run, next?: Run): string {
  const { text, marks } = run
  const before = marks[0].slice(sharesItalics(previous, run) ? 1 : 0)
  const after = marks[1].slice(sharesItalics(run, next) ? 1 : 0)
  if (!before && !after) return text
  // Tags count anywhere.
  const [outerBefore, outerAfter] = before.startsWith('<') ? [] : [previous?.text, next?.text]
  const paragraphs = text.split(/(\n\s*\n)/)
  return paragraphs
    .map((paragraph, index) => {
      const characters = [...paragraph]
      const start = countLeftOut(characters, lastOf(paragraphs[index - 1] ?? outerBefore))
      const marked = characters.slice(start).reverse()
      const end = characters.length - countLeftOut(marked, firstOf(paragraphs[index + 1] ?? outerAfter))
      if (start >= end) return paragraph
      const parts = [characters.slice(0, start), before, characters.slice(start, end), after, characters.slice(end)]
      return parts.flat().join('')
    })
    .join('')
}

/** The four asterisks in "***a****b*" would be read as such: it is written "***a**b*". */
function sharesItalics(run?: Run, next?: Run): boolean {
  if (!run || !next || ![run, next].every(({ marks }) => /^(\*|\*{3})$/.test(marks[0]))) return false
  const isInWord = [lastOf(run.text), firstOf(next.text)].every(character => /^[^\s\p{P}\p{S}]/u.test(character ?? ''))
  return isInWord && !/\n\s*\n/.test(run.text + next.text)
}

/** How many characters stay outside of a mark that comes after `outer`: blanks, and punctuation beside a letter. */
function countLeftOut(characters: readonly string[], outer: string | undefined): number {
  let neighbour = outer
  const first = characters.findIndex(character => {
    const isLeftOut = isBlank(character) || (isLetter(neighbour) && /^[\p{P}\p{S}]/u.test(character))
    neighbour = character
    return !isLeftOut
  })
  return first < 0 ? characters.length : first
}

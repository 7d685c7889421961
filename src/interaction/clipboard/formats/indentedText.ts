import { compactMap } from '../../../basics/existence'
import { spansWithStyleAttributes, styleFromTextAttributes } from '../../../layout/style/text/textStyles'
import { normalizeTextSpans } from '../../../toolkit/text/spanNormalizing'
import {
  normalizeSpanLineBreaks,
  plainTextOf,
  splitSpansIntoLines,
  type TextSpan,
} from '../../../toolkit/text/textSpan'
import { type OutlineEntry, type OutlineNode, outlineFromDepthList } from './outline'

/** A topic for each line that isn't blank, nested by indentation unless `isFlat`. */
export function topicTreeFromIndentedText(spans: readonly TextSpan[], isFlat = false): readonly OutlineNode[] {
  const lines = splitSpansIntoLines(spans, lineBreakOf(plainTextOf(spans)))
  return outlineFromDepthList(
    compactMap(lines, (line): OutlineEntry | null => {
      const { attributedTitle, depth } = stripLineIndentation(normalizeSpanLineBreaks(line))
      const title = plainTextOf(attributedTitle)
      if (title.trim() === '') return null
      const { textSpans, defaultAttributes } = normalizeTextSpans(attributedTitle, {})
      const node = {
        title,
        attributedTitle: spansWithStyleAttributes(textSpans),
        defaultAttributes: styleFromTextAttributes(defaultAttributes),
      }
      return { node, depth: isFlat ? 0 : depth }
    }),
  )
}

/** Copied outlines separate their topics by CR LF, and keep a bare LF inside a title. */
function lineBreakOf(text: string): string {
  return ['\r\n', '\n'].find(lineBreak => text.includes(lineBreak)) ?? '\r'
}

/** A tab is a level, and so are two blanks. A single blank belongs to the title. */
function stripLineIndentation(line: readonly TextSpan[]): { attributedTitle: readonly TextSpan[]; depth: number } {
  let depth = 0
  for (const [index, span] of line.entries()) {
    let start = 0
    for (; span.text.startsWith('\t', start) || span.text.startsWith('  ', start); depth++) {
      start += span.text[start] === '\t' ? 1 : 2
    }
    if (start === span.text.length) continue
    const rest = line.slice(index + 1).filter(({ text }) => text !== '')
    return { attributedTitle: [{ ...span, text: span.text.slice(start) }, ...rest], depth }
  }
  return { attributedTitle: [], depth }
}

import { type IParagraphOptions, type IRunOptions, Paragraph, type ParagraphChild, TextRun } from 'docx'
import { withoutControlCharacters } from '../../../toolkit/svg/xmlText'
import { isRightToLeft, splitByDirection } from '../../../toolkit/text/direction'
import type { ExportHost } from '../exportHost'
import type { WordImageResolver } from './imageResolver'
import type { NumberingRequest } from './styles'

/** Handed down the tree; each child gets a copy with its own level. */
export interface TraversalContext {
  readonly level: number
  readonly getImageInfo: WordImageResolver
  /** By topic id. */
  readonly shownEquationSize: ExportHost['shownEquationSize']
  /** Appends to the current section. */
  readonly registerParagraph: (paragraph: Paragraph) => void
  /** Answers the reference of a numbering that shows what is asked for. */
  readonly registerNumbering: (request: NumberingRequest) => string
}

/** A paragraph in the direction of its text, which `childrenIn` is told for the text's runs. */
export function paragraphOf(
  properties: IParagraphOptions,
  text: string,
  childrenIn: (isParagraphRightToLeft: boolean) => readonly ParagraphChild[],
): Paragraph {
  const isFromRight = isRightToLeft(text)
  // Without an alignment it begins at its own side.
  const direction = isFromRight && { bidirectional: true, alignment: undefined }
  return new Paragraph({ ...properties, ...direction, children: childrenIn(isFromRight) })
}

/** For every text that comes from the map. Word wants to be told which words read from right to left. */
export function runsOf(text: string, isParagraphRightToLeft: boolean, style?: IRunOptions): readonly TextRun[] {
  const parts = splitByDirection(withoutControlCharacters(text), isParagraphRightToLeft)
  return parts.map(part => new TextRun({ ...style, text: part.text, rightToLeft: part.isRightToLeft || undefined }))
}

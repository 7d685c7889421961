import { type IRunOptions, type Paragraph, TextRun } from 'docx'
import { withoutControlCharacters } from '../../../toolkit/svg/xmlText'
import type { ExportHost } from '../exportHost'
import type { GetImageInfo } from './imageResolver'
import type { NumberingRequest } from './styles'

/** Handed down the tree; each child gets a copy with its own level. */
export type TraversalContext = {
  readonly level: number
  readonly getImageInfo: GetImageInfo
  /** By topic id. */
  readonly shownEquationSize: ExportHost['shownEquationSize']
  /** Appends to the current section. */
  readonly registerParagraph: (paragraph: Paragraph) => void
  /** Answers the reference of a numbering that shows what is asked for. */
  readonly registerNumbering: (request: NumberingRequest) => string
}

/** For every text that comes from the map. */
export const runOf = (text: string, style?: IRunOptions): TextRun =>
  new TextRun({ ...style, text: withoutControlCharacters(text) })

// How a Word document looks. Levels count from 0, the root's; spacing is in twentieths of a point, a line's in 240ths.

import { HeadingLevel, type ILevelsOptions, type IParagraphOptions, type IStylesOptions } from 'docx'

/** Lists have nine levels and no more. */
export const DEEPEST_LEVEL = 8

const BLACK = '000000'
const BLOCK_STYLE = 'componentStyle'

/** In centimetres. */
const INDENT_STEP = 0.74
const LABEL_WIDTH = 0.64

const centimetres = (length: number) => Math.round((length * 1440) / 2.54)
/** Font sizes are stored in half points. */
export const points = (size: number): number => 2 * size

const spacing = (line: number, before = 0, after = 0) => ({ line, lineRule: 'auto', before, after }) as const
const font = (size: number, bold?: true) => ({ size: points(size), color: BLACK, bold })

/** In points; markers are as many pixels wide. */
export const fontSizeAt = (level: number): number => [22, 16, 14][level] ?? 12

const headings = [HeadingLevel.TITLE, HeadingLevel.HEADING_1, HeadingLevel.HEADING_2, HeadingLevel.HEADING_3]

/** Titles below the headings have no style of their own. */
export const titlePropertiesAt = (level: number): IParagraphOptions => ({
  heading: headings[level],
  alignment: level > 0 ? 'left' : undefined,
})

/** For the labels, the picture and the notes below a title. */
export const blockPropertiesAt = (level: number): IParagraphOptions => ({
  style: BLOCK_STYLE,
  indent: { left: centimetres(INDENT_STEP * Math.max(level - 1, 0) + 0.5), firstLine: 0 },
})

export const noteItemPropertiesAt = (level: number, reference: string): IParagraphOptions => ({
  style: BLOCK_STYLE,
  numbering: { reference, level },
})

export const wordDocumentStyles: IStylesOptions = {
  default: {
    document: { run: font(10), paragraph: { spacing: spacing(240) } },
    title: { run: font(22, true), paragraph: { spacing: spacing(360, 120, 120), alignment: 'center' } },
    heading1: { run: font(16, true), paragraph: { spacing: spacing(360, 240) } },
    heading2: { run: font(16), paragraph: { spacing: spacing(360, 240), indent: { left: centimetres(0.74) } } },
    heading3: { run: font(14), paragraph: { spacing: spacing(360, 240), indent: { left: centimetres(1.47) } } },
    listParagraph: { run: font(14) },
  },
  paragraphStyles: [{ id: BLOCK_STYLE, name: 'Notes', basedOn: 'Normal', next: 'Normal' }],
}

export type NumberingDefinition = { readonly reference: string; readonly levels: readonly ILevelsOptions[] }

export const TITLE_BULLETS = 'titleBulletPoint'
export const NOTES_BULLETS = 'notesBulletPoint'
export const FIRST_BULLET_LEVEL = headings.length

const allLevels = Array.from({ length: DEEPEST_LEVEL + 1 }, (_, level) => level)
const bullet = { format: 'bullet', text: '•', start: 1, alignment: 'start' } as const

const hangingAt = (left: number) => ({ left: centimetres(left), hanging: centimetres(LABEL_WIDTH) })
const noteItemAt = (level: number) => ({ spacing: spacing(240), indent: hangingAt(INDENT_STEP * (level - 1) + 1.14) })

export const bulletDefinitions: readonly NumberingDefinition[] = [
  {
    reference: TITLE_BULLETS,
    levels: allLevels.slice(FIRST_BULLET_LEVEL).map((level, index) => ({
      ...bullet,
      level,
      style: { paragraph: { spacing: spacing(360, 320), indent: hangingAt(2.85 + INDENT_STEP * index) } },
    })),
  },
  {
    reference: NOTES_BULLETS,
    levels: allLevels.map(level => ({ ...bullet, level, style: { paragraph: noteItemAt(level) } })),
  },
]

/** A title shows the label that it has in the map; a list in notes counts its items. */
export type NumberingRequest =
  | { readonly type: 'title'; readonly level: number; readonly text: string }
  | { readonly type: 'notes'; readonly level: number }

export function numberingLevelFor(request: NumberingRequest): ILevelsOptions {
  const { level } = request
  const decimal = { level, format: 'decimal', start: 1, alignment: 'start' } as const
  // "%3" stands for the count of the third level.
  if (request.type === 'notes') {
    return { ...decimal, text: `%${level + 1}`, style: { run: font(10), paragraph: noteItemAt(level) } }
  }
  const paragraph = { spacing: spacing(360, 240), indent: hangingAt(INDENT_STEP * (level - 1) + LABEL_WIDTH) }
  return { ...decimal, text: request.text, style: { run: font(fontSizeAt(level)), paragraph } }
}

// How a Word document looks. Levels count from 0, the root's; spacing is in twentieths of a point, a line's in 240ths.

import {
  HeadingLevel,
  type ILevelsOptions,
  type IParagraphOptions,
  type IStylesOptions,
  sectionMarginDefaults,
  sectionPageSizeDefaults,
} from 'docx'
import type { ImageSizeLimits } from '../../../basics/geometry/imageSize'

/** Lists have nine levels and no more. */
export const DEEPEST_LEVEL = 8

const BLACK = '000000'
const BLOCK_STYLE = 'componentStyle'

/** In centimetres. */
const INDENT_STEP = 0.74
const LABEL_WIDTH = 0.64
/** By which it grows for longer labels, and what is left free behind one. */
const LABEL_STEP = 0.32
const LABEL_GAP = 0.15

const TWIPS_PER_PIXEL = 15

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
  indent: { left: blockIndentAt(level), firstLine: 0 },
})

const blockIndentAt = (level: number) => centimetres(INDENT_STEP * Math.max(level - 1, 0) + 0.5)

/** In pixels: what the page has room for below a title. */
export function pictureLimitsAt(level: number): ImageSizeLimits {
  const { WIDTH, HEIGHT } = sectionPageSizeDefaults
  const { LEFT, RIGHT, TOP, BOTTOM } = sectionMarginDefaults
  return {
    maximumWidth: (WIDTH - LEFT - RIGHT - blockIndentAt(level)) / TWIPS_PER_PIXEL,
    maximumHeight: (HEIGHT - TOP - BOTTOM) / TWIPS_PER_PIXEL,
  }
}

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

export interface NumberingDefinition {
  readonly reference: string
  readonly levels: readonly ILevelsOptions[]
}

export const TITLE_BULLETS = 'titleBulletPoint'
export const NOTES_BULLETS = 'notesBulletPoint'
export const FIRST_BULLET_LEVEL = headings.length

const allLevels = Array.from({ length: DEEPEST_LEVEL + 1 }, (_, level) => level)
const bullet = { format: 'bullet', text: '•', start: 1, alignment: 'start' } as const

const hangingAt = (left: number, width = LABEL_WIDTH) => ({ left: centimetres(left), hanging: centimetres(width) })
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
  const width = widthForLabel(request.text, fontSizeAt(level))
  const paragraph = { spacing: spacing(360, 240), indent: hangingAt(INDENT_STEP * (level - 1) + width, width) }
  return { ...decimal, text: request.text, style: { run: font(fontSizeAt(level)), paragraph } }
}

/** In centimetres. It grows in steps, so that the titles of siblings mostly begin below each other. */
function widthForLabel(label: string, fontSize: number): number {
  const ems = [...label].reduce((sum, character) => sum + emsOf(character), 0)
  const needed = (ems * fontSize * 2.54) / 72 + LABEL_GAP
  return Math.max(LABEL_WIDTH, LABEL_STEP * Math.ceil(needed / LABEL_STEP))
}

/** About what the common fonts have. */
function emsOf(character: string): number {
  if (character === '.') return 0.25
  if (/[Iijl]/.test(character)) return 0.33
  return /[A-Z]/.test(character) ? 0.72 : 0.5
}

/**
 * Names the fixed choices for the styles of text and lines. Each object comes with a type of the
 * same name, the union of its values, so that both TextAlignment.Left and a plain 'left' fit. This
 * rests on "as const", without which the values would widen to string or number.
 */
export const TextAlignment = { Left: 'left', Center: 'center', Right: 'right' } as const
export type TextAlignment = (typeof TextAlignment)[keyof typeof TextAlignment]

/**
 * One value holds the whole choice, so both lines together need their own, written as CSS lists
 * them.
 */
export const TextDecoration = {
  None: 'none',
  LineThrough: 'line-through',
  Underline: 'underline',
  LineThroughAndUnderline: 'line-through underline',
} as const
export type TextDecoration = (typeof TextDecoration)[keyof typeof TextDecoration]

export const FontVariantNumeric = { Normal: 'normal', TabularNums: 'tabular-nums' } as const
export type FontVariantNumeric = (typeof FontVariantNumeric)[keyof typeof FontVariantNumeric]

export const TextLineWrapRule = { Wrap: 'wrap', Nowrap: 'nowrap', NowrapEllipsis: 'nowrap-ellipsis' } as const
export type TextLineWrapRule = (typeof TextLineWrapRule)[keyof typeof TextLineWrapRule]

export const LineCapStyle = { Round: 'round', Butt: 'butt', Square: 'square' } as const
export type LineCapStyle = (typeof LineCapStyle)[keyof typeof LineCapStyle]

/** The named weights. Fonts and documents may carry numbers between them, so fields of weights are plain numbers. */
export const FontWeight = {
  Thin: 100,
  ExtraLight: 200,
  Light: 300,
  Regular: 400,
  Medium: 500,
  SemiBold: 600,
  Bold: 700,
  ExtraBold: 800,
  Black: 900,
} as const
/**
 * Takes the nine named weights alone: 700 fits, 450 doesn't.
 */
export type FontWeight = (typeof FontWeight)[keyof typeof FontWeight]

export const FontStyle = { Italic: 'italic', Normal: 'normal' } as const
export type FontStyle = (typeof FontStyle)[keyof typeof FontStyle]

/**
 * A style added to FontStyle has to be added here too; the compiler doesn't notice if it is left
 * out.
 */
export const FONT_STYLE_VALUES: readonly FontStyle[] = [FontStyle.Italic, FontStyle.Normal]

export const TextTransform = {
  Manual: 'manual',
  Uppercase: 'uppercase',
  Lowercase: 'lowercase',
  Capitalize: 'capitalize',
} as const
export type TextTransform = (typeof TextTransform)[keyof typeof TextTransform]

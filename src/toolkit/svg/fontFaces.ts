import { cssString } from './cssText'

/** The families of texts that the system draws in its own font. */
export const FONT_FALLBACK_FAMILIES: readonly string[] = ['Lumenhand', 'Helvetica', 'Arial', 'sans-serif']

export interface FontFaceParameters {
  readonly family: string
  readonly weight?: string | number
  readonly style?: string
  /** A CSS `src` value, such as a `url(…)` with a format. */
  readonly source: string
}

/** The `@font-face` rule of a face. */
export function toCSSFontFace({ family, weight, style, source }: FontFaceParameters): string {
  return [
    '@font-face {',
    `  font-family: ${cssString(family, "'")};`,
    `  font-weight: ${weight ?? 'normal'};`,
    `  font-style: ${style ?? 'normal'};`,
    `  src: ${source};`,
    '}',
  ].join('\n')
}

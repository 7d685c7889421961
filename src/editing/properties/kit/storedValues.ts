import { GREATEST_TOPIC_LENGTH } from '../../../document/content/reading/fieldReading'

// A number that the reader of documents would drop is never stored.

export const isStorable = (value: number): boolean => Math.abs(value) <= GREATEST_TOPIC_LENGTH

export const isSize = (value: number): boolean => value > 0 && isStorable(value)

export const isLineWidth = (value: number): boolean => value >= 0 && isStorable(value)

export const pointSizeText = (value: number): string => `${value}pt`

/** The attribute of a line's width; null for a width that isn't accepted. */
export const lineWidthAttribute = (width: number) => (isLineWidth(width) ? { lineWidth: pointSizeText(width) } : null)

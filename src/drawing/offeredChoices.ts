import type { StyleLevels } from '../layout/style/styleCascade'

/** An element as far as it decides which patterns and shapes suit it. */
export type ElementStyling<Figure extends ElementRecords> = Pick<Figure, keyof ElementRecords>

interface ElementRecords {
  readonly modelAttributes: unknown
  readonly styleCascade: unknown
  readonly viewAttributes: unknown
}

/** Whether a pattern or shape suits an element. */
export type Availability<Figure extends ElementRecords> = (element: ElementStyling<Figure>) => boolean

/**
 * The choices of the format panel without the one that doesn't suit the element; with no `isAvailable` it suits all.
 * Where a structure sets the style, there is no choice at all.
 */
export function offering<Figure extends ElementRecords, Choice>(
  choices: readonly Choice[],
  isThis: (choice: Choice) => boolean,
  style: StyleLevels,
  isAvailable: Availability<Figure> | undefined,
  element: ElementStyling<Figure>,
): readonly Choice[] {
  const isOffered = style.preUserValue === null && (isAvailable?.(element) ?? true)
  return isOffered ? choices : choices.filter(choice => !isThis(choice))
}

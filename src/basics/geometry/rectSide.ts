/** A side of a rect; also where a topic's image stands. */
export const RectSide = { Left: 'left', Top: 'top', Right: 'right', Bottom: 'bottom' } as const
export type RectSide = (typeof RectSide)[keyof typeof RectSide]

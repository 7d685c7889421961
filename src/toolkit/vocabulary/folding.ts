/** The state of a branch; an unfolded one has no value. */
export const BranchState = { Folded: 'folded' } as const
export type BranchState = (typeof BranchState)[keyof typeof BranchState]

export const TitleFoldState = { Folded: 'folded', Unfolded: 'unfolded' } as const
export type TitleFoldState = (typeof TitleFoldState)[keyof typeof TitleFoldState]

/** Titles higher than this, in view units, can be folded when nothing else is configured. */
export const TITLE_FOLDING_DEFAULT_HEIGHT = 60

/** A folded title keeps at least so many lines. */
export const TITLE_FOLDING_MIN_LINES = 1

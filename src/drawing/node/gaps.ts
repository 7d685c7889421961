/** Between the parts of a node that stand side by side. */
export const HORIZONTAL_GAP = 10
/** Between those that stand one below the other. */
export const VERTICAL_GAP = 12

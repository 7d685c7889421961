// Pattern ids as documents store them, in the order in which the format panel offers them.

/** How lines and borders are drawn. "round-dot" may stand in a document, but nothing draws or offers it. */
export const LinePattern = {
  None: 'none',
  Solid: 'solid',
  Dash: 'dash',
  Dot: 'dot',
  DashDot: 'dash-dot',
  DashDotDot: 'dash-dot-dot',
  HandDrawnSolid: 'handdrawn-solid',
  HandDrawnDash: 'handdrawn-dash',
  RoundDot: 'round-dot',
} as const
export type LinePattern = (typeof LinePattern)[keyof typeof LinePattern]

/** How backgrounds are filled. */
export const FillPattern = {
  None: 'none',
  Solid: 'solid',
  SolidHandDrawn: 'solid-hand-drawn',
  Hachure: 'hachure',
  HachureLeftHand: 'hachure-left-hand',
  HachureThin: 'hachure-thin',
  Crossing: 'crossing',
  CrossingThin: 'crossing-thin',
} as const
export type FillPattern = (typeof FillPattern)[keyof typeof FillPattern]

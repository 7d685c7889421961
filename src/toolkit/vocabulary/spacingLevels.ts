/** How much room a kind of branch connection needs between parent and children. */
export const ConnectionSpacingLevel = { Thin: 'Thin', Medium: 'Medium' } as const
export type ConnectionSpacingLevel = (typeof ConnectionSpacingLevel)[keyof typeof ConnectionSpacingLevel]

/** How much room an arrow needs before the topic it points to. */
export const ArrowPaddingLevel = { None: 'None', ExtraThin: 'extra-thin', Thin: 'Thin', Medium: 'Medium' } as const
export type ArrowPaddingLevel = (typeof ArrowPaddingLevel)[keyof typeof ArrowPaddingLevel]

/** How tight a sheet's topics stand, the loosest level first. */
export const CompactLayoutLevel = {
  First: 'First',
  Second: 'Second',
  Third: 'Third',
  Fourth: 'Fourth',
  Fifth: 'Fifth',
} as const
export type CompactLayoutLevel = (typeof CompactLayoutLevel)[keyof typeof CompactLayoutLevel]

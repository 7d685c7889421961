export type GrowthDirection = 'radial' | 'up' | 'down' | 'left' | 'right'

/** Every direction but "radial", which only maps know. */
export type LinearGrowthDirection = Exclude<GrowthDirection, 'radial'>

export const ALL_GROWTH_DIRECTIONS: readonly GrowthDirection[] = ['radial', 'up', 'down', 'left', 'right']

// Values that a sheet's own attributes may have. A switch that is off has no value.

/** Of the attribute lineTapered. */
export const TaperedLine = { Tapered: 'tapered', None: 'none' } as const
export type TaperedLine = (typeof TaperedLine)[keyof typeof TaperedLine]

/** Of the attribute multiLineColors, switched off; otherwise it holds colors. */
export const MultiLineColorsNone = { None: 'none' } as const
export type MultiLineColorsNone = (typeof MultiLineColorsNone)[keyof typeof MultiLineColorsNone]

/** Of topic positioning. */
export const PositioningMode = { Free: 'free' } as const
export type PositioningMode = (typeof PositioningMode)[keyof typeof PositioningMode]

/** Of the attribute topicOverlapping. */
export const TopicOverlapping = { Overlapping: 'overlap' } as const
export type TopicOverlapping = (typeof TopicOverlapping)[keyof typeof TopicOverlapping]

/** Of the attribute floatingTopicFlexibility. */
export const FloatingTopicFlexibility = { Flexible: 'flexible' } as const
export type FloatingTopicFlexibility = (typeof FloatingTopicFlexibility)[keyof typeof FloatingTopicFlexibility]

export const ActivationState = { Enabled: 'actived', Disabled: 'inactived' } as const
export type ActivationState = (typeof ActivationState)[keyof typeof ActivationState]

export const SheetAppearance = {
  Light: 'light',
  Dark: 'dark',
  UltraLight: 'ultra-light',
  UltraDark: 'ultra-dark',
  GrayScale: 'gray-scale',
} as const
export type SheetAppearance = (typeof SheetAppearance)[keyof typeof SheetAppearance]

/** How close the marks of a background texture stand. */
export type TextureDensity = 'sparse' | 'normal' | 'dense'

export function isTextureDensity(value: unknown): value is TextureDensity {
  return value === 'sparse' || value === 'normal' || value === 'dense'
}

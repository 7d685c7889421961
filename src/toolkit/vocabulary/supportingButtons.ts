import type { Size } from '../../basics/geometry/size'

/** The round buttons beside a selected topic, such as the one that adds a topic. */
export interface SupportingRoundButtonConfiguration extends Size {
  /** The area that answers to a finger. */
  readonly hitTestSize?: Size
  readonly src?: string
}

export const DefaultMobileSupportingRoundButtonConfiguration: SupportingRoundButtonConfiguration = Object.freeze({
  width: 32,
  height: 32,
  hitTestSize: Object.freeze({ width: 40, height: 40 }),
})

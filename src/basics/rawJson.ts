/** What there is to say about parsed JSON before anybody has checked it. */
export type RawObject = Readonly<Record<string, unknown>>

/** Whether a value has named members, as lists and null don't. */
export const isRawObject = (value: unknown): value is RawObject =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Anything but a list counts as an empty one. */
export const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

/** How a topic hangs in its sheet. The kind is kept beside the topic's record, not in it. */
export const TopicType = {
  Root: 'root',
  Attached: 'attached',
  Detached: 'detached',
  Summary: 'summary',
  Callout: 'callout',
} as const

export type TopicType = (typeof TopicType)[keyof typeof TopicType]

/** The style class that a topic has by its place in the map. */
export const TopicClass = {
  CentralTopic: 'centralTopic',
  MainTopic: 'mainTopic',
  Subtopic: 'subTopic',
  FloatingTopic: 'floatingTopic',
  SummaryTopic: 'summaryTopic',
  CalloutTopic: 'calloutTopic',
} as const
export type TopicClass = (typeof TopicClass)[keyof typeof TopicClass]

/** The style classes that a user gives to single topics. */
export const TopicQuickStyleClass = {
  VeryImportant: 'importantTopic',
  Important: 'minorTopic',
  CrossOut: 'expiredTopic',
} as const
export type TopicQuickStyleClass = (typeof TopicQuickStyleClass)[keyof typeof TopicQuickStyleClass]

export const TopicQuickStyleClassNames: readonly TopicQuickStyleClass[] = [
  TopicQuickStyleClass.VeryImportant,
  TopicQuickStyleClass.Important,
  TopicQuickStyleClass.CrossOut,
]

/** The name of a theme's style for the whole sheet. */
export const GlobalStyleClass = 'global'

const topicClassNames: ReadonlySet<string> = new Set(Object.values(TopicClass))
const quickStyleClassNames: ReadonlySet<string> = new Set(TopicQuickStyleClassNames)

export function isNotTopicClass(name: string): boolean {
  return !topicClassNames.has(name)
}

export function isNotQuickStyleClass(name: string): boolean {
  return !quickStyleClassNames.has(name)
}

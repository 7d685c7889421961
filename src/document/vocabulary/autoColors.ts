/** Where floating topics take their color from; a sheet attribute. */
export const FloatingTopicAutoColor = { FollowColorTheme: 'follow-color-theme' } as const

export type FloatingTopicAutoColor = (typeof FloatingTopicAutoColor)[keyof typeof FloatingTopicAutoColor]

/** Where relationships take their color from; a sheet attribute. */
export const RelationshipAutoColor = { FollowTargetTopic: 'follow-target-topic' } as const

export type RelationshipAutoColor = (typeof RelationshipAutoColor)[keyof typeof RelationshipAutoColor]

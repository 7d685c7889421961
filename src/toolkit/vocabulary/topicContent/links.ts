// What a topic's href leads to shows in how it begins.

const ATTACHMENT_PREFIX = 'zuq:'
const FILE_PREFIX = 'file:'
const TOPIC_PREFIX = 'korva:#'

type Href = string | null | undefined

/** A link to a resource in the document's own archive. */
export function isAttachmentLink(href: Href): boolean {
  return !!href?.startsWith(ATTACHMENT_PREFIX)
}

export function isFileLink(href: Href): boolean {
  return !!href?.startsWith(FILE_PREFIX)
}

/** A link to another topic of the document. */
export function isTopicLink(href: Href): boolean {
  return !!href?.startsWith(TOPIC_PREFIX)
}

/** Any other link, to the web as a rule. */
export function isNormalLink(href: Href): boolean {
  return !!href && !isAttachmentLink(href) && !isFileLink(href) && !isTopicLink(href)
}

export function attachmentLinkFor(resourcePath: string): string {
  return ATTACHMENT_PREFIX + resourcePath
}

export function resourcePathOfAttachmentLink(href: Href): string | null {
  return href?.startsWith(ATTACHMENT_PREFIX) ? href.slice(ATTACHMENT_PREFIX.length) : null
}

export function topicLinkFor(topicId: string): string {
  return TOPIC_PREFIX + topicId
}

export function topicIdOfTopicLink(href: Href): string | null {
  return href?.startsWith(TOPIC_PREFIX) ? href.slice(TOPIC_PREFIX.length) : null
}

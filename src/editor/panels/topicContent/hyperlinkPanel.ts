/*
 * Connects the host's web link panel and video player with the web links of topics. Reading goes
 * through one computed property, whose value is sent as the state. Writing branches: removal sets
 * that property to null, while a new link is applied topic by topic, so that each topic can fill
 * in its own stored card. Videos are sent in the same link shape whether they start from the
 * selection or from a tap.
 */
import type { TopicView } from '../../../document/views/topicView'
import { cardOfWebLink, makeExecutorForSettingTopicWebLink, type WebLink } from '../../../editing/content/links'
import type { EditContext } from '../../../editing/context/editContext'
import { selectedTopicsFrom } from '../../../editing/context/selections'
import { topicOf } from '../../../editing/context/sheetChanges'
import { computeWebLinkForSelectedTopics } from '../../../editing/properties/computers/webLink'
import type { WebVideo } from '../../../toolkit/vocabulary/topicContent/extensionContents'
import { linkPreviewInfoFromTopic } from '../../../toolkit/vocabulary/topicContent/linkPreviewExtension'
import { type Action, execActionFrom } from '../../actions/runOperations'
import type { CommandHandlers } from '../../commands/commandTable'
import type { SendEvent } from '../../hostEvents'
import { requireEditor } from '../../pageState'
import { currentProperty, mutateProperty, propertyIn } from '../currentProperty'

type HyperlinkCommands = Pick<
  CommandHandlers,
  'ToggleHyperlink' | 'ChangeHyperlink' | 'RemoveHyperlink' | 'GotoHyperlink'
>

export const makeHyperlinkCommands = (send: SendEvent): HyperlinkCommands => ({
  ToggleHyperlink({ value }) {
    if (value) send('UpdateHyperlinkState', buildHyperlinkState())
  },
  ChangeHyperlink: changeHyperlink,
  RemoveHyperlink: () => changeHyperlink(null),
  GotoHyperlink: () => send('OnGotoHyperlink', buildHyperlinkState()),
})

export const makeExecutorForPlayWebVideo: Action = value => {
  const link = propertyIn(value, computeWebLinkForSelectedTopics)?.value
  // Playable means an embed URL, or an address together with a thumbnail. A link with nothing but
  // its href gives null instead of an executor.
  if (!link || !((link.href && link.videoThumbnail) || link.videoEmbedUrl)) return null
  return () => requireEditor().send('OnPlayWebVideo', { data: link })
}

/** The person has tapped a video's play button. */
export function onTopicWebVideoOpenRequest({ webVideo }: { readonly webVideo: WebVideo }): void {
  const { url, thumbnail, embedUrl } = webVideo
  requireEditor().send('OnPlayWebVideo', { data: { href: url, videoThumbnail: thumbnail, videoEmbedUrl: embedUrl } })
}

/**
 * Leaves data out altogether when there is no link, so the host gets an empty object rather than a
 * null member.
 */
function buildHyperlinkState(): { readonly data?: WebLink } {
  const data = currentProperty(computeWebLinkForSelectedTopics)?.value
  return data ? { data } : {}
}

function changeHyperlink(link: WebLink | null | undefined): void {
  if (!link) return void mutateProperty(computeWebLinkForSelectedTopics, null)
  execActionFrom((value, options) => {
    // The property is asked here just whether it may be changed; the writing is done per topic
    // below.
    if (!propertyIn(value, computeWebLinkForSelectedTopics)?.mutate) return null
    const setLink = (context: EditContext, topicId: string) => {
      const completed = withStoredCard(link, topicOf(context.sheet, topicId))
      return makeExecutorForSettingTopicWebLink(context, options)?.({ topicId, value: completed }) ?? context
    }
    // Each step takes the context that the step before returned: with topics a and b selected, the
    // link set on a is still there when b is set. A topic without an executor passes the context
    // on unchanged.
    return () => selectedTopicsFrom(value.selection).reduce(setLink, value)
  })
}

/** A link that keeps its address keeps what the host doesn't say of its card. */
function withStoredCard(link: WebLink, topic: TopicView | null): WebLink {
  // A changed address gets no stored card, since the preview kept for the old address doesn't
  // belong to the new one.
  const stored = topic && topic.href === link.href ? linkPreviewInfoFromTopic(topic) : null
  if (!stored) return link
  const card = cardOfWebLink(stored, stored)
  // What the host does say wins. A link with a displayMode but no embedSize keeps its displayMode
  // and takes the stored embedSize.
  return {
    ...link,
    displayMode: link.displayMode ?? card.displayMode,
    linkPreviewInfo: link.linkPreviewInfo ?? card.linkPreviewInfo,
    embedSize: link.embedSize ?? card.embedSize,
  }
}

import { compactMap } from '../../basics/existence'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import {
  hasPendingLinkPreview,
  isEmbedLinkPreviewInfo,
  type LinkPreviewInfo,
  linkPreviewInfoForKind,
  resolvedLinkDisplayMode,
} from '../../toolkit/vocabulary/topicContent/linkPreview'
import {
  linkPreviewInfoFromTopic,
  withLinkPreviewExtension,
} from '../../toolkit/vocabulary/topicContent/linkPreviewExtension'
import { isNormalLink } from '../../toolkit/vocabulary/topicContent/links'
import type { EditContext, Selection } from '../context/editContext'
import type { ExecutorFactory } from '../context/executor'
import { hasTopicsLocked, isTopicLocked } from '../context/lockedObjects'
import { selectionOfTopics, topicSubSelectionOfKind, withEmbedSelectionDowngraded } from '../context/selections'
import { topicOf } from '../context/sheetChanges'
import { removeTopicsImages } from './images'

/** A topic's link to the web, and how it shows. */
export interface WebLink {
  readonly href: string
  /** The topic's title. */
  readonly title?: string | null
  /** With both of these the topic shows a video's picture, in the mode "icon". */
  readonly videoThumbnail?: string | null
  readonly videoEmbedUrl?: string | null
  /** "icon" when absent; the other two are cards. */
  readonly displayMode?: 'icon' | 'preview' | 'embed'
  readonly linkPreviewInfo?: LinkPreviewInfo | null
  readonly embedSize?: { readonly width: number | null; readonly height: number | null } | null
}

export interface WebLinkChange {
  readonly topicId: string
  readonly value: WebLink | null
  /** The link that the topic must still have. */
  readonly expectedHref?: string | null
}

export const makeExecutorForSettingTopicWebLink: ExecutorFactory<WebLinkChange> =
  (context, { sheetFigure, lockedObjects }) =>
  ({ topicId, value, expectedHref }) => {
    const topic = topicOf(context.sheet, topicId)
    const figure = sheetFigure?.topicFigureByTopicId.get(topicId)
    if (!topic || !figure?.extendedAttributes.isHrefMutable || isTopicLocked(topicId, lockedObjects)) return context
    if (expectedHref !== undefined && expectedHref !== topic.href) return context
    return {
      ...context,
      sheet: setTopicWebLink(context.sheet, figure, value),
      selection: selectionAfterWebLinkChange(context.selection, topicId, value),
    }
  }

/** Deleting a card removes its link. The topics stay, and are selected. */
export const makeExecutorForRemovingEmbeds = removingCards('embeds')
export const makeExecutorForRemovingLinkPreviews = removingCards('link-previews')

/** Null removes the link with its card or video. A card or a video takes the place of the topic's image. */
export function setTopicWebLink(sheet: SheetView, figure: TopicFigure, link: WebLink | null): SheetView {
  const topic = topicOf(sheet, figure.topicId)
  if (!topic) return sheet
  const href = link?.href || null
  const isCard = link?.displayMode === 'preview' || link?.displayMode === 'embed'
  const { videoThumbnail: thumbnail, videoEmbedUrl: embedUrl } = link ?? {}
  const video = href && !isCard && thumbnail && embedUrl ? { url: href, thumbnail, embedUrl } : null

  const mutation = topic.asMutable().attrs({ href })
  mutation.extensionBy(ExtensionProviders.WebVideo, video && { content: video })
  withLinkPreviewExtension(mutation, link && href ? cardToStore(topic, link, isCard) : null)
  if (href && (isCard || video)) {
    mutation.attrs({ imageSource: video?.thumbnail ?? null, imageIsMathJaxImage: null })
    mutation.extensionBy(ExtensionProviders.Equation, null)
    if (isCard) mutation.attrs({ imageWidth: null, imageHeight: null })
  }
  if (href && link?.title && link.title !== topic.title) {
    mutation.attrs({ title: link.title, attributedTitle: null, titleUnedited: null })
  }
  const linked = mutation.commit().ownerSheet
  return !href && figure.modelAttributes.webVideo ? removeTopicsImages([topic.id], linked) : linked
}

/** Null for no link, and for one to a file or a topic. */
export function webLinkOfTopicFigure(figure: TopicFigure, { sheet }: Pick<EditContext, 'sheet'>): WebLink | null {
  const { href, title, webVideo } = figure.modelAttributes
  if (!href || !isNormalLink(href)) return null
  const link = {
    href,
    title,
    ...(webVideo && { videoThumbnail: webVideo.thumbnail, videoEmbedUrl: webVideo.embedUrl }),
  }
  const linkPreviewInfo = figure.viewAttributes.linkPreviewInfo ?? figure.modelAttributes.linkPreviewInfo
  if (!linkPreviewInfo) return link
  const topic = topicOf(sheet, figure.topicId)
  return { ...link, ...cardOfWebLink(linkPreviewInfo, topic && linkPreviewInfoFromTopic(topic)) }
}

/** How a link with that card shows. The size of an embed is that of the `stored` card. */
export function cardOfWebLink(
  linkPreviewInfo: LinkPreviewInfo,
  stored: LinkPreviewInfo | null,
): Pick<WebLink, 'displayMode' | 'linkPreviewInfo' | 'embedSize'> {
  return {
    displayMode: hasPendingLinkPreview(linkPreviewInfo) ? 'icon' : resolvedLinkDisplayMode(linkPreviewInfo),
    linkPreviewInfo,
    embedSize: isEmbedLinkPreviewInfo(linkPreviewInfo)
      ? { width: stored?.embedWidth ?? null, height: stored?.embedHeight ?? null }
      : null,
  }
}

/** Selected cards give way to their topics once one of them is no such card any more. */
export function selectionAfterWebLinkChange(
  selection: Selection | null,
  topicId: string,
  link: WebLink | null,
): Selection | null {
  const selectedMode = selection?.kind === 'embeds' ? 'embed' : 'preview'
  return link?.displayMode === selectedMode ? selection : withEmbedSelectionDowngraded(selection, [topicId])
}

/** What the link leads to, and that it is private, is remembered for as long as it is the same link. */
function cardToStore(topic: TopicView, link: WebLink, isCard: boolean): LinkPreviewInfo | null {
  const given = link.linkPreviewInfo
  const stored = link.href === topic.href ? linkPreviewInfoFromTopic(topic) : null
  const target = {
    url: link.href,
    kind: given?.kind ?? stored?.kind ?? null,
    fileId: given?.fileId ?? stored?.fileId ?? null,
    spaceId: given?.spaceId ?? stored?.spaceId ?? null,
  }
  if (!isCard) return linkPreviewInfoForKind(target)
  // The writer of the extension keeps of all this what the mode needs.
  return {
    ...target,
    mode: link.displayMode === 'embed' ? 'embed' : 'preview',
    ...((given?.private || stored?.private) && { private: true }),
    title: given?.title ?? '',
    description: given?.description ?? '',
    siteName: given?.siteName ?? null,
    imageUrl: given?.imageUrl ?? null,
    faviconUrl: given?.faviconUrl ?? null,
    embedUrl: null,
    embedState: null,
    embedMediaKind: given?.embedMediaKind ?? null,
    embedInteractionMode: given?.embedInteractionMode ?? null,
    embedWidth: link.embedSize?.width ?? null,
    embedHeight: link.embedSize?.height ?? null,
  }
}

function removingCards(kind: 'embeds' | 'link-previews'): ExecutorFactory {
  return (context, { sheetFigure, lockedObjects }) => {
    const ids = topicSubSelectionOfKind(context.selection, kind)?.topics ?? []
    if (context.editSession || ids.length === 0 || hasTopicsLocked(ids, lockedObjects)) return null
    const figures = compactMap(ids, id => sheetFigure?.topicFigureByTopicId.get(id))
    if (figures.length < ids.length || figures.some(figure => !figure.extendedAttributes.isHrefMutable)) return null
    return () => ({
      ...context,
      sheet: figures.reduce((sheet, figure) => setTopicWebLink(sheet, figure, null), context.sheet),
      selection: selectionOfTopics(ids),
      pointerTarget: null,
    })
  }
}

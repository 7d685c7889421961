/*
 * Converts a link preview between the LinkPreviewInfo that the program works with and the small
 * record kept in a topic's extension. Reading takes the url from the topic's present href, since
 * the record holds no url, and fills absent fields with defaults. Writing picks one of three
 * shapes, private, embed or preview, and leaves out fields that are null. The fields of targetOf
 * go into all three shapes.
 */
import { filterNonNullable } from '../../../basics/existence'
import { unique } from '../../../basics/lists'
import type { ExtensionRecord, JsonObject, JsonValue } from '../../../document/repository/elements'
import { ExtensionProviders } from '../../../document/vocabulary/extensionIds'
import { recordContentOf, textIn } from './extensionContents'
import {
  clampEmbedSize,
  isVideoEmbedPosterInfo,
  type LinkPreviewInfo,
  resolvedLinkDisplayMode,
  validImageSourceOf,
} from './linkPreview'
import { isAttachmentLink } from './links'

/** The preview that a topic stores for its present link. */
export function linkPreviewInfoFromTopic(topic: {
  readonly href: string | null
  extensionBy(provider: string): ExtensionRecord | null
}): LinkPreviewInfo | null {
  // Without an href there is no url to give the preview, so a record that is still stored is
  // ignored.
  return topic.href ? linkPreviewInfoFromExtension(topic.extensionBy(ExtensionProviders.LinkPreview), topic.href) : null
}

/** Writes a preview to a topic that is being changed; null removes it. */
export function withLinkPreviewExtension<Result>(
  mutableElement: { extensionBy(provider: string, extension: ExtensionRecord | null): Result },
  info: LinkPreviewInfo | null,
): Result {
  return mutableElement.extensionBy(ExtensionProviders.LinkPreview, linkPreviewExtensionFromInfo(info))
}

/** Reads a stored preview for a link; null when there is none or it is malformed. */
export function linkPreviewInfoFromExtension(
  extension: Pick<ExtensionRecord, 'content'> | null | undefined,
  url: string,
): LinkPreviewInfo | null {
  const content = recordContentOf(extension)
  if (content === null) return null
  // A missing or unknown mode counts as 'preview'.
  const isEmbed = content.mode === 'embed'
  const isPrivate = content.private === true
  // Texts and pictures in a private record are ignored even if they are stored; mode, embed fields
  // and target are still read.
  const shown: JsonObject = isPrivate ? {} : content
  const embed: JsonObject = isEmbed ? content : {}
  const mediaKind = embed.embedMediaKind
  // embedUrl is null and an embed starts as 'idle' whatever the record holds, because neither is
  // stored.
  return {
    url,
    mode: isEmbed ? 'embed' : 'preview',
    ...(isPrivate && { private: true }),
    title: textIn(shown, 'title') ?? '',
    description: textIn(shown, 'description') ?? '',
    siteName: textIn(shown, 'siteName'),
    imageUrl: textIn(shown, 'imageUrl'),
    faviconUrl: textIn(shown, 'faviconUrl'),
    embedUrl: null,
    embedState: isEmbed ? 'idle' : null,
    embedMediaKind: mediaKind === 'video' || mediaKind === 'non-video' ? mediaKind : null,
    embedInteractionMode: embed.embedInteractionMode === 'direct' ? 'direct' : null,
    embedWidth: clampEmbedSize(embed.embedWidth),
    embedHeight: clampEmbedSize(embed.embedHeight),
    kind: textIn(content, 'kind') || null,
    fileId: textIn(content, 'fileId') || null,
    spaceId: textIn(content, 'spaceId') || null,
  }
}

/** What a document stores of a preview: no more than its kind needs, and no picture from elsewhere. */
export function linkPreviewExtensionFromInfo(info: LinkPreviewInfo | null | undefined): ExtensionRecord | null {
  if (!info) return null
  // Must come before the choice by mode: a private embed would otherwise go to embedExtension,
  // which can store its poster.
  if (info.private) return privateExtension(info)
  return resolvedLinkDisplayMode(info) === 'embed' ? embedExtension(info) : previewExtension(info)
}

function privateExtension(info: LinkPreviewInfo): ExtensionRecord {
  const mode = resolvedLinkDisplayMode(info)
  // A private preview stores no size. For an embed, the size is kept beside mode and target.
  const size = mode === 'embed' ? embedSizeOf(info) : {}
  return { content: presentFields({ mode, private: true, ...targetOf(info), ...size }), resources: [] }
}

function embedExtension(info: LinkPreviewInfo): ExtensionRecord {
  const isVideo = isVideoEmbedPosterInfo(info)
  // Only a video keeps its picture; for other embeds the poster is null and is left out.
  const poster = isVideo ? validImageSourceOf(info.imageUrl) : null
  // Both conditions are needed. When isVideo is false, 'non-video' with 'direct' stores both
  // fields, while 'non-video' alone stores neither and reads back with a null embedMediaKind.
  const isDirectPage = info.embedMediaKind === 'non-video' && info.embedInteractionMode === 'direct'
  return {
    content: presentFields({
      mode: 'embed',
      ...embedSizeOf(info),
      embedMediaKind: isVideo ? 'video' : isDirectPage ? 'non-video' : null,
      embedInteractionMode: isDirectPage ? 'direct' : null,
      imageUrl: poster,
      ...targetOf(info),
    }),
    resources: attachmentsAmong(poster),
  }
}

function previewExtension(info: LinkPreviewInfo): ExtensionRecord {
  const imageUrl = validImageSourceOf(info.imageUrl)
  const faviconUrl = validImageSourceOf(info.faviconUrl)
  // An empty title or description is stored as '', but an empty siteName becomes null and is left
  // out. The resources come from the same checked pictures as the content, so the two agree.
  return {
    content: presentFields({
      title: info.title,
      description: info.description,
      mode: 'preview',
      siteName: info.siteName || null,
      imageUrl,
      faviconUrl,
      ...targetOf(info),
    }),
    resources: attachmentsAmong(imageUrl, faviconUrl),
  }
}

function embedSizeOf(info: LinkPreviewInfo): JsonObject {
  return {
    embedWidth: clampEmbedSize(info.embedWidth),
    embedHeight: clampEmbedSize(info.embedHeight),
  }
}

function targetOf({ kind, fileId, spaceId }: LinkPreviewInfo): JsonObject {
  // Empty strings become null here, so presentFields drops them; the reader treats them alike.
  return { kind: kind || null, fileId: fileId || null, spaceId: spaceId || null }
}

/** Resources of the extension, so that the archive keeps their files. */
function attachmentsAmong(...sources: readonly (string | null)[]): string[] {
  // Web pictures stay in the content but are not resources. An attachment used as both image and
  // favicon is listed once.
  return unique(filterNonNullable(sources).filter(isAttachmentLink))
}

function presentFields(fields: JsonObject): JsonObject {
  // Tests for null alone, so '' and false stay.
  return Object.fromEntries(Object.entries(fields).filter((entry): entry is [string, JsonValue] => entry[1] !== null))
}

/*
 * Holds the text styles of link previews and picks the text that stands as their title.
 */
import type { LinkPreviewInfo } from '../../../toolkit/vocabulary/topicContent/linkPreview'

interface TextStyle {
  readonly fontSize: number
  readonly lineHeight: number
  readonly fontWeight: number
  readonly letterSpacing: number
}

export const TITLE_LINE_HEIGHT = 17

/**
 * Line height is a multiple of the font size: 17 / 13 gives lines of 17.
 */
export const PREVIEW_TITLE_STYLE: TextStyle = {
  fontSize: 13,
  lineHeight: TITLE_LINE_HEIGHT / 13,
  fontWeight: 600,
  letterSpacing: 0.02 * 13,
}

export const PREVIEW_DETAIL_STYLE: TextStyle = {
  fontSize: 12,
  lineHeight: 16 / 12,
  fontWeight: 400,
  letterSpacing: 0.04 * 12,
}

/** The title of the page, else the name of its host. */
export function titleOfLinkPreview({ title, url }: Pick<LinkPreviewInfo, 'title' | 'url'>): string {
  // An empty title counts as missing too. A URL without a host is shown whole.
  return title || hostNameOf(url) || url
}

function hostNameOf(url: string): string {
  try {
    return new URL(url).hostname
  } catch {
    // The URL constructor throws on text that it can't parse.
    return ''
  }
}

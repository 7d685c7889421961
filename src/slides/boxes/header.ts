/*
 * Lays out the small header that names the main branch above an underline. Its vertical measures
 * come from the metrics alone, so the line stays put however the title turns out. The boxes are
 * returned in place, ready for finishLayout to put them on top of the slide's content.
 */
import type { TopicAttributes } from '../content/topicContentProvider'
import type { Box } from '../records/box'
import { headerUnderlineBoxId, titleBoxId } from '../records/boxIds'
import { pathData } from '../text/svgMarkup'
import { makeIconBox, makeShapeBox, moveTo } from './boxMakers'
import { imagePlaceholderSvg } from './icons'
import type { LayoutContext } from './layoutContext'
import { cutTitle } from './titles/titleFitting'
import { topicTitle } from './titles/topicTitle'

/** Where the line under the header's text ends. */
export function headerBottomOf({ metrics }: LayoutContext): number {
  // Rounds the same two metrics as layoutHeader does, so the underline ends exactly here. Margins
  // of 20 and 6, a zone of 30.4 and a line of 1.6 give 20 + 30 + 6 + 2 = 58, and the underline
  // starts at 56.
  const { headerTextTopMargin, headerZoneHeight, headerLineTopMargin, headerLineWidth } = metrics
  return headerTextTopMargin + Math.round(headerZoneHeight) + headerLineTopMargin + Math.round(headerLineWidth)
}

/**
 * The name of the main branch, underlined, in the top left corner; a tap on it leads back there. It has the ids of that
 * topic's title, which therefore glides into the corner.
 */
export function layoutHeader(context: LayoutContext, topic: TopicAttributes, { compact = false } = {}): Box[] {
  const { metrics } = context
  const x = metrics.headerTextLeftMargin
  const zoneHeight = Math.round(metrics.headerZoneHeight)
  const length = Math.round(metrics.headerLineLength)
  const lineWidth = Math.round(metrics.headerLineWidth)
  const requestForHit = { kind: 'fastBackward', topicId: topic.id } as const

  // The path runs along the middle of the box and stops half a line width short of each end: from
  // 1 to 59 for a length of 60 and a width of 2.
  const underline = makeShapeBox(context, {
    id: headerUnderlineBoxId(topic.id),
    roles: ['headerLine'],
    bounds: {
      x,
      y: headerBottomOf(context) - lineWidth,
      width: length,
      height: lineWidth,
    },
    shapePath: pathData`M${lineWidth / 2} ${lineWidth / 2}h${length - lineWidth}`,
    lineWidth,
  })
  // A topic with nothing but a picture has no text to show, so a square icon as wide as the
  // underline takes the title's place, with the same id and the same request.
  if (topic.title === '' && !topic.markers?.length && topic.image) {
    const bounds = { x, y: metrics.headerImagePlaceHolderTopMargin, width: length, height: length }
    const svg = imagePlaceholderSvg
    return [
      makeIconBox(context, { id: titleBoxId(topic.id), roles: ['header'], bounds, svg, requestForHit }),
      underline,
    ]
  }
  // The topic's own hyperlink is removed, since a hit here carries the request to go back.
  const title = topicTitle(
    context,
    { ...topic, hyperlink: null },
    {
      markers: topic.markers,
      maxWidth: compact ? metrics.headerZoneCompactWidth : metrics.headerZoneWidth,
      markerRightMargin: metrics.headerMarkerRightMargin,
      lineHeight: zoneHeight,
      overflowWrap: 'normal',
      textRoles: ['header'],
      requestForHit,
    },
  )
  const { groupBox } = cutTitle(title, metrics.headerTextFontSize, { whole: 1 })
  return [moveTo(groupBox, x, metrics.headerTextTopMargin), underline]
}

import { pathForEllipseInRect, pathForOval } from '../../../basics/geometry/path'
import type { Size } from '../../../basics/geometry/size'
import type { SizedView } from '../../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import type { Rgba } from '../../../toolkit/color/rgba'
import type { StackView } from '../stacking'

/** The badges of the topic's markers by marker id, in their order. Markers without a picture have none. */
export function makeTopicMarkerBadges(
  topicId: string,
  {
    sortedMarkers,
    markerImageSize,
    markerBorderLineWidth,
    markerBorderLineColor,
  }: Pick<TopicViewAttributes, 'sortedMarkers' | 'markerImageSize' | 'markerBorderLineWidth' | 'markerBorderLineColor'>,
): ReadonlyMap<string, SizedView> {
  const badges = new Map<string, SizedView>()
  for (const { id, imageSource } of sortedMarkers) {
    if (imageSource === null) continue
    const badge = topicMarkerBadgeView(
      topicId,
      id,
      imageSource,
      markerImageSize,
      markerBorderLineWidth,
      markerBorderLineColor,
    )
    badges.set(id, badge)
  }
  return badges
}

/** A round picture in a ring, which keeps it apart from the marker behind. */
export function topicMarkerBadgeView(
  topicId: string,
  markerId: string,
  imageSource: string,
  { width, height }: Size,
  ringWidth: number,
  ringColor: Rgba,
): StackView {
  const badgeWidth = width + 2 * ringWidth
  const ringBox = { width: width + ringWidth, height: height + ringWidth }
  return {
    id: `topic-marker:${topicId}:${markerId}`,
    type: 'group',
    width: badgeWidth,
    height: height + 2 * ringWidth,
    minimumWidth: badgeWidth,
    subviews: [
      {
        id: `topic-marker-border:${topicId}:${markerId}`,
        type: 'shape',
        x: ringWidth / 2,
        y: ringWidth / 2,
        ...ringBox,
        // The line touches the picture all around.
        path: pathForOval(
          { x: ringBox.width / 2, y: ringBox.height / 2 },
          width / 2 + ringWidth / 4,
          height / 2 + ringWidth / 4,
        ),
        strokeColor: ringColor,
        lineWidth: ringWidth / 2,
      },
      {
        id: `topic-marker-image:${topicId}:${markerId}`,
        type: 'image',
        src: imageSource,
        x: ringWidth,
        y: ringWidth,
        width,
        height,
        aspectFit: 'cover',
        clipPath: pathForEllipseInRect({ x: 0, y: 0, width, height }),
      },
    ],
  }
}

/** The badges in a row. With a negative spacing each lies over the next one: the first is drawn last. */
export function makeTopicMarkerGroupView(
  topicId: string,
  badges: readonly SizedView[],
  spacing: number,
): StackView | null {
  if (badges.length === 0) return null
  const height = Math.max(...badges.map(badge => badge.height))
  let x = 0
  const subviews = badges.map(badge => {
    const placed = { ...badge, x, y: (height - badge.height) / 2 }
    x += badge.width + spacing
    return placed
  })
  const width = x - spacing
  return {
    id: `topic-marker-group:${topicId}`,
    type: 'group',
    width,
    height,
    minimumWidth: width,
    subviews: subviews.reverse(),
  }
}

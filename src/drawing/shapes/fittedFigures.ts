/*
 * Scales outlines drawn in a box one unit wide and high around a topic's content while keeping
 * their proportions. The figure objects hold what the regular and compact entries of a form share;
 * the entries add how much larger the outline is than its content and how far the content stands
 * off the middle. Paddings computed from these numbers give the node its size, and the outline is
 * then stretched over the node less its margins. So a figure looks undistorted only while its
 * aspect ratio matches the way its points were drawn.
 */
import { insetsOf } from '../../basics/geometry/insets'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { type AspectFitting, aspectFitted, compactAspectFitted } from './frame/aspectFitting'
import { arcTo, bendTo, closedOutlineFrom, curveTo, lineTo, polygon } from './frame/outlines'
import type { TopicNodeShapeTable } from './frame/topicNodeShape'

// The hand-drawn style lifts its pen at certain corners of star, shield, cloud and heart: it counts their pieces.

type Figure = Omit<AspectFitting, 'contentScaleFactor' | 'contentVerticalOffsetRatio'>

/**
 * The open joints of the regular entry are numbers into these pieces, so splitting, merging or
 * reordering pieces means renumbering them. The last edge, back to the first point, comes from
 * closing the outline.
 */
const star: Figure = {
  shapeAspectRatio: 1.05,
  contentAspectRatio: 1.142,
  // Adds to the default margin of half the line width: a line of 2 takes 1.4 and 1, so 2.4 on each
  // side. Only the margin moves the outline inwards.
  paddingByLineWidth: lineWidth => insetsOf(0.7 * lineWidth),
  // The tips are blunt.
  figure: closedOutlineFrom(
    [0.489, 0.016],
    curveTo({ x: 0.5, y: 0 }, { x: 0.511, y: 0.016 }),
    lineTo(0.666, 0.314),
    lineTo(0.978, 0.377),
    curveTo({ x: 0.9998, y: 0.3804 }, { x: 0.988, y: 0.393 }),
    lineTo(0.761, 0.64),
    lineTo(0.803, 0.977),
    curveTo({ x: 0.805, y: 1 }, { x: 0.781, y: 0.986 }),
    lineTo(0.5, 0.84),
    lineTo(0.219, 0.986),
    curveTo({ x: 0.195, y: 1 }, { x: 0.197, y: 0.977 }),
    lineTo(0.239, 0.64),
    lineTo(0.011, 0.393),
    curveTo({ x: 0.0002, y: 0.3804 }, { x: 0.022, y: 0.377 }),
    lineTo(0.333, 0.314),
  ),
}

/**
 * Both entries use a vertical offset of -0.07, which puts the content's middle at 0.43 of the
 * height, where the shield is still wide, away from the tip.
 */
const shield: Figure = {
  shapeAspectRatio: 0.8358,
  contentAspectRatio: 1,
  paddingByLineWidth: lineWidth => insetsOf(0.7 * lineWidth),
  // Left, top, right, bottom. A line of 2 insets the outline by 1.04, 1.16, 1.04 and 1.12.
  marginByLineWidth: lineWidth => insetsOf(0.52 * lineWidth, 0.58 * lineWidth, 0.52 * lineWidth, 0.56 * lineWidth),
  figure: closedOutlineFrom(
    [0.5, 0],
    bendTo([0.497, 0], [0.4953, 0.0008], [0.494, 0.0015]),
    bendTo([0.349, 0.0755], [0.14, 0.1284], [0, 0.149]),
    bendTo([0, 0.7948], [0.25, 0.914], [0.376, 0.956]),
    lineTo(0.5, 1),
    lineTo(0.624, 0.956),
    bendTo([0.75, 0.914], [1, 0.7948], [1, 0.149]),
    bendTo([0.86, 0.1284], [0.639, 0.0755], [0.506, 0.0015]),
    bendTo([0.5047, 0.0008], [0.503, 0], [0.5, 0]),
  ),
}

/**
 * Without insets of its own, it gets half the line width as padding and again as margin. The flat
 * bottom from 0.827 back to 0.196 is drawn by closing the outline.
 */
const cloud: Figure = {
  shapeAspectRatio: 1.624,
  contentAspectRatio: 1.44,
  figure: closedOutlineFrom(
    [0.196, 1],
    bendTo([0.088, 1], [0, 0.857], [0, 0.681]),
    bendTo([0, 0.505], [0.0903, 0.353], [0.207, 0.363]),
    bendTo([0.243, 0.153], [0.364, 0], [0.504, 0]),
    bendTo([0.662, 0], [0.791, 0.193], [0.809, 0.441]),
    bendTo([0.92, 0.423], [1, 0.57], [1, 0.72]),
    bendTo([1, 0.88], [0.922, 1], [0.827, 1]),
  ),
}

/**
 * The negative vertical offsets of its entries lift the content towards the wide upper part, the
 * compact one further.
 */
const cutDiamond: Figure = {
  shapeAspectRatio: 1.35,
  contentAspectRatio: 1.52,
  // The flat top keeps half the line width, while the pointed sides and the tip below get more:
  // 2.6, 2, 2.6 and 3 for a line of 4.
  marginByLineWidth: lineWidth => insetsOf(0.65 * lineWidth, 0.5 * lineWidth, 0.65 * lineWidth, 0.75 * lineWidth),
  figure: polygon([0.137, 0], [0.863, 0], [1, 0.267], [0.5, 1], [0, 0.267]),
}

/**
 * Both entries scale almost alike; the compact one is smaller because of its content box. With
 * content of 80 by 45 and base paddings of 10, the outline is about 133 wide instead of 154,
 * before room for the border and any growth to clear the content.
 */
const heart: Figure = {
  shapeAspectRatio: 1.082,
  contentAspectRatio: 1.6,
  figure: closedOutlineFrom(
    [0.5, 0.151],
    bendTo([0.449, 0.06], [0.372, 0], [0.272, 0]),
    bendTo([0.111, 0], [0, 0.142], [0, 0.3264]),
    bendTo([0, 0.623], [0.4206, 0.946], [0.491, 0.994]),
    curveTo({ x: 0.5, y: 1 }, { x: 0.509, y: 0.994 }),
    bendTo([0.5794, 0.946], [1, 0.623], [1, 0.3264]),
    bendTo([1, 0.142], [0.889, 0], [0.728, 0]),
    bendTo([0.628, 0], [0.551, 0.06], [0.5, 0.151]),
  ),
}

/**
 * Shared by both arrows, which add mirrored figures, offsets, margins and anchors. Padded content
 * of 160 by 100 gets an outline at least 224 wide and about 163 high.
 */
const fatArrow = { shapeAspectRatio: 1.378, contentAspectRatio: 1.6, contentScaleFactor: 1.4 }

/** Figures of their own proportions. The compact ones sit closer to their content. */
export const fittedFigures: TopicNodeShapeTable = {
  [TopicShapeClass.Star]: {
    ...aspectFitted({ ...star, contentScaleFactor: 1.88, contentVerticalOffsetRatio: 0.07 }),
    handDrawn: { openJoints: [8, 11, 14] },
  },
  [TopicShapeClass.StarCompact]: compactAspectFitted({
    ...star,
    contentScaleFactor: 2.1,
    contentVerticalOffsetRatio: 0.085,
  }),

  [TopicShapeClass.Shield]: {
    ...aspectFitted({ ...shield, contentScaleFactor: 1.22, contentVerticalOffsetRatio: -0.07 }),
    handDrawn: { openJoints: [0, 2, 4, 6] },
  },
  [TopicShapeClass.ShieldCompact]: compactAspectFitted({
    ...shield,
    contentScaleFactor: 1.35,
    contentVerticalOffsetRatio: -0.07,
  }),

  [TopicShapeClass.Cloud]: {
    ...aspectFitted({ ...cloud, contentScaleFactor: 1.6, contentVerticalOffsetRatio: 0.12 }),
    handDrawn: { openJoints: [0, 2, 4, 6] },
  },
  [TopicShapeClass.CloudCompact]: compactAspectFitted({
    ...cloud,
    contentScaleFactor: 1.9,
    contentVerticalOffsetRatio: 0.05,
  }),

  [TopicShapeClass.CutDiamond]: aspectFitted({
    ...cutDiamond,
    contentScaleFactor: 1.785,
    contentVerticalOffsetRatio: -0.136,
  }),
  [TopicShapeClass.CutDiamondCompact]: compactAspectFitted({
    ...cutDiamond,
    contentScaleFactor: 1.785,
    contentVerticalOffsetRatio: -0.18,
  }),

  [TopicShapeClass.Heart]: {
    ...aspectFitted({ ...heart, contentScaleFactor: 1.483, contentVerticalOffsetRatio: -0.05 }),
    handDrawn: { openJoints: [0, 4] },
  },
  [TopicShapeClass.HeartCompact]: compactAspectFitted({
    ...heart,
    contentScaleFactor: 1.485,
    contentVerticalOffsetRatio: -0.05,
  }),

  // A circle with one square corner.
  [TopicShapeClass.DropCompact]: compactAspectFitted({
    shapeAspectRatio: 1,
    contentAspectRatio: 1,
    contentScaleFactor: Math.SQRT2,
    figure: closedOutlineFrom([0, 0.5], arcTo(0.5, 0), lineTo(1, 0), lineTo(1, 0.5), arcTo(0.5, 1), arcTo(0, 0.5)),
  }),

  // A tag that points to the right.
  [TopicShapeClass.Label]: aspectFitted({
    shapeAspectRatio: 1.858,
    contentAspectRatio: 1.6,
    contentScaleFactor: 1.4,
    contentHorizontalOffsetRatio: -0.1,
    // Only the right side, where the point is, gets more than half the line width.
    marginByLineWidth: lineWidth => insetsOf(0.5 * lineWidth, 0.5 * lineWidth, 0.65 * lineWidth, 0.5 * lineWidth),
    figure: polygon([0, 0], [0, 1], [0.77, 1], [1, 0.5], [0.77, 0]),
  }),

  [TopicShapeClass.LeftArrow]: aspectFitted({
    ...fatArrow,
    contentHorizontalOffsetRatio: 0.1,
    // The tip on the left gets more room than the flat end on the right. The anchor below is
    // mapped through the same inset box as the figure, so it stays at the base of the head.
    marginByLineWidth: lineWidth => insetsOf(0.75 * lineWidth, 1.1 * lineWidth, 0.5 * lineWidth, 1.1 * lineWidth),
    figure: polygon([1, 0.15], [0.43, 0.15], [0.43, 0], [0, 0.5], [0.43, 1], [0.43, 0.85], [1, 0.85]),
    anchor: { x: 0.43, y: 0.5 },
  }),
  [TopicShapeClass.RightArrow]: aspectFitted({
    ...fatArrow,
    contentHorizontalOffsetRatio: -0.1,
    // The left arrow's margins with left and right swapped; a change to one arrow belongs in the
    // other too.
    marginByLineWidth: lineWidth => insetsOf(0.5 * lineWidth, 1.1 * lineWidth, 0.75 * lineWidth, 1.1 * lineWidth),
    figure: polygon([0, 0.15], [0.57, 0.15], [0.57, 0], [1, 0.5], [0.57, 1], [0.57, 0.85], [0, 0.85]),
    anchor: { x: 0.57, y: 0.5 },
  }),
}

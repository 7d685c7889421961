import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { RelativePosition } from './decoration'
import type { HitRequest } from './requests'
import type { TransformList } from './transformList'

/** One thing on a slide. Plain data: slides travel to guests as JSON. */
export type Box =
  TextBox | ImageBox | SvgTemplateBox | ShapeBox | GroupBox | BackgroundShapeBox | BackgroundColorBrickBox

export type BoxContentType = Box['contentType']
export type BoxOfType<Type extends BoxContentType> = Extract<Box, { readonly contentType: Type }>

/** Names what a box shows, not where: boxes of one id on two slides glide from one place to the other. */
export type BoxId = string

interface BoxFrame {
  readonly id: BoxId
  /** With the content type, the classes that style rules select. */
  readonly roles: readonly BoxRole[]
  /** In slide units, from the origin of the parent group. */
  readonly bounds: Rect
  /** From the origin of the slide, before any group is scrolled. */
  readonly absBounds: Rect
  readonly opacity?: number
  readonly transform?: TransformList
  readonly transformOrigin?: string
  /** A CSS filter. */
  readonly filter?: string
  /** What a tap on the box asks for. */
  readonly requestForHit?: HitRequest
}

export type TextAlignment = 'leading' | 'center' | 'trailing'
export type OverflowWrap = 'normal' | 'break-word'

/** Sizes and spacings are CSS lengths. */
export interface TextBox extends BoxFrame {
  readonly contentType: 'text'
  readonly text?: string
  /** A note's cleaned markup, shown in place of the text. */
  readonly html?: string
  readonly fontSize?: string
  readonly lineHeight?: string
  readonly textIndent?: string
  readonly lineCount?: number
  readonly textAlignment?: TextAlignment
  readonly overflowWrap?: OverflowWrap
  readonly fontFamily?: readonly string[]
  readonly fontWeight?: string
  readonly fontStyle?: string
  readonly textColor?: string
  readonly letterSpacing?: string
  readonly textShadow?: string
}

export interface ImageBox extends BoxFrame {
  readonly contentType: 'image'
  readonly imageSource: string
  readonly videoSource?: string
  /** A tap opens the image full screen. */
  readonly zoomable?: boolean
  readonly outlineWidth?: number
  readonly outlineColor?: string
}

/** An icon, drawn in its fill colour. */
export interface SvgTemplateBox extends BoxFrame {
  readonly contentType: 'svg-template'
  readonly svg: string
  readonly fillColor?: string
  readonly borderWidth?: number
  readonly borderRadius?: number
}

export interface ShapeBox extends BoxFrame {
  readonly contentType: 'shape'
  /** Path data, in the coordinates of `viewport`, which by default is the box itself. */
  readonly shapePath?: string
  readonly lineWidth?: number
  readonly strokeColor?: string
  readonly fillColor?: string
  readonly lineCap?: string
  readonly lineJoin?: string
  readonly clipPath?: string
  readonly markerStart?: { readonly size: Size; readonly ref?: Point; readonly path: string }
  readonly viewport?: Rect
  readonly preserveAspectRatio?: string
  /** Drawn as if by hand. */
  readonly rough?: boolean
}

export interface GroupBox extends BoxFrame {
  readonly contentType: 'group'
  /** The first lies lowest. */
  readonly children: readonly Box[]
  /** The size of the placed children, which may exceed the bounds. */
  readonly contentWidth: number
  readonly contentHeight: number
  /** Absent means "hidden". */
  readonly overflow?: 'visible' | 'hidden' | 'scroll'
  /** Downwards when the content is taller than the group, else to the right. */
  readonly scrollOffset?: number
  readonly scrollFaderSize?: number
  readonly bottomScrollFaderOffset?: number
  readonly scrollFaderType?: 'twoStops'
  /** How far one step scrolls. */
  readonly scrollPageLength?: number
  /** False lets the pointer through. */
  readonly mouseInteraction?: boolean
}

/** Its bounds lie at the origin; the transform places it. */
export interface BackgroundShapeBox extends BoxFrame {
  readonly contentType: 'background-shape'
  readonly shapeId: string
  /** SVG markup. */
  readonly content: string
  readonly fillColor?: string
  readonly strokeColor?: string
  readonly clipPath?: string
  readonly relativePosition?: RelativePosition
  readonly privilegedAnimation?: 'bouncing'
}

export interface BackgroundColorBrickBox extends BoxFrame {
  readonly contentType: 'background-color-brick'
  readonly color?: string
  readonly elevation?: 'foreground'
  readonly relativePosition?: RelativePosition
  readonly transitionEasing?: string
}

export type BoxRole =
  | 'title'
  | 'subtopic'
  | 'header'
  | 'headerLine'
  | 'marker'
  | 'label'
  | 'labelBorder'
  | 'note'
  | 'htmlNote'
  | 'callout'
  | 'hyperlink'
  | 'imagePlaceholder'
  | 'primaryImage'
  | 'curlyBrace'
  | 'curlyBraceGroup'
  | 'subtopicListGroup'
  | 'separatorLine'
  | 'treeBranch'
  | 'arrow'
  | 'indicator'
  | 'primaryIndicator'
  | 'bulletDot'
  | 'fishbone'
  | 'fishboneHead'
  | 'fishboneHeadSubtopicLeadingLine'
  | 'timelineMain'
  | 'timelineVertical'
  | 'timelineTimePoint'
  | 'timelineSubtopicLeadingLine'
  | 'topicSecondaryContentDecorGroup'
  | 'backgroundShape'
  | 'backgroundColorBrick'
  | 'watermark'
  /** A subtopic that the talk has not reached. */
  | 'pending'

export function rolesFromFlags(flags: Readonly<Partial<Record<BoxRole, boolean>>>): BoxRole[] {
  return (Object.keys(flags) as BoxRole[]).filter(role => flags[role])
}

import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import type { SlideSizeId } from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { ViewportLength } from './slideGeometry'

// What a theme puts behind the content of its slides.

/** A ratio without a style takes that of the wider slide of its orientation, and last that of "16:9". */
export type StylesByRatio<Style> = Readonly<Partial<Record<SlideSizeId, Style>>>

export interface BackgroundShapeTemplate {
  readonly id: string
  readonly styles: StylesByRatio<BackgroundShapeStyle>
}

export interface BackgroundShapeStyle {
  /** SVG markup; its width and height attributes give the shape's size. */
  readonly content: string
  /** Where the unscaled shape's top left corner lies, or its offset from its anchor. */
  readonly translate?: { readonly x?: ViewportLength; readonly y?: ViewportLength }
  /** Scale and rotation (in degrees) are about the shape's centre. */
  readonly scale?: number
  readonly rotate?: number
  readonly fillColor?: string
  readonly strokeColor?: string
  readonly opacity?: number
  readonly clipPath?: string
  /** Only the slides of the main branches in this group get the shape. */
  readonly groupIndex?: number
  readonly relativePosition?: RelativePosition
  readonly elevation?: 'background'
  readonly privilegedAnimation?: 'bouncing'
}

/** Ties a shape to a box of the slide. */
export interface RelativePosition {
  readonly referenceBoxRole: 'title' | 'subtopic' | 'topicSecondaryContentDecorGroup' | 'contentGroup'
  /** Left and middle by default. */
  readonly referenceAnchor?: { readonly x?: 'left' | 'center' | 'right'; readonly y?: 'top' | 'middle' | 'bottom' }
  /** The first subtopic that gets the shape. */
  readonly relativeIndex?: number
}

/** A solid rectangle, which keeps its id from slide to slide and so grows and shrinks between them. */
export interface BackgroundColorBrick {
  readonly id: string
  readonly styles: StylesByRatio<BackgroundColorBrickStyle>
  /** Is animated in front of the content that moves. */
  readonly elevation?: 'foreground'
  readonly relativePosition?: RelativePosition
  readonly transitionEasing?: string
}

/** In fractions of the slide; without them the brick covers it. */
export interface BackgroundColorBrickStyle {
  readonly offsetRatio?: Point
  readonly sizeRatio?: Size
  readonly color?: string
}

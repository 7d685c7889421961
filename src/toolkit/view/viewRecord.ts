import type { AffineTransform } from '../../basics/geometry/affineTransform'
import type { Insets } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { Size } from '../../basics/geometry/size'
import type { Rgba } from '../color/rgba'
import type {
  FontVariantNumeric,
  LineCapStyle,
  TextAlignment,
  TextDecoration,
  TextLineWrapRule,
} from '../text/textEnums'
import type { TextSpan } from '../text/textSpan'

/**
 * What is drawn, as immutable records: the layout makes trees of them, the SVG layer draws them. A view's x and y are
 * relative to its parent.
 */
export type ViewRecord = GroupView | ShapeView | TextView | ImageView

interface ViewFields {
  /** Unique among all views that one layer shows at a time; it keeps its type while it is shown. */
  readonly id: string
  readonly x?: number
  readonly y?: number
  /** Applied before the offset (x, y). */
  readonly transform?: AffineTransform | null
  readonly width?: number
  readonly height?: number
  /** 0 to 1, 1 by default. */
  readonly opacity?: number
  readonly transitions?: ViewTransitions | null
  readonly classes?: readonly string[] | null
  /** Of several, each falls from the view with those before it. */
  readonly shadow?: ViewShadow | readonly ViewShadow[] | null
  /** Clips the view by the even-odd rule, in its own coordinates. An empty path does not clip. */
  readonly clipPath?: Path | null
  /** For the layout, not drawn: the least width to which the view can be squeezed. */
  readonly minimumWidth?: number
  /** For hit testing, not drawn. */
  readonly hitTestSize?: Size
  /** For the layout, not drawn. */
  readonly paddings?: Insets
}

export interface GroupView extends ViewFields {
  readonly type: 'group'
  /** Later ones are drawn on top. */
  readonly subviews: readonly ViewRecord[]
}

export interface ShapeView extends ViewFields {
  readonly type: 'shape'
  readonly path: Path
  /** Null or absent fills nothing. */
  readonly fillColor?: Rgba | null
  /** Null or absent draws no line. */
  readonly strokeColor?: Rgba | null
  readonly lineWidth?: number | null
  readonly lineCap?: LineCapStyle | null
  readonly dashArray?: readonly number[] | null
  /** Takes the place of the fill color. */
  readonly fillTile?: FillTile | null
}

export interface TextView extends ViewFields {
  readonly type: 'text'
  readonly content: readonly TextSpan[]
  /** Family names, the preferred one first. */
  readonly fontFamily?: readonly string[]
  readonly fontSize?: number
  readonly letterSpacing?: number
  /** 100 to 900, see `FontWeight`. */
  readonly fontWeight?: number
  readonly fontItalic?: boolean
  readonly textColor?: Rgba | null
  readonly textBackgroundColor?: Rgba | null
  readonly textDecoration?: TextDecoration
  readonly textAlignment?: TextAlignment
  /** A multiple of the font size. */
  readonly lineHeight?: number | 'normal'
  readonly fontVariantNumeric?: FontVariantNumeric
  /** "wrap" by default. */
  readonly lineWrap?: TextLineWrapRule
  /** From 1 on, the text is cut after so many lines and ends with an ellipsis. */
  readonly clampedLines?: number | null
  readonly maxWidth?: number | null
  /** A text with a target is drawn as a link. */
  readonly href?: string | null
}

export interface ImageView extends ViewFields {
  readonly type: 'image'
  /** A URL or a data URI. */
  readonly src: string
  /** "stretch" by default. */
  readonly aspectFit?: AspectFit | null
}

export type AspectFit = 'cover' | 'contain' | 'stretch'

export interface ViewShadow {
  readonly offsetX?: number
  readonly offsetY?: number
  readonly blur: number
  readonly color: Rgba
}

/** A pattern that fills a shape: a tile of the given size, repeated. */
export interface FillTile {
  readonly width: number
  readonly height: number
  readonly path?: Path | null
  readonly fillColor?: Rgba | null
  readonly strokeColor?: Rgba | null
  readonly lineWidth?: number | null
  readonly lineCap?: LineCapStyle | null
  /** Drawn into every tile. */
  readonly views?: readonly (ImageView | TextView | ShapeView)[] | null
}

/** How the opacity of a view changes when it appears, changes and goes. Durations are in milliseconds. */
export interface ViewTransitions {
  readonly opacity?: {
    readonly enter?: { readonly from: number; readonly duration: number; readonly easing?: Easing }
    readonly update?: { readonly duration: number; readonly easing?: Easing }
    readonly exit?: { readonly to: number; readonly duration: number; readonly easing?: Easing }
  }
}

export type Easing = 'linear' | 'easeIn' | 'easeOut' | 'easeInOut'

/** Fields that override those of a shown view of the same id and type, without a full render. */
export type ViewPatch = PatchOf<GroupView> | PatchOf<ShapeView> | PatchOf<TextView> | PatchOf<ImageView>

type PatchOf<V extends ViewRecord> = Pick<V, 'id' | 'type'> & Partial<V>

/** What a line or fill pattern makes of a path; its color comes from the element. */
export interface LineDrawing {
  readonly kind: 'fill' | 'stroke'
  readonly path: Path
  readonly lineWidth?: number
  readonly lineCap?: LineCapStyle
  readonly dashArray?: readonly number[]
}

import type { Insets } from '../../basics/geometry/insets'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { TextRange } from '../../toolkit/text/textRange'
import type { TextAttributes, TextSpan } from '../../toolkit/text/textSpan'
import type { ModifierKeys } from '../../toolkit/vocabulary/modifierKeys'
import type { ClipboardItem } from './clipboardItem'

/**
 * What a person's input asks for, in the order of the input. Interpreters of events give positions in viewport
 * coordinates; the viewport turns them into content coordinates before a request is handled.
 */
export type EditRequest =
  | PointerRequest
  | ItemsRequest
  | {
      readonly kind:
        | 'aimOut'
        | 'dragEnd'
        | 'dragOut'
        | 'moveUp'
        | 'moveDown'
        | 'moveLeft'
        | 'moveRight'
        | 'cancel'
        | 'finish'
        | 'textSelectionChangePointerDown'
        // The sheet has been laid out anew.
        | 'layout'
    }
  | {
      readonly kind: 'input'
      readonly text: string
      readonly textSpans: readonly TextSpan[]
      readonly defaultAttributes: TextAttributes
      readonly selection: TextRange | null
    }
  | { readonly kind: 'selectionChange'; readonly selection: TextRange }
  | { readonly kind: 'textSelectionChangePointerUp'; readonly selection: TextRange | null }
  | { readonly kind: 'textSelectionChangePointerUp'; readonly canceled: true }

export type PointerType = 'mouse' | 'touch' | 'pen'

type PointerFields = Point & ModifierKeys & { readonly pointerType: PointerType }

/**
 * "aim" is the pointer over something, "reach" the press or its like on touch screens. "lift", "drag" and "drop" are
 * the parts of a drag.
 */
export type PointerRequest = PointerFields & {
  readonly kind: 'aim' | 'reach' | 'tap' | 'singleTap' | 'doubleTap' | 'lift' | 'drag' | 'drop'
}

/** A drag from outside the page. */
export type ItemsRequest = PointerFields & {
  readonly kind: 'drag'
  readonly items: readonly ClipboardItem[]
}

/** What the viewport is asked to show. Positions are in viewport coordinates unless said otherwise. */
export type ViewportRequest =
  | { readonly kind: 'startViewportGesture'; readonly pointerLocation: Point }
  | {
      readonly kind: 'changeViewportGesture'
      readonly pointerLocation: Point
      /** Relative to the start of the gesture; 1 while it only pans. */
      readonly magnifyingScale: number
    }
  | { readonly kind: 'endViewportGesture' }
  | { readonly kind: 'adaptToViewportLocationChange'; readonly viewportLocation: Point }
  | { readonly kind: 'adaptToViewportSizeChange'; readonly viewportSize: Size }
  | { readonly kind: 'adaptToContentBoundsChange'; readonly contentBounds: Rect }
  | { readonly kind: 'adaptToViewportInsetsChange'; readonly viewportInsets: Insets }
  | {
      readonly kind: 'reveal'
      readonly viewportArea: Rect
      /** The part of the missing way that the viewport goes; all of it when absent. */
      readonly constraintRatio?: number
    }
  | {
      readonly kind: 'reveal'
      /** In content coordinates. */
      readonly area: Rect
      readonly smooth?: boolean
      readonly constraintRatio?: number
    }
  | {
      readonly kind: 'centerOn'
      /** In content coordinates. */
      readonly preferredVisibleAreaCenter: Point
      readonly preferredZoomScale?: number
    }
  | { readonly kind: 'fitContent'; readonly margins: Insets }

import type { Rect } from '../../basics/geometry/rect'
import type { ReadableTextColor } from '../../layout/style/colors/readableTitleColors'
import type { TextView } from '../../toolkit/view/viewRecord'

/**
 * Where the text input lies, in content coordinates, and how it looks. Its `content` is only read when an edit begins,
 * which is whenever the view becomes active or an active one has a new id.
 */
export type TextInputView = TextView &
  Rect & {
    /** False for the unseen input that waits over a selected object for the first key. */
    readonly active: boolean
    /** The edit has been committed and waits for the layout. */
    readonly readonly?: boolean
    /** The edit begins with the `placeholder`, fully selected, in place of the content. */
    readonly titleUnedited?: boolean
    readonly placeholder?: string
    /** The colors of runs that have a background but no color of their own. */
    readonly derivedTextColors?: readonly ReadableTextColor[]
  }

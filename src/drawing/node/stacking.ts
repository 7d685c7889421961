import { type Size, stackedLengthOf } from '../../basics/geometry/size'
import type { SizedView } from '../../layout/figures/topicNode'
import { TextAlignment } from '../../toolkit/text/textEnums'
import type { GroupView } from '../../toolkit/view/viewRecord'

/** A group that is as large as its content. */
export type StackView = GroupView & Size & { readonly minimumWidth: number }

export interface StackItem {
  /** An absent view drops out together with its gap. */
  readonly view: SizedView | null
  /** To the next view; nothing follows the last one. */
  readonly gap?: number
}

interface PresentItem extends StackItem {
  readonly view: SizedView
}

/** Views one below the other; null when there is none. A width that is asked for counts where it is the larger one. */
export function stackViewsVertically(
  items: readonly StackItem[],
  {
    align = TextAlignment.Left,
    preferredWidth = null,
    id,
  }: { readonly align?: TextAlignment; readonly preferredWidth?: number | null; readonly id?: string } = {},
): StackView | null {
  const present = items.filter(isPresent)
  if (present.length === 0) return null
  const width = present.reduce((widest, { view }) => Math.max(widest, view.width), preferredWidth ?? 0)
  let y = 0
  let height = 0
  let gapAbove = 0
  const subviews = present
    .filter(({ view }) => view.height !== 0)
    .map(({ view, gap = 0 }) => {
      const placed = { ...view, x: (width - view.width) * SHARE_OF_ROOM_BEFORE[align], y }
      height += gapAbove + view.height
      y += view.height + gap
      gapAbove = gap
      return placed
    })
  const minimumWidth = subviews.reduce((widest, view) => Math.max(widest, view.minimumWidth ?? 0), 0)
  return { id: id ?? idOfStack(present), type: 'group', width, height, minimumWidth, subviews }
}

const SHARE_OF_ROOM_BEFORE: Readonly<Record<TextAlignment, number>> = { left: 0, center: 0.5, right: 1 }

/** Views side by side, their middles on one line; null when there is none. */
export function stackViewsHorizontally(
  items: readonly (StackItem & {
    /** Moves the view down; the stack doesn't grow for it. */
    readonly topOffset?: number
  })[],
  { id }: { readonly id?: string } = {},
): StackView | null {
  const present = items.filter(isPresent)
  if (present.length === 0) return null
  const height = Math.max(...present.map(({ view }) => view.height))
  let x = 0
  const subviews = present
    .filter(({ view }) => view.width !== 0)
    .map(({ view, gap = 0, topOffset = 0 }) => {
      const placed = { ...view, x, y: topOffset + (height - view.height) / 2 }
      x += view.width + gap
      return placed
    })
  return {
    id: id ?? idOfStack(present),
    type: 'group',
    width: stackedLengthOf(present.map(({ view, gap }) => ({ length: view.width, margin: gap }))),
    height,
    minimumWidth: stackedLengthOf(present.map(({ view, gap }) => ({ length: view.minimumWidth ?? 0, margin: gap }))),
    subviews,
  }
}

function isPresent<Item extends StackItem>(item: Item): item is Item & PresentItem {
  return item.view !== null
}

/** The ids of the views, the last one first. */
function idOfStack(items: readonly PresentItem[]): string {
  return items.reduceRight((id, { view }) => `${id}${view.id}:`, '')
}

// What our Markdown says beyond the common language, for the writer and the reader alike.

/** The language of a fence that holds a planned task as JSON. */
export const TASK_INFO_LANGUAGE = 'korva-task-info'

/** How the comments begin that carry what Markdown has no form for. A text follows, and then " -->". */
export const CommentStart = {
  /** The zone's title. */
  Zone: '<!-- Zone: ',
  ZoneEnd: '<!-- Zone End: ',
  /** {"x", "y", "w", "h"} */
  ZoneGeometry: '<!-- ::korva-zone:',
  /** {"x", "y"} of a floating topic. */
  Position: '<!-- ::korva-pos:',
} as const
export type CommentStart = (typeof CommentStart)[keyof typeof CommentStart]

const COMMENT_END = ' -->'

export const commentOf = (start: CommentStart, text: string): string => start + text + COMMENT_END

/** The text of the first comment of that kind in the HTML; null without one, or with an empty one. */
export function textOfComment(start: CommentStart, html: string): string | null {
  const index = html.indexOf(start)
  if (index < 0) return null
  const end = html.indexOf(COMMENT_END, index + start.length + 1)
  return end < 0 ? null : html.slice(index + start.length, end)
}

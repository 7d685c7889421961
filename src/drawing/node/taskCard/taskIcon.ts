/*
 * Makes the images of a task card, all in the one size that the view attributes give. Icons are
 * requested from the layout instruments in the topic's two colors, while an avatar comes with its
 * own source and is clipped to an ellipse. Both end in the same helper, which builds the id.
 */
import { pathForEllipseInRect } from '../../../basics/geometry/path'
import type { Size } from '../../../basics/geometry/size'
import type { LayoutInstruments } from '../../../layout/engine/instruments'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import { hexColorOf } from '../../../layout/style/styleValues'
import type { ImageView } from '../../../toolkit/view/viewRecord'
import { TaskButtonImageAppearance } from '../../../toolkit/vocabulary/imageSources'

export interface TaskIconOptions {
  readonly viewAttributes: Pick<TopicViewAttributes, 'taskIconImageSize' | 'taskIconFrontColor' | 'taskIconBackColor'>
  readonly layoutInstruments: Pick<LayoutInstruments, 'sourceForTaskImage'>
}

export type TaskIconView = ImageView & Size & { readonly minimumWidth: number }

/** A picture of the task card in the topic's colors. The key tells equal ones apart. */
export function makeTaskIconView(
  topicId: string,
  appearance: TaskButtonImageAppearance,
  key: string,
  { viewAttributes, layoutInstruments }: TaskIconOptions,
): TaskIconView | null {
  const { taskIconFrontColor, taskIconBackColor, taskIconImageSize } = viewAttributes
  const src = layoutInstruments.sourceForTaskImage(appearance, {
    frontColor: hexColorOf(taskIconFrontColor),
    backColor: hexColorOf(taskIconBackColor),
  })
  // Without a source there is no view, so callers have to cope with null here, though not for
  // avatars.
  return src === null ? null : iconView(topicId, appearance, key, src, taskIconImageSize)
}

/** The picture of a member in a circle. */
export function makeAvatarView(
  topicId: string,
  key: string,
  src: string,
  { taskIconImageSize }: Pick<TopicViewAttributes, 'taskIconImageSize'>,
): TaskIconView {
  // The clip path starts at 0, 0 because it counts from the image's own corner. A size of 20 by 20
  // gives a circle, unequal sides an oval.
  return {
    ...iconView(topicId, TaskButtonImageAppearance.TaskAvatar, key, src, taskIconImageSize),
    aspectFit: 'cover',
    clipPath: pathForEllipseInRect({ x: 0, y: 0, ...taskIconImageSize }),
  }
}

function iconView(
  topicId: string,
  appearance: TaskButtonImageAppearance,
  key: string,
  src: string,
  { width, height }: Size,
): TaskIconView {
  // Two icons of one topic with the same appearance get the same id unless their keys differ.
  const id = `planned-task-icon:${topicId}:${appearance}:${key}`
  return { id, type: 'image', src, width, height, minimumWidth: width }
}

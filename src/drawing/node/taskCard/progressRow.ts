/*
 * Draws the progress of a task as a bar with its rounded percentage to the right. The text is
 * measured first, because the bar takes the width that is left.
 */
import { pathForRect, pathForRoundedRect } from '../../../basics/geometry/path'
import type { TopicModelAttributes } from '../../../layout/figures/topicFigure'
import { TextAlignment } from '../../../toolkit/text/textEnums'
import { type StackView, stackViewsHorizontally } from '../stacking'
import type { SubContentOptions } from '../subContent/notesBlock'
import { makeSubContentTextView } from '../subContent/textLine'

const BAR_HEIGHT = 6
const SHORTEST_BAR = 50
const GAP = 8

/** A bar that fills the width, with the percentage at its end. */
export function makeTaskProgressRow(
  topicId: string,
  { taskProgress }: Pick<TopicModelAttributes, 'taskProgress'>,
  width: number,
  { viewAttributes, layoutInstruments }: Pick<SubContentOptions, 'viewAttributes' | 'layoutInstruments'>,
): StackView | null {
  // Without a progress there is no text, and the bar, drawn empty, gets the whole width.
  const percentage = makeSubContentTextView(
    topicId,
    taskProgress === null ? null : `${Math.round(taskProgress * 100)}%`,
    { viewIdKey: 'task-progress', textAlignment: TextAlignment.Right, viewAttributes, layoutInstruments },
  )
  // At a width of 200, a percentage 15 wide leaves 200 - 15 - 8 = 177. Below 50 the bar stops
  // shrinking, and the row becomes wider than asked for.
  const barWidth = Math.max(SHORTEST_BAR, width - (percentage ? percentage.width + GAP : 0))
  const bar = makeProgressBar(topicId, taskProgress ?? 0, barWidth, viewAttributes)
  return stackViewsHorizontally([{ view: bar, gap: GAP }, { view: percentage }])
}

/**
 * The filled part is a plain rectangle clipped to the rounded track, so its left end follows the
 * curve even at a small progress, while its right end stays straight. Half of a bar 177 wide is
 * filled up to 88.5.
 */
function makeProgressBar(
  topicId: string,
  progress: number,
  width: number,
  {
    subContentCellBackgroundColor,
    subContentTextColor,
  }: Pick<SubContentOptions['viewAttributes'], 'subContentCellBackgroundColor' | 'subContentTextColor'>,
): StackView {
  const id = `topic-task-progress-bar-view:${topicId}`
  const frame = { x: 0, y: 0, width, height: BAR_HEIGHT }
  const track = pathForRoundedRect(frame, BAR_HEIGHT / 2)
  return {
    id,
    type: 'group',
    width,
    height: BAR_HEIGHT,
    minimumWidth: SHORTEST_BAR,
    subviews: [
      { id: `${id}:total`, type: 'shape', ...frame, path: track, fillColor: subContentCellBackgroundColor },
      {
        id: `${id}:current`,
        type: 'shape',
        ...frame,
        path: pathForRect({ ...frame, width: width * progress }),
        fillColor: { ...subContentTextColor, a: 0.4 },
        clipPath: track,
      },
    ],
  }
}

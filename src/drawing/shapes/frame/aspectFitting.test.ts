import { expect, it } from 'vitest'
import { insetsOf } from '../../../basics/geometry/insets'
import { pathForRect } from '../../../basics/geometry/path'
import { controlBoundsOfPath } from '../../../basics/geometry/pathWalk'
import { aspectFitted, compactAspectFitted } from './aspectFitting'
import { describeTopicNodeShape, type ShapeSetting } from './topicNodeShape'

const fitting = {
  shapeAspectRatio: 2,
  contentAspectRatio: 1,
  contentScaleFactor: 1.5,
  contentVerticalOffsetRatio: 0.1,
  figure: pathForRect({ x: 0, y: 0, width: 1, height: 1 }),
}

const settingOf = (width: number, height: number, customWidth: number | null = null): ShapeSetting => ({
  contentSize: { width, height },
  basePaddings: insetsOf(10),
  lineWidth: 2,
  isBorderHandDrawn: false,
  nodeFillPattern: 'solid',
  nodeBorderLinePattern: 'solid',
  borderOpacity: 1,
  primaryClass: 'subTopic',
  hasCustomWidth: customWidth !== null,
})

it('scales an outline of fixed proportions around the padded content', () => {
  // The padded content of 100 by 40 is raised to 100 by 100: the outline is 150 by 75, and 1 more on each side.
  const { paddings, path } = describeTopicNodeShape({ ...aspectFitted(fitting) }, settingOf(80, 20))
  expect(controlBoundsOfPath(path)).toEqual({ x: 1, y: 1, width: 152, height: 77 })
  expect(paddings.left).toBeCloseTo(37)
  expect(paddings.right).toBeCloseTo(37)
  // The middle of the content lies a tenth of the outline's height below that of the outline.
  expect(paddings.top - paddings.bottom).toBeCloseTo(15)
})

it('keeps a compact outline at the size of the content, unless the user has set a width or text would stick out', () => {
  const widthOf = (setting: ShapeSetting) => {
    const compact = compactAspectFitted({ ...fitting, shapeAspectRatio: 1, contentScaleFactor: 2 })
    const { left, right } = describeTopicNodeShape(compact, setting).paddings
    return left + setting.contentSize.width + right
  }
  // A square of the same area has a side of 60.
  expect(widthOf(settingOf(80, 45))).toBeCloseTo(2 * 60 + 24)
  expect(widthOf(settingOf(80, 45, 200))).toBeCloseTo(2 * 80 + 24)
  // 2 more lie between the text and the border.
  expect(widthOf(settingOf(200, 10))).toBeCloseTo(200 + 2 * (2 + 1) + 4)
})

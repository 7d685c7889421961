/*
 * Picks the view class for a box by its content type. A group's view gets this same function as
 * its maker, so nested groups build their children by the same rule. The switch has no default, so
 * under strict type checks a new content type without a case fails to compile.
 */
import type { Box } from '../../../slides/records/box'
import type { View } from '../view'
import { BackgroundColorBrickBoxView, BackgroundShapeBoxView } from './backgroundBoxViews'
import type { BoxView } from './boxView'
import { GroupBoxView } from './groupBoxView'
import { ImageBoxView, SvgTemplateBoxView } from './pictureBoxViews'
import { ShapeBoxView } from './shapeBoxView'
import { TextBoxView } from './textBoxView'

export function makeBoxView(superview: View, box: Box): BoxView {
  switch (box.contentType) {
    case 'text':
      return new TextBoxView({ superview, box })
    case 'shape':
      return new ShapeBoxView({ superview, box })
    case 'group':
      return new GroupBoxView({ superview, box }, makeBoxView)
    case 'image':
      return new ImageBoxView({ superview, box })
    case 'svg-template':
      return new SvgTemplateBoxView({ superview, box })
    case 'background-shape':
      return new BackgroundShapeBoxView({ superview, box })
    case 'background-color-brick':
      return new BackgroundColorBrickBoxView({ superview, box })
  }
}

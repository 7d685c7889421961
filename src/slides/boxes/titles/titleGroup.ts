import { cssPx } from '../../../toolkit/svg/cssText'
import type { TopicAttributes, TopicMarker } from '../../content/topicContentProvider'
import type {
  Box,
  BoxRole,
  GroupBox,
  ImageBox,
  OverflowWrap,
  SvgTemplateBox,
  TextAlignment,
  TextBox,
} from '../../records/box'
import { hyperlinkBoxId, imageBoxId, markerBoxId, titleBoxId, titleTextBoxId } from '../../records/boxIds'
import type { HitRequest } from '../../records/requests'
import { type MeasuringOptions, measureTextBox, type TextMeasurement } from '../../text/textMeasurer'
import {
  makeGroupBox,
  makeIconBox,
  makeImageBox,
  makeTextBox,
  moveTo,
  scrollFaderOf,
  withMeasurement,
} from '../boxMakers'
import { hyperlinkIconSvg, imagePlaceholderSvg } from '../icons'
import type { LayoutContext } from '../layoutContext'

export interface TitleGroupOptions {
  readonly maxWidth: number
  /** Also the side of each marker and icon. */
  readonly fontSize: number
  readonly markerRightMargin: number
  readonly traillingIconLeftMargin: number
  /** In pixels; by default it goes with the font size. */
  readonly lineHeight?: number
  readonly textAlignment?: TextAlignment
  readonly overflowWrap?: OverflowWrap
  /** "image" shows an icon when there is neither text nor a marker. */
  readonly placeholder?: 'image' | 'none'
  /** A taller title scrolls. */
  readonly maxHeight?: number
  readonly scrollFaderSize?: number
  readonly disallowShortTrailingLine?: boolean
  readonly textRoles?: readonly BoxRole[]
  readonly groupRoles?: readonly BoxRole[]
  readonly requestForHit?: HitRequest
}

export interface TitleGroup {
  readonly groupBox: GroupBox
  readonly textBox: TextBox
  readonly markerImageBoxes: readonly ImageBox[]
  readonly textMeasurement: TextMeasurement
  /** What the text was measured with. */
  readonly measuringOptions: MeasuringOptions
  readonly imagePlaceholderBox: SvgTemplateBox | null
}

/**
 * A title, or a cut of it, with its markers before the first word and its link's icon after the last.
 *
 *   ◼ ◼ The first line is indented,
 *   the others are not ➚
 */
export function layoutTitleGroup(
  context: LayoutContext,
  topic: Pick<TopicAttributes, 'id' | 'title' | 'hyperlink'>,
  text: string,
  markers: readonly TopicMarker[],
  options: TitleGroupOptions,
): TitleGroup {
  const { id, title, hyperlink } = topic
  const { fontSize, maxWidth, markerRightMargin, traillingIconLeftMargin, disallowShortTrailingLine } = options
  const square = { width: fontSize, height: fontSize }
  const markerPitch = fontSize + markerRightMargin

  const unmeasured = makeTextBox(context, {
    id: titleTextBoxId(id),
    roles: options.textRoles,
    text,
    fontSize,
    textIndent: cssPx(markerPitch * markers.length),
    lineHeight: cssPx(options.lineHeight) || undefined,
    // Any other alignment would push the text beneath the icon that follows it.
    textAlignment: hyperlink ? 'leading' : (options.textAlignment ?? (markers.length > 0 ? 'leading' : undefined)),
    overflowWrap: options.overflowWrap,
  })
  const traillingIconSize = hyperlink ? square : undefined
  const measuringOptions = { maxWidth, traillingIconSize, traillingIconLeftMargin, disallowShortTrailingLine }
  const textMeasurement = measureTextBox(context.measurer, unmeasured, measuringOptions)
  const textBox = withMeasurement(unmeasured, textMeasurement)
  const { lineHeight, traillingIconOffset } = textMeasurement
  const inset = (lineHeight - fontSize) / 2

  const markerImageBoxes = markers.map(({ imageSource }, index) =>
    makeImageBox(context, {
      id: markerBoxId(id, index),
      roles: ['marker'],
      bounds: { x: index * markerPitch, y: inset, ...square },
      imageSource,
    }),
  )
  const children: Box[] = [textBox, ...markerImageBoxes]

  const imagePlaceholderBox =
    options.placeholder === 'image' && text === '' && markers.length === 0
      ? makeIconBox(context, {
          id: imageBoxId(id),
          roles: ['imagePlaceholder'],
          bounds: { x: inset, y: inset, ...square },
          svg: imagePlaceholderSvg,
        })
      : null
  const placeholderWidth = imagePlaceholderBox ? lineHeight : 0
  if (imagePlaceholderBox) children.push(imagePlaceholderBox)

  // The text was measured with its icon, but without the placeholder that comes before that.
  const iconShift = hyperlink && imagePlaceholderBox ? placeholderWidth + traillingIconLeftMargin : 0
  if (hyperlink && traillingIconOffset) {
    const icon = makeIconBox(context, {
      id: hyperlinkBoxId(id),
      roles: ['hyperlink'],
      bounds: square,
      svg: hyperlinkIconSvg(hyperlink.type),
      requestForHit: { type: 'hyperlink', href: hyperlink.href, topicId: id, title },
    })
    children.push(moveTo(icon, traillingIconOffset.x + iconShift, traillingIconOffset.y - (icon.borderWidth ?? 0)))
  }

  const textWidth = textMeasurement.width + iconShift
  const width = Math.max(textWidth, markers.length * markerPitch - markerRightMargin, placeholderWidth)
  const contentHeight = Math.max(textMeasurement.height, lineHeight)
  const height = Math.min(contentHeight, options.maxHeight ?? Infinity)
  const groupBox = makeGroupBox(context, {
    id: titleBoxId(id),
    roles: options.groupRoles,
    bounds: { width, height },
    children,
    contentHeight,
    overflow: height < contentHeight ? 'scroll' : 'visible',
    ...scrollFaderOf(context, options.scrollFaderSize),
    requestForHit: options.requestForHit,
  })
  return { groupBox, textBox, markerImageBoxes, textMeasurement, measuringOptions, imagePlaceholderBox }
}

/** How far the middle of a title's first line lies below the top of its group. */
export function halfFirstLineHeight(title: Box): number {
  const text = title.contentType === 'group' ? title.children.find(child => child.contentType === 'text') : null
  return (text?.lineCount ? text.bounds.height / text.lineCount : title.bounds.height) / 2
}

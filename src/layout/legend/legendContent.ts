/*
 * Turns the legend's attributes into placed views for its content. Icons and texts are built for
 * each marker item first, then joined into lines that a running y stacks downwards; when no line
 * results, a placeholder picture and a hint take their place. Positions are relative to the
 * content group, which stays at 0, 0 until the caller moves it. Text sizes come from `measured`,
 * which the title's layout uses too.
 */
import { pathForOval } from '../../basics/geometry/path'
import type { Size } from '../../basics/geometry/size'
import { TextLineWrapRule } from '../../toolkit/text/textEnums'
import { ensureVisibleTextContent } from '../../toolkit/text/textSpan'
import type { ImageView, TextView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { LegendContent, LegendItem, LegendViewAttributes } from '../figures/legendFigure'
import type { RunContext } from '../figures/runContext'
import type { PlacedGroupView } from '../figures/topicNode'

type TextContext = Pick<RunContext, 'instruments'>

const CONTENT_ID = 'legend-content'
const LEAST_NAME_WIDTH = 100
const GREATEST_NAME_WIDTH = 200

/** One line for each marker of the sheet, or a picture and a hint where there is none. */
export function layoutLegendContent(context: TextContext, attributes: LegendViewAttributes): LegendContent {
  // The order of `sortedItems` is the order of the lines: neither the filter nor the maps, which
  // keep insertion order, change it.
  const items = attributes.sortedItems.filter(({ kind }) => kind === 'marker')
  // The views are found again by item id, so ids have to be unique within the list.
  const iconViews = new Map(items.map(item => [item.id, iconViewOf(item, attributes)]))
  const textViews = new Map(items.map(item => [item.id, textViewOf(item, attributes, context)]))
  const itemViews = new Map<string, PlacedGroupView>()
  const { contentPaddings, spacingBetweenItems } = attributes
  let y = contentPaddings.top
  let width = 0
  for (const { id } of items) {
    const icon = iconViews.get(id)
    const text = textViews.get(id)
    if (!icon || !text) continue
    const itemView = { ...itemViewOf(id, icon, text, attributes), x: contentPaddings.left, y }
    itemViews.set(id, itemView)
    // After the last line `y` stands one spacing too far down, which the height below takes back:
    // two lines of 28 with a spacing of 4 leave it at 64, and the content is 60 high.
    y += itemView.height + spacingBetweenItems
    width = Math.max(width, itemView.width)
  }
  // The empty case has to be split off, since without any line there would be no spacing to take
  // back.
  const contentView: PlacedGroupView =
    itemViews.size === 0
      ? layoutEmptyContent(context, attributes)
      : {
          id: CONTENT_ID,
          type: 'group',
          subviews: [...itemViews.values()],
          x: 0,
          y: 0,
          width: contentPaddings.left + width + contentPaddings.right,
          height: y - spacingBetweenItems + contentPaddings.bottom,
        }
  return { iconViews, textViews, itemViews, contentView }
}

/**
 * The clip path is in the icon's own coordinates: a size of 18 gives a circle of radius 9 around
 * 9, 9.
 */
function iconViewOf({ id, imageSource }: LegendItem, { itemIconSize: size }: LegendViewAttributes): ImageView & Size {
  return {
    id: `legend-item-icon:${id}`,
    type: 'image',
    src: imageSource,
    width: size,
    height: size,
    aspectFit: 'cover',
    clipPath: pathForOval({ x: size / 2, y: size / 2 }, size / 2),
  }
}

function textViewOf({ id, name }: LegendItem, attributes: LegendViewAttributes, context: TextContext): TextView & Size {
  const view = measured(context, {
    id: `legend-item-text:${id}`,
    type: 'text',
    content: [{ text: name }],
    fontFamily: attributes.itemTextFontFamily,
    fontSize: attributes.itemTextFontSize,
    fontItalic: attributes.itemTextFontItalic,
    fontWeight: attributes.itemTextFontWeight,
    textColor: attributes.itemTextColor,
    lineWrap: TextLineWrapRule.NowrapEllipsis,
  })
  // Short names still take the least width and long ones are held at the greatest, where the
  // ellipsis rule applies: a measured 28 becomes 100, 280 becomes 200, and 150 stays.
  return { ...view, width: Math.min(Math.max(view.width, LEAST_NAME_WIDTH), GREATEST_NAME_WIDTH) }
}

/** Icon and text side by side, both in the middle of the line. */
function itemViewOf(
  id: string,
  icon: ImageView & Size,
  text: TextView & Size,
  { itemPaddings: { left, top, right, bottom }, spacingBetweenItemIconAndText: spacing }: LegendViewAttributes,
): Omit<PlacedGroupView, 'x' | 'y'> {
  // The taller of the two sets the height and the other is centred in it: an icon of 18 beside a
  // text of 14, with a top padding of 5, puts the text at y = 5 + 2 = 7.
  const height = Math.max(icon.height, text.height)
  const textX = left + icon.width + spacing
  return {
    id: `legend-item:${id}`,
    type: 'group',
    subviews: [
      { ...icon, x: left, y: top + (height - icon.height) / 2 },
      { ...text, x: textX, y: top + (height - text.height) / 2 },
    ],
    width: textX + text.width + right,
    height: top + height + bottom,
  }
}

/**
 * Stacks the picture above the hint and centres both on the wider of them. `height` counts from
 * below the top padding, so the paddings are added only when placing and at the end.
 */
function layoutEmptyContent(context: TextContext, attributes: LegendViewAttributes): PlacedGroupView {
  const { left, top, right, bottom } = attributes.emptyContentPaddings
  const { emptyContentImageSource: src, emptyContentDescriptionText: text, emptyContentImageSize } = attributes
  const image: (ImageView & Size) | null =
    src === null ? null : { id: 'legend-empty-content-image', type: 'image', src, ...emptyContentImageSize }
  // An empty text is left out only beside a picture. Without one it is measured all the same, so
  // the content holds at least one view.
  const description =
    text === '' && image
      ? null
      : measured(context, {
          id: 'legend-empty-content-description-text',
          type: 'text',
          content: [{ text }],
          fontFamily: attributes.emptyContentDescriptionFontFamily,
          fontSize: attributes.emptyContentDescriptionFontSize,
          fontItalic: attributes.emptyContentDescriptionFontItalic,
          fontWeight: attributes.emptyContentDescriptionFontWeight,
          textColor: attributes.emptyContentDescriptionTextColor,
          textAlignment: attributes.emptyContentDescriptionTextAlignment,
        })

  const width = Math.max(image?.width ?? 0, description?.width ?? 0)
  const subviews: ViewRecord[] = []
  let height = 0
  if (image) {
    subviews.push({ ...image, x: left + (width - image.width) / 2, y: top })
    height = image.height
  }
  if (description) {
    // The gap belongs between the two, so a hint without a picture starts right at the top
    // padding.
    if (image) height += attributes.spacingBetweenEmptyContentImageAndDescriptionText
    // As wide as the content, so that its alignment centres it.
    subviews.push({ ...description, x: left, y: top + height, width })
    height += description.height
  }
  return {
    id: CONTENT_ID,
    type: 'group',
    subviews,
    x: 0,
    y: 0,
    width: left + width + right,
    height: top + height + bottom,
  }
}

/**
 * The measured size is spread last and so wins over a width or height the view already had. What
 * `ensureVisibleTextContent` returns is used for measuring only; the view is passed on with its
 * own content.
 */
export function measured({ instruments }: TextContext, view: TextView): TextView & Size {
  return { ...view, ...instruments.measureText(ensureVisibleTextContent(view)) }
}

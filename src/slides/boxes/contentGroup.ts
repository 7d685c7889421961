/*
 * Builds the column of a topic slide from its picture, callout, title, labels and note. The
 * callout and note are made and measured here, then handed in with the other parts to be stacked
 * in one group. Stacking reads nothing but the bounds of each part, so every part must have its
 * final size beforehand. A column that is too tall keeps its full content height and scrolls
 * within the allowed one.
 */
import { compactMap } from '../../basics/existence'
import type { Insets } from '../../basics/geometry/insets'
import type { TopicAttributes } from '../content/topicContentProvider'
import type { GroupBox, ImageBox, TextAlignment, TextBox } from '../records/box'
import { calloutBoxId, contentGroupBoxId, noteBoxId } from '../records/boxIds'
import { isPortrait } from '../records/slideGeometry'
import { measureHtmlBox } from '../text/textMeasurer'
import type { LayoutTraits } from '../themes/slideStyles'
import { makeGroupBox, makeTextBox, measuredTextBox, scrollFaderOf, withMeasurement } from './boxMakers'
import { flowAlignmentOf, flowBoxes } from './flow'
import type { LayoutContext } from './layoutContext'
import { presentableNote } from './noteMarkup'

/**
 * A new text box has no size, so it is measured before it is returned; unmeasured, it would take
 * up no room in the column.
 */
export function layoutCalloutText(context: LayoutContext, topicId: string, text: string, maxWidth: number): TextBox {
  const box = makeTextBox(context, {
    id: calloutBoxId(topicId),
    roles: ['callout'],
    text,
    fontSize: context.metrics.topicSlideCalloutFontSize,
    overflowWrap: 'break-word',
  })
  return measuredTextBox(context, box, maxWidth)
}

export function layoutNote(
  context: LayoutContext,
  { id, note }: TopicAttributes,
  maxWidth: number,
  contentPrincipal?: LayoutTraits['contentPrincipal'],
): TextBox {
  // Built even when there is HTML: its themed text colour is needed to prepare the markup, and it
  // is the fallback when no presentable markup results. Without a note, a box with undefined text
  // still comes back, so it is up to the caller whether to show it.
  const plain = makeTextBox(
    context,
    {
      id: noteBoxId(id),
      roles: ['note', 'htmlNote'],
      text: note?.plainText,
      fontSize: context.metrics.topicSlideNoteFontSize,
      overflowWrap: 'break-word',
    },
    { contentPrincipal },
  )
  const surroundings = {
    // Half of the slide is for the text.
    pictureLimits: { width: maxWidth, height: context.contentHeight / 2 },
    background: context.slide.backgroundColor,
    textColor: plain.textColor,
    isOverPicture: context.slide.imagePlacement === 'full',
  }
  const html = note?.html && presentableNote(note.html, surroundings)
  if (!html) return measuredTextBox(context, plain, maxWidth)
  // The plain text stays in the box beside the markup, but the size is taken from the markup,
  // whose layout can differ.
  const box = { ...plain, html }
  return withMeasurement(box, measureHtmlBox(context.measurer, box, maxWidth))
}

export interface ContentParts {
  readonly imageBox?: ImageBox | null
  readonly calloutTextBox?: TextBox | null
  readonly titleGroup?: GroupBox | null
  readonly labelListGroupBox?: GroupBox | null
  readonly noteTextBox?: TextBox | null
}

export interface ContentGroupOptions {
  readonly maxWidth: number
  /** A taller column scrolls. */
  readonly maxHeight: number
  /**
   * Counted in the size of the column, and so also in what is compared with maxHeight.
   */
  readonly paddings: Insets
  readonly contentAlignment: TextAlignment
  readonly imagePlacement?: 'aboveTitle' | 'belowTitle'
  readonly spacingAroundImage?: number
  readonly spacingBetweenCalloutAndTitle?: number
  readonly spacingBetweenTitleAndLabelList?: number
  readonly spacingBetweenTitleAndNote?: number
  readonly spacingBetweenLabelListAndNote?: number
  readonly scrollFaderSize?: number
}

type PartName = keyof ContentParts

const PART_ORDERS = {
  aboveTitle: ['imageBox', 'calloutTextBox', 'titleGroup', 'labelListGroupBox', 'noteTextBox'],
  belowTitle: ['calloutTextBox', 'titleGroup', 'labelListGroupBox', 'imageBox', 'noteTextBox'],
} as const

/** What a topic slide shows of its topic, in one column. */
export function layoutContentGroup(
  context: LayoutContext,
  topicId: string,
  parts: ContentParts,
  options: ContentGroupOptions,
): GroupBox {
  const { maxWidth, maxHeight, paddings, contentAlignment, imagePlacement = 'aboveTitle' } = options
  // Absent parts are dropped from the names first, so names, children and spacings share their
  // indexes.
  const names = PART_ORDERS[imagePlacement].filter(name => parts[name])
  // Aligns the lines inside a text box; alignItems below places the box itself within the column.
  // Both are needed when the text wraps.
  const children = compactMap(names, name => parts[name]).map(box =>
    box.contentType === 'text' ? { ...box, textAlignment: contentAlignment } : box,
  )
  const flow = flowBoxes(children, {
    direction: 'column',
    paddings,
    spacings: names.map((name, index) => spacingBetween(name, names[index + 1], options) ?? 0),
    alignItems: flowAlignmentOf(contentAlignment),
  })
  // A column 900 high with a maxHeight of 600 gets bounds 600 high, a content height of 900 and
  // scrolling; on a portrait slide a scroll page is then 420. Whether it scrolls depends on the
  // height alone.
  const height = Math.min(maxHeight, flow.height)
  return makeGroupBox(context, {
    id: contentGroupBoxId(topicId),
    bounds: { width: Math.min(maxWidth, flow.width), height },
    children: flow.boxes,
    contentWidth: flow.width,
    contentHeight: flow.height,
    overflow: flow.height > maxHeight ? 'scroll' : 'visible',
    ...scrollFaderOf(context, options.scrollFaderSize),
    scrollFaderType: 'twoStops',
    scrollPageLength: isPortrait(context.slide) ? 0.7 * height : undefined,
  })
}

function spacingBetween(
  upper: PartName,
  lower: PartName | undefined,
  options: ContentGroupOptions,
): number | undefined {
  // The picture is tested first, so its spacing wins on both sides. After that the lower part
  // mostly decides, whatever stands above it: labels right under a callout get the title's
  // spacing. The last part has no lower neighbour, and the value found for it goes unread by
  // flowBoxes.
  if (upper === 'imageBox' || lower === 'imageBox') return options.spacingAroundImage
  if (lower === 'titleGroup') return options.spacingBetweenCalloutAndTitle
  if (lower === 'labelListGroupBox') return options.spacingBetweenTitleAndLabelList
  return upper === 'labelListGroupBox' ? options.spacingBetweenLabelListAndNote : options.spacingBetweenTitleAndNote
}

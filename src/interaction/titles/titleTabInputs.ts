/*
 * Places the text input on the title tabs of boundaries, relationships and zones. Each composer
 * takes its object from the session or else from the selection. A selected title gets a waiting
 * input over the drawn tab. For an edited one the tab is laid out anew with the typed text and
 * font, and editedTab turns that layout into a copy without visible text, a patch that hides the
 * drawn tab, and the active input.
 */
import { requireValue } from '../../basics/existence'
import { type Point, translate } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import { selectedBoundariesOf, selectedRelationshipsOf } from '../../editing/context/selections'
import type { TextEditSession } from '../../editing/context/textEditSession'
import { boundaryTitleLayout } from '../../layout/boundary/boundaryTitle'
import type { PlacedGroupView } from '../../layout/figures/topicNode'
import { absoluteTitleBoundsOf, absoluteTitleBoundsOfZone } from '../../layout/queries/figureBounds'
import { relationshipTitleLayout } from '../../layout/relationship/relationshipViews'
import {
  type ContrastSource,
  contrastSourceForBoundaryText,
  contrastSourceForRelationshipText,
  readableColorsForTextBackgrounds,
} from '../../layout/style/colors/readableTitleColors'
import { textSpansForTitle, titleTextAttributesFromStyle } from '../../layout/style/text/textStyles'
import { zoneTitleLayout } from '../../layout/zone/zoneTitle'
import type { TextView } from '../../toolkit/view/viewRecord'
import { mapViewTree, relativeRectOfSubview } from '../../toolkit/view/viewTree'
import type { SupportingViews } from '../handling/supportingViews'
import { defaultOutlineViewConfiguration, makeOutlineViewFactory } from '../supportingViews/outlines'
import { opacityPatchOf } from '../supportingViews/previews'
import { standbyInputOver, type TextInputViewComposer, titleSessionOf, withIdPrefix } from './editingViews'

// Boundaries, relationships and zones carry their titles on a little tab, which grows with what is typed.

export function makeTextInputViewComposerForBoundaryTitle(): TextInputViewComposer {
  return input => {
    const { sheetFigure, selection, context } = input
    const session = titleSessionOf(input, 'boundary-title')
    // The edited boundary goes before the first selected one.
    const boundaryId = session?.boundaryId ?? selectedBoundariesOf(selection)[0]
    const figure = boundaryId === undefined ? undefined : sheetFigure.boundaryFigureByBoundaryId.get(boundaryId)
    if (boundaryId === undefined || !figure) return null
    const { title, content, body, anchorPoint, modelAttributes } = figure
    if (!session) return standbyOverTab(title, absoluteTitleBoundsOf(figure))
    // The order matters: what is typed overrides the figure's own attributes, and the title counts
    // as shown during the edit even if the figure prefers it hidden.
    const viewAttributes = { ...figure.viewAttributes, ...typedAttributesOf(session), prefersHiddenTitle: false }
    // Looked up just when the layout asks for it.
    const parentTopicFigure = () => requireValue(sheetFigure.topicFigureByTopicId.get(modelAttributes.parentTopicId))
    // The drawn text is handed over as the minimum, so that the tab doesn't shrink below it while
    // letters are deleted.
    const typed = boundaryTitleLayout(
      { ...context, boundaryId, boundaryFigure: { ...figure, viewAttributes }, parentTopicFigure, content, body },
      { minimumTextSize: title.measuredTitleTextView },
    )
    const contrast = contrastSourceForBoundaryText(figure, sheetFigure.viewAttributes)
    // The layout places the tab relative to the figure; the anchor point brings it onto the sheet.
    return editedTab(typed, translate(typed.titleView, anchorPoint), session, contrast)
  }
}

export function makeTextInputViewComposerForRelationshipTitle(): TextInputViewComposer {
  return input => {
    const { sheetFigure, selection, context } = input
    const session = titleSessionOf(input, 'relationship-title')
    const relationshipId = session?.relationshipId ?? selectedRelationshipsOf(selection)[0]
    const figure =
      relationshipId === undefined ? undefined : sheetFigure.relationshipFigureByRelationshipId.get(relationshipId)
    if (relationshipId === undefined || !figure) return null
    if (!session) return standbyOverTab(figure.title, absoluteTitleBoundsOf(figure))
    const viewAttributes = { ...figure.viewAttributes, ...typedAttributesOf(session), fallbackTitleText: '' }
    // Unlike for boundaries and zones, no minimum size is given, and the position is taken from
    // the new layout as well, so the tab follows the typed text in both.
    const typed = relationshipTitleLayout({ ...context, relationshipId, relationshipFigure: { viewAttributes } })
    const backdrop = sheetFigure.computedStyle.blendedFillColor
    const contrast = contrastSourceForRelationshipText(figure, sheetFigure.viewAttributes, backdrop)
    return editedTab(typed, translate(typed.titleView, figure.anchorPoint), session, contrast)
  }
}

export function makeTextInputViewComposerForZoneTitle(): TextInputViewComposer {
  return input => {
    const { sheetFigure, selection, context, outlineScale } = input
    const session = titleSessionOf(input, 'zone-title')
    // A selection of another kind gives no zone, and neither does an empty list of zones.
    const zoneId = session?.zoneId ?? (selection?.kind === 'zones' ? selection.zones[0] : undefined)
    const figure = zoneId === undefined ? undefined : sheetFigure.zoneFigureByZoneId.get(zoneId)
    if (zoneId === undefined || !figure) return null
    const { nodeContent } = figure
    const bounds = absoluteTitleBoundsOfZone(figure)
    if (!session) return standbyOverTab(nodeContent, bounds)
    // Replaces the attributes in a copy; the figure itself is still needed below for the contrast
    // of the colors.
    const zoneFigure = { ...figure, viewAttributes: { ...figure.viewAttributes, ...typedAttributesOf(session) } }
    const typed = zoneTitleLayout(
      { ...context, zoneId, zoneFigure, bodyContent: nodeContent },
      { minimumTextSize: nodeContent.measuredTitleTextView },
    )
    // The tab stands on its lower left corner.
    const { width, height } = typed.titleView
    // The lower edge is kept and the tab grows upwards and to the right. Drawn at y 100 with a
    // height of 20, it ends at 120; typed text that needs 30 moves its y to 90.
    const rect = { x: bounds.x, y: bounds.y + bounds.height - height, width, height }
    const edited = editedTab(typed, rect, session, contrastSourceForBoundaryText(figure, sheetFigure.viewAttributes))
    const outlineOf = makeOutlineViewFactory(defaultOutlineViewConfiguration(), outlineScale)
    // The outline comes last, after the tab, and surrounds the grown rect rather than the drawn
    // one.
    return { ...edited, views: [...edited.views, outlineOf(`zone-outline:${typed.measuredTitleTextView.id}`, rect)] }
  }
}

/**
 * What drawn figures and fresh layouts have in common, so that both can be used to place the
 * input. The text view lies somewhere within the title view.
 */
interface TitleTab {
  readonly titleView: PlacedGroupView
  readonly measuredTitleTextView: TextView & Size
}

function standbyOverTab(tab: TitleTab, place: Point): Partial<SupportingViews> {
  return standbyInputOver(tab.measuredTitleTextView, placeOfText(tab, place))
}

function editedTab(
  tab: TitleTab,
  { x, y }: Point,
  session: TextEditSession,
  contrast: ContrastSource | null,
): Pick<SupportingViews, 'views' | 'patches' | 'textInputView'> {
  const { titleView, measuredTitleTextView } = tab
  // The text is made transparent, not taken out, so the tab keeps the room that the input fills.
  // The tab itself is set to full opacity.
  const withoutText = mapViewTree({ ...titleView, x, y, opacity: 1 }, view =>
    view.id === measuredTitleTextView.id ? { ...view, opacity: 0 } : view,
  )
  // The prefix gives the copy ids of its own. Without it, the patch that hides the drawn tab would
  // meet the copy as well.
  return {
    views: [withIdPrefix('editing-feedback:', withoutText)],
    patches: [opacityPatchOf(titleView, 0)],
    textInputView: {
      ...measuredTitleTextView,
      ...placeOfText(tab, { x, y }),
      active: true,
      readonly: session.committed === true,
      derivedTextColors: readableColorsForTextBackgrounds(spansOf(session), contrast),
    },
  }
}

/**
 * Adds the text's place within the tab to that of the tab: a tab at 100, 50 with its text at 8, 4
 * puts the input at 108, 54.
 */
function placeOfText({ titleView, measuredTitleTextView }: TitleTab, place: Point): Point {
  const { x, y } = relativeRectOfSubview(measuredTitleTextView.id, titleView)
  return { x: place.x + x, y: place.y + y }
}

/** A font that was chosen for the whole title while typing takes its room too. */
function typedAttributesOf(session: TextEditSession) {
  // The two colors are left out, so that they don't override those of the figure; just the
  // remaining text attributes go into the layout.
  const {
    titleTextColor: _,
    titleTextBackgroundColor: __,
    ...font
  } = titleTextAttributesFromStyle(session.defaultAttributes ?? {})
  return { ...font, transformedTitleText: session.text, transformedAttributedTitleText: spansOf(session) }
}

/**
 * A session without attributed text passes an empty list along with its plain text.
 */
const spansOf = ({ attributedText = [], text }: TextEditSession) => textSpansForTitle(attributedText, text)

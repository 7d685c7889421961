/*
 * Makes properties of settings that belong to the sheet, each read from the sheet's figure. The
 * plain ones go through `sheetAttribute`, where the new value alone decides which sheet attributes
 * are written. The others use `sheetProperty` directly, because they set a global style value or
 * also write to topics or relationships. In those, the sheet attribute is committed first and the
 * elements are written onto the sheet that results.
 */
import type { AttributesOf } from '../../../document/commands/patchEditor'
import type { SheetPatch } from '../../../document/repository/patches'
import { allTopicsWithin } from '../../../document/views/queries/traversal'
import type { SheetView } from '../../../document/views/sheetView'
import { FloatingTopicAutoColor, RelationshipAutoColor } from '../../../document/vocabulary/autoColors'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { hexColorOf } from '../../../layout/style/styleValues'
import { rgba } from '../../../toolkit/color/rgba'
import { FloatingTopicFlexibility, TopicOverlapping } from '../../../toolkit/vocabulary/sheetSettings'
import { setGlobalStyleValue } from '../../styles/classStyles'
import { sheetFigureOfContext } from '../kit/collectors'
import { relationships, topics, writeToAll } from '../kit/elementKinds'
import { sheetProperty } from '../kit/sheetProperty'
import { isSize, pointSizeText } from '../kit/storedValues'

// What holds for the whole sheet, whatever is selected.

const TRANSPARENT = rgba(0, 0, 0, 0)

/**
 * A map without a background color reads as fully transparent, so the property has a color to show
 * in any case.
 */
export const computeMapBackgroundColor = sheetAttribute(
  figure => figure.viewAttributes.mapBackgroundColor ?? TRANSPARENT,
  color => ({ fillColor: hexColorOf(color) }),
)

/**
 * Switching off writes null, which leaves no explicit choice in the attribute.
 */
export const computeTopicOverlappingEnabled = sheetAttribute(
  figure => figure.viewAttributes.allowsTopicOverlapping,
  isOn => ({ topicOverlapping: isOn ? TopicOverlapping.Overlapping : null }),
)

export const computeFloatingTopicFreeDraggingEnabled = sheetAttribute(
  figure => figure.viewAttributes.allowsFloatingTopicFreeDragging,
  isOn => ({ floatingTopicFlexibility: isOn ? FloatingTopicFlexibility.Flexible : null }),
)

/**
 * Both states are written out as a level; off is 'Third' here, not null as for the two switches
 * above.
 */
export const computeCompactLayoutEnabled = sheetAttribute(
  figure => figure.viewAttributes.isCompactLayoutEnabled,
  isOn => ({ compactLayoutLevel: isOn ? 'Second' : 'Third' }),
)

/**
 * `||` makes an empty name read as null too, so "no font chosen" has a single form.
 */
export const computeCJKFontFamily = sheetAttribute(
  figure => figure.viewAttributes.cjkFontFamily || null,
  cjkFontFamily => ({ cjkFontFamily }),
)

export const computeGlobalFontFamily = sheetProperty(sheetFigureOfContext, {
  value: figure => figure.viewAttributes.globalFontFamily,
  change: (family, sheet, figure) => setGlobalStyleValue(sheet, figure, 'fontFamily', family),
})

/** A width that isn't above 0 removes it. */
export const computeGlobalLineWidth = sheetProperty(sheetFigureOfContext, {
  value: figure => figure.viewAttributes.globalLineWidth,
  change(width, sheet, figure) {
    // A width of 0 or -2 is handled here and passes null on, so it never reaches `isSize`.
    if (width === null || width <= 0) return setGlobalStyleValue(sheet, figure, 'lineWidth', null)
    // A width that fails `isSize` returns the sheet it was given, with no change made.
    return isSize(width) ? setGlobalStyleValue(sheet, figure, 'lineWidth', pointSizeText(width)) : sheet
  },
})

export const computeGlobalTopicNotesDisplay = sheetProperty(sheetFigureOfContext, {
  value: figure => figure.modelAttributes.topicNotesDisplay,
  change: (display, sheet) => applyGlobalTopicNotesDisplay(sheet, display),
})

/** Also overrules what was chosen for single topics. */
function applyGlobalTopicNotesDisplay(sheet: SheetView, display: string | null): SheetView {
  // Topics without notes are left out, so they don't gain a display choice that has nothing to
  // apply to.
  const withNotes = [...allTopicsWithin([sheet.rootTopic])].filter(topic => topic.notes !== null)
  const changed = withSheetAttributes(sheet, { topicNotesDisplay: display })
  // The topics get the same value as the sheet, null included, so resetting the sheet also resets
  // them.
  return writeToAll(topics, changed, idsOf(withNotes), { notesDisplay: display })
}

// An automatic color shows only where no color was chosen: switching it on takes those away.

export const computeFloatingTopicAutoColorEnabled = sheetProperty(sheetFigureOfContext, {
  value: figure => figure.viewAttributes.floatingTopicAutoColorEnabled,
  change(isOn, sheet, figure) {
    const floatingTopicAutoColor = isOn ? FloatingTopicAutoColor.FollowColorTheme : null
    const changed = withSheetAttributes(sheet, { floatingTopicAutoColor })
    // Switching on clears the fill color of the floating topics listed in the model. Switching off
    // changes the sheet attribute alone and doesn't bring back the colors that were cleared.
    return isOn ? writeToAll(topics, changed, figure.modelAttributes.floatingTopics, { fillColor: null }) : changed
  },
})

export const computeRelationshipAutoColorEnabled = sheetProperty(sheetFigureOfContext, {
  value: figure => figure.viewAttributes.relationshipAutoColorEnabled,
  change(isOn, sheet) {
    const relationshipAutoColor = isOn ? RelationshipAutoColor.FollowTargetTopic : null
    const changed = withSheetAttributes(sheet, { relationshipAutoColor })
    // Here too the clearing happens just when switching on, for the relationships of the sheet.
    return isOn ? writeToAll(relationships, changed, idsOf(changed.relationships), { lineColor: null }) : changed
  },
})

/**
 * `attributesOf` sees the chosen value but not the figure. A setting that depends on the present
 * state needs `sheetProperty` itself.
 */
function sheetAttribute<Value>(
  value: (figure: SheetFigure) => Value,
  attributesOf: (value: Value) => AttributesOf<SheetPatch>,
) {
  return sheetProperty(sheetFigureOfContext, {
    value,
    change: (chosen, sheet) => withSheetAttributes(sheet, attributesOf(chosen)),
  })
}

/**
 * Commits at once and returns the new sheet view; callers must go on with that one, or the
 * attributes are lost.
 */
const withSheetAttributes = (sheet: SheetView, attributes: AttributesOf<SheetPatch>) =>
  sheet.asMutable().attrs(attributes).commit()

const idsOf = (elements: readonly { readonly id: string }[]) => elements.map(({ id }) => id)

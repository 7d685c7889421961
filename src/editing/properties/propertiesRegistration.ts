/*
 * Builds the table through which a host reads and changes the properties of the format panel by
 * key. Each entry wraps a computer that works out the value for the selection; where needed, an
 * adaptor first turns that value into one the host can handle, such as a text for a colour. The
 * wrapper guards the way back: what is sent to `mutate` is checked at run time before the computer
 * sees it. The entries are built once on loading, so the arrow constants have to stand above the
 * tables that call them, while the function declarations may follow.
 */
import { SUPPORTED_NUMBERING_PATTERNS } from '../../document/vocabulary/numberingPatterns'
import type { Rgba } from '../../toolkit/color/rgba'
import type { FontFace } from '../../toolkit/text/fonts'
import { NotesDisplay } from '../../toolkit/vocabulary/topicContent/infoItems'
import * as elements from './computers/elements'
import * as images from './computers/images'
import * as mainBranches from './computers/mainBranches'
import * as map from './computers/map'
import * as slides from './computers/slides'
import { boundaryTitle, relationshipTitle, type TitleTextComputers, topicTitle } from './computers/titleText'
import * as branch from './computers/topicBranch'
import * as node from './computers/topicNode'
import {
  argbPropertyOf,
  mapPropertyComputer,
  nonNullablePropertyComputer,
  nonnullEnumPropertyOf,
  normalizeInternalPropertyOf,
  opacityPropertyComputerFromColor,
  percentagePropertyComputerOf,
} from './kit/adaptors'
import type { PropertyComputer } from './kit/propertyComputer'

/**
 * Tells the host what kind of value to expect and takes no part in checking: the check is passed
 * to `registered` separately. Colours are therefore plain 'string' here, although not every text
 * is a colour.
 */
export type PropertyType = 'string' | 'boolean' | 'number' | 'FontAttributesProperty'

/**
 * Null is among them because `optional` and `automatic` accept it for taking a setting back.
 */
export type PropertyValue = string | boolean | number | FontFace | null

export interface RegisteredProperty {
  readonly type: PropertyType
  /** Takes whatever the host sends: a value of another type changes nothing. */
  readonly compute: PropertyComputer<PropertyValue>
}

/** Shown for a text that isn't set. */
export const DefaultStringValue = '$DEFAULT$'

/** Shown for a line width that isn't set. */
const DEFAULT_LINE_WIDTH = -2

/**
 * Looks at the type alone. A text that names no known pattern or shape passes, and dealing with it
 * is left to the computer.
 */
const isText = (value: unknown) => typeof value === 'string'
const isTextOrNull = (value: unknown) => value === null || isText(value)

const string = (computer: PropertyComputer<string>) => registered('string', computer, isText)
const boolean = (computer: PropertyComputer<boolean>) =>
  registered('boolean', computer, value => typeof value === 'boolean')
/**
 * Unlike the global `isFinite`, `Number.isFinite` converts nothing, so '200' is turned away along
 * with NaN and Infinity. Ranges aren't checked here: a width of 0 gets through to the computer.
 */
const number = (computer: PropertyComputer<number>) => registered('number', computer, Number.isFinite)
const font = (computer: PropertyComputer<FontFace>) => registered('FontAttributesProperty', computer, isFontFace)
// What is no color fails with a message of its own.
const color = (computer: PropertyComputer<Rgba>) => registered('string', argbPropertyOf(computer), () => true)
/**
 * The check runs before the adaptor, on what the host sent, so it has to let null through as well
 * as texts. The text shown for none may come back too: writing '$DEFAULT$' to `topicQuickStyle`
 * unsets it just as null does.
 */
const optional = (computer: PropertyComputer<string | null>, shownForNone = DefaultStringValue) =>
  registered('string', nonNullablePropertyComputer(computer, shownForNone), isTextOrNull)
/**
 * Like `optional`, but a missing choice is shown as 'auto', and writing 'auto' takes the choice
 * back.
 */
const automatic = (computer: PropertyComputer<string | null>) =>
  registered('string', nonnullEnumPropertyOf(computer, 'auto'), isTextOrNull)

/**
 * An unset `globalLineWidth` is shown as -2, which keeps the property a number where null would
 * not. `globalLineColor` is a number as well, since its adaptor reduces the colour to an opacity.
 * For the notes, only `NotesDisplay.Block` counts as on, and switching off writes `Icon`.
 */
const mapTabProperties = {
  mapBackgroundColor: color(map.computeMapBackgroundColor),
  multiBranchColoringEnabled: boolean(mainBranches.computeMultiBranchColoringEnabled),
  multiBranchColorSet: string(mainBranches.computeMultiBranchColorSet),
  taperedLineEnabled: boolean(mainBranches.computeTaperedLineEnabled),
  mainBranchFreePositioningEnabled: boolean(mainBranches.computeMainBranchFreePositioningEnabled),
  floatingTopicFreePositioningEnabled: boolean(map.computeFloatingTopicFreeDraggingEnabled),
  compactLayoutEnabled: boolean(map.computeCompactLayoutEnabled),
  topicOverlappingEnabled: boolean(map.computeTopicOverlappingEnabled),
  justifyTopicAlignmentEnabled: boolean(mainBranches.computeJustifyTopicAlignmentEnabled),
  autoBalancedMapEnabled: boolean(mainBranches.computeAutoBalancedMapEnabled),
  globalFontFamily: optional(map.computeGlobalFontFamily),
  globalLineWidth: number(nonNullablePropertyComputer(map.computeGlobalLineWidth, DEFAULT_LINE_WIDTH)),
  globalLineColor: number(opacityPropertyComputerFromColor(mainBranches.computeGlobalLineColor)),
  cjkFontFamily: optional(map.computeCJKFontFamily),
  floatingTopicAutoColorEnabled: boolean(map.computeFloatingTopicAutoColorEnabled),
  relationshipAutoColorEnabled: boolean(map.computeRelationshipAutoColorEnabled),
  globalTopicNotesDisplayEnabled: boolean(
    mapPropertyComputer(
      map.computeGlobalTopicNotesDisplay,
      display => display === NotesDisplay.Block,
      isOn => (isOn ? NotesDisplay.Block : NotesDisplay.Icon),
    ),
  ),
}

/**
 * The place of the spread matters, because the order of the keys here becomes the order of the
 * registration. Underline is added by hand, as it is offered for topics but not for relationships
 * and boundaries. `computeTopicNumberingPattern` is no computer itself: it makes one from the
 * supported patterns.
 */
const topicTabProperties = {
  majorStructureClass: string(branch.computeMajorStructureClass),
  minorStructureClass: string(branch.computeMinorStructureClass),
  cellMergingForMatrix: string(branch.computeCellMergingForMatrix),
  numberOfColumnsForGridStructure: number(branch.computeNumberOfColumnsForGrid),
  topicQuickStyle: optional(node.computeTopicQuickStyle),
  topicShapeClass: string(normalizeInternalPropertyOf(node.computeTopicShapeClass)),
  topicWidth: number(node.computeTopicWidth),
  topicHeight: number(node.computeTopicHeight),
  topicX: number(node.computeTopicX),
  topicY: number(node.computeTopicY),
  topicFillPattern: string(node.computeTopicFillPattern),
  topicFillColor: color(node.computeTopicFillColor),
  topicBorderLinePattern: string(node.computeTopicBorderLinePattern),
  topicBorderLineColor: color(node.computeTopicBorderLineColor),
  topicBorderLineWidth: number(node.computeTopicBorderLineWidth),
  ...titleTextProperties('topic', topicTitle),
  topicTextDecorationUnderline: boolean(topicTitle.underline),
  topicLineClass: string(normalizeInternalPropertyOf(branch.computeTopicLineClass)),
  topicLinePattern: string(branch.computeTopicLinePattern),
  topicLineWidth: number(branch.computeTopicLineWidth),
  topicLineColor: color(branch.computeTopicLineColor),
  topicLineArrowEndClass: string(branch.computeTopicLineArrowEndClass),
  topicMultiBranchColoringEnabled: boolean(mainBranches.computeTopicMultiBranchColoringEnabled),
  topicMultiBranchColorSet: string(mainBranches.computeTopicMultiBranchColorSet),
  topicTaperedLineEnabled: boolean(mainBranches.computeTopicTaperedLineEnabled),
  topicNumberPattern: string(branch.computeTopicNumberingPattern(SUPPORTED_NUMBERING_PATTERNS)),
  topicNumberTiered: boolean(branch.computeTopicTieredNumberingEnabled),
  topicNumberStartsHere: boolean(branch.computeTopicNumberingStartsHere),
}

/**
 * Opacity is stored as a fraction and shown in whole percent, so 0.29 appears as 29.
 */
const imageTabProperties = {
  topicImageWidth: number(images.computeTopicImageWidth),
  topicImageHeight: number(images.computeTopicImageHeight),
  topicImageLockRatio: boolean(images.computeTopicImageLockRatio),
  topicImageBorderLineColor: color(images.computeTopicImageBorderLinerColor),
  topicImageBorderLineWidth: number(images.computeTopicImageBorderLineWidth),
  topicImageShadowVisible: boolean(images.computeTopicImageShadowVisible),
  topicImageOpacity: number(percentagePropertyComputerOf(images.computeTopicImageOpacity)),
}

const styleTabSummaryProperties = {
  summaryShapeClass: string(elements.computeSummaryShapeClass),
  summaryLinePattern: string(elements.computeSummaryLinePattern),
  summaryLineWidth: number(elements.computeSummaryLineWidth),
  summaryLineColor: color(elements.computeSummaryLineColor),
}

const styleTabRelationshipProperties = {
  relationshipShapeClass: string(elements.computeRelationshipShapeClass),
  relationshipLineWidth: number(elements.computeRelationshipLineWidth),
  relationshipLineColor: color(elements.computeRelationshipLineColor),
  relationshipLinePattern: string(elements.computeRelationshipLinePattern),
  relationshipArrowBeginClass: string(elements.computeRelationshipArrowBeginClass),
  relationshipArrowEndClass: string(elements.computeRelationshipArrowEndClass),
  ...titleTextProperties('relationship', relationshipTitle),
}

const styleTabBoundaryProperties = {
  boundaryShapeClass: string(elements.computeBoundaryShapeClass),
  boundaryFillPattern: string(elements.computeBoundaryFillPattern),
  boundaryFillColor: color(elements.computeBoundaryFillColor),
  boundaryBorderLineWidth: number(elements.computeBoundaryBorderLineWidth),
  boundaryBorderLineColor: color(elements.computeBoundaryBorderLineColor),
  boundaryBorderLinePattern: string(elements.computeBoundaryBorderLinePattern),
  ...titleTextProperties('boundary', boundaryTitle),
}

/**
 * The inner wrappers narrow down where a property applies: for a topic with a single child,
 * `listSlideLayoutId` is null rather than read-only. Delivery and layout pass their own text for a
 * missing choice in place of '$DEFAULT$'.
 */
const pitchTabProperties = {
  summarySlideVisibility: automatic(slides.summaryTopicOnly(slides.computeSummarySlideVisibility)),
  topicSlideVisibility: automatic(slides.computeTopicSlideVisibility),
  listSlideVisibility: automatic(slides.topicHasMultipleChildrenOnly(slides.computeListSlideVisibility)),
  topicSlideImagePlacement: automatic(slides.topicHasImageOnly(slides.computeTopicSlideImagePlacement)),
  listSlideDeliveryId: optional(slides.topicHasMultipleChildrenOnly(slides.computeListSlideDeliveryId), ''),
  listSlideLayoutId: optional(slides.topicHasMultipleChildrenOnly(slides.computeListSlideLayoutId), ''),
}

/** Every property of the format panel by its key, in the order in which the host hears of them. */
export const propertiesRegistration: ReadonlyMap<string, RegisteredProperty> = new Map(
  Object.entries({
    ...mapTabProperties,
    ...topicTabProperties,
    ...imageTabProperties,
    ...styleTabSummaryProperties,
    ...styleTabRelationshipProperties,
    ...styleTabBoundaryProperties,
    ...pitchTabProperties,
  }),
)

/**
 * The owner becomes the start of each key, so 'topic' gives `topicTextColor` and `topicFontSize`.
 * The keys are known only at run time: the compiler won't notice if one of them equals a key
 * written out in a table, and the later entry would then replace the earlier.
 */
function titleTextProperties(owner: string, title: TitleTextComputers): Record<string, RegisteredProperty> {
  return {
    [`${owner}TextColor`]: color(title.textColor),
    [`${owner}FontAttributes`]: font(title.fontAttributes),
    [`${owner}FontFamily`]: string(title.fontFamily),
    [`${owner}FontSize`]: number(title.fontSize),
    [`${owner}FontBold`]: boolean(title.fontBold),
    [`${owner}FontItalic`]: boolean(title.fontItalic),
    [`${owner}TextAlign`]: string(title.textAlign),
    [`${owner}TextTransform`]: string(title.textTransform),
    [`${owner}TextDecorationLineThrough`]: boolean(title.lineThrough),
  }
}

/**
 * Widens a computer of one value type to what the host may send. `isOfType` has to accept no more
 * than `Value` or what the computer can cope with, since the cast below relies on it.
 */
function registered<Value extends PropertyValue>(
  type: PropertyType,
  computer: PropertyComputer<Value>,
  isOfType: (value: unknown) => boolean,
): RegisteredProperty {
  return {
    type,
    compute(context, options) {
      const property = computer(context, options)
      // Null both where the property doesn't apply and where it is read-only. The two stay apart
      // in the result: the first answers null as a whole, the second keeps its values and has a
      // null `mutate`. A value that fails the check returns the context given to `compute`, the
      // same object, so callers can tell by identity that nothing changed.
      const mutate = property?.mutate ?? null
      return (
        property && { ...property, mutate: mutate && (value => (isOfType(value) ? mutate(value as Value) : context)) }
      )
    },
  }
}

/**
 * Null and undefined are replaced by an empty object, because taking them apart would throw. Other
 * wrong values need no such care: the text 'Arvo' simply has no `family` and fails the first test.
 */
function isFontFace(value: unknown): boolean {
  const { family, weight, italic } = (value ?? {}) as Partial<FontFace>
  return typeof family === 'string' && Number.isFinite(weight) && typeof italic === 'boolean'
}

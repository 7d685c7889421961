import { isStructurallyEqual } from '../../basics/equality'
import type { SheetView } from '../../document/views/sheetView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { STYLE_VALUE_INHERITED } from '../../layout/style/styleCascade'
import { defaultMultiLineColorSets, repeatColorListToSix } from '../../themes/branchColorSets'
import { isClassicColorThemeId } from '../../themes/colorThemeLookup'
import { generateSmartColorThemesFromPalettes } from '../../themes/smartColorThemes/smartColorThemes'
import type { ThemeClassStyle } from '../../themes/themeRecords'
import { contrastRatioBetween, MIN_MULTI_LINE_CONTRAST, parseHexColor, rgbaToHex8 } from '../../toolkit/color/colorMath'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import { memberIdsOf } from './classMembers'
import { mergeSheetClassStyles } from './classStyles'
import { resetElements } from './styleResets'

// A color for each main branch. A set of them is one text: six colors, separated by blanks.

/** The sets to choose from: that of the sheet's theme, if it has or yields one, and then the built-in ones. */
export function multiBranchColorCandidates(sheetFigure: SheetFigure): readonly string[] {
  const own = themeColorSetOf(sheetFigure)
  const sets = own ? [repeatColorListToSix(own).toUpperCase()] : []
  return [...sets.filter(set => !defaultMultiLineColorSets.includes(set)), ...defaultMultiLineColorSets]
}

/**
 * "none" switches them off. The built-in themes, which all count as classic, are left as they are; under a theme that
 * came with the file and names a palette, the colors of main topics and subtopics follow.
 */
export function applyMultiBranchColors(before: SheetView, sheetFigure: SheetFigure, set: string | null): SheetView {
  const sheet = before.asMutable().attrs({ multiLineColors: set }).commit()
  const { colorThemeId } = sheet
  const palette = sheetFigure.viewAttributes.candidateBranchColors.map(rgbaToHex8)
  if (!colorThemeId || isClassicColorThemeId(colorThemeId) || palette.length === 0) return sheet

  if (set && set !== 'none') {
    const inherited = { fillColor: STYLE_VALUE_INHERITED, textColor: STYLE_VALUE_INHERITED }
    const members = memberIdsOf(sheet, sheetFigure, 'topic', [TopicClass.MainTopic, TopicClass.Subtopic])
    return resetElements(withBranchStyles(sheet, inherited, inherited), 'topic', members, 'colors', 'titleSpanColors')
  }
  const colorList = repeatColorListToSix(palette.join(' ')).split(' ')
  const [generated] = generateSmartColorThemesFromPalettes([{ themeName: 'template', colorList }])
  // As colors, not as texts: the generator writes capitals, and for most colors an alpha.
  const background = parseHexColor(sheetFigure.styleCascade.fillColor.defaultClassValue ?? '')
  const plain = generated?.colorThemeList.find(
    ({ baseColor, theme }) => isStructurallyEqual(parseHexColor(baseColor), background) && !theme.map?.multiLineColors,
  )
  return plain ? withBranchStyles(sheet, plain.theme.mainTopic, plain.theme.subTopic) : sheet
}

function themeColorSetOf({ styleCascade, computedStyle, ...figure }: SheetFigure): string | null {
  const stated = styleCascade.multiLineColors.defaultClassValue
  if (stated && stated !== 'none') return stated
  const central = figure.topicFigureByTopicId.get(figure.modelAttributes.centralTopicId ?? '')
  const standingOut = figure.viewAttributes.candidateBranchColors
    .map(rgbaToHex8)
    .filter(color => color !== central?.computedStyle.fillColor.toLowerCase())
    .filter(color => contrastRatioBetween(color, computedStyle.blendedFillColor) > MIN_MULTI_LINE_CONTRAST)
  return central && standingOut.length > 1 ? standingOut.join(' ') : null
}

function withBranchStyles(sheet: SheetView, main: ThemeClassStyle = {}, sub: ThemeClassStyle = {}): SheetView {
  const colorsOf = ({ fillColor, textColor }: ThemeClassStyle) => ({ fillColor, textColor, textBackgroundColor: null })
  return mergeSheetClassStyles(sheet, { [TopicClass.MainTopic]: colorsOf(main), [TopicClass.Subtopic]: colorsOf(sub) })
}

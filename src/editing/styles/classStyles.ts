import type { StylePatch } from '../../document/commands/sheetPatchEditor'
import { ownEntryOf } from '../../document/repository/access'
import type { JsonObject, StyleFields } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { EXTENDED_STYLE_PROVIDER } from '../../document/vocabulary/extensionIds'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { globalStyleSwitchFor } from '../../layout/style/globalStyleSwitches'
import type { StyleKey } from '../../layout/style/styleCascade'
import { GlobalStyleClass } from '../../toolkit/vocabulary/topicClass'
import { recordContentOf } from '../../toolkit/vocabulary/topicContent/extensionContents'
import { allIdsOf } from './classMembers'
import { changeElements, isEmpty, type StyledKind } from './styledElements'
import { extendedStyleOf } from './topicExtendedStyle'

// What a sheet stores for each style class: a style, and an extended style for the cells of grids and matrices.

/** "level3", "level4" and so on: the subtopics of one depth. */
export function isLevelClass(name: string): boolean {
  return name.startsWith('level')
}

export function classStyleOf(sheet: SheetView, className: string): StyleFields {
  return ownEntryOf(sheet.internalElement.themeStyles, className) ?? {}
}

/** Lays each style over that of its class; `amend` may add to the result. Entries that are no records are passed over. */
export function mergeSheetClassStyles(
  sheet: SheetView,
  styles: Readonly<Record<string, StylePatch | string>>,
  amend: (given: StylePatch, former: StyleFields) => StylePatch | false = () => false,
): SheetView {
  const mutation = sheet.asMutable()
  for (const [name, given] of Object.entries(styles)) {
    if (typeof given !== 'object' || given === null) continue
    const former = classStyleOf(sheet, name)
    mutation.styleFor(name, { ...former, ...given, ...amend(given, former) })
  }
  return mutation.commit()
}

export function clearClassStyleKeys(
  sheet: SheetView,
  isConcerned: (className: string) => boolean,
  keys: readonly (keyof StyleFields)[],
): SheetView {
  const cleared: StylePatch = Object.fromEntries(keys.map(key => [key, null]))
  const names = sheet.styleClassNames.filter(isConcerned)
  return mergeSheetClassStyles(sheet, Object.fromEntries(names.map(name => [name, cleared])))
}

/** Replaces the extended style of each class that has one or is named. A class that is left with none goes. */
export function changeExtendedClassStyles(
  sheet: SheetView,
  classNames: readonly string[],
  change: (former: JsonObject, className: string) => JsonObject,
): SheetView {
  const stored = new Map(Object.entries(extendedStyleOf(sheet)))
  const entries = [...new Set([...stored.keys(), ...classNames])]
    .map(name => [name, change(recordContentOf({ content: stored.get(name) }) ?? {}, name)] as const)
    .filter(([, style]) => !isEmpty(style))
  return sheet
    .asMutable()
    .extensionBy(EXTENDED_STYLE_PROVIDER, { content: Object.fromEntries(entries) })
    .commit()
}

/** The elements whose own values a value for the whole sheet replaces. */
const kindsFollowing: { readonly [Key in StyleKey]?: readonly StyledKind[] } = {
  fontFamily: ['topic', 'boundary', 'relationship'],
  lineWidth: ['topic'],
}

/** Sets a value for the whole sheet, which every class and element then follows; null removes it. */
export function setGlobalStyleValue(
  sheet: SheetView,
  sheetFigure: SheetFigure,
  key: StyleKey,
  value: string | null,
): SheetView {
  const flag = globalStyleSwitchFor(key)
  let changed = flag ? clearClassStyleKeys(sheet, name => flag in classStyleOf(sheet, name), [flag]) : sheet
  for (const kind of (value && kindsFollowing[key]) || []) {
    const ids = allIdsOf(changed, sheetFigure, kind)
    changed = changeElements(changed, kind, ids, element => (element[key] === undefined ? {} : { [key]: null }))
  }
  return mergeSheetClassStyles(changed, { [GlobalStyleClass]: { [key]: value } })
}

/*
 * Gives access to the skeletons in two ways: a whole theme found by its id, and short list entries
 * grouped by structure. Both draw on one table that pairs a structure with the function that makes
 * its forms. The forms by id and the grouped entries are each kept in a variable of their own
 * after the first use, so the two calls work in either order.
 */
import { SkeletonStructureName } from '../themeNames'
import type { SkeletonThemeItem, SkeletonThemeRecord } from '../themeRecords'
import { braceMapSkeletons, logicChartSkeletons, orgChartSkeletons, treeChartSkeletons } from './chartSkeletons'
import { mindMapSkeletons } from './mindMapSkeletons'
import { handDrawn, makeSkeletonTheme, type SkeletonForm } from './skeletonForm'
import { gridSkeletons, matrixSkeletons, treeTableSkeletons } from './tableSkeletons'
import { fishboneSkeletons, timelineSkeletons } from './timelineSkeletons'

/** Each skeleton in the order in which it is offered. */
const skeletonsOfGroups: readonly (readonly [SkeletonStructureName, () => readonly SkeletonForm[]])[] = [
  [SkeletonStructureName.BraceMap, braceMapSkeletons],
  [SkeletonStructureName.Fishbone, fishboneSkeletons],
  [SkeletonStructureName.Grid, gridSkeletons],
  [SkeletonStructureName.LogicChart, logicChartSkeletons],
  [SkeletonStructureName.Matrix, matrixSkeletons],
  [SkeletonStructureName.MindMap, mindMapSkeletons],
  [SkeletonStructureName.OrgChart, orgChartSkeletons],
  [SkeletonStructureName.Timeline, timelineSkeletons],
  [SkeletonStructureName.TreeChart, treeChartSkeletons],
  [SkeletonStructureName.TreeTable, treeTableSkeletons],
]

let forms: ReadonlyMap<string, SkeletonForm> | null = null

/** Null for an id that no built-in skeleton has. */
export function builtinSkeletonThemeById(id: string): SkeletonThemeRecord | null {
  // Ids have to differ across all groups, since a later form would replace an earlier one with the
  // same id.
  forms ??= new Map(skeletonsOfGroups.flatMap(([, skeletons]) => skeletons().map(form => [form.id, form])))
  const form = forms.get(id)
  // Only the forms are kept; the theme is made anew on each call.
  return form ? makeSkeletonTheme(form) : null
}

let groups: ReadonlyMap<SkeletonStructureName, readonly SkeletonThemeItem[]> | null = null

/** The skeleton themes of each structure, in the order in which they are offered; made on the first call. */
export function skeletonThemeGroupLists(): ReadonlyMap<SkeletonStructureName, readonly SkeletonThemeItem[]> {
  groups ??= new Map(
    skeletonsOfGroups.map(([name, skeletons]) => [
      name,
      skeletons().map(({ id, manner }) => ({
        id,
        title: '',
        tags: [name],
        isHandDrawn: manner === handDrawn,
        generatedBy: 'reedchime',
      })),
    ]),
  )
  return groups
}

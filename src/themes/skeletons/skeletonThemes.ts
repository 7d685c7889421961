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

let themes: ReadonlyMap<string, SkeletonThemeRecord> | null = null

/** Every skeleton theme by its id; made on the first call. */
export function builtinSkeletonThemes(): ReadonlyMap<string, SkeletonThemeRecord> {
  themes ??= new Map(
    skeletonsOfGroups.flatMap(([, skeletons]) => skeletons().map(form => [form.id, makeSkeletonTheme(form)])),
  )
  return themes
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

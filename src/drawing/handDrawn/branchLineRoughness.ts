/*
 * Gives hand-drawn connection lines their roughness, with one layout extension per structure
 * family. An extension answers for topics of its own family and hands the others on through
 * next(), so several can be registered side by side. Some families look the number up by the class
 * of the line, others use one number for all their lines. The result becomes the roughness in the
 * connection line options of handDrawnRules.ts.
 */
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { BranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { StructureFamily } from '../../toolkit/vocabulary/structureClasses'

/** How rough the hand-drawn lines of one structure family are, by the class of the line. */
export function defineHandDrawnConnectionRoughness(
  family: StructureFamily,
  roughnessOf: (connectionClass: string) => number,
): LayoutExtensions {
  return {
    topicExtensions: {
      viewAttributes: {
        connectionLineHandDrawnRoughness: ({ topicFigure, viewAttributes }, next) =>
          topicFigure.extendedAttributes.structureFamily === family
            ? roughnessOf(viewAttributes.connectionShapeClass)
            : next(),
      },
    },
  }
}

const { RoundedElbow, Elbow, Straight, Curve, Bight, Fold, RoundedFold } = BranchConnectionClass

// A corner that is rounded shows roughness more than a long straight line does.
const columns = [RoundedElbow, Elbow, Straight, Curve, Bight, Fold, RoundedFold]
/**
 * Rows are matched to the columns by position, so a class added there needs a number at the same
 * place in all four rows. For the map, RoundedFold is seventh and gets 0.8.
 */
const rowForMap = [1, 1.5, 1.5, 1.2, 1.5, 1.2, 0.8]
const rowForLogicChart = [1, 1.2, 1.2, 1.2, 1.2, 1.2, 0.6]
const rowForOrgChart = [0.8, 1.2, 1.5, 1.5, 1.2, 1.2, 0.6]
const rowForTreeChart = [0.7, 1.2, 1.5, 1.5, 1.5, 1.2, 0.6]

/** Lines of other classes take 1. */
function roughnessFrom(row: readonly number[]): (connectionClass: string) => number {
  // A row that is too short raises no error: its missing entry is undefined, which the fallback
  // below turns into 1.
  const roughnessByClass: ReadonlyMap<string, number> = new Map(columns.map((column, index) => [column, row[index]!]))
  return connectionClass => roughnessByClass.get(connectionClass) ?? 1
}

export function makeHandDrawnRoughnessForMap(): LayoutExtensions {
  return defineHandDrawnConnectionRoughness(StructureFamily.Map, roughnessFrom(rowForMap))
}

export function makeHandDrawnRoughnessForLogicChart(): LayoutExtensions {
  return defineHandDrawnConnectionRoughness(StructureFamily.LogicChart, roughnessFrom(rowForLogicChart))
}

export function makeHandDrawnRoughnessForBraceMap(): LayoutExtensions {
  // The class is ignored, so an unknown one gets 0.5 here too, not 1.
  return defineHandDrawnConnectionRoughness(StructureFamily.BraceMap, () => 0.5)
}

export function makeHandDrawnRoughnessForOrgChart(): LayoutExtensions {
  return defineHandDrawnConnectionRoughness(StructureFamily.OrgChart, roughnessFrom(rowForOrgChart))
}

export function makeHandDrawnRoughnessForTreeChart(): LayoutExtensions {
  return defineHandDrawnConnectionRoughness(StructureFamily.TreeChart, roughnessFrom(rowForTreeChart))
}

export function makeHandDrawnRoughnessForFishbone(): LayoutExtensions {
  return defineHandDrawnConnectionRoughness(StructureFamily.Fishbone, () => 1.2)
}

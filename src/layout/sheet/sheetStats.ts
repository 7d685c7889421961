/*
 * Combines the stats of the root topics into those of the sheet: topic counts are added, markers
 * and labels are united without duplicates.
 */
import { compactMap } from '../../basics/existence'
import type { RunContext } from '../figures/runContext'
import type { SheetStats } from '../figures/sheetFigure'

/** Sums over all topics, folded branches included. */
export function computeSheetStats({ sheetFigure, instruments }: RunContext): SheetStats {
  const { rootTopics, legendMarkerNames, customMarkerDescriptions } = sheetFigure.modelAttributes
  // Root topics without a figure or stats are skipped.
  const stats = compactMap(rootTopics, id => sheetFigure.topicFigureByTopicId.get(id)?.stats)
  const usedMarkers = new Set(stats.flatMap(each => each.usedMarkers))
  return {
    aggregatedCountOfTopics: stats.reduce((sum, each) => sum + each.aggregatedCountOfTopics, 0),
    allUsedMarkers: compactMap([...usedMarkers], id => {
      const asset = instruments.assetForMarker(id)
      // A marker without an asset can't be shown and is dropped.
      if (!asset) return null
      // The legend's name goes first, then the custom marker's, then the asset's.
      const name = legendMarkerNames.get(id) ?? customMarkerDescriptions.get(id)?.name ?? asset.name
      return { id, name, imageSource: asset.imageSource }
    }).sort((a, b) => instruments.compareMarkers(a.id, b.id)),
    allUsedLabels: [...new Set(stats.flatMap(each => each.usedLabels))],
  }
}

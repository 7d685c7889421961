import { filter, firstValueFrom, merge } from 'rxjs'
import type { InstrumentSources } from '../../../layout/engine/instruments'
import { makeLayoutEngine } from '../../../layout/engine/layoutEngine'
import type { LayoutInput } from '../../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../../layout/extensions/layoutExtensions'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { makeReusabilityHelper } from '../../../layout/store/reusability'
import type { Publisher } from '../../../toolkit/streams/streams'
import { loadingTimeLimit } from './formulaTurns'

/**
 * The figure as it is once all its loads have ended, or when the time-out, in milliseconds, has passed. Null where there
 * is none yet.
 */
export async function completeFigureOf(
  $figure: Publisher<SheetFigure | null>,
  timeout: number,
): Promise<SheetFigure | null> {
  const isComplete = (figure: SheetFigure | null) => !figure || figure.pendingTasks === 0
  await firstValueFrom(merge($figure.pipe(filter(isComplete)), loadingTimeLimit(timeout)))
  return $figure.value
}

/** The figure, or what the fallback answers where there is none that may be exported. */
export async function exportSafeFigure(
  figure: SheetFigure | null,
  fallback: () => Promise<SheetFigure | null>,
): Promise<SheetFigure | null> {
  return figure && !figureHasRuntimeLinkPreviews(figure) ? figure : fallback()
}

/** Previews that only the running page knows don't belong into files. */
export function figureHasRuntimeLinkPreviews({ topicFigureByTopicId }: SheetFigure): boolean {
  for (const { viewAttributes } of topicFigureByTopicId.values()) {
    const info = viewAttributes.linkPreviewInfo
    if (info && (info.status || info.kind === 'map')) return true
  }
  return false
}

/**
 * Lays a sheet out apart from what is shown of it. Answers the first complete figure; after the time-out, in
 * milliseconds, the last one that was made, or null.
 */
export function layoutOnceForExport(
  input: LayoutInput,
  sources: InstrumentSources,
  extensions: LayoutExtensions,
  timeout: number,
  shownFigure: SheetFigure | null = null,
): Promise<SheetFigure | null> {
  return new Promise(resolve => {
    let latest: SheetFigure | null = null
    const timeLimit = loadingTimeLimit(timeout).subscribe(() => resolve(latest))
    const engine = makeLayoutEngine(
      figure => {
        latest = figure
        if (figure.pendingTasks > 0) return
        timeLimit.unsubscribe()
        resolve(figure)
      },
      sources,
      extensions,
      makeReusabilityHelper(),
      shownFigure,
    )
    engine.layout(input)
  })
}

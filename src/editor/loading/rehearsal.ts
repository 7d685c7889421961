import { requireValue } from '../../basics/existence'
import { DefaultMetadata, deserializeKorva } from '../../document/content/documentTexts'
import { composeContentViews } from '../../layout/composition/contentViews'
import { fernwingLang } from '../../themes/texts/languages'
import { makeSVGLayer } from '../../toolkit/svg/svgLayer'
import { layoutOnceForExport } from '../viewer/layout/exportFigures'
import { makeInstrumentSources } from '../viewer/layout/instrumentSources'
import { layoutExtensionsOfPage } from '../viewer/layout/sheetLayouter'

/** In milliseconds. A host that has the document at hand sends it before. */
const PAUSE_AFTER_LOADING = 30

/**
 * While the page waits for its first document, it reads, lays out and draws a small map that nobody sees: browsers take
 * much longer over code that runs for the first time.
 */
export function rehearseWhileWaiting(isWaiting: () => boolean): void {
  window.addEventListener('load', () => {
    setTimeout(() => {
      if (isWaiting()) void rehearseOpening()
    }, PAUSE_AFTER_LOADING)
  })
}

/** Answers the drawing, which is in no page. */
export async function rehearseOpening(): Promise<Element> {
  const content = [{ id: 'sheet', class: 'sheet', title: '', rootTopic: topicWithBranch('topic', 3) }]
  const map = requireValue(await deserializeKorva(content, DefaultMetadata))
  const sheet = requireValue(map.sheets[0])
  const { element, render } = makeSVGLayer(document)
  const sources = makeInstrumentSources(element, { getSheets: () => map.sheets })
  const figure = await layoutOnceForExport({ sheet, language: fernwingLang }, sources, layoutExtensionsOfPage(), 1000)
  render(composeContentViews(figure).views)
  return element
}

function topicWithBranch(id: string, levelsBelow: number): object {
  const attached = levelsBelow > 0 ? [1, 2, 3].map(index => topicWithBranch(`${id}-${index}`, levelsBelow - 1)) : []
  return { id, class: 'topic', title: id, children: { attached } }
}

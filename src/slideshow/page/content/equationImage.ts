import type { TopicView } from '../../../document/views/topicView'
import { ExtensionProviders } from '../../../document/vocabulary/extensionIds'
import type { TopicImage } from '../../../slides/content/topicContentProvider'
import { parseSvgMarkup } from '../../../slides/text/svgMarkup'
import { makeEquationSVG } from '../../../toolkit/equation/typesetter'
import { recordContentOf, textIn } from '../../../toolkit/vocabulary/topicContent/extensionContents'

/** The TeX text of the topic's equation; empty without one. */
export function equationTextOf(topic: TopicView): string {
  const content = recordContentOf(topic.extensionBy(ExtensionProviders.Equation))
  return (content && textIn(content, 'content')) ?? ''
}

/** Markup without a color of its own, which the slide gives it; null for what can't be typeset. */
export function renderEquationImage(tex: string): TopicImage | null {
  const source = makeEquationSVG(tex)?.replaceAll('currentColor', '') ?? ''
  const root = parseSvgMarkup(source)
  if (!root) return null
  // Fractions count: one line of an equation is only a unit or two high.
  const side = (name: string) => Number.parseFloat(root.getAttribute(name) ?? '') || 0
  return { source, size: { width: side('width'), height: side('height') } }
}

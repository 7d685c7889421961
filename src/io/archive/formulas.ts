import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { recordContentOf, textIn } from '../../toolkit/vocabulary/topicContent/extensionContents'

/** The picture of a formula that came as TeX alone. No such file exists: whoever shows the formula typesets it. */
export const FORMULA_PLACEHOLDER_SOURCE = 'zuq:resources/non-existing-mathjax-placeholder.png'

export function texOf(topic: TopicView): string | null {
  const equation = recordContentOf(topic.extensionBy(ExtensionProviders.Equation))
  return equation && textIn(equation, 'content')
}

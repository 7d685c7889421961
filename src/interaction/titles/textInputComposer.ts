import { rectOf } from '../../basics/geometry/rect'
import { firstNonNullFrom } from '../../editing/context/executor'
import { type CallbackPromise, resolvedPromise } from '../../toolkit/async/callbackPromise'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import type { ComposerInput, SupportingViews } from '../handling/supportingViews'
import { type TextInputViewComposer, titleSessionOf } from './editingViews'
import { makeTextInputViewComposerForLegendItem } from './legendItemInput'
import {
  makeTextInputViewComposerForMatrixHead,
  makeTextInputViewComposerForMatrixLeadingHead,
} from './matrixHeadInput'
import {
  makeTextInputViewComposerForBoundaryTitle,
  makeTextInputViewComposerForRelationshipTitle,
  makeTextInputViewComposerForZoneTitle,
} from './titleTabInputs'
import { makeTextInputViewComposerForTopicTitle } from './topicTitleInput'

/**
 * What shows of the edited title, and where the text input lies. For a topic that has just been inserted and has no
 * figure yet it never calls back: what was shown before stays until the layout has caught up.
 */
export function makeTextInputSupportingViewComposer(): (
  input: ComposerInput,
) => CallbackPromise<Partial<SupportingViews>> {
  const compose = mergeTextInputViewComposers([
    makeTextInputViewComposerForTopicTitle(),
    makeTextInputViewComposerForBoundaryTitle(),
    makeTextInputViewComposerForRelationshipTitle(),
    makeTextInputViewComposerForLegendItem(),
    makeTextInputViewComposerForMatrixHead(),
    makeTextInputViewComposerForMatrixLeadingHead(),
    makeTextInputViewComposerForZoneTitle(),
  ])
  return input => {
    const { sheetFigure, layoutInput, layoutInstruments, layoutExtensions, zoomScale = 1 } = input
    if (!sheetFigure || !layoutInput || !layoutInstruments || !layoutExtensions) return resolvedPromise({})
    const session = titleSessionOf(input, 'topic-title')
    if (session && !sheetFigure.topicFigureByTopicId.has(session.topicId)) return () => {}
    const context = {
      input: layoutInput,
      sheetFigure,
      instruments: layoutInstruments,
      extensions: layoutExtensions,
      outdatedSheetFigureRef: { current: null },
    }
    const outlineScale = scaleFactorForReversedZooming(zoomScale)
    return resolvedPromise(withRevealing(compose({ ...input, sheetFigure, context, outlineScale }) ?? {}, input))
  }
}

function withRevealing(views: Partial<SupportingViews>, { editSession }: ComposerInput): Partial<SupportingViews> {
  const { textInputView } = views
  if (editSession?.kind !== 'text-edit' || !editSession.revealsTextInput || !textInputView) return views
  return { ...views, rectToReveal: { ...rectOf(textInputView), id: textInputView.id } }
}

/** An edited title goes before a selected one: a legend item is edited while the selection stays. */
function mergeTextInputViewComposers(composers: readonly TextInputViewComposer[]): TextInputViewComposer {
  const composeFirst = firstNonNullFrom(composers)
  return input => composeFirst(input.editSession?.kind === 'text-edit' ? { ...input, selection: null } : input)
}

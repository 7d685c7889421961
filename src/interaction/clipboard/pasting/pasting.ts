/*
 * Turns the selection or the open title edit into an asynchronous executor that carries out a
 * paste. A factory here looks at the context and the options first and returns null if it has no
 * place to paste into, which leaves the turn to the next one in makeExecutorForPasting. What the
 * clipboard holds isn't looked at until the returned executor is run with it. The executor then
 * lets a chooser turn the clipboard into a strategy, and an applier carries that strategy out on
 * the targets found before. Locks are checked while the executor is made, so it has to be made
 * anew when the selection or the locks change.
 */
import type { EditContext } from '../../../editing/context/editContext'
import {
  type AsyncExecutorFactory,
  firstAsyncMutationFactoryFrom,
  firstNonNullFrom,
} from '../../../editing/context/executor'
import { hasTopicsLocked, hasZonesContentLocked } from '../../../editing/context/lockedObjects'
import { plainTopicsOf, selectedImagesOf } from '../../../editing/context/selections'
import { canHaveFloatingTopics, sheetPositionOf } from '../../../editing/topics/insertedTopics'
import { isBrainstormingMap, placeInGrid } from './brainstormingPaste'
import {
  pasteStrategyForCalloutFragment,
  pasteStrategyForImageFragment,
  pasteStrategyForImageFragmentOntoImages,
  pasteStrategyForSummaryFragment,
  pasteStrategyForTopicsFragment,
  pasteStrategyForTopicsFragmentInGrid,
} from './fragmentStrategies'
import {
  pasteStrategyForFiles,
  pasteStrategyForImageFile,
  pasteStrategyForImageFileOntoImages,
  pasteStrategyForMarkers,
  pasteStrategyForUriList,
} from './itemStrategies'
import {
  applyPasteStrategyToImages,
  applyPasteStrategyToTopics,
  applyPasteStrategyToZones,
  pasteAsFloatingTopicsAt,
  placeAmongChildren,
} from './pasteAppliers'
import type { PasteContext, PasteOptions, PasteStrategyChooser } from './pasteStrategy'
import {
  pasteStrategyForHTML,
  pasteStrategyForPlainText,
  pasteStrategyForPlainTextInGrid,
  pasteStrategyForTextOntoImages,
} from './textStrategies'
import {
  makeExecutorForPastingIntoBoundaries,
  makeExecutorForPastingIntoLegendItem,
  makeExecutorForPastingIntoMatrixHeads,
  makeExecutorForPastingIntoRelationships,
} from './titlePaste'
import { pastedZonesOf, pasteZonesFragmentAt } from './zonesPaste'

// The selection decides where a paste goes, and the clipboard what it becomes. In both, the first that applies counts.

type PasteExecutorFactory = AsyncExecutorFactory<PasteContext, PasteOptions>

/**
 * The same content often lies on the clipboard in several forms, so the order runs from the
 * richest to the plainest. Plain text stands here twice: early while a title is edited, and last
 * otherwise, where it also gets the lone paragraphs that pasteStrategyForHTML turns down. A file
 * that comes with a text is therefore pasted as a file, unless a title is being edited.
 */
const choosePasteStrategy: PasteStrategyChooser = firstNonNullFrom([
  pasteStrategyForCalloutFragment,
  pasteStrategyForSummaryFragment,
  pasteStrategyForTopicsFragment,
  pasteStrategyForImageFragment,
  pasteStrategyForMarkers,
  pasteStrategyForHTML,
  // In an edited title, text goes before the files and links that come with it.
  (paste, options) => (paste.insertText ? pasteStrategyForPlainText(paste, options) : null),
  pasteStrategyForImageFile,
  pasteStrategyForFiles,
  pasteStrategyForUriList,
  pasteStrategyForPlainText,
])

/**
 * Copied topics and HTML outlines have no entry of their own here. Over a selected picture they
 * count just for the text that comes with them.
 */
const chooseImagePasteStrategy: PasteStrategyChooser = firstNonNullFrom([
  pasteStrategyForImageFragmentOntoImages,
  pasteStrategyForImageFileOntoImages,
  pasteStrategyForTextOntoImages,
])

/**
 * What the first three turn down goes through the general order, so files and markers work on a
 * board too. An HTML outline gets its turn only if pasteStrategyForPlainTextInGrid found no text,
 * because otherwise the lines of that text become the notes.
 */
const chooseBrainstormingPasteStrategy: PasteStrategyChooser = firstNonNullFrom([
  pasteStrategyForTopicsFragmentInGrid,
  // A copied picture comes with its name as a text.
  pasteStrategyForImageFragment,
  pasteStrategyForPlainTextInGrid,
  choosePasteStrategy,
])

/**
 * Has to precede makeExecutorForPastingIntoTopics in the chain: that one would accept the same
 * topics and place the pasted ones as ordinary children instead of in the grid.
 */
const makeExecutorForPastingIntoBrainstorming: PasteExecutorFactory = (context, options) => {
  const { sheetFigure } = options
  if (!sheetFigure || !isBrainstormingMap(sheetFigure)) return null
  const isOntoBoard = isNothingSelected(context)
  const targetIds = isOntoBoard ? [sheetFigure.modelAttributes.centralTopicId ?? ''] : topicTargetsOf(context, options)
  // Null here means locked topics or a selection of another kind, such as pictures or zones. The
  // later factories then get their turn.
  if (!targetIds) return null
  return paste => {
    // With nothing usable on the clipboard the strategy is empty, and the applier is still called,
    // with no steps to carry out.
    const strategy = chooseBrainstormingPasteStrategy(paste, options) ?? {}
    // The board's own topic isn't changed unless it is selected.
    const steps = isOntoBoard ? { ...strategy, apply: undefined, mutate: undefined } : strategy
    return applyPasteStrategyToTopics(context, steps, targetIds, placeInGrid(sheetFigure))
  }
}

const makeExecutorForPastingOntoImages: PasteExecutorFactory = (context, options) => {
  const ids = selectedImagesOf(context.selection)
  // An open edit takes the paste even if pictures are selected. The ids are those of the topics
  // that hold the pictures, which is why the lock check for topics fits.
  if (context.editSession || ids.length === 0 || hasTopicsLocked(ids, options.lockedObjects)) return null
  return async paste => {
    const strategy = chooseImagePasteStrategy(paste, options)
    // The very same context is returned when nothing fits, which tells a caller that nothing has
    // changed.
    return strategy ? applyPasteStrategyToImages(context, strategy, ids) : context
  }
}

const makeExecutorForPastingIntoTopics: PasteExecutorFactory = (context, options) => {
  const { sheetFigure } = options
  const targetIds = topicTargetsOf(context, options)
  if (!targetIds || !sheetFigure) return null
  const placeFor = placeAmongChildren(sheetFigure)
  return paste => applyPasteStrategyToTopics(context, choosePasteStrategy(paste, options) ?? {}, targetIds, placeFor)
}

const makeExecutorForPastingIntoZones: PasteExecutorFactory = (context, options) => {
  const { editSession: session, selection } = context
  const { sheetFigure, lockedObjects } = options
  const selected = selection?.kind === 'zones' ? selection.zones : []
  // The zone whose title is edited comes before the selected ones, so typing in one title doesn't
  // paste into the other zones.
  const ids = session?.kind === 'text-edit' && session.source === 'zone-title' ? [session.zoneId] : selected
  if (ids.length === 0 || !sheetFigure || hasZonesContentLocked(ids, lockedObjects)) return null
  // The sheetFigure is named again after the spread because the check above has proved it present,
  // while in the options it remains optional.
  return paste =>
    applyPasteStrategyToZones(context, choosePasteStrategy(paste, options) ?? {}, ids, { ...options, sheetFigure })
}

const makeExecutorForPastingWithNothingSelected: PasteExecutorFactory = (context, options) => {
  // A location given by the caller, for instance that of a pointer, comes before the center. With
  // neither, there is no point to paste at and the factory gives up.
  const { sheetFigure, location = options.center } = options
  if (!location || !isNothingSelected(context)) return null
  const point = sheetFigure ? sheetPositionOf(location, sheetFigure) : location
  return async paste => {
    // Zones are tried before the strategies and before the check for floating topics, so they can
    // be pasted even where floating topics aren't possible. For other content that check leaves
    // the context as it is.
    const zones = await pastedZonesOf(paste)
    if (zones) return pasteZonesFragmentAt(context, zones, point)
    if (!sheetFigure || !canHaveFloatingTopics(sheetFigure)) return context
    return pasteAsFloatingTopicsAt(context, choosePasteStrategy(paste, options) ?? {}, point)
  }
}

/** Its executor answers the context that it was made for when the clipboard holds nothing that fits. */
export const makeExecutorForPasting: PasteExecutorFactory = firstAsyncMutationFactoryFrom([
  makeExecutorForPastingIntoBrainstorming,
  makeExecutorForPastingOntoImages,
  makeExecutorForPastingIntoTopics,
  makeExecutorForPastingIntoZones,
  makeExecutorForPastingWithNothingSelected,
  makeExecutorForPastingIntoBoundaries,
  makeExecutorForPastingIntoRelationships,
  makeExecutorForPastingIntoLegendItem,
  makeExecutorForPastingIntoMatrixHeads,
])

/**
 * Both have to be missing. An open edit without a selection still has a place of its own for the
 * text.
 */
function isNothingSelected({ selection, editSession }: EditContext): boolean {
  return !selection && !editSession
}

/** The topic whose title is edited, else the selected ones. Null without any, and when one is locked. */
function topicTargetsOf({ editSession: session, selection }: EditContext, { lockedObjects }: PasteOptions) {
  const ids =
    session?.kind === 'text-edit' && session.source === 'topic-title' ? [session.topicId] : plainTopicsOf(selection)
  // It is all or nothing: if one of three selected topics is locked, the result is null and not
  // the other two ids.
  return ids && !hasTopicsLocked(ids, lockedObjects) ? ids : null
}

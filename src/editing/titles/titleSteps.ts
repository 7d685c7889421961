import type { TitleSpan } from '../../document/repository/elements'
import { changedStyleAttributes, styleFromTextAttributes, type TextStyle } from '../../layout/style/text/textStyles'
import type { TextRange } from '../../toolkit/text/textRange'
import type { TextView } from '../../toolkit/view/viewRecord'
import { isSameDocumentRevision } from '../../toolkit/vocabulary/topicTraversal'
import type { EditContext } from '../context/editContext'
import type { Executor, ExecutorFactory, ExecutorOptions } from '../context/executor'
import type { TextEditSession } from '../context/textEditSession'
import { type CommitOptions, isTextEditSessionOf, type TitleEditTarget } from './titleEditTarget'

// The life of a title edit, for any kind of object: started, changed with every key, and at last committed.

/** What the text input holds now. The steps that change a session take it among their options. */
export interface TitleChange {
  readonly text?: string
  readonly attributedText?: readonly TitleSpan[]
  /** The style that the person types in. */
  readonly defaultAttributes?: TextStyle
  readonly selection?: TextRange | null
}

export type TitleChangeStep = ExecutorFactory<void, TitleChange>
export type TitleCommitStep = ExecutorFactory<void, CommitOptions>

export function makeExecutorForStartingTitleEditingOnPointerTarget<Key, Model>(
  target: TitleEditTarget<Key, Model>,
): ExecutorFactory {
  return (context, options) => {
    const key = context.pointerTarget && target.getTargetIdFromEditTarget(context.pointerTarget)
    return startEditing(target, key, context, options)
  }
}

/** Of several selected objects, the first. */
export function makeExecutorForStartingTitleEditingOnSelectedObject<Key, Model>(
  target: TitleEditTarget<Key, Model>,
): ExecutorFactory {
  return (context, options) => {
    const key = context.selection && target.getSelectionTargets(context.selection)[0]
    return startEditing(target, key ?? null, context, options)
  }
}

function startEditing<Key, Model>(
  target: TitleEditTarget<Key, Model>,
  key: Key | null,
  context: EditContext,
  options: ExecutorOptions,
): Executor | null {
  const { sheetFigure, lockedObjects } = options
  if (context.editSession || key === null || !sheetFigure) return null
  if (!target.checkEditPermission(key, sheetFigure, lockedObjects)) return null
  const model = target.getTargetModel(key, context, options)
  if (model === null) return null
  return () => ({
    ...context,
    editSession: target.createStartingInPlaceEditingEditSession(model),
    selection: target.createEditSelection(model),
  })
}

/** Keeps of the typing style only what differs from the title's own. */
export function makeExecutorForChangingEditedTitleText<Key, Model>(
  target: TitleEditTarget<Key, Model>,
): TitleChangeStep {
  return (context, { sheetFigure, text, attributedText, defaultAttributes, selection }) => {
    const session = context.editSession
    if (!isTextEditSessionOf(session, target) || !sheetFigure || text === undefined) return null
    const key = target.getTargetIdFromEditSession(session)
    if (key === null) return null
    // A colleague may have folded the title away. Whoever is typing into it still sees the text input, and goes on.
    const titleView = target.getTitleTextView?.(key, sheetFigure)
    const style = titleView && {
      defaultAttributes: defaultAttributes && changedStyleAttributes(defaultAttributes, styleOf(titleView)),
    }
    return () => withSession(context, session, { text, attributedText, ...style, selection, edited: true })
  }
}

function styleOf({ textColor, textBackgroundColor, ...font }: TextView): TextStyle {
  return styleFromTextAttributes({
    ...font,
    textColor: textColor ?? undefined,
    textBackgroundColor: textBackgroundColor ?? undefined,
  })
}

export function makeExecutorForChangingEditedPlainTitleText<Key, Model>(
  target: TitleEditTarget<Key, Model>,
): TitleChangeStep {
  return (context, { text, selection }) => {
    const session = context.editSession
    if (!isTextEditSessionOf(session, target) || text === undefined) return null
    return () => withSession(context, session, { text, selection, edited: true })
  }
}

export function makeExecutorForChangingTitleEditingSelection<Key, Model>(
  target: TitleEditTarget<Key, Model>,
): TitleChangeStep {
  return (context, { selection }) => {
    const session = context.editSession
    if (!isTextEditSessionOf(session, target) || !selection) return null
    return () => withSession(context, session, { selection })
  }
}

/** Writes what was typed. With nothing to write, or nothing left to write it to, the session just ends. */
export function makeExecutorForCommittingTitleEditing<Key, Model>(
  target: TitleEditTarget<Key, Model>,
): TitleCommitStep {
  return (context, options) => {
    const session = context.editSession
    if (!isTextEditSessionOf(session, target)) return null
    return () =>
      commitSession(context, session, () => {
        const key = target.getTargetIdFromEditSession(session)
        const model = key === null ? null : target.getTargetModel(key, context, options)
        if (model === null || !target.checkTargetEdited(model, session)) return context
        return target.updateTargetModel(model, session, context, options)
      })
  }
}

/** A session that has changed the sheet stays until the layout shows the change; any other ends. None writes twice. */
export function commitSession(context: EditContext, session: TextEditSession, write: () => EditContext): EditContext {
  const written = session.committed ? context : write()
  return isSameDocumentRevision(written.sheet, context.sheet)
    ? { ...context, editSession: null }
    : withSession({ ...written, typedSheet: written.sheet }, session, { committed: true })
}

/** Asks that the text input be scrolled into view. */
export function revealTextInput(context: EditContext): EditContext {
  return withRevealing(context, true)
}

export function concealTextInput(context: EditContext): EditContext {
  return withRevealing(context, false)
}

function withRevealing(context: EditContext, revealsTextInput: boolean): EditContext {
  const session = context.editSession
  return session?.kind === 'text-edit' ? withSession(context, session, { revealsTextInput }) : context
}

function withSession(
  context: EditContext,
  session: TextEditSession,
  changes: Partial<Omit<TextEditSession, 'kind' | 'source'>>,
): EditContext {
  return { ...context, editSession: { ...session, ...changes } }
}

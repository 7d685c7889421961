import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TextView } from '../../toolkit/view/viewRecord'
import type { EditContext, EditSession, PointerTarget, Selection } from '../context/editContext'
import type { ExecutorOptions } from '../context/executor'
import type { LockedObject } from '../context/lockedObjects'
import type { TextEditSession } from '../context/textEditSession'

/**
 * How one kind of titled object takes part in editing in place. `Key` names such an object, and `Model` is what the
 * sheet has of it. The functions that find keys answer none for things of other kinds.
 */
export interface TitleEditTarget<Key, Model> {
  readonly editSessionSource: TextEditSession['source']
  getTargetIdFromEditTarget(pointerTarget: PointerTarget): Key | null
  getTargetIdFromEditSession(session: TextEditSession): Key | null
  getSelectionTargets(selection: Selection): readonly Key[]
  getTargetModel(key: Key, context: EditContext, options: ExecutorOptions): Model | null
  /** The title as it is drawn, of kinds whose titles have styled runs; null while the object has no figure. */
  getTitleTextView?(key: Key, sheetFigure: SheetFigure): TextView | null
  checkEditPermission(key: Key, sheetFigure: SheetFigure, lockedObjects: readonly LockedObject[] | undefined): boolean
  createStartingInPlaceEditingEditSession(model: Model): TextEditSession
  /** The object alone. */
  createEditSelection(model: Model): Selection
  /** Whether the session has anything to write. */
  checkTargetEdited(model: Model, session: TextEditSession): boolean
  /** Writes the session into the sheet. */
  updateTargetModel(model: Model, session: TextEditSession, context: EditContext, options: CommitOptions): EditContext
}

export type CommitOptions = ExecutorOptions & {
  /** Set where the layout cuts long titles: one that was just edited then shows whole. */
  readonly titleTextFolding?: object | null
}

export function isTextEditSessionOf(
  session: EditSession | null,
  target: Pick<TitleEditTarget<unknown, unknown>, 'editSessionSource'>,
): session is TextEditSession {
  return session?.kind === 'text-edit' && session.source === target.editSessionSource
}

import type { Rect } from '../../basics/geometry/rect'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { StringTranslator } from '../../toolkit/async/translator'
import type { EditContext } from './editContext'
import type { LockedObject } from './lockedObjects'

/**
 * A command. It answers null where it doesn't apply, which is what greys it out in the host's menus; so it is asked
 * after every change, and must be quick and free of effects. The work is the executor's.
 */
export type ExecutorFactory<Payload = void, Options = unknown> = (
  context: EditContext,
  options: ExecutorOptions & Options,
) => Executor<Payload> | null

/** Answers the context after the command; the one it started from when there is nothing to change. */
export type Executor<Payload = void> = (payload: Payload) => EditContext

/** A command that has to wait for something, such as the import of a pasted file. */
export type AsyncExecutorFactory<Payload = void, Options = unknown> = (
  context: EditContext,
  options: ExecutorOptions & Options,
) => ((payload: Payload) => Promise<EditContext>) | null

/** What every command may ask about the page. */
export interface ExecutorOptions {
  /** The last layout, which may be a moment older than the sheet. */
  readonly sheetFigure?: SheetFigure | null
  /** Gives the default titles. Without it they stay English, their placeholders unfilled. */
  readonly $T?: StringTranslator
  /** The layout's language, which orders labels. */
  readonly language?: string
  readonly lockedObjects?: readonly LockedObject[]
  /** In content coordinates. */
  readonly visibleArea?: Rect
  readonly shouldStartEditingAfterInsertingTopic?: boolean
}

/** The first of the commands that applies. None at all make one that always applies and changes nothing. */
export function firstExecutableMutationFactoryFrom<Payload = void, Options = unknown>(
  factories: readonly ExecutorFactory<Payload, Options>[],
): ExecutorFactory<Payload, Options> {
  return factories.length === 0 ? context => () => context : firstNonNullFrom(factories)
}

export function firstAsyncMutationFactoryFrom<Payload = void, Options = unknown>(
  factories: readonly AsyncExecutorFactory<Payload, Options>[],
): AsyncExecutorFactory<Payload, Options> {
  return factories.length === 0 ? context => async () => context : firstNonNullFrom(factories)
}

/** Asks the functions in turn until one has an answer. */
export function firstNonNullFrom<Arguments extends readonly unknown[], Result>(
  functions: readonly ((...values: Arguments) => Result | null | undefined)[],
): (...values: Arguments) => Result | null {
  return (...values) => {
    for (const ask of functions) {
      const answer = ask(...values)
      if (answer !== null && answer !== undefined) return answer
    }
    return null
  }
}

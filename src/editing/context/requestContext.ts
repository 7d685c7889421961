import { identityStringTranslator, type StringTranslator } from '../../toolkit/async/translator'
import type { EditContext, Selection } from './editContext'
import type { EditRequest } from './editRequest'
import type { Executor, ExecutorFactory, ExecutorOptions } from './executor'
import { hasZonesContentLocked } from './lockedObjects'

// Commands written as a list of conditions: each getter answers what the command needs, or null where it is lacking.

type RequestOptions = ExecutorOptions & { readonly request?: EditRequest }

/** An edit context and a command's options, side by side. */
export type RequestContext<Options = unknown> = Pick<
  EditContext,
  'sheet' | 'selection' | 'pointerTarget' | 'editSession'
> &
  Pick<RequestOptions, 'sheetFigure' | 'request' | 'lockedObjects'> & {
    readonly input: EditContext
    readonly options: RequestOptions & Options
    readonly $T: StringTranslator
  }

export function requestContextOf<Options>(
  input: EditContext,
  options: RequestOptions & Options,
): RequestContext<Options> {
  const { sheet, selection, pointerTarget, editSession } = input
  const { sheetFigure, request, lockedObjects, $T = identityStringTranslator } = options
  return { input, options, sheet, selection, pointerTarget, editSession, sheetFigure, request, lockedObjects, $T }
}

/** A command that applies where `collect` finds what it needs. */
export function makeRequestMutationFactory<Collected, Payload = void, Options = unknown>(
  collect: (context: RequestContext<Options>) => Collected | null,
  mutate: (context: RequestContext<Options>, collected: Collected) => Executor<Payload> | null,
): ExecutorFactory<Payload, Options> {
  return (input, options) => {
    const context = requestContextOf<Options>(input, options)
    const collected = collect(context)
    return collected === null ? null : mutate(context, collected)
  }
}

/** The answers of all getters in order; null as soon as one has none. */
export function collectAllOrNone<Results extends readonly unknown[], Options = unknown>(
  ...getters: { [Index in keyof Results]: (context: RequestContext<Options>) => Results[Index] | null }
): (context: RequestContext<Options>) => Results | null {
  return context => {
    const results: unknown[] = []
    for (const get of getters) {
      const result = get(context)
      if (result === null) return null
      results.push(result)
    }
    return results as readonly unknown[] as Results
  }
}

export function notInEditSession({ editSession }: RequestContext): true | null {
  return editSession ? null : true
}

export function selectedZonesOf({ selection }: RequestContext): Extract<Selection, { kind: 'zones' }> | null {
  return selection?.kind === 'zones' && selection.zones.length > 0 ? selection : null
}

/** Null also when the content of any of them is locked. */
export function selectedUnlockedZones(context: RequestContext): readonly string[] | null {
  const zones = selectedZonesOf(context)?.zones
  return zones && !hasZonesContentLocked(zones, context.lockedObjects) ? zones : null
}

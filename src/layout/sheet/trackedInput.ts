import type { LayoutInput } from '../engine/layoutInput'
import type { ReusabilityHelper } from '../engine/reusability'
import { makeSheetTracker } from './trackedSheet'

/** The layout input as computations see it: each depends on the members that it reads, and on nothing else of it. */
export interface InputTracker {
  readonly input: LayoutInput
  /** Makes the next input part of the run. */
  readonly update: (next: LayoutInput) => void
}

type TrackedKey = Exclude<keyof LayoutInput, 'sheet'>

export function makeInputTracker(store: ReusabilityHelper): InputTracker {
  const sheetTracker = makeSheetTracker(store)
  // Every member is there, so that its absence too can be depended on.
  const defaults: { readonly [Key in TrackedKey]-?: undefined } = {
    scopeTopicId: undefined,
    hiddenFloatingTopics: undefined,
    placeholderTopics: undefined,
    linkPreviews: undefined,
    language: undefined,
    cjkFontFamily: undefined,
    titleTextFolding: undefined,
    taskMembers: undefined,
    resourceStates: undefined,
    appBackgroundColor: undefined,
    sheetAppearance: undefined,
  }
  const keys = Object.keys(defaults) as TrackedKey[]
  const input: LayoutInput = Object.defineProperties(
    {},
    {
      sheet: { enumerable: true, get: sheetTracker.current },
      ...Object.fromEntries(keys.map(key => [key, { enumerable: true, get: () => store.get('input', key) }])),
    },
  )
  return {
    input,
    update(next) {
      sheetTracker.update(next.sheet ?? null)
      for (const key of keys) store.set('input', key, next[key])
    },
  }
}

import { isStructurallyEqual } from '../../basics/equality'
import type { LayoutInput, LiveLinkPreview } from '../engine/layoutInput'
import type { ReusabilityHelper } from '../store/reusability'
import { makeSheetTracker, TrackedMap } from './trackedSheet'

/** The layout input as computations see it: each depends on the members that it reads, and on nothing else of it. */
export interface InputTracker {
  readonly input: LayoutInput
  /** Makes the next input part of the run. */
  readonly update: (next: LayoutInput) => void
}

type TrackedKey = Exclude<keyof LayoutInput, 'sheet' | 'linkPreviews'>

export function makeInputTracker(store: ReusabilityHelper): InputTracker {
  const sheetTracker = makeSheetTracker(store)
  const linkPreviewTracker = makeLinkPreviewTracker(store)
  // Every member is there, so that its absence too can be depended on.
  const defaults: { readonly [Key in TrackedKey]-?: undefined } = {
    scopeTopicId: undefined,
    hiddenFloatingTopics: undefined,
    placeholderTopics: undefined,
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
      linkPreviews: { enumerable: true, get: linkPreviewTracker.current },
      ...Object.fromEntries(keys.map(key => [key, { enumerable: true, get: () => store.get('input', key) }])),
    },
  )
  return {
    input,
    update(next) {
      sheetTracker.update(next.sheet ?? null)
      linkPreviewTracker.update(next.linkPreviews ?? NO_PREVIEWS)
      for (const key of keys) store.set('input', key, next[key])
    },
  }
}

type LinkPreviews = ReadonlyMap<string, LiveLinkPreview>

const NO_PREVIEWS: LinkPreviews = new Map()
const LINK_PREVIEW = 'inputLinkPreview'

/** Every topic looks for its preview, and previews arrive one by one: each concerns its own topic alone. */
function makeLinkPreviewTracker(store: ReusabilityHelper) {
  const trackedMapOf = (previews: LinkPreviews): LinkPreviews =>
    new TrackedMap(previews, topicId => void store.track(LINK_PREVIEW, topicId))
  let source = NO_PREVIEWS
  let tracked = trackedMapOf(source)
  return {
    current: () => tracked,
    update(next: LinkPreviews): void {
      if (next === source) return
      for (const topicId of new Set([...source.keys(), ...next.keys()])) {
        if (!isStructurallyEqual(source.get(topicId), next.get(topicId))) store.invalidate(LINK_PREVIEW, topicId)
      }
      source = next
      tracked = trackedMapOf(next)
    },
  }
}

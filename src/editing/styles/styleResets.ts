/*
 * Works out what must be set to null, or rewritten, to take given aspects of style away from
 * elements. A table maps the name of each reset to a maker of clearers; the clearers for the names
 * asked for fill one change per element. Applying the resets and asking whether they would do
 * anything both use this same change, so the two agree as long as a clearer leaves the change
 * empty when it finds nothing.
 */
import { isStructurallyEqual } from '../../basics/equality'
import { doesExist } from '../../basics/existence'
import type { TitleSpan } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { EXTENDED_STYLE_PROVIDER } from '../../document/vocabulary/extensionIds'
import type { StyleKey } from '../../layout/style/styleCascade'
import { COLOR_EXTENDED_STYLE_KEYS, SKELETON_EXTENDED_STYLE_KEYS } from '../../toolkit/vocabulary/extendedStyleKeys'
import { TOPIC_IMAGE_STYLE_KEYS, TOPIC_STYLE_KEYS } from '../../toolkit/vocabulary/styleKeys'
import { extensionContentFor, recordContentOf } from '../../toolkit/vocabulary/topicContent/extensionContents'
import {
  changeElements,
  isEmpty,
  type StyleChange,
  type StyledElement,
  type StyledKind,
  styledElementOf,
  styleKeysOf,
} from './styledElements'

/** What a color theme governs. */
export const COLOR_STYLE_KEYS: readonly StyleKey[] = [
  'textColor',
  'textBackgroundColor',
  'fillColor',
  'lineColor',
  'borderLineColor',
]

const isColor = (key: string) => COLOR_STYLE_KEYS.some(color => color === key)

/** What a skeleton governs in the style of a class. */
export const SKELETON_STYLE_KEYS: readonly StyleKey[] = TOPIC_STYLE_KEYS.filter(
  key => !isColor(key) && key !== 'alignmentByLevel',
)

/** Takes away from the elements what the resets name, all in one transaction. */
export function resetElements(
  sheet: SheetView,
  kind: StyledKind,
  ids: Iterable<string>,
  ...names: readonly StyleReset[]
): SheetView {
  return changeElements(sheet, kind, ids, changeMakerFor(kind, names))
}

/** Whether the resets would change any of the elements. */
export function hasAnythingToReset(
  sheet: SheetView,
  kind: StyledKind,
  ids: readonly string[],
  ...names: readonly StyleReset[]
): boolean {
  const changeFor = changeMakerFor(kind, names)
  // An id without an element of this kind doesn't count, and the search ends at the first element
  // with a change.
  return ids.some(id => {
    const element = styledElementOf(sheet, kind, id)
    return element !== null && !isEmpty(changeFor(element))
  })
}

export type StyleReset = keyof typeof resets

/** Notes in the change what there is to take away from an element. */
type Clearer = (element: StyledElement, change: StyleChange) => void

/**
 * The keys of this table are the names that callers may pass, since StyleReset is derived from it.
 */
const resets = {
  style: kind => clearing(styleKeysOf(kind)),
  colors: kind => clearing(styleKeysOf(kind).filter(isColor)),
  // Together with "colors" this covers the same keys as "style", and none of them twice.
  skeletonAttributes: kind => clearing(styleKeysOf(kind).filter(key => !isColor(key))),

  titleSpans: () => clearingInRuns(() => true),
  titleSpanColors: () => clearingInRuns(isColor),
  titleSpanSkeleton: () => clearingInRuns(key => !isColor(key)),

  // Of topics only.
  extendedStyle: () => clearingExtended(() => true),
  colorExtendedStyle: () => clearingExtended(among(COLOR_EXTENDED_STYLE_KEYS)),
  skeletonExtendedStyle: () => clearingExtended(among(SKELETON_EXTENDED_STYLE_KEYS)),
  customWidth: () => clearing(['customWidth']),
  structureClass: () => clearing(['structureClass']),
  imageStyle: () => clearing(TOPIC_IMAGE_STYLE_KEYS),

  // Older documents say "no fill" by the color. A skeleton takes that away; a color theme leaves it, as a pattern.
  noneFillColor: () => forNoneFill({ fillColor: null }),
  noneFill: () => forNoneFill({ fillColor: null, fillPattern: 'none' }),
} satisfies Record<string, (kind: StyledKind) => Clearer>

function changeMakerFor(kind: StyledKind, names: readonly StyleReset[]): (element: StyledElement) => StyleChange {
  // The clearers are made once and shared by all elements, while each element gets a fresh change.
  // They run in the order of the names, so where two set the same key, the later one wins: after
  // "style" has set the fill pattern to null, "noneFill" sets it to "none".
  const clearers = names.map(name => resets[name](kind))
  return element => {
    const change: StyleChange = {}
    for (const clear of clearers) clear(element, change)
    return change
  }
}

function clearing(keys: readonly Exclude<keyof StyleChange, 'extensions'>[]): Clearer {
  return (element, change) => {
    // Only values that are there are set to null. Writing null for absent ones would make every
    // element look as if it had something to reset.
    for (const key of keys) if (doesExist(element[key])) change[key] = null
  }
}

function forNoneFill(attributes: StyleChange): Clearer {
  return (element, change) => {
    if (element.fillColor === 'none') Object.assign(change, attributes)
  }
}

/** Neighbours that come out alike join. */
function clearingInRuns(goes: (key: string) => boolean): Clearer {
  const stays = ([key, value]: readonly [string, unknown]) => doesExist(value) && !goes(key)
  // The text of a run is no style. Without this exception a reset that takes every key would find
  // something to clear in any run with a text.
  const isCleared = ([key, value]: readonly [string, unknown]) => key !== 'text' && doesExist(value) && goes(key)
  return ({ attributedTitle }, change) => {
    // Where no run loses anything the title stays out of the change, even if some neighbours could
    // be joined.
    if (!attributedTitle?.some(run => Object.entries(run).some(isCleared))) return
    // The runs are built anew, so joining texts never alters the element's own. If "ab" and "cd"
    // differ in textColor alone and colors are cleared, the second finds an equal style before it
    // and the result is one run, "abcd".
    const runs: { text: string; readonly style: Omit<TitleSpan, 'text'> }[] = []
    for (const { text, ...given } of attributedTitle) {
      const style = Object.fromEntries(Object.entries(given).filter(stays))
      const last = runs.at(-1)
      if (last && isStructurallyEqual(last.style, style)) last.text += text
      else runs.push({ text, style })
    }
    change.attributedTitle = runs.map(({ text, style }) => ({ text, ...style }))
  }
}

function clearingExtended(goes: (key: string) => boolean): Clearer {
  return ({ extensions }, change) => {
    const content = recordContentOf(extensions?.[EXTENDED_STYLE_PROVIDER])
    if (!content || !Object.keys(content).some(goes)) return
    const kept = Object.entries(content).filter(([key]) => !goes(key))
    // The entry is written back with the keys that stay, so clearing the colors keeps the rest of
    // the extended style. Each such reset starts from the element's stored content, not from what
    // another has noted in the change.
    change.extensions = { [EXTENDED_STYLE_PROVIDER]: extensionContentFor(Object.fromEntries(kept)) }
  }
}

function among(keys: readonly string[]): (key: string) => boolean {
  return key => keys.includes(key)
}

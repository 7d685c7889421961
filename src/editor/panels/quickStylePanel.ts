import { combineLatest, filter, merge, type Subscription, skip } from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import type { Size } from '../../basics/geometry/size'
import {
  makeTopicQuickStylePreviewsComposer,
  type QuickStyleInput,
  type TopicStylePreview,
  topicWithQuickStyles,
} from '../../editing/properties/quickStylePreviews'
import { makeTextMeasurementKeys } from '../../layout/engine/cachedTextMeasurer'
import { fernwingLang } from '../../themes/texts/languages'
import { publisher } from '../../toolkit/streams/streams'
import { convertForeignObjectToSVGText } from '../../toolkit/svg/plainSvgText'
import { makePreviewSVG } from '../../toolkit/svg/svgLayer'
import { makeSyncTextMeasurerForSVG, type SyncTextMeasurer } from '../../toolkit/svg/textMeasurer'
import type { GroupView } from '../../toolkit/view/viewRecord'
import { isNotQuickStyleClass } from '../../toolkit/vocabulary/topicClass'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import { getViewerTranslator } from '../providers/viewerTranslator'
import type { SheetState, SheetStateValue } from '../sheets/sheetState'
import type { LayoutTools } from '../viewer/layout/layoutTools'
import { $isShowingFormatPanel } from './formatPanel'

/** A picture of the selected topic in one style: standalone SVG without any HTML in it. */
export interface HostStylePreview {
  readonly styleClass: string
  readonly svg: string
}

const $isShowingQuickStyle = publisher(false)

/** They are large, and change far less often than the map. */
let candidatesSentLast: readonly HostStylePreview[] | null = null

const PREVIEW_SIZE = { topicNodeWidth: 240, topicNodeHeight: 48 }
const composeStylePreviewViews = makeTopicQuickStylePreviewsComposer(PREVIEW_SIZE)
const composeEffectiveAlone = makeTopicQuickStylePreviewsComposer(PREVIEW_SIZE, [])

export const quickStyleCommands: Pick<CommandHandlers, 'ToggleQuickStyle'> = {
  ToggleQuickStyle: ({ isShowing }) => $isShowingQuickStyle.next(isShowing),
}

export function hasQuickStyle({ selection, sheetFigure }: SheetStateValue): boolean {
  return sheetFigure !== null && topicWithQuickStyles(selection, sheetFigure) !== null
}

/** Sends the previews after every change of the shown sheet. They are drawn only for a panel that is shown. */
export function subscribeQuickStyle(
  { $selection, $sheet, $sheetFigure }: SheetState,
  isActive: () => boolean,
  { layoutInstruments, layoutExtensions }: LayoutTools,
  send: SendEvent,
): Subscription {
  const measureText = makePreviewTextMeasurer()

  function inputNow(): QuickStyleInput | null {
    const sheetFigure = $sheetFigure.value
    return (
      sheetFigure && {
        selection: $selection.value,
        sheetFigure,
        layoutInput: { sheet: $sheet.value, language: fernwingLang },
        layoutInstruments: { ...layoutInstruments, $T: getViewerTranslator(), measureText },
        layoutExtensions,
      }
    )
  }

  const $opened = [$isShowingFormatPanel, $isShowingQuickStyle].map($isShowing =>
    $isShowing.pipe(skip(1), filter(Boolean)),
  )
  return merge(combineLatest([$selection, $sheet, $sheetFigure]), ...$opened)
    .pipe(filter(isActive))
    .subscribe(() => {
      const [showsEffective, showsCandidates] = [$isShowingFormatPanel.value, $isShowingQuickStyle.value]
      const input = showsEffective || showsCandidates ? inputNow() : null
      const composition = input && (showsCandidates ? composeStylePreviewViews : composeEffectiveAlone)(input)
      if (composition && showsCandidates) {
        const candidates = composition.candidates.map(preview => hostPreviewOf(preview, 'candidate'))
        if (!isStructurallyEqual(candidates, candidatesSentLast)) send('UpdateQuickStyleCandidates', candidates)
        candidatesSentLast = candidates
      }
      const effective = composition && showsEffective ? hostPreviewOf(composition.effective, 'effective') : null
      send('UpdateQuickStyleEffective', effective ?? { svg: '', styleClass: '' })
    })
}

/** Previews show the same few titles over and over, and each measuring makes the page lay out. */
function makePreviewTextMeasurer(): SyncTextMeasurer {
  const sizes = new Map<string, Size>()
  const keyOf = makeTextMeasurementKeys()
  return view => {
    const key = keyOf(view)
    const size = sizes.get(key) ?? makeSyncTextMeasurerForSVG(document.body)(view)
    // A size may have been taken in a fallback for a font that is still on its way.
    if (document.fonts.status === 'loaded') sizes.set(key, size)
    return size
  }
}

/** By role and class. Most edits leave the previews as they were. */
const drawnLast = new Map<string, { readonly view: GroupView; readonly drawn: HostStylePreview }>()

function hostPreviewOf(preview: TopicStylePreview, role: string): HostStylePreview {
  const key = `${role}-${preview.className}`
  const last = drawnLast.get(key)
  const drawn = last && isStructurallyEqual(last.view, preview.view) ? last.drawn : drawPreview(preview, role)
  drawnLast.set(key, { view: preview.view, drawn })
  return drawn
}

function drawPreview({ className, view }: TopicStylePreview, role: string): HostStylePreview {
  const styleClass = isNotQuickStyleClass(className) ? 'Default' : className
  // Fixed ids, so that equal pictures are equal texts; different ones, for a host that puts them into one page.
  const svg = makePreviewSVG(view, document, { idPrefix: `${role}-${styleClass}` })
  convertForeignObjectToSVGText(svg)
  return { styleClass, svg: new XMLSerializer().serializeToString(svg) }
}

import { combineLatest, filter, merge, type Subscription, skip } from 'rxjs'
import { isStructurallyEqual } from '../../document/equality'
import {
  makeTopicQuickStylePreviewsComposer,
  type QuickStyleInput,
  type TopicStylePreview,
  topicWithQuickStyles,
} from '../../editing/properties/quickStylePreviews'
import { fernwingLang } from '../../themes/texts/languages'
import { publisher } from '../../toolkit/streams/streams'
import { convertForeignObjectToSVGText } from '../../toolkit/svg/plainSvgText'
import { makePreviewSVG } from '../../toolkit/svg/svgLayer'
import { makeSyncTextMeasurerForSVG } from '../../toolkit/svg/textMeasurer'
import { isNotQuickStyleClass } from '../../toolkit/vocabulary/topicClass'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import { getViewerTranslator } from '../providers/viewerTranslator'
import type { SheetState, SheetStateValue } from '../sheets/sheetState'
import type { LayoutTools } from '../viewer/layoutTools'
import { $isShowingFormatPanel } from './formatPanel'

/** A picture of the selected topic in one style: standalone SVG without any HTML in it. */
export type HostStylePreview = { readonly styleClass: string; readonly svg: string }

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
  function inputNow(): QuickStyleInput | null {
    const sheetFigure = $sheetFigure.value
    return (
      sheetFigure && {
        selection: $selection.value,
        sheetFigure,
        layoutInput: { sheet: $sheet.value, language: fernwingLang },
        layoutInstruments: {
          ...layoutInstruments,
          $T: getViewerTranslator(),
          measureText: makeSyncTextMeasurerForSVG(document.body),
        },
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

function hostPreviewOf({ className, view }: TopicStylePreview, role: string): HostStylePreview {
  const styleClass = isNotQuickStyleClass(className) ? 'Default' : className
  // Fixed ids, so that equal pictures are equal texts; different ones, for a host that puts them into one page.
  const svg = makePreviewSVG(view, document, { idPrefix: `${role}-${styleClass}` })
  convertForeignObjectToSVGText(svg)
  return { styleClass, svg: new XMLSerializer().serializeToString(svg) }
}

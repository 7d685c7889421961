import type { CommandHandlers } from '../commands/commandTable'
import { $richLinkOverlayConfig } from './overlay/overlayConfig'
import { linkPreviewRuntime } from './pagePreviews'

export const linkPreviewCommands: Pick<
  CommandHandlers,
  'ApplyLinkPreviewResults' | 'SetLinkPreviewContext' | 'SetLinkPreviewConfig'
> = {
  ApplyLinkPreviewResults: ({ results }) => linkPreviewRuntime.applyResults(results ?? []),
  SetLinkPreviewContext: context => linkPreviewRuntime.setContext(context),
  SetLinkPreviewConfig({ strings, totalMemoryBytes }) {
    const former = $richLinkOverlayConfig.value
    $richLinkOverlayConfig.next({
      strings: { ...former.strings, ...strings },
      totalMemoryBytes: totalMemoryBytes ?? former.totalMemoryBytes,
    })
  },
}

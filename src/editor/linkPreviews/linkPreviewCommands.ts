/*
 * Passes the host's link preview results and context on to the page's previews, and merges its
 * settings into the shared overlay configuration.
 */
import type { CommandHandlers } from '../commands/commandTable'
import { $richLinkOverlayConfig } from './overlay/overlayConfig'
import type { PagePreviews } from './pagePreviews'

export const makeLinkPreviewCommands = (
  linkPreviews: PagePreviews,
): Pick<CommandHandlers, 'ApplyLinkPreviewResults' | 'SetLinkPreviewContext' | 'SetLinkPreviewConfig'> => ({
  ApplyLinkPreviewResults: ({ results }) => linkPreviews.applyResults(results ?? []),
  SetLinkPreviewContext: context => linkPreviews.setContext(context),
  SetLinkPreviewConfig({ strings, totalMemoryBytes }) {
    const former = $richLinkOverlayConfig.value
    // A call with only `totalMemoryBytes` keeps the former strings; a given string replaces just
    // the one under its key.
    $richLinkOverlayConfig.next({
      strings: { ...former.strings, ...strings },
      totalMemoryBytes: totalMemoryBytes ?? former.totalMemoryBytes,
    })
  },
})

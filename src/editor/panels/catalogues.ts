/*
 * Answers the host's requests for the contents of its pickers. Each kind of request is mapped to
 * one list, which goes back through the send function that the factory was given. Primary
 * illustrations come from a promise; the other lists are sent before the handler returns. Markers
 * pass a module-wide flag that other callers of updateMarkerGroups share, so whoever comes first
 * sends them.
 */
import {
  getPrimaryIllustrationGroups,
  getSecondaryIllustrationGroups,
  searchIllustrationGroups,
} from '../../themes/pictures/illustrations'
import { getMarkerGroups } from '../../themes/pictures/markers'
import { getStickerGroups } from '../../themes/pictures/stickers'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import { getClassicColors, getSkeletons, getSmartColors } from '../themes/themeLists'

/** Which list the host asks for. */
export type CatalogueRequest =
  | { readonly kind: 'skeleton' | 'smartColor' | 'classicColor' | 'marker' | 'sticker' | 'illustration' }
  | { readonly kind: 'secondaryIllustration'; readonly id: string }
  | { readonly kind: 'searchIllustration'; readonly pattern: string }

/** The lists that the host's pickers show. An unknown kind gets no answer. */
export const makeCatalogueCommands = (send: SendEvent): Pick<CommandHandlers, 'FetchMosspoolOrFernwing'> => ({
  FetchMosspoolOrFernwing(request) {
    switch (request.kind) {
      case 'skeleton':
        return send('InitMosspool', { skeletons: getSkeletons() })
      case 'smartColor':
        return send('InitMosspool', { smartColors: getSmartColors() })
      case 'classicColor':
        return send('InitMosspool', { classicColors: getClassicColors() })
      case 'marker':
        return updateMarkerGroups(send)
      case 'sticker':
        return send('InitFernwing', { sticker: getStickerGroups() })
      case 'illustration':
        // The answer leaves only when the promise resolves, so it can follow the answers to later
        // requests. The void makes this case return nothing, like the others.
        return void getPrimaryIllustrationGroups().then(illustration => send('InitFernwing', { illustration }))
      case 'secondaryIllustration':
        return send('UpdateSecondaryIllustration', { illustration: getSecondaryIllustrationGroups(request.id) })
      case 'searchIllustration':
        return send('UpdateSearchedIllustration', { illustration: searchIllustrationGroups(request.pattern) })
    }
  },
})

let isMarkerGroupsInitialized = false

/** Sends the markers, once in the life of the page. */
export function updateMarkerGroups(send: SendEvent): void {
  if (isMarkerGroupsInitialized) return
  // Set before the sending, so that a call made while the event is being handled already finds it
  // true.
  isMarkerGroupsInitialized = true
  send('InitFernwing', { marker: getMarkerGroups() })
}

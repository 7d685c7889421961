import { publisher } from '../../../toolkit/streams/streams'

/** What the host has said about covers and frames. */
export interface RichLinkOverlayConfig {
  readonly strings: CoverStrings
  /** Of the device; it decides how many embedded pages run at a time. */
  readonly totalMemoryBytes: number | null
}

export type CoverStrings = Readonly<Record<'loading' | 'loadFailed' | 'retry' | 'tapToLoad', string>>

export const $richLinkOverlayConfig = publisher<RichLinkOverlayConfig>({
  strings: {
    loading: 'Loading…',
    loadFailed: 'Load failed, please try again.',
    retry: 'Retry',
    tapToLoad: 'Tap to load',
  },
  totalMemoryBytes: null,
})

import type { Slideshow } from '../deck/slideshow'
import type { PresentationView } from '../views/presenting/presentationView'
import type { SheetSlideState } from './content/sheetSlideState'
import type { GuestProxy, HostProxy } from './relay'

/** What the host puts into the page before its script runs. */
export interface SlideActions {
  /** "guest", "preview", or anything else for presenting. A guest is asked nothing more. */
  presenterType(): string
  currentSheetId(): string
  /** Where the talk starts; null for the sheet's root topic. */
  currentTopic(): string | null
  /** "16:9", "4:3", "9:16" or "3:4". */
  getSlideAspectRatio(): string
  getSlideAppearance(): string
  /** "true" for yes, like `isShowWatermark`. */
  isShowAnimation(): string
  isShowWatermark(): string
  /** What a preview says when all slides of its topic are switched off. */
  getSlidesHiddenHint(): string
  /** The page takes commands from now on. Never called for a document that can't be read. */
  onPresenterPrepared(): void
  /** The last slide is gone. */
  onPresentingEnd(): void
  /** A request is over, and a slide of this topic shows. */
  onTransitionEnd(topicId: string): void
}

/** The globals by which the page and its host reach each other. */
export interface PresentationGlobals {
  readonly slideActions: SlideActions
  dispatchToWebView(name: string, argument?: unknown): void
  /** On a presenting page the host's, which carries calls away; on a guest the page's, which takes them. */
  presenterProxy?: HostProxy | GuestProxy
  slideshow?: Slideshow
  slideState?: SheetSlideState
  presentationView?: PresentationView
  setSlideSkippedLayer?(isHidden: boolean): void
  /** Looks again how large the web view is. */
  checkPresentationSize?(): void
}

export type PresentationWindow = Window & PresentationGlobals

/*
 * Boots the page in one of three modes. A guest only gets a view behind a proxy and loads no
 * document. The other two load the document, build a slideshow from the host's settings and put a
 * view on stage; presenting also relays the talk to the host's proxy and reports its progress. The
 * order matters: fonts come before the slideshow, and the page globals are filled before the host
 * hears that the page is prepared.
 */
import { makeTextMeasurer } from '../../slides/text/textMeasurer'
import { makeSlideThemes, type SlideThemes } from '../../slides/themes/slideThemes'
import { sanitySlideAppearanceId } from '../../toolkit/vocabulary/topicContent/slideSettings'
import { Slideshow } from '../deck/slideshow'
import type { PresentationView } from '../views/presenting/presentationView'
import { makeDocumentContentProvider } from './content/documentContentProvider'
import { loadPresentationDocument } from './content/documentLoading'
import { makeSheetSlideState } from './content/sheetSlideState'
import { requireDrawable } from './drawableSlides'
import { checkedAppearanceId, makeDispatcher } from './hostCommands'
import type { PresentationWindow } from './pageGlobals'
import { type HostProxy, makeGuestProxy, makeHostRelayPresenter } from './relay'
import { makeThemeFonts, type ThemeFonts } from './themeFonts'
import { createPresentationView } from './viewSizing'

/** Starts the page in the mode that the host asks for: presenting, guest or preview. */
export async function bootPresentationPage(page: PresentationWindow): Promise<void> {
  const themes = makeSlideThemes(Math.random)
  const fonts = makeThemeFonts(themes)
  page.dispatchToWebView = makeDispatcher({
    page,
    fonts,
    showPreviewView: slideshow => showPreviewView(page, slideshow),
  })

  const mode = page.slideActions.presenterType()
  if (mode === 'guest') {
    // A slide from outside is shown only after its pictures have been checked and its fonts
    // loaded; both run side by side.
    page.presenterProxy = makeGuestProxy(createPresentationView(page), slide =>
      Promise.all([requireDrawable(slide), fonts.loadForSlide(slide)]),
    )
    return
  }
  const slideshow = await loadSlideshow(page, themes, fonts)
  page.slideshow = slideshow
  if (mode === 'preview') showPreviewView(page, slideshow)
  else startPresenting(page, slideshow)
  page.slideActions.onPresenterPrepared()
}

async function loadSlideshow(page: PresentationWindow, themes: SlideThemes, fonts: ThemeFonts): Promise<Slideshow> {
  const host = page.slideActions
  // The fonts come beside the document. The page takes no commands until then, so the host is asked again after it.
  void fonts.loadForAppearance(sanitySlideAppearanceId(host.getSlideAppearance()) ?? 'default')
  const loaded = await loadPresentationDocument()
  // An unknown id is logged here and not at the early load above, so it appears in the log once.
  const slideTheme = checkedAppearanceId(host.getSlideAppearance()) ?? 'default'
  // Texts are measured with the fonts that are present, so these must be there before the
  // slideshow exists.
  await fonts.loadForAppearance(slideTheme)
  // Has to come before the options: when the host names no topic, or an empty one, the talk starts
  // at this sheet's root topic.
  page.slideState = makeSheetSlideState(loaded.document, host.currentSheetId())
  const options = {
    contentProvider: makeDocumentContentProvider(loaded, host.currentTopic() || page.slideState.getRootTopic().id),
    slideSize: host.getSlideAspectRatio(),
    slideTheme,
    disablesWatermark: host.isShowWatermark() !== 'true',
  }
  const slideshow = new Slideshow(options, { themes, measurer: makeTextMeasurer() })
  slideshow.disablesAnimations = host.isShowAnimation() !== 'true'
  return slideshow
}

const PREVIEW_BACKGROUND = '#ededed'

/**
 * Runs at boot and again for each `start` command, so everything here must bear repeating.
 */
function showPreviewView(page: PresentationWindow, slideshow: Slideshow): void {
  const { document } = page
  document.getElementById('hidden-hint')?.replaceChildren(page.slideActions.getSlidesHiddenHint())
  // The preview loop calls this with true when the topic has slides to show, which hides the layer
  // with the hint.
  page.setSlideSkippedLayer = isHidden =>
    document.getElementById('preview-skipped-layer')?.toggleAttribute('hidden', isHidden)
  const view = createPresentationView(page, { hasPreviewScale: true })
  for (const element of [view.el, view.contentEl]) element.style.background = PREVIEW_BACKGROUND
  putOnStage(page, slideshow, view)
}

function startPresenting(page: PresentationWindow, slideshow: Slideshow): void {
  const view = createPresentationView(page)
  view.allowsActivatingPresenterPerspectiveMode = true
  view.mode = 'presenterPerspective'
  putOnStage(page, slideshow, view)
  // The proxy is looked up at each call, so the host may supply it after the talk has begun.
  slideshow.addPresenter(makeHostRelayPresenter(() => page.presenterProxy as HostProxy | undefined))
  // The listeners are attached before `present`, so that no event of the first transition is
  // missed.
  slideshow.on('finish', () => {
    console.info('on finish')
    page.slideActions.onPresentingEnd()
  })
  slideshow.on('transitionEnd', () => {
    if (slideshow.currentTopicId !== null) page.slideActions.onTransitionEnd(slideshow.currentTopicId)
  })
  // Not awaited: the host is told that the page is prepared without waiting for the first slide.
  slideshow.present().then(result => console.info(`present value: ${JSON.stringify(result)}`), console.error)
}

/**
 * Keeps one view at a time: the old one leaves the slideshow and is disconnected before its
 * successor takes its place.
 */
function putOnStage(page: PresentationWindow, slideshow: Slideshow, view: PresentationView): void {
  if (page.presentationView) {
    slideshow.removePresenter(page.presentationView)
    page.presentationView.disconnect()
  }
  page.presentationView = view
  slideshow.addPresenter(view)
  view.connect()
}

/*
 * Presents the open map in a dialog whose frame runs the presentation page. The button starts
 * showTalk, which shows the dialog, waits for the document's cache and then loads the page. Before
 * the page's scripts run, prepare gives it the objects through which it asks for settings, reports
 * its end and reaches the guests. Commands go the other way, from the bar and the keys through
 * talk.send. The settings object outlives the dialog: the controls write it and the page reads it.
 */
import type { PresentationCommands } from '../../../src/slideshow/page/hostCommands'
import type { SlideActions } from '../../../src/slideshow/page/pageGlobals'
import { slideAppearanceIds, slideSizeIds } from '../../../src/toolkit/vocabulary/topicContent/slideSettings'
import type { Host } from '../host'
import { guardFocus } from '../input/focusBesideMap'
import { selectedTopicIds } from '../selection'
import { showDialog } from '../shell/dialogs'
import { button, element, field, place } from '../shell/elements'
import { guarded, say } from '../shell/messages'
import { wordsOf } from '../shell/words'
import { makeGuests } from './guests'
import { connectToTalk, type TalkFrame, type TalkWindow } from './talkFrame'

/** By the commands that change them. They last from one talk to the next. */
type TalkSettings = Pick<PresentationCommands, Extract<keyof PresentationCommands, `notify${string}`>>

/** The button that presents the open map as it is now, from the selected topic. */
export function offerTalk(host: Host): void {
  // Made once and changed in place, so the next talk starts with the last choices. Switches are
  // the texts 'true' and 'false', not booleans.
  const settings: TalkSettings = {
    notifySlideAppearance: 'default',
    notifyAspectRatio: '16:9',
    notifyAnimation: 'true',
    notifyWatermark: 'true',
  }
  // Clears an older message first; guarded then shows what showTalk throws.
  const start = guarded(async () => {
    say('')
    await showTalk(host, settings)
  })
  place('tools').append(button('Present', start))
}

/**
 * Looked up by event.key, where the space bar is a single space.
 */
const commandsByKey = new Map<string, keyof PresentationCommands>([
  ['ArrowRight', 'forward'],
  [' ', 'forward'],
  ['ArrowLeft', 'backward'],
  // The keys of a clicker.
  ['PageDown', 'forward'],
  ['PageUp', 'backward'],
  ['ArrowDown', 'fastForward'],
  ['ArrowUp', 'fastBackward'],
])

async function showTalk({ editor, document: { cache, current } }: Host, settings: TalkSettings): Promise<void> {
  // Read once, so every load of this talk starts from the same topic. Of several selected topics
  // the first counts; without one it is null.
  const selectedId = selectedTopicIds(editor)[0] ?? null
  const frame = element('iframe', { title: 'Slides' })
  const { id: mapId } = current()
  const talk = connectToTalk(frame, mapId)
  const guests = makeGuests(mapId)
  // The pressed state doubles as the memory of the mode: 'false' loads the preview, 'true' goes
  // back to the talk.
  const preview = button('Preview', () => load(preview.ariaPressed !== 'true'), { title: 'Plays this topic in a loop' })
  const guest = button('Guest', guarded(guests.open), { title: 'Opens a window that follows the talk' })
  const bar = element(
    'div',
    { className: 'row' },
    button('‹', () => talk.send('backward'), { ariaLabel: 'Back', className: 'step' }),
    button('›', () => talk.send('forward'), { ariaLabel: 'Forward', className: 'step primary' }),
    ...settingControls(settings, talk),
    button('Hints', () => talk.send('onTwoFingersTap'), { title: 'Shows all that a tap acts on' }),
    preview,
    guest,
    button('Close', () => dialog.close()),
  )
  // The keys stay with the slides.
  bar.addEventListener('change', () => frame.focus())
  // Only buttons give the focus back at once. A list or checkbox keeps it until its change event,
  // or the list could not be used.
  bar.addEventListener('click', ({ target }) => target instanceof HTMLButtonElement && frame.focus())
  const dialog = element('dialog', { id: 'talk', ariaLabel: 'Talk' }, bar, frame)
  /** What the frame was last asked for; null once the talk is closed. */
  let wanted: { readonly isPreview: boolean } | null = null
  // Every way out ends here, be it Close, Escape, the end of the slides or a failure, so cleaning
  // up belongs in this listener.
  dialog.addEventListener('close', () => {
    wanted = null
    guests.closeAll()
    dialog.remove()
  })

  // Keys without a command return before preventDefault and keep their usual effect.
  function hearKey(event: KeyboardEvent): void {
    const command = commandsByKey.get(event.key)
    if (event.key === 'Escape') dialog.close()
    else if (command) talk.send(command)
    else return
    event.preventDefault()
  }

  // Runs anew for each load, as a new page has none of these objects and listeners.
  function prepare(page: TalkWindow, asked: { readonly isPreview: boolean }): void {
    const { isPreview } = asked
    const slideActions: SlideActions = {
      presenterType: () => (isPreview ? 'preview' : 'presenter'),
      currentSheetId: () => editor.last('UpdateSheetId')?.id ?? '',
      currentTopic: () => selectedId,
      // The getters read the settings when asked, so a choice made while the page loads, when
      // talk.send does nothing, still counts.
      getSlideAspectRatio: () => settings.notifyAspectRatio,
      getSlideAppearance: () => settings.notifySlideAppearance,
      isShowAnimation: () => settings.notifyAnimation,
      isShowWatermark: () => settings.notifyWatermark,
      getSlidesHiddenHint: () => 'All slides of this topic are switched off',
      onPresenterPrepared() {
        // Another one may have been chosen while the fonts of the first were loading.
        talk.send('notifySlideAppearance', settings.notifySlideAppearance)
        // With nothing selected, the preview loops the topic of the slide that shows.
        if (isPreview) talk.send('preview', { topicId: selectedId ?? page.slideState?.currentTopicId })
      },
      onPresentingEnd: () => dialog.close(),
      onTransitionEnd() {},
    }
    Object.assign(page, { slideActions, presenterProxy: guests.proxy })
    page.addEventListener('keydown', hearKey)
    guardFocus(editor, page)
    // Only the page's log tells why it never got prepared.
    const logError = page.console.error
    page.console.error = (...parts) => {
      logError(...parts)
      // A page that has to go while it reads the map says so, too.
      if (asked !== wanted || !String(parts[0]).startsWith('The presentation cannot start')) return
      say(parts[0])
      dialog.close()
    }
  }

  async function load(isPreview: boolean): Promise<void> {
    preview.ariaPressed = String(isPreview)
    const asked = { isPreview }
    // Set before the load, because prepare's error check may need it while the page starts.
    wanted = asked
    await talk.load(page => prepare(page, asked))
    frame.focus()
  }

  // The map must not hear the keys that are meant for the slides, nor the bar the second one of two taps.
  bar.inert = true
  setTimeout(() => {
    bar.inert = false
  }, 600)
  // These need the cache, so they wait for it even if the bar is usable sooner. Close is not among
  // them: a person can give up meanwhile.
  const partsOfMap = [frame, preview, guest]
  for (const part of partsOfMap) part.inert = true
  showDialog(dialog)
  try {
    await cache()
  } catch (error) {
    // Closing cleans up, and the error goes on to guarded, which shows it.
    dialog.close()
    throw error
  }
  for (const part of partsOfMap) part.inert = false
  // The dialog may have been closed during the wait; then nothing is loaded.
  if (dialog.open) await load(false)
}

function settingControls(settings: TalkSettings, talk: TalkFrame): HTMLElement[] {
  // Stored before it is sent, so the choice is kept even if the page can't take commands yet.
  const change = (name: keyof TalkSettings, value: string) => {
    settings[name] = value
    talk.send(name, value)
  }
  const choice = (label: string, name: keyof TalkSettings, values: readonly string[]) => {
    const options = values.map(value => new Option(wordsOf(value), value, false, value === settings[name]))
    const list = element('select', { ariaLabel: label, onchange: () => change(name, list.value) }, ...options)
    return list
  }
  const toggle = (label: string, name: keyof TalkSettings) => {
    // Translates between the box's boolean and the stored text: unchecking stores 'false'.
    const box = element('input', { type: 'checkbox', checked: settings[name] === 'true' })
    box.onchange = () => change(name, String(box.checked))
    return field(label, box)
  }
  return [
    choice('Appearance', 'notifySlideAppearance', slideAppearanceIds),
    choice('Aspect ratio', 'notifyAspectRatio', slideSizeIds),
    toggle('Animation', 'notifyAnimation'),
    toggle('Watermark', 'notifyWatermark'),
  ]
}

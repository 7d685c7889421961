import { toNativeWithoutToken } from '../../toolkit/bridge/hostBridge'
import type { NotesData } from '../../toolkit/notes/notesData'
import { safeLinkTarget } from '../../toolkit/svg/safeLink'
import type { OffsetRange } from './document/offsets'
import type { TextStyle } from './document/schema'
import { Editor } from './editor/editor'

/** The page-wide object `NOTE`, which the host calls. */
export interface NotePage {
  /** Shows a topic's notes, given as the JSON text of `NotesData`, with nothing to undo. Sends no `NoteContent`. */
  reset(content: string): void
  setPlaceholder(placeholder: string): void
  blurFocus(): void
  focus(): void
  /** Switches a style of the selection: "bold", "italic", "underline", "numbers", "bullets" or "href". */
  toggle(cmdKey: string): void
  /** Selects the whole link at the selection and answers with `NoteHref`. */
  getHref(): void
  /** Links what was selected at the last `getHref`. An empty text removes the link. */
  setHref(href: string): void
  setEditable(isEditable: boolean): void
  hrefRange: OffsetRange | readonly []
}

/** What the page sends to the host. */
export interface NoteEvents {
  /** The target of the selected link, or the empty text. */
  readonly NoteHref: { readonly href: string }
  /** On every change: the JSON text of the `NotesData`, or the empty text for an empty note. */
  readonly NoteContent: { readonly html: string }
  /** The keys of `toggle` whose styles the selection has, joined by commas. */
  readonly NoteState: { readonly active: string }
}

const stylesByCommand: ReadonlyMap<string, TextStyle> = new Map([
  ['bold', 'bold'],
  ['italic', 'italic'],
  ['underline', 'underline'],
  ['numbers', 'number'],
  ['bullets', 'bullet'],
  ['href', 'href'],
])

const send: <Name extends keyof NoteEvents>(name: Name, payload: NoteEvents[Name]) => void = toNativeWithoutToken

/** The container stays hidden until the first note arrives. */
export function makeNotePage(container: HTMLElement): NotePage {
  const editor = new Editor({ container })
  let isResetting = false

  function reportState(): void {
    const styles = editor.getSelectionStyles()
    const active = [...stylesByCommand].flatMap(([key, style]) => (styles.includes(style) ? [key] : [])).join(',')
    setTimeout(() => send('NoteState', { active }), 0)
  }

  function reportContent(): void {
    if (isResetting) return
    const data = editor.getNoteData()
    send('NoteContent', { html: data ? JSON.stringify(data) : '' })
  }

  container.style.visibility = 'hidden'
  container.addEventListener('selectionchange', reportState)
  container.addEventListener('click', reportState)
  container.addEventListener('change', reportContent)
  container.addEventListener('link-activated', openLink)
  keepClickInView(container)

  const page: NotePage = {
    hrefRange: [],
    reset(content) {
      isResetting = true
      // Who is writing sees an undo in the map, or a colleague's change, and goes on where he was.
      const isWriting = editor.isFocused && document.hasFocus()
      if (!isWriting) editor.reset()
      try {
        editor.setNoteData(withoutEmptyHTML(JSON.parse(content)))
      } catch {
        // What cannot be read shows as an empty note, and stays stored as it is until the person writes.
        editor.reset()
      }
      editor.cleanUndo()
      editor.cleanRedo()
      isResetting = false
      container.style.visibility = 'visible'
    },
    setPlaceholder(placeholder) {
      editor.placeholder = placeholder
    },
    blurFocus: () => editor.blur(),
    focus: () => editor.focus(),
    toggle(cmdKey) {
      const style = stylesByCommand.get(cmdKey)
      if (style) editor.toggleSelectionStyle(style)
      else console.warn(`Style Not Found: ${cmdKey}`)
      reportState()
    },
    getHref() {
      editor.autoFitLinkSelectedRange()
      page.hrefRange = editor.getSelectedRange()
      send('NoteHref', { href: editor.getSingleWholeLink() ?? '' })
    },
    setHref(href) {
      editor.setLink(href, page.hrefRange.length === 2 ? page.hrefRange : undefined)
      reportState()
    },
    setEditable(isEditable) {
      editor.isDisabled = String(isEditable) === 'false'
    },
  }
  return page
}

/** Some notes were stored with an empty HTML beside their text. */
function withoutEmptyHTML(data: NotesData): NotesData {
  return data.realHTML && !data.realHTML.content && data.plain?.content ? { plain: data.plain } : data
}

function openLink(event: Event): void {
  const target = event instanceof CustomEvent && safeLinkTarget(event.detail.href)
  if (target) window.open(target, '_target', 'noopener')
}

/** In pixels: of a line that was tapped anywhere, all is shown. */
const roomAroundClick = 24

/** The soft keyboard shrinks the web view, and may cover the spot that was tapped. */
function keepClickInView(container: HTMLElement): void {
  const heightOfView = () => document.documentElement.offsetHeight
  let top = 0
  let height = heightOfView()
  container.addEventListener('click', event => {
    top = event.pageY
  })
  window.addEventListener('resize', () => {
    const before = height
    height = heightOfView()
    const place = top - window.scrollY
    // Who has scrolled away from it since reads on where he is.
    const isCovered = height < before && place <= before && place + roomAroundClick > height
    if (isCovered) window.scrollTo({ top: top - roomAroundClick, left: 0 })
  })
}

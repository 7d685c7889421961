/*
 * Lists templates in a side panel and opens the chosen one as a new map. The list comes from a
 * hidden frame that is loaded when the panel first opens, posts its data and is removed again. A
 * click on a tile first waits for mayLeave and stops if that refuses; then it fetches the
 * template, reads it, shows it and hides the panel.
 */
import type { ListedTemplate, TemplatesInitMessage } from '../../../../src/pages/templates/templateList'
import { mayLeave, selectOnceDrawn } from '../../files/fileMenu'
import { readFile } from '../../files/mapReading'
import type { Host } from '../../host'
import { ask } from '../../server'
import { button, element } from '../../shell/elements'
import { guarded } from '../../shell/messages'
import { makePanel } from '../../shell/sidePanel'
import { sidePageLanguage } from './sidePage'

/** Starts a map from one of the templates that the templates page lists. */
export function offerTemplates(host: Host): void {
  const start = guarded(async ({ name, path }: ListedTemplate) => {
    if (!(await mayLeave(host))) return
    const template = await (await ask(path)).blob()
    // Reads from the blob already fetched, so opening the template again needs no second request.
    const reopen = () => readFile(template)
    const map = await reopen()
    host.document.show({ name, reopen, ...map }, { isCreating: true })
    selectOnceDrawn(host, JSON.parse(map.content))
    panel.hide()
  })
  const tileOf = (template: ListedTemplate) =>
    button(element('span', {}, previewOf(template), template.name), () => start(template))
  const panel = makePanel(
    'New',
    async isShown => {
      // The tiles stay once they are made, so later openings don't load the page again.
      if (!isShown || panel.content.hasChildNodes()) return
      const { data } = await readTemplatesPage()
      panel.content.replaceChildren(
        ...data.flatMap(({ title, items }) => [
          element('h3', {}, title),
          element('div', { className: 'tiles' }, ...items.map(tileOf)),
        ]),
      )
    },
    { changesMap: false },
  )

  host.menus.File.add({ label: 'From a template…', run: panel.show })
}

function readTemplatesPage(): Promise<TemplatesInitMessage> {
  const src = `/templates.html?${new URLSearchParams({ lang: sidePageLanguage })}`
  const frame = document.body.appendChild(element('iframe', { hidden: true, src }))
  return new Promise(resolve => {
    window.addEventListener('message', function hear({ source, data }) {
      // The window hears messages from other senders too. This check needs the frame still in
      // place, since a removed one has no contentWindow.
      if (source !== frame.contentWindow) return
      window.removeEventListener('message', hear)
      frame.remove()
      resolve(JSON.parse(data))
    })
  })
}

/** Only some languages have previews of their own. */
function previewOf({ thumbnail, thumbnailFillColor }: ListedTemplate): HTMLElement {
  const style = `aspect-ratio: 4 / 3; object-fit: contain; border-radius: 3px; background: ${thumbnailFillColor}`
  const picture = element('img', { alt: '', loading: 'lazy', src: thumbnail, style })
  // Swaps the folder right above the file: "/a/de/plan.png" becomes "/a/en-US/plan.png".
  const showEnglish = () => picture.setAttribute('src', thumbnail.replace(/[^/]+(?=\/[^/]+$)/, 'en-US'))
  // Once only: if the English picture is missing too, its error would otherwise set the same
  // address again and again.
  picture.addEventListener('error', showEnglish, { once: true })
  return picture
}

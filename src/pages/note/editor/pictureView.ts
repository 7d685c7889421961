import type { Node } from 'prosemirror-model'
import type { NodeView } from 'prosemirror-view'
import { drawablePicture } from '../../../toolkit/svg/drawablePictures'

/** Shows a picture of the note, but leaves its place empty if it would freeze the page. */
export function makePictureView({ attrs: { src, ...attributes } }: Node): NodeView {
  const dom = document.createElement('img')
  for (const [name, value] of Object.entries(attributes)) if (value !== null) dom.setAttribute(name, value)
  drawablePicture(src)(drawable => {
    if (drawable !== null) dom.src = src
  })
  return { dom }
}

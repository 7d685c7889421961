import { DOMSerializer, type Node } from 'prosemirror-model'
import { inertDocument } from '../../../toolkit/notes/inertHTML'
import { isEmptyNote } from './lines'
import { nodeTypes, noteSchema } from './schema'

/** The HTML that is saved, and that exports and other apps read; the empty text for an empty note. */
export function writeNote(doc: Node): string {
  return isEmptyNote(doc) ? '' : blocksHTML(doc.children)
}

const blocksHTML = (blocks: readonly Node[]) => blocks.map(blockHTML).join('')

function blockHTML(block: Node): string {
  if (block.isTextblock) return `<div>${lineHTML(block)}</div>`
  if (block.type === nodeTypes.item) return `<li>${lineHTML(block.child(0))}${blocksHTML(block.children.slice(1))}</li>`
  const items = blocksHTML(block.children)
  if (block.type === nodeTypes.bullet) return `<ul>${items}</ul>`
  return block.attrs.start === 1 ? `<ol>${items}</ol>` : `<ol start="${block.attrs.start}">${items}</ol>`
}

// The whole note is sent on each key, and all lines but one are as they were.
const htmlByLine = new WeakMap<Node, string>()

function lineHTML(line: Node): string {
  const known = htmlByLine.get(line)
  if (known !== undefined) return known
  const document = inertDocument()
  const holder = document.createElement('div')
  DOMSerializer.fromSchema(noteSchema).serializeFragment(line.content, { document }, holder)
  // HTML shows an empty last line only when a line break follows it.
  const endsEmpty = !line.lastChild || line.lastChild.type === nodeTypes.lineBreak
  const html = holder.innerHTML + (endsEmpty ? '<br>' : '')
  htmlByLine.set(line, html)
  return html
}

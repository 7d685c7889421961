import { expect } from 'vitest'
import type { OpenHost } from '../openHost'

export interface StoredTopic {
  readonly id: string
  readonly title?: string
  readonly href?: string
  readonly image?: { readonly src: string }
  readonly children?: { readonly attached?: readonly StoredTopic[]; readonly detached?: readonly StoredTopic[] }
}

/** A topic whose id is its title. */
export function topic(title: string, ...attached: readonly object[]): StoredTopic {
  return { id: title, title, children: { attached: attached as StoredTopic[] } }
}

/** Shows a map in place of the open one, whose files stay. Further members go into its first sheet. */
export async function showMap(host: OpenHost, rootTopic: object, members: object = {}, ...sheets: object[]) {
  await host.forgetEvents()
  const root = { structureClass: 'org.korva.ui.logic.right', ...rootTopic }
  const content = [{ id: 'sheet', title: 'Sheet', rootTopic: root, ...members }, ...sheets]
  await host.send('Init', { sheets: JSON.stringify(content), metadata: '{"dataStructureVersion":"3"}' })
  await host.shown()
  await host.editor().locator('.sheet.active').focus()
}

/** Of the first sheet, as the page has last sent it. */
export async function rootOf(host: OpenHost): Promise<StoredTopic> {
  return JSON.parse(await host.content())[0].rootTopic
}

/** Waits until the host has the map in this form: `root(a(a1) b ~floating)`. */
export async function expectMap(host: OpenHost, sketch: string): Promise<void> {
  const sketchOf = ({ title = '', children: { attached = [], detached = [] } = {} }: StoredTopic): string => {
    const below = [...attached.map(sketchOf), ...detached.map(child => `~${sketchOf(child)}`)]
    return below.length > 0 ? `${title}(${below.join(' ')})` : title
  }
  await expect.poll(async () => sketchOf(await rootOf(host))).toBe(sketch)
}

/** The drawn title itself, not what shows above it while it is edited. */
export const titleOf = (host: OpenHost, text: string) =>
  host.editor().locator('.sheet.active svg foreignObject').filter({ hasText: text }).first()

/** In the host's window. */
export async function middleOf(host: OpenHost, text: string): Promise<{ x: number; y: number }> {
  const box = await titleOf(host, text).boundingBox()
  if (!box) throw new Error(`"${text}" is not drawn`)
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
}

export async function click(host: OpenHost, text: string, clickCount = 1): Promise<void> {
  const { x, y } = await middleOf(host, text)
  await host.page.mouse.click(x, y, { clickCount })
}

export const textInputOf = (host: OpenHost) => host.editor().locator('.sheet.active > [contenteditable]')

/** Waits until a title is being edited, or until none is. */
export async function expectEditing(host: OpenHost, isEditing: boolean): Promise<void> {
  const isShown = () => textInputOf(host).evaluate(input => input.style.opacity === '1')
  await expect.poll(isShown).toBe(isEditing)
}

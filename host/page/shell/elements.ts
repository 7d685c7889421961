type Child = Node | string | null | false

type Properties<Tag extends keyof HTMLElementTagNameMap> = Partial<Omit<HTMLElementTagNameMap[Tag], 'style'>> & {
  readonly style?: string
}

/** Makes an element. Texts among the children are never read as markup. */
export function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Properties<Tag> = {},
  ...children: readonly Child[]
): HTMLElementTagNameMap[Tag] {
  const made = Object.assign(document.createElement(tag), properties)
  made.append(...children.filter(child => child !== null && child !== false))
  return made
}

export const button = (label: string | Node, onclick: () => void, properties: Properties<'button'> = {}) =>
  element('button', { type: 'button', onclick, ...properties }, label)

/** A control with its name before it. */
export const field = (label: string, control: Node) =>
  element('label', { className: 'field' }, element('span', {}, label), control)

export const row = (...children: readonly Child[]) => element('div', { className: 'row' }, ...children)

export const hint = (text: string) => element('p', { className: 'faint' }, text)

/** One of the places that index.html has. */
export function place(id: 'menus' | 'tools' | 'stage' | 'page' | 'panel' | 'sheet-tools' | 'status' | 'zoom-tools') {
  return document.getElementById(id) as HTMLElement
}

/** Whether a browser shows the line breaks and blanks of copied HTML as they stand there. */
export function keepsWhiteSpaceAround(node: Node): boolean {
  for (let element = node.parentElement; element; element = element.parentElement) {
    const answer = keepsWhiteSpaceIn(element)
    if (answer !== null) return answer
  }
  return false
}

/** Null where the element leaves it to those around it. Titles that this app has copied have their line breaks as such. */
export function keepsWhiteSpaceIn(element: Element): boolean | null {
  const [, value] = /\bwhite-space(?:-collapse)?\s*:\s*([a-z]+)/.exec(element.getAttribute('style') ?? '') ?? []
  if (value) return value.startsWith('pre') || value === 'break'
  return element.localName === 'pre' || element.getAttributeNames().some(name => name.startsWith('korva-vk-')) || null
}

/** A topic as the content entry of an archive holds it. */
export interface ContentTopic {
  readonly id: string
  readonly class: 'topic'
  readonly title: string
  readonly structureClass?: string
  readonly children?: { readonly attached: readonly ContentTopic[] }
}

const words = 'plan river chair garden letter engine winter paper bridge morning salt mirror ticket harbour seed'.split(
  ' ',
)

/** Numbers from 0 to 1 that are the same for the same seed. */
export function seededRandom(seed: number): () => number {
  let state = seed >>> 0
  return () => {
    state = (state + 0x6d2b79f5) >>> 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

/** The content of a plain map of so many topics, as people build them: a few main topics, four or so children each. */
export function generateContent(
  topicCount: number,
  { seed = 1, structureClass = 'org.korva.ui.map.unbalanced' }: { seed?: number; structureClass?: string } = {},
) {
  const random = seededRandom(seed)
  const title = () =>
    Array.from({ length: 1 + Math.floor(random() * 4) }, () => words[Math.floor(random() * words.length)]).join(' ')
  interface Growing {
    id: string
    class: 'topic'
    title: string
    structureClass?: string
    children?: { attached: Growing[] }
  }
  const root: Growing = { id: 'topic-1', class: 'topic', title: title(), structureClass }
  const waiting = [root]
  for (let count = 1; count < topicCount; ) {
    const parent = waiting.shift()
    if (!parent) break
    const childCount = Math.min(topicCount - count, parent === root ? 8 : 2 + Math.floor(random() * 5))
    const attached = Array.from({ length: childCount }, (): Growing => {
      count++
      return { id: `topic-${count}`, class: 'topic', title: title() }
    })
    parent.children = { attached }
    waiting.push(...attached)
  }
  const rootTopic: ContentTopic = root
  return [{ id: 'sheet-1', class: 'sheet', title: 'Generated map', rootTopic }]
}

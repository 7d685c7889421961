import type { Document } from '../../document/views/document'
import { allTopicsWithin } from '../../document/views/queries/traversal'
import type { TopicView } from '../../document/views/topicView'

/** For "add" the id is the parent's. */
export type RandomEdit =
  | { readonly kind: 'add' | 'rename'; readonly id: string; readonly title: string }
  | { readonly kind: 'move'; readonly id: string; readonly parentId: string }
  | { readonly kind: 'delete'; readonly id: string }

/** Chooses edits for three pages, and remembers which titles must stay. */
export function makeRandomEditing(random: () => number) {
  /** A topic goes by its first title, which all its later ones begin with. */
  const nameOf = (title: string | null) => title?.split('.')[0] ?? ''
  const awaited = new Set<string>()
  const deleted = new Set<string>()
  const parentsByName = new Map<string, readonly string[]>()
  let count = 0

  const pick = (topics: readonly TopicView[]) => topics[Math.floor(random() * topics.length)]
  const topicsOf = ({ sheets }: Document) => [...allTopicsWithin(sheets.map(sheet => sheet.rootTopic))]

  /** Of two titles given to one topic at once only one stays, so each topic is renamed by one page. */
  const renamerOf = (topic: TopicView) =>
    [...nameOf(topic.title)].reduce((sum, each) => sum + each.charCodeAt(0), 0) % 3

  /** Deleting a leaf wins over what others have put into it meanwhile. */
  function isDeleted(name: string): boolean {
    const above = new Set([name])
    for (const each of above) for (const parent of parentsByName.get(each) ?? []) above.add(parent)
    return [...above].some(each => deleted.has(each))
  }

  function notePlace(name: string, parent: TopicView): void {
    parentsByName.set(name, [...(parentsByName.get(name) ?? []), nameOf(parent.title)])
  }

  return {
    next(page: number, document: Document): RandomEdit {
      const topics = topicsOf(document)
      const chance = random()
      const topic = pick(topics.slice(1))
      const other = pick(topics)!
      if (topic && chance < 0.25) {
        for (const child of allTopicsWithin([topic])) notePlace(nameOf(child.title), other)
        return { kind: 'move', id: topic.id, parentId: other.id }
      }
      if (topic && chance > 0.85 && topic.children.length === 0) {
        deleted.add(nameOf(topic.title))
        return { kind: 'delete', id: topic.id }
      }
      const renamed = chance > 0.55 && pick(topics.filter(each => renamerOf(each) === page))
      const title = renamed ? `${nameOf(renamed.title)}.${++count}` : `t${++count}`
      awaited.add(title)
      if (renamed) awaited.delete(renamed.title ?? '')
      else notePlace(title, other)
      return renamed ? { kind: 'rename', id: renamed.id, title } : { kind: 'add', id: other.id, title }
    },

    /** The titles that are lost, and the topics that are there twice. */
    faultsIn(document: Document, wasGiven = (_title: string) => true): readonly string[] {
      const titles = topicsOf(document).map(({ title }) => title)
      const names = titles.map(nameOf)
      const expected = [...awaited].filter(title => wasGiven(title) && !isDeleted(nameOf(title)))
      const lost = expected.filter(title => !titles.includes(title))
      const doubled = names.filter((name, index) => names.indexOf(name) < index)
      return [...lost.map(title => `${title} is lost`), ...doubled.map(name => `${name} is doubled`)]
    },
  }
}

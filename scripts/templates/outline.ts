// Templates are written as outlines, a file for each group:
//
//   Basic | Grundlagen | …                       the name of the group in every language
//   = mind_map: Mind Map 1, Dawn 2 | Mind Map | …    id, skeleton and colors by their place among the offered ones, name
//   @ Morning | Vormittag | …                    a label, in the order of the matrix's columns
//   Central Topic | …                            titles, two blanks deeper for each level
//     Main Topic 1 | … @ Morning                 with a label
//
// A template without a name of its own has that of its central topic. A text is translated where it comes first.
import { readdirSync, readFileSync } from 'node:fs'
import { basename, extname, join } from 'node:path'
import type { TranslatedText } from '../../src/themes/texts/textTable'

export interface OutlineTopic {
  readonly title: string
  readonly label: string | null
  readonly children: OutlineTopic[]
}

export interface TemplateOutline {
  readonly id: string
  readonly groupId: string
  readonly skeleton: Choice
  readonly colors: Choice
  readonly labels: readonly string[]
  readonly root: OutlineTopic
}

/** Among what pickers offer under a name; counts from 1. */
export interface Choice {
  readonly group: string
  readonly place: number
}

export interface TemplateBook {
  /** In the order in which they are offered. */
  readonly groupIds: readonly string[]
  readonly templates: readonly TemplateOutline[]
  readonly texts: ReadonlyMap<string, TranslatedText>
}

export function readTemplates(folder: string, groupIds: readonly string[]): TemplateBook {
  const texts = new Map<string, TranslatedText>()
  const files = readdirSync(folder).filter(file => extname(file) === '.txt')
  const unknown = files.find(file => !groupIds.includes(basename(file, '.txt')))
  if (unknown) throw new Error(`No group has the templates of ${unknown}`)
  const templates = groupIds.flatMap(groupId => {
    const [name = '', ...parts] = readFileSync(join(folder, `${groupId}.txt`), 'utf8').split('\n= ')
    texts.set(groupId, translationOf(name.trim()))
    return parts.map(part => templateOf(groupId, part, texts))
  })
  return { groupIds, templates, texts }
}

type Texts = Map<string, TranslatedText>

function templateOf(groupId: string, part: string, texts: Texts): TemplateOutline {
  const [head = '', ...lines] = part.split('\n').filter(line => line.trim() !== '')
  const written = /^(\w+): ([^|,]+) (\d+), ([^|,]+) (\d+)(?: \| (.+))?$/.exec(head)
  if (!written) throw new Error(`Not the head of a template: ${head}`)
  const [, id = '', skeleton = '', skeletonPlace, colors = '', colorsPlace, name] = written
  const labels = lines.filter(line => line.startsWith('@ ')).map(line => titleOf(line.slice(2), texts))
  const root = topicsOf(
    lines.filter(line => !line.startsWith('@ ')),
    texts,
  )
  texts.set(id, name ? translationOf(name) : texts.get(root.title)!)
  return {
    id,
    groupId,
    skeleton: { group: skeleton, place: Number(skeletonPlace) },
    colors: { group: colors, place: Number(colorsPlace) },
    labels,
    root,
  }
}

function topicsOf(lines: readonly string[], texts: Texts): OutlineTopic {
  const path: OutlineTopic[] = []
  for (const line of lines) {
    const depth = line.search(/\S/) / 2
    const [text = '', label = null] = line.trim().split(' @ ')
    if (label !== null && !texts.has(label)) throw new Error(`No such label: ${label}`)
    const topic: OutlineTopic = { title: titleOf(text, texts), label, children: [] }
    if (depth > path.length || (depth === 0 && path.length > 0)) throw new Error(`Wrong depth: ${line}`)
    path.splice(depth, path.length, topic)
    path[depth - 1]?.children.push(topic)
  }
  const [root] = path
  if (!root) throw new Error('A template without topics')
  return root
}

function titleOf(text: string, texts: Texts): string {
  const [title = ''] = text.split(' | ')
  if (title !== text) {
    const known = texts.get(title)
    const translation = translationOf(text)
    if (known && known.join() !== translation.join()) throw new Error(`Translated in two ways: ${title}`)
    texts.set(title, translation)
  } else if (!texts.has(title)) {
    throw new Error(`Not translated: ${title}`)
  }
  return title
}

function translationOf(text: string): TranslatedText {
  const [english, german, french, japanese, simplified, traditional, ...more] = text.split(' | ')
  if (!english || !german || !french || !japanese || !simplified || !traditional || more.length > 0) {
    throw new Error(`Not in six languages: ${text}`)
  }
  return [english, german, french, japanese, simplified, traditional]
}

import { ExtensionProviders } from '../../src/document/vocabulary/extensionIds'
import { MatrixStructureClass } from '../../src/toolkit/vocabulary/structureClasses'

/** A topic in short, from which content files are made. */
export interface SampleTopic {
  readonly title: string
  /** The column of a matrix in which the topic stands. Other maps don't show it. */
  readonly column?: string
  readonly topics?: readonly SampleTopic[]
  /** Further fields, as content files hold them. */
  readonly more?: { readonly labels?: readonly string[]; readonly children?: object; readonly [field: string]: unknown }
}

export const year: SampleTopic = {
  title: 'A year',
  topics: [
    {
      title: 'Spring',
      topics: [
        { title: 'Sow', column: 'Beds' },
        { title: 'Plant the trees', column: 'Orchard' },
      ],
    },
    {
      title: 'Summer',
      topics: [
        { title: 'Water', column: 'Beds' },
        { title: 'Weed', column: 'Beds' },
        { title: 'Rest', column: 'Orchard' },
      ],
    },
    {
      title: 'Autumn',
      topics: [{ title: 'Harvest', column: 'Orchard', topics: [{ title: 'Apples' }, { title: 'Pears' }] }],
    },
    { title: 'Winter', topics: [{ title: 'Plan', column: 'Beds' }] },
  ],
}

/** The smallest map that has a topic of every level. */
export const seasons: SampleTopic = {
  title: 'A year',
  topics: [
    { title: 'Spring', topics: [{ title: 'Sow' }] },
    { title: 'Summer', topics: [{ title: 'Water' }] },
    { title: 'Autumn', topics: [{ title: 'Harvest' }] },
    { title: 'Winter', topics: [{ title: 'Rest' }] },
  ],
}

/** The sheet of a content file. Its central topic has the structure. */
export function sheetOfSample(structureClass: string, map: SampleTopic): object {
  const isMatrix = structureClass.startsWith(MatrixStructureClass.RowBased)
  let count = 0
  const contentOf = ({ title, column, topics = [], more }: SampleTopic): object => ({
    id: `topic-${++count}`,
    class: 'topic',
    title,
    ...more,
    labels: isMatrix && column ? [column] : (more?.labels ?? []),
    children: { ...more?.children, attached: topics.map(contentOf) },
  })
  return { id: 'sheet', class: 'sheet', title: map.title, rootTopic: { ...contentOf(map), structureClass } }
}

// Fields of topics.

export const markers = (...ids: readonly string[]) => ({ markers: ids.map(markerId => ({ markerId })) })

/** One of the pictures that come with the app, such as "stickers/tree". */
export const picture = (name: string, width: number, height = width, align?: 'left' | 'right' | 'top' | 'bottom') => ({
  image: { src: `zuq:${name}.svg`, width, height, align },
})

export const task = (content: object) => ({ extensions: [{ provider: ExtensionProviders.Task, content }] })

export const equation = (tex: string) => ({
  extensions: [{ provider: ExtensionProviders.Equation, content: { content: tex } }],
  image: { src: 'zuq:resources/non-existing-mathjax-placeholder.png', isMathJaxImage: true },
})

export const note = (text: string) => ({
  notes: { plain: { content: text }, realHTML: { content: `<div>${text}</div>` } },
})

import { MatrixStructureClass } from '../../src/toolkit/vocabulary/structureClasses'

interface Topic {
  readonly title: string
  /** The column of a matrix in which the topic stands. Other maps don't show it. */
  readonly column?: string
  readonly topics?: readonly Topic[]
}

const year: Topic = {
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
export const seasons: Topic = {
  title: 'A year',
  topics: [
    { title: 'Spring', topics: [{ title: 'Sow' }] },
    { title: 'Summer', topics: [{ title: 'Water' }] },
    { title: 'Autumn', topics: [{ title: 'Harvest' }] },
    { title: 'Winter', topics: [{ title: 'Rest' }] },
  ],
}

/** The content of a file with one small map, whose central topic has the structure. */
export function contentForStructure(structureClass: string, map = year): readonly object[] {
  const isMatrix = structureClass.startsWith(MatrixStructureClass.RowBased)
  let count = 0
  const contentOf = ({ title, column, topics = [] }: Topic): object => ({
    id: `topic-${++count}`,
    class: 'topic',
    title,
    labels: isMatrix && column ? [column] : [],
    children: { attached: topics.map(contentOf) },
  })
  const rootTopic = { ...contentOf(map), structureClass }
  return [{ id: 'sheet', class: 'sheet', title: structureClass, rootTopic }]
}

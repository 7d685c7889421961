interface Topic {
  readonly title: string
  readonly topics?: readonly Topic[]
}

const year: Topic = {
  title: 'A year',
  topics: [
    { title: 'Spring', topics: [{ title: 'Sow' }, { title: 'Plant the trees' }] },
    { title: 'Summer', topics: [{ title: 'Water' }, { title: 'Weed' }, { title: 'Rest' }] },
    { title: 'Autumn', topics: [{ title: 'Harvest', topics: [{ title: 'Apples' }, { title: 'Pears' }] }] },
    { title: 'Winter', topics: [{ title: 'Plan' }] },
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
  let count = 0
  const contentOf = ({ title, topics = [] }: Topic): object => ({
    id: `topic-${++count}`,
    class: 'topic',
    title,
    children: { attached: topics.map(contentOf) },
  })
  const rootTopic = { ...contentOf(map), structureClass }
  return [{ id: 'sheet', class: 'sheet', title: structureClass, rootTopic }]
}

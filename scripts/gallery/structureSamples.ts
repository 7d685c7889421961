/*
 * Builds one rich sample map and repeats it for every registered topic structure in two looks. The
 * sample is a tree of topics that carries markers, tasks, notes, pictures and other extras. For
 * each structure it becomes a sheet, gets the relationship, is put in the themes of a look by
 * sheetInThemes, and is written as JSON text into a GalleryMap.
 */
import { captionOf } from '../../host/page/shell/captions'
import { makeDefaultLayoutExtensions } from '../../src/plugins/defaultLayoutExtensions'
import { themesOf } from '../templates/themedDocument'
import type { GalleryMap } from './page'
import { equation, markers, note, picture, type SampleTopic, sheetOfSample, task } from './sampleMap'
import { sheetInThemes } from './themeSamples'

/**
 * In milliseconds, the unit of Date.UTC, so that times of tasks can be written as sums of days.
 */
const day = 86_400_000
/**
 * Months count from 0 here, so the first 2 is March and the second is the day. The moment is fixed
 * and in UTC, so the maps don't depend on when or where they are made. The task that starts here
 * is due at start + 4 * day and lasts 5 * day: from the 2nd to the 6th, with both ends counted.
 */
const start = Date.UTC(2026, 2, 2)

/** A topic for every kind of content, and every kind of element around them. */
const fullYear: SampleTopic = {
  title: 'A year',
  more: {
    boundaries: [{ id: 'boundary', class: 'boundary', range: '(1,1)' }],
    summaries: [{ id: 'summary', class: 'summary', range: '(2,3)', topicId: 'sum' }],
    children: { summary: [{ id: 'sum', class: 'topic', title: 'Slow months' }] },
  },
  topics: [
    {
      title: 'Spring',
      more: {
        ...picture('stickers/flower', 56, 56, 'left'),
        ...markers('star-red', 'priority-1'),
      },
      topics: [
        { title: 'Sow', column: 'Beds', more: { id: 'sow', ...task({ status: 'done' }) } },
        {
          title: 'Plant the trees',
          column: 'Orchard',
          more: {
            id: 'plant',
            ...task({ progress: 0.4, start, due: start + 4 * day, duration: 5 * day, priority: 2 }),
          },
        },
      ],
    },
    {
      title: 'Summer',
      more: { href: 'https://example.org/' },
      topics: [
        { title: 'Water', column: 'Beds', more: { labels: ['daily', 'at dawn'] } },
        {
          title: 'A long title that is broken into lines, as people write when they think',
          column: 'Beds',
          more: { customWidth: 170, ...note('By hand.') },
        },
        { title: 'Half the rain', column: 'Orchard', more: equation('\\frac{1}{2}\\int_0^7 r\\,dt') },
      ],
    },
    {
      title: 'Autumn',
      topics: [
        {
          title: 'Harvest',
          column: 'Orchard',
          more: {
            ...picture('stickers/tree', 64),
            boundaries: [{ id: 'fruit', class: 'boundary', title: 'Fruit', range: '(0,1)' }],
          },
          topics: [{ title: 'Apples', more: markers('smiley-smile', 'task-half') }, { title: 'Pears' }],
        },
      ],
    },
    {
      title: 'Winter',
      topics: [
        { title: 'Plan', column: 'Beds', more: { branch: 'folded' }, topics: [{ title: 'Order seeds' }] },
        {
          title: 'Prune the hedge',
          column: 'Orchard',
          more: { children: { callout: [{ id: 'callout', class: 'topic', title: 'Mind the frost' }] } },
        },
      ],
    },
  ],
}

// Without a title: that stands in the middle of the line, where one structure or another has a topic.
const relationships = [{ id: 'relationship', class: 'relationship', end1Id: 'plant', end2Id: 'sow' }]

/**
 * Looked up once when the module loads. Each structure is combined with both looks, so ten
 * structures would give twenty maps, with the two looks of a structure next to each other.
 */
const looks = [
  themesOf({ skeleton: { group: 'Mind Map', place: 1 }, colors: { group: 'Dawn', place: 1 } }),
  themesOf({ skeleton: { group: 'Logic Chart', place: 8 }, colors: { group: 'Code', place: 1 } }),
]

/** Every structure with every kind of content, plain on light and drawn by hand on dark. */
export function mapsInAllStructures(): readonly GalleryMap[] {
  // Without registered classes the result is an empty list and no error.
  const classes = makeDefaultLayoutExtensions().registeredTopicStructureClasses ?? []
  return classes.flatMap(structureClass =>
    looks.map(({ skeletonId, colorId }): GalleryMap => {
      // The relationship points at its ends by the ids 'plant' and 'sow', which two topics of
      // fullYear carry; renaming one there means renaming it here too. It is put on a copy, after
      // the spread, so it takes the place of relationships that the sheet may already have.
      const sheet = { ...sheetOfSample(structureClass, fullYear), relationships }
      // The content is a list of sheets, here with a single one.
      const content = JSON.stringify([sheetInThemes(sheet, skeletonId, colorId)])
      // Both looks of a structure get the same name, so the name alone doesn't identify a map.
      return { name: captionOf(structureClass), content, metadata: '{}', folder: '/fernwing/', scale: 0.5 }
    }),
  )
}

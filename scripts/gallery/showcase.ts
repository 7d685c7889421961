/*
 * Puts together the input for one arranged picture: the sheets of two given samples, and nine
 * small maps written out here, each with a skeleton and a color theme. showcaseOf turns these
 * choices into theme ids, takes the structure from the skeleton, makes the content from the topics
 * and returns all maps with the page. Names tie the parts together: the arrangement, the table of
 * maps and the captions of the samples have to use the same ones, or arranging fails.
 */
import { getSkeletonThemeDataById } from '../../src/themes/builtinThemes'
import type { Choice } from '../templates/outline'
import { themesOf } from '../templates/themedDocument'
import type { Arrangement } from './arrangement'
import type { GalleryInput, GalleryMap } from './page'
import { markers, note, picture, type SampleTopic, sheetOfSample, task } from './sampleMap'
import { sheetInThemes } from './themeSamples'

/**
 * The twelve names are the nine of maps and the three of captionsOfSamples, each once. A name
 * without a drawing makes arrangePictures throw, and a drawing without a name here makes arrange
 * throw. In the row with the tree chart, Brace map stands above Matrix, and both together are as
 * high as their neighbours.
 */
const arrangement: Arrangement = {
  column: [
    'Mind map',
    { row: ['Timeline', 'Logic chart, drawn by hand'] },
    { row: ['Fishbone', 'Org chart'] },
    'Everything that a map can hold',
    { row: ['Tree chart', { column: ['Brace map', 'Matrix'] }, 'Tree table'] },
    { row: ['Grid', 'Brainstorming board'] },
  ],
}

/**
 * Where a topic has a marker and a note, the two are merged by spreading, which works because they
 * fill different fields.
 */
const salty: SampleTopic = {
  title: 'Salty soup',
  topics: [
    { title: 'Cooks', topics: [{ title: 'Two of them' }, { title: 'Nobody tastes', more: markers('symbol-exclam') }] },
    { title: 'Recipe', topics: [{ title: '“A pinch”' }, { title: 'For twelve guests' }] },
    {
      title: 'Stock',
      topics: [
        { title: 'From cubes' },
        { title: 'Boiled down', more: { ...markers('symbol-attention'), ...note('An hour too long') } },
      ],
    },
    { title: 'Kitchen', topics: [{ title: 'Salt next to sugar' }, { title: 'No spoon' }] },
  ],
}

const theatre: SampleTopic = {
  title: 'Harbour Theatre',
  topics: [
    { title: 'Stage', more: markers('people-red'), topics: [{ title: 'Set' }, { title: 'Costumes' }] },
    { title: 'Music', more: markers('people-yellow'), topics: [{ title: 'Band' }, { title: 'Choir' }] },
    { title: 'House', more: markers('people-green'), topics: [{ title: 'Tickets' }, { title: 'Bar' }] },
  ],
}

/**
 * The pictures are square, because picture takes the width of 64 as the height too.
 */
const flight: SampleTopic = {
  title: 'Up!',
  topics: [
    { title: '1783', topics: [{ title: 'A balloon over Paris', more: picture('stickers/balloon', 64) }] },
    { title: '1903', topics: [{ title: 'Twelve seconds\nin a biplane' }] },
    { title: '1969', topics: [{ title: 'Two people\non the Moon', more: picture('stickers/moon', 64) }] },
    { title: '1998', topics: [{ title: 'A station that stays' }] },
    { title: 'Next', topics: [{ title: 'Mars?', more: picture('stickers/rocket', 64) }] },
  ],
}

const bread: SampleTopic = {
  title: 'Bread',
  topics: [
    {
      title: 'Evening',
      topics: [
        { title: 'Feed the starter', more: task({ status: 'done' }) },
        { title: 'Mix', more: task({ status: 'done' }) },
      ],
    },
    {
      title: 'Morning',
      topics: [
        { title: 'Fold', more: task({ status: 'todo' }) },
        { title: 'Shape', more: task({ status: 'todo' }) },
      ],
    },
    { title: 'Noon', topics: [{ title: 'Bake at 240 °C', more: task({ status: 'todo' }) }, { title: 'Wait!' }] },
  ],
}

const bicycle: SampleTopic = {
  title: 'Bicycle',
  topics: [
    { title: 'Frame', topics: [{ title: 'Fork' }, { title: 'Saddle' }] },
    { title: 'Wheels', topics: [{ title: 'Tyres' }, { title: 'Spokes' }] },
    { title: 'Drive', topics: [{ title: 'Pedals' }, { title: 'Chain' }] },
  ],
}

const years: SampleTopic = {
  title: 'A year lasts',
  topics: [
    {
      title: 'Rock',
      topics: [
        { title: 'Mercury', topics: [{ title: '88 days' }] },
        { title: 'Venus', topics: [{ title: '225 days' }] },
        { title: 'Earth', topics: [{ title: '365 days' }] },
        { title: 'Mars', topics: [{ title: '687 days' }] },
      ],
    },
    {
      title: 'Gas',
      topics: [
        { title: 'Jupiter', topics: [{ title: '12 years' }] },
        { title: 'Saturn', topics: [{ title: '29 years' }] },
      ],
    },
    {
      title: 'Ice',
      topics: [
        { title: 'Uranus', topics: [{ title: '84 years' }] },
        { title: 'Neptune', topics: [{ title: '165 years' }] },
      ],
    },
  ],
}

/**
 * The column fields reach the map only as labels, and sheetOfSample makes these only for a
 * structure that starts with the row-based matrix class. With another structure they would vanish
 * without an error.
 */
const pets: SampleTopic = {
  title: 'Which pet?',
  topics: [
    {
      title: 'Cat',
      topics: [
        { title: 'Sleeps all day', column: 'Time' },
        { title: 'Your chair', column: 'Room' },
      ],
    },
    {
      title: 'Dog',
      topics: [
        { title: 'Two walks', column: 'Time' },
        { title: 'A garden', column: 'Room' },
      ],
    },
    {
      title: 'Frog',
      topics: [
        { title: 'A minute', column: 'Time' },
        { title: 'A pond', column: 'Room' },
      ],
    },
  ],
}

const bakery: SampleTopic = {
  title: 'A bakery on wheels',
  topics: [
    { title: 'Strengths', topics: [{ title: 'Good bread' }, { title: 'No rent' }] },
    { title: 'Weaknesses', topics: [{ title: 'A tiny oven' }, { title: 'Early hours' }] },
    { title: 'Chances', topics: [{ title: 'Markets' }, { title: 'Festivals' }] },
    { title: 'Risks', topics: [{ title: 'Rain' }, { title: 'The gearbox' }] },
  ],
}

const party: SampleTopic = {
  title: 'Summer party',
  topics: [
    {
      title: 'Food',
      topics: [
        { title: 'Paella' },
        { title: 'Peach cake' },
        { title: 'Olives' },
        { title: 'Lemonade' },
        { title: 'Salad' },
        { title: 'Coffee' },
      ],
    },
    {
      title: 'Games',
      topics: [
        { title: 'Boules' },
        { title: 'Sack race' },
        { title: 'Chess' },
        { title: 'Hide and seek' },
        { title: 'Cards' },
        { title: 'Table tennis' },
      ],
    },
  ],
}

/**
 * The caption is the name by which the arrangement finds the map. The skeleton decides the
 * structure too, so a map with columns needs a matrix here.
 */
const maps: readonly (readonly [caption: string, map: SampleTopic, skeleton: Choice, colors: Choice])[] = [
  ['Fishbone', salty, { group: 'Fishbone', place: 1 }, { group: 'Code', place: 1 }],
  ['Org chart', theatre, { group: 'Org Chart', place: 4 }, { group: 'Dancing', place: 1 }],
  ['Timeline', flight, { group: 'Timeline', place: 2 }, { group: 'Kimono', place: 2 }],
  ['Tree chart', bread, { group: 'Tree Chart', place: 1 }, { group: 'Woodland', place: 1 }],
  ['Brace map', bicycle, { group: 'Brace Map', place: 4 }, { group: 'Candy', place: 1 }],
  ['Tree table', years, { group: 'Tree Table', place: 1 }, { group: 'Space', place: 1 }],
  ['Matrix', pets, { group: 'Matrix', place: 2 }, { group: 'Dawn', place: 1 }],
  ['Grid', bakery, { group: 'Grid', place: 1 }, { group: 'Violet', place: 1 }],
  ['Brainstorming board', party, { group: 'Grid', place: 6 }, { group: 'Rainbow', place: 1 }],
]

/** The picture in the README: samples with a map of every other family of structures. */
export function showcaseOf(sheetsOfSample: (name: string) => readonly GalleryMap[]): GalleryInput {
  const themedMaps = maps.map(([name, map, skeleton, colors]): GalleryMap => {
    const { skeletonId, colorId } = themesOf({ skeleton, colors })
    // The structure has to be known before the content is made, since sheetOfSample writes it to
    // the central topic and decides by it whether columns become labels.
    const structure = getSkeletonThemeDataById(skeletonId)?.structureStyle.centralTopic ?? ''
    const content = JSON.stringify([sheetInThemes(sheetOfSample(structure, map), skeletonId, colorId)])
    return { name, content, metadata: '{}', folder: '/fernwing/' }
  })
  // Names go by position: the first caption to the first map of travel, and so on through
  // elements. Each map should hold one sheet, as drawMap would otherwise add the sheet's title to
  // the name, and the arrangement would not match it.
  const samples = [...sheetsOfSample('travel'), ...sheetsOfSample('elements')].map((map, index) => ({
    ...map,
    name: captionsOfSamples[index] ?? '',
  }))
  // In a row of two, the pictures share 872 - 12 = 860 of the width, and in the row of three 872 -
  // 24 = 848.
  return { maps: [...samples, ...themedMaps], page: { width: 872, gap: 12, captionHeight: 24, arrangement } }
}

/**
 * Read only when showcaseOf runs, after the module is evaluated, so it may stand below.
 */
const captionsOfSamples = ['Mind map', 'Logic chart, drawn by hand', 'Everything that a map can hold']

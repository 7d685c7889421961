/*
 * Times how long it takes to make slide templates and single slides from topics of various sizes.
 * `timeOf` hands `medianTime` a step that loads the fonts and then the work. `LISTS` holds the
 * cases, and each becomes four rows with the same four loads. The rows share one text measurer.
 */
import type { OutlineTopic } from '../../src/slides/content/outlineProvider'
import { picture, type SlideOrder, slidesOf, subtopics } from '../../src/slides/layouts/slides.fixture'
import { makeTextMeasurer } from '../../src/slides/text/textMeasurer'
import { medianTime, type Row } from '../row'

const measurer = makeTextMeasurer()

function timeOf(work: () => unknown, runs = 9): Promise<number> {
  const loadFonts = () => Promise.all(['normal', 'bold'].map(weight => document.fonts.load(`${weight} 16px Lumenhand`)))
  // The warm-ups follow from the runs: 9 runs get 3, 5 runs get 2 and 3 runs get 1.
  return medianTime(loadFonts, work, { runs, warmUps: Math.ceil(runs / 3) })
}

const titled = (count: number, text: string) =>
  subtopics(count).map(({ id }, index) => ({ id, title: `${index} ${text}` }))
const THREE_LINES = 'is a title that goes on and on, until it has filled three lines of a list. '

/**
 * `THREE_LINES` has 75 characters, so a length of 110 or 125 needs it twice before the cut.
 */
const LISTS = [
  ['brace-list', '16:9', THREE_LINES],
  ['brace-list', '9:16', THREE_LINES],
  ['bullet-list', '16:9', THREE_LINES.repeat(2).slice(0, 125)],
  ['lyric-list', '16:9', THREE_LINES.repeat(2).slice(0, 110)],
  ['fishbone', '16:9', THREE_LINES.slice(0, 44)],
  ['timeline', '16:9', THREE_LINES.slice(0, 44)],
] as const

const listRows = LISTS.flatMap(([layout, size, longText]): Row[] => {
  // `brace-list` occurs in two sizes. The upright one goes by another name here, so that their
  // rows can be told apart.
  const name = size === '9:16' ? 'tree-chart' : layout
  const order: SlideOrder = { size, measurer }
  const listOf = (children: OutlineTopic[]) =>
    slidesOf('list', { id: 't', preferredDefaultListSlideLayout: layout, children }, order)
  return [
    {
      name: `${name}: template of 8 short titles`,
      goal: 15,
      measure: () => timeOf(() => listOf(titled(8, 'is short'))),
    },
    {
      name: `${name}: template of 30 titles of three lines`,
      goal: 100,
      measure: () => timeOf(() => listOf(titled(30, longText)), 5),
    },
    {
      name: `${name}: first slide of 500 subtopics`,
      goal: 1000,
      // The template is made within the work too, so this is the whole way from the topics to a
      // first slide.
      measure: () => timeOf(() => listOf(titled(500, 'is short')).listSlide(0), 3),
    },
    {
      name: `${name}: a further slide of 500 subtopics`,
      goal: 16,
      measure() {
        // Made once, before the timing: the runs count only the call for slide 1.
        const { listSlide } = listOf(titled(500, 'is short'))
        return timeOf(() => listSlide(1))
      },
    },
  ]
})

const topic = {
  id: 't',
  title: 'A title that is too long for one line',
  labels: ['one', 'two'],
  note: { plainText: THREE_LINES },
}
/**
 * The first number given to `picture` varies from 300 to 1190: 300, 670, 1040, 510 and so on.
 */
const pictures = subtopics(100).map(({ id }, index) => ({
  id,
  title: '',
  image: picture(300 + ((index * 370) % 900), 600),
}))

const rows: readonly Row[] = [
  { name: 'template of a topic slide', goal: 10, measure: () => timeOf(() => slidesOf('topic', topic, { measurer })) },
  ...listRows,
  {
    name: 'template of a grid of 100 pictures',
    goal: 50,
    measure: () => timeOf(() => slidesOf('list', { id: 't', children: pictures }, { measurer })),
  },
]
export default rows

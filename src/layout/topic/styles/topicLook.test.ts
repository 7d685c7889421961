import { expect, it } from 'vitest'
import { createRepositoryFromPatch } from '../../../document/repository/transaction'
import type { TopicContext } from '../../figures/topicContext'
import { makeTestLayout, sheetOf } from '../../sheet/layoutOnce.fixture'

const titles = ['one', 'two', 'three', 'four', 'five']

/** A style of their own is shared only by topics in a crowd. */
const sheetInStyle = (style: { readonly fillColor?: string }) => {
  const crowd = Array.from({ length: 30 }, (_, index) => ({ id: `${index}`, ...style }))
  const children = titles.map(title => ({ id: title, title, ...style }))
  const rootTopic = {
    id: 'root',
    children: [
      { id: 'others', children: crowd },
      { id: 'parent', children },
    ],
  }
  return sheetOf(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] }))
}
const sheet = sheetInStyle({})
const styledSheet = sheetInStyle({ fillColor: '#123456' })

it.each<[string, (context: TopicContext) => number, readonly number[]]>([
  ['its id', ({ topicId }) => topicId.length, [3, 3, 5, 4, 4]],
  ['its title', ({ topicFigure }) => topicFigure.modelAttributes.title.length, [3, 3, 5, 4, 4]],
  ['its place', ({ topicFigure }) => topicFigure.modelAttributes.topicIndex, [0, 1, 2, 3, 4]],
  [
    'what only a copy of the context tells',
    context => {
      const { topicFigure } = { ...context }
      return topicFigure.modelAttributes.topicIndex
    },
    [0, 1, 2, 3, 4],
  ],
  [
    'its neighbors',
    ({ topicFigure, parentTopicFigure }) =>
      parentTopicFigure()?.modelAttributes.childrenTopics[topicFigure.modelAttributes.topicIndex + 1]?.length ?? 0,
    [3, 5, 4, 4, 0],
  ],
])('a topic like others has a style of its own where that depends on %s', (_name, sizeOf, expected) => {
  const { layOut } = makeTestLayout([
    {
      topicExtensions: {
        styleCascade: { fontSize: { preUserValue: context => `${10 + sizeOf(context)}` } },
        computedStyle: { lineWidth: context => `${sizeOf(context)}` },
        viewAttributes: {
          connectionArrowLength: sizeOf,
          foldButtonRadius: ({ viewAttributes }) => viewAttributes.connectionArrowLength,
        },
      },
    },
  ])
  for (const each of [sheet, styledSheet]) {
    const { topicFigureByTopicId } = layOut({ sheet: each })
    const views = titles.map(id => topicFigureByTopicId.get(id)?.viewAttributes)
    expect(views.map(view => (view?.titleTextFontSize ?? 0) - 10)).toEqual(expected)
    expect(views.map(view => view?.connectionLineWidth)).toEqual(expected)
    expect(views.map(view => view?.foldButtonRadius)).toEqual(expected)
  }
})

it('topics with a style of their own share it with none but their like', () => {
  const crowdIn = (name: string, style: object) => ({
    id: name,
    children: Array.from({ length: 30 }, (_, index) => ({ id: `${name} ${index}`, ...style })),
  })
  const children = [
    crowdIn('red', { fillColor: '#ff0000' }),
    crowdIn('plain', {}),
    crowdIn('lined', { lineWidth: '9' }),
  ]
  const repository = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic: { id: 'root', children } }] })
  const { topicFigureByTopicId } = makeTestLayout().layOut({ sheet: sheetOf(repository) })
  const stylesOf = (name: string) => {
    const styles = Array.from({ length: 30 }, (_, index) => topicFigureByTopicId.get(`${name} ${index}`)?.computedStyle)
    return [...new Set(styles.map(style => `${style?.fillColor} ${style?.lineWidth}`))]
  }
  expect(['red', 'plain', 'lined'].map(stylesOf)).toEqual([['#ff0000 1'], ['#ffffff 1'], ['#ffffff 9']])
})

it('what topics share changes with the sheet', () => {
  const { layOut } = makeTestLayout()
  const familiesWith = (cjkFontFamily: string) => {
    const { topicFigureByTopicId } = layOut({ sheet, cjkFontFamily })
    return titles.map(id => topicFigureByTopicId.get(id)?.viewAttributes.titleTextFontFamily.includes(cjkFontFamily))
  }
  expect(familiesWith('First')).toEqual(titles.map(() => true))
  expect(familiesWith('Second')).toEqual(titles.map(() => true))
})

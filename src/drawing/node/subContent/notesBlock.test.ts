/*
 * Exercises the notes block through whole drawn topics: figureWith builds a main topic with block
 * notes, and the tests read its nodeContent and the bounds taken from it.
 */
import { expect, it } from 'vitest'
import type { TopicPatch } from '../../../document/repository/patches'
import { relativeRectOfSubview } from '../../../toolkit/view/viewTree'
import { mainTopicWith } from '../drawnTopics.fixture'
import { absoluteBoundsOfTopicNotes } from './subContentGroup'

const figureWith = (text: string, attributes: Partial<TopicPatch> = {}) =>
  mainTopicWith({ title: 'river', notes: { text, html: null }, notesDisplay: 'block', ...attributes })

it('notes are cut to a few lines below the title', () => {
  // The spaces and the line break around the text are trimmed before it is measured, so they add
  // no line.
  const figure = figureWith(`  ${'a'.repeat(1000)}\n`)
  // Five lines of 20, and 8 of padding above and below them, give a height of 116.
  expect(figure.nodeContent.notesView).toMatchObject({ width: 200, height: 5 * 20 + 16, minimumWidth: 200 })
  const { x, y } = absoluteBoundsOfTopicNotes(figure)
  const { paddings } = figure.node.nodeShape
  expect([x, y]).toEqual([
    figure.anchorPoint.x + figure.node.nodeView.x + paddings.left,
    figure.anchorPoint.y + figure.node.nodeView.y + paddings.top + 20 + 12,
  ])
})

it('notes without text, or behind a button, take no room', () => {
  expect(figureWith(' \n').nodeContent.notesView).toBeNull()
  const behindButton = figureWith('Text', { notesDisplay: 'icon' })
  expect(behindButton.nodeContent.notesView).toBeNull()
  expect(behindButton.nodeContent.infoButtonView).not.toBeNull()
  expect(absoluteBoundsOfTopicNotes(behindButton)).toEqual({ x: 0, y: 0, width: 0, height: 0 })
})

it('notes that are wider than the user has made the topic leave the line breaks of the title alone', () => {
  // Empty notes draw no block, so their title height is the one to compare with.
  const heightOfTitle = (notes: string) =>
    figureWith(notes, { title: 'paper bridge', customWidth: 60 }).nodeContent.mainGroupView?.height
  expect(heightOfTitle('Text')).toBe(heightOfTitle(''))
})

// Five letters are 50 wide here. Right-to-left text ends at the right padding, so it starts at 200
// - 12 - 50 = 138.
it.each([
  ['note', 12],
  ['مذكرة', 200 - 12 - 50],
])('the note "%s" stands at the side from which it is read', (text, x) => {
  const { notesView } = figureWith(text).nodeContent
  expect(relativeRectOfSubview(`topic-sub-content-text-content:main:topic-notes:${text}`, notesView!).x).toBe(x)
})

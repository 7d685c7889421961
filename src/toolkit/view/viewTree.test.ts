/*
 * Checks the view tree functions against one small fixed tree: a group holding a group with an
 * image and an empty group. The tests share these records, which works because the functions
 * return new records instead of changing their input.
 */
import { expect, it } from 'vitest'
import type { GroupView, ViewRecord } from './viewRecord'
import { mapViewTree, mergeViewPatch, relativeRectOfSubview, walkViewTree } from './viewTree'

/**
 * Has no height, so its rect reports 0.
 */
const leaf: ViewRecord = { id: 'leaf', type: 'image', src: '', x: 5, y: 5, width: 3 }
const inner: GroupView = { id: 'inner', type: 'group', x: 10, subviews: [leaf] }
const other: GroupView = { id: 'other', type: 'group', subviews: [] }
const root: GroupView = { id: 'root', type: 'group', x: 100, y: 100, subviews: [inner, other] }

it('finds where a view lies within a tree', () => {
  // 10 + 5 across and 0 + 5 down; the root's own offset of 100 is left out.
  expect(relativeRectOfSubview('leaf', root)).toEqual({ x: 15, y: 5, width: 3, height: 0 })
  expect(relativeRectOfSubview('nowhere', root)).toEqual({ x: 0, y: 0, width: 0, height: 0 })
})

it('walks a tree until it is told to stop', () => {
  const visited: string[] = []
  const answer = walkViewTree(
    root,
    ({ id }) => {
      visited.push(id)
      return id === 'leaf' ? 'break' : undefined
    },
    ({ id }) => visited.push(`after ${id}`),
  )
  // The break skips the pending `after` calls too, and `other` is not reached.
  expect([answer, visited]).toEqual(['break', ['root', 'inner', 'leaf']])
})

it('rewrites a tree and keeps the records of what did not change', () => {
  expect(mapViewTree(root, view => view)).toBe(root)
  const mapped = mapViewTree(root, view => (view.id === 'leaf' ? { ...view, x: 6 } : view)) as GroupView
  expect(relativeRectOfSubview('leaf', mapped).x).toBe(16)
  // `toBe` compares identity: an untouched sibling is not copied.
  expect(mapped.subviews[1]).toBe(other)
})

it('merges a patch only into the view that it is meant for', () => {
  expect(mergeViewPatch(leaf, { id: 'leaf', type: 'image', x: 9 })).toEqual({ ...leaf, x: 9 })
  expect(mergeViewPatch(leaf, { id: 'leaf', type: 'text', x: 9 })).toBe(leaf)
  expect(mergeViewPatch(null, leaf)).toBe(leaf)
})

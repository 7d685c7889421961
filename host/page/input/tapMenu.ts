import { isPointNear, type Point } from '../../../src/basics/geometry/point'
import { type ActionName, actionItem } from '../actions'
import type { Host } from '../host'
import { closeMenu, type MenuItem, openMenuLater, showMenu } from '../shell/menus'
import { tapMap } from './taps'

type Groups = readonly (readonly (ActionName | 'Paste')[])[]

const actionsOnObjects: Groups = [
  ['StartEditingTitle', 'AddSubTopic', 'AddTopicAfter', 'AddRelationship', 'AddBoundary', 'AddSummary'],
  ['Fold', 'Unfold', 'ResetTopicWidth', 'ResetImageSize', 'ResetRelationship'],
  ['Cut', 'Copy', 'Paste', 'Duplicate', 'Delete'],
]
const actionsOnBlankArea: Groups = [['InsertFloatingTopic', 'Paste', 'SelectAll']]

/** The page says what a new selection disables only after 200 milliseconds without another change. */
const TIME_FOR_DISABLED_ACTIONS = 250

/** Answers a finger's tap and a right click with a menu of what can be done there. */
export function offerTapMenu(host: Host, paste: MenuItem): void {
  const { editor } = host
  /** A plain click of the mouse opens nothing. */
  let wantsMenu = false
  let rightPress: Point | null = null

  /** The point is in the editor's window; the menu leaves free what lies within `height` below it. */
  function show(actions: Groups, { x, y }: Point, height = 0): void {
    if (!wantsMenu || editor.last('UpdateRelationshipCreation')?.isCreating) return
    const groups = actions.map(names =>
      names
        .map(name => (name === 'Paste' ? paste : actionItem(host, name)))
        .filter(({ isEnabled }) => isEnabled?.() !== false)
        .map(({ label, run }) => ({ label, run })),
    )
    const frame = editor.frame.getBoundingClientRect()
    const at = { x: frame.x + x, y: frame.y + y + height + 8, orAbove: frame.y + y - 8 }
    if (groups.some(group => group.length > 0)) showMenu(groups, at)
  }

  function answerRightClick(point: Point): void {
    wantsMenu = true
    if (editor.last('UpdateSelectionCount')?.kind !== 'none') {
      show(actionsOnObjects, point)
      return
    }
    // Only a tap tells the page where a floating topic is to go.
    tapMap(editor, point)
  }

  function notePress({ isTrusted, button, x, y }: PointerEvent): void {
    if (!isTrusted) return
    // The page may tell of the last tap only now. Its menu would come under this finger, which chose one of the items.
    wantsMenu = false
    rightPress = button === 2 ? { x, y } : null
  }

  function noteMove({ isTrusted, type, pointerType, x, y }: PointerEvent): void {
    if (isTrusted && type === 'pointerup') wantsMenu = pointerType !== 'mouse'
    const point = rightPress
    if (!point) return
    const hasPanned = !isPointNear(point, { x, y }, 2)
    if (hasPanned || type === 'pointerup') rightPress = null
    if (!hasPanned && !rightPress) openMenuLater(() => answerRightClick(point), TIME_FOR_DISABLED_ACTIONS)
  }

  editor.beforeScripts(page => {
    page.addEventListener('pointerdown', notePress, true)
    page.addEventListener('pointermove', noteMove, true)
    page.addEventListener('pointerup', noteMove, true)
  })
  // The page tells of a tap only when it knows that no second one follows. Meanwhile somebody may have gone on here.
  addEventListener('pointerdown', () => (wantsMenu = false), true)
  editor.on('OnTapView', ({ rect, topicInfo }) => !topicInfo && show(actionsOnObjects, rect, rect.height))
  editor.on('OnTapBlankArea', point => show(actionsOnBlankArea, point))
  editor.on('OnLiftView', closeMenu)
}

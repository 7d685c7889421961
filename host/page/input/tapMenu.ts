/*
 * Opens a menu of actions beside a tap or right click, with one list for objects and another for
 * blank area. The press is noted first, because the page's tap events, which come later, open a
 * menu only if that press asked for one. A right click waits for its release and a delay, then
 * shows the menu for the selection, or taps the map so that the page's answer brings the menu.
 */
import { isPointNear, type Point } from '../../../src/basics/geometry/point'
import { type ActionName, actionItem } from '../actions'
import type { Host } from '../host'
import { closeMenu, type MenuItem, openMenuLater } from '../shell/menus'
import { menusBesideTaps, type TappedPlace, tapMap } from './taps'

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
  const showBesideTap = menusBesideTaps(editor)
  /** A plain click of the mouse opens nothing. */
  let wantsMenu = false
  // Where the right button went down, until it is released or dragged away.
  let rightPress: Point | null = null

  function show(actions: Groups, place: TappedPlace): void {
    if (!wantsMenu || editor.last('UpdateRelationshipCreation')?.isCreating) return
    // Only an explicit false drops an item, so one without isEnabled stays. A group may end up
    // empty.
    const groups = actions.map(names =>
      names
        .map(name => (name === 'Paste' ? paste : actionItem(host, name)))
        .filter(({ isEnabled }) => isEnabled?.() !== false)
        .map(({ label, run }) => ({ label, run })),
    )
    if (groups.some(group => group.length > 0)) showBesideTap(groups, place)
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

  function notePress({ isTrusted, pointerType, button, x, y }: PointerEvent): void {
    // A tap made by script with the pointer type of a mouse would switch wantsMenu off just before
    // the page answers it.
    if (!isTrusted) return
    wantsMenu = pointerType !== 'mouse'
    rightPress = button === 2 ? { x, y } : null
  }

  function noteMove({ type, x, y }: PointerEvent): void {
    const point = rightPress
    if (!point) return
    const hasPanned = !isPointNear(point, { x, y }, 2)
    // Dragging from (10, 10) to (40, 10) clears the press, so the release finds null and opens
    // nothing.
    if (hasPanned || type === 'pointerup') rightPress = null
    // This holds only at a release close to the press. The menu belongs to the point of the press,
    // kept in `point`.
    if (!hasPanned && !rightPress) openMenuLater(() => answerRightClick(point), TIME_FOR_DISABLED_ACTIONS)
  }

  editor.beforeScripts(page => {
    page.addEventListener('pointerdown', notePress, true)
    page.addEventListener('pointermove', noteMove, true)
    page.addEventListener('pointerup', noteMove, true)
  })
  // A tap with topicInfo hit an icon beside a title, which is answered elsewhere.
  editor.on('OnTapView', ({ rect, topicInfo }) => !topicInfo && show(actionsOnObjects, rect))
  editor.on('OnTapBlankArea', point => show(actionsOnBlankArea, point))
  editor.on('OnLiftView', closeMenu)
}

/*
 * Lays out the creator and the assignees of a task in one row that adapts to the width. Planning
 * picks the members that are always shown and measures the least width they need. Layout then
 * takes the plan and the final width, adds assignees while they fit, and shortens or drops the
 * last ones until a badge with the count of the rest fits too.
 */
import { doesExist, requireValue } from '../../../basics/existence'
import { stackedLengthOf } from '../../../basics/geometry/size'
import { DEFAULT_TOLERANCE } from '../../../basics/numbers'
import type { SizedView } from '../../../layout/figures/topicNode'
import { TaskButtonImageAppearance } from '../../../toolkit/vocabulary/imageSources'
import { type StackView, stackViewsHorizontally } from '../stacking'
import { makeSubContentTextView } from '../subContent/textLine'
import type { TaskAttributes, TaskCardOptions } from './taskCard'
import { makeAvatarView, makeTaskIconView } from './taskIcon'

const GAP = 8
const GAP_BEFORE_NAME = 4
/**
 * Includes the picture and the gap before the name.
 */
const WIDEST_MEMBER = 100
/** So many members always have room, the creator among them. */
const COUNT_OF_SAFE_MEMBERS = 3

type MemberOptions = Pick<
  TaskCardOptions,
  'viewAttributes' | 'layoutInstruments' | 'taskMembers' | 'sheetViewAttributes'
>

/** The members of a task before it is known how many of them have room. */
export interface TaskMembersPlan {
  readonly topicId: string
  readonly creator: StackView | null
  /** Leads from the creator on to the assignees. */
  readonly arrow: SizedView | null
  /**
   * Ids in the order in which they are shown, without empty ones.
   */
  readonly assignees: readonly string[]
  /** These are always shown. */
  readonly countOfSafeAssignees: number
  /**
   * Holds the creator, the arrow, the safe assignees and the badge for the others.
   */
  readonly leastWidth: number
  readonly options: MemberOptions
}

/** Null for a task without members to show. */
export function planTaskMembersRow(
  topicId: string,
  { taskCreator, taskAssignees }: Pick<TaskAttributes, 'taskCreator' | 'taskAssignees'>,
  options: MemberOptions,
): TaskMembersPlan | null {
  // Empty ids would otherwise be counted in the badge and leave a member without any name.
  const assignees = taskAssignees.filter(id => id !== '')
  const isCreatorShown = !!taskCreator && options.sheetViewAttributes.topicTasksCreatorDisplayInTopicEnabled
  if (!isCreatorShown && assignees.length === 0) return null
  const creator = isCreatorShown ? makeMemberView(topicId, taskCreator, 'creator', options) : null
  const arrow =
    creator && assignees.length > 0
      ? makeTaskIconView(topicId, TaskButtonImageAppearance.TaskArrowRight, 'member-cell', options)
      : null
  // The creator takes one of the three places. With a creator and five assignees, two are safe and
  // the badge says "3+". With any assignee at all this is at least 1.
  const countOfSafeAssignees = Math.min(COUNT_OF_SAFE_MEMBERS - (creator ? 1 : 0), assignees.length)
  const countOfOthers = assignees.length - countOfSafeAssignees
  const leastWidth = widthOfRow([
    creator,
    arrow,
    ...assignees.slice(0, countOfSafeAssignees).map((id, index) => makeAssigneeView(topicId, id, index, options)),
    countOfOthers > 0 ? makeMoreBadge(topicId, countOfOthers, options) : null,
  ])
  return { topicId, creator, arrow, assignees, countOfSafeAssignees, leastWidth, options }
}

/** As many members as the width holds; a badge counts the others. */
export function layoutTaskMembersRow(plan: TaskMembersPlan, width: number): StackView | null {
  const { topicId, creator, arrow, assignees, countOfSafeAssignees, leastWidth, options } = plan
  // The creator alone is not fitted to the width; the name was already cut in the plan.
  if (assignees.length === 0) return creator
  const views: SizedView[] = [creator, arrow].filter(doesExist)
  let countOfShown = 0
  // The badge is not considered yet. Safe assignees go in even where the row gets too wide.
  for (const id of assignees) {
    const view = makeAssigneeView(topicId, id, countOfShown, options)
    if (countOfShown >= countOfSafeAssignees && widthOfRow([...views, view]) > width) break
    views.push(view)
    countOfShown += 1
  }

  const makeBadge = () =>
    countOfShown < assignees.length ? makeMoreBadge(topicId, assignees.length - countOfShown, options) : null
  let badge = makeBadge()
  // Four members of 90 and a badge of 20 need 412. At a width of 400 the last one is taken out,
  // which leaves 400 - 314 - 8 = 78, and returns with its name cut to fit. The loop ends at the
  // latest with a safe assignee, so the creator and the arrow are never taken out.
  while (badge !== null && widthOfRow([...views, badge]) > width) {
    // The last name makes room for the badge, and goes where too little of it would be left.
    views.pop()
    const room = width - widthOfRow([...views, badge]) - GAP
    const lastIndex = countOfShown - 1
    const shortened = makeAssigneeView(topicId, assignees[lastIndex] ?? '', lastIndex, options, room)
    // A name can't get narrower than its font size, so the shortened view may still exceed the
    // room. The tolerance keeps rounding errors from dropping a member that just fits.
    if (shortened.width <= room + DEFAULT_TOLERANCE || lastIndex < countOfSafeAssignees) {
      views.push(shortened)
      break
    }
    countOfShown = lastIndex
    // One more member is hidden now, so the count has to be written anew.
    badge = makeBadge()
  }

  const row = stackViewsHorizontally([...views, badge].map(view => ({ view, gap: GAP })))
  // The stack's own minimum would depend on the members that happen to be shown at this width.
  return row && { ...row, minimumWidth: leastWidth }
}

/**
 * Measures with the same function and gap as the stack that is drawn in the end, so both agree on
 * what fits.
 */
function widthOfRow(views: readonly (SizedView | null)[]): number {
  return stackedLengthOf(views.map(view => ({ length: view?.width ?? 0, margin: GAP })))
}

function makeAssigneeView(
  topicId: string,
  memberId: string,
  index: number,
  options: MemberOptions,
  room?: number,
): StackView {
  // The index keeps the view ids apart even if a member is assigned twice.
  return makeMemberView(topicId, memberId, `assignee-${index}`, options, room)
}

/** The picture and the name of a member; the name is cut where the room ends. */
function makeMemberView(
  topicId: string,
  memberId: string,
  key: string,
  options: MemberOptions,
  room?: number,
): StackView {
  const { viewAttributes, layoutInstruments, taskMembers } = options
  // A member who isn't in the map appears with the fallback picture and the bare id as name.
  const member = taskMembers?.get(memberId)
  const avatar = member?.avatarSource
    ? makeAvatarView(topicId, key, member.avatarSource, viewAttributes)
    : makeTaskIconView(topicId, TaskButtonImageAppearance.TaskFallbackAvatar, key, options)
  const widthBeforeName = avatar ? avatar.width + GAP_BEFORE_NAME : 0
  const makeName = (viewIdKey: string, maxWidth?: number) =>
    makeSubContentTextView(topicId, member?.displayName || memberId, {
      viewIdKey,
      maxWidth,
      maxLines: 1,
      viewAttributes,
      layoutInstruments,
    })
  // A picture 20 wide leaves 100 - 20 - 4 = 76 for the name.
  const widestName = WIDEST_MEMBER - widthBeforeName
  let name = makeName(`task-${key}`)
  // The room is always less than the full view needed, so this never widens a name.
  if (room !== undefined) name = makeName(`task-${key}-compressed`, room - widthBeforeName)
  else if (name && name.width > widestName) name = makeName(`task-${key}`, widestName)
  // Holds because callers pass no empty id: there is always a name, even without a picture.
  return requireValue(stackViewsHorizontally([{ view: avatar, gap: GAP_BEFORE_NAME }, { view: name }]))
}

/** "3+" for the members without room; null without its picture. */
function makeMoreBadge(topicId: string, count: number, options: MemberOptions): StackView | null {
  const { viewAttributes, layoutInstruments } = options
  const icon = makeTaskIconView(topicId, TaskButtonImageAppearance.TaskMemberMore, 'member-cell', options)
  const text = makeSubContentTextView(topicId, `${count}+`, {
    viewIdKey: 'task-member-more',
    fontSize: viewAttributes.taskMemberMoreIconContentFontSize,
    viewAttributes,
    layoutInstruments,
  })
  if (icon === null || text === null) return null
  // The picture alone sets the size. The count is centred on it and doesn't widen the badge,
  // however many digits it has.
  const { width, height } = icon
  return {
    id: `topic-task-member-more-icon:${topicId}`,
    type: 'group',
    width,
    height,
    minimumWidth: width,
    subviews: [icon, { ...text, x: (width - text.width) / 2, y: (height - text.height) / 2 }],
  }
}

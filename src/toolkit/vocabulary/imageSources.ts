/** Pictures that come with the editor. */
export const BuiltinImageSource = {
  ImageErrorPlaceholder: 'korva-asset:addons/image_error_placeholder.svg',
  ImageUntrustedPlaceholder: 'korva-asset:addons/image_untrusted_placeholder.svg',
  EmptyLegendPlaceholder: 'korva-asset:addons/legend_empty_state.svg',
  WebVideoPlayButton: 'korva-asset:addons/web_video_play_start_button.svg',
  ImageLoadingPlaceholder: 'korva-asset:image_loading_placeholder.svg',
  ZoneFoldedButton: 'korva-asset:addons/zone_folded_button.svg',
  ZoneUnFoldedButton: 'korva-asset:addons/zone_unfolded_button.svg',
  GridActionButton: 'korva-asset:addons/grid_action_button.svg',
  BoundaryAddTitleButton: 'korva-asset:addons/boundary_add_title_button.svg',
} as const
/**
 * Shares its name with the record above, as types and values live in separate namespaces. It is
 * derived from the record, so a new entry joins the union by itself; without `as const` the union
 * would widen to plain `string`.
 */
export type BuiltinImageSource = (typeof BuiltinImageSource)[keyof typeof BuiltinImageSource]

/** The pictures of the task buttons and the task card. */
export const TaskButtonImageAppearance = {
  TodoCheckbox: 'todo-checkbox',
  TodoCheckboxChecked: 'todo-checkbox-checked',
  TodoProgress: 'todo-progress',
  TaskProgress: 'task-progress',
  TaskPriority: 'task-priority',
  TaskCalendar: 'task-calendar',
  TaskArrowRight: 'task-arrow-right',
  TaskAvatar: 'task-avatar',
  TaskFallbackAvatar: 'task-fallback-avatar',
  TaskMemberMore: 'task-member-more',
} as const
/**
 * These values are bare names without the `korva-asset:` scheme, so the compiler rejects one where
 * a `BuiltinImageSource` is expected, and the other way round.
 */
export type TaskButtonImageAppearance = (typeof TaskButtonImageAppearance)[keyof typeof TaskButtonImageAppearance]

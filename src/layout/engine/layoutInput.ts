import type { SheetView } from '../../document/views/sheetView'
import type { Rgba } from '../../toolkit/color/rgba'
import type { SheetAppearance } from '../../toolkit/vocabulary/sheetSettings'
import type { LinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import type { StoredTitleSpan, TopicModelAttributes } from '../figures/topicFigure'
import type { SheetColorMap } from '../style/colors/sheetColorMap'
import type { StoredAttributes } from '../topic/model/modelAttributeRecord'

/** Everything that a layout run starts from. A computation depends only on the members that it reads. */
export interface LayoutInput {
  readonly sheet?: SheetView | null
  /** Limits the view to this topic's branch and puts the topic at the origin. */
  readonly scopeTopicId?: string | null
  readonly hiddenFloatingTopics?: readonly string[]
  /** Topics that are shown although the document doesn't hold them yet, such as the one that a drag will create. */
  readonly placeholderTopics?: readonly PlaceholderTopic[]
  /** Live link previews, by topic id. */
  readonly linkPreviews?: ReadonlyMap<string, LiveLinkPreview>
  readonly language?: string
  /** A family for Chinese, Japanese and Korean text, placed into the font list of every title. */
  readonly cjkFontFamily?: string | null
  readonly titleTextFolding?: TitleTextFolding | null
  /** By member id. */
  readonly taskMembers?: ReadonlyMap<string, TaskMember>
  readonly resourceStates?: readonly ResourceState[]
  /** What lies behind the sheet; white when absent. */
  readonly appBackgroundColor?: Rgba
  /** A named way to recolor the sheet, or the colors themselves. */
  readonly sheetAppearance?: SheetAppearance | SheetColorMap | null
}

/** How long titles are cut: higher ones than `maxHeight` show only their first `clampedLines` lines. */
export interface TitleTextFolding {
  readonly maxHeight: number
  readonly clampedLines: number
}

export interface TaskMember {
  readonly displayName: string
  readonly avatarSource?: string | null
}

export interface ResourceState {
  readonly type: string
  readonly src: string
  readonly trusted: boolean
}

/** What is known of a linked page before it is stored, with the size of an embedded page's placeholder. */
export interface LiveLinkPreview extends LinkPreviewInfo {
  readonly placeholderWidth?: number | null
  readonly placeholderHeight?: number | null
}

/** A topic that only the layout input knows. It takes its place after the real children of its parent. */
export interface PlaceholderTopic
  extends StoredAttributes,
    Partial<Pick<TopicModelAttributes, 'classes' | 'notesDisplay' | 'numberingIndex'>> {
  readonly id: string
  readonly parentTopicId: string
  readonly attributedTitle?: readonly StoredTitleSpan[]
  /** Keeps the topic out of the widths that topics of one level share. */
  readonly ignoresJustification?: boolean
  readonly nodeOpacity?: number
}

import type { Point } from '../../../basics/geometry/point'
import type { SheetBuilder } from '../../../document/commands/builders/sheetBuilder'
import type { NewTopicsWithAssociations, TopicBuilder } from '../../../document/commands/builders/topicBuilder'
import type { Document } from '../../../document/views/document'
import type { SheetView } from '../../../document/views/sheetView'
import type { TopicView } from '../../../document/views/topicView'
import type { MarkerReplacementRule } from '../../../editing/content/markers'
import type { ClipboardItem } from '../../../editing/context/clipboardItem'
import type { EditContext } from '../../../editing/context/editContext'
import type { ExecutorOptions } from '../../../editing/context/executor'
import { interrupted } from '../../../editing/titles/inPlaceEditing'
import type { TextSpan } from '../../../toolkit/text/textSpan'

/** What is pasted, and what the page does for a paste. */
export interface PasteContext {
  readonly items: readonly ClipboardItem[]
  /** The portable document of the last copy, which may be older than the items. */
  readonly content: Document | null
  /** Ends when the files of those paths lie among the resources of the document that is pasted into. */
  importResources(paths: readonly string[]): Promise<void>
  /** Reports on the text before it answers. */
  importMarkdown?(text: string, onReport: (report: MarkdownReport) => void): Promise<Document>
  /** Types into the edited title. A paste that has this doesn't end the edit. */
  insertText?(spans: readonly TextSpan[]): void
  /** Stores a picture with the document, and answers its path. */
  saveResourceFromDataUrl?(dataUrl: string): Promise<string>
}

export interface MarkdownReport {
  readonly isInputNonMarkdown: boolean
  /** The root of the first sheet only holds the topics together, and is no part of the text. */
  readonly isRootTopicPlaceholder: boolean
}

export type PasteOptions = ExecutorOptions & {
  /** Where floating topics land, in content coordinates; without it, at `center`. */
  readonly location?: Point
  readonly center?: Point
  readonly shouldReplaceMarker?: MarkerReplacementRule
}

/**
 * What the clipboard's content becomes. Where it goes is the business of the targets, which run `initialize`, then
 * the first of the next three steps that they have a use for, then `finalize`.
 */
export interface PasteStrategy {
  initialize?(context: EditContext): EditContext | Promise<EditContext>
  /** Does it all, for all targets. */
  apply?(context: EditContext, targetIds: readonly string[]): EditContext | Promise<EditContext>
  /** Changes one target. */
  mutate?(topic: TopicView): SheetView | Promise<SheetView>
  /** New topics, with fresh ids at every call. */
  readonly create?: CreateTopics
  finalize?(context: EditContext): EditContext | Promise<EditContext>
}

export type CreateTopics = () => PastedTopics | Promise<PastedTopics>

export type PastedTopics = NewTopicsWithAssociations & {
  readonly topics: readonly TopicBuilder[]
  readonly sheets?: readonly SheetBuilder[]
}

/** Answers null when the clipboard holds nothing of its kind. */
export type PasteStrategyChooser = (paste: PasteContext, options: PasteOptions) => PasteStrategy | null

/** The first step of most strategies. */
export function endingEdit(options: PasteOptions): (context: EditContext) => EditContext {
  return context => interrupted(context, options)
}

/** The first step of strategies that need files before anything else. */
export function importing({ importResources }: PasteContext, paths: readonly string[]) {
  return async (context: EditContext): Promise<EditContext> => {
    await importResources(paths)
    return context
  }
}

/** Null unless the paste goes into an edited title. */
export function typing({ insertText }: PasteContext, spans: readonly TextSpan[]): PasteStrategy | null {
  if (!insertText) return null
  return {
    apply(context) {
      insertText(spans)
      return context
    },
  }
}
